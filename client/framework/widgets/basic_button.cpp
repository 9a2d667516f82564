/*
 * Turns pointer events into state machine events, and the two states start the animation for a
 * pressed or a resting button. The shared manager holds the one pressed button, so a second finger
 * cannot press another. Enabling stores the resting position and scale that the animations return
 * to, and disabling cancels the running tweens and gives up the claim on the manager.
 */
#include "client/framework/widgets/basic_button.h"

#include "client/framework/audio/audio_event_args.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/support/transform_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "engine/interface/layout.h"
#include "engine/motion/animator.h"

namespace Dunmere {

using Engine::Ease;
using Engine::Tween;
using Kesmar::AI::Events;

void BasicButton::start() {
    // `Animate` scales the hit box, so it must exist before the state machine starts and its
    // states can run their actions.
    if (!m_hitBox) MakeHitBox();
    auto& pressed = m_fsm.CreateState("statePressed", [this](auto&) { Animate(true); });
    auto& normal = m_fsm.CreateState("stateNormal", [this](auto&) { Animate(false); });
    normal.AddTransition({pressed.name, {}, [](Events event) { return event == Events::BUTTON_PRESSED; }});
    pressed.AddTransition({normal.name, {}, [](Events event) { return event == Events::BUTTON_RELEASED; }});
    m_fsm.Start(&normal, object());
}

void BasicButton::MakeHitBox() {
    const auto box = Engine::make<Engine::UiRect>("HitBox", transform());
    box->setLayer(object()->layer());
    // Without this a layout on the button would give the hit box a place among the real children.
    box->add<Engine::LayoutElement>()->setIgnoresLayout(true);
    box->add<Kesmar::UI::EmptyGraphic>();
    m_hitBox = Engine::as<Engine::UiRect>(box->transform());
    m_hitBox->moveFirst();
    Kesmar::FillParent(m_hitBox);
    m_hitBox->setPivot(get<Engine::UiRect>()->pivot()); // both shrink about the same point
}

void BasicButton::enable() {
    // After an interruption the transform may still be partly shrunk. Storing that as the original
    // would make the button smaller for good, so the earlier values are kept and only the state is
    // reset.
    if (std::exchange(m_isInterrupted, false)) {
        m_fsm.SetCurrentState(m_fsm.GetState("stateNormal"));
    } else {
        m_originalPosition = transform()->localPosition();
        m_originalScale = transform()->localScale();
    }
}

void BasicButton::disable() {
    // This has to be worked out before the tweens are cancelled and while the state is still the
    // old one.
    const bool isMoving = m_buttonScaleTween || m_hitboxScaleTween || m_buttonMoveTween;
    m_isInterrupted = isMoving || m_fsm.CurrentStateName() == "statePressed";
    m_isPressed = false;
    for (const Tween& tween : {m_buttonScaleTween, m_hitboxScaleTween, m_buttonMoveTween}) tween.cancel();
    if (!BasicButtonMultiTouchManager::IsInstantiated()) return;
    auto& pressedButton = BasicButtonMultiTouchManager::Instance()->pressedButton;
    // A claim left behind would block the other buttons, since `pointerDown` refuses while one is
    // set.
    if (pressedButton.get() == this) pressedButton = nullptr;
}

void BasicButton::Animate(bool isPressed) {
    // With an animator on the object the flag is all that changes, and the tweens below are not
    // used.
    if (const auto animator = get<Engine::Animator>()) return animator->setFlag("pressed", isPressed);

    const float seconds = isPressed ? BUTTON_PRESS_TIME : BUTTON_RELEASE_TIME;
    const float factor = isPressed ? m_pressedScaleCoeffient : 1;
    const auto scale = [&](Tween& tween, Engine::Ref<Engine::Object> target, Engine::Vector3 size) {
        tween.cancel();
        tween = Tween::scale(target, size, seconds)
                    .ease(isPressed ? Ease::OutCubic : Ease::OutElastic)
                    .on(GameTimeManager::DefaultClock());
    };
    // The hit box scales inversely to its parent. With a factor of 0.9 the button goes to 0.9 of
    // its size and the hit box to about 1.11, which multiply to 1, so the touch area ends up as
    // large as before. The factor must not be 0.
    scale(m_hitboxScaleTween, m_hitBox, Engine::Vector3{1, 1, 1} / factor);
    scale(m_buttonScaleTween, this, m_originalScale * factor);
    if (!m_resetOriginalPosition) return;
    m_buttonMoveTween.cancel();
    m_buttonMoveTween = Tween::moveLocal(this, m_originalPosition, seconds);
}

void BasicButton::pointerDown(const Engine::PointerEvent& event) {
    Button::pointerDown(event);
    const auto manager = BasicButtonMultiTouchManager::Instance();
    if (event.button != 0 || !manager || manager->pressedButton || !isInteractable()) return;
    if (const auto audio = AudioWrappers::Core::AudioWrapper::Instance()) {
        audio->PostEventArgs("ButtonAudioEvent", std::make_shared<ButtonAudioEventArgs>(object(), m_buttonSound));
    }
    m_fsm.ProcessEvent(Events::BUTTON_PRESSED);
    m_isPressed = true;
    manager->pressedButton = this;
    // Fired last, so listeners find the button already pressed and registered.
    onTouched.fire();
}

void BasicButton::pointerUp(const Engine::PointerEvent& event) {
    Button::pointerUp(event);
    const auto manager = BasicButtonMultiTouchManager::Instance();
    // Only the button that holds the claim handles the release; a press that was refused has
    // nothing to undo.
    if (event.button != 0 || !manager || manager->pressedButton.get() != this) return;
    manager->pressedButton = nullptr;
    m_fsm.ProcessEvent(Events::BUTTON_RELEASED);
    m_isPressed = false;
}

void BasicButton::pointerEnter(const Engine::PointerEvent& event) {
    Button::pointerEnter(event);
    // `m_isPressed` survives leaving the button, so a finger that slides back shrinks it again,
    // without a second sound or `onTouched`.
    if (event.button == 0 && m_isPressed) m_fsm.ProcessEvent(Events::BUTTON_PRESSED);
}

void BasicButton::pointerExit(const Engine::PointerEvent& event) {
    Button::pointerExit(event);
    // Only the look is released. The claim stays until the pointer goes up, and in the normal
    // state this event has no transition.
    if (event.button == 0) m_fsm.ProcessEvent(Events::BUTTON_RELEASED);
}

} // namespace Dunmere
