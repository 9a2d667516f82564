#pragma once

#include "engine/drawing/assets/material.h"
#include "engine/drawing/gpu/painter.h"
#include "engine/interface/canvas.h"

#include <vector>

namespace Engine {

// Something that a canvas shows in the rectangle of its object. A subclass says of what it consists.
class Graphic : public Component {
public:
    Colour colour() const { return m_colour; }
    void setColour(Colour colour);
    const Ref<Material>& material() const { return m_material; } // none: that of the kind
    void setMaterial(Ref<Material> material);
    bool isTouchTarget() const { return m_isTouchTarget; } // else touches go to what lies behind
    void setTouchTarget(bool isTarget) { m_isTouchTarget = isTarget; }

    Ref<UiRect> rect() const;
    Ref<Canvas> canvas() const; // the nearest one above

    // What it shows has changed: `fill` is called again before the next picture.
    virtual void redraw() { m_isFilled = false; }

    // A subclass that overrides these two calls them too.
    void enable() override;
    void disable() override;

protected:
    // Gives four vertices a quad in the space of the rectangle: lower left, upper left, upper right, lower right.
    virtual void fill(std::vector<Vertex>& quads) = 0;
    virtual Ref<Texture> mainTexture() const { return nullptr; } // none: plain white

    // Paints the quads as they lie in the world. By default all with one texture.
    virtual void paint(Painter& painter, std::span<const Vertex> quads) const;

    // Whether a point of the rectangle takes touches.
    virtual bool isHit(Vector2) const { return true; }

    // For a subclass that lets others change its quads between two fillings.
    void fillNow();
    std::vector<Vertex>& quads() { return m_quads; }
    void quadsChanged() { m_isPlaced = false; }

private:
    friend class Canvas;

    std::span<const Vertex> placedQuads(const UiRect& place, float alpha);
    void fillIn(const Rect& rect);

    Colour m_colour;
    Ref<Material> m_material;
    bool m_isTouchTarget = true;

    bool m_isFilled = false, m_isPlaced = false;
    Rect m_rect;                           // for which the quads were made
    std::vector<Vertex> m_quads, m_placed; // in the rectangle, and in the world
    unsigned m_version = 0;                // of the transform that placed them
    float m_alpha = 1;

    BOOST_DESCRIBE_CLASS(Graphic, (Component), (), (), (m_colour, m_material, m_isTouchTarget))
};

// Clips everything below its object to the shape of the graphic there.
class Mask final : public Component {
public:
    bool showsGraphic = true;

    void enable() override;
    void disable() override;

private:
    BOOST_DESCRIBE_CLASS(Mask, (Component), (showsGraphic), (), ())
};

} // namespace Engine
