/*
 * Lays a text out as quads in the object's own space, and carries them into the world only when
 * the layout or the transform's version has changed; other frames paint the placed copy again.
 */
#include "engine/text/text_renderer.h"

#include "engine/objects/transform.h"

#include <limits>

namespace Engine {

void TextRenderer::setText(std::string text) {
    if (text == m_text) return;
    m_text = std::move(text);
    m_isLaidOut = false;
}

void TextRenderer::setColour(Colour colour) {
    if (colour == m_colour) return;
    m_colour = colour;
    m_isLaidOut = false;
}

void TextRenderer::draw(Painter& painter) {
    const Transform& place = *transform();
    const Pose& pose = place.toWorld();
    const bool wasLaidOut = std::exchange(m_isLaidOut, true);
    if (!wasLaidOut) m_layout.set(m_text, m_style, m_colour, {m_area * -0.5f, m_area}, m_quads);
    if (!wasLaidOut || place.version() != m_version) {
        m_version = place.version();
        // Starts from the unplaced quads each time, or one pose would pile up on another.
        m_placed = m_quads;
        for (Vertex& vertex : m_placed) vertex.position = pose.point(vertex.position);
    }
    m_layout.paint(painter, m_placed, std::numeric_limits<int>::max(), sharedMaterial().get());
}

} // namespace Engine
