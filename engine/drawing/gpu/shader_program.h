#pragma once

#include "engine/drawing/assets/material.h"
#include "engine/drawing/gpu/batches.h"

#include <vector>

namespace Engine {

// A shader on the GPU. Only the engine includes this.
class ShaderProgram {
public:
    explicit ShaderProgram(const Shader& shader); // a mistake in it is an error in the log, and it draws nothing
    ~ShaderProgram();
    ShaderProgram(const ShaderProgram&) = delete;

    // The values of the inputs stand in the order of their declaration.
    void use(const ViewMatrix& view, const float* values, const unsigned* textures) const;

private:
    const Shader& m_shader;
    unsigned m_program = 0;
    int m_view = -1, m_time = -1, m_pixels = -1;
    std::vector<int> m_inputs; // their locations
};

} // namespace Engine
