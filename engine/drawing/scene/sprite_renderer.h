#pragma once

#include "engine/drawing/assets/sprite.h"
#include "engine/drawing/scene/renderer.h"

namespace Engine {

class SpriteRenderer : public Renderer {
public:
    Ref<Sprite> sprite;
    Colour colour;
    bool flipX = false, flipY = false;
    bool onlyInMasks = false; // only where a SpriteMask is

    void draw(Painter& painter) override;

private:
    BOOST_DESCRIBE_CLASS(SpriteRenderer, (Renderer), (sprite, colour, flipX, flipY, onlyInMasks), (), ())
};

// Where its sprite is not transparent, sprites show that are only in masks.
class SpriteMask : public Component {
public:
    Ref<Sprite> sprite;

    void enable() override;
    void disable() override;
    void draw(Painter& painter) const;

private:
    BOOST_DESCRIBE_CLASS(SpriteMask, (Component), (sprite), (), ())
};

} // namespace Engine
