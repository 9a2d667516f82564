/*
 * Builds the meta game when the player object wakes up, and answers questions about energy,
 * unlimited items, level difficulty and highscores. The static queries reach the meta game through
 * the one player instance, so they need it to be built first. A finished level passes through the
 * meta game, then into the save, then out as a signal.
 */
#include "client/data/player.h"

#include "client/data/cache/file_cache.h"
#include "client/data/offline_meta_game_state.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/data/game_data.h"
#include "client/level/flows/end_of_content_level_handler.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/story/content/story_manager.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/flows/level_flow_handler.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/state/consumable_state.h"

#include <algorithm>
#include <stdexcept>

namespace Dunmere {

void Player::OnAwake() {
    m_storyManager = std::make_shared<Highfold::StoryManager>();
    const auto gameData = Data::GameData::Get();
    m_masterConfig = gameData->GetMasterConfiguration();
    TessikConfigs = gameData->tessikConfigs;
    m_state = std::make_shared<OfflineMetaGameState>(m_masterConfig);
    m_metaGame = MetaGame::Create(m_state, std::make_shared<Core::GameShared::MetaGameLogger>(), this);
    // A player that is not yet initialized is set up before the session starts. The end-of-content
    // handler comes last because it takes its progress from the meta game.
    if (!m_metaGame->IsPlayerInitialized()) m_metaGame->InitPlayer();
    m_metaGame->StartSession();
    m_endOfContentLevelHandler = std::make_shared<::EndOfContentLevelHandler>(m_metaGame->SeamProgress());
}

// The operation is only a part of what its caller changes, so the views hear of it a frame later.
// TODO(first version): the queue of operations for the server takes this over.
void Player::OperationApplied(const std::shared_ptr<Core::GameShared::MetaGameOperation>&) {
    const auto inventory = InventorySystem::Instance();
    if (!inventory) return; // the app quits
    Kesmar::Invoke(
        inventory->object(), [inventory] { inventory->NotifyConsumablesUpdated(); }, 0);
}

Core::GameShared::IHardIAPFinder& Player::HardIAPFinder() const { return m_state->HardIAPFinder(); }

std::optional<Player::ConsumptionSummary> Player::GetConsumptionSummary(const std::string& type,
                                                                        std::int64_t amount) const {
    // With `false` the lookup may find no state. The error is then logged and the whole amount
    // goes into the first part, so 3 gives {3, 0}.
    if (const auto state = m_metaGame->GetConsumableState(type, false)) return state->GetConsumptionSummary(amount);
    Engine::Log::error("Consuming non-existent consumable: " + type);
    return ConsumptionSummary{amount, 0};
}

// Energy and unlimited items

std::int64_t Player::GetEnergy() {
    if (!InventorySystem::Instance()->DependencyManager().IsSystemInitialized()) {
        throw std::logic_error("Getting energy before player & inventory have been initialized");
    }
    return Instance()->m_metaGame->GetConsumables(ConsumableType::Energy);
}

std::int64_t Player::GetEnergy(bool& isFull, Base::Date& nextEnergyTime) {
    const std::int64_t energy = GetEnergy();
    const MetaGame& metaGame = *Instance()->m_metaGame;
    // More than the maximum counts as full too.
    isFull = energy >= metaGame.MaxEnergy();
    nextEnergyTime = metaGame.NextEnergyTime();
    return energy;
}

Base::Date Player::GetEnergyFullTime(bool& isFull) {
    Base::Date nextEnergyTime;
    const std::int64_t energy = GetEnergy(isFull, nextEnergyTime);
    if (isFull) return {};
    const EconomyConfiguration& economy = Instance()->m_masterConfig->economyConfig;
    // Without this exit the division below would be by zero.
    if (economy.energyRegenAmount == 0) return nextEnergyTime;
    // The next energy time already brings one portion, and the 1 taken off makes the division
    // count the further portions rounded up. With a maximum of 5, energy 2 and portions of 2, 5 -
    // 2 - 1 = 2 and 2 / 2 = 1, so it takes one interval more: first 4, then enough for 5.
    const std::int64_t missingThen = Instance()->m_metaGame->MaxEnergy() - energy - 1;
    return nextEnergyTime + missingThen / economy.energyRegenAmount * (economy.energyRegenSeconds * Base::Second);
}

static Core::GameShared::ConsumableState& StateOf(const std::string& type) {
    return *Player::Instance()->GetMetaGame()->GetConsumableState(type, true);
}

// An empty type is answered before `StateOf` is reached, so no state is looked up for it.
bool Player::IsConsumableInfinite(const std::string& type) { return !type.empty() && StateOf(type).IsUnlimited(); }

bool Player::IsEnergyInfinite() { return IsConsumableInfinite(ConsumableType::Energy); }

Base::Date Player::GetConsumableInfiniteDateTime(const std::string& type) {
    return Base::Epoch + StateOf(type).timestamp * Base::Second;
}

Base::Date Player::GetEnergyInfiniteDateTime() { return GetConsumableInfiniteDateTime(ConsumableType::Energy); }

std::int64_t Player::GetEnergyInfiniteTime() { return StateOf(ConsumableType::Energy).timestamp; }

void Player::AddMinutesToUnlimitedLives(std::int64_t minutes) {
    StateOf(ConsumableType::Energy).AddInifiniteTimeMin(minutes);
}

// Levels

// After the end of the content there is no number to go by: it is always the level that comes next.
static int DifficultyOf(const Player& player, int levelNumber) {
    // Level numbers start at 1 and places in the pack order at 0, so number 7 looks up place 6.
    const auto label = player.GetMetaGame()->GameState() == GameState::EndGame
                           ? player.EndOfContentLevelHandler().GetNextLevelDifficultyLabel()
                           : FileCache::GetLevelDifficultyLabel(
                                 LevelId::Make(Core::GameShared::LevelPackOrderId::Saga, levelNumber - 1));
    return int(LevelConfiguration::LevelLabelToDifficulty(label));
}

int Player::CurrentLevelDifficulty() const { return DifficultyOf(*this, CurrentLevelNumber()); }

// Difficulty 0 gives -1 and is lifted to 0, while 2 gives 1 and 3 gives 2.
int Player::LevelTag() const { return std::clamp(CurrentLevelDifficulty() - 1, 0, 2); }

int Player::LevelTagEndLevel() const {
    // Looks at the level before the current one. At number 1 there is none, and the tag is 0.
    return CurrentLevelNumber() > 1 ? std::clamp(DifficultyOf(*this, CurrentLevelNumber() - 1) - 1, 0, 2) : 0;
}

Player::LevelResults Player::LevelCompleted(IMetaGameLevelFlowHandler& levelFlow, const Gamelogic* gamelogic) {
    // The meta game must take in the result before `Save`, or the file would lack it. The signal
    // comes last, so its listeners find the new progress in place.
    const LevelResults results = m_metaGame->LevelCompleted(levelFlow, gamelogic);
    Save();
    Signals::Fire<GameEvents::ProgressIncreased>();
    return results;
}

bool Player::SetHighscore(const std::string& levelName, std::int64_t score) {
    std::int64_t& highscore = m_highscores[levelName];
    // A level without an entry starts at 0, so its first score must be above 0 to count. An equal
    // score is no new highscore.
    if (score <= highscore) return false;
    highscore = score;
    return true;
}

} // namespace Dunmere
