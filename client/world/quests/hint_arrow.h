#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "engine/interface/graphic.h"
#include "engine/loop/per_run.h"
#include "engine/motion/clip_player.h"

#include <unordered_set>
#include <vector>

namespace Kesmar::UI {
class Popup;
}

namespace Dunmere {

// Points at an object of the interface, until its clip ends or a popup opens. It is pooled.
class HintArrow : public Kesmar::UI::UIView {
public:
    enum class Direction : int { Right = 0, Down = 1, Left = 2, Up = 3 };
    BOOST_DESCRIBE_NESTED_ENUM(Direction, Right, Down, Left, Up)

    static Ref<HintArrow> Indicate(Ref<Engine::SceneObject> target);
    static bool IsIndicating() { return !s_activeInstances->empty(); } // an arrow that waits for its turn counts

    void SetDirection(Direction direction);
    void Dispose();
    void PopupOpened(Ref<Kesmar::UI::Popup>) { Dispose(); }

    void OnAwake() override;
    void OnDestroy() override;

private:
    Task CoAnimate();

    Ref<Engine::ClipPlayer> m_animator;
    std::vector<Ref<Engine::Graphic>> m_graphicsToHideInitially;
    Ref<Engine::UiRect> m_transform;

    static inline Engine::PerRun<std::unordered_set<const HintArrow*>> s_activeInstances;

    BOOST_DESCRIBE_CLASS(HintArrow, (Kesmar::UI::UIView), (), (), (m_animator, m_graphicsToHideInitially))
};

// Says how a hint arrow is to point at its object.
class HintArrowTarget : public Kesmar::Behaviour {
public:
    HintArrow::Direction Direction() const { return m_direction; }
    Vector2 Offset() const { return m_offset; } // of the arrow's tip

private:
    HintArrow::Direction m_direction = HintArrow::Direction::Right;
    Vector2 m_offset;

    BOOST_DESCRIBE_CLASS(HintArrowTarget, (Kesmar::Behaviour), (), (), (m_direction, m_offset))
};

} // namespace Dunmere
