/*
 * Applies hits to tiles and layers and takes what breaks from the board in stages. A hit passes
 * from the damage methods to the destroy methods, which collect the object at once, park it in a
 * delayed list or, for a tile with a booster, queue the booster. Collected objects wait in
 * m_disposedObjects, where later hits recognise and refuse them, until DisposeObjects works off
 * the delayed lists and hands them to the factory. Most reports open an action that EndAction
 * closes, so consequences that run in between are nested in it. Replacing and creating layers, and
 * spreading carpet, use the same lists and reports.
 */
#include "core/board/config/damage_type.h"
#include "core/board/config/sub_grid.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/mechanics/terrain/conveyor_belt_control.h"
#include "core/mechanics/terrain/walls.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/score_control.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

namespace {

// Every cell that a larger object covers besides its own.
template<class Visit> void ForEachCoveredCell(const Grid& grid, const GridObjectInstance& object, Visit visit) {
    // The anchor is the top left cell: columns run to the right, rows run down with falling y. An
    // object of 2 by 2 at (3, 5) visits (3, 4), (4, 5) and (4, 4). An object without a cell covers
    // nothing.
    const Cell* anchor = object.Cell();
    if (!anchor) return;
    for (int32_t column = 0; column < object.Width(); ++column) {
        for (int32_t row = 0; row < object.Height(); ++row) {
            Cell* cell = grid.Get(anchor->X() + column, anchor->Y() - row);
            if (cell && cell != anchor) visit(*cell);
        }
    }
}

} // namespace

bool GridControl::DamageTile(TileInstance* hitTile, const TileDamageOptions& hit) {
    const auto [giveScore, ignoreCanBeDamaged, leaveActionOpen, damage, damageGroup] = hit;
    // A covered cell holds only a piece that refers to the larger tile. Resolving first makes the
    // checks, the hit points and the report all concern the same tile.
    TileInstance* tile = ResolveTile(hitTile);
    if (!tile || IsTileDisposed(tile) || tile->IsDestroyed() || tile->temporarilyIndestructible) return false;
    if (!ignoreCanBeDamaged && !tile->Tile()->CanBeDamaged()) return false;
    // A refused hit counts, but opens nothing that the caller could close.
    if (!tile->Damage(&m_gamelogic, damage, damageGroup)) return !leaveActionOpen;

    // Read before the report and the listeners run, so that the decision below rests on this hit
    // alone.
    const bool isDestroyed = tile->IsDestroyed();
    ScoreControl& scoreControl = m_gamelogic.ScoreControl();
    const int64_t score = giveScore ? scoreControl.AddCollectScore(*tile, *tile->Tile()) : 0;
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    report.TileDamaged(tile->Id(), tile->HitPoints(), damageGroup, score, scoreControl.TotalScore());
    m_gamelogic.EventManager().FireWithParameter(GameEventType::TileDamaged, tile);
    // The score was already added above, so the destruction gives none, or the last hit would
    // count twice. It runs before EndAction, which puts the collection inside the damage action.
    if (isDestroyed) DestroyTile(tile, false);
    if (!leaveActionOpen) report.EndAction();
    return true;
}

void GridControl::DamageTiles(const GenericList<TileInstance*>& tiles, bool giveScore, MatchGroup damageGroup) {
    for (int32_t i = 0; i < tiles.Count(); ++i) {
        TileInstance* tile = tiles[i];
        // Entries must not be null, since they are read before DamageTile can check them. A
        // breakable tile scores even when the caller asks for no score.
        if (!tile->IsDestroyed())
            DamageTile(tile, {.giveScore = giveScore || tile->IsBreakable(), .damageGroup = damageGroup});
    }
}

