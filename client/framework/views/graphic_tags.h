#pragma once

#include "client/framework/views/content_tag.h"
#include "engine/drawing/assets/material.h"

#include <optional>
#include <string>

// Tags that change how the graphic on their object looks.
namespace Kesmar::UI {

class AlphaTag : public ContentTag {
public:
    void OnAwake() override;
    void SetContent(const Value& value) override;

private:
    bool m_multiplyWithInitialValue = false;
    float m_initialAlpha = 1;

    BOOST_DESCRIBE_CLASS(AlphaTag, (ContentTag), (), (), (m_multiplyWithInitialValue))
};

// Of a graphic, a canvas group, or both.
class AlphaToggleTag : public ContentTag {
public:
    void OnAwake() override;
    void SetContent(const Value& value) override;

private:
    float m_trueAlpha = 1, m_falseAlpha = 1;
    bool m_multiplyWithInitialValue = false;
    float m_initialAlpha = 1, m_initialCanvasAlpha = 1;

    BOOST_DESCRIBE_CLASS(AlphaToggleTag, (ContentTag), (), (), (m_trueAlpha, m_falseAlpha, m_multiplyWithInitialValue))
};

class ColorTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    BOOST_DESCRIBE_CLASS(ColorTag, (ContentTag), (), (), ())
};

class ColorToggleTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    Engine::Colour m_trueColor, m_falseColor;

    BOOST_DESCRIBE_CLASS(ColorToggleTag, (ContentTag), (), (), (m_trueColor, m_falseColor))
};

class CanvasGroupAlphaTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    BOOST_DESCRIBE_CLASS(CanvasGroupAlphaTag, (ContentTag), (), (), ())
};

// A text gets a copy of its own, because it changes its material.
class MaterialTag : public ContentTag {
public:
    void SetContent(const Value& value) override;
    void OnDestroy() override;

private:
    Engine::Ref<Engine::Material> m_materialToDestroy;

    BOOST_DESCRIBE_CLASS(MaterialTag, (ContentTag), (), (), ())
};

class MaterialToggleTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    Engine::Ref<Engine::Material> m_trueMaterial, m_falseMaterial;

    BOOST_DESCRIBE_CLASS(MaterialToggleTag, (ContentTag), (), (), (m_trueMaterial, m_falseMaterial))
};

// Sets an input of the given material, else of the one that is on the object.
class ShaderFloatTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    std::string m_shaderVariableName;
    Engine::Ref<Engine::Material> m_material;

    BOOST_DESCRIBE_CLASS(ShaderFloatTag, (ContentTag), (), (), (m_shaderVariableName, m_material))
};

class SpriteTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    bool m_setNativeSize = false;
    bool m_preserveAspect = false;

    BOOST_DESCRIBE_CLASS(SpriteTag, (ContentTag), (), (), (m_setNativeSize, m_preserveAspect))
};

class TextureTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    BOOST_DESCRIBE_CLASS(TextureTag, (ContentTag), (), (), ())
};

class FillTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    BOOST_DESCRIBE_CLASS(FillTag, (ContentTag), (), (), ())
};

} // namespace Kesmar::UI
