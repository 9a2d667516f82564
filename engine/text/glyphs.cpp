/*
 * Opens font files with FreeType and makes a distance picture of each letter that is asked for.
 * `FontFace::glyph` keeps what `render` returns. `render` has FreeType draw the outline at twice
 * the picture's size, makes Distances of it and passes them to the sheets, which all faces share
 * and which fill in the letter's texture, channel and uv. Measures leave here as shares of the
 * font size, so one glyph serves texts of every size.
 */
#include "engine/text/glyphs.h"

#include "engine/loop/per_run.h"
#include "engine/text/distances.h"

#include <algorithm>
#include <ft2build.h>
#include <limits>
#include <stdexcept>
#include FT_FREETYPE_H

namespace Engine {

// In pixels: the font size of the pictures, and how far their distances go. Letters are drawn larger at first.
static constexpr int PictureSize = 48, PictureReach = 6, Fineness = 2;
// 6 / 48 = 0.125, so at a font size of 40 the distances go 5 units to each side.
const float FontFace::Reach = float(PictureReach) / PictureSize;

namespace {

// Textures full of letters, row after row, channel after channel. The first one has room for all of Latin, Greek and
// Cyrillic, the following ones for a thousand or more Chinese characters each.
class Sheets {
public:
    // Only the last sheet is tried. When it is full a new one is begun, and what was left free in
    // earlier ones stays free.
    void add(Glyph& glyph, const Distances& picture) {
        if (m_sheets.empty() || !makeRoom(m_sheets.back(), picture)) {
            const int side = m_sheets.empty() ? 1024 : 2048;
            m_sheets.push_back({makeAsset<Texture>("letters", side, side, TextureFormat::Rgb24)});
        }
        Sheet& sheet = m_sheets.back();
        Texture& texture = *sheet.texture;
        std::vector<Colour32> pixels;
        pixels.reserve(picture.values.size());
        for (int y = 0; y < picture.height; ++y) {
            // The pixels there are read first because `setPixels` writes whole colours, and the
            // other two channels may hold letters already.
            const Colour32* before = &texture.pixels()[std::size_t((sheet.y + y) * texture.width() + sheet.x)];
            // A picture has its highest row first and the texture its lowest, so the rows are
            // taken from the end.
            const std::uint8_t* row = &picture.values[std::size_t((picture.height - 1 - y) * picture.width)];
            for (int x = 0; x < picture.width; ++x) {
                Colour32& pixel = pixels.emplace_back(before[x]);
                (sheet.channel == 0 ? pixel.r : sheet.channel == 1 ? pixel.g : pixel.b) = row[x];
            }
        }
        texture.setPixels(sheet.x, sheet.y, picture.width, picture.height, pixels.data());

        const float side = float(texture.width());
        glyph.texture = sheet.texture;
        glyph.channel = sheet.channel;
        glyph.uv = {Vector2{float(sheet.x), float(sheet.y)} / side,
                    Vector2{float(picture.width), float(picture.height)} / side};
        // One pixel stays free beside and above each picture, so that smooth sampling at its edge
        // does not mix in a neighbour.
        sheet.x += picture.width + 1;
        sheet.rowHeight = std::max(sheet.rowHeight, picture.height + 1);
    }

private:
    struct Sheet {
        Ref<Texture> texture;
        int x = 0, y = 0, rowHeight = 0, channel = 0; // where the next letter goes
    };

    // Moves on to the next row, then to the next channel. With a side of 1024, x = 990 and a width
    // of 40, the end would be 1030, so a new row begins. False means that all three channels are
    // full.
    static bool makeRoom(Sheet& sheet, const Distances& picture) {
        const int side = sheet.texture->width();
        if (sheet.x + picture.width > side) {
            sheet.x = 0;
            // The new row starts above the tallest picture of the old one, and its own height
            // counts from 0 again.
            sheet.y += std::exchange(sheet.rowHeight, 0);
        }
        if (sheet.y + picture.height > side) {
            sheet.x = sheet.y = sheet.rowHeight = 0;
            ++sheet.channel;
        }
        return sheet.channel < 3;
    }