// A call ends in one of four ways: nothing for a disposed or protected tile, a place in the
// delayed list, a queued booster, or collection at once. Only DisposeObjects sets
// destroyDelayedCollect here, to get past the second.
void GridControl::DestroyTile(TileInstance* tile, bool giveScore, bool destroyDelayedCollect) {
    if (IsTileDisposed(tile) || tile->temporarilyIndestructible) return;
    if (tile->Tile()->DelayedCollect() && !destroyDelayedCollect) {
        // The choice about the score is kept with the tile, because the score is not added until
        // the tile is really collected.
        m_tilesToDestroyBeforeDispose.Add({tile, giveScore});
        return;
    }
    auto* booster = tile->GetComponent<BoosterComponent>();
    // A booster that is still to fire is queued instead of collected. On this path there is no
    // score, no TileCollected and no disposal, and giveScore is dropped.
    if (booster && !booster->DestroyedByCombination()) {
        QueueBooster(booster);
        return;
    }

    ScoreControl& scoreControl = m_gamelogic.ScoreControl();
    const int64_t score = giveScore ? scoreControl.AddCollectScore(*tile, *tile->Tile()) : 0;
    m_gamelogic.GridActionHandler().TileCollected(tile->Id(), score, scoreControl.TotalScore());
    // The tile enters the disposed list only after its own hook and the listeners have run, so
    // IsTileDisposed can still answer false for it meanwhile. Should one of them dispose of the
    // tile, AddToDisposedTiles returns early below.
    tile->OnCollect(&m_gamelogic);
    m_gamelogic.EventManager().FireWithParameter(GameEventType::TileCollected, tile);
    AddToDisposedTiles(tile);
    m_gamelogic.GridActionHandler().EndAction();
}

// Covers the rows from m_yMin to m_yMax, both included, and leaves the others alone. The type is
// compared without resolving, so a piece of a larger tile counts with its own type.
void GridControl::DestroyTiles(TileType type, bool giveScore) {
    for (int32_t y = m_yMin; y <= m_yMax; ++y) {
        for (int32_t x = 0; x < m_grid->Width(); ++x) {
            const Cell* cell = m_grid->Get(x, y);
            if (cell && cell->Tile() && cell->Tile()->Type() == type) DestroyTile(cell->Tile(), giveScore);
        }
    }
}

bool GridControl::IsTileDisposed(const TileInstance* tile) const {
    // The list holds pointers to non-const, so the cast serves the lookup only and the tile is not
    // changed.
    return m_disposedObjects.tiles.Contains(const_cast<TileInstance*>(tile));
}

bool GridControl::IsLayerDisposed(const LayerInstance* layer) const {
    return m_disposedObjects.layers.Contains(const_cast<LayerInstance*>(layer));
}

void GridControl::AddToDisposedTiles(TileInstance* tile) {
    if (IsTileDisposed(tile)) return;
    auto* booster = tile->GetComponent<BoosterComponent>();
    // The resolver is still working with this booster, so losing the tile now is an error in the
    // flow of the turn. The throw comes before any list has changed.
    if (booster && m_boosterChainResolver->IsActiveBooster(booster)) {
        throw Exception("Disposing an active booster: " + std::to_string(tile->Id()));
    }
    tile->OnBeforeDispose(&m_gamelogic);
    m_disposedObjects.tiles.Add(tile);
    // Both lists hold plain pointers. Without the removal, ClearTemporarilyIndestructible could
    // later write to a tile that the factory has already taken back.
    m_temporarilyInvulnerableTiles.Remove(tile);
    m_tileTriggerQueue.Remove(tile);
    ForEachCoveredCell(*m_grid, *tile, [&](Cell& cell) {
        TileInstance* piece = cell.Tile();
        // The pieces get no entry in the disposed list, only a report and their hook. The
        // comparison of ids spares a tile that merely stands in the covered area and belongs to
        // something else.
        if (!piece || piece->Reference() != tile->Id()) return;
        m_gamelogic.GridActionHandler().GridObjectDisposed(piece->Id());
        m_gamelogic.GridActionHandler().EndAction();
        piece->OnBeforeDispose(&m_gamelogic);
    });
}

