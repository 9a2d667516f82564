#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "core/meta/config/client_configuration.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"

namespace Dunmere {

// Marks a button with the action that a tutorial may force. While another action is forced, it takes no presses.
class FTUEActionTarget : public Kesmar::Behaviour {
public:
    using UIAction = Core::GameShared::UIAction;

    void OnAwake() override;
    void OnStart() override;

    UIAction Action() const { return m_action; }
    void SetAction(UIAction action);
    bool IsClickAction() const { return m_isClickAction; } // only then the finger shows it
    void SetIsClickAction(bool isClickAction) { m_isClickAction = isClickAction; }
    Vector2 IndicationOffset() const { return m_indicationOffset; } // of the finger
    bool FlipIndication() const { return m_flipIndication; }

    bool RefusesPresses() const { return m_button && !m_button->isInteractable(); }
    void UpdateInteractability();
    void Click(); // as if the player had

private:
    void ForcedAction(UIAction) { UpdateInteractability(); }

    UIAction m_action = UIAction::None;
    bool m_isClickAction = true;
    Vector2 m_indicationOffset;
    bool m_flipIndication = false;
    Ref<Engine::Button> m_button; // these two are looked for if the template names none
    Ref<Engine::CanvasGroup> m_buttonGroup;

    BOOST_DESCRIBE_CLASS(FTUEActionTarget, (Kesmar::Behaviour), (), (),
                         (m_action, m_isClickAction, m_indicationOffset, m_flipIndication, m_button, m_buttonGroup))
};

} // namespace Dunmere
