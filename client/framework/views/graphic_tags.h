#pragma once

#include "client/framework/views/content_tag.h"
#include "engine/drawing/assets/material.h"

#include <optional>
#include <string>

// Tags that change how the graphic on their object looks.
namespace Kesmar::UI {

// Sets the alpha of the graphic to a number, or to that share of the alpha that it had at first.
class AlphaTag : public ContentTag {
public:
    void OnAwake() override;
    void SetContent(const Value& value) override;

private:
    bool m_multiplyWithInitialValue = false;
    float m_initialAlpha = 1;

    BOOST_DESCRIBE_CLASS(AlphaTag, (ContentTag), (), (), (m_multiplyWithInitialValue))
};

// A flag chooses one of two alphas for the graphic and the canvas group on its object.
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

// Sets the colour of the graphic.
class ColorTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    BOOST_DESCRIBE_CLASS(ColorTag, (ContentTag), (), (), ())
};

// A flag chooses one of two colours.
class ColorToggleTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    Engine::Colour m_trueColor, m_falseColor;

    BOOST_DESCRIBE_CLASS(ColorToggleTag, (ContentTag), (), (), (m_trueColor, m_falseColor))
};

// Sets the alpha of the canvas group, and so of all below it.
class CanvasGroupAlphaTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    BOOST_DESCRIBE_CLASS(CanvasGroupAlphaTag, (ContentTag), (), (), ())
};

// Sets the material of the graphic. A text gets a copy of its own, because it changes its material.
class MaterialTag : public ContentTag {
public:
    void SetContent(const Value& value) override;
    void OnDestroy() override;

private:
    Engine::Ref<Engine::Material> m_materialToDestroy;

    BOOST_DESCRIBE_CLASS(MaterialTag, (ContentTag), (), (), ())
};

// A flag chooses one of two materials.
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

// Sets the sprite of the image, and on request sizes the image to it.
class SpriteTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    bool m_setNativeSize = false;
    bool m_preserveAspect = false;

    BOOST_DESCRIBE_CLASS(SpriteTag, (ContentTag), (), (), (m_setNativeSize, m_preserveAspect))
};

// Sets the texture of the raw image.
class TextureTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    BOOST_DESCRIBE_CLASS(TextureTag, (ContentTag), (), (), ())
};

// Sets how much of the image is filled, from 0 to 1.
class FillTag : public ContentTag {
public:
    void SetContent(const Value& value) override;

private:
    BOOST_DESCRIBE_CLASS(FillTag, (ContentTag), (), (), ())
};

} // namespace Kesmar::UI
