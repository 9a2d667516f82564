#pragma once

#include "core/board/config/objective.h"
#include "core/board/runtime/fnv_hash32.h"
#include "core/board/runtime/game_random.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"
#include "core/rules/command_input.h"
#include "core/rules/game_event_manager.h"
#include "core/rules/matching/move_suggestion_finder.h"
#include "core/rules/turn_events.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>

namespace Core::GameShared {

enum class BoosterType : int32_t;
enum class PowerUpType : int32_t;
enum class TileType : int32_t;

class Cell;
class DebugLogger;
class Economy;
class EndConditionGroup;
class GameStats;
class Grid;
class GridControl;
class IConsumableActionHandler;
class IGridActionHandler;
class IHardIAPFinder;
class IMetaGameInventory;
class LevelHeap;
class PowerUpControl;
class ScoreControl;
struct CoreConfiguration;
struct EconomyConfiguration;
struct ForcedMove;
struct LevelConfiguration;
struct LuckConfiguration;
struct ObjectiveStatus;
struct SessionConfiguration;
struct StaticConfiguration;

// The rules of one attempt at a level. The driver queues commands and steps the engine; every step runs one phase of
// the board and reports what happened. The same configurations, seed and commands give the same reports and hashes.
//
// After an exception the instance is dead: its driver leaves the level.
//
// A piece that stands in the editor has no game logic, so what pieces and components are handed is a pointer, and none
// there. Whoever takes a reference exists only in a level.
class Gamelogic final : public GameEventManager::IEventListener {
public:
    using GameState = GamelogicState;
    using GameCommand = GameShared::GameCommand;
    using CommandInput = GameShared::CommandInput;
    using MoveCommand = GameShared::MoveCommand;
    using MovesPurchasedCommand = GameShared::MovesPurchasedCommand;
    using HardIAPPurchasedCommand = GameShared::HardIAPPurchasedCommand;
    using SoftIAPPurchasedCommand = GameShared::SoftIAPPurchasedCommand;
    using TriggerTileCommand = GameShared::TriggerTileCommand;
    using ActivatePowerUpCommand = GameShared::ActivatePowerUpCommand;
    using ActivatePreGameBoostersCommand = GameShared::ActivatePreGameBoostersCommand;
    using MovesAcquiredFromAdCommand = GameShared::MovesAcquiredFromAdCommand;

    // Loads the level and reports the first board. The configurations, handlers and the inventory must outlive the
    // engine, which plays a copy of the level. Without a handler or inventory, one that does nothing stands in.
    static std::unique_ptr<Gamelogic>
    Create(const GameShared::StaticConfiguration& staticConfig, const EconomyConfiguration& economyConfig,
           const LuckConfiguration& luckConfig, const GameShared::CoreConfiguration* coreConfig,
           const GameShared::SessionConfiguration& sessionConfig, const GameShared::LevelConfiguration& levelConfig,
           IGridActionHandler* gridActionHandler = nullptr, IConsumableActionHandler* consumableActionHandler = nullptr,
           IMetaGameInventory* inventory = nullptr, IHardIAPFinder* hardIapFinder = nullptr);
    ~Gamelogic() override;

    // Driving
    void RunCommand(std::shared_ptr<const CommandInput> command);
    // Runs the queued commands, then one phase. True when the engine is at rest instead; nothing is reported then.
    bool Step();
    void Dispose();

    // What the commands do
    void Move(int32_t fromX, int32_t fromY, int32_t toX, int32_t toY);
    void TriggerTile(int32_t x, int32_t y);
    void ActivatePowerUp(PowerUpType type, int32_t x, int32_t y);
    void ActivatePowerUp(PowerUpType type, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY);
    void ActivatePreGameBoosters();
    void PurchaseMoves(const std::string& productId, const std::string& error);

    void CheatDamage(Point point);
    void CheatWin();
    void CheatLose();
    void CheatInventory() { m_hasCheated = true; }
    void CheatSeed() { m_hasCheated = true; }

