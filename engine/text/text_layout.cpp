/*
 * Turns a text with tags into quads and paints them. Reader makes a list of letters with their
 * widths at full size, Lines divides that list and finds the scale at which it fits, and
 * `TextLayout::set` places each letter and groups the quads into runs. `measure` needs only the
 * first two steps. `paint` relies on the characters and runs of the last `set`, so it has to get
 * the quads that belong to them.
 */
#include "engine/text/text_layout.h"

#include "base/text.h"
#include "engine/content/assets.h"
#include "engine/drawing/assets/material.h"
#include "engine/drawing/assets/sprite.h"
#include "engine/loop/per_run.h"
#include "engine/text/glyphs.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <optional>

namespace Engine {

namespace {

constexpr float Endless = std::numeric_limits<float>::max();

// Sizes and widths are those of the text at its full size.
struct Letter {
    // Characters as read: a tab stays a tab here although it is drawn as a space, and a sprite has
    // 0xFFFC.
    char32_t code;
    float size, width;
    Colour32 colour;
    // Points into the map of its FontFace, which keeps its entries in place.
    const Glyph* glyph; // none for sprites and ends of lines
    Ref<Material> material;
    Ref<Sprite> sprite;
    bool mayBreakBefore;
};

// Letters from `begin` up to but not including `end`. A '\n' lies in no line: the next one begins
// after it.
struct Line {
    std::size_t begin, end;
    float width, size; // the largest size in it
};

bool isSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }

// Scripts without spaces between words: Chinese and Japanese.
bool isWrittenTogether(char32_t c) { return (c >= 0x2E80 && c < 0xAC00) || (c >= 0xF900 && c < 0xFB00) || c >= 0xFF00; }

bool isOneOf(char32_t c, std::u32string_view list) { return list.find(c) != list.npos; }

// The languages of the game need no more of Unicode's rules than these. The libunibreak of Debian 12 is version 1.1,
// with tables of 2013, and wants the whole text at once, while tags and sprites come here letter by letter.
bool mayBreakBetween(char32_t before, char32_t after) {
    if (isSpace(after)) return false; // it hangs over the end of the line
    // 0x200B is the space of no width, which is there to allow a break.
    if (isSpace(before) || before == 0x200B) return true;
    // Digits and the ASCII signs before them stay with the dash, so "3-5" and "-5" are not
    // divided, while "well-known" may be.
    if (before == '-' || before == 0x2013) return after > '9';
    if (!isWrittenTogether(before) && !isWrittenTogether(after)) return false;
    // Here at least one side is written without spaces, so a break is fine unless it puts a
    // closing mark or small kana at the start of a line or an opening bracket at the end of one.
    return !isOneOf(
               after,
               U"、。，．・：；？！ー）」』】〕〉》ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ々ゝゞ…‥,.!?:;)%") &&
           !isOneOf(before, U"（「『【〔〈《(");
}

// From 0 to just under 1000. NaN fails the comparisons and is refused too.
std::optional<float> toNumber(std::string_view text) {
    const auto number = Base::toNumber<float>(text);
    return number && *number >= 0 && *number < 1000 ? number : std::nullopt;
}

std::optional<Colour32> toColour(std::string_view text) {
    std::uint32_t value = 0;
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return std::nullopt;
    // The check of `end` refuses a text that is only partly hexadecimal, since from_chars stops at
    // the first other character without an error.
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    // Without an alpha it is opaque: #FF8000 becomes FF8000FF, which is 255, 128, 0, 255.
    if (text.size() == 7) value = value << 8 | 255;
    const auto part = [value](int shift) { return std::uint8_t(value >> shift); };
    return Colour32(part(24), part(16), part(8), part(0));
}

// Turns a text with tags into letters.
class Reader {
public:
    // The first entry of each stack is the style's own value. Closing tags cannot remove it, so
    // `back()` is valid at all times.
    Reader(const TextStyle& style, Colour colour)
        : m_style(style), m_colour(colour), m_sizes{style.size}, m_colours{colour}, m_fonts{{style.font, nullptr}} {
        if (!style.font) m_fonts.front().font = Font::standard();
    }