void GridControl::DamageLayer(LayerInstance* hitLayer, bool giveScore, MatchGroup damageGroup) {
    // The pieces of a larger layer go to the pool as soon as it breaks, while a match may still list them.
    if (!hitLayer || hitLayer->Id() < 0) return;
    LayerInstance* layer = ResolveLayer(hitLayer);
    if (!layer || IsLayerDisposed(layer) || layer->IsDestroyed() || !layer->IsBreakable()) return;
    // A layer is always hit with a damage of 1, while for tiles the options carry the amount. A
    // refused hit ends here, before any score or report.
    if (!layer->Damage(&m_gamelogic, 1, damageGroup)) return;

    const bool isDestroyed = layer->IsDestroyed();
    ScoreControl& scoreControl = m_gamelogic.ScoreControl();
    const int64_t score = giveScore ? scoreControl.AddCollectScore(*layer, *layer->Layer()) : 0;
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    report.LayerDamaged(layer->Id(), layer->HitPoints(), damageGroup, score, scoreControl.TotalScore());
    // As with tiles, the score of this hit is already given, and the collection is nested in the
    // damage action.
    if (isDestroyed) DestroyLayer(layer, false);
    report.EndAction();
}

void GridControl::DestroyLayer(LayerInstance* layer, bool giveScore, bool destroyDelayed) {
    if (IsLayerDisposed(layer)) return;
    // The player sees such a layer go at once, everybody else at the end of the phase.
    const bool isDelayed = layer->Layer()->DelayedCollect();
    // A delayed layer comes through twice. The first call reports it, adds its score and parks it;
    // the second, from DisposeObjects, skips this line and goes on to the event and the disposal.
    // A layer without delay does all of it in one call.
    if (!destroyDelayed || !isDelayed) NotifyLayerCollected(layer, giveScore);
    if (isDelayed && !destroyDelayed) {
        m_layersToDestroyBeforeDispose.Add({layer, giveScore});
        return;
    }
    m_gamelogic.EventManager().FireWithParameter(GameEventType::LayerCollected, layer);
    AddToDisposedLayers(layer);
}

void GridControl::NotifyLayerCollected(LayerInstance* layer, bool giveScore) {
    ScoreControl& scoreControl = m_gamelogic.ScoreControl();
    const int64_t score = giveScore ? scoreControl.AddCollectScore(*layer, *layer->Layer()) : 0;
    m_gamelogic.GridActionHandler().LayerCollected(layer->Id(), score, scoreControl.TotalScore());
    m_gamelogic.GridActionHandler().EndAction();
}

void GridControl::AddToDisposedLayers(LayerInstance* layer) {
    if (IsLayerDisposed(layer)) return;
    layer->OnBeforeDispose(&m_gamelogic);
    m_disposedObjects.layers.Add(layer);
    ForEachCoveredCell(*m_grid, *layer, [&](Cell& cell) {
        // Runs from the last index down, because disposing of a piece can take it out of this very
        // list. A removal then shifts only entries that have been visited.
        for (int32_t i = cell.Layers().Count() - 1; i >= 0; --i) {
            LayerInstance* piece = cell.Layers()[i];
            if (piece->Reference() != layer->Id()) continue;
            piece->OnBeforeDispose(&m_gamelogic);
            // Pieces go to the factory at once, while the layer they belong to waits in the
            // disposed list for DisposeObjects.
            m_tileFactory->DisposeLayer(piece, false);
        }
    });
}

