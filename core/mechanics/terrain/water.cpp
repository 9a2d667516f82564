/*
 * Spreads water over the board breadth first and works out, for each drain still dry, the cheapest
 * way from a source. Sources and drains announce themselves from their components; Spread then
 * queues the neighbours of the connected water, floods ring by ring and refreshes the paths. Each
 * newly flooded cell fires WaterSpread, by which a drain learns that it was reached, leaves the
 * path list and counts for the objective. Other events only mark the paths stale, so the next
 * Spread recalculates them.
 */
#include "core/mechanics/terrain/water.h"

#include "core/board/config/objective.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/rules/event_args.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/score_control.h"
#include "core/rules/grid_action_handler.h"

#include <limits>

namespace Core::GameShared {

namespace {

constexpr int32_t QueueCapacity = 108;

// Looks at the top layer only: water covered by another layer does not count, nor does a cell
// without layers.
bool IsUnderWater(const Cell& cell) {
    const LayerInstance* top = cell.TopLayer();
    return top && top->Type() == LayerType::Water;
}

} // namespace

// m_pathFinder takes m_grid, which works because m_grid is declared before it in the class;
// members are initialised in that order.
WaterControl::WaterControl(Gamelogic& gamelogic)
    : m_gamelogic(gamelogic), m_actionHandler(gamelogic.GridActionHandler()), m_grid(gamelogic.GridControl().Grid()),
      m_queue(QueueCapacity), m_pathFinder(m_grid) {
    gamelogic.EventManager().RegisterEventCallback(GameEventType::ExpansionAreaRevealed, this);
    gamelogic.EventManager().RegisterEventCallback(GameEventType::TileCollected, this);
}

void WaterControl::Dispose() {
    m_gamelogic.EventManager().UnregisterEventCallback(GameEventType::ExpansionAreaRevealed, this);
    m_gamelogic.EventManager().UnregisterEventCallback(GameEventType::TileCollected, this);
}

// The source must already stand on a cell. If that cell is under water no second water layer is
// laid, but it still joins the connected water, from which Spread starts.
void WaterControl::WaterSourceCreated(WaterSourceComponent* source) {
    Cell* cell = source->Parent()->Cell();
    m_sources.Add(source);
    m_connectedWater.Add(cell);
    if (!IsUnderWater(*cell)) CreateWaterLayer(cell);
    m_hasCalculatedInitialPaths = false;
}

// Only the source goes, as a starting point for paths. Its water stays connected and keeps
// spreading.
void WaterControl::WaterSourceDisposed(WaterSourceComponent* source) { m_sources.Remove(source); }

// The path stays empty until the next Spread, so IsOnOptimalPath finds nothing for this drain
// before then.
void WaterControl::WaterDrainCreated(WaterDrainComponent* drain) {
    m_optimalPaths.Add({drain, {}, {}});
    m_hasCalculatedInitialPaths = false;
}

// Does nothing for a drain that is no longer listed, as happens when one that was submerged is
// disposed of later.
void WaterControl::WaterDrainDisposed(WaterDrainComponent* drain) {
    const int32_t index = m_optimalPaths.FindIndex([drain](const OptimalPath& path) { return path.drain == drain; });
    if (index >= 0) m_optimalPaths.RemoveAt(index);
}

// Runs while Flood still has its spread action open, so the collection of the drain is nested in
// that action. Removing the path first keeps the update after the flood from searching a way to
// this drain.
void WaterControl::WaterDrainSubmerged(WaterDrainComponent* drain) {
    WaterDrainDisposed(drain);
    m_actionHandler.TileCollected(drain->Parent()->Id(), 0, m_gamelogic.ScoreControl().TotalScore());
    m_actionHandler.EndAction();
}

void WaterControl::Reset() {
    m_sources.Clear();
    m_connectedWater.Clear();
    m_hasCalculatedInitialPaths = false;
}

bool WaterControl::Spread() {
    m_visitedCells.assign(static_cast<size_t>(m_grid.Width() * m_grid.Height()), false);
    // Water that joins meanwhile floods on in the next phase.
    const int32_t connectedBefore = m_connectedWater.Count();
    // The loop goes by index up to a fixed count because QueueCell may append to this very list.
    // With 5 cells connected and a sixth joining on the way, only indices 0 to 4 are expanded
    // here.
    for (int32_t i = 0; i < connectedBefore; ++i) QueueAdjacentCells(m_connectedWater[i], 1);
    if (m_queue.Count() == 0) {
        // With nothing to flood, paths are searched only if something made them stale; an idle
        // board costs no search.
        if (!m_hasCalculatedInitialPaths) UpdateOptimalPaths();
        return false;
    }
    const bool hasSpread = FloodQueuedCells();
    UpdateOptimalPaths();
    return hasSpread;
}

bool WaterControl::FloodQueuedCells() {
    bool hasSpread = false;
    m_actionHandler.WaterSpreadStarted();
    while (m_queue.Count() > 0) {
        const QueuedCell queued = m_queue.Get();
        if (Flood(queued)) hasSpread = true;
        // Neighbours are queued even where Flood laid nothing, so the flood also passes through
        // cells already under water. A cell at distance 1 queues its neighbours at 2, those queue
        // theirs at 3.
        QueueAdjacentCells(queued.cell, queued.distance + 1);
    }
    m_actionHandler.EndAction();
    return hasSpread;
}

bool WaterControl::Flood(const QueuedCell& queued) {
    if (IsUnderWater(*queued.cell)) return false;
    // This action opens before the layer is created and closes after the listeners have run, so
    // whatever they trigger belongs to this cell's spread.
    m_actionHandler.WaterSpread(queued.source->Position(), queued.cell->Position(), queued.distance);
    CreateWaterLayer(queued.cell);
    m_connectedWater.Add(queued.cell);
    // The parameter must stay a Cell*, since the drains read it back as that type.
    m_gamelogic.EventManager().FireWithParameter(GameEventType::WaterSpread, queued.cell);
    m_actionHandler.EndAction();
    return true;
}

// Round a corner only where both sides are open.
void WaterControl::QueueAdjacentCells(Cell* cell, int32_t distance) {
    const int32_t x = cell->X();
    const int32_t y = cell->Y();
    const bool left = QueueCell(cell, x - 1, y, distance);
    const bool right = QueueCell(cell, x + 1, y, distance);
    const bool down = QueueCell(cell, x, y - 1, distance);
    const bool up = QueueCell(cell, x, y + 1, distance);
    // A diagonal cell gets the same distance as the straight ones: from (3,3), both (4,3) and
    // (4,4) are put in at the same ring.
    if (right && up) QueueCell(cell, x + 1, y + 1, distance);
    if (down && right) QueueCell(cell, x + 1, y - 1, distance);
    if (up && left) QueueCell(cell, x - 1, y + 1, distance);
    if (down && left) QueueCell(cell, x - 1, y - 1, distance);
}

bool WaterControl::QueueCell(Cell* source, int32_t x, int32_t y, int32_t distance) {
    Cell* cell = m_grid.Get(x, y);
    // The order matters: coordinates outside the board must be turned away before they are used as
    // an index into m_visitedCells.
    if (!cell || !cell->Exists() || m_visitedCells[m_grid.ToIndex(x, y)]) return false;
    // Marked before it is known whether water passes, so a blocked cell is also examined just once
    // in a flood.
    m_visitedCells[m_grid.ToIndex(x, y)] = true;
    if (cell->WaterCanPassThrough()) {
        m_queue.Put({source, cell, distance});
        return true;
    }
    // Water that lay cut off there is connected now.
    if (IsUnderWater(*cell) && !m_connectedWater.Contains(cell)) m_connectedWater.Add(cell);
    return false;
}

void WaterControl::CreateWaterLayer(Cell* cell) {
    LayerInstance* water = m_gamelogic.GridControl().GridObjectFactory().CreateLayer(LayerType::Water);
    // The layer is placed on its cell before the grid control is told of it.
    water->MoveTo(cell);
    m_gamelogic.GridControl().LayerCreated(water, cell->Position());
}

bool WaterControl::IsOnOptimalPath(const Cell& cell) const {
    const GridControl& gridControl = m_gamelogic.GridControl();
    for (const OptimalPath& path : m_optimalPaths) {
        const int32_t y = path.drain->Parent()->Y();
        // Both border rows count as visible. With rows 3 to 11 in view, a drain in row 11 is
        // considered and one in row 12 is skipped.
        if (y < gridControl.VisibleGridMinY() || y > gridControl.VisibleGridMaxY()) continue;
        if (path.path.Contains(const_cast<Cell*>(&cell))) return true;
    }
    return false;
}

// A collected tile matters only if it has a cell and that cell can now be part of a way. Sources
// given up as unreachable get another chance, but the search itself waits for the next Spread.
void WaterControl::OnEvent(const GameEventManager::Event& event) {
    if (event.Type == GameEventType::TileCollected) {
        const Cell* cell = event.Get<TileInstance*>()->Cell();
        if (!cell || !m_pathHeuristic.IsValid(*cell)) return;
    }
    m_hasCalculatedInitialPaths = false;
    for (OptimalPath& path : m_optimalPaths) path.unreachableSources.Clear();
}

void WaterControl::UpdateOptimalPaths() {
    for (OptimalPath& path : m_optimalPaths) UpdateOptimalPath(path);
    m_hasCalculatedInitialPaths = true;
}

void WaterControl::UpdateOptimalPath(OptimalPath& optimalPath) {
    Cell* drain = optimalPath.drain->Parent()->Cell();
    int32_t best = std::numeric_limits<int32_t>::max();
    for (WaterSourceComponent* source : m_sources) {
        // A failed search is remembered and not repeated until OnEvent clears the list.
        if (optimalPath.unreachableSources.Contains(source)) continue;
        const int32_t score = m_pathFinder.FindPath(source->Parent()->Cell(), drain, m_pathHeuristic, &m_tempPath);
        if (score < 0) {
            optimalPath.unreachableSources.Add(source);
        } else if (score < best) {
            // Only a strictly lower score replaces the path: with scores 4, 2 and 2 the second
            // source wins. Swapping avoids copying the list, and the next search gets the old one
            // as its buffer.
            best = score;
            std::swap(optimalPath.path, m_tempPath);
        }
    }
}

int32_t WaterControl::WaterPathHeuristic::GetScoreEstimate(const Cell& cell) const {
    return Point::ManhattanDistance(cell.Position(), m_target->Position());
}

// Mud with 2 hit points on top costs 2, a cell without mud on top costs 0. The cell being left is
// not counted.
int32_t WaterControl::WaterPathHeuristic::GetStepScore(const Cell&, const Cell& to) const {
    const LayerInstance* top = to.TopLayer();
    return top && top->Layer()->ObjectiveAlias() == LayerType::Mud ? top->HitPoints() : 0;
}

bool WaterControl::WaterPathHeuristic::IsValid(const Cell& cell) const {
    if (!cell.Tile()) return true;
    const Tile& tile = *cell.Tile()->Tile();
    // The drain's own tile has to be valid, or no search could end on its cell.
    return (tile.CanBeDamaged() && !tile.TakesZeroDamage()) || tile.Type() == TileType::WaterDrain;
}

void WaterSourceComponent::OnCreated(Gamelogic* gamelogic) {
    if (gamelogic) gamelogic->GridControl().WaterControl().WaterSourceCreated(this);
}

void WaterSourceComponent::Dispose(Gamelogic* gamelogic) {
    if (gamelogic) gamelogic->GridControl().WaterControl().WaterSourceDisposed(this);
    GameComponent::Dispose(gamelogic);
}

void WaterDrainComponent::OnCreated(Gamelogic* gamelogic) {
    if (!gamelogic) return;
    // Kept for OnEvent, which receives no game logic. It is set before the registration, so it is
    // there when the first event arrives.
    m_gamelogic = gamelogic;
    gamelogic->GridControl().WaterControl().WaterDrainCreated(this);
    gamelogic->EventManager().RegisterEventCallback(GameEventType::WaterSpread, this);
}

void WaterDrainComponent::Dispose(Gamelogic* gamelogic) {
    if (gamelogic) {
        gamelogic->GridControl().WaterControl().WaterDrainDisposed(this);
        gamelogic->EventManager().UnregisterEventCallback(GameEventType::WaterSpread, this);
    }
    GameComponent::Dispose(gamelogic);
}

void WaterDrainComponent::OnEvent(const GameEventManager::Event& event) {
    // WaterSpread reaches each registered drain for each flooded cell; only the one on that cell
    // goes on, and only once.
    if (!Parent() || m_isConnected || event.Get<Cell*>() != Parent()->Cell()) return;
    // Set before anything is fired, so an event raised by the following calls cannot count the
    // drain twice.
    m_isConnected = true;
    m_gamelogic->GridControl().WaterControl().WaterDrainSubmerged(this);
    const IncrementObjectiveEventArgs increment{ObjectiveType::Water, 1};
    // The arguments live on the stack, so listeners must not keep the pointer.
    m_gamelogic->EventManager().FireWithParameter(GameEventType::IncrementObjective, &increment);
    // This changes the registrations while WaterSpread is still being delivered.
    m_gamelogic->EventManager().UnregisterEventCallback(GameEventType::WaterSpread, this);
}

} // namespace Core::GameShared
