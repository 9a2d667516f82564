#pragma once

#include "engine/interface/graphic.h"
#include "engine/interface/layout.h"
#include "engine/text/text_layout.h"

#include <limits>
#include <string>

namespace Engine {

// What the two kinds of text in a canvas share.
class TextGraphic : public Graphic, public LayoutSource {
public:
    const TextStyle& style() const { return m_style; }
    void setStyle(TextStyle style);
    void setFont(Ref<Font> font);
    void setAlignment(TextAlignment alignment);

    // Lays the text out now instead of at the next drawing. That works without a screen too.
    void rebuild() { fillNow(); }

    const std::vector<TextCharacter>& characters() const { return m_layout.characters; } // as laid out last
    int shownCharacters() const { return m_shown; }
    void setShownCharacters(int count) { m_shown = count; } // all by default

    // Of the characters, in the space of the rectangle. Changes hold until the text is laid out again, and
    // `verticesChanged` brings them to the screen.
    std::vector<Vertex>& vertices() { return quads(); }
    void verticesChanged() { quadsChanged(); }

    // Told after each layout, with the text that it was.
    static Event<Ref<TextGraphic>>& laidOut();

    void measure(Axis axis) override;
    LayoutSize layoutSize(Axis axis) const override;

protected:
    virtual const std::string& shownText() const = 0;
    void textChanged();

    void fill(std::vector<Vertex>& quads) override;
    void paint(Painter& painter, std::span<const Vertex> quads) const override;

private:
    TextStyle m_style;
    TextLayout m_layout;
    int m_shown = std::numeric_limits<int>::max();
    Vector2 m_preferred;

    BOOST_DESCRIBE_CLASS(TextGraphic, (Graphic), (), (), (m_style))
};

// A plain text. A subclass may show something else than what it is given.
class Text : public TextGraphic {
public:
    virtual const std::string& text() const { return m_text; }
    virtual void setText(std::string text);

protected:
    const std::string& shownText() const final { return text(); }

private:
    std::string m_text;

    BOOST_DESCRIBE_CLASS(Text, (TextGraphic), (), (), (m_text))
};

// The text that screens are made of. What it is given is what it shows.
class SdfText : public TextGraphic {
public:
    const std::string& text() const { return m_text; }
    void setText(std::string text);

protected:
    const std::string& shownText() const final { return m_text; }

private:
    std::string m_text;

    BOOST_DESCRIBE_CLASS(SdfText, (TextGraphic), (), (), (m_text))
};

} // namespace Engine