// The delayed lists have to come first, because collecting their entries fills the disposed lists
// that the second half empties.
void GridControl::DisposeObjects() {
    // Each collection can cause further ones, which belong to this pass too.
    for (int32_t i = 0; i < m_tilesToDestroyBeforeDispose.Count(); ++i) {
        // Taken as a copy, because DestroyTile can append to the list and so move its storage. For
        // the same reason the loop asks for the count anew each round.
        const DelayedDestroy delayed = m_tilesToDestroyBeforeDispose[i];
        DestroyTile(static_cast<TileInstance*>(delayed.gridObject), delayed.giveScore, true);
    }
    m_tilesToDestroyBeforeDispose.Clear();
    for (int32_t i = 0; i < m_layersToDestroyBeforeDispose.Count(); ++i) {
        const DelayedDestroy delayed = m_layersToDestroyBeforeDispose[i];
        DestroyLayer(static_cast<LayerInstance*>(delayed.gridObject), delayed.giveScore, true);
    }
    m_layersToDestroyBeforeDispose.Clear();

    // A booster needs its tile until it has fired.
    GenericList<TileInstance*> tilesOfQueuedBoosters;
    // Puts all disposals below into one group, which the EndAction after both loops closes.
    m_gamelogic.GridActionHandler().GroupActions();
    for (int32_t i = 0; i < m_disposedObjects.tiles.Count(); ++i) {
        TileInstance* tile = m_disposedObjects.tiles[i];
        if (IsQueued(tile->GetComponent<BoosterComponent>())) {
            tilesOfQueuedBoosters.Add(tile);
        } else {
            m_tileFactory->DisposeTile(tile);
        }
    }
    for (int32_t i = 0; i < m_disposedObjects.layers.Count(); ++i) {
        m_tileFactory->DisposeLayer(m_disposedObjects.layers[i]);
    }
    m_gamelogic.GridActionHandler().EndAction();
    m_disposedObjects.layers.Clear();
    // Tiles with a queued booster stay listed, so they still count as disposed and take no more
    // hits, and the next call tries them again. Of the tiles A, B and C, with the booster of B
    // queued, A and C go to the factory and B remains.
    m_disposedObjects.tiles = tilesOfQueuedBoosters;
}

bool GridControl::IsQueued(BoosterComponent* booster) const {
    // Null answers false, so callers can pass the result of GetComponent without a check.
    return booster && (m_boosterTriggerQueue.Contains(booster) || m_postCascadeBoosterTriggerQueue.Contains(booster));
}

void GridControl::MakeTemporarilyIndestructible(TileInstance* tile) {
    // While the flag is set, DamageTile and DestroyTile return without effect. The list remembers
    // which flags ClearTemporarilyIndestructible has to reset.
    tile->temporarilyIndestructible = true;
    m_temporarilyInvulnerableTiles.Add(tile);
}

void GridControl::ClearTemporarilyIndestructible() {
    for (TileInstance* tile : m_temporarilyInvulnerableTiles) tile->temporarilyIndestructible = false;
    m_temporarilyInvulnerableTiles.Clear();
}

TileInstance* GridControl::ResolveTile(TileInstance* tile) const { return m_grid->ResolveTile(tile); }

LayerInstance* GridControl::ResolveLayer(LayerInstance* layer) const { return m_grid->ResolveLayer(layer); }

void GridControl::FindBreakableNeighbors(Cell* cell, GenericList<TileInstance*>& neighborTiles,
                                         GenericList<LayerInstance*>& damagedLayers, MatchGroup matchedGroup) {
    // The variant for matches: tiles that are not blockers are allowed, and no separate list of
    // hit tiles is wanted. Only the tile search is limited to the active rows; the layer search
    // gets no range.
    FindBreakableNeighbors(cell, neighborTiles, matchedGroup, true, nullptr);
    m_grid->FindBreakableNeighborLayers(*cell, damagedLayers, DamageType::Match);
}

void GridControl::FindBreakableNeighbors(Cell* cell, GenericList<TileInstance*>& neighborTiles, MatchGroup matchedGroup,
                                         bool allowNonBlockers, GenericList<TileInstance*>* hitTiles) {
    m_grid->FindBreakableNeighbors(*cell, neighborTiles, matchedGroup, allowNonBlockers, m_yMin, m_yMax, hitTiles);
}

bool GridControl::CanDamageLayerThroughTile(const TileInstance* tile) const {
    // Null stands for a cell without a tile, where nothing shields the layer.
    return !tile || (!tile->PreventsLayerDamage() && !tile->IsBoosterBlocker());
}

