/*
 * Holds the image settings for seven cases of direction, together with the one renderer that shows
 * the arrow. The sorting of the piece passes through here to that renderer: the layer goes on
 * unchanged, the order with an offset of its own.
 */
#pragma once

#include "client/board_view/visuals/visuals.h"
#include "client/common.h"
#include "core/board/config/piece_types.h"
#include "engine/drawing/scene/sprite_renderer.h"

namespace Dunmere {

// An arrow on a piece: which way its effect goes.
class EffectDirectionVisuals : public Visuals {
public:
    // The turn and the flips let a single image serve several directions.
    struct SpriteDef {
        Ref<Engine::Sprite> sprite;
        float rotation = 0;
        bool flipX = false, flipY = false;
    };
    struct Sprites {
        SpriteDef left, right, horizontal, up, down, vertical, both;
    };

    void PostInit(MatchGroup group) override;
    void SetSortingLayer(const std::string& layer) override { m_renderer->setSortingLayer(layer); }
    void SetSortingOrder(int order) override { m_renderer->setSortingOrder(order + m_sortingOffset); }
    void SetEffectDirection(EffectDirection direction);
    void SetSprite(const SpriteDef& def);

private:
    Ref<Engine::SpriteRenderer> m_renderer;
    Sprites m_sprites;
    // Added to each order that comes in: with 2, an order of 10 reaches the renderer as 12.
    int m_sortingOffset = 0;

    BOOST_DESCRIBE_CLASS(EffectDirectionVisuals, (Visuals), (), (), (m_renderer, m_sprites, m_sortingOffset))
};
BOOST_DESCRIBE_STRUCT(EffectDirectionVisuals::SpriteDef, (), (sprite, rotation, flipX, flipY))
BOOST_DESCRIBE_STRUCT(EffectDirectionVisuals::Sprites, (), (left, right, horizontal, up, down, vertical, both))

} // namespace Dunmere
