#pragma once

#include "engine/drawing/assets/material.h"
#include "engine/drawing/assets/sprite.h"

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Pictures for skeletons: named regions of a few pages.
struct SkeletonAtlas {
    struct Page {
        std::string name;
        Ref<Texture> texture;
        Ref<Material> material; // none: the plain one
        int width = 0, height = 0;
    };
    struct Region {
        std::size_t page = 0;
        std::string name;
        int x = 0, y = 0, width = 0, height = 0; // in pixels of the page
        float u = 0, v = 0, u2 = 1, v2 = 1;      // left, top, right and bottom edge, as shares of the page
        int fullWidth = 0, fullHeight = 0;       // before transparent edges were cut off
        Vector2 offset;                          // of what is left in it
        Vector2 pivot{0.5f, 0.5f};               // as a share of the full size
        float pixelsPerUnit = 200;               // in the world
    };

    std::vector<Page> pages;
    std::vector<Region> regions;

    const Region* find(std::string_view name) const; // null for an unknown one
};

// An asset that gives an atlas. This one has a region for each of its sprites; a subclass can make it in another way.
class SkeletonAtlasAsset : public Asset {
public:
    std::vector<Ref<Sprite>> sprites;

    virtual const SkeletonAtlas* atlas(); // null when there is none

protected:
    void add(const Sprite& sprite);

    SkeletonAtlas m_atlas;

private:
    BOOST_DESCRIBE_CLASS(SkeletonAtlasAsset, (Asset), (sprites), (), ())
};

} // namespace Engine
