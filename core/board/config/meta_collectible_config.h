#pragma once

#include "base/describe.h"
#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/range.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

// A weighted range for the bonus at the end of a won level.
struct MetaCollectibleSpawnFallback : Range {
    int32_t weight = 0;
};
BOOST_DESCRIBE_STRUCT(MetaCollectibleSpawnFallback, (Range), (weight))

// `moves` of 0 or more: while at most that many moves are made. Below 0: while at most that many are left.
struct MetaCollectibleSpawnProbability {
    int32_t moves = 0;
    int32_t probability = 0; // percent
};
BOOST_DESCRIBE_STRUCT(MetaCollectibleSpawnProbability, (), (moves, probability))

// How often tiles carry an item of the meta game, such as the tokens of an event.
struct MetaCollectibleSpawnConfig {
    std::string type; // consumable id
    int32_t max = 0;  // above 0: most units of a level
    int32_t min = 0;  // units that a won level gives at least
    GenericList<MetaCollectibleSpawnFallback> belowMinFallbacks;
    GenericList<TileType> validTiles; // empty: every type
    bool allowObjectives = false;
    GenericList<MetaCollectibleSpawnProbability> probabilities; // the first that applies counts
};
BOOST_DESCRIBE_STRUCT(MetaCollectibleSpawnConfig, (),
                      (type, max, min, belowMinFallbacks, validTiles, allowObjectives, probabilities))

} // namespace Core::GameShared
