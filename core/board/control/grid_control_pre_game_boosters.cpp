/*
 * Places the boosters a session starts with onto the grid, once per grid control, then moves the
 * game to the matching state. Each booster with a known configuration is reported as an action of
 * its own, and its tiles are created inside that action. Cells are sought in order of preference,
 * from points the level reserves down to cells without an objective, and a search that comes up
 * short hands over to the next. m_validPreGameBoosterCells is shared between boosters and shrinks
 * as cells are used, so earlier boosters narrow the choice for later ones.
 */
#include "core/board/config/level_configuration.h"
#include "core/board/config/session_configuration.h"
#include "core/board/config/static_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/runtime/debug_util.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

void GridControl::SpawnPreGameBoosters() {
    if (m_preGameBoostersSpawned) return;
    // Set before the loop, so a call that arrives while boosters are still being placed returns at
    // once.
    m_preGameBoostersSpawned = true;
    for (const PreGameBooster& booster : m_gamelogic.SessionConfiguration().preGameBoosters) {
        const PreGameBoosterConfig* config = m_gamelogic.StaticConfiguration().FindPreGameBooster(booster.id);
        if (!config) continue;
        m_gamelogic.GridActionHandler().PreGameBoosterCreated(booster.id);
        // A configuration without tiles places nothing, yet its creation is still reported and its
        // action closed.
        if (!config->boosters.IsEmpty()) SpawnPreGameBooster(booster, *config);
        m_gamelogic.GridActionHandler().EndAction();
    }
    m_gamelogic.ChangeState(GameState::Matching);
    DisposeObjects();
}

void GridControl::SpawnPreGameBooster(const PreGameBooster& booster, const PreGameBoosterConfig& config) {
    const int32_t count = config.boosters.Count();
    const GenericList<Cell*> cells = ChoosePreGameBoosterCells(booster, count, config.spawnAdjacent);
    // All or nothing: with 2 cells found for 3 tiles, none is placed. The level analyzer gets an
    // exception, while a normal game logs the error and carries on with the next booster.
    if (cells.Count() < count) {
        const std::string error =
            "Could not find enough valid cells for pre-game booster " + booster.id + " in level: " + m_level->name;
        if (m_gamelogic.IsLevelAnalyzer()) throw Exception(error);
        DebugUtil::Error(error);
        return;
    }
    for (int32_t i = 0; i < count; ++i) {
        Cell* cell = cells[i];
        // Taken out of the shared pool so that a later booster does not draw this cell from it and
        // replace the tile created here.
        m_validPreGameBoosterCells.Remove(cell);
        ReplaceTile(cell);
        TileCreated(CreateTile(cell, config.boosters[i]), cell->Position());
    }
}

// The cells that the level keeps for the booster, else ordinary tiles, else whatever no objective needs.
GenericList<Cell*> GridControl::ChoosePreGameBoosterCells(const PreGameBooster& booster, int32_t count, bool adjacent) {
    GameRandom& random = m_gamelogic.Random();
    GenericList<Cell*> cells = GetPreGameBoosterCells(booster, count, adjacent);
    if (cells.Count() < count) {
        GenericList<Cell*>& validCells = m_validPreGameBoosterCells;
        // The pool counts only if it can serve the whole request. With 2 valid cells and a count
        // of 3, the search runs without the pool instead of mixing both sources.
        const bool enoughValid = validCells.Count() >= count;
        if (adjacent)
            cells = GetRandomAdjacentCellsWithMatchable(count, enoughValid ? &validCells : nullptr, random, true);
        else if (enoughValid)
            cells = TakeRandomCells(validCells, count, random);
        else
            cells = GetRandomCellsWithMatchable(count, random);
    }
    if (cells.Count() < count) {
        cells = adjacent ? GetRandomAdjacentCellsWithNoObjective(count, random)
                         : GetRandomCellsWithNoObjective(count, random);
    }
    return cells;
}

GenericList<Cell*> GridControl::GetPreGameBoosterCells(const PreGameBooster& booster, int32_t count, bool adjacent) {
    const bool isReward = booster.source == PreGameBooster::Source::Reward;
    const GenericList<int32_t>* points =
        GetPreGameBoosterPoints(isReward ? PreGameBoosterConfig::REWARD_BOOSTER_ID : booster.id);
    if (!points) return {};

    GenericList<Cell*> candidates;
    for (int32_t point : *points)
        if (Cell* cell = m_grid->Get(point)) candidates.Add(cell);
    // Points without a cell were dropped above, so 4 points with one off the grid serve a count of
    // 3 but not 4. The empty result sends the caller on to its next source.
    if (candidates.Count() < count) return {};
    if (adjacent) {
        // Adjacency is only a preference among reserved points: if no connected area is found,
        // scattered candidates are still used before any other cells.
        GenericList<Cell*> area = FindRandomMatchableArea(candidates, count);
        if (!area.IsEmpty()) return area;
    }
    return TakeRandomCells(candidates, count, m_gamelogic.Random());
}

// The first placement with the id wins. The pointer refers to the level's own list, and null means
// no placement, as opposed to one with no points.
const GenericList<int32_t>* GridControl::GetPreGameBoosterPoints(const std::string& id) const {
    for (const PreGameBoosterPlacement& placement : m_level->preGameBoosterPlacement)
        if (placement.id == id) return &placement.points;
    return nullptr;
}

// Walks the chain of children, so a booster nested at any depth counts. Each type on the way needs
// a tile config, since GetTileConfig throws for a missing one.
bool GridControl::IsBoosterType(const GroupedTileType& descriptor) const {
    for (const GroupedTileType* level = &descriptor; level; level = level->child.get())
        if (IsBoosterType(level->type)) return true;
    return false;
}

bool GridControl::IsBoosterType(TileType type) const {
    const TileObjectConfig& config = m_tileFactory->GetTileConfig(type);
    return config.HasComponent(ComponentType::BoosterLightning) || config.HasComponent(ComponentType::BoosterBomb) ||
           config.HasComponent(ComponentType::BoosterLineCleaner) ||
           config.HasComponent(ComponentType::BoosterButterfly);
}

} // namespace Core::GameShared
