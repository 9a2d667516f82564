/*
 * Runs boosters as one chain in counted steps. Boosters enter a queue through Add, Activate lets
 * those due at each step act, and RunBooster starts them, steps them and hands the finished ones
 * to FinishActivation. A booster's Step calls back into DamageCell or DamageCells, where hitting
 * another booster can add it to the same queue, so the chain grows while it runs. Boosters that
 * have to wait for a cascade go to the grid control's queue instead. Reports are nested, chain
 * around step around hit, so what is opened must be closed in that order.
 */
#include "core/mechanics/boosters/booster_chain_resolver.h"

#include "core/board/config/damage_type.h"
#include "core/board/config/match_config.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/score_control.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

namespace {

// Far more than any board needs. Delays come from settings, so a chain could otherwise last for ever.
constexpr int32_t MaxChainSteps = 10000;

// A hit that started at the hit cell itself, not at the booster.
bool SpreadsCarpetFromHitCell(BoosterType type) {
    return type == BoosterType::Butterfly || type == BoosterType::Lightning;
}

// Notes the item as hit; false when it was hit before.
template<class T> bool AddHit(GenericList<T*>* hits, T* item) {
    // Without a list the caller keeps no track, so the hit counts as new.
    if (!hits) return true;
    if (hits->Contains(item)) return false;
    hits->Add(item);
    return true;
}

} // namespace

// Until SetVerticalRange narrows it, the range is the whole board: a height of 9 gives rows 0 to
// 8.
BoosterChainResolver::BoosterChainResolver(GameShared::Gamelogic* gamelogic)
    : m_gamelogic(gamelogic), m_yMax(gamelogic->GridControl().Grid().Height() - 1) {}

void BoosterChainResolver::SetVerticalRange(int32_t yMin, int32_t yMax) {
    m_yMin = yMin;
    m_yMax = yMax;
}

void BoosterChainResolver::Add(BoosterComponent* booster, bool isPostCascade) {
    // A booster in the middle of its activation may be hit again by what it set off; it must not
    // start over.
    if (booster->IsActivating()) return;
    if (!booster->Parent()) throw Exception("Booster parent is null");
    // Both mismatches end up waiting. A booster with activations left has its flag set by
    // EndActivation, so adding it with isPostCascade false sends it to the later queue.
    if (booster->ActivatesAfterCascade() != isPostCascade) {
        TriggerBoosterAfterCascade(booster);
    } else {
        // It leaves the grid control's queues as it joins this one, so that it waits in one place.
        m_gamelogic->GridControl().RemoveBoosterFromQueues(booster);
        m_ActiveBoosters.Add(booster);
    }
    // Flag and event also go out for a booster that was just put off until after the cascade.
    booster->SetWillTrigger(true);
    m_gamelogic->EventManager().FireWithParameter(GameEventType::BoosterWillActivate, booster);
}

void BoosterChainResolver::TriggerBooster(BoosterComponent* booster) {
    if (!IsActiveBooster(booster)) Add(booster, false);
}

// Queues and nothing else: the will-trigger flag and the event are left to Add. FinishActivation
// comes here directly for repeated activations, so those are not announced that way again.
void BoosterChainResolver::TriggerBoosterAfterCascade(BoosterComponent* booster) {
    m_gamelogic->GridControl().QueuePostCascadeBooster(booster);
}

void BoosterChainResolver::Activate() {
    if (IsEmpty()) return;
    IGridActionHandler& report = m_gamelogic->GridActionHandler();
    // The chain is reported under its first booster, read before the steps begin to change the
    // queue.
    const BoosterComponent* first = m_ActiveBoosters.First();
    report.BoosterChain(first->GetBoosterType(), first->GetCombination());
    for (m_currentStep = 0; !IsEmpty(); ++m_currentStep) {
        // Steps 0 to 9999 may run; a chain that still holds boosters after them throws.
        if (m_currentStep == MaxChainSteps) throw Exception("Infinite stepping");
        m_ActiveBoosters.Step(m_currentStep);
        // Boosters that are set off in this step act from the next one on.
        const GenericList<BoosterComponent*> boosters = m_ActiveBoosters.GetActivatables();
        // The loop walks a list of its own, because RunBooster adds to the queue and removes from
        // it.
        for (BoosterComponent* booster : boosters) RunBooster(booster);
    }
    report.EndAction();
    // Reservations last for one chain; butterflies of the next may choose these cells again.
    m_reservedButterflyTargets.clear();
}

