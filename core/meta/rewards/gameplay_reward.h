#pragma once

#include "base/describe.h"
#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

class GameRandom;

// What hands out a reward during a level.
enum class GameplayRewardSource : int32_t {
    None = 0,
    TreasureBox = 1,
    TreasureBooster = 2,
    SafeScore = 3,
    SafeReward = 4,
    TreasureBoxTournament = 5,
    CoinGenerator = 6,
    WelcomeBack = 7,
    LevelFail = 8,
    Spin = 9,
};
BOOST_DESCRIBE_ENUM(GameplayRewardSource, None, TreasureBox, TreasureBooster, SafeScore, SafeReward,
                    TreasureBoxTournament, CoinGenerator, WelcomeBack, LevelFail, Spin)

// A reward that takes effect on the board instead of going to the player.
enum class GameplayRewardType : int32_t { None = 0, Score = 1, SpawnTile = 2 };
BOOST_DESCRIBE_ENUM(GameplayRewardType, None, Score, SpawnTile)

// One entry of a reward table: a consumable (`type`) or an effect on the board (`gameplayType`).
struct GameplayReward {
    std::string type;
    GameplayRewardType gameplayType = GameplayRewardType::None;
    TileType tileType = TileType::None;
    int32_t probability = 0; // weight
    int64_t minAmount = 0;
    int64_t maxAmount = 0;
    bool baseBetScaling = false;

    bool IsConsumable() const { return !type.empty(); }
    bool IsGameplay() const { return type.empty() && gameplayType != GameplayRewardType::None; }
    // Takes one draw.
    int64_t RandomizeAmount(GameRandom& random) const;
};
BOOST_DESCRIBE_STRUCT(GameplayReward, (),
                      (type, gameplayType, tileType, probability, minAmount, maxAmount, baseBetScaling))

// The reward table of one source.
struct GameplayRewardConfig {
    GameplayRewardSource source = GameplayRewardSource::None;
    GenericList<GameplayReward> gameplayRewards;
};
BOOST_DESCRIBE_STRUCT(GameplayRewardConfig, (), (source, gameplayRewards))

} // namespace Core::GameShared
