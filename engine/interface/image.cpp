/*
 * Turns a sprite or a texture into coloured quads for the rectangle of the object. `Image::fill`
 * first settles the area, then the part of it that shows, and ends in one of three ways: slices
 * around the centre for a clock, a single quad, or nine quads for a sprite with borders. The
 * helper class cuts the straight ones to the shown part. Setters that change the quads return
 * early when nothing is new and otherwise ask for a new filling.
 */
#include "engine/interface/image.h"

#include "engine/drawing/assets/sprite.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Engine {

// Pixels of a sprite in units of a canvas: one by one, as sprites that are drawn for the reference size have them.
static constexpr float PixelsPerUnit = 100;

static Vector2 nativeSize(const Sprite& sprite) { return sprite.size() * PixelsPerUnit; }

// Adds quads that show parts of a picture, cut where the picture is not filled.
class PictureQuads {
public:
    // Appends to the caller's vector and keeps a reference to it, so the helper must not outlive
    // that vector.
    PictureQuads(std::vector<Vertex>& quads, Rect whole, Rect shown, Colour32 colour)
        : m_quads(quads), m_whole(whole), m_shown(shown), m_colour(colour) {}

    // Cuts the quad and its share of the picture alike, so the picture is cropped and not
    // squeezed: a place 100 wide of which 40 show ends at 0.4 of `uv`.
    void add(Rect place, Rect uv) {
        const Vector2 min{std::max(place.min.x, m_shown.min.x), std::max(place.min.y, m_shown.min.y)};
        const Vector2 max{std::min(place.max().x, m_shown.max().x), std::min(place.max().y, m_shown.max().y)};
        // Also drops places without width or height, by which `share` would otherwise divide.
        if (min.x >= max.x || min.y >= max.y) return;
        for (const Vector2 corner : {min, Vector2{min.x, max.y}, max, Vector2{max.x, min.y}})
            addCorner(corner, place, uv);
    }

    // A slice around the centre, from one corner to the next.
    void addSlice(Vector2 from, Vector2 to, Rect uv) {
        // The last corner comes twice because four vertices make a quad; one of its two triangles
        // is empty. `m_shown` does not cut slices.
        for (const Vector2 corner : {m_whole.centre(), from, to, to}) addCorner(corner, m_whole, uv);
    }

private:
    static Vector2 share(Vector2 point, const Rect& of) {
        const Vector2 distance = point - of.min;
        return {distance.x / of.size.x, distance.y / of.size.y};
    }
    void addCorner(Vector2 corner, const Rect& place, const Rect& uv) {
        // The last value is the place within the whole picture, whichever part of the texture the
        // quad shows.
        m_quads.push_back({corner, uv.min + uv.size * share(corner, place), m_colour, share(corner, m_whole)});
    }

    std::vector<Vertex>& m_quads;
    const Rect m_whole, m_shown;
    const Colour32 m_colour;
};

void Image::setSprite(Ref<Sprite> sprite) {
    if (sprite == m_sprite) return;
    m_sprite = sprite;
    redraw();
    Layout::refresh(*this);
}

void Image::setFillAmount(float amount) {
    if (amount == m_fillAmount) return;
    m_fillAmount = amount;
    redraw();
}

// The layout is not told, because `layoutSize` does not depend on this.
void Image::setKeepsAspect(bool keeps) {
    if (keeps == m_keepsAspect) return;
    m_keepsAspect = keeps;
    redraw();
}

void Image::setNativeSize() {
    if (!m_sprite) return;
    const Vector2 size = nativeSize(*m_sprite);
    rect()->setSize(Axis::Horizontal, size.x);
    rect()->setSize(Axis::Vertical, size.y);
}

// Without a sprite the preferred size is 0; the share of left over room stays unsaid.
LayoutSize Image::layoutSize(Axis axis) const { return {0, m_sprite ? along(axis, nativeSize(*m_sprite)) : 0, -1}; }

Ref<Texture> Image::mainTexture() const { return m_sprite ? m_sprite->texture() : nullptr; }

static Rect shownPart(Rect whole, Image::FillFrom from, float amount) {
    Rect shown = whole;
    if (from == Image::FillFrom::Left || from == Image::FillFrom::Right) shown.size.x *= amount;
    if (from == Image::FillFrom::Bottom || from == Image::FillFrom::Top) shown.size.y *= amount;
    // Relies on the size already cut above: a width of 200 at 0.25 leaves 50, which then starts at
    // 150.
    if (from == Image::FillFrom::Right) shown.min.x = whole.max().x - shown.size.x;
    if (from == Image::FillFrom::Top) shown.min.y = whole.max().y - shown.size.y;
    return shown;
}

