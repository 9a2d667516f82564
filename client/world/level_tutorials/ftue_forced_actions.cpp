/*
 * Holds at most one forced action and makes marked buttons refuse the others. ForceAction stores
 * it and then fires UIActionForced, on which the targets ask IsAllowedAction again, so the storing
 * has to come first. A button that passes TryAction ends the force through ClearForcedAction,
 * which tells the waiting step by the callback, fires the signal with None and removes the frames.
 */
#include "client/framework/signals/game_events.h"
#include "client/framework/support/transform_extensions.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/ui_view.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/level_tutorials/ftue_action_target.h"
#include "client/world/level_tutorials/tutorial_finger.h"

// The one button that the player must press.

namespace Dunmere {

void FTUE::ForceAction(UIAction action, std::function<void()> callback, bool indicate) {
    // A force that is still open is replaced, and its callback is dropped without being run.
    m_forcedAction = ForcedAction{action, std::move(callback)};
    Signals::Fire<GameEvents::UIActionForced>(action);
    if (indicate) IndicateForcedAction(action);
}

bool FTUE::IsAllowedAction(UIAction action) {
    const auto ftue = Existing();
    return !ftue || !ftue->m_forcedAction || ftue->m_forcedAction->action == action;
}

bool FTUE::TryAction(UIAction action) {
    if (!IsAllowedAction(action)) return false;
    if (const auto ftue = Existing(); ftue && ftue->m_forcedAction) ftue->ClearForcedAction(true);
    return true;
}

// As with a booster that is unlimited for a while: it is chosen already, and its button is switched off.
void FTUE::GiveUpActionThatCannotBeTaken() {
    const auto target = m_forcedAction ? GetActionTarget(m_forcedAction->action) : nullptr;
    // A target that is not a click action is left alone, even if its button is switched off.
    if (target && target->IsClickAction() && target->RefusesPresses()) ClearForcedAction(true);
}

void FTUE::PerformAction(UIAction action) {
    if (const auto target = GetActionTarget(action)) target->Click();
}

void FTUE::ClearForcedAction(bool runCallback) {
    // The callback runs while its action is still stored, so it must not force another one: the
    // reset below would drop that too.
    if (runCallback && m_forcedAction && m_forcedAction->callback) m_forcedAction->callback();
    m_forcedAction.reset();
    Signals::Fire<GameEvents::UIActionForced>(UIAction::None);
    // An action that was taken keeps its frame for three more frames; one that is merely dropped
    // loses it at once.
    ClearForcedActionIndication(!runCallback);
}

Ref<FTUEActionTarget> FTUE::GetActionTarget(UIAction action) {
    if (action == UIAction::None) return nullptr;
    for (const auto& target : Engine::findAll<FTUEActionTarget>()) {
        if (target->Action() == action) return target;
    }
    return nullptr;
}

// The frame around it

void FTUE::IndicateForcedAction(UIAction action) {
    if (action == UIAction::None) return;
    Engine::Log::info("Indicate forced action: " + std::string(Base::enumName(action)));
    if (const auto target = GetActionTarget(action)) {
        IndicateForcedAction(target);
    } else if (m_forcedAction) {
        // Nothing on the screen carries this action, so the callback runs now; otherwise the step
        // would wait for a press that cannot come.
        ClearForcedAction(true);
    }
}

void FTUE::IndicateForcedAction(Ref<FTUEActionTarget> target) {
    const auto frame = Engine::instantiate(m_forcedActionIndicationBlueprint, target->transform());
    const Vector2 beyond(m_forcedActionIndicationSizeOffset, m_forcedActionIndicationSizeOffset);
    Kesmar::FillParent(frame);
    // An offset of 10 puts the corners at (-10, -10) and (10, 10), which makes the frame 20 units
    // wider and higher than its button.
    frame->setOffsets(-beyond, beyond);
    m_forcedIndications.push_back(frame->object());

    m_shouldShowForcedActionFinger = target->IsClickAction();
    frame->get<Kesmar::UI::UIView>()->SetTagContent("showFinger", m_shouldShowForcedActionFinger);
    if (!m_shouldShowForcedActionFinger) return;
    const auto finger = frame->getInChildren<TutorialFinger>(Engine::See::All);
    const auto rect = finger->get<Engine::UiRect>();
    rect->setAnchoredPosition(rect->anchoredPosition() + target->IndicationOffset());
    rect->setLocalScale({target->FlipIndication() ? -1.f : 1.f, 1, 1});
    finger->Tap(0, {});
}

void FTUE::SetForcedActionFingerVisible(bool visible) {
    for (const auto& frame : m_forcedIndications) {
        // A frame hangs below its button and is gone if that was destroyed.
        if (!frame) continue;
        frame->get<Kesmar::UI::UIView>()->SetTagContent("showFinger", m_shouldShowForcedActionFinger && visible);
    }
}

void FTUE::ClearForcedActionIndication(bool immediate) {
    // The list is emptied now, not when the frames go: an action forced during the delay adds its
    // own frames, and these must outlive the delayed call.
    auto destroyFrames = [frames = std::exchange(m_forcedIndications, {})] {
        for (auto frame : frames) Destroy(frame);
    };
    if (immediate) return destroyFrames();
    Kesmar::RunCoroutine(object(), CoCallDelayed(std::move(destroyFrames)));
}

Task FTUE::CoCallDelayed(std::function<void()> callback) {
    for (int frame = 0; frame < 3; ++frame) co_yield nullptr;
    callback();
}

} // namespace Dunmere
