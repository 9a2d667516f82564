/*
 * Carries a tile through its life: set up from a type, completed in OnCreated, moved or swapped
 * between cells, hit, and taken off the grid. The cell's pointer to its tile and the tile's own
 * m_cell are two separate links. OnLeaveCell and OnEnterCell write only the cell's side, so Swap
 * sets m_cell itself between the two. A hit must first get past the list of awaited colours before
 * the base class deals with it.
 */
#include "core/board/model/tile_instance.h"

#include "core/board/config/tile_descriptor.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid_object_modifier.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/enum_text.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/mechanics/pieces/rescue_component.h"
#include "core/mechanics/terrain/detector.h"
#include "core/rules/game_event_manager.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

// The three component flags are copied because the copy has no components from which OnCreated
// could work them out.
TileInstance::TileInstance(const TileInstance& other)
    : m_tile(other.m_tile), m_matchGroup(other.m_matchGroup), m_isBooster(other.m_isBooster),
      m_isRescuable(other.m_isRescuable), m_isDetectable(other.m_isDetectable), m_isLocked(other.m_isLocked),
      m_tileGroup(other.m_tileGroup), m_childObjectiveValue(other.m_childObjectiveValue),
      m_groupedTile(other.m_groupedTile), m_remainingItemGroups(other.m_remainingItemGroups) {
    CopyStateFrom(other);
}

void TileInstance::SetTile(Gamelogic* gamelogic, const GameShared::Tile* tile,
                           std::shared_ptr<const GroupedTileType> descriptor) {
    SetGridObject(gamelogic, *tile);
    m_tile = tile;
    m_matchGroup = tile->Group();
    m_groupedTile = std::move(descriptor);
    m_reference = -1;
    m_isLocked = false;
    m_tileGroup = -1;
    m_childObjectiveValue = 1;
    // Stays empty until OnCreated, which fills it according to the hit points.
    m_remainingItemGroups.Clear();
}

void TileInstance::SetGroup(MatchGroup group) {
    DebugUtil::AssertTrue(m_tile->CanChangeGroup(), "Trying to change group for a non-changeable tile");
    m_matchGroup = group;
}

bool TileInstance::IsMatchingPrevented() const { return Cell()->LayerPreventsMatching(); }

bool TileInstance::IsTargetingPrevented() const { return Cell()->LayerPreventsTargeting(); }

std::shared_ptr<const GroupedTileType> TileInstance::Child() const {
    return GroupedTile() ? m_groupedTile->child : nullptr;
}

int32_t TileInstance::ChildObjectiveValue() const {
    int32_t value = Alive(m_childObjectiveValue);
    // Each modifier gets the result of the one before it, so their order in the list can matter.
    for (const GridObjectModifier* modifier : m_modifiers) value = modifier->ModifyChildObjectiveValue(value);
    return value;
}

void TileInstance::MoveTo(GameShared::Cell* cell, const TileMovementInfo& movement) {
    MoveTo(cell, false);
    // Written after the move, because OnLeaveCell clears the record.
    m_movement = movement;
}

void TileInstance::Swap(GameShared::Cell* targetCell, bool recordMovement) {
    GameShared::Cell* ownCell = Cell();
    if (!targetCell || !ownCell) return;

    TileInstance* other = targetCell->Tile();
    // Both tiles leave before either enters. OnLeaveCell empties the cell, so if the other tile
    // left later, it would wipe out the one that had just arrived.
    OnLeaveCell(ownCell, true);
    m_cell = targetCell;
    if (other) {
        other->OnLeaveCell(other->m_cell, true);
        other->m_cell = ownCell;
    }
    OnEnterCell(targetCell, true);
    if (recordMovement) m_movement = TileMovementInfo::Swap();
    if (!other) return;
    other->OnEnterCell(ownCell, true);
    if (recordMovement) other->m_movement = TileMovementInfo::Swap();
}

void TileInstance::RemoveFromGrid() {
    // The cell may already hold a different tile, which must stay.
    if (Cell() && m_cell->Tile() == this) m_cell->SetTile(nullptr);
}

void TileInstance::Dispose(Gamelogic* gamelogic) {
    // Comes before the base class ends the object, since Cell() must not be asked after that.
    RemoveFromGrid();
    GridObjectInstance::Dispose(gamelogic);
}

void TileInstance::OnCreated(Gamelogic* gamelogic) {
    // The flags are taken once from the components present now; one attached later does not change
    // them.
    m_isBooster = GetComponent<BoosterComponent>() != nullptr;
    m_isRescuable = GetComponent<RescueComponent>() != nullptr;
    m_isDetectable = GetComponent<DetectableComponent>() != nullptr;
    if (gamelogic) InitRemainingItemGroups();
    GridObjectInstance::OnCreated(gamelogic);
}

void TileInstance::OnLeaveCell(GameShared::Cell* cell, bool triggerEvents) {
    cell->SetTile(nullptr);
    m_movement.reset();
    if (m_gamelogic && triggerEvents) {
        m_gamelogic->EventManager().FireWithParameter(GameEventType::TileLeftCell, this);
    }
}

void TileInstance::OnEnterCell(GameShared::Cell* cell, bool triggerEvents) {
    cell->SetTile(this);
    if (m_gamelogic && triggerEvents) {
        m_gamelogic->EventManager().FireWithParameter(GameEventType::TileEnteredCell, this);
    }
}

void TileInstance::OnBeforeDispose(Gamelogic* gamelogic) {
    GridObjectInstance::OnBeforeDispose(gamelogic);
    // A tile that is removed manually stays in its cell past this step; Dispose clears the cell at
    // the latest.
    if (!m_tile->ManuallyRemovedFromGrid()) RemoveFromGrid();
}

bool TileInstance::Damage(Gamelogic* gamelogic, int32_t amount, MatchGroup damageGroup) {
    // The flag is tested first, so a hit on an indestructible tile uses up no colour.
    if (temporarilyIndestructible || !TakeItemGroup(damageGroup)) return false;
    return GridObjectInstance::Damage(gamelogic, amount, damageGroup);
}

std::string TileInstance::ToString() const {
    std::string text = "{TileInstance [" + std::to_string(m_id) + "]";
    if (m_tile) text += ": " + EnumText(m_tile->Type());
    if (m_tile && m_cell) text += " @ " + m_cell->Position().ToString();
    return text + "}";
}

// The colours of the descriptor in turn, one for each hit point.
void TileInstance::InitRemainingItemGroups() {
    if (!m_groupedTile || m_groupedTile->itemGroups.IsEmpty()) return;
    const GenericList<MatchGroup>& groups = m_groupedTile->itemGroups;
    m_remainingItemGroups.Clear();
    // With 5 hit points and the colours A and B, the list becomes A, B, A, B, A.
    for (int32_t i = 0; i < m_hitPoints; ++i) m_remainingItemGroups.Add(groups[i % groups.Count()]);
}

// False for a hit in a colour that the tile does not wait for.
bool TileInstance::TakeItemGroup(MatchGroup damageGroup) {
    // An empty list means that the tile takes hits of any colour. Otherwise a hit without a colour
    // uses up the last entry, while a coloured one needs an entry of its own colour.
    if (m_remainingItemGroups.IsEmpty()) return true;
    if (damageGroup != MatchGroup::None) return m_remainingItemGroups.RemoveLast(damageGroup);
    m_remainingItemGroups.RemoveAt(m_remainingItemGroups.Count() - 1);
    return true;
}

} // namespace Core::GameShared
