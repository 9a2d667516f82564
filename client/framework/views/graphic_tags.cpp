/*
 * Turns content values into looks: SetContent reads a number, flag, colour or asset and writes it
 * to a graphic, image, canvas group or material. AlphaTag and AlphaToggleTag measure the first
 * alpha in OnAwake, so content that is multiplied must come after it, else the factor is still 1.
 * MaterialTag and ShaderFloatTag keep a material from one call to the next.
 */
#include "client/framework/views/graphic_tags.h"

#include "client/framework/views/graphic_material_copy.h"
#include "engine/interface/image.h"
#include "engine/text/text.h"

namespace Kesmar::UI {

using Engine::CanvasGroup;
using Engine::Graphic;
using Engine::Material;

static void SetAlpha(Graphic& graphic, float alpha) { graphic.setColour(graphic.colour().withAlpha(alpha)); }

void AlphaTag::OnAwake() { m_initialAlpha = get<Graphic>()->colour().a; }
void AlphaTag::SetContent(const Value& value) {
    // Scales the first alpha and not the present one, so repeated contents do not pile up: a first
    // alpha of 0.8 and a value of 0.5 give 0.4 each time.
    SetAlpha(*get<Graphic>(), value.ToNumber() * (m_multiplyWithInitialValue ? m_initialAlpha : 1));
}

void AlphaToggleTag::OnAwake() {
    if (const auto graphic = get<Graphic>()) m_initialAlpha = graphic->colour().a;
    if (const auto group = get<CanvasGroup>()) m_initialCanvasAlpha = group->alpha;
}
void AlphaToggleTag::SetContent(const Value& value) {
    const float alpha = value.ToFlag() ? m_trueAlpha : m_falseAlpha;
    if (const auto graphic = get<Graphic>()) {
        SetAlpha(*graphic, alpha * (m_multiplyWithInitialValue ? m_initialAlpha : 1));
    }
    if (const auto group = get<CanvasGroup>()) {
        group->alpha = alpha * (m_multiplyWithInitialValue ? m_initialCanvasAlpha : 1);
    }
}

void ColorTag::SetContent(const Value& value) { get<Graphic>()->setColour(value.As<Engine::Colour>()); }
void ColorToggleTag::SetContent(const Value& value) {
    get<Graphic>()->setColour(value.ToFlag() ? m_trueColor : m_falseColor);
}

void CanvasGroupAlphaTag::SetContent(const Value& value) {
    if (const auto group = get<CanvasGroup>()) group->alpha = value.ToNumber(); // none in the frame of its destruction
}

void MaterialTag::SetContent(const Value& value) {
    const auto material = Engine::as<Material>(value.ToObject());
    const auto graphic = get<Graphic>();
    // Anything but a text takes the material itself, even an empty one; a text keeps what it has
    // when none is given.
    if (!Engine::as<Engine::SdfText>(graphic)) return graphic->setMaterial(material);
    if (!material) return;
    const auto copy = material->copy();
    graphic->setMaterial(copy);
    // The graphic already holds the new copy, so the one before it can go.
    Engine::destroy(std::exchange(m_materialToDestroy, copy));
}
void MaterialTag::OnDestroy() {
    Engine::destroy(m_materialToDestroy);
    ContentTag::OnDestroy();
}

void MaterialToggleTag::SetContent(const Value& value) {
    get<Graphic>()->setMaterial(value.ToFlag() ? m_trueMaterial : m_falseMaterial);
}

void ShaderFloatTag::SetContent(const Value& value) {
    // Looked up at the first content and then kept, so a later change of the graphic's material is
    // not followed.
    if (!m_material) {
        const auto copy = get<GraphicMaterialCopy>();
        m_material = copy ? copy->Material() : get<Graphic>()->material();
    }
    m_material->set(Engine::Property(m_shaderVariableName), value.ToNumber());
}

void SpriteTag::SetContent(const Value& value) {
    const auto image = get<Engine::Image>();
    image->setKeepsAspect(m_preserveAspect);
    image->setSprite(value.As<Engine::Ref<Engine::Sprite>>());
    // Must follow setSprite, because the size is taken from the sprite.
    if (m_setNativeSize) image->setNativeSize();
}

void TextureTag::SetContent(const Value& value) {
    get<Engine::RawImage>()->setTexture(value.As<Engine::Ref<Engine::Texture>>());
}

void FillTag::SetContent(const Value& value) {
    if (const auto image = get<Engine::Image>()) image->setFillAmount(value.ToNumber());
}

} // namespace Kesmar::UI