void BoosterChainResolver::RunBooster(BoosterComponent* booster) {
    IGridActionHandler& report = m_gamelogic->GridActionHandler();
    report.BoosterStep(booster->Parent()->Id(), m_currentStep);
    // Must come before StartActivation, which sets the triggered flag. A booster that fires again
    // after a cascade is still triggered but no longer activating, so it skips this event and
    // repeats the one below.
    if (!booster->IsTriggered()) {
        m_gamelogic->EventManager().FireWithParameter(GameEventType::BoosterTriggered, booster);
    }
    if (!booster->IsActivating()) {
        booster->StartActivation(m_gamelogic);
        m_gamelogic->EventManager().FireWithParameter(GameEventType::BoosterActivated, booster);
    }
    const bool isFinished = booster->Step(this);
    // Temporary protection covers the step of a single booster; the next one in the same round can
    // damage those tiles.
    m_gamelogic->GridControl().ClearTemporarilyIndestructible();
    if (isFinished) FinishActivation(booster);
    report.EndAction();
}

void BoosterChainResolver::FinishActivation(BoosterComponent* booster) {
    IGridActionHandler& report = m_gamelogic->GridActionHandler();
    // The cast is unchecked, so a booster that fires in a chain has to belong to a tile.
    auto* owner = static_cast<TileInstance*>(booster->Parent());
    m_ActiveBoosters.Remove(booster);
    // With activations left the owner stays on the board and waits for the cascade. It is
    // collected after the last one, unless the booster declines that.
    if (booster->EndActivation()) {
        TriggerBoosterAfterCascade(booster);
        report.BoosterWillActivateAgain(owner->Id());
        report.EndAction();
    } else if (booster->ShouldCollectAfterActivation()) {
        report.TileCollected(owner->Id(), 0, m_gamelogic->ScoreControl().TotalScore());
        m_gamelogic->EventManager().FireWithParameter(GameEventType::TileCollected, owner);
        report.EndAction();
        // Disposal comes last, as the report and the event still use the owner.
        m_gamelogic->GridControl().AddToDisposedTiles(owner);
    }
}

bool BoosterChainResolver::DamageCell(BoosterComponent* booster, Cell* cell, const BoosterHitOptions& options) {
    // Null is accepted, so callers can pass on a lookup that found no cell. Cells turned away here
    // or below open no report and count as not blocking.
    if (!cell || cell->Y() < m_yMin || cell->Y() > m_yMax) return false;
    if (!cell->Exists() && !cell->HasLayer()) return false;

    // Asked before any damage, since the hit may remove the very tile that blocks.
    const bool isBlocker = BoosterComponent::IsBoosterBlocker(m_gamelogic, cell, booster);
    m_gamelogic->GridActionHandler().BoosterHit(booster->Parent()->Id(), booster->GetBoosterType(), cell->Position());
    // A repeated hit on a listed cell is still reported and still reaches the neighbours, but
    // spares tile, walls, layer and carpet.
    if (AddHit(options.damagedCells, cell)) {
        // The tile goes first, because what was hit there decides whether layer and carpet are
        // reached.
        const TileHit hit = HitTile(booster, cell, options);
        m_gamelogic->GridControl().DamageWallsAroundCell(cell, booster, MatchConfig::Direction::AnyDirection);
        HitLayer(booster, cell, hit.tile, options);
        if (!hit.preventsCarpetSpread) SpreadCarpet(booster, cell, options);
    }
    if (options.neighborsToDamage) DamageNeighbors(cell, *options.neighborsToDamage, options.damageGroup);
    if (!options.leaveActionOpen) m_gamelogic->GridActionHandler().EndAction();
    return isBlocker;
}

BoosterChainResolver::TileHit BoosterChainResolver::HitTile(BoosterComponent* booster, Cell* cell,
                                                            const BoosterHitOptions& options) {
    if (!cell->Tile() || !cell->CanHitTileDirectly()) return {};
    GridControl& gridControl = m_gamelogic->GridControl();
    TileInstance* tile = gridControl.ResolveTile(cell->Tile());
    if (!tile) return {};

    // Decides what is noted as hit. If four cells hold separate tiles that resolve to the same
    // one, it is damaged once when this is true and up to four times when it is false.
    const bool hitsWhole = cell->Tile()->Tile()->AlwaysHitReferencedInstance();
    const bool isProtected = tile->isSpawning || tile->temporarilyIndestructible;
    // Protection is tested first, so a protected tile does not join the list and can still be hit
    // later in the activation.
    if (isProtected || !AddHit(options.damagedTiles, hitsWhole ? tile : cell->Tile())) {
        return {tile, hitsWhole && PreventsCarpetSpread(tile)};
    }

    if (auto* other = tile->GetComponent<BoosterComponent>()) {
        // The booster's own tile and boosters that have already fired take no damage, yet let the
        // carpet through.
        if (other == booster || other->IsTriggered()) return {tile, false};
        if (other->CanBeActivatedByBooster()) {
            other->ActivatedByBooster(m_gamelogic, booster, options.direction);
            if (options.chainBoosters) {
                TriggerBooster(other);
            } else {
                gridControl.QueueBooster(other);
            }
            return {tile, false};
        }
    }

    // Asked before the damage, because the answer depends on the hit points left.
    const bool preventsCarpetSpread = PreventsCarpetSpread(tile);
    tile->OnHitByBooster(m_gamelogic, booster);
    gridControl.DamageTile(tile, {.damageGroup = options.damageGroup});
    return {tile, preventsCarpetSpread};
}

