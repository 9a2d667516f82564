#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// What all scenes share, from `content/project.json`.
struct Project {
    std::vector<std::string> sortingLayers; // back to front
    std::vector<std::string> layers;        // of objects: which cameras and touches see them

    static const Project& get();
    int sortingLayer(std::string_view name) const; // -1 for an unknown name
    int layer(std::string_view name) const;        // the same
};

} // namespace Engine
