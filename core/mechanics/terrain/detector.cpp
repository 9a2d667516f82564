/*
 * Watches tiles that cross the border of a detector region and turns detected ones into
 * projectiles. Each DetectorComponent works out its cell's edges when the grid is filled, then
 * reacts to TileCrossedEdge events that involve its own cell. A detectable tile is told through
 * Detected and waits for the end of the cascade; a tile with a detectable child is damaged
 * instead. The waiting tile then spawns a butterfly projectile, and is destroyed when that booster
 * announces its activation.
 */
#include "core/mechanics/terrain/detector.h"

#include "core/board/config/object_config.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/boosters/booster_butterfly_component.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

namespace {

// Positions without an existing cell count as no detector, which also ends the column scans at the
// edge of the board.
bool IsDetector(const Grid& grid, int32_t x, int32_t y) {
    const Cell* cell = grid.Get(x, y);
    return cell && cell->Exists() && cell->Layers().Find([](const LayerInstance* layer) {
        return layer->GetComponent(ComponentType::Detector) != nullptr;
    });
}

} // namespace

void DetectorComponent::OnCreated(Gamelogic* gamelogic) {
    m_gamelogic = gamelogic;
    // Without a gamelogic nothing is registered, and edges come only from EditorInit.
    if (!gamelogic) return;
    gamelogic->EventManager().RegisterEventCallback(GameEventType::GridFilled, this);
    gamelogic->EventManager().RegisterEventCallback(GameEventType::TileCrossedEdge, this);
}

void DetectorComponent::Dispose(Gamelogic* gamelogic) {
    // The member, not the argument, tells whether OnCreated registered the callbacks.
    if (m_gamelogic) {
        m_gamelogic->EventManager().UnregisterEventCallback(GameEventType::GridFilled, this);
        m_gamelogic->EventManager().UnregisterEventCallback(GameEventType::TileCrossedEdge, this);
    }
    GameComponent::Dispose(gamelogic);
}

void DetectorComponent::OnEvent(const GameEventManager::Event& event) {
    if (!m_parent) return;
    if (event.Type == GameEventType::GridFilled) {
        InitEdges(m_gamelogic->GridControl().Grid());
    } else if (event.Type == GameEventType::TileCrossedEdge) {
        TileCrossedEdge(*event.Get<const EdgeCrossingArg*>());
    }
}

void DetectorComponent::InitEdges(const Grid& grid) {
    const int32_t x = m_parent->X();
    const int32_t y = m_parent->Y();
    const bool hasLeft = IsDetector(grid, x - 1, y);
    const bool hasRight = IsDetector(grid, x + 1, y);
    const bool hasAbove = IsDetector(grid, x, y + 1);

    GridObjectEdges edges;
    edges.left = !hasLeft && IsDetectorColumn(grid, -1);
    edges.right = !hasRight && IsDetectorColumn(grid, 1);
    edges.bottom = !IsDetector(grid, x, y - 1);
    // A top corner needs its side edge and either the end of the column or a detector diagonally
    // above, where a post joins a wider part. A lone detector gets no side edges, just the bottom
    // one with both bottom corners.
    edges.topLeftCorner = edges.left && (!hasAbove || IsDetector(grid, x - 1, y + 1));
    edges.topRightCorner = edges.right && (!hasAbove || IsDetector(grid, x + 1, y + 1));
    edges.bottomLeftCorner = edges.bottom && (edges.left || !hasLeft);
    edges.bottomRightCorner = edges.bottom && (edges.right || !hasRight);
    m_parent->SetEdges(edges);
}

// A region can have the shape of a gate. Whether a post has an edge on the side of `dx` depends on what its column
// meets there and on the other side, above and below this cell.
bool DetectorComponent::IsDetectorColumn(const Grid& grid, int32_t dx) const {
    const int32_t x = m_parent->X();
    const int32_t y = m_parent->Y();
    const bool hasAbove = IsDetector(grid, x, y + 1);
    bool meetsRegion = false;
    // Scans the unbroken column upwards for a detector beside it on the side of dx.
    for (int32_t row = y + 1; IsDetector(grid, x, row); ++row) {
        meetsRegion = meetsRegion || IsDetector(grid, x + dx, row);
    }
    // At the foot of a column there is nothing to scan below, so the part above and the opposite
    // neighbour decide.
    if (!IsDetector(grid, x, y - 1)) return hasAbove && (meetsRegion || IsDetector(grid, x - dx, y));

    bool leavesRegion = false;
    bool hasOtherSide = false;
    // One detector beside the column resets meetsRegion for good, so leavesRegion survives only if
    // this side stays open all the way down. Take a gate with posts at x 0 and 2 and a bar across
    // row 2: cell (0, 1) with dx 1 meets (1, 2) above and finds (1, 0) empty, so it has an edge on
    // the inner side.
    for (int32_t row = y - 1; IsDetector(grid, x, row); --row) {
        const bool isBeside = IsDetector(grid, x + dx, row);
        leavesRegion = meetsRegion && !isBeside;
        meetsRegion = leavesRegion;
        hasOtherSide = hasOtherSide || IsDetector(grid, x - dx, row);
    }
    return leavesRegion || hasOtherSide;
}

