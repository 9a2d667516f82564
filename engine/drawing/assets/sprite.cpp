/*
 * Turns the rectangle from pixels into shares of the texture: 50 of 200 pixels are 0.25.
 */
#include "engine/drawing/assets/sprite.h"

namespace Engine {

Rect Sprite::uv() const {
    if (!m_texture) return {{}, {1, 1}};
    const Vector2 size = m_texture->size();
    return {{m_rect.min.x / size.x, m_rect.min.y / size.y}, {m_rect.size.x / size.x, m_rect.size.y / size.y}};
}

} // namespace Engine
