/*
 * Picks a colour and strikes the tiles that carry it in one go, or first turns them into other
 * boosters. A tap, a swap or a combination fixes the colour in m_groups; if none did, Step picks
 * one. After the hit delay Step collects the targets through GetAffectedObjects, hits its own
 * cell, lets PlaceBoosters take its share of the list and leaves the rest to HitCells. A lollipop
 * runs through the same Step with its own way of collecting and hitting. What it was combined
 * with, kept in m_replacementBooster, decides which of these paths is taken.
 */
#include "core/mechanics/boosters/booster_lightning_component.h"

#include "core/board/config/static_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/mechanics/boosters/activation_delay.h"
#include "core/mechanics/boosters/booster_butterfly_component.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/mechanics/boosters/booster_spawning.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

#include <algorithm>

namespace Core::GameShared {

BoosterCombinations BoosterLightningComponent::GetCombination() const {
    return m_isTriggered ? BoosterCombinations::None : GetInitialCombination();
}

BoosterCombinations BoosterLightningComponent::GetInitialCombination() const {
    switch (m_replacementBooster) {
    case BoosterType::LineCleaner:
        return BoosterCombinations::LightningLineClear;
    case BoosterType::Bomb:
        return BoosterCombinations::LightningBomb;
    case BoosterType::Lightning:
        return BoosterCombinations::LightningDouble;
    case BoosterType::Butterfly:
        return BoosterCombinations::LightningButterfly;
    default:
        return BoosterCombinations::None;
    }
}

void BoosterLightningComponent::SetInstanceConfig(const CoreConfiguration&, const PrimitiveHashtable& config) {
    m_bombLineCleanerSpawnCap = config.GetCount("bombLineCleanerSpawnCap");
    m_hitDelay = config.GetSteps(HIT_DELAY_STEPS_CONFIG);
}

void BoosterLightningComponent::OnCreated(Gamelogic* gamelogic) {
    // Nobody needs the number any more, but every later draw of the level counts on this one.
    if (gamelogic) gamelogic->Random().Next();
}

void BoosterLightningComponent::ActivatedByTap(Gamelogic* gamelogic) {
    BoosterComponent::ActivatedByTap(gamelogic);
    // RandomizeGroup adds to the list and does not replace it, so an earlier colour has to go
    // first.
    m_groups.Clear();
    RandomizeGroup(gamelogic);
}

void BoosterLightningComponent::ActivatedByBooster(Gamelogic* gamelogic, BoosterComponent* booster,
                                                   BoosterActivationDirection direction) {
    BoosterComponent::ActivatedByBooster(gamelogic, booster, direction);
    // No colour is picked here. If m_groups is still empty when the strike falls, Step picks one
    // from the board as it stands by then.
    m_activatesAfterCascade = true;
}

void BoosterLightningComponent::Combined(Gamelogic* gamelogic, BoosterComponent* booster, bool isSelected) {
    BoosterComponent::Combined(gamelogic, booster, isSelected);
    if (!gamelogic->StaticConfiguration().useBoosterCombos) return;
    // Has to be set before RandomizeGroup runs, because IsColorCandidate reads it to decide which
    // tiles count.
    m_replacementBooster = booster->GetBoosterType();
    // Of two lightnings only the selected one strikes, and beside a lollipop this one yields in
    // either role. Without effect it collects no targets, though Step still hits its own cell.
    m_noEffect = m_replacementBooster == BoosterType::Lollipop ||
                 (m_replacementBooster == BoosterType::Lightning && !isSelected);
    m_groups.Clear();
    RandomizeGroup(gamelogic);
}

void BoosterLightningComponent::SwapTriggeredWith(Gamelogic* gamelogic, TileInstance* tile) {
    BoosterComponent::SwapTriggeredWith(gamelogic, tile);
    // A colour that is already chosen wins over that of the swapped tile.
    if (!m_groups.IsEmpty()) return;
    if (tile && tile->Group() != MatchGroup::None) {
        m_groups.Add(tile->Group());
    } else {
        RandomizeGroup(gamelogic);
    }
}

// Counts colours over the visible rows and picks among those with the highest count. With 7 red, 7
// blue and 4 green tiles, highest is 7, leaders holds red and blue in the order they were met, and
// the index drawn is 0 or 1. Both ways out add a colour, so m_groups is not empty afterwards.
void BoosterLightningComponent::RandomizeGroup(Gamelogic* gamelogic) {
    struct GroupCount {
        MatchGroup group;
        int32_t count;
    };
    GenericList<GroupCount> counts; // in the order in which the colours were met
    int32_t highest = 0;
    const GridControl& gridControl = gamelogic->GridControl();
    const Grid& grid = gridControl.Grid();
    for (int32_t y = gridControl.VisibleGridMinY(); y <= gridControl.VisibleGridMaxY(); ++y) {
        for (int32_t x = 0; x < grid.Width(); ++x) {
            const Cell* cell = grid.Get(x, y);
            if (!cell || !cell->Tile() || !IsColorCandidate(*cell->Tile())) continue;
            const MatchGroup group = gridControl.GetUnderlyingGroup(*cell->Tile());
            if (group == MatchGroup::None || group == MatchGroup::MultiColor) continue;
            int32_t index = counts.FindIndex([&](const GroupCount& count) { return count.group == group; });
            if (index < 0) {
                index = counts.Count();
                counts.Add({group, 0});
            }
            highest = std::max(highest, ++counts[index].count);
        }
    }
    if (counts.IsEmpty()) {
        m_groups.Add(gridControl.GridObjectFactory().GetRandomAllowedMatchGroup());
        return;
    }
    const GenericList<GroupCount> leaders =
        counts.FindAll([&](const GroupCount& count) { return count.count == highest; });
    // A separate generator started from the game's seed leaves the game's own sequence untouched,
    // and the same board with the same seed gives the same colour.
    GameRandom tieBreak(gamelogic->Random().GetSeed());
    m_groups.Add(leaders[tieBreak.Range(0, leaders.Count())].group);
}

// With another booster, only what can become one counts.
bool BoosterLightningComponent::IsColorCandidate(const TileInstance& tile) const {
    if (tile.temporarilyIndestructible || !tile.Tile()->CanBeMatched()) return false;
    if (m_replacementBooster == BoosterType::None || m_replacementBooster == BoosterType::Lightning) return true;
    return tile.Tile()->IsMovableDuringMatch() && !tile.IsBooster();
}

void BoosterLightningComponent::GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) {
    if (m_noEffect) return;
    const Grid& grid = gamelogic->GridControl().Grid();
    const MatchGroup damageGroup = DamageGroup();
    // When everything is struck, the scan below reaches its own cell as well, so it is not added
    // here.
    if (!StrikesEverything()) DamageCell(gamelogic, m_parent->Cell(), affected, false);
    GenericList<TileInstance*> hitTiles;
    for (int32_t x = 0; x < grid.Width(); ++x) {
        for (int32_t y = 0; y < grid.Height(); ++y) {
            Cell* cell = grid.Get(x, y);
            if (!AffectsCell(cell)) continue;
            // The first test also guards the second: when everything is struck the cell may be
            // empty, while for a colour AffectsCell has already made sure of a tile.
            const bool damageNeighbors = !StrikesEverything() && cell->Tile()->IsRegularMatchable();
            DamageCell(gamelogic, cell, affected, damageNeighbors, &hitTiles, damageGroup);
        }
    }
}