void DetectorComponent::TileCrossedEdge(const EdgeCrossingArg& crossing) {
    GridControl& gridControl = m_gamelogic->GridControl();
    if (gridControl.IsOffScreen(crossing.from->Position()) && gridControl.IsOffScreen(crossing.to->Position())) return;
    // The event goes to every registered detector, so one that is at neither end of the move
    // ignores it.
    if (crossing.from != m_parent->Cell() && crossing.to != m_parent->Cell()) return;

    TileInstance* tile = crossing.instance;
    auto* detectable = tile->GetComponent<DetectableComponent>();
    // The hit is for carriers only: a tile that is detectable itself is notified, not damaged.
    const bool mustBeHit = !detectable && tile->Tile()->CanBeDamaged() && HasChildDetectable(*tile);
    if (detectable) detectable->Detected(m_gamelogic);
    m_gamelogic->GridActionHandler().TileCrossedDetector(tile->Id(), m_parent->Id(), detectable || mustBeHit);
    // The damage comes before EndAction so that it is part of the reported crossing.
    if (mustBeHit) gridControl.DamageTile(tile);
    m_gamelogic->GridActionHandler().EndAction();
}

bool DetectorComponent::HasChildDetectable(const TileInstance& tile) const {
    if (!tile.Child()) return false;
    const GridObjectFactory& factory = m_gamelogic->GridControl().GridObjectFactory();
    // The child is described by type only, so the answer comes from the configuration of its
    // bottom tile type.
    return factory.GetTileConfig(tile.Child()->GetBottomTileType()).HasComponent(ComponentType::Detectable);
}

// Detectables

void DetectableComponent::Dispose(Gamelogic* gamelogic) {
    // Set by Detected, so a tile that was never detected has nothing to unregister. Both events
    // are taken off because either may be pending, depending on how far the detection got.
    if (m_gamelogic) {
        m_gamelogic->EventManager().UnregisterEventCallback(GameEventType::CascadeEnded, this);
        m_gamelogic->EventManager().UnregisterEventCallback(GameEventType::BoosterWillActivate, this);
    }
    GameComponent::Dispose(gamelogic);
}

void DetectableComponent::Detected(Gamelogic* gamelogic) {
    m_gamelogic = gamelogic;
    gamelogic->EventManager().RegisterEventCallback(GameEventType::CascadeEnded, this);
    gamelogic->EventManager().FireWithParameter(GameEventType::TileDetected, this);
}

void DetectableComponent::OnEvent(const GameEventManager::Event& event) {
    if (!m_parent) return;
    if (event.Type == GameEventType::CascadeEnded) {
        // Swapping the callbacks limits a detection to one projectile. The new one must be in
        // place before SpawnProjectile, whose DestroyTile call can already set off the activation.
        m_gamelogic->EventManager().UnregisterEventCallback(GameEventType::CascadeEnded, this);
        m_gamelogic->EventManager().RegisterEventCallback(GameEventType::BoosterWillActivate, this);
        // Keeps the tile on the board until its projectile takes off.
        m_parent->temporarilyIndestructible = true;
        SpawnProjectile(m_parent->Cell());
    } else if (event.Type == GameEventType::BoosterWillActivate && m_booster &&
               event.Get<BoosterComponent*>() == m_booster) {
        // Other boosters fire this event too, hence the comparison above. The pointer is cleared
        // before the tile is destroyed, so the same booster can't match again.
        m_booster = nullptr;
        m_gamelogic->EventManager().UnregisterEventCallback(GameEventType::BoosterWillActivate, this);
        // The protection has to be lifted before DestroyTile is asked to remove the tile.
        m_parent->temporarilyIndestructible = false;
        m_gamelogic->GridControl().DestroyTile(static_cast<TileInstance*>(m_parent), true);
    }
}

void DetectableComponent::SpawnProjectile(Cell* cell) {
    GridControl& gridControl = m_gamelogic->GridControl();
    TileInstance* projectile = gridControl.CreateTile(cell, TileType::SuitcaseProjectile);
    // Stored before the projectile is launched below, since OnEvent recognises the activation by
    // this pointer. The flags also have to be set by then.
    m_booster = projectile->GetComponent<BoosterButterflyComponent>();
    m_booster->skipActivationDamage = true;
    m_booster->lowerDetectablePriority = true;
    m_booster->ignoreButterflyMultiplier = true;
    gridControl.TileCreated(projectile, cell->Position());
    gridControl.DestroyTile(projectile, false); // which lets the butterfly fly
}

} // namespace Core::GameShared
