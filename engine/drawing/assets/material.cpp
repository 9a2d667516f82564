/*
 * Finds out from the text of a shader which inputs it takes, and makes shaders and copies of
 * materials. Shader::find looks among those already made, then in shaderFiles. The constructor
 * only reads the text; the program is made later, by warmUp or for drawing.
 */
#include "engine/drawing/assets/material.h"

#include "engine/drawing/gpu/gpu.h"
#include "engine/drawing/gpu/shader_files.h"
#include "engine/drawing/gpu/shader_program.h"
#include "engine/loop/per_run.h"

#include <algorithm>
#include <sstream>

namespace Engine {

// The last character is the number of floats, "vec3" giving 3; mat4 has to be asked for before, as
// it would give 4.
int Shader::Input::size() const {
    if (isTexture()) return 0;
    if (type == "mat4") return 16;
    return type == "float" ? 1 : type.back() - '0';
}

// The types of the inputs stay views into the source, as m_source does, so the text must outlive
// the shader.
Shader::Shader(std::string_view source) : m_source(source) {
    for (std::string_view rest = source; !rest.empty();) {
        const std::string_view line = rest.substr(0, rest.find('\n'));
        rest.remove_prefix(std::min(line.size() + 1, rest.size()));
        if (line == "#pragma whole") m_takesWholeTextures = true;
        if (line == "#ifdef VERTEX") m_movesSurfaces = true;
        if (!line.starts_with("input ")) continue;
        // "input vec4 _Tint;" has its type at 6 and, that being 4 long, its name from 11 to the
        // semicolon.
        const std::string_view type = line.substr(6, line.find(' ', 6) - 6);
        const std::size_t begin = 7 + type.size(), end = line.find_first_of(" ;", begin);
        Input input{line.substr(begin, end - begin), type, {}};
        if (const std::size_t equals = line.find('='); equals != line.npos) {
            std::istringstream numbers{std::string(line.substr(equals + 1))};
            // Numbers that are missing stay 0.
            for (float& number : input.initial) {
                numbers >> number;
                numbers.ignore(1); // the comma
            }
        }
        m_inputs.push_back(input);
    }
}
Shader::~Shader() = default;

bool Shader::has(Property name) const {
    return std::any_of(m_inputs.begin(), m_inputs.end(), [&](const Input& input) { return input.name == name; });
}

void Shader::warmUp() const {
    // Without a Gpu nothing is made, and a later call can still do it.
    if (!m_program && Gpu::current()) m_program = std::make_unique<ShaderProgram>(*this);
}

Ref<Shader> Shader::find(std::string_view name) {
    static PerRun<std::vector<Ref<Shader>>> found;
    for (const Ref<Shader>& shader : *found) {
        if (shader && shader->name() == name) return shader;
    }
    for (const ShaderFile& file : shaderFiles) {
        if (file.name == name) return found->emplace_back(makeAsset<Shader>(std::string(name), file.source));
    }
    return nullptr;
}

Ref<Material> Material::copy() const {
    const auto made = makeAsset<Material>(name(), m_shader);
    // Assigns the values alone; name and shader were given above.
    static_cast<Properties&>(*made) = *this;
    return made;
}

} // namespace Engine

void Base::CustomField<Engine::Ref<Engine::Shader>>::read(Engine::Ref<Engine::Shader>& value, JsonView json) {
    value = Engine::Shader::find(json.text());
    if (!value) json.fail("there is no shader " + std::string(json.text()));
}
