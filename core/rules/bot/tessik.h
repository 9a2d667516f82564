#pragma once

#include "base/describe.h"
#include "core/board/config/power_up_config.h"
#include "core/board/runtime/game_random.h"
#include "core/board/runtime/generic_list.h"
#include "core/rules/bot/move_scorer.h"
#include "core/rules/command_input.h"
#include "core/rules/matching/match_finder.h"
#include "core/rules/matching/move_finder.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

class Gamelogic;

// What the test bot cares for. With everything at 0 it plays at random.
struct TessikConfiguration {
    int32_t moveScore = 0;
    int32_t moveScorePerExtraTile = 0; // beyond three
    int32_t moveScorePerGoalTile = 0;
    int32_t goalBlockDamageScore = 0;
    int32_t blockDamageScore = 0;
    int32_t goalLayerDamageScore = 0;
    int32_t layerDamageScore = 0;
    int32_t boosterScore = 0;
    int32_t boosterScorePerAffectedTile = 0;
    int32_t lightningBoosterComboScore = 0;
    int32_t objectiveDistanceScore = 0; // taken off for each step between the match and the nearest objective
    int32_t nearRescueScore = 0;
    int32_t farRescueScore = 0;
    int32_t framedBoosterScore = 0;
    bool canSwapTriggerBoosters = false;
    int32_t randomMovePercentage = 0;

    // For whoever starts the level; the bot does not read them.
    bool useDiscoBooster = false;
    bool useRocketBombBooster = false;
    bool useDoublePlaneBooster = false;
    bool useStreakPackBooster = false;
    bool useWorstCaseDynamicTuner = false;
};
BOOST_DESCRIBE_STRUCT(TessikConfiguration, (),
                      (moveScore, moveScorePerExtraTile, moveScorePerGoalTile, goalBlockDamageScore, blockDamageScore,
                       goalLayerDamageScore, layerDamageScore, boosterScore, boosterScorePerAffectedTile,
                       lightningBoosterComboScore, objectiveDistanceScore, nearRescueScore, farRescueScore,
                       framedBoosterScore, canSwapTriggerBoosters, randomMovePercentage, useDiscoBooster,
                       useRocketBombBooster, useDoublePlaneBooster, useStreakPackBooster, useWorstCaseDynamicTuner))

// The test bot: plays one level, a move for each call of `Step`. The same seed, configuration and level give the same
// game.
class Tessik {
public:
    struct BehaviourConfig {
        std::string name;
        int32_t numberOfPurchases = 0; // of move refills in a level
        TessikConfiguration configuration;
    };

    class BoosterTileFilter final : public IFilter<TileInstance*> {
    public:
        bool Filter(TileInstance* tile) const override;
    };

    class IEventHandler {
    public:
        virtual ~IEventHandler() = default;
        virtual void OnBeforeTessikCommandRun(const std::shared_ptr<const CommandInput>& input) = 0;
        virtual void OnTessikCommandRun(const std::shared_ptr<const CommandInput>& input, int32_t spin,
                                        int32_t move) = 0;
    };

    static BehaviourConfig NoPurchasesBehaviour() { return {"NoPurchases", 0, {}}; }
    static BehaviourConfig PurchaseOnceBehaviour() { return {"PurchaseOnce", 1, {}}; }
    static BehaviourConfig PurchaseAlwaysBehaviour() { return {"PurchaseAlways", INT32_MAX, {}}; }

    Tessik(const TessikConfiguration& config, const BehaviourConfig& behaviour, int32_t seed);
    ~Tessik();

    // Once, before the first step. The engine must outlive the bot.
    void Init(Gamelogic* gamelogic);
    // Gives the engine one command. Call it when the engine rests and `IsDone` is false. On request it also steps the
    // engine to its next rest.
    void Step(bool runGamelogicSteps = false);
    void RunCommand(const std::shared_ptr<const CommandInput>& input);

    bool IsDone() const;
    // Can the level go on once it has begun, perhaps with bought moves?
    bool CanMakeMove() const;

    const TessikConfiguration& Config() const { return m_config; }
    const GenericList<std::shared_ptr<const CommandInput>>& Inputs() const { return m_inputs; }
    bool MoveRefillPurchaseEnabled() const { return m_moveRefillPurchaseEnabled; }
    void SetMoveRefillPurchaseEnabled(bool value) { m_moveRefillPurchaseEnabled = value; }
    bool FollowForcedMoves() const { return m_followForcedMoves; }
    void SetFollowForcedMoves(bool value) { m_followForcedMoves = value; }

    IEventHandler* eventHandler = nullptr;

private:
    struct Action {
        const Cell* source; // none for a power-up that is tapped
        const Cell* target;
        PowerUpType powerUp;
        int64_t score;
    };

    void UpdateRowsInPlay();
    Action GetBestAction();
    void GetAvailableMoves();
    bool ListForcedMove();
    void Run(const Action& action);

    TessikConfiguration m_config;
    BehaviourConfig m_behaviour;
    GameRandom m_random;
    Gamelogic* m_gamelogic = nullptr;
    std::unique_ptr<MatchFinder> m_matchFinder;
    std::unique_ptr<MoveFinder> m_moveFinder;
    std::unique_ptr<MoveScorer> m_scorer;
    int32_t m_previousStateHash = 0;
    bool m_moveRefillPurchaseEnabled = true;
    bool m_followForcedMoves = false;
    GenericList<std::shared_ptr<const CommandInput>> m_inputs;
    GenericList<std::shared_ptr<const MoveFinder::Move>> m_moves;
    GenericList<Action> m_actions;
    GenericList<int32_t> m_bestActions;
};
BOOST_DESCRIBE_STRUCT(Tessik::BehaviourConfig, (), (name, numberOfPurchases, configuration))

} // namespace Core::GameShared
