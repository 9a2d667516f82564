#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/interface/scroll_view.h"

namespace Kesmar {

// Tells when its object gets or loses children.
class TransformChildChangeDetector : public Behaviour {
public:
    Engine::Event<> OnChildrenChanged;

    void childrenChanged() override { OnChildrenChanged.fire(); }

private:
    BOOST_DESCRIBE_CLASS(TransformChildChangeDetector, (Behaviour), (), (), ())
};

namespace UI {

// Beside a scroll view: shows an arrow in each direction in which there is more to see. One that is a button leads
// there.
class ScrollViewArrows : public Behaviour {
public:
    void UpdateArrows();

    void OnAwake() override;
    void OnStart() override { UpdateArrows(); }

private:
    void HandleScrolled(Engine::Vector2) { UpdateArrows(); }
    void FlingOnPress(const Engine::Ref<Engine::SceneObject>& arrow, Engine::Vector2 direction);

    Engine::Ref<Engine::SceneObject> m_upArrow, m_downArrow, m_leftArrow, m_rightArrow;
    bool m_disabledScrollingIfContentFits = false;
    Engine::Ref<Engine::ScrollView> m_scroller;
    bool m_isUpdating = false;

    BOOST_DESCRIBE_CLASS(ScrollViewArrows, (Behaviour), (), (),
                         (m_upArrow, m_downArrow, m_leftArrow, m_rightArrow, m_disabledScrollingIfContentFits))
};

} // namespace UI
} // namespace Kesmar
