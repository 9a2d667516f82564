#pragma once

#include "engine/drawing/properties.h"

#include <memory>
#include <string>

namespace Engine {

class ShaderProgram;

// How surfaces are coloured: a GLSL file in `engine/drawing/shaders/`, named by its path there: "Sprites/Default".
// The inputs that it declares can be set in materials.
class Shader : public Asset {
public:
    static Ref<Shader> find(std::string_view name); // none for an unknown name
    bool has(Property input) const;

    explicit Shader(std::string_view source);
    ~Shader() override;

private:
    friend class Gpu;

    std::string m_source;
    Properties m_inputs; // with their values where no material sets them
    std::unique_ptr<ShaderProgram> m_program;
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
};

} // namespace Engine
