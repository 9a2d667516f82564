/*
 * Shortens tile paths towards their head, one cell for each charge. A head enters itself in
 * ShrinkingControl when it is created, and InitPathTiles gives the tiles on its path a pointer to
 * it. Hits and boosters go through AddCharge, which counts on the head, whichever piece was
 * struck. The charges wait there until UpdateShrinkingTiles spends them through Shrink.
 */
#include "core/mechanics/paths/shrinking_tile_path.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/mechanics/paths/path_component.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

void ShrinkingControl::ShrinkingTileCreated(ShrinkingTilePathComponent* head) {
    m_shrinkingTiles.Add(head);
    m_gamelogic.GridControl().TilePathCreated(head);
}

void ShrinkingControl::ShrinkingTileDisposed(ShrinkingTilePathComponent* head) { m_shrinkingTiles.Remove(head); }

// Runs passes until one finds nothing to shrink; in a pass each head spends at most one charge, so
// paths shrink side by side. With charges 2 and 1 on long enough paths, the first pass moves both,
// the second one, and the third ends the loop with true as the answer.
bool ShrinkingControl::UpdateShrinkingTiles() {
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    bool hasShrunk = false;
    bool goesOn = true;
    while (goesOn) {
        goesOn = false;
        report.SequenceActions();
        report.GroupActions();
        // A path that has come to its end leaves the list.
        for (int32_t i = m_shrinkingTiles.Count() - 1; i >= 0; --i) {
            // If the call disposes this head, ShrinkingTileDisposed takes entry i out; counting
            // down leaves the entries still to come at their indexes.
            if (m_shrinkingTiles[i]->Shrink(&m_gamelogic)) goesOn = true;
        }
        report.EndAction();
        // Boosters queued by the pass run after its group is closed but still inside its sequence,
        // before the next pass.
        m_gamelogic.GridControl().TriggerQueuedBoosters();
        report.EndAction();
        hasShrunk = hasShrunk || goesOn;
    }
    return hasShrunk;
}

void ShrinkingTilePathComponent::OnCreated(Gamelogic* gamelogic) {
    if (!gamelogic) return;
    const auto* path = Parent()->GetComponent<PathComponent>();
    // Having a PathComponent is what marks the head; other pieces stay out of the control's list.
    m_isPathTile = !path;
    if (m_isPathTile) return;
    DebugUtil::AssertTrue(!path->points.IsEmpty(), "Shrinking tile path is missing a path");
    m_path = path->points;
    m_pathIndex = m_path.Count() - 1;
    gamelogic->GridControl().ShrinkingControl().ShrinkingTileCreated(this);
}

void ShrinkingTilePathComponent::OnBeforeDispose(Gamelogic* gamelogic) {
    if (gamelogic) gamelogic->GridControl().ShrinkingControl().ShrinkingTileDisposed(this);
}

void ShrinkingTilePathComponent::Dispose(Gamelogic* gamelogic) {
    OnBeforeDispose(gamelogic); // a replaced tile had no such hook
    GameComponent::Dispose(gamelogic);
}

GenericList<Point> ShrinkingTilePathComponent::InitPathTiles(Gamelogic* gamelogic) {
    for (const Point& point : m_path) {
        const Cell* cell = gamelogic->GridControl().Grid().Get(point);
        TileInstance* tile = cell ? cell->Tile() : nullptr;
        auto* pathTile = tile ? tile->GetComponent<ShrinkingTilePathComponent>() : nullptr;
        if (!pathTile) continue;
        DebugUtil::AssertTrue(gamelogic->GridControl().ResolveTile(static_cast<TileInstance*>(Parent())) != tile,
                              "Shrinking tile path leads back to its own head");
        pathTile->m_parentShrinkingTilePath = this;
        tile->SetReference(Parent()->Id());
    }
    return m_path;
}

void ShrinkingTilePathComponent::GetValidTargetCells(Gamelogic* gamelogic, GenericList<Cell*>& cells) {
    const GridControl& gridControl = gamelogic->GridControl();
    TileInstance* tile = gridControl.ResolveTile(static_cast<TileInstance*>(Parent()));
    const auto* head = tile ? tile->GetComponent<ShrinkingTilePathComponent>() : nullptr;
    if (!head) return;
    cells.Add(tile->Cell());
    // Points beyond m_pathIndex have been pulled in already. A path of 4 after one step has index
    // 2, so points 0 to 2 count.
    for (int32_t i = 0; i <= head->m_pathIndex; ++i) {
        Cell* cell = gridControl.Grid().Get(head->m_path[i]);
        if (cell && cell->Exists()) cells.Add(cell);
    }
}

void ShrinkingTilePathComponent::OnDamaged(Gamelogic* gamelogic) { AddCharge(gamelogic); }

void ShrinkingTilePathComponent::OnHitByBooster(Gamelogic* gamelogic, BoosterComponent* booster) {
    const BoosterType type = booster->GetBoosterType();
    if (type == BoosterType::LineCleaner || type == BoosterType::Bomb) AddCharge(gamelogic);
}

void ShrinkingTilePathComponent::AddCharge(Gamelogic* gamelogic) {
    ShrinkingTilePathComponent* head = m_isPathTile ? m_parentShrinkingTilePath : this;
    if (!head || !head->Parent()) return;
    ++head->m_charge;
    gamelogic->GridActionHandler().ShrinkingChargeChanged(head->Parent()->Id(), head->m_charge);
    gamelogic->GridActionHandler().EndAction();
}

bool ShrinkingTilePathComponent::Shrink(Gamelogic* gamelogic) {
    // A path of 3 points needs 3 charges: the end piece goes from point 2 to 1, then to 0, and
    // with index -1 the target is the head's own cell. Charges beyond that stay unused.
    if (m_charge <= 0 || m_pathIndex < 0) return false;
    GridControl& gridControl = gamelogic->GridControl();
    IGridActionHandler& report = gamelogic->GridActionHandler();
    auto* head = static_cast<TileInstance*>(Parent());
    const Cell* end = gridControl.Grid().Get(m_path[m_pathIndex]);
    TileInstance* endPiece = end ? end->Tile() : nullptr;
    --m_pathIndex;
    --m_charge;
    const bool isComplete = m_pathIndex < 0;
    Cell* target = isComplete ? head->Cell() : gridControl.Grid().Get(m_path[m_pathIndex]);
    DebugUtil::AssertTrue(endPiece && target && target->Exists(), "Invalid shrinking tile path cell");

    report.TilePathShrunk(head->Id(), endPiece->Id(), target->X(), target->Y());
    report.ShrinkingChargeChanged(head->Id(), m_charge);
    report.EndAction();
    if (isComplete) {
        report.ShrinkingCompleted(head->Id(), endPiece->Id());
        // After this only locals are used, because destroying the head may end this component too.
        gridControl.DestroyTile(head, true);
        gridControl.DestroyTile(endPiece, true);
        report.EndAction();
    } else {
        // Clears the cell first, since the end piece takes the place of the path tile there.
        if (target->Tile()) gridControl.DestroyTile(target->Tile(), true);
        endPiece->MoveTo(target);
    }
    report.EndAction();
    return true;
}

} // namespace Core::GameShared
