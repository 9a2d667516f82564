/*
 * Builds a GLSL program from the source of a shader and sets its inputs before drawing. The
 * constructor wraps the source in fixed heads and mains, compiles both stages and looks up the
 * uniforms; use() then fills them from two flat arrays. Both walk the inputs in the same order, so
 * location i belongs to input i and texture units are counted alike. The Shader is kept by
 * reference and has to outlive the program.
 */
#include "engine/drawing/gpu/shader_program.h"

#include "engine/drawing/gpu/gpu.h"
#include "engine/log/log.h"
#include "engine/loop/time.h"

#include <GLES3/gl3.h>
#include <string>

namespace Engine {

namespace {

// The text starts right after the parenthesis because GLSL ES 3.00 wants #version on the very
// first line.
constexpr std::string_view Head = R"(#version 300 es
precision highp float;
uniform float Time;
uniform vec2 Pixels;
)";
constexpr std::string_view VertexHead = R"(
#define VERTEX
uniform mat4 View;
layout(location = 0) in vec3 Position;
layout(location = 1) in vec2 Uv;
layout(location = 2) in vec4 Colour;
layout(location = 3) in vec2 Extra;
out vec2 uv, extra;
out vec4 colour;
out vec3 world;
)";
// Calls locate(), which comes from the shader's own source if it moves surfaces and from Locate
// otherwise. Multiplying by alpha suits the blending that Gpu sets up.
constexpr std::string_view VertexMain = R"(
void main() {
    uv = Uv;
    extra = Extra;
    colour = vec4(Colour.rgb * Colour.a, Colour.a);
    world = Position;
    gl_Position = locate(Position);
}
)";
constexpr std::string_view Locate = "vec4 locate(vec3 position) { return View * vec4(position, 1); }\n";
constexpr std::string_view FragmentHead = R"(
in vec2 uv, extra;
in vec4 colour;
in vec3 world;
out vec4 Result;
)";
// The shader's source supplies paint().
constexpr std::string_view FragmentMain = "void main() { Result = paint(); }\n";

// The declarations as the compiler wants them.
std::string toGlsl(std::string_view source) {
    std::string text;
    while (!source.empty()) {
        std::string_view line = source.substr(0, source.find('\n'));
        // The last line may lack a line break, and removing more than is left would be undefined.
        source.remove_prefix(std::min(line.size() + 1, source.size()));
        if (line.starts_with("input ")) {
            text += "uniform ";
            // "input vec4 Tint = 1;" becomes "uniform vec4 Tint ;": the value is dropped, since
            // GLSL ES forbids initial values for uniforms. A line stays one line.
            text += line.substr(6, line.find_first_of("=;") - 6);
            text += ";\n";
        } else {
            text += line;
            text += '\n';
        }
    }
    return text;
}

unsigned compile(GLenum stage, const std::string& source, const Shader& shader) {
    const unsigned compiled = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(compiled, 1, &text, nullptr);
    glCompileShader(compiled);
    GLint isCompiled = 0;
    glGetShaderiv(compiled, GL_COMPILE_STATUS, &isCompiled);
    if (!isCompiled) {
        char message[2000] = "";
        glGetShaderInfoLog(compiled, sizeof message, nullptr, message);
        Log::error("The shader " + shader.name() + " has a mistake: " + message);
    }
    // Returned after a mistake too: linking then fails.
    return compiled;
}

} // namespace

ShaderProgram::ShaderProgram(const Shader& shader) : m_shader(shader), m_program(glCreateProgram()) {
    const std::string body = toGlsl(shader.m_source);
    std::string vertex(Head), fragment(Head);
    vertex.append(VertexHead).append(shader.m_movesSurfaces ? body : Locate).append(VertexMain);
    fragment.append(FragmentHead).append(body).append(FragmentMain);
    for (const unsigned stage :
         {compile(GL_VERTEX_SHADER, vertex, shader), compile(GL_FRAGMENT_SHADER, fragment, shader)}) {
        glAttachShader(m_program, stage);
        glDeleteShader(stage); // when the program goes
    }
    glLinkProgram(m_program);

    m_view = glGetUniformLocation(m_program, "View");
    m_time = glGetUniformLocation(m_program, "Time");
    m_pixels = glGetUniformLocation(m_program, "Pixels");
    glUseProgram(m_program);
    int unit = 0;
    for (const Shader::Input& input : shader.m_inputs) {
        // An input that the compiler drops gives -1, which the glUniform calls ignore; it still
        // takes its place in the list.
        m_inputs.push_back(glGetUniformLocation(m_program, std::string(input.name.name()).c_str()));
        if (input.isTexture()) glUniform1i(m_inputs.back(), unit++);
    }
}

ShaderProgram::~ShaderProgram() { glDeleteProgram(m_program); }

void ShaderProgram::use(const ViewMatrix& view, const float* values, const unsigned* textures) const {
    glUseProgram(m_program);
    glUniformMatrix4fv(m_view, 1, GL_FALSE, view.data());
    glUniform1f(m_time, float(Time::now()));
    const Vector2 pixels = Gpu::current()->targetSize();
    glUniform2f(m_pixels, pixels.x, pixels.y);
    GLenum unit = GL_TEXTURE0;
    for (std::size_t i = 0; i < m_inputs.size(); ++i) {
        const Shader::Input& input = m_shader.m_inputs[i];
        switch (input.size()) {
        case 0:
            glActiveTexture(unit++);
            glBindTexture(GL_TEXTURE_2D, *textures++);
            break;
        case 1:
            glUniform1fv(m_inputs[i], 1, values);
            break;
        case 2:
            glUniform2fv(m_inputs[i], 1, values);
            break;
        case 3:
            glUniform3fv(m_inputs[i], 1, values);
            break;
        case 4:
            glUniform4fv(m_inputs[i], 1, values);
            break;
        default:
            glUniformMatrix4fv(m_inputs[i], 1, GL_FALSE, values);
        }
        // Textures have size 0 and take none of the values: inputs of sizes 4, 0 and 1 start at 0,
        // 4 and 4.
        values += input.size();
    }
}

} // namespace Engine
