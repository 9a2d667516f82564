/*
 * Finds what shows on the screen by painting the stage with a painter that draws nothing and
 * gathers boxes. For each camera, and once without one, beginPart opens an entry and the vertices
 * that follow widen its rectangle. Entries that miss the screen are then dropped, and the rest
 * keep the order of painting.
 */
#include "support/drawn.h"

#include "engine/device/screen.h"
#include "engine/drawing/gpu/painter.h"
#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/stage.h"

#include <algorithm>

namespace Engine {

namespace {

class Lister final : public Painter {
public:
    explicit Lister(const Camera* camera) : m_camera(camera) {}

    // Needs an entry from beginPart, as it writes to the last one. Without a camera the positions
    // count as pixels of the screen already.
    void quads(const Paint&, std::span<const Vertex> vertices) override {
        if (m_isShape) return;
        for (const Vertex& vertex : vertices) {
            const Vector2 point = m_camera ? m_camera->worldToScreen(vertex.position) : vertex.position;
            Rect& rect = all.back().rect;
            all.back().opacity = std::max(all.back().opacity, vertex.colour.a / 255.f);
            // The first vertex replaces the rectangle that the entry began with, which would
            // otherwise become part of the box.
            rect = m_isEmpty ? Rect{point, {}} : rect.with({point, {}});
            m_isEmpty = false;
        }
    }
    void triangles(const Paint& paint, std::span<const Vertex> vertices, std::span<const std::uint16_t>) override {
        quads(paint, vertices);
    }
    // What is painted until useMask only gives the mask its shape, so it must not widen the box of
    // the part.
    void beginMask() override { m_isShape = true; }
    void useMask() override { m_isShape = false; }
    void endMask() override {}
    // A part that is no Drawable takes the layer and order of the last Drawable before it in this
    // pass, or an empty layer and 0.
    void beginPart(const Component& part) override {
        if (const auto* drawable = as<Drawable>(const_cast<Component*>(&part))) {
            m_layer = drawable->sortingLayer();
            m_order = drawable->sortingOrder();
        }
        all.push_back({part.object(), m_layer, m_order, {}});
        m_isEmpty = true;
    }

    std::vector<Drawn> all;

private:
    const Camera* m_camera;
    std::string m_layer;
    int m_order = 0;
    bool m_isShape = false, m_isEmpty = true;
};

} // namespace

std::vector<Drawn> listDrawn() {
    std::vector<const Camera*> cameras;
    for (const Ref<Camera>& camera : Camera::all()) cameras.push_back(camera.get());
    // The pass without a camera comes last, since the list runs from back to front.
    cameras.push_back(nullptr);

    std::vector<Drawn> all;
    for (const Camera* camera : cameras) {
        Lister lister(camera);
        Stage::current().paint(camera, lister);
        std::erase_if(lister.all, [](const Drawn& drawn) { return !drawn.rect.overlaps({{}, Screen::size()}); });
        all.insert(all.end(), lister.all.begin(), lister.all.end());
    }
    return all;
}

} // namespace Engine