bool BoosterLightningComponent::AffectsCell(const Cell* cell) const {
    if (!cell || !cell->Exists()) return false;
    return StrikesEverything() || (cell->Tile() && AffectsTile(*cell->Tile()));
}

bool BoosterLightningComponent::AffectsTile(const TileInstance& tile) const {
    if (tile.temporarilyIndestructible) return false;
    if (StrikesEverything()) return true;
    // The list can hold two colours, as BoosterLollipopComponent::Combined adds one to the colour
    // picked before; a tile of either is struck.
    return tile.Tile()->CanBeMatched() && !tile.IsTargetingPrevented() && m_groups.Contains(tile.Group());
}

// Undoes what an activation or a combination has set. The spawn cap and the hit delay come from
// the config and stay.
void BoosterLightningComponent::Reset() {
    BoosterComponent::Reset();
    m_groups.Clear();
    m_replacementBooster = BoosterType::None;
    m_noEffect = false;
    m_activationStep = 0;
}

void BoosterLightningComponent::StartActivation(Gamelogic* gamelogic) {
    BoosterComponent::StartActivation(gamelogic);
    m_activationStep = 0;
}

// Returns false while it waits and true in the one call that strikes. With a hit delay of 3, three
// calls only count up and the fourth does the whole strike.
bool BoosterLightningComponent::Step(BoosterChainResolver* chainResolver) {
    if (m_activationStep < m_hitDelay) {
        ++m_activationStep;
        return false;
    }
    Gamelogic* gamelogic = chainResolver->Gamelogic();
    if (m_groups.IsEmpty()) RandomizeGroup(gamelogic);
    AffectedObjects affected;
    // Targets are collected before anything is hit, because the choice depends on the tiles that
    // stand on the board and the hits below change them.
    GetAffectedObjects(gamelogic, affected);
    const MatchGroup damageGroup = DamageGroup();
    chainResolver->DamageCell(this, m_parent->Cell());
    if (PlacesBoosters()) {
        PlaceBoosters(*chainResolver, affected.cells, affected.neighbors, damageGroup);
    } else {
        // Leaves out cells whose booster is already triggered or active in the chain. Cells
        // without a booster stay in.
        affected.cells = affected.cells.FindAll([&](const Cell* cell) {
            const TileInstance* tile = gamelogic->GridControl().ResolveTile(cell->Tile());
            auto* booster = tile ? tile->GetComponent<BoosterComponent>() : nullptr;
            return !booster || !(booster->IsTriggered() || chainResolver->IsActiveBooster(booster));
        });
    }
    HitCells(*chainResolver, affected.cells, affected.neighbors, affected.layers, damageGroup);
    // Cleared only now, since SpawnedBoosterGroup reads the first colour while boosters are being
    // placed.
    m_groups.Clear();
    return true;
}

