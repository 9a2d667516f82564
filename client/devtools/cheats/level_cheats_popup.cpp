/*
 * Pauses the game clock and hides the tutorial while the popup lives, and passes its buttons on to
 * the state manager of the running level. That manager is looked up anew on each call instead of
 * being kept.
 */
#include "client/devtools/cheats/level_cheats_popup.h"

#include "client/devtools/cheats/typed_number.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/world/level_tutorials/ftue.h"
#include "core/board/config/level_configuration.h"

#include <filesystem>

namespace Dunmere {

// Hide and Restore must get the same name, or the tutorial would not be released by the popup that
// hid it.
static constexpr const char* LevelCheatsLock = "LevelCheatsPopup";

static Ref<GameStateManager> RunningLevel() { return GameScene::Instance()->GameStateManager(); }

// Not one that the rules have refused, nor one that is won: its end is shown only once.
static bool IsLevelOpen() { return RunningLevel()->Gamelogic() && !RunningLevel()->HasLevelCompleted(); }

void LevelCheatsPopup::OnAwake() {
    Popup::OnAwake();
    GameTimeManager::GameClock()->SetIsPaused(true);
    FTUE::Hide(LevelCheatsLock);
    Signals::Register<GameEvents::SceneWillChange, &LevelCheatsPopup::SceneWillChange>(this);
}

void LevelCheatsPopup::OnDestroy() {
    // The popup can be destroyed when the time manager is already gone, so both the manager and
    // its clock are checked before the pause ends.
    if (GameTimeManager::IsInstantiated()) {
        if (const auto clock = GameTimeManager::GameClock()) clock->SetIsPaused(false);
    }
    FTUE::Restore(LevelCheatsLock);
    Popup::OnDestroy();
}

void LevelCheatsPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    Popup::SetContent(std::move(content));
    if (!RunningLevel()->Gamelogic()) return;
    SetTagContent("title",
                  "Level: " + std::filesystem::path(RunningLevel()->LevelConfiguration().name).stem().string());
    UpdateSeedText();
}

void LevelCheatsPopup::UpdateSeedText() {
    SetTagContent("seed", "Current seed: " + std::to_string(RunningLevel()->RandomSeed()));
}

void LevelCheatsPopup::Win() {
    RunningLevel()->CheatWin();
    Close();
}

void LevelCheatsPopup::Lose() {
    // A level that is over is left alone, but the popup closes all the same.
    if (IsLevelOpen()) RunningLevel()->CheatLose();
    Close();
}

void LevelCheatsPopup::SetSeed() {
    if (!IsLevelOpen()) return;
    // TypedNumber throws when the input is no number, and then both the seed and its text stay as
    // they are.
    RunningLevel()->CheatSetSeed(TypedNumber(m_seedInput));
    UpdateSeedText();
}

} // namespace Dunmere
