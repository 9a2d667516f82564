/*
 * Turns a found match into changes on the board: points, carpet, damage around it, removed tiles
 * and perhaps one new tile. CollectMatch fixes the order of these steps. The cells for the carpet
 * are chosen before damage can open more of them, and the new tile comes last because it needs a
 * cell that the match has emptied. A match keeps its tiles and cells in parallel lists, so one
 * index gives a tile and its cell.
 */
#include "core/board/config/damage_type.h"
#include "core/board/config/static_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/score_control.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

// What a match takes from the board, and what it leaves there.

namespace {

// Pieces of larger layers go before main layers. Never answers 0.
int32_t LayerDamageOrderCompare(const LayerInstance* a, const LayerInstance* b) {
    // Pieces sort to the front and main layers to the back. DamageAroundMatch takes from the back,
    // so a main layer is hit before its pieces.
    return a->Reference() >= 0 && b->Reference() < 0 ? -1 : 1;
}

// The number that most of the cells share, the smallest one of several; their average when all are different.
template<class Coordinate> int32_t FindCentre(const GenericList<Cell*>& cells, const Coordinate& coordinate) {
    // Needs at least one cell, as the average divides by the count. Columns 2, 2, 2, 3, 4 give 2,
    // which three cells share; columns 3, 4, 5 give 12 / 3 = 4.
    int32_t centre = 0;
    int32_t mostCells = 0;
    int32_t sum = 0;
    for (const Cell* cell : cells) {
        const int32_t value = coordinate(*cell);
        int32_t count = 0;
        for (const Cell* other : cells) count += coordinate(*other) == value;
        if (count > mostCells || (count == mostCells && value < centre)) {
            centre = value;
            mostCells = count;
        }
        sum += value;
    }
    return mostCells > 1 ? centre : sum / cells.Count();
}

// For AnyDirection, SpawnMatchTile accepts only entries that are set to AnyDirection themselves.
// Shorter matches are judged by their first two cells, so two must be there.
MatchConfig::Direction DirectionOf(const MatchFinder::Match& match) {
    if (match.Cells().Count() >= 5) return MatchConfig::Direction::AnyDirection;
    return match.Cells()[0]->Y() != match.Cells()[1]->Y() ? MatchConfig::Direction::Vertical
                                                          : MatchConfig::Direction::Horizontal;
}

CarpetSpread FindCarpetUnder(const MatchFinder::Match& match) {
    CarpetSpread carpet;
    for (int32_t i = 0; i < match.Tiles().Count(); ++i) {
        if (!match.Tiles()[i]->Tile()->MatchCanSpreadCarpetFromUnderneath()) continue;
        const LayerType found = match.Cells()[i]->GetCarpetType();
        // A carpet takes over only if the precedence rule picks it over the one held so far. The
        // target stays null here; CollectMatch fills it in for each cell.
        if (found == LayerType::None || Carpet::GetCarpetSpreadPrecedence(carpet.carpetType, found) != found) continue;
        carpet = {match.Cells()[i]->Position(), nullptr, found};
    }
    return carpet;
}

} // namespace

void GridControl::CollectMatch(const std::shared_ptr<const MatchFinder::Match>& match) {
    // Boosters do their damage when they fire.
    const bool isRealMatch = match->Type() != MatchType::BoosterCombo && match->Type() != MatchType::BoosterTrigger;
    ScoreControl& scoreControl = m_gamelogic.ScoreControl();
    const int64_t score = isRealMatch ? scoreControl.AddMatchScore(*match) : 0;
    m_gamelogic.GridActionHandler().MatchCollected(match->TileIds(), match->Type(), score, scoreControl.TotalScore());

    // The strongest carpet under the match will cover all of it that is open now.
    const CarpetSpread carpet = FindCarpetUnder(*match);
    GenericList<Cell*> carpetCells;
    for (int32_t i = 0; i < match->Tiles().Count() && carpet.carpetType != LayerType::None; ++i) {
        if (!BoosterChainResolver::PreventsCarpetSpread(match->Tiles()[i])) carpetCells.Add(match->Cells()[i]);
    }
    if (isRealMatch) DamageAroundMatch(*match);
    for (Cell* cell : carpetCells) SpreadCarpet(CarpetSpread{carpet.spreadOrigin, cell, carpet.carpetType});
    for (TileInstance* tile : match->Tiles()) {
        if (tile->IsBooster()) CollectMatchedTile(tile, carpet.carpetType);
    }
    for (TileInstance* tile : match->Tiles()) {
        if (!tile->IsBooster()) CollectMatchedTile(tile, carpet.carpetType);
    }

    m_gamelogic.EventManager().FireWithParameter(GameEventType::MatchCollected, match.get());
    SpawnMatchTile(*match);
    m_gamelogic.GridActionHandler().EndAction();
}