    // What stands before a '<' is added as it is, then the part up to the next '>' is tried as a
    // tag. If that is none, the '<' becomes a letter and reading goes on right behind it, so "a<b"
    // shows as written. The letters are moved out at the end, so a reader is good for one text.
    std::vector<Letter> read(std::string_view text) {
        while (!text.empty() && letters.size() < TextLayout::MaxCharacters) {
            const std::size_t tag = m_style.hasTags ? text.find('<') : text.npos;
            for (const char32_t code : Base::codePoints(text.substr(0, tag))) add(code);
            if (tag == text.npos) break;
            text.remove_prefix(tag + 1);
            const std::size_t end = text.find('>');
            if (end != text.npos && readTag(text.substr(0, end))) {
                text.remove_prefix(end + 1);
            } else {
                add('<');
            }
        }
        // The loop checks the limit only between tags, so one long stretch can go beyond it.
        if (letters.size() > TextLayout::MaxCharacters) letters.resize(TextLayout::MaxCharacters);
        return std::move(letters);
    }

private:
    struct Face {
        Ref<Font> font;
        Ref<Material> material;
    };

    struct Found {
        FontFace* face = nullptr;
        unsigned index = 0;
    };
    // In the font itself, then in its fallbacks and in theirs.
    static Found find(const Ref<Font>& font, char32_t code, int depth = 2) {
        // The depth also ends the search when fonts name each other as fallbacks. Index 0 means
        // that a face lacks the character.
        FontFace* face = font ? font->face() : nullptr;
        if (const unsigned index = face ? face->find(code) : 0) return {face, index};
        if (depth == 0 || !font) return {};
        for (const Ref<Font>& fallback : font->fallbacks()) {
            if (const Found found = find(fallback, code, depth - 1); found.face) return found;
        }
        return {};
    }

    void add(char32_t code) {
        // So "\r\n" ends one line and leaves no letter behind.
        if (code == '\r') return;
        Letter letter{
            .code = code, .size = m_sizes.back(), .colour = m_colours.back(), .material = m_fonts.back().material};
        if (code == '\t') code = ' '; // there are no tab stops, and no font has a glyph for it
        if (code != '\n') {
            Found found = find(m_fonts.back().font, code);
            // The index is still 0 here, which is the glyph that fonts have for missing
            // characters.
            if (!found.face)
                found.face = m_fonts.front().font ? m_fonts.front().font->face() : nullptr; // its empty box
            if (found.face) {
                letter.glyph = &found.face->glyph(found.index);
                // Spacing is a share of the size like the advance: 0.5 + 0.02 at size 40 gives
                // 20.8.
                float width = letter.glyph->advance + m_style.letterSpacing;
                // Kerning goes into the width of the letter before, which moves this one: -0.05 at
                // size 40 brings it 2 closer. Indexes mean something only within their own face,
                // so both letters must come from the same one.
                if (found.face == m_last.face && !letters.empty()) {
                    letters.back().width += found.face->kerning(m_last.index, found.index) * letter.size;
                }
                letter.width = width * letter.size;
            }
            m_last = found;
        }
        add(std::move(letter));
    }

    void add(Letter letter) {
        // Inside nobr only the first letter may begin a new line, so the whole stretch can move
        // down but is not divided.
        letter.mayBreakBefore = !letters.empty() && (m_unbroken == 0 || m_isUnbrokenNew) &&
                                mayBreakBetween(letters.back().code, letter.code);
        m_isUnbrokenNew = false;
        letters.push_back(std::move(letter));
    }

    // False makes `read` show the tag as plain text. That happens to unknown names, bad values and
    // closing tags that have nothing to close.
    bool readTag(std::string_view tag) {
        if (tag == "nobr") {
            // Counted, so that an inner closing tag does not end an outer stretch.
            m_isUnbrokenNew = m_unbroken++ == 0;
            return true;
        }
        // The count is tested before it goes down, so closing the last one still returns true.
        if (tag == "/nobr") return m_unbroken > 0 && m_unbroken--;
        if (tag == "/size") return end(m_sizes);
        if (tag == "/color") return end(m_colours);
        if (tag == "/font") return end(m_fonts);

        // name=value name="value"
        std::string_view first, value, second, other;
        // The second pair is needed only if something follows the first. Size and colour do not
        // look at it.
        if (!readPair(tag, first, value) || (!tag.empty() && !readPair(tag, second, other))) return false;
        if (first == "size") return readSize(value);
        if (first == "color") return readColour(value);
        if (first == "font") return readFont(value, other);
        return first == "sprite" && readSprite(value, second, other);
    }

    template<class T> static bool end(std::vector<T>& values) {
        // The last entry is the style's own and has to stay.
        if (values.size() < 2) return false;
        values.pop_back();
        return true;
    }

