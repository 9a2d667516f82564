/*
 * Connects the text layout with the canvas. A setter that changes something asks for a new drawing
 * and a new layout of the surroundings. `fill` then lays the text out and tells the listeners, and
 * `paint` draws the result up to the number of shown characters.
 */
#include "engine/text/text.h"

#include "engine/loop/per_run.h"

namespace Engine {

void TextGraphic::setStyle(TextStyle style) {
    if (style == m_style) return;
    m_style = std::move(style);
    textChanged();
}

void TextGraphic::setFont(Ref<Font> font) {
    TextStyle style = m_style;
    style.font = font;
    setStyle(std::move(style));
}

void TextGraphic::setAlignment(TextAlignment alignment) {
    TextStyle style = m_style;
    style.alignment = alignment;
    setStyle(std::move(style));
}

void TextGraphic::textChanged() {
    redraw();
    Layout::refresh(*this);
}

Event<Ref<TextGraphic>>& TextGraphic::laidOut() {
    static PerRun<Event<Ref<TextGraphic>>> event;
    return *event;
}

void TextGraphic::fill(std::vector<Vertex>& quads) {
    m_layout.set(shownText(), m_style, colour(), rect()->rect(), quads);
    // Fired last, so that listeners find the new characters and can still change the vertices.
    laidOut().fire(this);
}

void TextGraphic::paint(Painter& painter, std::span<const Vertex> quads) const {
    m_layout.paint(painter, quads, m_shown, material().get());
}

void TextGraphic::measure(Axis axis) {
    // The width is measured without a limit. The height depends on the width that the rectangle
    // has by then, so the horizontal axis has to be settled first.
    const float width = axis == Axis::Horizontal ? std::numeric_limits<float>::max() : rect()->size().x;
    along(axis, m_preferred) = along(axis, TextLayout::measure(shownText(), m_style, width));
}

LayoutSize TextGraphic::layoutSize(Axis axis) const { return {0, along(axis, m_preferred), -1}; }

void Text::setText(std::string text) {
    if (text == m_text) return;
    m_text = std::move(text);
    textChanged();
}

void SdfText::setText(std::string text) {
    if (text == m_text) return;
    m_text = std::move(text);
    textChanged();
}

} // namespace Engine