// Clockwise from the middle of the upper edge.
static void addClock(PictureQuads& quads, Rect whole, Rect uv, float amount) {
    constexpr float corners[] = {0, 0.125f, 0.375f, 0.625f, 0.875f, 1}; // of the square around the clock face
    // Stretches the direction until its longer side reaches 0.5, which puts the point on the edge
    // of the square. An eighth of a turn has equal x and y, becomes {0.5, 0.5} and so meets the
    // upper right corner.
    const auto pointAt = [&](float turn) {
        const float angle = turn * 360 * Degrees, x = std::sin(angle), y = std::cos(angle);
        return whole.centre() + whole.size * (Vector2{x, y} * (0.5f / std::max(std::abs(x), std::abs(y))));
    };
    // Each slice ends at a corner or at `amount`: 0.5 gives three, up to 0.125, 0.375 and 0.5. An
    // amount of 0 gives none.
    for (int i = 0; i < 5 && corners[i] < amount; ++i) {
        quads.addSlice(pointAt(corners[i]), pointAt(std::min(amount, corners[i + 1])), uv);
    }
}

void Image::fill(std::vector<Vertex>& vertices) {
    Rect whole = rect()->rect();
    if (whole.size.x <= 0 || whole.size.y <= 0) return;
    if (m_sprite && m_keepsAspect) {
        const Vector2 native = m_sprite->rect().size;
        // The tighter axis decides: a sprite of 50 by 50 in 200 by 100 is scaled by 2, not 4, and
        // the line below centres it with 50 free on either side.
        const Vector2 size = native * std::min(whole.size.x / native.x, whole.size.y / native.y);
        whole = {whole.min + (whole.size - size) * 0.5f, size};
    }
    const float amount = std::clamp(m_fillAmount, 0.f, 1.f);
    const Rect uv = m_sprite ? m_sprite->uv() : Rect{{0, 0}, {1, 1}};
    PictureQuads quads(vertices, whole, shownPart(whole, m_fillFrom, amount), colour());
    // A full clock goes on below and so keeps its borders; a partial one stretches the whole
    // picture.
    if (m_fillFrom == FillFrom::Clock && amount < 1) return addClock(quads, whole, uv, amount);
    if (!m_sprite || m_sprite->border() == Border()) return quads.add(whole, uv);

    // The corners keep their size, as far as there is room, the edges their width.
    const Border& border = m_sprite->border();
    const Vector2 pixels = m_sprite->rect().size;
    const float wanted = PixelsPerUnit / m_sprite->pixelsPerUnit();
    // Borders of 30 and 30 in a width of 40 shrink to 20 each, so they never overlap. The smallest
    // factor serves both axes, which keeps the corners in proportion.
    const float scale = std::min({wanted, whole.size.x / std::max(1.f, border.left + border.right),
                                  whole.size.y / std::max(1.f, border.bottom + border.top)});
    const float x[] = {0, border.left * scale, whole.size.x - border.right * scale, whole.size.x};
    const float y[] = {0, border.bottom * scale, whole.size.y - border.top * scale, whole.size.y};
    const float u[] = {0, border.left / pixels.x, 1 - border.right / pixels.x, 1};
    const float v[] = {0, border.bottom / pixels.y, 1 - border.top / pixels.y, 1};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            // Where a border is 0 the cell has no extent, and `add` skips it.
            quads.add({whole.min + Vector2{x[column], y[row]}, {x[column + 1] - x[column], y[row + 1] - y[row]}},
                      {uv.min + uv.size * Vector2{u[column], v[row]},
                       uv.size * Vector2{u[column + 1] - u[column], v[row + 1] - v[row]}});
        }
    }
}

// Needs no new filling: the quads depend on `m_part` alone, and the texture is asked for when
// painting.
void RawImage::setTexture(Ref<Texture> texture) { m_texture = texture; }

void RawImage::setPart(Rect part) {
    if (part == m_part) return;
    m_part = part;
    redraw();
}

void RawImage::fill(std::vector<Vertex>& vertices) {
    const Rect whole = rect()->rect();
    PictureQuads(vertices, whole, whole, colour()).add(whole, m_part);
}

} // namespace Engine
