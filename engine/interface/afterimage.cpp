/*
 * Records the drawing calls of a canvas once and plays them back for a moment, smaller and fainter
 * as time passes. `leave` makes the object and lets the canvas draw into a `Recorder`, which fills
 * the steps; `draw` repeats these until `update` destroys the object. `leave` has to come while
 * the canvas is still active, as an inactive one leaves nothing.
 */
#include "engine/interface/afterimage.h"

#include "engine/drawing/assets/material.h"
#include "engine/loop/time.h"

namespace Engine {

class Afterimage::Recorder final : public Painter {
public:
    explicit Recorder(std::vector<Step>& steps) : m_steps(steps) {}

    void quads(const Paint& paint, std::span<const Vertex> vertices) override { add(Does::Quads, paint, vertices, {}); }
    void triangles(const Paint& paint, std::span<const Vertex> vertices,
                   std::span<const std::uint16_t> corners) override {
        add(Does::Triangles, paint, vertices, corners);
    }
    void beginMask() override { add(Does::BeginMask); }
    void useMask() override { add(Does::UseMask); }
    void endMask() override { add(Does::EndMask); }
    void beginPart(const Component&) override {}

private:
    void add(Does does, const Paint& paint = {}, std::span<const Vertex> vertices = {},
             std::span<const std::uint16_t> corners = {}) {
        // From `BeginMask` up to `UseMask` the quads form the shape of a mask and are marked not
        // to fade. The flag has to change before the step is stored, since the step takes it over.
        if (does == Does::BeginMask || does == Does::UseMask) m_isShape = does == Does::BeginMask;
        m_steps.push_back({does,
                           !m_isShape,
                           const_cast<Texture*>(paint.texture),
                           const_cast<Material*>(paint.material),
                           {vertices.begin(), vertices.end()},
                           {corners.begin(), corners.end()}});
    }

    std::vector<Step>& m_steps;
    bool m_isShape = false;
};

// Without a sorting of its own, a canvas in another one is drawn as a part of that.
static const Canvas& drawnCanvas(const Canvas& canvas) {
    const Ref<Transform> parent = canvas.transform()->parent();
    const auto outer = canvas.hasOwnSorting() || !parent ? nullptr : parent->getInParents<Canvas>();
    return outer ? drawnCanvas(*outer) : canvas;
}

void Afterimage::leave(Canvas& canvas) {
    const Ref<Camera> camera = canvas.touchCamera();
    // No camera means the screen itself, except for a canvas in the world, where it means that
    // nothing shows it.
    const bool isOnScreen = !camera && canvas.root()->kind() != Canvas::Kind::World;
    if ((!camera && !isOnScreen) || !canvas.isActive()) return;
    const Ref<SceneObject> object = make("Afterimage", canvas.transform()->parent());
    object->transform()->setSiblingIndex(canvas.transform()->siblingIndex()); // below what has covered it
    object->transform()->setPosition(canvas.transform()->position());
    const Ref<Afterimage> image = object->add<Afterimage>();
    image->setSortingLayer(drawnCanvas(canvas).sortingLayer());
    image->setSortingOrder(drawnCanvas(canvas).sortingOrder());
    image->m_camera = camera;
    image->m_isOnScreen = isOnScreen;
    Recorder recorder(image->m_steps);
    canvas.draw(recorder);
}

void Afterimage::update() {
    m_age += Time::unscaledDelta();
    if (m_age >= Seconds) destroy(object());
}

void Afterimage::draw(Painter& painter) {
    // At an age of 0.07 the share is 0.5, so the size is 0.9625 and an alpha of 200 becomes 100.
    // Without the limit of 1 a late frame would make alpha negative, and casting that to a byte is
    // undefined.
    const float share = std::min(m_age / Seconds, 1.f), size = 1 - 0.15f * share * share;
    const Vector3 centre = transform()->position();
    std::vector<Vertex> placed;
    for (const Step& step : m_steps) {
        // An id of 0 belongs to a step that never had a texture, which is still drawn.
        if (step.texture.id() != 0 && !step.texture) continue; // it has gone with what was closed
        // Each frame starts from the recorded vertices, or shrinking and fading would add up.
        placed = step.vertices;
        for (Vertex& vertex : placed) {
            vertex.position = mix(centre, vertex.position, size);
            if (step.fades) vertex.colour.a = std::uint8_t(float(vertex.colour.a) * (1 - share));
        }
        const Paint paint{.texture = step.texture.get(), .material = step.material.get()};
        switch (step.does) {
        case Does::Quads:
            painter.quads(paint, placed);
            break;
        case Does::Triangles:
            painter.triangles(paint, placed, step.corners);
            break;
        case Does::BeginMask:
            painter.beginMask();
            break;
        case Does::UseMask:
            painter.useMask();
            break;
        case Does::EndMask:
            painter.endMask();
        }
    }
}

} // namespace Engine
