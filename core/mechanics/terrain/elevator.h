#pragma once

#include "core/board/model/game_component.h"
#include "core/board/runtime/game_random.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>
#include <memory>

namespace Core::GameShared {

struct GroupedTileType;
class Cell;
class GridControl;
class TileInstance;

// Elevators pushed this tile down.
struct TileSwapMetaInfo {
    TileInstance* tile = nullptr;
    Cell* from = nullptr;
    Cell* to = nullptr;
};

// A tile that climbs one cell for every hit, once the board has come to rest, and is collected at the top.
class ElevatorComponent : public GameComponent {
public:
    static constexpr int32_t MAX_DAMAGE = 4;

    // The rules of a column.
    static Cell* NextCellUpFrom(const GridControl& gridControl, const Cell& cell);
    static bool IsAtElevationTop(const GridControl& gridControl, const Cell& cell);
    static bool CanMoveUpFrom(const GridControl& gridControl, const Cell& cell);
    // Whether an elevator may change places with the tile of this cell.
    static bool IsValidForElevation(const Cell& cell);
    static bool IsElevationBlockedByLayer(const Cell& cell);
    static bool AlreadyTakenByElevator(const Cell& cell);

    void Init(GridObjectInstance* parent, Gamelogic* gamelogic) override;
    void Dispose(Gamelogic* gamelogic) override;
    void OnCreated(Gamelogic* gamelogic) override;
    void OnSwapped() override;
    void OnMovedToCell(Cell* cell, bool evaluationMove) override;
    void OnDamaged(Gamelogic* gamelogic) override;
    ComponentType GetComponentType() const override { return ComponentType::Elevator; }

    int32_t Y() const;
    void ResetHitBudget() { m_damageBudget = MAX_DAMAGE; }
    // Spends the hits taken; answers whether it climbed. `elevationIndex`: how many climbed before it.
    bool Step(int32_t elevationIndex, GenericList<TileSwapMetaInfo>& swapBuffer);

    // Answers whether it is gone now.
    bool CollectAtTop();

private:
    bool Elevate(GenericList<TileSwapMetaInfo>& swapBuffer);

    Gamelogic* m_gameLogic = nullptr;    // once the tile was reported
    int32_t m_damageBuffer = 0;          // hits not yet spent
    int32_t m_damageBudget = MAX_DAMAGE; // cells it may still climb until the board settles again
};

// Turns the tile of its cell into an elevator every now and then.
class ElevatorSpawnerComponent : public GameComponent {
public:
    static constexpr const char* SPAWN_RATE = "spawnrate";

    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    void Init(GridObjectInstance* parent, Gamelogic* gamelogic) override;
    void Dispose(Gamelogic* gamelogic) override;
    ComponentType GetComponentType() const override { return ComponentType::ElevatorSpawner; }

    void Step() { m_spawnCounter += m_spawnRate; }
    bool CanSpawn() const;
    void SpawnNext(const std::shared_ptr<const GroupedTileType>& elevatorType);

private:
    float m_spawnRate = 1;
    float m_spawnCounter = 0; // a spawn needs 1
    Gamelogic* m_gameLogic = nullptr;
};

// Runs elevators and their spawners whenever the board has settled after a move.
class ElevatorControl : public GameEventManager::IEventListener {
public:
    explicit ElevatorControl(Gamelogic& gamelogic);
    void Dispose();

    void RegisterElevator(ElevatorComponent* elevator);
    void UnregisterElevator(ElevatorComponent* elevator);
    void RegisterSpawner(ElevatorSpawnerComponent* spawner);
    void UnregisterSpawner(ElevatorSpawnerComponent* spawner);
    void OnEvent(const GameEventManager::Event& event) override;

private:
    // Answers whether the board has to settle again.
    bool Run();
    bool RunElevators();
    bool RunSpawners();
    ElevatorSpawnerComponent* GetNextSpawner();

    Gamelogic& m_gameLogic;
    GenericList<ElevatorSpawnerComponent*> m_spawners;
    GenericList<ElevatorComponent*> m_elevators;
    bool m_processingElevators = false;
    std::shared_ptr<const GroupedTileType> m_elevatorType;
    GameRandom m_random; // seeded anew for every choice, so that the game's own draws stay as they are
    GenericList<TileSwapMetaInfo> m_tileSwapBuffer;
};

} // namespace Core::GameShared