LayerInstance* GridControl::FindBreakableLayerInTile(TileInstance* tile,
                                                     const GenericList<LayerInstance*>& damagedLayers,
                                                     DamageType damageType) {
    Cell* cell = tile->Cell();
    if (!cell || !cell->HasLayer()) return nullptr;
    // A shielding tile protects what lies beneath it, but not a layer above it that absorbs hits,
    // so such a layer keeps the search going.
    if (!CanDamageLayerThroughTile(tile) && !cell->HasHitAbsorbingLayerAboveTile()) return nullptr;
    return FindBreakableLayerInCell(cell, damagedLayers, damageType);
}

LayerInstance* GridControl::FindBreakableLayerInCell(Cell* cell, const GenericList<LayerInstance*>& damagedLayers,
                                                     DamageType damageType) {
    // Only the layer that is next in line is tried. If it fails the test the answer is null, and
    // no deeper layer takes the hit instead.
    LayerInstance* layer = cell->NextHitReceivingLayer();
    return layer && Grid::PassBreakableLayerHeuristic(*layer, cell, damagedLayers, damageType) ? layer : nullptr;
}

void GridControl::DamageWallsAroundCell(Cell* cell, BoosterComponent* source, MatchConfig::Direction direction) {
    GenericList<LayerInstance*> walls;
    FindWallsNextToCell(cell, walls);
    for (LayerInstance* wall : walls) {
        if (!Walls::FilterDamage(*cell, *wall, source, direction, *this)) continue;
        // There is no source when something other than a booster hits. The wall hears of the
        // booster before the damage, while it still has its old hit points and cannot have been
        // destroyed by this hit.
        if (source) wall->OnHitByBooster(&m_gamelogic, source);
        DamageLayer(wall, true);
    }
}

// Asks the cell itself, the one above and the one to the right: for (2, 3) these are (2, 3), (2,
// 4) and (3, 3). All three are asked even after a find, because the caller needs the full list and
// not just the answer.
bool GridControl::FindWallsNextToCell(const Cell* cell, GenericList<LayerInstance*>& walls) const {
    bool found = cell->GetWalls(walls);
    const Cell* above = m_grid->Get(cell->X(), cell->Y() + 1);
    if (above && above->GetWalls(walls)) found = true;
    const Cell* right = m_grid->Get(cell->X() + 1, cell->Y());
    if (right && right->GetWalls(walls)) found = true;
    return found;
}

LayerInstance* GridControl::CreateLayer(Cell* cell, LayerType type) {
    const SubGrid* subGrid = GetCurrentSubGrid();
    const Override* overrides = subGrid && subGrid->grid ? subGrid->grid->GetComponentOverrides(*cell) : nullptr;
    LayerInstance* layer = m_tileFactory->CreateLayer(type, overrides);
    // The layer must stand in its cell before the loop below, which starts from that cell and
    // would otherwise visit nothing.
    layer->MoveTo(cell);
    ForEachCoveredCell(*m_grid, *layer, [&](Cell& covered) {
        if (!covered.Exists()) return;
        LayerInstance* piece = m_tileFactory->CreateLayer(LayerType::Reference);
        piece->SetLayer(&m_gamelogic, layer->Layer());
        piece->SetReference(layer->Id());
        piece->MoveTo(&covered);
    });
    return layer;
}

void GridControl::LayerCreated(LayerInstance* layer, const Point& position) {
    // Runs before the report, so that hit points or an objective value set by this hook are
    // already included. The layer must stand in a cell by now, because the report asks for its
    // index there.
    layer->OnPreCreated(&m_gamelogic);
    m_gamelogic.GridActionHandler().LayerCreated(layer->Id(), layer->Type(), layer->Layer()->ObjectiveAlias(),
                                                 layer->HitPoints(), position, layer->ObjectiveValue(),
                                                 layer->Cell()->GetLayerIndex(layer));
    layer->OnCreated(&m_gamelogic);
    m_gamelogic.EventManager().FireWithParameter(GameEventType::LayerCreated, layer);
    m_gamelogic.GridActionHandler().EndAction();
}

