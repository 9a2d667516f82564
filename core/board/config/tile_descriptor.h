#pragma once

#include "base/describe.h"
#include "core/board/config/objective.h"
#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

#include <cstdint>
#include <memory>
#include <string>

namespace Base {
class Record;
}

namespace Core::GameShared {

// One level of a tile descriptor. On the board the levels form a chain: what lies inside a tile is its child.
// Copies are deep.
struct GroupedTileType {
    TileType type = TileType::None;
    MatchGroup group = MatchGroup::None; // None: a random colour if the type can change its colour
    int32_t hp = 1;
    // Position of the random tile group that this cell draws from, for a cascade source of the spawner group that it
    // hands to the cells below; -1 for none.
    int32_t tileGroup = -1;
    GenericList<Objective> consumes;
    GenericList<Point> path;
    GenericList<MatchGroup> itemGroups;
    EffectDirection effectDirection = EffectDirection::None;

    std::shared_ptr<GroupedTileType> child; // never stored

    GroupedTileType() = default;
    explicit GroupedTileType(TileType type, MatchGroup group = MatchGroup::None, int32_t hp = 1);
    GroupedTileType(TileType type, int32_t tileGroup);
    GroupedTileType(const GroupedTileType& other);
    GroupedTileType(const GroupedTileType& other, int32_t compositeTileTypeId);
    GroupedTileType(GroupedTileType&& other) = default;
    GroupedTileType& operator=(const GroupedTileType& other);
    GroupedTileType& operator=(GroupedTileType&& other) = default;

    // The id of the whole descriptor that this level belongs to, now and when the tile was spawned; -1 for none.
    // Spawn limits count by it.
    int32_t CompositeTileTypeId() const { return m_compositeTileTypeId; }
    int32_t CompositeTileTypeIdOnSpawn() const { return m_compositeTileTypeIdOnSpawn; }
    // For a chain that has lost its outermost level.
    void RecomputeCompositeTileTypeId();

    GroupedTileType& GetBottomTile();
    const GroupedTileType& GetBottomTile() const;
    TileType GetBottomTileType() const { return GetBottomTile().type; }

    bool Equals(const GroupedTileType& other) const;
    friend bool operator==(const GroupedTileType& a, const GroupedTileType& b) { return a.Equals(b); }
    std::string ToString() const;

    static void describe(Base::Record& record);

private:
    int32_t m_compositeTileTypeId = -1;
    int32_t m_compositeTileTypeIdOnSpawn = -1;
};
BOOST_DESCRIBE_STRUCT(GroupedTileType, (), (type, group, hp, tileGroup, consumes, path, itemGroups, effectDirection))

// A tile descriptor as levels store it: its levels as a list, outermost first.
struct CompositeGroupedTileType {
    GenericList<GroupedTileType> tiles;

    CompositeGroupedTileType() = default;
    explicit CompositeGroupedTileType(TileType type);
    CompositeGroupedTileType(TileType type, int32_t tileGroup);
    CompositeGroupedTileType(TileType type, MatchGroup group, int32_t hp);
    explicit CompositeGroupedTileType(const GroupedTileType& chain);

    // A new chain, none for an empty descriptor. Its levels carry the given id, by default the descriptor's own;
    // without strict composition they carry -1.
    std::shared_ptr<GroupedTileType> BuildHierarchy(bool strictComposition = true) const;
    std::shared_ptr<GroupedTileType> BuildHierarchy(int32_t compositeTileTypeId) const;

    // Depends only on the number of levels and the sum of their type numbers: different descriptors can share an id,
    // and spawn limits then count them together.
    int32_t GetCompositeTileTypeId() const;

    std::string ToString() const;
    friend bool operator==(const CompositeGroupedTileType&, const CompositeGroupedTileType&) = default;
};
BOOST_DESCRIBE_STRUCT(CompositeGroupedTileType, (), (tiles))

} // namespace Core::GameShared