void BoosterLightningComponent::HitCells(BoosterChainResolver& chainResolver, const GenericList<Cell*>& affectedCells,
                                         GenericList<TileInstance*>& neighborsToDamage,
                                         const GenericList<LayerInstance*>& affectedLayers, MatchGroup damageGroup) {
    chainResolver.DamageCells(
        this, affectedCells,
        {.neighborsToDamage = &neighborsToDamage, .chainBoosters = false, .damageGroup = damageGroup});
    for (LayerInstance* layer : affectedLayers) {
        const bool isGone = layer->Id() < 0; // with the larger layer that it was a part of
        // A layer on a struck cell is passed over, as that cell has just had its hit.
        if (isGone || affectedCells.Contains(layer->Cell())) continue;
        chainResolver.Gamelogic()->GridControl().DamageLayer(layer, true);
    }
}

MatchGroup BoosterLightningComponent::SpawnedBoosterGroup() const { return m_groups[0]; }

bool BoosterLightningComponent::StrikesEverything() const {
    return m_replacementBooster == BoosterType::Lightning || m_replacementBooster == BoosterType::Lollipop;
}

// GetBoosterType is virtual, so the answer depends on the class: a lollipop combined with a
// lightning takes the placing path, while two lightnings or two lollipops do not.
bool BoosterLightningComponent::PlacesBoosters() const {
    return m_replacementBooster != BoosterType::None && m_replacementBooster != GetBoosterType();
}