// Takes a tile away without collecting it: no score, no OnCollect and no TileCollected event. Its
// meta collectibles are still given.
void GridControl::ReplaceTile(TileInstance* tile) {
    m_gamelogic.GridActionHandler().TileReplaced(tile->Id());
    tile->GiveMetaCollectibles(&m_gamelogic);
    m_gamelogic.GridActionHandler().EndAction();
    // A booster that still has to fire keeps its tile, and goes with it.
    auto* booster = tile->GetComponent<BoosterComponent>();
    const bool mustFire = booster && (IsQueued(booster) || m_boosterChainResolver->IsActiveBooster(booster));
    // With its components gone, the tile no longer has a booster that could hold it back in
    // DisposeObjects. A tile whose booster is queued keeps them and stays in the disposed list
    // until the booster has left the queues.
    if (!mustFire) {
        for (int32_t i = 0; i < tile->Components().Count(); ++i) tile->Components()[i]->Dispose(&m_gamelogic);
        tile->RemoveComponents();
    }
    AddToDisposedTiles(tile);
}

void GridControl::ReplaceLayers(Cell* cell, bool replaceIgnored) {
    // A copy, because replacing a layer runs hooks and disposals that can change the cell's own
    // list during the loop.
    const GenericList<LayerInstance*> layers = cell->Layers();
    for (LayerInstance* layer : layers) {
        if (replaceIgnored || !layer->Layer()->IsIgnored()) ReplaceLayer(layer);
    }
}

// Like ReplaceTile, this gives no score and fires no LayerCollected event; the layer just joins
// the disposed list.
void GridControl::ReplaceLayer(LayerInstance* layer) {
    m_gamelogic.GridActionHandler().LayerReplaced(layer->Id());
    m_gamelogic.GridActionHandler().EndAction();
    AddToDisposedLayers(layer);
}

void GridControl::SpreadCarpet(const CarpetSpread& spread) {
    Cell* cell = spread.cell;
    const std::optional<Point>& origin = spread.spreadOrigin;
    if (spread.carpetType == LayerType::Carpet || spread.carpetType == LayerType::DoubleCarpet1) {
        if (cell->CanReceiveCarpet()) SpreadCarpet(cell, spread.carpetType, origin);
    } else if (spread.carpetType == LayerType::DoubleCarpet2) {
        // This carpet builds up by one stage a call: a bare cell that can receive carpet gets
        // DoubleCarpet1, and a cell with DoubleCarpet1 gets DoubleCarpet2. Any other carpet stays
        // as it is.
        const LayerType present = cell->GetCarpetType();
        if (present == LayerType::None && cell->CanReceiveCarpet()) {
            SpreadCarpet(cell, LayerType::DoubleCarpet1, origin);
        } else if (present == LayerType::DoubleCarpet1) {
            // Relies on the carpet being the top layer of the cell. The first stage goes without a
            // score before the second is laid.
            DestroyLayer(cell->TopLayer(), false);
            SpreadCarpet(cell, LayerType::DoubleCarpet2, origin);
        }
    }
}

void GridControl::SpreadCarpet(Cell* cell, LayerType carpetType, const std::optional<Point>& origin) {
    // Returns before a report is opened, so there is no action to close.
    if (m_conveyorBeltControl->HasBelt(*cell)) return;
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    // Only the first stage is reported as flowing from an origin with a distance. Plain carpet and
    // the second stage are reported with their position alone.
    if (carpetType == LayerType::DoubleCarpet1) {
        report.DoubleCarpetFluidSpread(Carpet::ResolveFrom(origin, cell->Position()), cell->Position(),
                                       Carpet::ResolveSquareDistance(origin, cell->Position()), 1.0f);
    } else {
        report.CarpetSpread(cell->Position());
    }
    // LayerCreated closes its own action, so the EndAction below belongs to the spread, and the
    // new layer is nested in it.
    LayerCreated(CreateLayer(cell, carpetType), cell->Position());
    report.EndAction();
}

} // namespace Core::GameShared
