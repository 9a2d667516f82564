/*
 * Plays out a finished level and moves play on from one board to the next. On a win, boosters
 * already in view fire first, then the moves left are spent on new ones, and matching, cascading
 * and firing alternate until no booster is in view or a limit is reached. The other methods judge
 * whether the current board is done, load the next one or loop back, slide a tall board on and
 * break what blocks a cascade. Reports are nested, so each group or sequence opened needs its
 * EndAction.
 */
#include "core/board/config/level_configuration.h"
#include "core/board/config/session_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/mechanics/pieces/meta_collectible_control.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/economy.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

// What follows when a board or the level is done: the next board, the next part of a tall one, the end.

namespace {

// Far more than any board needs. Delays come from settings, so the end could otherwise last for ever.
constexpr int32_t MaxSettlingRounds = 1000;
// Counts the firings in SettleCompletedLevel. Reaching it just ends the loop, whereas reaching
// MaxSettlingRounds throws.
constexpr int32_t MaxFiringPasses = 50;

} // namespace

void GridControl::LevelCompleted() {
    RevertDynamicTuner();
    m_gamelogic.GridActionHandler().LevelCompleted();
    m_metaCollectibleControl->LevelCompleted();
    LevelCompletedBoosters();
    m_gamelogic.GridActionHandler().EndAction();
}

void GridControl::LevelCompletedBoosters() {
    if (HasVisibleBoosters()) TriggerLevelCompletedBoosters();
    PlaceLevelCompleteBoosters();
    SettleCompletedLevel();
}

// One booster for each move left. They fire whenever there is one for every cell, and when no cell is left.
void GridControl::PlaceLevelCompleteBoosters() {
    const int32_t cellCount = m_grid->CountExistingCells();
    // Read once, as each round below consumes one move. With 60 cells, 130 moves and as many
    // boosters, they fire after 60, after 120 and again for the last 10, provided a cell is found
    // each time.
    const auto movesLeft = static_cast<int32_t>(m_gamelogic.MovesLeft());
    const GenericList<TileType> boosters = Economy::RandomizeLevelCompleteBoosters(
        m_gamelogic.Economy().Config(), movesLeft, m_gamelogic.SessionConfiguration().randomSeed);
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    int32_t placed = 0; // in the open group
    const auto fire = [&] {
        report.EndAction();
        TriggerLevelCompletedBoosters();
        placed = 0;
    };
    for (int32_t i = 0; i < movesLeft; ++i) {
        if (i >= boosters.Count()) { // nothing to place for it
            m_gamelogic.Economy().ConsumeMove();
            continue;
        }
        if (placed == 0) report.GroupActions();
        const GenericList<Cell*> cells = GetRandomCellsWithMatchable(1, m_gamelogic.Random());
        if (cells.IsEmpty()) {
            // This booster is given up, but its move is still spent. The group is open even if
            // nothing was placed in it, so firing may close it.
            m_gamelogic.Economy().ConsumeMove();
            fire();
            continue;
        }
        PlaceLevelCompleteBooster(cells[0], boosters[i]);
        if (++placed == cellCount) fire();
    }
    // Also closes the group, which stays open when the boosters run out before the moves.
    if (placed > 0) fire();
}

void GridControl::PlaceLevelCompleteBooster(Cell* cell, TileType type) {
    m_gamelogic.GridActionHandler().LevelCompleteBoosterCreated();
    m_gamelogic.Economy().ConsumeMove();
    ReplaceTile(cell);
    TileInstance* tile = CreateTile(cell, type);
    if (tile->Tile()->CanChangeGroup()) tile->SetGroup(m_tileFactory->GetRandomAllowedMatchGroup());
    TileCreated(tile, cell->Position());
    m_gamelogic.GridActionHandler().EndAction();
}

// Calls RunCascader and StepMatching directly, so the updating phase and EndMove play no part.
// StepMatching sets a state on each of its paths, and the inner loop ends at the first one other
// than Cascading.
void GridControl::SettleCompletedLevel() {
    for (int32_t pass = 1;; ++pass) {
        StepMatching();
        for (int32_t round = 0; m_gamelogic.State() == GameState::Cascading; ++round) {
            if (round == MaxSettlingRounds) throw Exception("Infinite stepping");
            RunCascader();
            StepMatching();
        }
        if (!HasVisibleBoosters()) return;
        RunCascader();
        TriggerLevelCompletedBoosters();
        if (pass == MaxFiringPasses) {
            // No error: these passes fire no lollipop, for one, and a player may well leave it on the board.
            DebugUtil::Warning("Level complete iteration limit reached");
            return;
        }
    }
}

bool GridControl::HasVisibleBoosters() const { return !m_grid->GetBoosters(m_yMin, m_yMax).IsEmpty(); }

