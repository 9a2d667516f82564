/*
 * Draws a sprite as one textured quad, for visible sprites and for masks alike. Masks are not
 * drawables: they enter themselves in a list of the stage while enabled, and paintMasks() walks
 * it.
 */
#include "engine/drawing/scene/sprite_renderer.h"

#include "engine/drawing/gpu/painter.h"
#include "engine/drawing/scene/stage.h"
#include "engine/objects/transform.h"

#include <algorithm>

namespace Engine {

static void paintSprite(Painter& painter, const Paint& paint, const Sprite& sprite, const Pose& pose, Colour32 colour,
                        Vector2 flip) {
    const Rect bounds = sprite.bounds(), uv = sprite.uv();
    const auto vertex = [&](float x, float y) {
        const Vector2 share(x, y);
        // The flip mirrors about the origin of the sprite, not its middle: x from -1 to 3 becomes
        // 1 to -3.
        return Vertex{pose.point((bounds.min + bounds.size * share) * flip), uv.min + uv.size * share, colour, share};
    };
    const Vertex quad[] = {vertex(0, 0), vertex(0, 1), vertex(1, 1), vertex(1, 0)};
    painter.quads(paint, quad);
}

void SpriteRenderer::draw(Painter& painter) {
    const Sprite* shown = sprite.get();
    if (!shown || colour.a <= 0) return;
    Paint paint = paintWith(shown->texture().get());
    paint.onlyInMasks = onlyInMasks;
    paintSprite(painter, paint, *shown, transform()->toWorld(), colour, {flipX ? -1.f : 1.f, flipY ? -1.f : 1.f});
}

void SpriteMask::enable() { Stage::current().masks.push_back(this); }
// The stage holds bare pointers, so a mask must leave the list before it goes.
void SpriteMask::disable() { std::erase(Stage::current().masks, this); }

void SpriteMask::draw(Painter& painter) const {
    const Sprite* shape = sprite.get();
    if (shape) paintSprite(painter, {shape->texture().get()}, *shape, transform()->toWorld(), {}, {1, 1});
}

} // namespace Engine
