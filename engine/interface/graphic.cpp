/*
 * Caches what a graphic shows in two stages: quads in the space of its rectangle, made by the
 * subclass in `fill`, and a copy of them placed in the world with an alpha. `placedQuads` repeats
 * just the stages whose input has changed. Enabling and disabling ask the canvas and the layout to
 * refresh.
 */
#include "engine/interface/graphic.h"

#include "engine/drawing/assets/material.h"
#include "engine/interface/layout.h"
#include "engine/log/log.h"

#include <algorithm>

namespace Engine {

void Graphic::setColour(Colour colour) {
    if (colour == m_colour) return;
    m_colour = colour;
    redraw();
}

Ref<UiRect> Graphic::rect() const { return as<UiRect>(transform()); }
Ref<Canvas> Graphic::canvas() const { return getInParents<Canvas>(See::All); }

void Graphic::enable() {
    if (!rect()) Log::error("A graphic needs an object with a rectangle", this);
    Canvas::refresh();
    Layout::refresh(*this);
}
void Graphic::disable() {
    Canvas::refresh();
    Layout::refresh(*this);
}

// Needs no `redraw`: the material is not part of the quads and is read in `paint`.
void Graphic::setMaterial(Ref<Material> material) { m_material = material; }

void Graphic::paint(Painter& painter, std::span<const Vertex> quads) const {
    const Ref<Texture> texture = mainTexture();
    painter.quads({.texture = texture.get(), .material = m_material.get()}, quads);
}

void Graphic::fillIn(const Rect& rect) {
    // Set before `fill` runs, so a `redraw` from inside it is not lost.
    m_isFilled = true;
    m_isPlaced = false;
    m_rect = rect;
    m_quads.clear();
    fill(m_quads);
}

void Graphic::fillNow() {
    if (const Ref<UiRect> place = rect()) fillIn(place->rect());
}

std::span<const Vertex> Graphic::placedQuads(const UiRect& place, float alpha) {
    if (const Rect rect = place.rect(); !m_isFilled || rect != m_rect) fillIn(rect);
    const Pose& pose = place.toWorld();
    if (m_isPlaced && place.version() == m_version && alpha == m_alpha) return m_placed;
    m_isPlaced = true;
    m_version = place.version();
    m_alpha = alpha;
    // Starts from the unplaced quads, so neither pose nor alpha is applied twice.
    m_placed = m_quads;
    for (Vertex& vertex : m_placed) {
        vertex.position = pose.point(vertex.position);
        // Rounds to the nearest step: 255 at alpha 0.5 gives 128.
        if (alpha != 1) vertex.colour.a = std::uint8_t(float(vertex.colour.a) * std::clamp(alpha, 0.f, 1.f) + 0.5f);
    }
    return m_placed;
}

void Mask::enable() { Canvas::refresh(); }
void Mask::disable() { Canvas::refresh(); }

} // namespace Engine
