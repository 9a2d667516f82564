/*
 * Runs one try of the level that the editor is testing. Winning, running out of moves and giving
 * up all lead to OfferRetry, whose dialog loads the editor's scene either way: with play mode
 * still on for another try, or through ReturnToMap, which switches it off. What has to survive the
 * change of scene, such as the board as it last stood, is left in PlayMode.
 */
#include "client/devtools/level_editor/test_play_manager.h"

#include "client/devtools/level_editor/level_editor_scene.h"
#include "client/devtools/level_editor/play_mode.h"
#include "client/framework/signals/ingame_events.h"
#include "client/level/game_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/world/level_tutorials/ftue.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/rules/gamelogic.h"
#include "engine/device/dialogs.h"

#include <utility>

namespace Dunmere::LevelEditor {

void TestPlayManager::Init() {
    // Emptied before the level starts, so that this try shows its tutorials and forced moves
    // again.
    PlayMode::Get().tutorialNamesShown.clear();
    PlayMode::Get().forcedMovesShown.clear();
    GameStateManager::Init();
    Signals::Register<GameEvents::Ingame::CheatLevelCompleted, &TestPlayManager::LevelCompleted>(this);
    StartLevel();
}

void TestPlayManager::LevelCompleted() {
    GameStateManager::LevelCompleted();
    OfferRetry("Won");
}

void TestPlayManager::OutOfMoves() { OfferRetry("Out of moves"); }

void TestPlayManager::ExitLevel() { OfferRetry("Given up"); }

void TestPlayManager::OfferRetry(const std::string& title) {
    // Only the first end counts: giving up after a win opens no second dialog. The flag is not set
    // back, because both answers load a scene.
    if (std::exchange(m_isOver, true)) return;
    StopSuggest();
    if (FTUE::IsRunning()) FTUE::Clear();
    const std::string moves = std::to_string(m_gamelogic ? m_gamelogic->GamePlayMovesMade : 0);
    const std::string text = "Moves made: " + moves + " of " + std::to_string(m_currentLevelConfig->turns) +
                             "\nSeed: " + std::to_string(SessionConfiguration().randomSeed);
    Engine::Dialogs::show({title, text, "Back to the editor", "Retry"},
                          [self = Ref<TestPlayManager>(this)](Engine::Dialog::Answer answer) {
                              // The answer can come after the scene and this manager have gone.
                              if (!self) return;
                              if (answer == Engine::Dialog::Answer::Confirm) return self->ReturnToMap(nullptr);
                              SceneManager::LoadScene<LevelEditorScene>(); // in play mode it starts the level anew
                          });
}

void TestPlayManager::ReturnToMap(std::shared_ptr<WorldSceneData>) {
    // The board is read while the game logic still exists, and play mode is off before the scene
    // that looks at it is loaded. The argument plays no part.
    if (m_gamelogic && IsLevelLoaded()) KeepPlayedBoard();
    PlayMode::Get().isOn = false;
    SceneManager::LoadScene<LevelEditorScene>();
}

void TestPlayManager::KeepPlayedBoard() const {
    const ::Grid& grid = m_gamelogic->GridControl().Grid();
    auto layout = LevelEditorLevelData::GetLayout(grid, nullptr, {});
    for (int i = 0; i < layout.tiles.Count(); ++i) { // as None it would become a hole
        const bool isEmptyCell = grid.Exists(grid.ToPoint(i)) && OuterType(layout.tiles[i]) == TileType::None;
        if (isEmptyCell) layout.tiles[i] = CompositeGroupedTileType(TileType::Empty);
    }
    PlayMode& mode = PlayMode::Get();
    // CurrentGrid counts from 1, so the second grid gives index 1. When a single board is played,
    // that number says nothing about its place in the level, and the one the editor showed is
    // used.
    mode.playedBoard = {mode.playsOnlyBoard ? mode.board : m_gamelogic->CurrentGrid() - 1, std::move(layout)};
}

} // namespace Dunmere::LevelEditor
