/*
 * Plays a tap or a swap once, as a coroutine on the clock given by SetClock. Both wait for the
 * delay, run a tween and end with m_onFinish, so the clock and OnFinish should be set before the
 * gesture starts.
 */
#include "client/world/tutorial_finger.h"

#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "engine/objects/transform.h"

namespace Dunmere {

Running TutorialFinger::Tap(float delay, Callback onTap) {
    return Kesmar::RunCoroutine(object(), CoTap(delay, std::move(onTap)), m_clock);
}

Task TutorialFinger::CoTap(float delay, Callback onTap) {
    co_yield Co::Wait(delay);
    // Relative to the present scale: a hand at scale 2 is pressed down to 1.6.
    const Tween press = Tween::scale(object(), transform()->localScale() * 0.8f, 0.15f).pingPong(2).on(m_clock);
    co_yield Co::Wait(press);
    if (onTap) onTap();
    if (m_onFinish) m_onFinish();
}

Running TutorialFinger::Swap(Vector3 endPosition, Vector2, float delay, std::function<void(float)> onSwap) {
    return Kesmar::RunCoroutine(object(), CoSwap(endPosition, delay, std::move(onSwap)), m_clock);
}

Task TutorialFinger::CoSwap(Vector3 endPosition, float delay, std::function<void(float)> onSwap) {
    constexpr float Duration = 0.5f;
    co_yield Co::Wait(delay);
    // Called before the move starts, so the receiver can run something of the same length beside
    // it.
    if (onSwap) onSwap(Duration);
    const Tween move = Tween::moveLocal(object(), endPosition, Duration).ease(Ease::InOutCubic).on(m_clock);
    co_yield Co::Wait(move);
    if (m_onFinish) m_onFinish();
}

} // namespace Dunmere
