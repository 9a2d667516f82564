/*
 * Dresses sprites by giving each target of a skin its sprite, material and colour. The setters
 * reach the renderer through FindRenderer, which looks it up on first use.
 */
#include "client/piece_visuals/sprites/skinned_sprite.h"

#include <algorithm>

namespace Dunmere {

void SkinnedSprite::Skin::Apply() const {
    for (const Element& element : elements) {
        element.target->SetSprite(element.sprite);
        element.target->SetMaterial(element.material);
        element.target->SetColor(element.color);
    }
}

const SkinnedSprite::Skin* SkinnedSprite::Skin::Find(const std::vector<Skin>& skins, const std::string& name) {
    const auto found = std::find_if(skins.begin(), skins.end(), [&](const Skin& skin) { return skin.name == name; });
    // The pointer leads into the vector of the caller and holds only as long as that vector is not
    // changed.
    return found != skins.end() ? &*found : nullptr;
}

Engine::SpriteRenderer& SkinnedSprite::FindRenderer() {
    if (!m_renderer) {
        m_renderer = get<Engine::SpriteRenderer>();
        // Kept before a setter can replace it, so that a later skin without a material brings it
        // back.
        m_defaultMaterial = m_renderer->sharedMaterial();
    }
    return *m_renderer;
}

void SkinnedSprite::SetSprite(Ref<Engine::Sprite> sprite) { FindRenderer().sprite = sprite; }
void SkinnedSprite::SetColor(Engine::Colour color) { FindRenderer().colour = color; }
void SkinnedSprite::SetMaterial(Ref<Engine::Material> material) {
    Engine::SpriteRenderer& renderer = FindRenderer();
    renderer.setSharedMaterial(material ? material : m_defaultMaterial);
}

} // namespace Dunmere
