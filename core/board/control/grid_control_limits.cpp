/*
 * Keeps the budgets that decide whether another tile of a kind may come. InitAllowedTileLimit
 * registers the entries, CanSpawnTile asks them, and TileAdded, TileRemoved and TileUpdated move
 * them. An entry holds what is left, so placing a tile lowers it by one. Total and on-grid limits
 * are looked up separately, since they go by different composite ids. A tile has to be booked once
 * and no more, or budgets and counts drift away from the board.
 */
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/grid.h"
#include "core/board/runtime/debug_util.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

// How many tiles of each kind may still come, and how many stand on the board. Every draw books what it hands out.

namespace {

enum class FilterType : int32_t { Spawn, OnGrid };

// Finds the limit entry that counts a tile.
class AllowedNewTileFilter final : public IFilter<AllowedNewTileLimit> {
public:
    AllowedNewTileFilter(TileType type, int32_t compositeTileTypeId, FilterType filterType)
        : m_type(type), m_compositeTileTypeId(compositeTileTypeId), m_filterType(filterType) {}

    bool Filter(const AllowedNewTileLimit& limit) const override {
        const GroupedTileType& tile = *limit.groupedTile;
        // An entry with a composite id and a limit of the wanted kind needs both id and type to
        // match. Otherwise the type alone decides. An entry with id 7 and a total limit counts
        // just the spawns of id 7.
        const bool hasLimit = m_filterType == FilterType::Spawn ? limit.HasTotalLimit() : limit.HasOnGridLimit();
        if (hasLimit && tile.CompositeTileTypeId() > 0)
            return tile.CompositeTileTypeId() == m_compositeTileTypeId && tile.type == m_type;
        return m_type != TileType::None && m_type == tile.type;
    }

private:
    TileType m_type;
    int32_t m_compositeTileTypeId;
    FilterType m_filterType;
};

} // namespace

void GridControl::InitAllowedTileLimit(const Descriptor& descriptor, int32_t totalLimit, int32_t onGridLimit) {
    m_allowedTileLimits.Add(AllowedNewTileLimit(descriptor, totalLimit, onGridLimit));
    // Zero is a limit and forbids the tile, while a negative value does not switch the limits on.
    m_hasTileLimits |= totalLimit >= 0 || onGridLimit >= 0;
    for (const GroupedTileType* level = descriptor.get(); level; level = level->child.get())
        m_allowedOnGridTileCounts[level->type]; // counted from now on
}

// Gives the index of the entry or a negative number, which the callers read as unlimited.
int32_t GridControl::ResolveTotalTileLimit(TileType type, int32_t compositeIdOnSpawn) const {
    return m_allowedTileLimits.FindIndex(AllowedNewTileFilter(type, compositeIdOnSpawn, FilterType::Spawn));
}

int32_t GridControl::ResolveOnGridTileLimit(TileType type, int32_t compositeId) const {
    return m_allowedTileLimits.FindIndex(AllowedNewTileFilter(type, compositeId, FilterType::OnGrid));
}

bool GridControl::IsTileSpawnLimitReached(TileType type, int32_t compositeIdOnSpawn, int32_t amount) const {
    const int32_t index = ResolveTotalTileLimit(type, compositeIdOnSpawn);
    if (index < 0) return false;
    const AllowedNewTileLimit& limit = m_allowedTileLimits[index];
    // The limit is what is left. With 2 left, an amount of 2 still fits and an amount of 3 does
    // not.
    return limit.HasTotalLimit() && limit.TotalLimit() < amount;
}

bool GridControl::IsTileOnGridLimitReached(TileType type, int32_t compositeId, int32_t amount) const {
    const int32_t index = ResolveOnGridTileLimit(type, compositeId);
    if (index < 0) return false;
    const AllowedNewTileLimit& limit = m_allowedTileLimits[index];
    return limit.HasOnGridLimit() && limit.OnGridLimit() < amount;
}

