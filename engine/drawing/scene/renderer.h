#pragma once

#include "engine/drawing/assets/material.h"
#include "engine/drawing/gpu/painter.h"
#include "engine/drawing/scene/drawable.h"

namespace Engine {

// What all drawables in the world have in common.
class Renderer : public Drawable {
public:
    // The material it shares with others; none: "Sprites/Default".
    const Ref<Material>& sharedMaterial() const { return m_material; }
    void setSharedMaterial(Ref<Material> material);

    // Its own copy of it, made at the first call.
    Ref<Material> material();
    void setMaterial(Ref<Material> material) { setSharedMaterial(material); }

    // Values in place of those of the material, for this renderer alone.
    Properties properties;

    void destroyed() override; // the own copy goes with it

protected:
    Paint paintWith(const Texture* texture) const; // none: that of the material

private:
    Ref<Material> m_material;
    bool m_isOwn = false;

    BOOST_DESCRIBE_CLASS(Renderer, (Drawable), (properties), (), (m_material))
};

} // namespace Engine
