/*
 * Switches a marked button's canvas group on or off by asking FTUE which action is allowed; it
 * asks anew at each UIActionForced signal, so the target stores nothing of its own about what is
 * forced.
 */
#include "client/world/level_tutorials/ftue_action_target.h"

#include "client/framework/signals/game_events.h"
#include "client/framework/support/scene_object_extensions.h"
#include "client/world/level_tutorials/ftue.h"

namespace Dunmere {

void FTUEActionTarget::OnAwake() {
    if (!m_button) m_button = getInChildren<Engine::Button>(Engine::See::All);
    // With neither a group nor a button found, UpdateInteractability has nothing to change.
    if (!m_buttonGroup && m_button) m_buttonGroup = Kesmar::GetOrAddComponent<Engine::CanvasGroup>(m_button->object());
}

void FTUEActionTarget::OnStart() {
    Signals::Register<GameEvents::UIActionForced, &FTUEActionTarget::ForcedAction>(this);
}

void FTUEActionTarget::SetAction(UIAction action) {
    m_action = action;
    UpdateInteractability();
}

void FTUEActionTarget::UpdateInteractability() {
    if (m_buttonGroup) m_buttonGroup->isInteractable = FTUE::IsAllowedAction(m_action);
}

void FTUEActionTarget::Click() {
    if (m_button) m_button->click.fire();
}

} // namespace Dunmere