// The kinds go off in turn: butterflies, both line cleaners together, bombs, lightning. Each is
// looked for on the board as the cascades before have left it. A kind that queues nothing gets no
// cascade of its own.
void GridControl::TriggerLevelCompletedBoosters() {
    const auto fireAndCascade = [this] {
        if (m_boosterTriggerQueue.IsEmpty()) return;
        TriggerQueuedBoosters();
        RunCascader();
        if (!m_postCascadeBoosterTriggerQueue.IsEmpty()) TriggerPostCascadeBoosters();
    };
    DestroyTiles(TileType::BoosterButterfly, true);
    fireAndCascade();
    DestroyTiles(TileType::BoosterLineCleanerHorizontal, true);
    DestroyTiles(TileType::BoosterLineCleanerVertical, true);
    fireAndCascade();
    DestroyTiles(TileType::BoosterBomb, true);
    fireAndCascade();
    DestroyTiles(TileType::BoosterLightning, true);
    fireAndCascade();
    // Post-cascade boosters fire after the cascade in fireAndCascade, so the board still has to
    // fall after the last of them.
    RunCascader();
}

bool GridControl::ShouldLoadNextGrid() const {
    const SubGrid* subGrid = GetCurrentSubGrid();
    if (subGrid && (!subGrid->multiGridTiles.IsEmpty() || !subGrid->multiGridLayers.IsEmpty())) {
        // Tiles and layers named by the sub-grid replace the objectives as the test. A single one
        // still on the board is enough to stay.
        return subGrid->multiGridTiles.FindIndex([this](TileType type) { return m_grid->HasTile(type, true); }) < 0 &&
               subGrid->multiGridLayers.FindIndex([this](LayerType type) { return m_grid->HasLayer(type); }) < 0;
    }
    return m_gamelogic.CountObjectives() == 0 && !HasHiddenObjectives();
}

bool GridControl::HasHiddenObjectives() const {
    const SubGrid* subGrid = GetCurrentSubGrid();
    if (!subGrid || !subGrid->grid) return false;
    const GridLayout& layout = *subGrid->grid;
    // RevealExpansionAreas removes an area once it is revealed, so those listed are still hidden.
    for (const ExpansionAreaState& state : m_expansionAreaStates) {
        for (const int32_t index : state.expansionArea->area) {
            const Point position = m_grid->ToPoint(index);
            // The layout begins with the row of the highest y. On a board 9 wide and 10 high, cell
            // (2, 9) is entry 2 and cell (2, 0) is entry 83.
            const int32_t layoutIndex = position.x + m_grid->Width() * (m_grid->Height() - 1 - position.y);
            if (layoutIndex < layout.tiles.Count() && IsObjective(*m_tileTypes[layout.tiles[layoutIndex]], true))
                return true;
            if (layoutIndex >= layout.layerStacks.Count()) continue;
            for (const int32_t layer : layout.layerStacks[layoutIndex]) {
                if (IsObjective(m_level->layerTypes[layer], true)) return true;
            }
        }
    }
    return false;
}

bool GridControl::LoadNextGrid() {
    int32_t number = m_gamelogic.CurrentGrid() + 1;
    SubGrid* next = GetSubGridConfig(number);
    const bool loops = !next && m_level->loopToGrid > 0;
    if (loops) {
        number = m_level->loopToGrid;
        next = GetSubGridConfig(number);
    }
    // Board 1 may lack a sub-grid entry, so null is passed on to LoadGrid for it alone. Returning
    // here leaves the loop count, the reports and the board untouched.
    if (!next && number != 1) return false;
    if (loops) ++m_multiGridLoopCount;

    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    m_gamelogic.EventManager().Fire(GameEventType::GridCleared);
    report.GridCleared();
    report.EndAction();
    m_gamelogic.GridChanged(number);
    report.GridChanged(number, false);
    LoadGrid(next);
    report.EndAction();
    return true;
}

void GridControl::UpdateSlide() {
    if (!IsSlidingGrid()) return;
    const bool hasRescueObjective = HasRescueObjective();
    if (hasRescueObjective) {
        // Rescue items fall on their own once all that is in their way lies low enough.
        GenericList<Cell*> objectiveCells;
        m_grid->FindCellsWithObjectives(
            m_gamelogic.Objectives(),
            {.checkInsideFrames = true, .gamelogic = &m_gamelogic, .yMin = m_yMin, .yMax = m_yMax}, objectiveCells);
        for (const Cell* cell : objectiveCells) {
            // With m_yMin 10 and m_yMax 18 the limit is 13: an objective in row 13 or higher keeps
            // the board where it is.
            if (cell->Y() >= (m_yMin + m_yMax) / 2 - 1) return;
        }
    }
    const TileType ignored = hasRescueObjective ? TileType::RescueItem : TileType::None;
    if (m_gamelogic.CountObjectives(true, ignored) == 0) Slide();
}

bool GridControl::DestroyCascadeBlockers() {
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    bool destroyed = false;
    report.SequenceActions();
    for (int32_t y = m_yMax; y >= m_yMin; --y) {
        report.GroupActions();
        for (int32_t x = 0; x < m_grid->Width(); ++x) {
            const Cell* cell = m_grid->Get(x, y);
            TileInstance* tile = cell && cell->Tile() ? ResolveTile(cell->Tile()) : nullptr;
            if (!tile || !tile->Tile()->BlocksCascade()) continue;
            if (!tile->IsBreakable() && !tile->Tile()->CanBeMatched()) continue;
            // The damage equals the tile's hit points, and the tile counts only if it is really
            // destroyed afterwards.
            if (DamageTile(tile, {.giveScore = false, .damage = tile->HitPoints()}) && tile->IsDestroyed())
                destroyed = true;
        }
        report.EndAction();
    }
    report.EndAction();
    return destroyed;
}

} // namespace Core::GameShared