MatchGroup BoosterLightningComponent::DamageGroup() const {
    const bool hasGroup = m_replacementBooster != GetBoosterType() && !m_groups.IsEmpty();
    return hasGroup ? m_groups[0] : MatchGroup::None;
}

void BoosterLightningComponent::PlaceBoosters(BoosterChainResolver& chainResolver, GenericList<Cell*>& targets,
                                              GenericList<TileInstance*>& neighborsToDamage, MatchGroup damageGroup) {
    Gamelogic& gamelogic = *chainResolver.Gamelogic();
    const bool isCapped = m_bombLineCleanerSpawnCap > 0 && (m_replacementBooster == BoosterType::LineCleaner ||
                                                            m_replacementBooster == BoosterType::Bomb);
    const GenericList<Cell*> spawnCells =
        isCapped ? DrawSpawnCells(gamelogic.Random(), targets) : TakeSpawnCells(targets);
    GenericList<LayerInstance*> damagedLayers;
    for (Cell* cell : spawnCells) {
        if (gamelogic.GridControl().IsOffScreen(cell->Position())) continue;
        // The action stays open after the hit so that the new booster belongs to it; EndAction
        // below closes it, whether or not something was spawned.
        chainResolver.DamageCell(this, cell,
                                 {.neighborsToDamage = &neighborsToDamage,
                                  .leaveActionOpen = true,
                                  .damagedLayers = &damagedLayers,
                                  .damageGroup = damageGroup});
        if (!cell->Tile()) SpawnBooster(gamelogic, cell); // the hit may have opened a reward, which takes free cells
        gamelogic.GridActionHandler().EndAction();
    }
}

// Splits the targets without a random draw. From A, B, C, D, where A and C can take a booster, it
// returns A, C and leaves D, B: the rest is hit in reverse order.
GenericList<Cell*> BoosterLightningComponent::TakeSpawnCells(GenericList<Cell*>& targets) const {
    GenericList<Cell*> spawnCells;
    GenericList<Cell*> others;
    for (Cell* cell : targets) {
        const bool canSpawn = !cell->Tile() || (cell->Tile()->IsRegularMatchable() && cell->CanHitTileDirectly());
        (canSpawn ? spawnCells : others).Add(cell);
    }
    others.Reverse();
    targets = std::move(others);
    return spawnCells;
}

// Draws targets until the cap is reached or none are left. Unsuitable cells do not count towards
// the cap and go back to the end of the targets. With a cap of 2 and targets A, B, C, drawing B (a
// booster), then A, then C returns A, C and leaves B, at the cost of three draws from the game's
// generator.
GenericList<Cell*> BoosterLightningComponent::DrawSpawnCells(GameRandom& random, GenericList<Cell*>& targets) const {
    GenericList<Cell*> spawnCells;
    GenericList<Cell*> others;
    while (spawnCells.Count() < m_bombLineCleanerSpawnCap && !targets.IsEmpty()) {
        const int32_t drawn = random.Range(0, targets.Count());
        Cell* cell = targets[drawn];
        targets.RemoveAt(drawn);
        const TileInstance* tile = cell->Tile();
        const bool canSpawn =
            tile && tile->Tile()->IsMovableDuringMatch() && !tile->IsBooster() && cell->CanHitTileDirectly();
        (canSpawn ? spawnCells : others).Add(cell);
    }
    targets.AddRange(others);
    return spawnCells;
}

void BoosterLightningComponent::SpawnBooster(Gamelogic& gamelogic, Cell* cell) {
    const TileType type = DrawSpawnedTileType(gamelogic.Random());
    // A lollipop combined with a lightning ends here for each free cell: the cell has had its hit
    // and stays without a booster.
    if (type == TileType::None) return;
    GridControl& gridControl = gamelogic.GridControl();
    TileInstance* tile = SpawnBoosterTile(gridControl, cell, type, SpawnedBoosterGroup());
    // The carpet type and the butterfly's link to this lightning are handed over first, because
    // destroying the tile is what sets the new booster off.
    if (auto* booster = tile->GetComponent<BoosterComponent>()) booster->SetSpreadsCarpet(m_spreadsCarpetType);
    if (auto* butterfly = tile->GetComponent<BoosterButterflyComponent>()) butterfly->SpawnedByLightning(*this);
    if (!tile->IsDestroyed()) gridControl.DestroyTile(tile, true);
    tile->temporarilyIndestructible = false; // other boosters may still hit it while it waits
}

