#pragma once

#include "core/board/model/grid_object.h"
#include "core/board/model/grid_object_instance.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

// How a tile came to its cell in the running step.
struct TileMovementInfo {
    enum class MovementType : int32_t { None = 0, Swap = 1, Cascade = 2 };

    MovementType type = MovementType::None;
    int32_t step = 0;

    static TileMovementInfo Swap() { return {MovementType::Swap, 0}; }
    static TileMovementInfo Cascade(int32_t step) { return {MovementType::Cascade, step}; }
};

// A tile in play, or the piece of a larger one.
class TileInstance final : public GridObjectInstance {
public:
    TileInstance() = default;
    // For a board that is only looked at: in no cell, without components.
    explicit TileInstance(const TileInstance& other);

    void SetTile(Gamelogic* gamelogic, const GameShared::Tile* tile,
                 std::shared_ptr<const GroupedTileType> descriptor = nullptr);

    // For a covered part of a larger tile, the type of the whole.
    const GameShared::Tile* Tile() const { return Alive(m_tile); }
    TileType Type() const { return Tile()->Type(); }
    MatchGroup Group() const { return Alive(m_matchGroup); }
    void SetGroup(MatchGroup group);
    bool IsBooster() const { return Alive(m_isBooster); }
    bool IsRescuable() const { return Alive(m_isRescuable); }
    bool IsDetectable() const { return Alive(m_isDetectable); }
    bool IsMatchingPrevented() const;
    bool IsTargetingPrevented() const;
    bool PreventsLayerDamage() const { return Tile()->PreventsLayerDamage() || m_isBreakable; }
    // An ordinary coloured tile, which nothing on the board minds losing.
    bool IsRegularMatchable() const { return !PreventsLayerDamage() && !m_isRescuable && !m_isBooster; }

    // A locked tile cannot be moved.
    bool IsLocked() const { return Alive(m_isLocked); }
    void Lock() { m_isLocked = true; }

    const std::optional<TileMovementInfo>& Movement() const { return Alive(m_movement); }
    void ClearMovement() { m_movement.reset(); }

    // The descriptor this tile was made from, outermost level first. Descriptors are shared and never changed: to
    // alter one, set a changed copy.
    const std::shared_ptr<const GroupedTileType>& GroupedTile() const { return Alive(m_groupedTile); }
    void SetGroupedTile(std::shared_ptr<const GroupedTileType> descriptor) { m_groupedTile = std::move(descriptor); }
    // What lies inside or under this tile, or none.
    std::shared_ptr<const GroupedTileType> Child() const;
    int32_t TileGroup() const { return Alive(m_tileGroup); }
    void SetTileGroup(int32_t tileGroup) { m_tileGroup = tileGroup; }

    int32_t ChildObjectiveValue() const;

    bool MatchesWith(const TileInstance& other) const {
        return Tile()->CanBeMatched() && other.Tile()->CanBeMatched() &&
               MatchGroupsMatch(m_matchGroup, other.m_matchGroup);
    }
    static bool MatchGroupsMatch(MatchGroup group1, MatchGroup group2) {
        if (group1 == MatchGroup::None || group2 == MatchGroup::None) return false;
        return group1 == group2 || group1 == MatchGroup::MultiColor || group2 == MatchGroup::MultiColor;
    }

    using GridObjectInstance::MoveTo;
    // Records the movement and fires no events.
    void MoveTo(GameShared::Cell* cell, const TileMovementInfo& movement);
    // Exchanges places with the tile of the target cell, if there is one. The components are not told.
    void Swap(GameShared::Cell* targetCell, bool recordMovement);
    void RemoveFromGrid();

    void Dispose(Gamelogic* gamelogic) override;
    void OnCreated(Gamelogic* gamelogic) override;
    void OnLeaveCell(GameShared::Cell* cell, bool triggerEvents) override;
    void OnEnterCell(GameShared::Cell* cell, bool triggerEvents) override;
    void OnBeforeDispose(Gamelogic* gamelogic) override;
    bool Damage(Gamelogic* gamelogic, int32_t amount, MatchGroup damageGroup) override;

    std::string ToString() const;

private:
    void InitRemainingItemGroups();
    bool TakeItemGroup(MatchGroup damageGroup);

    const GameShared::Tile* m_tile = nullptr;
    MatchGroup m_matchGroup = MatchGroup::None;
    bool m_isBooster = false;
    bool m_isRescuable = false;
    bool m_isDetectable = false;
    bool m_isLocked = false;
    std::optional<TileMovementInfo> m_movement;
    int32_t m_tileGroup = -1;
    int32_t m_childObjectiveValue = 1;
    std::shared_ptr<const GroupedTileType> m_groupedTile;
    GenericList<MatchGroup> m_remainingItemGroups; // colours still to hit, one for each hit point
};

} // namespace Core::GameShared
