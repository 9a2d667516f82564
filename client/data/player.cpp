#include "client/data/player.h"

#include "client/data/file_cache.h"
#include "client/data/offline_meta_game_state.h"
#include "client/framework/signals/game_events.h"
#include "client/level/data/game_data.h"
#include "client/level/flows/end_of_content_level_handler.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/flows/level_flow_handler.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/state/consumable_state.h"

namespace Dunmere {

void Player::OnAwake() {
    const auto gameData = Data::GameData::Get();
    m_masterConfig = gameData->GetMasterConfiguration();
    TessikConfigs = gameData->tessikConfigs;
    m_state = std::make_shared<OfflineMetaGameState>(m_masterConfig);
    m_metaGame = MetaGame::Create(m_state, std::make_shared<Core::GameShared::MetaGameLogger>(), nullptr);
    if (!m_metaGame->IsPlayerInitialized()) m_metaGame->InitPlayer();
    m_metaGame->StartSession();
    m_endOfContentLevelHandler = std::make_shared<::EndOfContentLevelHandler>(m_metaGame->SeamProgress());
}

Core::GameShared::IHardIAPFinder& Player::HardIAPFinder() const { return m_state->HardIAPFinder(); }

bool Player::IsEnergyInfinite() {
    const auto energy = Instance()->m_metaGame->GetConsumableState(ConsumableType::Energy, false);
    return energy && energy->IsUnlimited();
}

std::optional<Player::ConsumptionSummary> Player::GetConsumptionSummary(const std::string& type,
                                                                        std::int64_t amount) const {
    if (const auto state = m_metaGame->GetConsumableState(type, false)) return state->GetConsumptionSummary(amount);
    Engine::Log::error("Consuming non-existent consumable: " + type);
    return ConsumptionSummary{amount, 0};
}

int Player::CurrentLevelDifficulty() const {
    using namespace Core::GameShared;
    auto label = LevelDifficultyLabel::None;
    if (m_metaGame->GameState() == GameState::EndGame) {
        label = m_endOfContentLevelHandler->GetNextLevelDifficultyLabel();
    } else {
        label = FileCache::GetLevelDifficultyLabel(LevelId::Make(LevelPackOrderId::Saga, CurrentLevelNumber() - 1));
    }
    return label == LevelDifficultyLabel::Hard ? 2 : label == LevelDifficultyLabel::Extreme ? 3 : 0;
}

Player::LevelResults Player::LevelCompleted(IMetaGameLevelFlowHandler& levelFlow, const Gamelogic* gamelogic) {
    const LevelResults results = m_metaGame->LevelCompleted(levelFlow, gamelogic);
    Save();
    Signals::Fire<GameEvents::ProgressIncreased>();
    return results;
}

bool Player::SetHighscore(const std::string& levelName, std::int64_t score) {
    std::int64_t& highscore = m_highscores[levelName];
    if (score <= highscore) return false;
    highscore = score;
    return true;
}

} // namespace Dunmere