TileType BoosterLightningComponent::DrawSpawnedTileType(GameRandom& random) const {
    switch (m_replacementBooster) {
    case BoosterType::LineCleaner:
        // The direction is drawn anew for each cell, 0 for horizontal and 1 for vertical. The
        // other kinds use no draw.
        return random.Range(0, 2) == 0 ? TileType::BoosterLineCleanerHorizontal : TileType::BoosterLineCleanerVertical;
    case BoosterType::Bomb:
        return TileType::BoosterBomb;
    case BoosterType::Cross:
        return TileType::BoosterCross;
    case BoosterType::Butterfly:
        return TileType::BoosterButterfly;
    default:
        return TileType::None;
    }
}

void BoosterLollipopComponent::Combined(Gamelogic* gamelogic, BoosterComponent* booster, bool isSelected) {
    BoosterLightningComponent::Combined(gamelogic, booster, isSelected);
    if (!gamelogic->StaticConfiguration().useBoosterCombos) return;
    // Overrides the base class, which would silence a lollipop beside any other lollipop and an
    // unselected one beside a lightning. Here only the unselected one of two lollipops yields.
    m_noEffect = m_replacementBooster == BoosterType::Lollipop && !isSelected;
    // Goes behind the colour that the base class has just picked. If the other booster has no
    // colour, the None added here makes GetAffectedObjects replace the whole list with the
    // lollipop's own colour.
    if (!StrikesEverything()) m_groups.Add(static_cast<const TileInstance*>(booster->Parent())->Group());
}

void BoosterLollipopComponent::GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) {
    const GenericList<MatchGroup> groups = m_groups;
    if (m_groups.IsEmpty() || m_groups.Contains(MatchGroup::None)) m_groups = {SpawnedBoosterGroup()};
    BoosterLightningComponent::GetAffectedObjects(gamelogic, affected);
    // During an activation the replaced list has to stay, since Step reads the damage colour from
    // it afterwards.
    if (!m_isActivating) m_groups = groups; // only a preview
    affected.cells = affected.cells.FindAll(
        [](const Cell* cell) { return !cell->Tile() || cell->Tile()->Type() != TileType::BoosterLollipop; });
}

// Coloured tiles stay: in their cells, and in empty ones, only the next layer takes a hit, each
// cell in an action of its own. Tiles without a colour get an ordinary hit, all together at the
// end.
void BoosterLollipopComponent::HitCells(BoosterChainResolver& chainResolver, const GenericList<Cell*>& affectedCells,
                                        GenericList<TileInstance*>& neighborsToDamage,
                                        const GenericList<LayerInstance*>&, MatchGroup) {
    Gamelogic& gamelogic = *chainResolver.Gamelogic();
    GenericList<Cell*> colorlessCells;
    for (Cell* cell : affectedCells) {
        if (cell->Tile() && cell->Tile()->Group() == MatchGroup::None) {
            colorlessCells.Add(cell);
            continue;
        }
        gamelogic.GridActionHandler().BoosterHit(m_parent->Id(), GetBoosterType(), cell->Position());
        if (cell->HasLayer()) gamelogic.GridControl().DamageLayer(cell->NextHitReceivingLayer(), true);
        gamelogic.GridActionHandler().EndAction();
    }
    chainResolver.DamageCells(this, colorlessCells, {.neighborsToDamage = &neighborsToDamage, .chainBoosters = false});
}

MatchGroup BoosterLollipopComponent::SpawnedBoosterGroup() const {
    return static_cast<const TileInstance*>(m_parent)->Group();
}

} // namespace Core::GameShared
