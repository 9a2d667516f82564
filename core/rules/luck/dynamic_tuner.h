#pragma once

#include "core/board/config/dynamic_tuner_configuration.h"
#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>
#include <optional>

namespace Core::GameShared {

struct AllowedNewTile;
struct CoreConfiguration;
struct LevelConfiguration;
struct RandomTileGroup;
class GameStats;
class Gamelogic;

// Makes a level easier for a player who struggles or pays: fewer tiles fall in of colours that no objective wants.
// Without rules, state or a level that may be tuned it does nothing. Only the first tile group is ever tuned.
class DynamicTuner : public GameEventManager::IEventListener {
public:
    static const GenericList<DynamicTunerTrigger> LEVEL_START_TRIGGERS;
    // Colours in the order in which they give way.
    static const GenericList<TileType> WEIGHT_DECREMENT_PRIORITY;

    DynamicTuner(const CoreConfiguration& coreConfig, const LevelConfiguration& level,
                 const std::optional<DynamicTunerState>& state, GameStats& gameStats);
    void Dispose();

    static bool CanTuneLevel(const LevelConfiguration& level);
    // Is there a colour that could become rarer?
    static bool CanHaveEffectOnLevel(const LevelConfiguration& level);
    static bool IsAdjustableType(TileType type);

    // Lowers weights of these run-time groups in place.
    void ApplyLevelStartTuning(GenericList<RandomTileGroup>& tileGroups);
    void ApplyTuning(GenericList<RandomTileGroup>& tileGroups, const GenericList<DynamicTunerTrigger>& triggers);
    // What `ApplyTuning` would take off in all. It works on a copy, so no weight changes.
    int32_t GetTotalDecrement(GenericList<RandomTileGroup> tileGroups,
                              const GenericList<DynamicTunerTrigger>& triggers) const;
    // From now on purchases within the level tune it at the next move.
    void ListenGameplayEvents(Gamelogic& gamelogic);
    void OnEvent(const GameEventManager::Event& event) override;

private:
    // The entries of one colour that no objective wants.
    struct TuningGroup {
        TileType type = TileType::None;
        GenericList<AllowedNewTile*> tiles;

        int32_t FirstWeight() const;
        int32_t Weight() const; // the largest
        void SetWeight(int32_t weight);
        void LowerWeight(int32_t decrement);
    };
    struct PreferredRules {
        const DynamicTunerRule* primary = nullptr;
        const DynamicTunerRule* secondary = nullptr;
        DynamicTunerRule::Effect decrement; // what the two ask for
    };

    static bool IsWanted(const LevelConfiguration& level, TileType type);
    // In the order in which they give way.
    static GenericList<TuningGroup> GetTuningGroups(const LevelConfiguration& level, RandomTileGroup& tileGroup);
    static int32_t CountAdjustableTypes(const RandomTileGroup& tileGroup);

    DynamicTunerRule::Effect GetMaxDecrement(const DynamicTunerRule& rule,
                                             const GenericList<TuningGroup>& tuningGroups) const;
    PreferredRules GetPreferredRules(const GenericList<DynamicTunerTrigger>& triggers,
                                     const GenericList<TuningGroup>& tuningGroups) const;
    // Answers by how much the weights went down in all.
    int32_t ApplyPreferredRules(const PreferredRules& rules, GenericList<TuningGroup>& tuningGroups,
                                int32_t adjustableTypeCount) const;
    void RecordEffect(const PreferredRules& rules, int32_t decrement);
    void AddTrigger(DynamicTunerTrigger trigger);
    void TuneAfterPurchase();

    bool IsInert() const { return m_config == nullptr; }

    const LevelConfiguration* m_levelConfig = nullptr;
    std::optional<DynamicTunerState> m_state; // a copy: the session's own stays as it was logged
    const DynamicTunerConfiguration* m_config = nullptr;
    GameStats* m_gameStats = nullptr;
    Gamelogic* m_gamelogic = nullptr;
    int32_t m_extraMovesPurchasePoint = -1; // the number of moves made when it happened
    int32_t m_hardIapPurchasePoint = -1;
};

} // namespace Core::GameShared
