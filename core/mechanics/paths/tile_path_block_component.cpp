/*
 * Spreads one block over several tiles and lets the head count the hits for all of them. Only the
 * head has a PathComponent; it copies the points, and InitPathTiles sets it as parent block on the
 * pieces found there. A hit on a piece lowers that piece's own hit points and is then passed on to
 * the head.
 */
#include "core/mechanics/paths/tile_path_block_component.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/paths/path_component.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

void TilePathBlockComponent::OnCreated(Gamelogic* gamelogic) {
    if (!gamelogic) return;
    const auto* path = m_parent->GetComponent<PathComponent>();
    m_isPathTile = !path;
    if (!path) return;
    m_path = path->points;
    gamelogic->GridControl().TilePathCreated(this);
}

GenericList<Point> TilePathBlockComponent::InitPathTiles(Gamelogic* gamelogic) {
    for (const Point& point : m_path) {
        if (TilePathBlockComponent* piece = PieceAt(*gamelogic, point)) piece->m_parentBlock = this;
    }
    return m_path;
}

TilePathBlockComponent* TilePathBlockComponent::PieceAt(const Gamelogic& gamelogic, const Point& point) {
    const Cell* cell = gamelogic.GridControl().Grid().Get(point);
    return cell && cell->Tile() ? cell->Tile()->GetComponent<TilePathBlockComponent>() : nullptr;
}

// None for a piece whose head has gone.
TilePathBlockComponent* TilePathBlockComponent::Head() {
    TilePathBlockComponent* head = m_isPathTile ? m_parentBlock : this;
    return head && head->m_parent ? head : nullptr;
}

void TilePathBlockComponent::OnDamaged(Gamelogic* gamelogic) {
    // A second hit on the same piece must not count, or the block could go while other pieces are
    // still untouched.
    if (m_hasBeenHit) return;
    m_hasBeenHit = true;
    m_parent->SetHitPoints(m_parent->HitPoints() - 1);
    if (TilePathBlockComponent* head = Head()) head->PathTileDamaged(gamelogic);
}

void TilePathBlockComponent::PathTileDamaged(Gamelogic* gamelogic) {
    ++m_pathTilesHit;
    // The head counts besides its path: with 3 points there are 4 pieces, so 3 hits return here
    // and the fourth goes on.
    if (m_pathTilesHit <= m_path.Count()) return;
    GridControl& gridControl = gamelogic->GridControl();
    for (const Point& point : m_path) {
        if (TileInstance* tile = gridControl.Grid().Get(point)->Tile()) gridControl.DestroyTile(tile, true);
    }
    // The head goes last, because the loop above still reads its m_path.
    gridControl.DestroyTile(static_cast<TileInstance*>(m_parent), true);
}

void TilePathBlockComponent::GetValidTargetCells(Gamelogic* gamelogic, GenericList<Cell*>& cells) {
    // Any piece can be asked; the answer covers the whole block.
    const TilePathBlockComponent* head = Head();
    if (!head) return;
    if (!head->m_hasBeenHit) cells.Add(head->m_parent->Cell());
    for (const Point& point : head->m_path) {
        const TilePathBlockComponent* piece = PieceAt(*gamelogic, point);
        if (piece && !piece->m_hasBeenHit) cells.Add(gamelogic->GridControl().Grid().Get(point));
    }
}

} // namespace Core::GameShared
