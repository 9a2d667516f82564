#pragma once

#include "client/board_view/views/element_view.h"
#include "engine/drawing/scene/renderer.h"
#include "engine/motion/ease.h"

namespace Dunmere {

// One piece of a conveyor belt. All pieces with the same material scroll together.
class ConveyorView : public ElementView {
public:
    void Init(Engine::Ref<Dunmere::GridView> gridView) override;
    std::shared_ptr<Kesmar::Coroutine> Animate(float duration, Engine::Ease ease); // the belt moves on by a cell

private:
    Kesmar::Task CoAnimate(float duration, Engine::Ease ease);

    // Set by the template
    Engine::Ref<Engine::Renderer> m_beltRenderer;
    float m_beltSpeed = 1;                          // widths of the texture in a move
    Engine::Ref<Engine::Material> m_sharedMaterial; // none: that of the renderer

    Engine::Ref<Engine::Material> m_material; // the copy that all pieces share

    BOOST_DESCRIBE_CLASS(ConveyorView, (ElementView), (), (), (m_beltRenderer, m_beltSpeed, m_sharedMaterial))
};

} // namespace Dunmere
