/*
 * Doubles the objective value of the tile that shares a cell with the doubler. Enter and leave
 * events attach and detach modifiers, and OnMovedToCell does the same when the doubler itself
 * changes cells. The list m_modifiers records what was attached, and each removal ends with
 * ForgetDetached so that it holds only modifiers still on a tile.
 */
#include "core/mechanics/terrain/doubler_component.h"

#include "core/board/model/cell.h"
#include "core/board/model/child_objective_value_modifier.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/level_heap.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

namespace {

constexpr int32_t Effect = 2;

bool CanBeDoubled(const TileInstance& tile) {
    return tile.Tile()->AffectedByDoubler() || tile.Tile()->ChildAffectedByDoubler();
}

} // namespace

void DoublerComponent::Dispose(Gamelogic* gamelogic) {
    if (m_gamelogic) {
        m_gamelogic->EventManager().UnregisterEventCallback(GameEventType::TileEnteredCell, this);
        m_gamelogic->EventManager().UnregisterEventCallback(GameEventType::TileLeftCell, this);
    }
    // Takes the effect off tiles that outlive the doubler.
    ClearEffects();
    GameComponent::Dispose(gamelogic);
}

void DoublerComponent::OnCreated(Gamelogic* gamelogic) {
    m_currentCell = m_parent->Cell();
    m_gamelogic = gamelogic;
    if (!gamelogic) return;
    gamelogic->EventManager().RegisterEventCallback(GameEventType::TileEnteredCell, this);
    gamelogic->EventManager().RegisterEventCallback(GameEventType::TileLeftCell, this);
    AddTileOfCell();
}

// The doubler itself moved, on a conveyor belt for instance.
void DoublerComponent::OnMovedToCell(Cell* cell, bool) {
    m_currentCell = cell;
    // A belt moves the tile of a cell before its layers, so a tile that travels along is already
    // here. Sparing it keeps its modifier, and AddTileOfCell then adds no second one.
    ClearEffects(cell->Tile());
    AddTileOfCell();
}

void DoublerComponent::OnEvent(const GameEventManager::Event& event) {
    if (!m_parent) return;
    auto* tile = event.Get<TileInstance*>();
    if (event.Type == GameEventType::TileLeftCell) {
        RemoveTile(tile);
    } else if (tile->Cell() == m_currentCell && CanBeDoubled(*tile)) {
        // Removing first leaves one modifier on a tile that is announced again, so the factor
        // stays 2 and doesn't stack.
        RemoveTile(tile);
        AddTile(tile);
    }
}

void DoublerComponent::AddTile(TileInstance* tile) {
    LevelHeap& heap = m_gamelogic->Heap();
    // If both the tile and its child qualify, the tile's own value is doubled. The level heap
    // makes the modifier; the list only points to it.
    auto* modifier = tile->Tile()->AffectedByDoubler() ? heap.Make<ObjectiveValueModifier>(Effect, 0, 0, true)
                                                       : heap.Make<ChildObjectiveValueModifier>(Effect, 0, 0, true);
    m_modifiers.Add(modifier);
    tile->AddModifier(m_gamelogic, modifier);
}

void DoublerComponent::AddTileOfCell() {
    TileInstance* tile = m_currentCell->Tile();
    if (!m_gamelogic || !tile || !CanBeDoubled(*tile)) return;
    const auto isOnTile = [&](const GridObjectModifier* modifier) { return modifier->Instance() == tile; };
    if (m_modifiers.FindIndex(isOnTile) < 0) AddTile(tile);
}

void DoublerComponent::RemoveTile(const TileInstance* tile) {
    for (GridObjectModifier* modifier : m_modifiers) {
        if (modifier->Instance() == tile) modifier->Remove();
    }
    // Pruning waits until the loop is done, so the list doesn't change while it is walked.
    ForgetDetached();
}

void DoublerComponent::ClearEffects(const TileInstance* except) {
    for (GridObjectModifier* modifier : m_modifiers) {
        // With a null exception, every modifier that is still on a tile is removed.
        if (modifier->Instance() != except) modifier->Remove();
    }
    ForgetDetached();
}

// Collected tiles have dropped theirs by themselves.
void DoublerComponent::ForgetDetached() {
    m_modifiers.KeepAll([](const GridObjectModifier* modifier) { return modifier->Instance() != nullptr; });
}

} // namespace Core::GameShared
