#pragma once

#include "base/describe.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Core::GameShared {

enum class TileType : int32_t;

// A booster pack chosen for one attempt at a level.
struct PreGameBooster {
    enum class Source : int32_t { Level = 0, Reward = 1 };
    BOOST_DESCRIBE_NESTED_ENUM(Source, Level, Reward)

    std::string id;
    Source source = Source::Level;
};
BOOST_DESCRIBE_STRUCT(PreGameBooster, (), (id, source))

// What a booster pack costs and which tiles it places.
struct PreGameBoosterConfig {
    static constexpr const char* REWARD_BOOSTER_ID = "PreGameBoosterStreakPack5";

    std::string id;
    std::optional<ConsumableBalance> price;
    GenericList<TileType> boosters;
    bool spawnAdjacent = false;
    int32_t butterflyMultiplier = 0;
    bool isReward = false;

    std::string FeatureId() const { return price ? price->type : std::string(); }
};
BOOST_DESCRIBE_STRUCT(PreGameBoosterConfig, (), (id, price, boosters, spawnAdjacent, butterflyMultiplier, isReward))

// The cells (x + y * width) that a level keeps for a booster pack.
struct PreGameBoosterPlacement {
    std::string id;
    GenericList<int32_t> points;
};
BOOST_DESCRIBE_STRUCT(PreGameBoosterPlacement, (), (id, points))

} // namespace Core::GameShared