    // Takes one pair from the front of the tag and leaves the rest: sprite="a b" name=x gives
    // sprite and a b, and name=x remains. Without quotes the value ends at the next space or the
    // end of the tag. A quote that is not closed refuses it.
    static bool readPair(std::string_view& tag, std::string_view& name, std::string_view& value) {
        const std::size_t equals = tag.find('=');
        if (equals == tag.npos) return false;
        name = tag.substr(0, equals);
        tag.remove_prefix(equals + 1);
        const bool isQuoted = tag.starts_with('"');
        if (isQuoted) tag.remove_prefix(1);
        const std::size_t length = tag.find(isQuoted ? '"' : ' ');
        if (isQuoted && length == tag.npos) return false;
        value = tag.substr(0, length);
        tag.remove_prefix(std::min(tag.size(), length == tag.npos ? tag.size() : length + 1));
        while (tag.starts_with(' ')) tag.remove_prefix(1);
        return true;
    }

    bool readSize(std::string_view value) {
        const bool isShare = value.ends_with('%');
        if (isShare) value.remove_suffix(1);
        const auto number = toNumber(value);
        // A percentage refers to the size around it, so 50% within 40 is 20, and 50% within that
        // is 10.
        if (number) m_sizes.push_back(isShare ? *number / 100 * m_sizes.back() : *number);
        return bool(number);
    }
    bool readColour(std::string_view value) {
        auto colour = toColour(value);
        if (!colour) return false;
        // The alpha of the whole text counts here too, so coloured parts fade with the rest: 255
        // at half alpha gives 128.
        colour->a = std::uint8_t(float(colour->a) * m_colour.a + 0.5f);
        m_colours.push_back(*colour);
        return true;
    }
    bool readFont(std::string_view name, std::string_view material) {
        const auto font = Assets::get<Font>("/text/" + std::string(name));
        if (!font) return false;
        // Without a material of its own the letter has null, and `paint` uses that of the whole
        // text.
        m_fonts.push_back({font, material.empty() ? nullptr : Assets::get<Material>("/text/" + std::string(material))});
        return true;
    }
    bool readSprite(std::string_view sheetName, std::string_view key, std::string_view value) {
        const auto sheet = Assets::get<SpriteSheet>("/text/" + std::string(sheetName));
        if (!sheet) return false;
        const auto& sprites = sheet->sprites();
        // An index past the end is held to the size, which is `end()` and refused below. All but a
        // valid index is looked up as a name.
        const auto index = key == "index" ? Base::toNumber<std::size_t>(value) : std::nullopt;
        const auto found = index ? sprites.begin() + std::ptrdiff_t(std::min(*index, sprites.size()))
                                 : std::find_if(sprites.begin(), sprites.end(),
                                                [&](const SpriteSheet::Entry& entry) { return entry.name == value; });
        if (found == sprites.end() || !found->sprite) return false;
        const Vector2 pixels = found->sprite->rect().size;
        const float size = m_sizes.back();
        // As high as 1.1 of the size, and as wide as the proportions ask: 64 by 32 pixels at size
        // 40 become 88 by 44. White keeps the sprite's own colours, while its alpha follows the
        // text.
        add(Letter{.code = 0xFFFC,
                   .size = size,
                   .width = size * SpriteHeight * pixels.x / pixels.y,
                   .colour = Colour32(255, 255, 255, m_colours.back().a),
                   .sprite = found->sprite});
        // No kerning between the letters on both sides of a sprite.
        m_last = {};
        return true;
    }

    const TextStyle& m_style;
    const Colour m_colour;
    std::vector<float> m_sizes;
    std::vector<Colour32> m_colours;
    std::vector<Face> m_fonts;
    int m_unbroken = 0;
    bool m_isUnbrokenNew = false;
    Found m_last;

public:
    static constexpr float SpriteHeight = 1.1f, SpriteBottom = -0.2f; // in shares of the size
    std::vector<Letter> letters;
};

// A text in lines, at its full size or smaller.
class Lines {
public:
    // Keeps references, so the letters and the style have to outlive it. Heights come from the
    // style's font alone, even where tags choose other fonts.
    Lines(const std::vector<Letter>& letters, const TextStyle& style) : m_letters(letters), m_style(style) {
        const Ref<Font> font = style.font ? style.font : Font::standard();
        m_face = font ? font->face() : nullptr;
    }