    // For the parts of the engine
    int32_t NewId() { return m_idCounter++; }
    void ChangeState(GameState state);
    void GridChanged(int32_t gridNumber);
    void OnEvent(const GameEventManager::Event& event) override;

    LevelHeap& Heap() const { return *m_heap; }
    GameRandom& Random() { return m_random; }
    GameEventManager& EventManager() const { return *m_eventManager; }
    IGridActionHandler& GridActionHandler() const { return *m_gridActionHandler; }
    IConsumableActionHandler& ConsumableActionHandler() const { return *m_consumableActionHandler; }
    GameShared::ScoreControl& ScoreControl() const { return *m_scoreControl; }
    GameShared::GridControl& GridControl() const { return *m_gridControl; }
    GameShared::Economy& Economy() const { return *m_economy; }
    GameShared::GameStats& GameStats() const { return *m_gameStats; }
    GameShared::DebugLogger& DebugLogger() const { return *m_debugLogger; }
    const GameShared::StaticConfiguration& StaticConfiguration() const { return *m_staticConfig; }
    const GameShared::CoreConfiguration& CoreConfiguration() const { return *m_coreConfig; }
    const GameShared::SessionConfiguration& SessionConfiguration() const { return *m_sessionConfig; }
    GameShared::LevelConfiguration& LevelConfiguration() const { return *m_levelConfig; }

    // Queries
    GameState State() const { return m_gameState; }
    int32_t StepCount() const { return m_stepCounter; }
    int32_t StepWithoutInputCount() const { return m_stepsWithoutInput; }
    int32_t CommandsProcessed() const { return m_commandsProcessed; }
    int32_t MovesMade() const { return m_movesMade; } // counts from 0
    int32_t MovesDuringCurrentGrid() const { return m_movesDuringCurrentGrid; }
    int32_t CurrentGrid() const { return m_currentGrid; }
    bool IsMultiGrid() const { return m_isMultiGrid; }
    int32_t MultiGridLoopCount() const;
    bool IsSlidingGrid() const;
    bool IsCheatWin() const { return m_cheatWin; }
    bool HasCheated() const { return m_hasCheated; }
    bool IsLevelAnalyzer() const { return m_isLevelAnalyzer; }
    void SetIsLevelAnalyzer(bool value) { m_isLevelAnalyzer = value; }
    const std::set<PowerUpType>& FreePowerUps() const { return m_freePowerUps; }
    void AddFreePowerUp(PowerUpType type) { m_freePowerUps.insert(type); }
    int64_t MovesLeft() const;

    bool HasInitializedEndConditions() const { return m_endConditions != nullptr; }
    bool IsLevelCompleted() const;
    bool IsLevelFailed() const;
    bool IsRunningLevelComplete() const { return m_hasHandledLevelComplete; }
    bool ShouldConvertExtraMovesToBoosters() const { return true; }
    bool ShouldTriggerBoostersOnLevelComplete() const { return true; }

    bool CanSpin() const;
    bool CanSwap(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y, bool checkForcedMove = false) const;
    bool CanStartMove(int32_t x, int32_t y) const;
    bool IsValidMove(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y) const;
    bool CanTriggerObject(int32_t x, int32_t y, bool checkForcedMove) const;
    bool CanActivatePowerUp(PowerUpType type, int32_t x, int32_t y) const;
    bool CanActivatePowerUp(PowerUpType type, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) const;

    int32_t GetTileId(int32_t x, int32_t y) const;
    int32_t GetLayerId(int32_t x, int32_t y) const;
    std::unique_ptr<Grid> GetGridCopy() const;
    std::optional<MoveSuggestionFinder::Suggestion> GetSuggestedMove(bool includeForcedMove) const;
    std::optional<MoveSuggestionFinder::Suggestion> GetForcedMoveSuggestion() const;
    std::optional<ForcedMove> GetForcedMove() const;
    // The tile ids of every match the swap would make; nothing when there is nothing to swap.
    std::optional<GenericList<GenericList<int32_t>>> GetPotentialSwapMatches(Point source, Point target) const;
    // The id of the booster that would turn if the two were combined, else -1.
    int32_t GetPotentialSwapRotatedBooster(Point source, Point target);
    // The cells that the booster would hit if it were swapped to (x, y), or tapped where it stands.
    GenericList<Point> GetBoosterAffectedCells(int32_t id, int32_t x, int32_t y) const;
    BoosterType GetBoosterType(int32_t id) const;
    GenericList<Point> GetMetaCollectibleCells(const std::string& type) const;
    static GenericList<Point> CellsToPoints(const GenericList<Cell*>& cells);

