#pragma once

#include "engine/drawing/assets/sprite.h"
#include "engine/interface/graphic.h"
#include "engine/interface/layout.h"

namespace Engine {

// Shows a sprite. One with borders keeps them at their size when it is stretched.
class Image : public Graphic, public LayoutSource {
public:
    enum class FillFrom { Left, Bottom, Right, Top, Clock }; // `Clock` turns clockwise from the top
    BOOST_DESCRIBE_NESTED_ENUM(FillFrom, Left, Bottom, Right, Top, Clock)

    const Ref<Sprite>& sprite() const { return m_sprite; } // none: a plain rectangle
    void setSprite(Ref<Sprite> sprite);
    float fillAmount() const { return m_fillAmount; } // the part that shows, from 0 to 1
    void setFillAmount(float amount);
    bool keepsAspect() const { return m_keepsAspect; } // of the sprite, inside the rectangle
    void setKeepsAspect(bool keeps);
    void setNativeSize(); // the rectangle becomes as large as the sprite

    LayoutSize layoutSize(Axis axis) const override;

protected:
    void fill(std::vector<Vertex>& quads) override;
    Ref<Texture> mainTexture() const override;

private:
    Ref<Sprite> m_sprite;
    float m_fillAmount = 1;
    FillFrom m_fillFrom = FillFrom::Left;
    bool m_keepsAspect = false;

    BOOST_DESCRIBE_CLASS(Image, (Graphic), (), (), (m_sprite, m_fillAmount, m_fillFrom, m_keepsAspect))
};

// Shows a texture, or a part of it.
class RawImage : public Graphic {
public:
    const Ref<Texture>& texture() const { return m_texture; }
    void setTexture(Ref<Texture> texture);
    const Rect& part() const { return m_part; } // from 0 to 1; more repeats a texture that may repeat
    void setPart(Rect part);

protected:
    void fill(std::vector<Vertex>& quads) override;
    Ref<Texture> mainTexture() const override { return m_texture; }

private:
    Ref<Texture> m_texture;
    Rect m_part{{0, 0}, {1, 1}};

    BOOST_DESCRIBE_CLASS(RawImage, (Graphic), (), (), (m_texture, m_part))
};

} // namespace Engine
