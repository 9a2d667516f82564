/*
 * Decides for each newly created tile whether it carries a collectible, and tops up the collected
 * amounts when the level is won. The constructor makes one state per valid type that has a spawn
 * config and subscribes to TileCreated. From then on each event leads through
 * AssignMetaCollectible to the states, which keep their own count and shuffle but share one random
 * source, so the order of the created tiles decides the draws. Dispose has to be called to end the
 * subscription.
 */
#include "core/mechanics/pieces/meta_collectible_control.h"

#include "core/board/config/level_configuration.h"
#include "core/board/config/session_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/config/economy_configuration.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/economy.h"
#include "core/rules/goals/game_stats.h"
#include "core/rules/grid_action_handler.h"

#include <algorithm>

namespace Core::GameShared {

MetaCollectibleControl::MetaCollectibleControl(Gamelogic& gamelogic)
    : m_gamelogic(gamelogic), m_random(gamelogic.SessionConfiguration().randomSeed) {
    const GenericList<MetaCollectibleSpawnConfig>& configs = gamelogic.Economy().Config().metaCollectibleSpawnConfigs;
    for (const std::string& type : gamelogic.SessionConfiguration().validMetaCollectibles) {
        const int32_t index =
            configs.FindIndex([&](const MetaCollectibleSpawnConfig& config) { return config.type == type; });
        // A type without a config gets no state, and a repeated type keeps its first one. The
        // state holds references to m_random and to the list element, so both must stay in place
        // as long as it lives.
        if (index >= 0) m_collectibleStates.try_emplace(type, gamelogic, m_random, configs[index]);
    }
    m_gamelogic.EventManager().RegisterEventCallback(GameEventType::TileCreated, this);
}

void MetaCollectibleControl::Dispose() {
    m_gamelogic.EventManager().UnregisterEventCallback(GameEventType::TileCreated, this);
}

void MetaCollectibleControl::OnEvent(const GameEventManager::Event& event) {
    AssignMetaCollectible(*event.Get<TileInstance*>());
}

void MetaCollectibleControl::AssignMetaCollectible(TileInstance& tile) {
    if (m_gamelogic.IsLevelCompleted()) return;
    const int32_t movesMade = m_gamelogic.MovesMade();
    // Moves beyond the configured turns count as none left: 20 turns with 22 moves made give 0,
    // not -2.
    const int32_t movesLeft = std::max(0, m_gamelogic.LevelConfiguration().turns - movesMade);
    for (auto& [type, state] : m_collectibleStates) {
        // The tile is checked first, so an unsuitable one uses up no draw. States are asked in the
        // order of their type strings, and those after the first success do not draw for this
        // tile.
        if (!state.CanBeAssigned(tile) || !state.Evaluate(movesMade, movesLeft)) continue;
        tile.AddMetaCollectible(type, 1);
        return; // a tile carries only one
    }
}

void MetaCollectibleControl::LevelCompleted() {
    for (auto& [type, state] : m_collectibleStates) {
        const ConsumableBalance bonus(type, state.GetMinThresholdBonus());
        // The drawn target can lie at or below what was collected, which leaves nothing to add.
        if (bonus.amount <= 0) continue;
        m_gamelogic.EventManager().FireWithParameter(GameEventType::MetaCollectibleCollected, &bonus);
    }
}

void MetaCollectibleControl::RemoveMetaCollectibles() {
    const Grid& grid = m_gamelogic.GridControl().Grid();
    m_gamelogic.GridActionHandler().GroupActions();
    for (int32_t i = 0; i < grid.Width() * grid.Height(); ++i) {
        const Cell* cell = grid.Get(i);
        if (cell->Tile()) cell->Tile()->RemoveMetaCollectibles(&m_gamelogic);
        for (LayerInstance* layer : cell->Layers()) layer->RemoveMetaCollectibles(&m_gamelogic);
    }
    m_gamelogic.GridActionHandler().EndAction();
}

bool MetaCollectibleControl::CollectibleState::CanBeAssigned(const TileInstance& tile) const {
    if (!m_config.validTiles.IsEmpty() && !m_config.validTiles.Contains(tile.Type())) return false;
    return m_config.allowObjectives || !m_gamelogic.GridControl().IsObjective(tile, false);
}

bool MetaCollectibleControl::CollectibleState::Evaluate(int32_t movesMade, int32_t movesLeft) {
    if (m_config.max > 0 && m_count >= m_config.max) return false;
    if (!m_shuffleState || m_shuffleState->count >= SHUFFLE_LENGTH) {
        const auto& primes = ShuffleState::SHUFFLE_PRIMES;
        m_shuffleState = ShuffleState(primes[m_random.Range(0, static_cast<int32_t>(primes.size()))]);
    }
    // The first entry that fits wins, so the order of the list matters. An entry with moves 5 fits
    // while at most 5 moves are made, one with -3 once at most 3 are left. The 64 bits let even
    // the smallest int32_t be negated.
    const int32_t index = m_config.probabilities.FindIndex([&](const MetaCollectibleSpawnProbability& entry) {
        return entry.moves >= 0 ? movesMade <= entry.moves : movesLeft <= -int64_t{entry.moves};
    });
    // Returns before Next, so a tile outside the configured phases does not advance the shuffle.
    if (index < 0) return false;
    m_shuffleState->Next(SHUFFLE_LENGTH);
    // With a probability of 20 the values below 20 succeed.
    if (m_shuffleState->GetCurrent(SHUFFLE_LENGTH) >= m_config.probabilities[index].probability) return false;
    ++m_count;
    return true;
}

int64_t MetaCollectibleControl::CollectibleState::GetMinThresholdBonus() {
    const int64_t collected = GetCollectedCount();
    if (collected >= m_config.min || m_config.belowMinFallbacks.IsEmpty()) return 0;
    int32_t sum = 0;
    for (const MetaCollectibleSpawnFallback& fallback : m_config.belowMinFallbacks)
        sum = BoundedSum(sum, std::max(fallback.weight, 0));
    int32_t drawn = m_random.Range(0, sum);
    for (const MetaCollectibleSpawnFallback& fallback : m_config.belowMinFallbacks) {
        // Weights 1 and 3 give a sum of 4. A draw of 2 becomes 1 after the first entry and -2
        // after the second, which is chosen. If that one ranges from 5 to 7 and 2 were collected,
        // a roll of 6 gives a bonus of 4.
        drawn -= std::max(fallback.weight, 0);
        if (drawn < 0) return BoundedDifference(m_random.Range(fallback.min, BoundedSum(fallback.max, 1)), collected);
    }
    return 0;
}

int64_t MetaCollectibleControl::CollectibleState::GetCollectedCount() const {
    // These are the items collected, whereas m_count holds those handed out to tiles.
    const GenericList<ConsumableBalance>& collected = m_gamelogic.GameStats().metaCollectiblesCollected;
    const int32_t index =
        collected.FindIndex([&](const ConsumableBalance& balance) { return balance.type == m_config.type; });
    return index < 0 ? 0 : collected[index].amount;
}

} // namespace Core::GameShared