    const GenericList<Objective>& Objectives() const;
    GenericList<ObjectiveStatus> GetObjectiveStatus() const;
    // None without such an objective. Kept up to date in place: copy it to keep it.
    const ObjectiveStatus* GetObjectiveStatus(ObjectiveType type) const;
    // Objective items still on the board.
    int32_t CountObjectives(bool checkOnlyVisibleGrid = false, TileType tileTypeToIgnore = TileType{});
    int64_t GetScore() const;

    int32_t GetCurrentStateHash();
    // The same without the moves left, for plays that differ only in those.
    int32_t GetGameplayStateHash();

    int32_t GamePlayMovesMade = 0;

private:
    Gamelogic(const GameShared::StaticConfiguration& staticConfig, const GameShared::CoreConfiguration* coreConfig,
              const GameShared::SessionConfiguration& sessionConfig, const GameShared::LevelConfiguration& levelConfig,
              IGridActionHandler* gridActionHandler, IConsumableActionHandler* consumableActionHandler);

    void Load(const EconomyConfiguration& economyConfig, const LuckConfiguration& luckConfig,
              IMetaGameInventory& inventory, IHardIAPFinder* hardIapFinder);
    void AddEndConditions();
    void CollectFreePowerUps();
    void RunPendingCommands();
    void RunPendingCommand(std::shared_ptr<const CommandInput> command);
    void CheckLevelEnd();
    void HashBoard();

    // The heap holds everything that ever stood on the board, so it goes last.
    std::unique_ptr<LevelHeap> m_heap;
    FNVHash32 m_stateHashFunc;
    GameRandom m_random;
    std::unique_ptr<GameShared::GameEventManager> m_eventManager;
    std::unique_ptr<GameShared::GridControl> m_gridControl;
    std::unique_ptr<GameShared::ScoreControl> m_scoreControl;
    std::unique_ptr<PowerUpControl> m_powerUpControl;
    IGridActionHandler* m_gridActionHandler;
    EndConditionGroup* m_endConditions = nullptr;
    GenericList<Objective> m_objectives;
    std::unique_ptr<GameShared::GameStats> m_gameStats;
    std::unique_ptr<GameShared::DebugLogger> m_debugLogger;
    GameState m_gameState = GameState::Idle;
    const GameShared::StaticConfiguration* m_staticConfig;
    const GameShared::CoreConfiguration* m_coreConfig;
    const GameShared::SessionConfiguration* m_sessionConfig;
    std::unique_ptr<GameShared::LevelConfiguration> m_levelConfig;
    std::unique_ptr<GameShared::Economy> m_economy;
    IConsumableActionHandler* m_consumableActionHandler;
    int32_t m_idCounter = 1;
    int32_t m_commandsProcessed = 0;
    int32_t m_stepCounter = 0;
    int32_t m_currentGrid = 1;
    int32_t m_movesMade = 0; // counted before the swap or tap is checked
    int32_t m_movesDuringCurrentGrid = 0;
    int32_t m_stepsWithoutInput = 0;
    bool m_isMultiGrid = false;
    bool m_hasHandledLevelComplete = false;
    bool m_cheatWin = false;
    bool m_hasCheated = false;
    bool m_isLevelAnalyzer = false;
    GenericList<std::shared_ptr<const CommandInput>> m_pendingCommands;
    std::set<PowerUpType> m_freePowerUps;
    bool m_isDisposed = true; // until the level is loaded
};

} // namespace Core::GameShared