bool GridControl::CanSpawnTile(const GroupedTileType& descriptor, int32_t amount) const {
    // Stands before the shortcut below, because it holds for levels without limits too.
    if (m_gamelogic.IsRunningLevelComplete() && IsBoosterType(descriptor)) return false;
    if (!m_hasTileLimits) return true;
    // One exhausted level is enough to refuse the whole tile, even when its frame is still
    // allowed.
    for (const GroupedTileType* level = &descriptor; level; level = level->child.get()) {
        if (IsTileSpawnLimitReached(level->type, level->CompositeTileTypeIdOnSpawn(), amount)) return false;
        if (IsTileOnGridLimitReached(level->type, level->CompositeTileTypeId(), amount)) return false;
    }
    return true;
}

bool GridControl::IsRandomTile(TileType type) {
    return type == TileType::MatchableRandom || type == TileType::MatchableRandomNonMatching;
}

void GridControl::TileAdded(const GroupedTileType& descriptor) {
    DebugUtil::AssertTrue(descriptor.type != TileType::None, "Invalid new tile type");
    // A random level stands for no real tile yet. The draw that replaces it does the booking.
    for (const GroupedTileType* level = &descriptor; level; level = level->child.get())
        if (!IsRandomTile(level->type))
            TileAdded(level->type, level->CompositeTileTypeIdOnSpawn(), level->CompositeTileTypeId());
}

void GridControl::TileAdded(TileType type, int32_t compositeIdOnSpawn, int32_t compositeId) {
    AddTilesToTotalLimit(type, compositeIdOnSpawn, -1);
    AddTilesToOnGridLimit(type, compositeId, -1);
    const int32_t count = GetTileCount(type);
    m_allowedOnGridTileCounts[type] = count + 1;
}

// What lies inside the tile stays on the board, and what was spawned once stays spawned.
void GridControl::TileRemoved(TileType type, const GroupedTileType* descriptor) {
    DebugUtil::AssertTrue(type != TileType::None, "Invalid new tile type");
    // Without a descriptor the id is -1, so an entry that goes by an on-grid composite id is
    // passed over, while one that goes by type still counts.
    AddTilesToOnGridLimit(type, descriptor ? descriptor->CompositeTileTypeId() : -1, 1);
    const int32_t count = GetTileCount(type);
    // Stops at zero, so a removal without an earlier booking cannot make the count negative.
    m_allowedOnGridTileCounts[type] = std::max(0, count - 1);
}

// The type stays the same, so neither the total limit nor the tile count moves. The on-grid share
// goes back to the old id and is taken from the new one.
void GridControl::TileUpdated(TileType type, int32_t previousCompositeId, int32_t newCompositeId) {
    AddTilesToOnGridLimit(type, previousCompositeId, 1);
    AddTilesToOnGridLimit(type, newCompositeId, -1);
}

// A negative amount uses up the budget and a positive one gives it back, as RevertRandomCells does
// after a failed attempt.
void GridControl::AddTilesToTotalLimit(TileType type, int32_t compositeIdOnSpawn, int32_t amount) {
    const int32_t index = ResolveTotalTileLimit(type, compositeIdOnSpawn);
    if (index < 0 || !m_allowedTileLimits[index].HasTotalLimit()) return;
    AllowedNewTileLimit& limit = m_allowedTileLimits[index];
    limit.SetTotalLimit(limit.TotalLimit() + amount);
}

void GridControl::AddTilesToOnGridLimit(TileType type, int32_t compositeId, int32_t amount) {
    const int32_t index = ResolveOnGridTileLimit(type, compositeId);
    if (index < 0 || !m_allowedTileLimits[index].HasOnGridLimit()) return;
    AllowedNewTileLimit& limit = m_allowedTileLimits[index];
    limit.SetOnGridLimit(limit.OnGridLimit() + amount);
}

// A type with an entry is answered from the count. Any other is counted on the grid, until
// TileAdded or TileRemoved stores an entry for it.
int32_t GridControl::GetTileCount(TileType type) const {
    const auto count = m_allowedOnGridTileCounts.find(type);
    return count != m_allowedOnGridTileCounts.end() ? count->second : m_grid->CountTiles(type);
}

bool GridControl::IsAllowedTile(TileType type) const {
    // Compares the outermost type alone, so a type that occurs just inside a frame is not found.
    const auto isType = [type](const AllowedNewTile* tile) { return tile->runtimeGroupedTile->type == type; };
    return m_tileFactory->AllAllowedNewTiles().FindIndex(isType) >= 0;
}

} // namespace Core::GameShared
