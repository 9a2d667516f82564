#include "client/level_ui/popups/level_exit_popup.h"

#include "client/framework/tasks/game_time_manager.h"
#include "client/level/flows/level_flow.h"

namespace Dunmere {

static void PauseGame(bool isPaused) {
    if (auto* clock = GameTimeManager::GameClock()) clock->SetIsPaused(isPaused);
}

void LevelExitPopup::OnAwake() {
    Popup::OnAwake();
    PauseGame(true);
}

void LevelExitPopup::Setup(std::shared_ptr<ILevelFlow> levelFlow, std::function<void()> onQuit) {
    m_levelFlow = std::move(levelFlow);
    m_onQuit = std::move(onQuit);
    const auto look = m_difficultyContent->GetContentLevelExit();
    SetTagContent("frame", look.frameBox);
    SetTagContent("titleColor", look.textColor);
}

void LevelExitPopup::Quit() {
    if (IsDisappearing() || (m_levelFlow && m_levelFlow->InterruptLeavingLevel(this))) return;
    if (m_onQuit) m_onQuit();
    Close();
}

void LevelExitPopup::Continue() {
    if (IsDisappearing()) return;
    if (m_levelFlow) m_levelFlow->LeaveLevelCanceled();
    Close();
    PauseGame(false);
}

void PausePopup::OnStart() {
    Popup::OnStart();
    PauseGame(true);
}

void PausePopup::EndGame() {
    if (IsDisappearing()) return;
    RunCallback("OnGiveUp");
    Close();
}

void PausePopup::Continue() {
    if (IsDisappearing()) return;
    PauseGame(false);
    Close();
}

} // namespace Dunmere
