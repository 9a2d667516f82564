/*
 * Holds the behaviour that boosters share: how one was set off, how many activations it has left,
 * and what it would hit. The trigger methods record the cause, StartActivation settles the count,
 * Step sends the collected cells to the chain resolver, and EndActivation tells whether another
 * round is due. The collecting helpers just fill an AffectedObjects, which lets previews and the
 * default Step use the same code.
 */
#include "core/mechanics/boosters/booster_component.h"

#include "core/board/config/damage_type.h"
#include "core/board/config/object_config.h"
#include "core/board/config/tile_descriptor.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

#include <algorithm>

namespace Core::GameShared {

void AffectedObjects::Clear() {
    tiles.Clear();
    layers.Clear();
    neighbors.Clear();
    cells.Clear();
}

void BoosterComponent::Init(GridObjectInstance* parent, Gamelogic* gamelogic) {
    GameComponent::Init(parent, gamelogic);
    // Reset leaves the activation type alone, so a new life has to clear it here.
    m_activationType = ActivationType::None;
    Reset();
}

void BoosterComponent::Reset() {
    m_match = nullptr;
    m_isTriggered = false;
    m_isActivating = false;
    m_isCharged = false;
    m_activatesAfterCascade = false;
    m_activationsLeft = 1;
    m_spreadsCarpetType = LayerType::None;
    // A value of -1 makes StartActivation use the owner's own objective value.
    m_comboObjectiveValue = -1;
}

// Shares ownership, so the match stays readable until Reset lets go of it.
void BoosterComponent::Matched(Gamelogic*, const std::shared_ptr<const MatchFinder::Match>& match) { m_match = match; }

void BoosterComponent::ActivatedByTap(Gamelogic*) { m_activationType = ActivationType::Tap; }

void BoosterComponent::ActivatedByBooster(Gamelogic* gamelogic, BoosterComponent*, BoosterActivationDirection) {
    m_activationType = ActivationType::None;
    // Further hits are not reported: a booster is charged once until Reset.
    if (m_isCharged) return;
    m_isCharged = true;
    gamelogic->GridActionHandler().BoosterCharged(m_parent->Id());
    gamelogic->GridActionHandler().EndAction();
}

void BoosterComponent::Combined(Gamelogic*, BoosterComponent* booster, bool) {
    m_activationType = ActivationType::SwapCombo;
    // The larger value wins, they are not added up: 1 combined with 3 gives 3 activations.
    m_comboObjectiveValue = std::max(m_parent->ObjectiveValue(), booster->Parent()->ComboAffectingObjectiveValue());
}

void BoosterComponent::SwapTriggeredWith(Gamelogic*, TileInstance*) { m_activationType = ActivationType::Swap; }

void BoosterComponent::ActivatedByGameplay(Gamelogic*) { m_activationType = ActivationType::None; }

void BoosterComponent::StartActivation(Gamelogic*) {
    int32_t activations = m_activationsLeft;
    // Read before the flag is set below. The first start fixes the count and later ones go on from
    // what is left: a value of 3 leaves 2, then 1, then 0. A value of 0 leaves -1, so the booster
    // still fires once.
    if (!m_isTriggered) {
        activations = m_comboObjectiveValue > 0 ? m_comboObjectiveValue : m_parent->ObjectiveValue();
    }
    m_isTriggered = true;
    m_isActivating = true;
    m_activationsLeft = activations - 1;
    // Not forced, so a stronger carpet type set earlier survives.
    if (Cell::HasCarpet(m_parent->Cell())) SetSpreadsCarpet(m_parent->Cell()->GetCarpetType());
}

bool BoosterComponent::Step(BoosterChainResolver* chainResolver) {
    AffectedObjects affected;
    GetAffectedObjects(chainResolver->Gamelogic(), affected);
    // Cells are all that is passed on; the resolver finds the tiles and layers in them itself as
    // it hits.
    chainResolver->DamageCells(this, affected.cells);
    return true;
}

bool BoosterComponent::EndActivation() {
    m_isActivating = false;
    // While activations remain, this makes the resolver's Add hold the booster back for a chain
    // that follows a cascade.
    m_activatesAfterCascade = WillActivateAgain();
    m_parent->SendMessage(MessageType::BoosterActivationEnded);
    return WillActivateAgain();
}

bool BoosterComponent::IsCluster() const {
    const BoosterType type = GetBoosterType();
    return type == BoosterType::ClusterSmall || type == BoosterType::ClusterLarge;
}

Point BoosterComponent::SpreadsCarpetOrigin() const {
    // With no origin set, the owner must have a position on the board.
    return m_spreadCarpetOrigin ? *m_spreadCarpetOrigin : m_parent->Position().value();
}

void BoosterComponent::SetSpreadsCarpet(LayerType carpetType, bool forceOverride) {
    // Forcing can also set None, which ends the spreading.
    m_spreadsCarpetType =
        forceOverride ? carpetType : Carpet::GetCarpetSpreadPrecedence(m_spreadsCarpetType, carpetType);
}

bool BoosterComponent::IsBoosterBlocker(Gamelogic* gamelogic, Cell* cell, const BoosterComponent* boosterToIgnore) {
    if (!cell || !cell->Exists() || !cell->Tile() || cell->LayerPreventsBoosterBlock()) return false;
    const TileInstance* tile = gamelogic->GridControl().ResolveTile(cell->Tile());
    if (!tile) return false;
    const bool isIgnored = boosterToIgnore && boosterToIgnore->Parent() == tile;
    // Ignoring a booster exempts its tile's own blocker component, not what the tile holds inside.
    if (!isIgnored && tile->GetComponent(ComponentType::BoosterBlocker)) return true;

    const GridObjectFactory& factory = gamelogic->GridControl().GridObjectFactory();
    for (auto inside = tile->Child(); inside; inside = inside->child) {
        // Contents are looked up by type in the configuration, at every depth of nesting.
        if (factory.GetTileConfig(inside->type).HasComponent(ComponentType::BoosterBlocker)) return true;
    }
    return false;
}

void BoosterComponent::DamageCell(Gamelogic* gamelogic, Cell* cell, AffectedObjects& affected, bool damageNeighbors,
                                  GenericList<TileInstance*>* hitTiles, MatchGroup damageGroup) {
    if (!cell || !cell->Exists()) return;
    GridControl& gridControl = gamelogic->GridControl();
    if (!affected.cells.Contains(cell)) affected.cells.Add(cell);

    bool hasBreakableTile = false;
    // The booster's own tile is left out and does not count as breakable, so the layer beneath it
    // can be collected.
    if (cell->Tile() && cell->Tile() != m_parent) {
        TileInstance* tile = gridControl.ResolveTile(cell->Tile());
        hasBreakableTile = tile && tile->IsBreakable();
        const bool wasHit = hitTiles && hitTiles->Contains(tile);
        if (!wasHit && !affected.tiles.Contains(cell->Tile())) affected.tiles.Add(cell->Tile());
    }

    // A breakable tile shields the layer: a hit is spent on the tile first.
    LayerInstance* topLayer = hasBreakableTile ? nullptr : cell->TopLayer();
    if (topLayer && !affected.layers.Contains(topLayer)) {
        const LayerInstance* mainLayer = gridControl.ResolveLayer(topLayer);
        // The component is looked for on the resolved layer, but the cell's own top layer is what
        // gets collected.
        if (mainLayer && !mainLayer->GetComponent(ComponentType::Reveal)) affected.layers.Add(topLayer);
    }

    if (damageNeighbors) {
        gridControl.FindBreakableNeighbors(cell, affected.neighbors, damageGroup, true, hitTiles);
        gridControl.Grid().FindBreakableNeighborLayers(*cell, affected.layers, DamageType::BoosterNeighbor);
    }
}

// Both ways from the origin, until something or the board's edge ends the line.
void BoosterComponent::DamageLine(Point origin, Point direction, int32_t distance, Gamelogic* gamelogic,
                                  AffectedObjects& affected, bool ignoreBoosterBlockers) {
    const Grid& grid = gamelogic->GridControl().Grid();
    const auto goesOn = [&](Point position, int32_t offset) {
        Cell* cell = grid.Get(position);
        DamageCell(gamelogic, cell, affected, false);
        // The cell is collected before this is asked, so a blocker is hit itself and ends the line
        // behind it. A negative distance is never reached, which leaves blockers and the board's
        // edge as limits.
        return offset != distance && (ignoreBoosterBlockers || !IsBoosterBlocker(gamelogic, cell, this));
    };
    // A distance of 0 or another blocker at the origin stops both sides at once.
    if (!goesOn(origin, 0)) return;
    for (const Point& step : {Point() - direction, direction}) {
        Point position = origin + step;
        // Gaps within the board are not collected, but the line runs on across them.
        for (int32_t offset = 1; grid.Get(position) && goesOn(position, offset); ++offset) position = position + step;
    }
}

void BoosterComponent::DamageHorizontal(int32_t xOrigin, int32_t y, int32_t distance, Gamelogic* gamelogic,
                                        AffectedObjects& affected, bool ignoreBoosterBlockers) {
    DamageLine({xOrigin, y}, {1, 0}, distance, gamelogic, affected, ignoreBoosterBlockers);
}

void BoosterComponent::DamageVertical(int32_t x, int32_t yOrigin, int32_t distance, Gamelogic* gamelogic,
                                      AffectedObjects& affected, bool ignoreBoosterBlockers) {
    // Lower rows come first: from y 3 with distance 1 the order is 3, 2, 4.
    DamageLine({x, yOrigin}, {0, 1}, distance, gamelogic, affected, ignoreBoosterBlockers);
}

} // namespace Core::GameShared
