#pragma once

#include "core/board/config/booster_types.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/config/dynamic_tuner_configuration.h"
#include "core/board/config/objective.h"
#include "core/board/config/piece_types.h"
#include "core/board/config/power_up_config.h"
#include "core/board/runtime/generic_list.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace Core::GameShared {

struct SoftIAP;
class BoosterComponent;
class Gamelogic;
class TileInstance;

// Counts by key, walked in the order in which the keys came. There are never more than a handful.
template<class Key, class Amount> class Counters {
public:
    // 0 for a key that never came.
    Amount operator[](const Key& key) const {
        for (const auto& [known, amount] : m_entries) {
            if (known == key) return amount;
        }
        return 0;
    }
    void Add(const Key& key, Amount amount) { Entry(key) += amount; }
    void Set(const Key& key, Amount amount) { Entry(key) = amount; }

    bool empty() const { return m_entries.empty(); }
    size_t size() const { return m_entries.size(); }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }
    bool operator==(const Counters&) const = default;

private:
    Amount& Entry(const Key& key) {
        for (auto& [known, amount] : m_entries) {
            if (known == key) return amount;
        }
        return m_entries.emplace_back(key, 0).second;
    }

    std::vector<std::pair<Key, Amount>> m_entries;
};

// Counts what happens during one play of a level and never changes the play. Stays readable after its end.
class GameStats : public GameEventManager::IEventListener {
public:
    enum class State : int32_t {
        Move = 0,    // the player's own move is resolving
        Cascade = 1, // tiles have fallen since
    };
    enum class ExtraMovesSource : int32_t {
        None = 0,
        Purchase = 1,
        VideoAd = 2,
    };

    struct DynamicTunerStats {
        int32_t totalDecrement = 0; // in decrement steps
        std::set<DynamicTunerTrigger> triggers;
    };

    // Matches by their number of tiles.
    struct MatchSizes {
        explicit MatchSizes(const Counters<int32_t, int32_t>& sizes);

        int32_t match3, match4, match5, match5cross, match6, match7, match8, match9, match10, match11, match12, match13,
            match14, match15;
        int32_t total;
    };

    struct BoosterActivations {
        explicit BoosterActivations(const Counters<TileType, int32_t>& activations);

        int32_t horzLineCleaner, vertLineCleaner, bomb, lightning, butterfly;
        int32_t total;
    };

    explicit GameStats(Gamelogic& gamelogic);
    void Dispose();
    void OnEvent(const GameEventManager::Event& event) override;

    // The share of the matchable tiles that cascades collected; 0 while nothing is collected.
    float Explosiveness() const;

    // Counters marked with * stand still once the level is completed.
    bool completed = false;
    int32_t moves = 0;
    int32_t movePurchases = 0;
    int32_t extraMoveCount = 0;                                     // bought moves
    int32_t reshuffles = 0;                                         // *
    Counters<int32_t, int32_t> matchSizes;                          // * by number of tiles
    Counters<int32_t, int32_t> moveMatchSizes;                      // *
    Counters<int32_t, int32_t> cascadeMatchSizes;                   // *
    Counters<TileType, int32_t> boosterActivations;                 // *
    Counters<TileType, int32_t> moveBoosterActivations;             // *
    Counters<TileType, int32_t> cascadeBoosterActivations;          // *
    Counters<BoosterCombinations, int32_t> comboBoosterActivations; // *
    Counters<TileType, int32_t> levelCompleteBoosters;              // fired after the level was completed
    Counters<PowerUpType, int32_t> powerUpActivations;
    Counters<std::string, int64_t> consumablesUsed;
    Counters<std::string, int64_t> consumablesGainedGameplay; // * without moves
    Counters<std::string, int64_t> consumablesGainedTotal;    // without moves
    Counters<ObjectiveType, int64_t> objectivesCollected;
    std::optional<Counters<ObjectiveType, int64_t>> objectivesCollectedAtFirstMovePurchase;
    Counters<TileType, int32_t> tilesCollected;
    Counters<LayerType, int32_t> layersCollected;
    int64_t gameplayScore = 0;      // when the level was completed
    int64_t totalScore = 0;         // when the level ended, won or lost
    int64_t totalBets = 0;          // always 0
    int32_t unusedMoves = 0;        // *
    double numAverageMatches = 0;   // possible moves after a move, on average
    int32_t numPossibleMatches = 0; // their sum
    int32_t numAreaExpandingMoves = 0;
    int32_t maxBoostersTriggeredByMove = 0;       // *
    bool moveCollectedObjectivesDirectly = false; // by the current move, before anything fell
    int32_t gridsCleared = 0;
    int32_t boosterSwapCombinations = 0;                      // *
    int32_t boosterTapActivations = 0;                        // *
    int32_t boosterSwapActivations = 0;                       // *
    int32_t matchablesCollected = 0;                          // *
    int32_t matchablesCollectedDuringPlayerAction = 0;        // *
    int32_t matchablesCollectedByMatches = 0;                 // *
    int32_t matchablesCollectedByPlayerMatches = 0;           // *
    GenericList<ConsumableBalance> metaCollectiblesCollected; // one entry for each type
    ExtraMovesSource firstExtraMovesSource = ExtraMovesSource::None;
    std::optional<DynamicTunerStats> dynamicTunerStats; // none until the tuner acts

private:
    void OnMoveStarted();
    void OnMoveEnded(const MoveStats& moveStats);
    void OnMatchCollected(const MatchFinder::Match& match);
    void OnTileCollected(const TileInstance& tile);
    void OnBoosterTriggered(const BoosterComponent& booster);
    void OnBoosterActivated(const BoosterComponent& booster);
    void OnConsumablesGained(const ConsumableEventData& gained);
    void OnConsumablesConsumed(const ConsumableEventData& consumed);
    void OnSoftIAPPurchased(const SoftIAP& product);
    void OnObjectiveUpdated(const ObjectiveCondition& objective);
    void OnMetaCollectibleCollected(const ConsumableBalance& collected);
    void UpdateUnusedMoves();
    void NoteFirstExtraMoves(ExtraMovesSource source);

    Gamelogic& m_gamelogic;
    State m_state = State::Move;
    int32_t m_boosterTriggerCounter = 0; // in the current move
};

} // namespace Core::GameShared
