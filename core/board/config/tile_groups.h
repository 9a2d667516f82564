#pragma once

#include "base/describe.h"
#include "core/board/config/piece_types.h"
#include "core/board/config/tile_descriptor.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <memory>
#include <optional>

namespace Base {
class Record;
}

namespace Core::GameShared {

// A tile that a random group or a spawner may produce. Limits of -1 are none.
struct AllowedNewTile {
    CompositeGroupedTileType tile;
    int32_t probability = 0; // weight
    int32_t totalLimit = -1;
    int32_t onGridLimit = -1;
    int32_t initialMin = -1;
    SpawnType spawnType = SpawnType::Both;
    bool strictComposition = false; // the limits count this exact descriptor, not every tile of the type
    bool showInGenerator = false;

    std::shared_ptr<const GroupedTileType> runtimeGroupedTile; // never stored

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(AllowedNewTile, (),
                      (tile, probability, totalLimit, onGridLimit, initialMin, spawnType, strictComposition,
                       showInGenerator))

// Compares a count on the board, or the moves left, with a value.
struct TileSpawnCondition {
    enum class Type : int32_t { TileCount = 0, LayerCount = 1, MoveCount = 2 };
    BOOST_DESCRIBE_NESTED_ENUM(Type, TileCount, LayerCount, MoveCount)
    enum class ComparisonOperation : int32_t {
        LowerThan = 0,
        LowerThanOrEqual = 1,
        EqualTo = 2,
        HigherThanOrEqual = 3,
        HigherThan = 4,
    };
    BOOST_DESCRIBE_NESTED_ENUM(ComparisonOperation, LowerThan, LowerThanOrEqual, EqualTo, HigherThanOrEqual, HigherThan)

    Type type = Type::TileCount;
    TileType tileType = TileType::None;
    LayerType layerType = LayerType::None;
    ComparisonOperation operation = ComparisonOperation::LowerThan;
    int32_t value = 0;

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(TileSpawnCondition, (), (type, tileType, layerType, operation, value))

// Conditions of which all, or any, must hold.
struct TileSpawnConditions {
    enum class BooleanOperation : int32_t { And = 0, Or = 1 };
    BOOST_DESCRIBE_NESTED_ENUM(BooleanOperation, And, Or)

    BooleanOperation operation = BooleanOperation::And;
    GenericList<TileSpawnCondition> conditions;

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(TileSpawnConditions, (), (operation, conditions))

// A weighted choice of tiles, which may depend on the state of the board.
struct RandomTileGroup {
    GenericList<AllowedNewTile> tiles;
    std::optional<TileSpawnConditions> conditions;

    // Copies for one play, with the run-time descriptor of every tile.
    static GenericList<RandomTileGroup> InitGroups(const std::optional<GenericList<RandomTileGroup>>& groups);

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(RandomTileGroup, (), (tiles, conditions))

// A random tile group with its weight in a spawner.
struct AllowedRandomTileGroup {
    int32_t group = 0; // position among the level's random tile groups
    int32_t weight = 0;
};
BOOST_DESCRIBE_STRUCT(AllowedRandomTileGroup, (), (group, weight))

// What a spawner cell produces: random groups by weight, and tiles of its own.
struct TileSpawnerGroup {
    GenericList<AllowedRandomTileGroup> tileGroups;
    GenericList<AllowedNewTile> tiles;

    static GenericList<TileSpawnerGroup> InitGroups(const std::optional<GenericList<TileSpawnerGroup>>& groups);

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(TileSpawnerGroup, (), (tileGroups, tiles))

// How often a tile type may come back. The rules do not read it.
struct RespawnTileLimit {
    TileType type = TileType::None;
    int32_t limit = 0;
};
BOOST_DESCRIBE_STRUCT(RespawnTileLimit, (), (type, limit))

// The same for a layer type.
struct RespawnLayerLimit {
    LayerType type = LayerType::None;
    int32_t limit = 0;
};
BOOST_DESCRIBE_STRUCT(RespawnLayerLimit, (), (type, limit))

// While at most `threshold` objective items are left in view, objective tiles weigh `amount` more in refills.
struct LevelObjectiveBoost {
    int32_t threshold = 0;
    int32_t amount = 0;
};
BOOST_DESCRIBE_STRUCT(LevelObjectiveBoost, (), (threshold, amount))

} // namespace Core::GameShared
