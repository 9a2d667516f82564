#pragma once

#include <cstdint>
#include <string>

namespace Core::GameShared {

enum class GameplayRewardSource : int32_t;
enum class ObjectiveType : int32_t;
struct GameplayReward;

// What the events of score, economy and objectives carry. They stand apart from the classes that fire them,
// under whose names they are known too, so that the event bus need not include those classes.

struct ScoreUpdateEventArgs {
    int64_t totalScore = 0;
    int64_t scoreAdded = 0;
};

struct ConsumableEventData {
    std::string type;
    int64_t amount = 0;
};

struct TreasureCollectedEventArgs {
    GameplayRewardSource source{};
    int32_t sourceObjectId = -1;
};

struct GameplayRewardCollectedEventArgs {
    const GameplayReward* gameplayReward = nullptr;
    int64_t amount = 0;
    int32_t sourceObjectId = -1;
};

struct IncrementObjectiveEventArgs {
    ObjectiveType type{};
    int64_t amount = 0;
};

} // namespace Core::GameShared
