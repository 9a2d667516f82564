/*
 * Rates a move as one number: a base score plus weighted terms for the matched tiles, the blockers
 * beside them, the boosters and the distance to the nearest objective. Update stores the rows in
 * play and the amounts still to collect, so it has to run again once these change. GetMoveScore
 * then sets up a trial swap and m_spreadsCarpet before it adds up the terms. Several lists are
 * members that are cleared and refilled while scoring, so one scorer cannot rate two moves at
 * once.
 */
#include "core/rules/bot/move_scorer.h"

#include "core/board/config/tile_descriptor.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/model/trial_swap.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/rules/bot/tessik.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/end_condition.h"

#include <algorithm>
#include <optional>

namespace Core::GameShared {

namespace {

// Used when the rows in play hold no objective cell. The penalty is then equal for all moves and
// does not affect their ranking.
constexpr int64_t NoObjectiveDistance = 99999;

int64_t Left(const std::map<ObjectiveType, int64_t>& amounts, ObjectiveType type) {
    const auto found = amounts.find(type);
    return found == amounts.end() ? 0 : found->second;
}

bool IsScoredBooster(TileType type) {
    switch (type) {
    case TileType::BoosterBomb:
    case TileType::BoosterLightning:
    case TileType::BoosterCross:
    case TileType::BoosterLineCleanerHorizontal:
    case TileType::BoosterLineCleanerVertical:
    case TileType::BoosterButterfly:
        return true;
    default:
        return false;
    }
}

} // namespace

// Keeps references to the engine, the configuration and the grid, so these must outlive the
// scorer. The carpet flag is set here once; Update does not refresh it.
MoveScorer::MoveScorer(Gamelogic& gamelogic, const TessikConfiguration& config)
    : m_gamelogic(gamelogic), m_config(config), m_grid(gamelogic.GridControl().Grid()) {
    InitGoals();
}

void MoveScorer::InitGoals() {
    for (const Objective& objective : m_gamelogic.Objectives())
        if (Objective::LayerFromObjective(objective.type) == LayerType::Carpet) m_hasSpreadLayerObjective = true;
}

void MoveScorer::Update(int32_t yMin, int32_t yMax) {
    m_yMin = yMin;
    m_yMax = yMax;
    m_objectiveStatus.clear();
    for (const ObjectiveStatus& status : m_gamelogic.GetObjectiveStatus())
        m_objectiveStatus[status.type] = status.target - status.current;
    m_subObjectiveStatus.clear();
    // Amounts are summed because conditions may share a type: two that lack 3 and 5 leave 8.
    for (const ExpansionAreaState& area : m_gamelogic.GridControl().ExpansionAreaStates())
        for (const ObjectiveCondition* condition : area.revealCondition->FindAll<ObjectiveCondition>())
            m_subObjectiveStatus[condition->ObjectiveType()] +=
                condition->GetTargetAmount() - condition->GetCurrentAmount();
}

int64_t MoveScorer::GetMoveScore(const MoveFinder::Move& move) {
    // Boosters may draw from the game's random source when they are asked for their targets.
    const int32_t randomState = m_gamelogic.Random().GetSeed();
    // The swap object lives until the function returns, so all terms are computed under it. A tap
    // has equal source and target and needs none.
    std::optional<TrialSwap> swap;
    if (move.source != move.target) swap.emplace(*move.source, *move.target);

    // Has to be a statement of its own before the sum: the match and booster terms read the flag,
    // and C++ does not fix the order in which the operands are evaluated.
    m_spreadsCarpet = SpreadsCarpet(*move.match);
    const int64_t score = m_config.moveScore + GetMatchScore(move) + GetNeighborScore(*move.match) +
                          GetBoosterScore(move) + GetObjectiveDistanceScore(*move.match);
    m_gamelogic.Random().SetSeed(randomState);
    return score;
}

int64_t MoveScorer::GetMatchScore(const MoveFinder::Move& move) const {
    const GenericList<TileInstance*>& tiles = move.match->Tiles();
    // Five tiles count as two extras. The floor of 0 keeps a move with fewer than three tiles from
    // losing points.
    int64_t score = int64_t{m_config.moveScorePerExtraTile} * std::max(tiles.Count() - 3, 0);
    for (const TileInstance* tile : tiles) {
        const Cell& cell = *tile->Cell();
        const int64_t difficulty = GoalDifficulty(cell);
        if (IsGoal(*tile)) score += m_config.moveScorePerGoalTile * difficulty;
        for (const LayerInstance* layer : cell.Layers()) {
            if (!layer->Layer()->IsIgnored()) score += m_config.layerDamageScore;
            if (IsGoal(*layer)) score += m_config.goalLayerDamageScore * difficulty;
        }
        if (m_spreadsCarpet && !cell.HasLayer()) score += m_config.goalLayerDamageScore * difficulty;
        // The tile in the move's source cell is rated from the target cell, the one case where
        // GetRescueScore starts elsewhere than in the tile's own cell.
        score += GetRescueScore(*tile, &cell == move.source ? *move.target : cell);
    }
    return score;
}

int64_t MoveScorer::GetNeighborScore(const MatchFinder::Match& match) {
    // The lists are passed on for each tile of the match, so they are emptied once, before the
    // loop.
    m_neighbors.Clear();
    m_neighborLayers.Clear();
    for (const TileInstance* tile : match.Tiles())
        m_gamelogic.GridControl().FindBreakableNeighbors(tile->Cell(), m_neighbors, m_neighborLayers,
                                                         match.MatchGroup());
    int64_t score = 0;
    for (const TileInstance* tile : m_neighbors) {
        if (IsGoal(*tile)) score += m_config.goalBlockDamageScore * GoalDifficulty(*tile->Cell());
        if (HoldsBooster(*tile)) score += m_config.framedBoosterScore;
    }
    return score;
}

int64_t MoveScorer::GetBoosterScore(const MoveFinder::Move& move) {
    int64_t score = 0;
    for (const TileInstance* tile : move.match->Tiles()) score += GetBoosterScore(*tile, true);

    const MatchType type = move.match->Type();
    // An ordinary match ends here. Combos and triggers also count the cells that the move as a
    // whole affects.
    if (type != MatchType::BoosterCombo && type != MatchType::BoosterTrigger) return score;
    const GenericList<Cell*> cells = m_gamelogic.GridControl().GetBoosterMoveAffectedCells(
        move.source->Tile()->Id(), move.target->X(), move.target->Y());
    for (const Cell* cell : cells) {
        if (!cell->Exists()) continue;
        if (cell->Tile()) score += GetBoosterScore(*cell->Tile(), true);
        score += GetCellScore(*cell);
    }
    return type == MatchType::BoosterCombo ? score + GetCombinationScore(move) : score;
}

int64_t MoveScorer::GetCombinationScore(const MoveFinder::Move& move) const {
    const TileType first = move.source->Tile()->Type();
    const TileType second = move.target->Tile()->Type();
    // Lightning takes precedence. Otherwise the butterflies decide: with goalBlockDamageScore at
    // 40, none gives 0, one gives 40 and two give 120.
    if (first == TileType::BoosterLightning || second == TileType::BoosterLightning)
        return m_config.lightningBoosterComboScore;
    const int64_t butterflies = (first == TileType::BoosterButterfly) + (second == TileType::BoosterButterfly);
    return m_config.goalBlockDamageScore * (butterflies == 2 ? 3 : butterflies);
}

// With `chain`, the boosters that it sets off count too, but not those that they would set off.
int64_t MoveScorer::GetBoosterScore(const TileInstance& tile, bool chain) {
    BoosterComponent* booster = IsScoredBooster(tile.Type()) ? tile.GetComponent<BoosterComponent>() : nullptr;
    if (!booster) return 0;
    // The bool is the index: the outer call fills entry 1, the boosters that it sets off fill
    // entry 0. With one shared entry, the nested call would clear the tiles that the last loop is
    // still walking through.
    AffectedObjects& affected = m_affected[chain];
    affected.Clear();
    booster->GetAffectedObjects(&m_gamelogic, affected);

    int64_t score = m_config.boosterScore + int64_t{m_config.layerDamageScore} * affected.layers.Count() +
                    int64_t{m_config.blockDamageScore} * affected.neighbors.Count();
    for (const LayerInstance* layer : affected.layers)
        if (IsGoal(*layer)) score += m_config.goalLayerDamageScore * GoalDifficulty(*layer->Cell());
    for (const TileInstance* neighbor : affected.neighbors)
        if (IsGoal(*neighbor)) score += m_config.goalBlockDamageScore * GoalDifficulty(*neighbor->Cell());
    if (tile.Type() == TileType::BoosterButterfly) score += m_config.goalBlockDamageScore;
    for (const Cell* cell : affected.cells)
        if (m_spreadsCarpet && !cell->HasLayer()) score += m_config.goalLayerDamageScore;
    for (const TileInstance* hit : affected.tiles) score += GetAffectedTileScore(*hit, chain);
    return score;
}

// The order of the tests matters: a breakable tile is rated as a blocker even if it is a booster.
// Other boosters are rated only while chain is true, which stops the recursion after the second
// level.
int64_t MoveScorer::GetAffectedTileScore(const TileInstance& tile, bool chain) {
    int64_t score = GetRescueScore(tile, *tile.Cell());
    if (tile.IsBreakable())
        score +=
            IsGoal(tile) ? m_config.goalBlockDamageScore * GoalDifficulty(*tile.Cell()) : m_config.blockDamageScore;
    else if (!tile.IsBooster())
        score += IsGoal(tile) ? m_config.moveScorePerGoalTile * GoalDifficulty(*tile.Cell())
                              : m_config.boosterScorePerAffectedTile;
    else if (chain)
        score += GetBoosterScore(tile, false);
    return score;
}

// Rates one cell hit by a combo or a trigger. Goals count at their plain weight here, without
// GoalDifficulty.
int64_t MoveScorer::GetCellScore(const Cell& cell) const {
    const TileInstance* tile = cell.Tile();
    int64_t score = 0;
    if (tile) {
        score += m_config.boosterScorePerAffectedTile;
        if (IsGoal(*tile)) score += m_config.moveScorePerGoalTile;
        if (HoldsBooster(*tile)) score += m_config.framedBoosterScore;
    }
    for (const LayerInstance* layer : cell.Layers()) {
        if (layer->Layer()->IsIgnored()) continue;
        score += m_config.layerDamageScore;
        if (IsGoal(*layer)) score += m_config.goalLayerDamageScore;
    }
    if (m_spreadsCarpet && !cell.HasLayer() && !(tile && BoosterChainResolver::PreventsCarpetSpread(tile)))
        score += m_config.goalLayerDamageScore;
    return score;
}

int64_t MoveScorer::GetObjectiveDistanceScore(const MatchFinder::Match& match) {
    m_objectiveCells.Clear();
    m_grid.FindCellsWithObjectives(
        m_gamelogic.Objectives(),
        {.checkInsideFrames = true, .gamelogic = &m_gamelogic, .yMin = m_yMin, .yMax = m_yMax}, m_objectiveCells);
    // The closest pair of a matched tile and an objective cell decides. With
    // objectiveDistanceScore at 10, a gap of 3 steps gives -30 and a match on an objective cell
    // gives 0.
    int64_t distance = NoObjectiveDistance;
    for (const TileInstance* tile : match.Tiles())
        for (const Cell* cell : m_objectiveCells)
            distance =
                std::min<int64_t>(distance, Point::ManhattanDistance(tile->Cell()->Position(), cell->Position()));
    return -distance * m_config.objectiveDistanceScore;
}

// What the way down is worth to the items to rescue that stand above the tile.
int64_t MoveScorer::GetRescueScore(const TileInstance& tile, const Cell& start) const {
    // Y grows upwards and the bottom of the grid counts as near. At height 9 the limit is 3: rows
    // 0 to 3 give nearRescueScore, rows 4 to 8 farRescueScore.
    const auto scoreAt = [&](const Cell& cell) {
        return cell.Y() > m_grid.Height() / 3 ? m_config.farRescueScore : m_config.nearRescueScore;
    };
    int64_t score = 0;
    // Holds only when start lies above the tile's own cell. The item in the start cell is then
    // rated at the lower row.
    if (tile.Cell()->Y() < start.Y() && start.Tile() && start.Tile()->IsRescuable()) score += scoreAt(*tile.Cell());
    // Empty cells are skipped. The first tile that blocks the cascade ends the search before it is
    // rated, so items above it earn nothing.
    for (int32_t y = start.Y() + 1; y < m_grid.Height(); ++y) {
        const Cell& cell = *m_grid.Get(start.X(), y);
        if (!cell.Tile()) continue;
        if (cell.Tile()->Tile()->BlocksCascade()) break;
        if (cell.Tile()->IsRescuable()) score += scoreAt(cell);
    }
    return score;
}

// An inner cell gives 1. A missing cell above adds 2 and one on another side adds 1, so a top
// corner gives 1 + 2 + 1 = 4 and an isolated cell 6.
int64_t MoveScorer::GoalDifficulty(const Cell& cell) const {
    const auto missing = [&](int32_t dx, int32_t dy) { return !m_grid.Exists(cell.X() + dx, cell.Y() + dy); };
    return 1 + 2 * missing(0, 1) + missing(0, -1) + missing(-1, 0) + missing(1, 0);
}

// The level's objectives are checked first, then those of the hidden areas, by tile type alone. A
// type with nothing left to collect is no goal.
bool MoveScorer::IsGoal(const TileInstance& tile) const {
    const ObjectiveType type = Grid::GetObjective(tile, m_gamelogic.Objectives(), true, &m_gamelogic);
    return Left(m_objectiveStatus, type) > 0 ||
           Left(m_subObjectiveStatus, Objective::ObjectiveFromTile(tile.Type())) > 0;
}

bool MoveScorer::IsGoal(const LayerInstance& layer) const {
    const Cell& cell = *layer.Cell();
    return Left(m_objectiveStatus,
                m_grid.GetObjective(cell.Layers(), cell.GetLayerIndex(&layer), m_gamelogic.Objectives())) > 0;
}

bool MoveScorer::HoldsBooster(const TileInstance& tile) const {
    // Follows the nested children to the innermost one, as the booster may sit several levels
    // deep.
    for (auto inside = tile.Child(); inside; inside = inside->child) {
        const Tile& type = *m_gamelogic.GridControl().GridObjectFactory().GetTile(inside->type);
        if (type.CanTriggerByTap() || type.CanTriggerBySwap() || type.CanTriggerByGroupedSwap()) return true;
    }
    return false;
}

// One matched tile on carpet is enough. Without a carpet objective the tiles are not searched.
bool MoveScorer::SpreadsCarpet(const MatchFinder::Match& match) const {
    return m_hasSpreadLayerObjective && match.Tiles().FindIndex([](const TileInstance* tile) {
        return tile->Cell()->GetLayerInstanceByObjectiveAlias(LayerType::Carpet) != nullptr;
    }) >= 0;
}

} // namespace Core::GameShared