    // Whether that worked without dividing a word.
    bool breakAt(float width) {
        lines.clear();
        bool isWhole = true;
        // `chance` is the last place where the line may end. It is of use only when it lies after
        // `begin`.
        std::size_t begin = 0, chance = 0;
        float used = 0;
        for (std::size_t i = 0; i < m_letters.size(); ++i) {
            const Letter& letter = m_letters[i];
            if (letter.code == '\n') {
                end(begin, i);
                begin = chance = i + 1;
                used = 0;
                continue;
            }
            if (letter.mayBreakBefore) chance = i;
            used += letter.width;
            // Spaces may hang over the edge. The first letter of a line stays even if it is too
            // wide, otherwise the line would be empty and the loop would not get on.
            if (used <= width || isSpace(letter.code) || i == begin) continue;
            // The line offers no place to break, so the word is divided before this letter.
            if (chance <= begin) {
                isWhole = false;
                chance = i;
            }
            end(begin, chance);
            begin = chance;
            used = 0;
            // The letters that move down count for the new line. With "ab cde", letters of 25 and
            // a width of 100, the d is too much at 125: the line ends before the c, and the new
            // one begins with c and d at 50.
            for (std::size_t moved = begin; moved <= i; ++moved) used += m_letters[moved].width;
        }
        // Added even when it is empty, so a text that ends with '\n' has an empty last line.
        end(begin, m_letters.size());
        return isWhole;
    }

    // The largest scale, 1 or less, at which the text fits into the area.
    float fit(Vector2 area) {
        // The letters keep their full size, and the area is enlarged instead: a width of 200 at
        // scale 0.5 breaks at 400.
        const auto fits = [&](float scale) {
            const bool isWhole = breakAt(m_style.wraps ? area.x / scale : Endless);
            return isWhole && height() * scale <= area.y && width() * scale <= area.x;
        };
        // Without a minimum below the size there is no shrinking, and the scale is 1 whether the
        // text fits or not.
        if (m_style.minSize <= 0 || m_style.minSize >= m_style.size || fits(1)) return 1;
        float low = m_style.minSize / m_style.size, high = 1;
        // Each round halves the range. From 0.5 to 1, seven rounds leave less than 0.004.
        for (int i = 0; i < 7; ++i) {
            const float middle = (low + high) / 2;
            (fits(middle) ? low : high) = middle;
        }
        // Either a scale that fitted or the minimum, which may still be too large. The lines are
        // those of the last attempt, not of this scale, so the caller has to break them again.
        return low;
    }

    float width() const {
        float width = 0;
        for (const Line& line : lines) width = std::max(width, line.width);
        return width;
    }
    float height() const {
        // The first line counts from its top to its bottom, each later one adds its step. With
        // 0.9, 0.2 and a line height of 1.2, two lines of size 40 need 44 + 48 = 92.
        float height = (ascent() + descent()) * (lines.empty() ? 0 : lines.front().size);
        for (std::size_t i = 1; i < lines.size(); ++i) height += step(lines[i]);
        return height;
    }
    float ascent() const { return m_face ? m_face->ascent() : 1; }
    float descent() const { return m_face ? m_face->descent() : 0; }
    float step(const Line& line) const { return (m_face ? m_face->lineHeight() : 1) * m_style.lineSpacing * line.size; }

    std::vector<Line> lines;

private:
    void end(std::size_t begin, std::size_t end) {
        // An empty line has no letters to give it a height, so it takes the style's size. Others
        // start at 0 and grow to their largest letter.
        Line line{begin, end, 0, begin == end ? m_style.size : 0};
        float width = 0;
        for (std::size_t i = begin; i < end; ++i) {
            width += m_letters[i].width;
            if (!isSpace(m_letters[i].code)) line.width = width; // spaces at its end do not count
            line.size = std::max(line.size, m_letters[i].size);
        }
        lines.push_back(line);
    }

    const std::vector<Letter>& m_letters;
    const TextStyle& m_style;
    const FontFace* m_face;
};

} // namespace

Vector2 TextLayout::measure(std::string_view text, const TextStyle& style, float width) {
    // The colour does not affect sizes, so any will do.
    const std::vector<Letter> letters = Reader(style, {}).read(text);
    Lines lines(letters, style);
    lines.breakAt(style.wraps ? width : Endless);
    // Even no letters make one empty line, whose height must not count here.
    return {lines.width(), letters.empty() ? 0 : lines.height()};
}

static void addQuad(std::vector<Vertex>& quads, Rect place, Rect uv, Colour32 colour, int channel) {
    // Lower left, upper left, upper right, lower right: four vertices for each quad. The channel
    // travels with them, so letters from different channels of a texture can share a run.
    for (const Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
        quads.push_back({place.min + place.size * corner, uv.min + uv.size * corner, colour, {float(channel), 0}});
    }
}

