#pragma once

#include "engine/drawing/scene/renderer.h"
#include "engine/text/text_layout.h"

#include <string>

namespace Engine {

// A text in the world, around the place of its object. Its sizes are those of the world.
class TextRenderer final : public Renderer {
public:
    const std::string& text() const { return m_text; }
    void setText(std::string text);
    Colour colour() const { return m_colour; }
    void setColour(Colour colour);

    void draw(Painter& painter) override;

private:
    std::string m_text;
    Colour m_colour;
    TextStyle m_style{.size = 1};
    Vector2 m_area{10, 1}; // to which it is aligned, and in which it wraps

    TextLayout m_layout;
    std::vector<Vertex> m_quads, m_placed;
    bool m_isLaidOut = false;
    unsigned m_version = 0;

    BOOST_DESCRIBE_CLASS(TextRenderer, (Renderer), (), (), (m_text, m_colour, m_style, m_area))
};

} // namespace Engine
