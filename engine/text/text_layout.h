#pragma once

#include "engine/drawing/painter.h"
#include "engine/math/rect.h"
#include "engine/text/font.h"

#include <span>
#include <string_view>
#include <vector>

namespace Engine {

enum class TextAlignment { TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight };
BOOST_DESCRIBE_ENUM(TextAlignment, TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight)

// How a text is set.
struct TextStyle {
    Ref<Font> font;        // none: the default one
    float fontSize = 36;   // height of a line without extra space, in units of the rectangle
    float minFontSize = 0; // above 0: the text may shrink that far to fit into the rectangle
    TextAlignment alignment = TextAlignment::Centre;
    float lineSpacing = 1;
    float letterSpacing = 0; // in shares of the font size
    bool wraps = true;
    bool hasTags = true;

    bool operator==(const TextStyle&) const = default;
};
BOOST_DESCRIBE_STRUCT(TextStyle, (),
                      (font, fontSize, minFontSize, alignment, lineSpacing, letterSpacing, wraps, hasTags))

// One character as it was laid out; tags are none.
struct TextCharacter {
    char32_t code = 0;
    bool isVisible = false;      // it has a picture: no space and no line break
    std::size_t firstVertex = 0; // of its four: lower left, upper left, upper right, lower right
};

// A text as quads. Known tags: <size=20>, <size=50%>, <color=#ff8800>, <font="name" material="name">,
// <sprite="sheet" name="clock">, <sprite="sheet" index=2>, <nobr>, each with its end, except sprites, which have none.
class TextLayout {
public:
    void set(std::string_view text, const TextStyle& style, Rect area);
    // The room that the text takes, at most as wide as said.
    static Vector2 measure(std::string_view text, const TextStyle& style, float width);

    std::vector<TextCharacter> characters;
    std::vector<Vertex> vertices; // in the space of the rectangle

    // Paints the first characters of it, given vertices as they lie in the world.
    void paint(Painter& painter, std::span<const Vertex> vertices, int characters, const Material* material) const;

private:
    struct Run {             // neighbours with the same paint
        std::size_t end = 0; // vertices
        Ref<Texture> texture;
        Ref<Material> material;
    };
    std::vector<Run> m_runs;
};

} // namespace Engine
