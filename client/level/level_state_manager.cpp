#include "client/level/level_state_manager.h"

#include "client/data/player.h"
#include "client/framework/coroutine_extensions.h"
#include "client/level/data/game_data.h"
#include "client/online/scene_manager.h"
#include "client/world/world_scene.h"
#include "core/board/level_configuration.h"

namespace Dunmere {

void LevelStateManager::Init() {
    GameStateManager::Init();
    StartLevel();
}

void LevelStateManager::StartLevel() {
    Engine::Log::info("LevelStateManager.StartLevel");
    if (!m_data) return;
    const auto* luck = Dunmere::Data::GameData::Get()->GetTournamentLuckConfiguration("", true);
    InitGamelogic(m_data->levelConfig, m_data->sessionConfig, *luck);
    m_inputLog.levelName = m_data->levelConfig->name;
}

void LevelStateManager::LevelCompleted() {
    GameStateManager::LevelCompleted();
    m_levelEndReason = Dunmere::LevelEndReason::Completed;
    ReturnToWorld(m_data->levelNumber + 1);
}

void LevelStateManager::OutOfMoves() {
    GameStateManager::OutOfMoves();
    m_levelEndReason = Dunmere::LevelEndReason::Failed;
    ReturnToWorld(m_data->levelNumber);
}

void LevelStateManager::ReturnToWorld(int nextLevel) {
    if (std::exchange(m_isEnding, true)) return;
    const auto data = std::make_shared<WorldSceneData>();
    data->levelEndReason = m_levelEndReason;
    data->nextLevel = nextLevel;
    const auto leave = [data] { SceneManager::LoadScene<WorldScene>(data); };
    Kesmar::Invoke(object(), leave, 3);
}

} // namespace Dunmere
