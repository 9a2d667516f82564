#pragma once

#include "engine/drawing/assets/properties.h"

#include <array>
#include <memory>
#include <string_view>
#include <vector>

namespace Engine {

class ShaderProgram;

// How surfaces are coloured: a GLSL file in `engine/drawing/shaders/`, which says there how to write one. Its name is
// its path in that folder: "Sprites/Default".
class Shader : public Asset {
public:
    static Ref<Shader> find(std::string_view name); // none for an unknown name
    bool has(Property input) const;
    void warmUp() const; // compiles it now, so that its first use does not stall

    explicit Shader(std::string_view source);
    ~Shader() override;

private:
    friend class Batches;
    friend class ShaderProgram;

    struct Input {
        Property name;
        std::string_view type;
        std::array<float, 4> initial; // where no material sets it

        bool isTexture() const { return type == "sampler2D"; }
        int size() const; // in floats
    };

    const std::string_view m_source;
    std::vector<Input> m_inputs;
    bool m_takesWholeTextures = false;
    bool m_movesSurfaces = false;
    mutable std::unique_ptr<ShaderProgram> m_program; // made when something is drawn with it
};

// A shader with values for its inputs. From a file "glow.material.json", or by code: `makeAsset<Material>("glow")`.
class Material : public Asset, public Properties {
public:
    explicit Material(Ref<Shader> shader = Shader::find("Sprites/Default")) : m_shader(shader) {}
    Ref<Material> copy() const; // of the same name

    const Ref<Shader>& shader() const { return m_shader; }
    void setShader(Ref<Shader> shader) { m_shader = shader; }
    bool has(Property input) const { return m_shader && m_shader->has(input); }

    Ref<Texture> mainTexture() const { return texture("_MainTex"); }
    void setMainTexture(Ref<Texture> texture) { set("_MainTex", texture); }

private:
    Ref<Shader> m_shader;

    BOOST_DESCRIBE_CLASS(Material, (Asset, Properties), (), (), (m_shader))
};

} // namespace Engine

// By its name.
template<> struct Base::CustomField<Engine::Ref<Engine::Shader>> {
    static void read(Engine::Ref<Engine::Shader>& value, JsonView json);
    static void write(const Engine::Ref<Engine::Shader>& value, JsonWriter& json) {
        value ? json.text(value->name()) : json.null();
    }
};
