/*
 * Plays a pointing hand's tap or swipe clips in an endless loop and reports back through
 * callbacks. Tap, DoubleTap and Swap first make sure that there is a canvas, store their callback
 * and then start a coroutine on the finger's object. Events in the clips call back into the class:
 * one reports the tap, the other lets the swipe begin to move.
 */
#include "client/world/level_tutorials/tutorial_finger.h"

#include "client/framework/platform/screen_utils.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "engine/interface/canvas.h"

#include <cmath>
#include <numbers>

namespace Dunmere {

void TutorialFinger::SetClock(Clock* clock) {
    m_clock = clock;
    RegisterUpdate();
}

void TutorialFinger::OnUpdate() {
    if (!m_clock) return;
    // Set again on each update, so that the clips follow a clock whose scale changes while they
    // play.
    for (const auto& state : m_animator->states()) state->speed = m_clock->TimeScale();
}

void TutorialFinger::OnDestroy() {
    // The canvas is the finger's parent, so it would outlive the finger if it were not destroyed
    // here.
    Destroy(m_createdCanvas);
    Behaviour::OnDestroy();
}

void TutorialFinger::CreateCanvas() {
    if (!m_transform) m_transform = get<Engine::UiRect>();
    // This also finds a canvas made by an earlier call, so the finger is wrapped only once.
    if (getInParents<Engine::Canvas>(Engine::See::All)) return;

    m_createdCanvas = Engine::make<Engine::UiRect>("Canvas", transform()->parent());
    const auto canvas = m_createdCanvas->add<Engine::Canvas>();
    canvas->setKind(Engine::Canvas::Kind::World);
    canvas->setCamera(Engine::Camera::main());
    canvas->setSortingLayer("Tutorial");
    m_createdCanvas->add<Engine::CanvasScaler>()->referenceSize = {ScreenUtils::REFERENCE_WIDTH,
                                                                   ScreenUtils::REFERENCE_HEIGHT};
    m_transform = m_createdCanvas->get<Engine::UiRect>();
    m_transform->setLocalScale(Vector3(1, 1, 1) * m_worldScale);
    // Read before the change of parent: both objects still share one parent here, so the canvas
    // lands exactly where the finger was.
    m_transform->setLocalPosition(transform()->localPosition());
    transform()->setParent(m_transform);
    transform()->setLocalScale({1, 1, 1});
}

Running TutorialFinger::Tap(float delay, Callback onTap) {
    return StartTapping(m_tapAnimation, delay, std::move(onTap));
}

Running TutorialFinger::DoubleTap(float delay, Callback onTap) {
    return StartTapping(m_doubleTapAnimation, delay, std::move(onTap));
}

Running TutorialFinger::StartTapping(Ref<Engine::Clip> clip, float delay, Callback onTap) {
    CreateCanvas();
    m_onTap = std::move(onTap);
    return Kesmar::RunCoroutine(object(), CoTap(clip, delay), m_clock);
}

Task TutorialFinger::CoTap(Ref<Engine::Clip> clip, float delay) {
    for (;;) {
        m_animator->play(clip->name());
        co_yield Co::Wait(m_animator);
        if (m_onFinish) m_onFinish();
        if (delay > 0) co_yield Co::Wait(delay);
    }
}

void TutorialFinger::AnimationTap() {
    if (m_onTap) m_onTap();
}

Running TutorialFinger::Swap(Vector3 endPosition, Vector2 direction, float delay, std::function<void(float)> onSwap) {
    CreateCanvas();
    m_onSwap = std::move(onSwap);
    const float degrees = std::atan2(direction.y, direction.x) * 180 / std::numbers::pi_v<float>;
    // The arrow points down when unturned, hence the 90 degrees: a swipe to the right, (1, 0),
    // gives 0 + 90, and one upwards, (0, 1), gives 90 + 90 = 180.
    m_swapIndicator->setLocalAngles({0, 0, degrees + 90});
    return Kesmar::RunCoroutine(object(), CoSwap(m_transform->anchoredPosition(), Vector2(endPosition), delay),
                                m_clock);
}

Task TutorialFinger::CoSwap(Vector2 start, Vector2 end, float delay) {
    for (;;) {
        m_transform->setAnchoredPosition(start);
        // Raised before the clip starts, since an event in the clip lowers it. If the clip ends
        // without that event, the wait below ends too and the move still takes place.
        m_isWaitingSwapStart = true;
        m_animator->play(m_swapAnimation->name());
        while (m_isWaitingSwapStart && m_animator->isPlaying()) co_yield nullptr;

        if (m_onSwap) m_onSwap(m_swapDuration);
        const Tween move = Tween::moveAnchored(m_transform, end, m_swapDuration).ease(Ease::InOutCubic).on(m_clock);
        co_yield Co::Wait(move);
        co_yield Co::Wait(m_animator);
        if (m_onFinish) m_onFinish();
        if (delay > 0) co_yield Co::Wait(delay);
    }
}

} // namespace Dunmere
