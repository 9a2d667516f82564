#include "client/level/level_state_manager.h"

#include "client/data/player.h"
#include "client/level/data/game_data.h"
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

} // namespace Dunmere
