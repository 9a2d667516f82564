#pragma once

#include "client/framework/components/singleton_behaviour.h"
#include "client/framework/support/fsm.h"
#include "engine/interface/button.h"
#include "engine/interface/graphic.h"
#include "engine/motion/tween.h"

namespace Kesmar::UI {

// Draws nothing and takes touches.
class EmptyGraphic : public Engine::Graphic {
public:
    void redraw() override {}

protected:
    void fill(std::vector<Engine::Vertex>&) override {}

private:
    BOOST_DESCRIBE_CLASS(EmptyGraphic, (Engine::Graphic), (), (), ())
};

} // namespace Kesmar::UI

namespace Dunmere {

// The button of the game: it shrinks under the finger, springs back and makes a sound. Only one is pressed at a time.
class BasicButton : public Engine::Button {
public:
    enum class ButtonSound : int { DefaultClick = 0, BackClick = 1, Silent = 2 };
    static constexpr float BUTTON_PRESS_TIME = 0.1f;
    static constexpr float BUTTON_RELEASE_TIME = 0.6f;

    Engine::Event<> onTouched; // at the press, before any click

    void start() override;
    void enable() override;
    void disable() override;

    void pointerDown(const Engine::PointerEvent& event) override;
    void pointerUp(const Engine::PointerEvent& event) override;
    void pointerEnter(const Engine::PointerEvent& event) override;
    void pointerExit(const Engine::PointerEvent& event) override;

private:
    void MakeHitBox();
    void Animate(bool isPressed);

    ButtonSound m_buttonSound = ButtonSound::DefaultClick;
    float m_pressedScaleCoeffient = 0.9f;
    Engine::Ref<Engine::UiRect> m_hitBox; // keeps its size while the button shrinks
    bool m_resetOriginalPosition = false;
    Engine::Vector3 m_originalPosition, m_originalScale{1, 1, 1};
    Kesmar::AI::FSM m_fsm;
    bool m_isPressed = false;
    bool m_isInterrupted = false; // switched off while it was not at rest
    Engine::Tween m_buttonScaleTween, m_hitboxScaleTween, m_buttonMoveTween;

    BOOST_DESCRIBE_CLASS(BasicButton, (Engine::Button), (onTouched), (),
                         (m_buttonSound, m_pressedScaleCoeffient, m_hitBox, m_resetOriginalPosition))
};
BOOST_DESCRIBE_ENUM(BasicButton::ButtonSound, DefaultClick, BackClick, Silent)

// Knows which button is pressed.
class BasicButtonMultiTouchManager
    : public Kesmar::SingletonBehaviour<BasicButtonMultiTouchManager, Kesmar::SingletonScopeGame> {
public:
    Engine::Ref<BasicButton> pressedButton;

    void appPaused(bool isPaused) override {
        if (isPaused) pressedButton = nullptr;
    }

private:
    BOOST_DESCRIBE_CLASS(BasicButtonMultiTouchManager, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
