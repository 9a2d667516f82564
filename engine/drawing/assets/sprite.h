#pragma once

#include "engine/content/field_kinds.h"
#include "engine/drawing/assets/texture.h"

namespace Engine {

// Widths of the edges that keep their size when a sprite is stretched, in pixels.
struct Border {
    float left = 0, bottom = 0, right = 0, top = 0;
    bool operator==(const Border&) const = default;
};
BOOST_DESCRIBE_STRUCT(Border, (), (left, bottom, right, top))

// A part of a texture, with a size in the world. Every picture file is also a sprite that shows the whole picture; a
// file "coin.sprite.json" beside it says what is different: {"pivot": [0.5, 0], "border": {"left": 20}}.
class Sprite : public Asset {
public:
    Sprite() = default;
    Sprite(Ref<Texture> texture, Rect rect, Vector2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100, Border border = {})
        : m_texture(texture), m_rect(rect), m_pivot(pivot), m_pixelsPerUnit(pixelsPerUnit), m_border(border) {}

    const Ref<Texture>& texture() const { return m_texture; }
    const Rect& rect() const { return m_rect; } // in pixels of the texture
    Vector2 pivot() const { return m_pivot; }   // as a share of the rectangle
    const Border& border() const { return m_border; }
    float pixelsPerUnit() const { return m_pixelsPerUnit; }

    Vector2 size() const { return m_rect.size / m_pixelsPerUnit; } // in the world
    Rect bounds() const { return {-(size() * m_pivot), size()}; }  // the same, around the pivot
    Rect uv() const;                                               // the rectangle as a share of the texture

    void show(Ref<Texture> texture, Rect rect) {
        m_texture = texture;
        m_rect = rect;
    }

private:
    Ref<Texture> m_texture;
    Rect m_rect;
    Vector2 m_pivot{0.5f, 0.5f};
    float m_pixelsPerUnit = 200;
    Border m_border;

    BOOST_DESCRIBE_CLASS(Sprite, (Asset), (), (), (m_texture, m_rect, m_pivot, m_pixelsPerUnit, m_border))
};

} // namespace Engine