// Gathers what is to be hit before it hits anything, so that early damage can't change what is
// found. Layers are hit first, then the neighbouring tiles.
void GridControl::DamageAroundMatch(const MatchFinder::Match& match) {
    GenericList<TileInstance*> neighbors;
    GenericList<LayerInstance*> layers;
    for (int32_t i = 0; i < match.Tiles().Count(); ++i) {
        if (match.Tiles()[i]->Tile()->DamagesNeighborsOnMatch()) {
            FindBreakableNeighbors(match.Cells()[i], neighbors, layers, match.MatchGroup());
        }
    }
    for (TileInstance* tile : match.Tiles()) {
        if (LayerInstance* layer = FindBreakableLayerInTile(tile, layers, DamageType::Match)) layers.Add(layer);
    }
    // Backwards, since RemoveAt shifts the later entries. A neighbour that can't be hit directly
    // leaves the list, and a layer in its cell takes the hit instead.
    for (int32_t i = neighbors.Count() - 1; i >= 0; --i) {
        Cell* cell = neighbors[i]->Cell();
        if (cell->CanHitTileDirectly()) continue;
        neighbors.RemoveAt(i);
        if (LayerInstance* layer = FindBreakableLayerInCell(cell, layers, DamageType::Match)) layers.Add(layer);
    }

    // A hit can change which layers are parts of another, so the order is found anew for each.
    while (!layers.IsEmpty()) {
        layers.Sort(&LayerDamageOrderCompare);
        DamageLayer(layers[layers.Count() - 1], true, match.MatchGroup());
        layers.RemoveAt(layers.Count() - 1);
        for (int32_t i = layers.Count() - 1; i >= 0; --i) {
            if (layers[i]->Id() < 0) layers.RemoveAt(i); // a piece of a larger layer that has just broken
        }
    }

    // Several neighbours can stand for one referenced tile. If three of them resolve to the same
    // instance, it still takes one hit.
    GenericList<TileInstance*> hitTiles;
    for (TileInstance* neighbor : neighbors) {
        TileInstance* tile = neighbor->Tile()->AlwaysHitReferencedInstance() ? ResolveTile(neighbor) : neighbor;
        if (tile && !hitTiles.Contains(tile)) hitTiles.Add(tile);
    }
    DamageTiles(hitTiles, true, match.MatchGroup());
}

void GridControl::CollectMatchedTile(TileInstance* tile, LayerType carpet) {
    tile->temporarilyIndestructible = false;
    // At 2 hit points or more the tile takes a hit without score instead of being destroyed; at 1
    // it goes.
    if (tile->HitPoints() >= 2) {
        DamageTile(tile, {.giveScore = false});
        return;
    }
    auto* booster = tile->GetComponent<BoosterComponent>();
    // A carpet set earlier stays, such as the one that TriggerSwappedTile or CombineBoosters took
    // from the swap.
    if (booster && !booster->SpreadsCarpet()) booster->SetSpreadsCarpet(carpet);
    DestroyTile(tile, false);
}

void GridControl::SpawnMatchTile(const MatchFinder::Match& match) {
    if (match.Tiles().Count() < 2) return;
    const MatchConfig::Direction direction = DirectionOf(match);
    const GenericList<MatchConfig>& configs = m_gamelogic.StaticConfiguration().matches;
    // The first fitting entry wins, so for one match type an entry with a set direction must stand
    // before an AnyDirection entry, or it is never reached.
    const int32_t index = configs.FindIndex([&](const MatchConfig& config) {
        return config.matchType == match.Type() &&
               (config.swipeDirection == MatchConfig::Direction::AnyDirection || config.swipeDirection == direction);
    });
    if (index < 0 || configs[index].tileToCreate == TileType::None) return;
    Cell* cell = FindCellForMatchTile(match);
    if (!cell) return;

    TileInstance* tile = CreateTile(cell, configs[index].tileToCreate);
    tile->temporarilyIndestructible = true;
    // The group has to be set before GroupedTile() is read for TileAdded, or the tile would be
    // announced without it.
    if (tile->Tile()->CanChangeGroup()) tile->SetGroup(match.MatchGroup());
    TileAdded(*tile->GroupedTile());
    TileCreated(tile, cell->Position());
    tile->isSpawning = true;
    tile->OnSpawnedFromMatch(&m_gamelogic, match);
    m_spawnedMatchTiles.Add(tile);
}

// As near as possible to where the player moved a tile, else to the middle of the match.
Cell* GridControl::FindCellForMatchTile(const MatchFinder::Match& match) const {
    // CollectMatch has already collected these tiles, so their instances must still be readable.
    // The first one that a swap moved decides.
    for (int32_t i = 0; i < match.Tiles().Count(); ++i) {
        const std::optional<TileMovementInfo>& movement = match.Tiles()[i]->Movement();
        if (!movement || movement->type != TileMovementInfo::MovementType::Swap) continue;
        return FindClosestEmptyCell(match.Cells(), match.Cells()[i]->X(), match.Cells()[i]->Y());
    }
    // For an L of (2,5), (2,6), (2,7), (3,7) and (4,7), column 2 and row 7 are each shared by
    // three cells, so the middle is the corner (2,7).
    const int32_t x = FindCentre(match.Cells(), [](const Cell& cell) { return cell.X(); });
    const int32_t y = FindCentre(match.Cells(), [](const Cell& cell) { return cell.Y(); });
    return FindClosestEmptyCell(match.Cells(), x, y);
}

} // namespace Core::GameShared
