/*
 * Moves elevator tiles up their columns and turns other tiles into new elevators. Hits are only
 * counted when they land; climbing waits until ElevatorControl hears that the board has settled.
 * The control then runs the elevators, after them the spawners, and sends the board back to
 * Cascading if anything changed, so one move can lead to several runs. Components join the control
 * in Init and leave it in Dispose.
 */
#include "core/mechanics/terrain/elevator.h"

#include "core/board/config/object_config.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

#include <algorithm>
#include <cmath>

namespace Core::GameShared {

// Holes in the column are skipped: with cells at y 2 and 4 and none at 3, the cell at 4 follows
// the one at 2. A cell hidden by an expansion area is returned even if it does not exist, so the
// column does not seem to end below it.
Cell* ElevatorComponent::NextCellUpFrom(const GridControl& gridControl, const Cell& cell) {
    const Grid& grid = gridControl.Grid();
    for (int32_t y = cell.Y() + 1; y < grid.Height(); ++y) {
        Cell* above = grid.Get(cell.X(), y);
        if (above && (above->Exists() || gridControl.IsHiddenByExpansionArea(*above))) return above;
    }
    return nullptr;
}

// One target layer anywhere on the grid changes the rule for every column: then only cells with
// that layer are tops, and the highest cell of a column without one is not.
bool ElevatorComponent::IsAtElevationTop(const GridControl& gridControl, const Cell& cell) {
    if (!gridControl.Grid().HasLayer(LayerType::ElevatorTarget)) return !NextCellUpFrom(gridControl, cell);
    return cell.GetLayerInstanceByObjectiveAlias(LayerType::ElevatorTarget) != nullptr;
}

bool ElevatorComponent::CanMoveUpFrom(const GridControl& gridControl, const Cell& cell) {
    if (IsAtElevationTop(gridControl, cell)) return false;
    const Cell* above = NextCellUpFrom(gridControl, cell);
    return Cell::LayerAllowsInput(&cell, above) && IsValidForElevation(*above);
}

// Existence is checked first, so a hidden cell that does not exist holds an elevator beneath it
// instead of taking part in a swap.
bool ElevatorComponent::IsValidForElevation(const Cell& cell) {
    const TileInstance* tile = cell.Exists() ? cell.Tile() : nullptr;
    return tile && tile->Tile()->IsMovableDuringMatch() && !tile->IsLocked() && !IsElevationBlockedByLayer(cell);
}

bool ElevatorComponent::IsElevationBlockedByLayer(const Cell& cell) {
    return cell.Layers().FindIndex(
               [](const LayerInstance* layer) { return layer->Layer()->PreventedTileInputs().down; }) >= 0;
}

bool ElevatorComponent::AlreadyTakenByElevator(const Cell& cell) {
    return IsValidForElevation(cell) && cell.Tile()->Type() == TileType::ElevatingBalloon;
}

void ElevatorComponent::Init(GridObjectInstance* parent, Gamelogic* gamelogic) {
    GameComponent::Init(parent, gamelogic);
    if (gamelogic) gamelogic->GridControl().ElevatorControl().RegisterElevator(this);
}

void ElevatorComponent::Dispose(Gamelogic* gamelogic) {
    GameComponent::Dispose(gamelogic);
    if (gamelogic) gamelogic->GridControl().ElevatorControl().UnregisterElevator(this);
}

// Nobody knows the tile before. One that appears at the top waits there for the board to settle.
void ElevatorComponent::OnCreated(Gamelogic* gamelogic) { m_gameLogic = gamelogic; }

void ElevatorComponent::OnSwapped() { CollectAtTop(); }

void ElevatorComponent::OnMovedToCell(Cell*, bool evaluationMove) {
    if (!evaluationMove) CollectAtTop();
}

// Hits beyond four are lost: a fifth gives min(4 + 1, 4) = 4.
void ElevatorComponent::OnDamaged(Gamelogic*) { m_damageBuffer = std::min(m_damageBuffer + 1, MAX_DAMAGE); }

int32_t ElevatorComponent::Y() const { return Parent()->Y(); }

bool ElevatorComponent::CollectAtTop() {
    if (!m_gameLogic || !IsAtElevationTop(m_gameLogic->GridControl(), *Parent()->Cell())) return false;
    auto* elevator = static_cast<TileInstance*>(Parent());
    m_gameLogic->GridControl().DestroyTile(elevator, true);
    return m_gameLogic->GridControl().IsTileDisposed(elevator);
}

bool ElevatorComponent::Step(int32_t elevationIndex, GenericList<TileSwapMetaInfo>& swapBuffer) {
    const Point from = Parent()->Cell()->Position();
    const bool wasHit = m_damageBuffer > 0;
    bool hasClimbed = false;
    // Elevate stands last because it changes the board and may run only with a hit and budget
    // left. With 3 hits, a budget of 4 and two free steps it climbs twice, fails on the third try
    // and leaves a budget of 2.
    while (m_damageBuffer > 0 && m_damageBudget > 0 && Elevate(swapBuffer)) {
        --m_damageBuffer;
        --m_damageBudget;
        hasClimbed = true;
    }
    // A hit elevator that could not move is reported too, with equal start and end positions.
    if (wasHit) {
        IGridActionHandler& report = m_gameLogic->GridActionHandler();
        report.Elevate(Parent()->Id(), from, Parent()->Cell()->Position(), elevationIndex);
        report.EndAction();
    }
    // Hits that found no way up are dropped, not saved for the next run.
    m_damageBuffer = 0;
    return hasClimbed;
}

bool ElevatorComponent::Elevate(GenericList<TileSwapMetaInfo>& swapBuffer) {
    const GridControl& gridControl = m_gameLogic->GridControl();
    Cell* cell = Parent()->Cell();
    if (!CanMoveUpFrom(gridControl, *cell)) return false;
    // Both cells and the displaced tile are fetched before the swap, which changes what the
    // elevator's cell and the upper cell's tile are. CanMoveUpFrom has already made sure that
    // there is a tile above.
    Cell* above = NextCellUpFrom(gridControl, *cell);
    auto* elevator = static_cast<TileInstance*>(Parent());
    TileInstance* pushedDown = above->Tile();
    elevator->Swap(above, true);

    IGridActionHandler& report = m_gameLogic->GridActionHandler();
    report.TilesSwapped(pushedDown->Id(), cell->Position(), elevator->Id(), above->Position(), false);
    report.EndAction();
    swapBuffer.Add({pushedDown, above, cell});
    return true;
}

void ElevatorSpawnerComponent::SetInstanceConfig(const CoreConfiguration&, const PrimitiveHashtable& config) {
    if (!config.Has(SPAWN_RATE)) return;
    m_spawnRate = config.GetFloat(SPAWN_RATE);
    // A zero is read again as an integer. If that is zero too, the counter never grows and nothing
    // spawns.
    if (m_spawnRate == 0) m_spawnRate = static_cast<float>(config.GetInt(SPAWN_RATE));
}

void ElevatorSpawnerComponent::Init(GridObjectInstance* parent, Gamelogic* gamelogic) {
    GameComponent::Init(parent, gamelogic);
    m_gameLogic = gamelogic;
    if (gamelogic) gamelogic->GridControl().ElevatorControl().RegisterSpawner(this);
}

void ElevatorSpawnerComponent::Dispose(Gamelogic* gamelogic) {
    GameComponent::Dispose(gamelogic);
    if (gamelogic) gamelogic->GridControl().ElevatorControl().UnregisterSpawner(this);
}

bool ElevatorSpawnerComponent::CanSpawn() const {
    const Cell& cell = *Parent()->Cell();
    return m_spawnCounter >= 1 && ElevatorComponent::IsValidForElevation(cell) &&
           cell.Tile()->Type() != TileType::ElevatingBalloon && !cell.Tile()->IsBooster();
}

void ElevatorSpawnerComponent::SpawnNext(const std::shared_ptr<const GroupedTileType>& elevatorType) {
    GridControl& gridControl = m_gameLogic->GridControl();
    Cell* cell = Parent()->Cell();
    gridControl.DestroyTile(cell->Tile(), true);
    gridControl.TileCreated(gridControl.CreateTile(cell, elevatorType), cell->Position());
    gridControl.TileAdded(*elevatorType);
    // Keeps the fraction and drops whole spawns that piled up while the cell was unsuitable: 2.5
    // becomes 0.5. Staying below 1 also keeps this spawner from being chosen twice in one run.
    m_spawnCounter = std::fmod(m_spawnCounter, 1.0F);
}

ElevatorControl::ElevatorControl(Gamelogic& gamelogic)
    : m_gameLogic(gamelogic), m_elevatorType(std::make_shared<GroupedTileType>(TileType::ElevatingBalloon)),
      m_random(0) {
    gamelogic.EventManager().RegisterEventCallback(GameEventType::StateChanged, this);
}

void ElevatorControl::Dispose() {
    m_gameLogic.EventManager().UnregisterEventCallback(GameEventType::StateChanged, this);
    m_spawners.Clear();
}

void ElevatorControl::RegisterElevator(ElevatorComponent* elevator) { m_elevators.Add(elevator); }
void ElevatorControl::UnregisterElevator(ElevatorComponent* elevator) { m_elevators.Remove(elevator); }
void ElevatorControl::RegisterSpawner(ElevatorSpawnerComponent* spawner) { m_spawners.Add(spawner); }
void ElevatorControl::UnregisterSpawner(ElevatorSpawnerComponent* spawner) { m_spawners.Remove(spawner); }

void ElevatorControl::OnEvent(const GameEventManager::Event& event) {
    const GamelogicState state = event.Get<const OnStateChangedEvent*>()->current;
    const bool hasSettled = state == GamelogicState::Idle || state == GamelogicState::Reshuffling;
    // The flag keeps state changes during a run from starting another one inside it. Before the
    // first move nothing runs.
    if (m_processingElevators || !hasSettled || m_gameLogic.MovesMade() == 0) return;

    IGridActionHandler& report = m_gameLogic.GridActionHandler();
    m_tileSwapBuffer.Clear();
    m_processingElevators = true;
    report.GroupActions();
    const bool hasChanged = Run();
    report.ElevationSequence();
    report.EndAction();
    m_processingElevators = false;
    report.EndAction();

    for (const TileSwapMetaInfo& swap : m_tileSwapBuffer) {
        m_gameLogic.GridControl().CheckEdgeCrossing(swap.tile, swap.from, swap.to, true);
    }
    // Comes last, with the flag already cleared, so that the next settled state can start a new
    // run.
    if (hasChanged) m_gameLogic.ChangeState(GamelogicState::Cascading);
}

bool ElevatorControl::Run() {
    // Both results are stored before they are combined, since a short-circuit would skip the
    // spawners after a climb. Elevators go first, so one spawned now cannot climb before a later
    // run.
    const bool haveMoved = RunElevators();
    const bool hasSpawned = RunSpawners();
    if (hasSpawned) m_gameLogic.GridControl().TriggerQueuedBoosters();
    if (haveMoved || hasSpawned) {
        for (ElevatorComponent* elevator : m_elevators) elevator->ResetHitBudget();
    }
    // Counting follows spawning: at a rate of 0.5 the counter reaches 1 after the second run, and
    // the third can spawn.
    for (ElevatorSpawnerComponent* spawner : m_spawners) spawner->Step();
    return haveMoved || hasSpawned;
}

bool ElevatorControl::RunElevators() {
    // Highest first. With hit elevators at y 3 and 4 of one column, the upper one swaps to 5 and
    // the lower one then changes places with the tile pushed down to 4. The other way round, the
    // lower one would push the upper one down.
    m_elevators.Sort([](const ElevatorComponent* a, const ElevatorComponent* b) { return b->Y() - a->Y(); });
    int32_t climbed = 0;
    bool hasCollected = false;
    for (int32_t i = 0; i < m_elevators.Count(); ++i) {
        if (m_elevators[i]->Step(climbed, m_tileSwapBuffer)) ++climbed;
        if (m_elevators[i]->CollectAtTop()) hasCollected = true;
    }
    return climbed > 0 || hasCollected;
}

bool ElevatorControl::RunSpawners() {
    bool hasSpawned = false;
    ElevatorSpawnerComponent* spawner = GetNextSpawner();
    while (spawner && m_gameLogic.GridControl().CanSpawnTile(*m_elevatorType, 1)) {
        spawner->SpawnNext(m_elevatorType);
        hasSpawned = true;
        spawner = GetNextSpawner();
    }
    return hasSpawned;
}

ElevatorSpawnerComponent* ElevatorControl::GetNextSpawner() {
    // The unsigned sum wraps where a signed one could overflow, which C++ leaves undefined. Equal
    // step count and seed give the same pick from the same candidates.
    m_random.SetSeed(static_cast<int32_t>(static_cast<uint32_t>(m_gameLogic.StepCount()) +
                                          static_cast<uint32_t>(m_gameLogic.Random().GetSeed())));
    const GenericList<ElevatorSpawnerComponent*> able =
        m_spawners.FindAll([](const ElevatorSpawnerComponent* spawner) { return spawner->CanSpawn(); });
    return able.IsEmpty() ? nullptr : able[m_random.Range(0, able.Count())];
}

} // namespace Core::GameShared
