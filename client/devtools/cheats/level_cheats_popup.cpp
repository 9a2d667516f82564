#include "client/devtools/cheats/level_cheats_popup.h"

#include "client/devtools/cheats/typed_number.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/world/level_tutorials/ftue.h"
#include "core/board/config/level_configuration.h"

#include <filesystem>

namespace Dunmere {

static constexpr const char* LevelCheatsLock = "LevelCheatsPopup";

static Ref<GameStateManager> RunningLevel() { return GameScene::Instance()->GameStateManager(); }

void LevelCheatsPopup::OnAwake() {
    Popup::OnAwake();
    GameTimeManager::GameClock()->SetIsPaused(true);
    FTUE::Hide(LevelCheatsLock);
}

void LevelCheatsPopup::OnDestroy() {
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
    RunningLevel()->CheatLose();
    Close();
}

void LevelCheatsPopup::SetSeed() {
    RunningLevel()->CheatSetSeed(TypedNumber(m_seedInput));
    UpdateSeedText();
}

} // namespace Dunmere
