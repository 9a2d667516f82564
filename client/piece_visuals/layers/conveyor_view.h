#pragma once

#include "client/board_view/views/element_view.h"
#include "client/common.h"
#include "engine/drawing/scene/renderer.h"
#include "engine/motion/ease.h"

namespace Dunmere {

// One piece of a conveyor belt. All pieces with the same material scroll together.
class ConveyorView : public ElementView {
public:
    void Init(Ref<Dunmere::GridView> gridView) override;
    Running Animate(float duration, Ease ease); // the belt moves on by a cell

private:
    Task CoAnimate(float duration, Ease ease);

    // Set by the template
    Ref<Engine::Renderer> m_beltRenderer;
    float m_beltSpeed = 1;                  // widths of the texture in a move
    Ref<Engine::Material> m_sharedMaterial; // none: that of the renderer

    Ref<Engine::Material> m_material; // the copy that all pieces share

    BOOST_DESCRIBE_CLASS(ConveyorView, (ElementView), (), (), (m_beltRenderer, m_beltSpeed, m_sharedMaterial))
};

} // namespace Dunmere
