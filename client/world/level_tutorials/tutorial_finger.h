#pragma once

#include "client/common.h"
#include "client/framework/tasks/time_manager.h"
#include "engine/interface/ui_rect.h"
#include "engine/motion/clip_player.h"

#include <functional>

namespace Dunmere {

// A hand that taps, double-taps or swipes, over and over, until its object is destroyed. Outside of a canvas, as on
// the board, it makes one for itself.
class TutorialFinger : public Kesmar::Behaviour {
public:
    using Callback = std::function<void()>;
    using Clock = Kesmar::Managers::Clock;

    void OnUpdate() override;
    void OnDestroy() override;

    void SetClock(Clock* clock);
    // Each waits for `delay` seconds between two passes.
    Running Tap(float delay, Callback onTap);
    Running DoubleTap(float delay, Callback onTap);
    // The callback gets the duration of the move when it begins.
    Running Swap(Vector3 endPosition, Vector2 direction, float delay, std::function<void(float)> onSwap);
    void OnFinish(Callback onFinish) { m_onFinish = std::move(onFinish); } // after each pass
    void CreateCanvas();

    // Events of the clips
    void AnimationTap();
    void AnimationStartSwap() { m_isWaitingSwapStart = false; }

private:
    Running StartTapping(Ref<Engine::Clip> clip, float delay, Callback onTap);
    Task CoTap(Ref<Engine::Clip> clip, float delay);
    Task CoSwap(Vector2 start, Vector2 end, float delay);

    // Set by the template
    Ref<Engine::ClipPlayer> m_animator;
    Ref<Engine::Clip> m_swapAnimation, m_tapAnimation, m_doubleTapAnimation;
    float m_swapDuration = 0;
    float m_worldScale = 1;              // of the canvas that it makes
    Ref<Engine::UiRect> m_swapIndicator; // an arrow that points down

    Clock* m_clock = nullptr;
    Ref<Engine::UiRect> m_transform; // what moves: its own, or the canvas that it has made
    bool m_isWaitingSwapStart = false;
    Callback m_onTap, m_onFinish;
    std::function<void(float)> m_onSwap;
    Ref<Engine::SceneObject> m_createdCanvas;

    BOOST_DESCRIBE_CLASS(TutorialFinger, (Kesmar::Behaviour), (AnimationTap, AnimationStartSwap), (),
                         (m_animator, m_swapAnimation, m_tapAnimation, m_doubleTapAnimation, m_swapDuration,
                          m_worldScale, m_swapIndicator))
};

} // namespace Dunmere
