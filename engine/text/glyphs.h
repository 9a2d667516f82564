#pragma once

#include "engine/drawing/assets/texture.h"

#include <memory>
#include <string>
#include <unordered_map>

namespace Engine {

// The picture of a letter: how far each place is from its outline. So it stays sharp at every size.
struct Glyph {
    float advance = 0;    // to the next letter; this and the next in shares of the font size
    Rect place;           // of the picture, seen from the start of the letter on the base line
    Ref<Texture> texture; // none: nothing to see
    Rect uv;
    int channel = 0; // of the texture: each one holds letters of its own
};

// An opened font file. Letters get their pictures when they are used first.
class FontFace {
public:
    // The distances in a picture go this far to both sides of the outline, in shares of the font size.
    static const float Reach;

    explicit FontFace(const std::string& path); // throws std::runtime_error
    ~FontFace();

    unsigned find(char32_t character) const; // 0 for one that the font does not have
    const Glyph& glyph(unsigned index);
    float kerning(unsigned left, unsigned right) const;

    // Shares of the font size.
    float ascent() const { return m_ascent; }   // above the base line
    float descent() const { return m_descent; } // below it
    float lineHeight() const { return m_lineHeight; }

private:
    Glyph render(unsigned index) const;

    struct Opened;
    const std::unique_ptr<Opened> m_opened;
    float m_ascent, m_descent, m_lineHeight;
    std::unordered_map<unsigned, Glyph> m_glyphs;
};

} // namespace Engine
