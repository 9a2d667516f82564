/*
 * Shows the effect direction of a tile as a sprite, read from the grouped tile at PostInit; a
 * direction without a sprite hides the renderer.
 */
#include "client/piece_visuals/boosters/effect_direction_visuals.h"

#include "client/board_view/views/tile_view.h"
#include "core/board/config/tile_descriptor.h"

namespace Dunmere {

void EffectDirectionVisuals::PostInit(MatchGroup group) {
    Visuals::PostInit(group);
    SetEffectDirection(Engine::as<TileView>(m_view)->GroupedTile()->effectDirection);
}

void EffectDirectionVisuals::SetEffectDirection(EffectDirection direction) {
    // The direction is the index, so the order must follow the values of EffectDirection.
    const SpriteDef* const sprites[] = {nullptr,         &m_sprites.left,       &m_sprites.right,    &m_sprites.up,
                                        &m_sprites.down, &m_sprites.horizontal, &m_sprites.vertical, &m_sprites.both};
    // A value beyond the table counts as no direction.
    const SpriteDef* sprite = std::size_t(direction) < std::size(sprites) ? sprites[std::size_t(direction)] : nullptr;
    if (sprite) SetSprite(*sprite);
    m_renderer->setEnabled(sprite != nullptr);
}

void EffectDirectionVisuals::SetSprite(const SpriteDef& def) {
    // All four properties are written each time, so nothing of the previous sprite's flips or
    // rotation remains.
    m_renderer->sprite = def.sprite;
    m_renderer->flipX = def.flipX;
    m_renderer->flipY = def.flipY;
    m_renderer->transform()->setLocalAngles({0, 0, def.rotation});
}

} // namespace Dunmere
