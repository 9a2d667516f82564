#pragma once

#include <string_view>
#include <vector>

namespace Engine {

// The files in `shaders/`. The build makes this list.
struct ShaderFile {
    std::string_view name, source;
};
extern const std::vector<ShaderFile> shaderFiles;

} // namespace Engine