void BoosterChainResolver::HitLayer(BoosterComponent* booster, Cell* cell, TileInstance* hitTile,
                                    const BoosterHitOptions& options) {
    GridControl& gridControl = m_gamelogic->GridControl();
    if (!cell->HasLayer() || !gridControl.CanDamageLayerThroughTile(hitTile)) return;
    const GenericList<LayerInstance*> noLayers;
    const GenericList<LayerInstance*>& damagedLayers = options.damagedLayers ? *options.damagedLayers : noLayers;
    // Layers already damaged are passed along so that the search can leave them out, which matters
    // when several cells lead to the same layer.
    LayerInstance* layer = hitTile ? gridControl.FindBreakableLayerInTile(hitTile, damagedLayers, DamageType::Booster)
                                   : gridControl.FindBreakableLayerInCell(cell, damagedLayers, DamageType::Booster);
    if (!layer) return;
    layer->OnHitByBooster(m_gamelogic, booster);
    gridControl.DamageLayer(layer, true, options.damageGroup);
    if (options.damagedLayers) options.damagedLayers->Add(layer);
}

void BoosterChainResolver::SpreadCarpet(const BoosterComponent* booster, Cell* cell, const BoosterHitOptions& options) {
    LayerType carpetType = booster->SpreadsCarpetType();
    if (carpetType == LayerType::None && options.carpetSpreadCells) {
        carpetType = Carpet::GetCarpetSpreadPrecedence(*cell, *options.carpetSpreadCells);
    }
    if (carpetType == LayerType::None) return;
    // Butterfly and lightning hits start the carpet at the cell they hit; for other boosters it
    // comes from SpreadsCarpetOrigin.
    const Point origin =
        SpreadsCarpetFromHitCell(booster->GetBoosterType()) ? cell->Position() : booster->SpreadsCarpetOrigin();
    m_gamelogic->GridControl().SpreadCarpet(CarpetSpread{origin, cell, carpetType});
}

void BoosterChainResolver::DamageCells(BoosterComponent* booster, const GenericList<Cell*>& cells,
                                       const BoosterHitOptions& options) {
    GenericList<Cell*> damagedCells;
    GenericList<TileInstance*> damagedTiles;
    GenericList<LayerInstance*> damagedLayers;
    // The caller's options apply except for the three lists and the open action, which are
    // replaced. Hits are therefore counted once per call, not across calls.
    BoosterHitOptions once = options;
    once.leaveActionOpen = false;
    once.damagedCells = &damagedCells;
    once.damagedTiles = &damagedTiles;
    once.damagedLayers = &damagedLayers;
    for (int32_t i = 0; i < cells.Count(); ++i) DamageCell(booster, cells[i], once);
}

void BoosterChainResolver::DamageNeighbors(Cell* cell, GenericList<TileInstance*>& neighborsToDamage,
                                           MatchGroup damageGroup) {
    const Grid& grid = m_gamelogic->GridControl().Grid();
    for (const Point step : {Point(-1, 0), Point(1, 0), Point(0, 1), Point(0, -1)}) {
        DamageNeighbor(grid.Get(cell->Position() + step), neighborsToDamage, damageGroup);
    }
}

void BoosterChainResolver::DamageNeighbor(Cell* neighborCell, GenericList<TileInstance*>& neighborsToDamage,
                                          MatchGroup damageGroup) {
    if (!neighborCell || !neighborCell->Tile()) return;
    TileInstance* tile = neighborCell->Tile();
    // Remove succeeds just for a tile on the list, so it both filters and prevents a second hit
    // from another cell.
    if (neighborsToDamage.Remove(tile)) m_gamelogic->GridControl().DamageTile(tile, {.damageGroup = damageGroup});
}

bool BoosterChainResolver::PreventsCarpetSpread(const TileInstance* tile) {
    if (!tile->PreventsLayerDamage()) return false;
    // A last hit frees what is inside a chain or rope, so the carpet comes along with it.
    const bool isThinFrame = tile->Type() == TileType::Chain || tile->Type() == TileType::Rope;
    // A chain with 2 hit points holds the carpet back, one with 1 does not. Other tiles that
    // prevent layer damage hold it back even at 1.
    return !isThinFrame || tile->HitPoints() > 1;
}

} // namespace Core::GameShared
