#pragma once

#include <cstdint>
#include <string>

namespace Core::GameShared {

enum class GameplayRewardSource : int32_t;
enum class ObjectiveType : int32_t;
struct GameplayReward;

// What the events of score, economy and objectives carry. They stand apart from the classes that fire them,
// under whose names they are known too, so that the event bus need not include those classes.

// Score was added.
struct ScoreUpdateEventArgs {
    int64_t totalScore = 0;
    int64_t scoreAdded = 0;
};

// An amount of a consumable was gained or spent.
struct ConsumableEventData {
    std::string type;
    int64_t amount = 0;
};

// A piece that holds a reward has gone.
struct TreasureCollectedEventArgs {
    GameplayRewardSource source{};
    int32_t sourceObjectId = -1;
};

// The reward that was drawn for such a piece.
struct GameplayRewardCollectedEventArgs {
    const GameplayReward* gameplayReward = nullptr;
    int64_t amount = 0;
    int32_t sourceObjectId = -1;
};

// A mechanic counts something for an objective.
struct IncrementObjectiveEventArgs {
    ObjectiveType type{};
    int64_t amount = 0;
};

} // namespace Core::GameShared
