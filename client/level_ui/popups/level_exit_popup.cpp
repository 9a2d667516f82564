/*
 * Asks whether to leave a running level and carries out the answer. Show picks one of three popups
 * by what a live event has at stake. Waking pauses the game clock and hides the tutorial, then
 * Setup fills the items through the virtual InitItems and gives the two buttons their actions.
 * Continuing restores both tutorial and clock; quitting restores the tutorial alone.
 */
#include "client/level_ui/popups/level_exit_popup.h"

#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/level_flow.h"
#include "client/level_ui/popups/level_stakes.h"
#include "client/world/level_tutorials/ftue.h"
#include "engine/content/assets.h"

namespace Dunmere {

using Kesmar::UI::PopupHost;

Ref<LevelExitPopup> LevelExitPopup::Show() {
    const auto events = Engine::Assets::get<Highfold::Events::EventController>("/templates/events/EventController");
    if (!LevelStakes::AreTokensAtStake(*events)) return PopupHost::Show<LevelExitPopup>();
    // The list has a front here, because AreTokensAtStake is false for an empty one.
    if (!events->ShowLossRewardAversion(events->ActiveEventsLevelStart().front())) {
        return PopupHost::Show<LevelExitEventPopup>();
    }
    return PopupHost::Show<LevelExitEventRewardPopup>();
}

void LevelExitPopup::OnAwake() {
    Popup::OnAwake();
    FTUE::Hide(TUTORIAL_LOCK);
    GameTimeManager::GameClock()->SetIsPaused(true);
}

void LevelExitPopup::Setup(const LevelFlow& levelFlow, const Objectives& objectives, Action onQuit) {
    InitItems(objectives);
    // This is the key that LevelStakes::WillLoseLife reads, so the value is worked out before it
    // is stored.
    SetTagContent("willLoseLife", WillLoseLife());
    SetQuitButton(levelFlow, std::move(onQuit));
    SetContinueButton(levelFlow);
    SetColor();
}

bool LevelExitPopup::WillLoseLife() const { return LevelStakes::WillLoseLife(*this); }

void LevelExitPopup::InitItems(const Objectives& status) {
    LevelStakes::ShowObjectives(status, *m_objectLinks.objectiveBlueprints, m_objectLinks.itemsParent);
}

void LevelExitPopup::SetColor() {
    const auto look = m_difficultyContent->GetContentLevelExit();
    m_background->setSprite(look.frameBox);
    m_frameContent->setSprite(look.frameContent);
    m_border->setColour(look.arrowColor);
    m_header->setSprite(m_difficultyContent->GetContentLevelStart().header);
    for (const auto& text : m_texts) text->setColour(look.textColor);
}

// The buttons are parts of the popup, so their actions never run without it.

void LevelExitPopup::SetButton(Ref<Engine::Button> button, Action action) {
    // Without this a second Setup would add to the first, and one press would run both actions.
    button->click.removeAll();
    if (action) button->click.add(std::move(action));
}

void LevelExitPopup::SetContinueButton(const LevelFlow& levelFlow) {
    // The capture copies the shared pointer, so the flow stays alive as long as the button holds
    // this action.
    SetButton(m_continueBtn, [this, levelFlow] {
        if (levelFlow) levelFlow->LeaveLevelCanceled();
        Close();
        FTUE::Restore(TUTORIAL_LOCK);
        GameTimeManager::GameClock()->SetIsPaused(false);
    });
}

void LevelExitPopup::SetQuitButton(const LevelFlow& levelFlow, Action onQuit) {
    SetButton(m_quitBtn, [this, levelFlow, onQuit = std::move(onQuit)] {
        // When the flow interrupts, nothing else happens: the popup stays open, the tutorial
        // hidden and the clock stopped.
        if (levelFlow && levelFlow->InterruptLeavingLevel(this)) return;
        FTUE::Restore(TUTORIAL_LOCK);
        if (onQuit) onQuit();
        Close();
    });
}

// During a live event

void LevelExitEventPopup::InitItems(const Objectives&) {
    LevelStakes::ShowTokens(*m_eventController, *m_token, *m_tokenCount, *m_goalsLeftText);
}

void LevelExitEventRewardPopup::InitItems(const Objectives&) {
    LevelStakes::ShowReward(*m_eventController, m_progressBar, *m_goalsLeftText);
}

} // namespace Dunmere
