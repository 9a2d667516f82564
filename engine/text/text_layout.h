#pragma once

#include "engine/drawing/assets/sprite.h"
#include "engine/drawing/gpu/painter.h"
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
    Ref<Font> font; // none: the standard one
    float size = 36;
    float minSize = 0; // above 0: a text that does not fit into its area shrinks as far as that
    TextAlignment alignment = TextAlignment::Centre;
    float lineSpacing = 1;
    float letterSpacing = 0; // in shares of the size
    bool wraps = true;
    bool hasTags = true;

    bool operator==(const TextStyle&) const = default;
};
BOOST_DESCRIBE_STRUCT(TextStyle, (), (font, size, minSize, alignment, lineSpacing, letterSpacing, wraps, hasTags))

// A character as it was laid out. Tags are none, a sprite is one.
struct TextCharacter {
    char32_t code = 0;
    bool isVisible = false;      // it has a picture: it is no space and no end of a line
    std::size_t firstVertex = 0; // of four: lower left, upper left, upper right, lower right
    float left = 0, right = 0;   // of the room that it takes in its line
};

// Pictures for texts, by name: <sprite="sdf_ui" name="clock"> takes "clock" from the file "text/sdf_ui.asset.json".
class SpriteSheet final : public Asset {
public:
    struct Entry {
        std::string name;
        Ref<Sprite> sprite;
    };
    const std::vector<Entry>& sprites() const { return m_same ? m_same->m_sprites : m_sprites; }

private:
    std::vector<Entry> m_sprites;
    Ref<SpriteSheet> m_same; // the sheet for which this is another name

    BOOST_DESCRIBE_CLASS(SpriteSheet, (Asset), (), (), (m_sprites, m_same))
};
BOOST_DESCRIBE_STRUCT(SpriteSheet::Entry, (), (name, sprite))

// A text as quads. It may have tags, which end as in </size>; what is no known tag is shown:
//   <size=20> or <size=50%>   <color=#ff8800>   <font="name" material="name">   <nobr>
//   <sprite="sheet" name="clock"> or <sprite="sheet" index=2>, without an end
// Fonts, materials and sheets are the files of these names in `content/text/`.
class TextLayout {
public:
    static constexpr std::size_t MaxCharacters = 16'000; // the rest is left out

    void set(std::string_view text, const TextStyle& style, Colour colour, Rect area, std::vector<Vertex>& quads);
    static Vector2 measure(std::string_view text, const TextStyle& style, float width);

    std::vector<TextCharacter> characters;

    // Paints the quads of the first characters, wherever they lie by now. Without a material with the usual one.
    void paint(Painter& painter, std::span<const Vertex> quads, int count, const Material* material) const;

private:
    struct Run {         // of quads with the same paint
        std::size_t end; // the vertex behind it
        Ref<Texture> texture;
        Ref<Material> material;
        bool isSprite;
    };
    void add(std::size_t end, const Ref<Texture>& texture, const Ref<Material>& material, bool isSprite);

    std::vector<Run> m_runs;
};

} // namespace Engine