void TextLayout::set(std::string_view text, const TextStyle& style, Colour colour, Rect area,
                     std::vector<Vertex>& quads) {
    // Emptied before anything else, so that a text without letters leaves nothing of the last one.
    characters.clear();
    quads.clear();
    m_runs.clear();
    const std::vector<Letter> letters = Reader(style, colour).read(text);
    if (letters.empty()) return;
    Lines lines(letters, style);
    const float scale = lines.fit(area.size);
    lines.breakAt(style.wraps ? area.size.x / scale : Endless);

    // 0 is left and bottom, 1 is right and top.
    const float right = float(int(style.alignment) % 3) / 2, up = 1 - float(int(style.alignment) / 3) / 2;
    const float height = lines.height() * scale;
    // Starts at the top of the text. In an area 100 high from 0, a text of 40 in the middle starts
    // at 40 + 60 * 0.5 = 70, with 30 free above and below.
    float base = area.min.y + height + (area.size.y - height) * up;
    for (std::size_t i = 0; i < lines.lines.size(); ++i) {
        const Line& line = lines.lines[i];
        // `base` is the base line. The first one lies an ascent below the top, the others a step
        // below the one before.
        base -= (i == 0 ? lines.ascent() * line.size : lines.step(line)) * scale;
        float x = area.min.x + (area.size.x - line.width * scale) * right;
        const std::size_t next = i + 1 < lines.lines.size() ? lines.lines[i + 1].begin : letters.size();
        for (std::size_t at = line.begin; at < next; ++at) { // an end of line belongs to its line
            const Letter& letter = letters[at];
            const float size = letter.size * scale;
            // Every letter gets an entry, visible or not, with the number of vertices before it.
            // `paint` needs this to cut the text off after a number of characters.
            characters.push_back({letter.code, letter.sprite || (letter.glyph && letter.glyph->texture), quads.size(),
                                  x, x + letter.width * scale});
            if (letter.sprite) {
                // A sprite reaches below the base line: at size 40 from 8 below to 36 above.
                const Rect place{{x, base + Reader::SpriteBottom * size},
                                 {letter.width * scale, Reader::SpriteHeight * size}};
                addQuad(quads, place, letter.sprite->uv(), letter.colour, 0);
                add(quads.size(), letter.sprite->texture(), nullptr, true);
            } else if (characters.back().isVisible) {
                const Glyph& glyph = *letter.glyph;
                const Rect place{Vector2{x, base} + glyph.place.min * size, glyph.place.size * size};
                addQuad(quads, place, glyph.uv, letter.colour, glyph.channel);
                add(quads.size(), glyph.texture, letter.material, false);
            }
            x += letter.width * scale;
        }
    }
}

// Extends the last run or begins another, so it has to be called after the quad was added. Only
// neighbours are joined, which keeps the quads in their order.
void TextLayout::add(std::size_t end, const Ref<Texture>& texture, const Ref<Material>& material, bool isSprite) {
    if (m_runs.empty() || m_runs.back().texture != texture || m_runs.back().material != material ||
        m_runs.back().isSprite != isSprite) {
        m_runs.push_back({0, texture, material, isSprite});
    }
    m_runs.back().end = end;
}

void TextLayout::paint(Painter& painter, std::span<const Vertex> quads, int count, const Material* material) const {
    struct Usual {
        Ref<Material> material = makeAsset<Material>("text", Shader::find("Text/Default"));
    };
    static PerRun<Usual> usual;
    if (!material) material = usual->material.get();
    // The first vertex that is not shown. In "a b" the vertices begin at 0, 4 and 4, so a count of
    // 2 ends at 4 and draws the a alone. A negative count shows nothing, and one beyond the text
    // shows all.
    const std::size_t last = std::size_t(std::max(0, count)) < characters.size()
                                 ? characters[std::size_t(std::max(0, count))].firstVertex
                                 : quads.size();
    std::size_t begin = 0;
    for (const Run& run : m_runs) {
        const std::size_t end = std::min(run.end, last);
        // Runs follow each other without gaps, so once the limit is reached the later ones have
        // nothing to draw.
        if (begin >= end) break;
        // A letter's own material goes first, sprites get none, and the rest use that of the text.
        const Material* own = run.material ? run.material.get() : run.isSprite ? nullptr : material;
        painter.quads({.texture = run.texture.get(), .material = own}, quads.subspan(begin, end - begin));
        begin = end;
    }
}

} // namespace Engine