    std::vector<Sheet> m_sheets;
};
PerRun<Sheets> sheets;

// Lives as long as the program, because fonts of every run need it.
struct Library {
    FT_Library library = nullptr;
    Library() { FT_Init_FreeType(&library); }
    ~Library() { FT_Done_FreeType(library); }
};
} // namespace

struct FontFace::Opened {
    FT_Face face = nullptr;

    explicit Opened(const std::string& path) {
        static const Library library;
        // The destructor does not run when a constructor throws, so the failure below has to close
        // the face by hand.
        if (FT_New_Face(library.library, path.c_str(), 0, &face) != 0) throw std::runtime_error("this is no font");
        if (FT_Set_Pixel_Sizes(face, 0, PictureSize * Fineness) != 0) {
            FT_Done_Face(face);
            throw std::runtime_error("its letters have no outlines");
        }
    }
    ~Opened() { FT_Done_Face(face); }

    // From the units of the font file to shares of the font size: 1024 units of 2048 give 0.5.
    float share(FT_Pos units) const { return float(units) / float(face->units_per_EM); }
};

// The measures are read through `m_opened`, so it has to stay the first member. FreeType counts
// the descender as negative below the base line, hence the minus.
FontFace::FontFace(const std::string& path)
    : m_opened(std::make_unique<Opened>(path)), m_ascent(m_opened->share(m_opened->face->ascender)),
      m_descent(-m_opened->share(m_opened->face->descender)), m_lineHeight(m_opened->share(m_opened->face->height)) {}

FontFace::~FontFace() = default;

unsigned FontFace::find(char32_t character) const { return FT_Get_Char_Index(m_opened->face, character); }

float FontFace::kerning(unsigned left, unsigned right) const {
    FT_Vector distance{};
    if (!FT_HAS_KERNING(m_opened->face)) return 0;
    // Unscaled kerning comes in font units, as `share` needs it. It is mostly negative.
    FT_Get_Kerning(m_opened->face, left, right, FT_KERNING_UNSCALED, &distance);
    return m_opened->share(distance.x);
}

const Glyph& FontFace::glyph(unsigned index) {
    // References into an unordered_map survive later insertions, so the layout can hold pointers
    // to glyphs while it asks for more. A glyph that failed is kept too and not tried again.
    const auto [entry, isNew] = m_glyphs.try_emplace(index);
    if (isNew) entry->second = render(index);
    return entry->second;
}

Glyph FontFace::render(unsigned index) const {
    Glyph glyph;
    const FT_Face face = m_opened->face;
    // Hinting would fit the outline to the pixels of this one size, but the picture is used for
    // others too.
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return glyph;
    const FT_GlyphSlot slot = face->glyph;
    // FreeType gives this in 65536ths of a pixel at 96 pixels: 3145728 is 48 pixels, which is 0.5
    // of the size.
    glyph.advance = float(slot->linearHoriAdvance) / 65536 / (PictureSize * Fineness);
    // A space ends here with its advance but no texture, which tells the layout that there is
    // nothing to draw.
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0 || slot->bitmap.width == 0) return glyph;

    const Distances picture(slot->bitmap.buffer, int(slot->bitmap.width), int(slot->bitmap.rows), slot->bitmap.pitch,
                            Fineness, PictureReach);
    sheets->add(glyph, picture);
    const Vector2 size{float(picture.width), float(picture.height)};
    // The lower left corner in picture pixels, from the base line. With a bitmap top of 70 and a
    // picture 50 high: 70 / 2 - (50 - 6) = -9, so the picture begins 9 pixels below it.
    const Vector2 corner = Vector2{float(slot->bitmap_left), float(slot->bitmap_top)} / Fineness -
                           Vector2{PictureReach, size.y - PictureReach};
    glyph.place = {corner / PictureSize, size / PictureSize};
    return glyph;
}

} // namespace Engine
