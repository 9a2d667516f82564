/*
 * Converts tile descriptors between two forms: a flat list of levels, outermost first, and a chain
 * in which each level owns the next through `child`. BuildHierarchy turns the list into a chain
 * and stamps the descriptor's id on every level; the constructor that takes a chain goes the other
 * way. The id is computed on the list form, so a chain that has changed is flattened first to get
 * a new one.
 */
#include "core/board/config/tile_descriptor.h"

#include "base/fields.h"
#include "core/board/runtime/enum_text.h"

#include <utility>

namespace Core::GameShared {

GroupedTileType::GroupedTileType(TileType type, MatchGroup group, int32_t hp) : type(type), group(group), hp(hp) {}

// A scoped enum does not convert to an integer, so a call with two arguments cannot confuse this
// with the constructor that takes a match group.
GroupedTileType::GroupedTileType(TileType type, int32_t tileGroup) : type(type), tileGroup(tileGroup) {}

// Written out because a default copy would share `child` between both tiles. Copying the child
// runs this constructor again, down to the innermost level. A new field must be added here too, or
// copies lose it.
GroupedTileType::GroupedTileType(const GroupedTileType& other)
    : type(other.type), group(other.group), hp(other.hp), tileGroup(other.tileGroup), consumes(other.consumes),
      path(other.path), itemGroups(other.itemGroups), effectDirection(other.effectDirection),
      child(other.child ? std::make_shared<GroupedTileType>(*other.child) : nullptr),
      m_compositeTileTypeId(other.m_compositeTileTypeId),
      m_compositeTileTypeIdOnSpawn(other.m_compositeTileTypeIdOnSpawn) {}

// Sets the ids of this level only; copied children keep theirs.
GroupedTileType::GroupedTileType(const GroupedTileType& other, int32_t compositeTileTypeId) : GroupedTileType(other) {
    m_compositeTileTypeId = compositeTileTypeId;
    m_compositeTileTypeIdOnSpawn = compositeTileTypeId;
}

// The temporary is an rvalue, so this ends in the move assignment and does not call itself. Since
// the copy is complete before the old child is released, a tile can be assigned from its own
// child.
GroupedTileType& GroupedTileType::operator=(const GroupedTileType& other) { return *this = GroupedTileType(other); }

void GroupedTileType::RecomputeCompositeTileTypeId() {
    // A chain built without strict composition carries -1 and must stay without an id. Otherwise
    // only this level's current id changes; its id on spawn and the ids of its children remain.
    if (m_compositeTileTypeIdOnSpawn < 0) return;
    m_compositeTileTypeId = CompositeGroupedTileType(*this).GetCompositeTileTypeId();
}

GroupedTileType& GroupedTileType::GetBottomTile() {
    // Casting const away is allowed because the object is not const in this overload.
    return const_cast<GroupedTileType&>(std::as_const(*this).GetBottomTile());
}

const GroupedTileType& GroupedTileType::GetBottomTile() const {
    const GroupedTileType* level = this;
    while (level->child) level = level->child.get();
    return *level;
}

// The first of the three lists that both sides have decides; the ones behind it are not looked at.
static bool HaveEqualLists(const GroupedTileType& a, const GroupedTileType& b) {
    // If only one side has entries, the lists differ and the tiles are unequal.
    if (!a.consumes.IsEmpty() || !b.consumes.IsEmpty()) return a.consumes == b.consumes;
    if (!a.itemGroups.IsEmpty() || !b.itemGroups.IsEmpty()) return a.itemGroups == b.itemGroups;
    return a.path == b.path;
}

// Compares the whole chain level by level. The composite ids take no part, so a tile equals its
// copy with another id.
bool GroupedTileType::Equals(const GroupedTileType& other) const {
    if (type != other.type || group != other.group || hp != other.hp || tileGroup != other.tileGroup ||
        effectDirection != other.effectDirection || !HaveEqualLists(*this, other))
        return false;
    // Past this line both children exist; chains of different length are unequal.
    if (!child || !other.child) return !child && !other.child;
    return child->Equals(*other.child);
}

std::string GroupedTileType::ToString() const {
    return EnumText(type) + (group == MatchGroup::None ? "" : EnumText(group)) + std::to_string(hp) + "hp";
}

CompositeGroupedTileType::CompositeGroupedTileType(TileType type) : tiles{GroupedTileType(type)} {}

CompositeGroupedTileType::CompositeGroupedTileType(TileType type, int32_t tileGroup)
    : tiles{GroupedTileType(type, tileGroup)} {}

CompositeGroupedTileType::CompositeGroupedTileType(TileType type, MatchGroup group, int32_t hp)
    : tiles{GroupedTileType(type, group, hp)} {}

CompositeGroupedTileType::CompositeGroupedTileType(const GroupedTileType& chain) {
    for (const GroupedTileType* level = &chain; level; level = level->child.get()) {
        GroupedTileType copy = *level;
        // Each entry stands for one level. With the child left in, comparing two lists would also
        // compare the deeper levels through Equals.
        copy.child = nullptr;
        tiles.Add(std::move(copy));
    }
}

std::shared_ptr<GroupedTileType> CompositeGroupedTileType::BuildHierarchy(bool strictComposition) const {
    // The argument is an int32_t, which selects the other overload instead of this one.
    return BuildHierarchy(strictComposition ? GetCompositeTileTypeId() : -1);
}

std::shared_ptr<GroupedTileType> CompositeGroupedTileType::BuildHierarchy(int32_t compositeTileTypeId) const {
    std::shared_ptr<GroupedTileType> chain;
    // Goes from the innermost level outwards, since each level takes ownership of the finished
    // chain below it. An empty list leaves the result null.
    for (int32_t i = tiles.Count() - 1; i >= 0; --i) {
        auto level = std::make_shared<GroupedTileType>(tiles[i], compositeTileTypeId);
        level->child = std::move(chain);
        chain = std::move(level);
    }
    return chain;
}

// With M for TileType::MaxValue, one level of type a gives M + a, two give 3M + a + b, three give
// 7M + a + b + c. For types from 0 to M, two levels reach at most 5M and three start at 7M, which
// keeps different depths apart while the sum does not wrap. Unsigned arithmetic makes wrapping
// well defined. An empty descriptor gives 0.
int32_t CompositeGroupedTileType::GetCompositeTileTypeId() const {
    // A level's share of the offset is 1, 1, 2, 4, 8 and so on; the offsets of all levels add up.
    uint32_t id = 0;
    uint32_t offset = 0;
    uint32_t share = 1;
    for (int32_t i = 0; i < tiles.Count(); ++i) {
        if (i > 1) share *= 2;
        offset += static_cast<uint32_t>(TileType::MaxValue) * share;
        id += offset + static_cast<uint32_t>(tiles[i].type);
    }
    return static_cast<int32_t>(id);
}

std::string CompositeGroupedTileType::ToString() const {
    std::string text;
    for (const GroupedTileType& level : tiles) text += (text.empty() ? "" : " + ") + level.ToString();
    return text;
}

} // namespace Core::GameShared
