#pragma once

#include "core/board/config/sub_grid.h"
#include "core/board/config/tile_descriptor.h"
#include "core/board/runtime/enum_dictionary.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"
#include "core/board/runtime/ring_buffer.h"
#include "core/rules/game_event_manager.h"
#include "core/rules/matching/match_finder.h"
#include "core/rules/matching/move_finder.h"
#include "core/rules/turn_events.h"
#include "core/rules/turns/cascader.h"

#include <algorithm>
#include <cstdint>
#include <memory>
#include <optional>
#include <set>

namespace Core::GameShared {

enum class DamageType : int32_t;
enum class LayerType : int32_t;
enum class MatchGroup : int32_t;
enum class TileType : int32_t;

class BoosterChainResolver;
class BoosterComponent;
class Cell;
class ConsumerControl;
class ConveyorBeltControl;
class DynamicTuner;
class ElevatorControl;
class FNVHash32;
class GameRandom;
class Gamelogic;
class Grid;
class GridControl;
class GridObjectFactory;
class GridObjectInstance;
class ITilePathComponent;
class Layer;
class LayerInstance;
class LuckControl;
class MetaCollectibleControl;
class MoveSuggestionFinder;
class RevealControl;
class ShrinkingControl;
class TileInstance;
class WaterControl;
struct AllowedNewTile;
struct CarpetSpread;
struct LevelConfiguration;
struct LuckConfiguration;
struct PreGameBooster;
struct PreGameBoosterConfig;
struct TileSpawnerGroup;

// What one move did to the room on the board.
struct MoveStats {
    bool isStarted = false;
    int32_t numAvailableMoves = 0;
    int32_t numBlockingTilesBefore = 0;
    int32_t numBlockingTilesAfter = 0;

    bool DidExpandPlayArea() const { return numBlockingTilesAfter < numBlockingTilesBefore; }
};

// How a tile is hit.
struct TileDamageOptions {
    bool giveScore = true;
    bool ignoreCanBeDamaged = false;
    bool leaveActionOpen = false; // the caller of a counted hit closes its report after reporting more inside it
    int32_t damage = 1;
    MatchGroup damageGroup{};
};

// What may still be spawned of one tile. The counters run down as tiles appear; -1 means no limit.
class AllowedNewTileLimit {
public:
    AllowedNewTileLimit(std::shared_ptr<const GroupedTileType> tile, int32_t totalLimit, int32_t onGridLimit)
        : groupedTile(std::move(tile)), m_totalLimit(totalLimit), m_totalLimitCounter(totalLimit),
          m_onGridLimit(onGridLimit), m_onGridLimitCounter(onGridLimit) {}

    bool HasTotalLimit() const { return m_totalLimit >= 0; }
    int32_t TotalLimit() const { return m_totalLimitCounter; }
    void SetTotalLimit(int32_t value) { m_totalLimitCounter = std::min(value, m_totalLimit); }

    bool HasOnGridLimit() const { return m_onGridLimit >= 0; }
    int32_t OnGridLimit() const { return m_onGridLimitCounter; }
    void SetOnGridLimit(int32_t value) { m_onGridLimitCounter = value; }

    std::shared_ptr<const GroupedTileType> groupedTile;

private:
    int32_t m_totalLimit;
    int32_t m_totalLimitCounter;
    int32_t m_onGridLimit;
    int32_t m_onGridLimitCounter;
};

// The board of one level: loads and fills it, resolves turns, and damages, collects and disposes what stands on it.
// Cell indices are x + width * y with the bottom row first; layout indices list the top row first.
class GridControl final : public GameEventManager::IEventListener {
public:
    using Descriptor = std::shared_ptr<const GroupedTileType>;
    using GameState = GamelogicState;
    using MoveStats = GameShared::MoveStats;

    static constexpr int32_t MAX_RESHUFFLE_ITERATIONS = 5;

    enum class FillTileResult : int32_t { Filled = 0, FillRandom = 1, FillRandomNonMatching = 2, RandomChildTile = 3 };

    class ITileFiller {
    public:
        virtual ~ITileFiller() = default;
        // Gives every cell of the list a tile.
        virtual void FillTiles(const GenericList<Cell*>& cells) = 0;
    };

    // Which tile each random matchable type of one tile group stands for in this level.
    struct RandomMatchableGroup {
        EnumDictionary<TileType, Descriptor> mapping;
    };

    // What left play in this phase and waits to be handed back to the factory.
    struct DisposedObjects {
        GenericList<TileInstance*> tiles;
        GenericList<LayerInstance*> layers;
    };

    struct DelayedDestroy {
        GridObjectInstance* gridObject = nullptr;
        bool giveScore = false;
    };

    explicit GridControl(Gamelogic& gamelogic);
    ~GridControl() override;
    void Dispose();

    // Loading
    void LoadLevel(LevelConfiguration& level, const LuckConfiguration& luckConfiguration);
    SubGrid* GetSubGridConfig(int32_t number) const;
    SubGrid* GetCurrentSubGrid() const;
    bool IsHiddenByExpansionArea(const Cell& cell) const;
    bool IsCellHiddenByExpansionArea(int32_t layoutIndex) const;
    bool HasCellBelow(const Cell& cell) const;
    void Slide(int32_t amount);
    void Slide();
    void SpawnPreGameBoosters();
    bool IsBoosterType(const GroupedTileType& descriptor) const;
    bool IsBoosterType(TileType type) const;

    // Tiles in cells. CreateTile puts the tile into the cell; TileCreated then reports it.
    TileInstance* CreateTile(Cell* cell, TileType type);
    TileInstance* CreateTile(Cell* cell, const Descriptor& descriptor);
    void TileCreated(TileInstance* tile, const Point& position);
    void ReplaceTile(Cell* cell);

    // Fill
    void FillGrid(const ExpansionArea* area = nullptr);
    void FillLayers();
    MatchGroup GetUnderlyingGroup(const TileInstance& tile) const;

    // Spawn limits
    void InitAllowedTileLimit(const Descriptor& descriptor, int32_t totalLimit, int32_t onGridLimit);
    bool CanSpawnTile(const GroupedTileType& descriptor, int32_t amount) const;
    bool IsTileSpawnLimitReached(TileType type, int32_t compositeIdOnSpawn, int32_t amount) const;
    bool IsTileOnGridLimitReached(TileType type, int32_t compositeId, int32_t amount) const;
    void TileAdded(const GroupedTileType& descriptor);
    void TileAdded(TileType type, int32_t compositeIdOnSpawn, int32_t compositeId);
    void TileRemoved(TileType type, const GroupedTileType* descriptor);
    void TileUpdated(TileType type, int32_t previousCompositeId, int32_t newCompositeId);
    void AddTilesToTotalLimit(TileType type, int32_t compositeIdOnSpawn, int32_t amount);
    void AddTilesToOnGridLimit(TileType type, int32_t compositeId, int32_t amount);
    int32_t GetTileCount(TileType type) const;
    bool IsAllowedTile(TileType type) const;

    // Random cells of the visible rows. They return what they find, at worst an empty list.
    GenericList<Cell*> GetRandomCellsWithMatchable(int32_t count, GameRandom& random);
    GenericList<Cell*> GetRandomAdjacentCellsWithMatchable(int32_t count, const GenericList<Cell*>* preferredCells,
                                                           GameRandom& random, bool fallBackToNearestPair);
    GenericList<Cell*> GetRandomCellsWithNoObjective(int32_t count, GameRandom& random);
    GenericList<Cell*> GetRandomAdjacentCellsWithNoObjective(int32_t count, GameRandom& random);
    GenericList<Cell*> GetRandomEmptyOrMatchableCells(int32_t count, GameRandom& random);

    // Does an objective of the level want it? With `onlyIncomplete`, objectives already met do not count.
    bool IsObjective(const TileInstance& tile, bool onlyIncomplete) const;
    bool IsObjective(const GroupedTileType& descriptor, bool onlyIncomplete) const;
    bool IsObjective(TileType type, bool onlyIncomplete) const;
    bool IsObjective(const LayerInstance& layer, bool onlyIncomplete) const;
    bool IsObjective(const Layer& layer, bool onlyIncomplete) const;
    bool IsObjective(LayerType type, bool onlyIncomplete) const;
    bool IsObjectiveTileCell(const Cell& cell, bool onlyIncomplete) const;
    bool HasRescueObjective() const;

    // Turns
    void Step(GameState state);
    bool SwapTilesMove(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y);
    // For power-ups, which are not bound by the rules of a move.
    void SwapTiles(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y, bool triggerBoosters);
    void PerformSwap(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y, bool triggerBoosters);
    bool TriggerTile(int32_t x, int32_t y);
    void QueueTriggeredTile(TileInstance* tile);
    void QueueBooster(BoosterComponent* booster);
    void QueuePostCascadeBooster(BoosterComponent* booster);
    void RemoveBoosterFromQueues(BoosterComponent* booster);
    void TriggerQueuedBoosters();
    void TriggerMatchedBoosters();
    void TriggerPostCascadeBoosters();
    void RunCascader();
    void Update();
    void Reshuffle();
    void LevelCompleted();
    bool ShouldLoadNextGrid() const;
    bool LoadNextGrid();
    void UpdateSlide();
    bool DestroyCascadeBlockers();
    void DestroyTiles(TileType type, bool giveScore);
    // The marked cell edge that a tile crosses between two cells, if any.
    std::optional<EdgeCrossingArg> CheckEdgeCrossing(TileInstance* tile, Cell* from, Cell* to, bool triggerEvent);
    void TilePathCreated(ITilePathComponent* path);
    void PopForcedMove();
    void OnEvent(const GameEventManager::Event& event) override;
    void Hash(FNVHash32& hash) const;

    // Rules and queries of a turn
    bool CanSwap(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y, bool checkForcedMove = false) const;
    bool IsValidMove(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y);
    bool SwapCombinesBoosters(const TileInstance* from, const TileInstance* to) const;
    bool SwapTriggersTile(const TileInstance* from, const TileInstance* to) const;
    bool SwapCreatesMatch(Cell* from, Cell* to);
    bool CanStartMove(int32_t x, int32_t y) const;
    bool CanTriggerTile(int32_t x, int32_t y, bool checkForcedMove) const;
    bool CanSpin() const;
    bool HasMoves();
    // All that the player can do. At rest they are listed already.
    const GenericList<std::shared_ptr<const MoveFinder::Move>>& AvailableMoves();
    std::optional<ForcedMove> GetForcedMove() const;
    std::shared_ptr<const MoveFinder::Move> GetForcedMoveSuggestion();
    std::shared_ptr<const MoveFinder::Move> GetSuggestedMove(bool includeForcedMove);
    int32_t GetTileId(int32_t x, int32_t y) const;
    int32_t GetLayerId(int32_t x, int32_t y) const;
    TileInstance* GetTileById(int32_t id) const;
    std::unique_ptr<GameShared::Grid> GetGridCopy() const;
    // Nothing when a cell is missing or the source cell is empty.
    std::optional<GenericList<std::shared_ptr<const MatchFinder::Match>>> GetSwapMatches(const Point& source,
                                                                                         const Point& target);
    GenericList<Cell*> GetBoosterMoveAffectedCells(int32_t id, int32_t x, int32_t y);
    bool IsOffScreen(const Point& point) const;
    bool IsOffScreen(int32_t x, int32_t y) const;
    int32_t GetNumBlockingTiles() const;
    // The nearest of a list, none when there is none. Of several the first one.
    Cell* FindClosestEmptyCell(const GenericList<Cell*>& cells, int32_t x, int32_t y) const;
    TileInstance* FindClosestTile(const GenericList<TileInstance*>& tiles, int32_t x, int32_t y) const;
    // The cell itself if nothing stands there, else the nearest free one of the board or of the list.
    Cell* GetClosestFreeCell(Cell* cell) const;
    Cell* GetClosestFreeCell(Cell* cell, const GenericList<Cell*>& validCells) const;

    // Damage, collection and disposal
    // One hit on a tile, or on the whole that it is a part of. False when nothing was there to be hit.
    bool DamageTile(TileInstance* tile, const TileDamageOptions& hit = {});
    void DamageTiles(const GenericList<TileInstance*>& tiles, bool giveScore, MatchGroup damageGroup);
    // Collects a tile. A booster is queued to fire instead; some types wait for the end of the phase.
    void DestroyTile(TileInstance* tile, bool giveScore, bool destroyDelayedCollect = false);
    bool IsTileDisposed(const TileInstance* tile) const;
    bool IsLayerDisposed(const LayerInstance* layer) const;
    void AddToDisposedTiles(TileInstance* tile);
    void AddToDisposedLayers(LayerInstance* layer);
    void DamageLayer(LayerInstance* layer, bool giveScore, MatchGroup damageGroup = MatchGroup{});
    void DestroyLayer(LayerInstance* layer, bool giveScore, bool destroyDelayed = false);
    void NotifyLayerCollected(LayerInstance* layer, bool giveScore);
    // Hands what was collected or replaced back to the factory.
    void DisposeObjects();
    void MakeTemporarilyIndestructible(TileInstance* tile);
    void ClearTemporarilyIndestructible();
    // The main object that a covered piece belongs to; none when it is gone.
    TileInstance* ResolveTile(TileInstance* tile) const;
    LayerInstance* ResolveLayer(LayerInstance* layer) const;
    void FindBreakableNeighbors(Cell* cell, GenericList<TileInstance*>& neighborTiles,
                                GenericList<LayerInstance*>& damagedLayers, MatchGroup matchedGroup);
    void FindBreakableNeighbors(Cell* cell, GenericList<TileInstance*>& neighborTiles, MatchGroup matchedGroup,
                                bool allowNonBlockers, GenericList<TileInstance*>* hitTiles);
    LayerInstance* FindBreakableLayerInTile(TileInstance* tile, const GenericList<LayerInstance*>& damagedLayers,
                                            DamageType damageType);
    bool CanDamageLayerThroughTile(const TileInstance* tile) const;
    LayerInstance* FindBreakableLayerInCell(Cell* cell, const GenericList<LayerInstance*>& damagedLayers,
                                            DamageType damageType);
    void DamageWallsAroundCell(Cell* cell, BoosterComponent* source, MatchConfig::Direction direction);
    bool FindWallsNextToCell(const Cell* cell, GenericList<LayerInstance*>& walls) const;
    // CreateLayer puts the layer into the cell; LayerCreated then reports it.
    LayerInstance* CreateLayer(Cell* cell, LayerType type);
    void LayerCreated(LayerInstance* layer, const Point& position);
    // Removes without collecting, to make room.
    void ReplaceTile(TileInstance* tile);
    void ReplaceLayers(Cell* cell, bool replaceIgnored);
    void ReplaceLayer(LayerInstance* layer);
    void SpreadCarpet(const CarpetSpread& spread);
    void SpreadCarpet(Cell* cell, LayerType carpetType, const std::optional<Point>& origin);

    GameShared::Grid& Grid() const { return *m_grid; }
    GameShared::GridObjectFactory& GridObjectFactory() const { return *m_tileFactory; }
    GameShared::BoosterChainResolver& BoosterChainResolver() const { return *m_boosterChainResolver; }
    GameShared::RevealControl& RevealControl() const { return *m_revealControl; }
    GameShared::ConveyorBeltControl& ConveyorBeltControl() const { return *m_conveyorBeltControl; }
    GameShared::ElevatorControl& ElevatorControl() const { return *m_elevatorControl; }
    GameShared::ConsumerControl& ConsumerControl() const { return *m_consumerControl; }
    GameShared::ShrinkingControl& ShrinkingControl() const { return *m_shrinkingControl; }
    GameShared::WaterControl& WaterControl() const { return *m_waterControl; }
    const GenericList<ExpansionAreaState>& ExpansionAreaStates() const { return m_expansionAreaStates; }
    int32_t ButterflyMultiplier() const { return m_butterflyMultiplier; }
    int32_t VisibleGridMinY() const { return m_yMin; }
    int32_t VisibleGridMaxY() const { return m_yMax; }
    int32_t MultiGridLoopCount() const { return m_multiGridLoopCount; }
    int32_t SlideOffset() const { return m_slideOffset; }
    bool IsSlidingGrid() const { return m_visibleHeight > 0; }
    bool IsLoadingGrid() const { return m_isLoadingGrid; }
    bool HasSpawnedPreGameBoosters() const { return m_preGameBoostersSpawned; }

private:
    // A cell of a fill that still gets a random tile, or a predefined one whose innermost level is random.
    struct FillPlace {
        Cell* cell = nullptr;
        Descriptor descriptor; // none for a wholly random tile
    };
    using PreDefinedTiles = RingBuffer<Descriptor>;
    using PreDefinedLayers = RingBuffer<LayerTypeStack>;

    // Loading
    void CreateControls(const LuckConfiguration& luckConfiguration);
    void CreateMechanics();
    void LoadSingleGrid(SubGrid& subGrid);
    bool PreviewGrids();
    void LoadGrid(SubGrid* subGrid);
    void ClearGrid(bool clearStatic);
    void ClearTile(Cell& cell);
    void ClearLayers(Cell& cell);
    int32_t ToLayoutIndex(const Point& position) const;
    void LoadGridLayout(const GridLayout& layout);
    Cell* InitCell(const GridLayout& layout, const Point& position);
    void InitSpawnersBelow(const Cell& source);
    void InitGridTopSpawners(const GridLayout& layout);
    void InitRevealedCellSpawnerGroup(Cell& cell);
    void LoadExpansionAreas(SubGrid& subGrid);
    // The caller drops the state afterwards.
    void RevealExpansionArea(const ExpansionAreaState& state);
    bool IsGeneratorSpawnerGroup(const TileSpawnerGroup& spawnerGroup) const;
    void CreateGenerators();
    void NotifyCellCreated(const Cell& cell);
    void NotifyCreatedCells();
    void InitTilePaths();
    void RigSpin();
    void RigCascade();
    GenericList<Descriptor> GetTileList(const GenericList<int32_t>& entries);
    GenericList<LayerTypeStack> GetLayerList(const GenericList<LayerStack>& stacks) const;
    LayerTypeStack GetLayerTypes(const LayerStack& stack) const;
    void UpdateVerticalRange();
    void SetSlideOffset(int32_t offset);
    void InitDynamicTuner();
    void RevertDynamicTuner();
    int32_t ResolveButterflyMultiplier() const;

    // Tiles in cells
    const Override* GetComponentOverrides(const Cell& cell) const;
    void CreateCoveredParts(const TileInstance& tile);
    void RecomputeCompositeTileTypeId(TileInstance& tile);
    void ApplyTileOverrides(TileInstance& tile);

    // Pre-game boosters
    void SpawnPreGameBooster(const PreGameBooster& booster, const PreGameBoosterConfig& config);
    GenericList<Cell*> ChoosePreGameBoosterCells(const PreGameBooster& booster, int32_t count, bool adjacent);
    GenericList<Cell*> GetPreGameBoosterCells(const PreGameBooster& booster, int32_t count, bool adjacent);
    const GenericList<int32_t>* GetPreGameBoosterPoints(const std::string& id) const;

    // Fill
    void GetMissingTileCells(GenericList<Cell*>& randomCells, GenericList<Cell*>& nonMatchingCells,
                             const ExpansionArea* area);
    PreDefinedTiles GetAreaTiles(const ExpansionArea& area) const;
    PreDefinedLayers GetAreaLayers(const ExpansionArea& area) const;
    FillTileResult FillTile(Cell* cell, GenericList<FillPlace>& childTiles, PreDefinedTiles& tiles);
    void FillTile(Cell* cell, const Descriptor& descriptor);
    Descriptor DrawNonMatchingChild(const Cell& cell, const Descriptor& descriptor);
    void FillLayer(Cell* cell, bool initial, PreDefinedLayers& layers);
    void FillRandomCells(const GenericList<Cell*>& randomCells, const GenericList<Cell*>& nonMatchingCells);
    void FillOnScreenLimited(GenericList<FillPlace>& places);
    bool FillOnScreenLimitedTile(GenericList<FillPlace>& places, int32_t tileGroup, const AllowedNewTile& tile);
    void RevertRandomCells(const GenericList<Cell*>& cells);
    void RemoveInvalidPreGameBoosterCells();
    void InitRandomMatchableGroups();
    static bool IsRandomMatchableGroup(const GroupedTileType& descriptor);
    RandomMatchableGroup& GetRandomMatchableGroup(const GroupedTileType& descriptor);
    Descriptor MapRandomMatchableGroup(const Descriptor& descriptor);
    // Stands for a tile that is drawn, and booked, on its own.
    static bool IsRandomTile(TileType type);
    // The entry that counts a tile, -1 for none.
    int32_t ResolveTotalTileLimit(TileType type, int32_t compositeIdOnSpawn) const;
    int32_t ResolveOnGridTileLimit(TileType type, int32_t compositeId) const;

    // Random cells
    static GenericList<Cell*> TakeRandomCells(GenericList<Cell*>& cells, int32_t count, GameRandom& random);
    template<class Filter> GenericList<Cell*> FindVisibleCells(const Filter& accepts) const;
    GenericList<Cell*> FindMatchableCells(const IFilter<Cell*>& filter) const;
    GenericList<Cell*> FindNonObjectiveCells(const IFilter<Cell*>& filter) const;
    GenericList<Cell*> FindStableEmptyCells() const;
    GenericList<Cell*> FindRandomArea(GenericList<Cell*> seeds, int32_t count, const IFilter<Cell*>& filter,
                                      GameRandom& random, GenericList<Cell*>* triedSeeds = nullptr);
    GenericList<Cell*> FindRandomMatchableArea(const GenericList<Cell*>& cells, int32_t count); // within these
    bool IsOpenObjective(ObjectiveType type) const;

    // Turns
    void StartMove();
    void EndMove();
    void ClearTileMovement();
    void StepCascading();
    void StepMatching();
    void StepUpdating();
    void RevealExpansionAreas();
    void TriggerBoosters(const GenericList<BoosterComponent*>& boosters, bool afterCascade);
    void SpawnRewardTiles(TileType type, int64_t amount);

    // Matches
    GenericList<TileInstance*> FindRescuedTiles() const;
    void CollectMatches(const GenericList<TileInstance*>& rescuedTiles);
    void CollectMatch(const std::shared_ptr<const MatchFinder::Match>& match);
    void CollectMatchedTile(TileInstance* tile, LayerType carpet);
    void DamageAroundMatch(const MatchFinder::Match& match);
    void SpawnMatchTile(const MatchFinder::Match& match);
    Cell* FindCellForMatchTile(const MatchFinder::Match& match) const;

    // Moves
    bool CheckForcedMove(const Cell& from, const Cell& to) const;
    void CombineBoosters(TileInstance* moved, TileInstance* other, LayerType carpet);
    void TriggerSwappedTile(TileInstance* tile, TileInstance* swappedWith, LayerType carpet);
    static std::shared_ptr<const MatchFinder::Match> MatchOfBoosterSwap(TileInstance* booster, TileInstance* other);
    std::shared_ptr<const MatchFinder::Match> FindLargestMatchOfSwap(Cell& source, Cell& target);

    // The end of a level and of a board
    bool HasVisibleBoosters() const;
    void LevelCompletedBoosters();
    void PlaceLevelCompleteBoosters();
    void PlaceLevelCompleteBooster(Cell* cell, TileType type);
    void SettleCompletedLevel();
    void TriggerLevelCompletedBoosters();
    bool HasHiddenObjectives() const;

    // Damage, collection and disposal
    bool IsQueued(BoosterComponent* booster) const;

    Gamelogic& m_gamelogic;
    std::unique_ptr<GameShared::Grid> m_grid;
    std::unique_ptr<GameShared::GridObjectFactory> m_tileFactory;
    PreDefinedTiles m_preDefinedTiles;
    PreDefinedLayers m_preDefinedLayers;
    GenericList<ForcedMoveGroup> m_forcedMoves;
    std::unique_ptr<MatchFinder> m_matchFinder;
    std::unique_ptr<MoveFinder> m_moveFinder;
    std::unique_ptr<MoveSuggestionFinder> m_moveSuggester;
    std::unique_ptr<Cascader> m_cascader;
    LevelConfiguration* m_level = nullptr;
    GenericList<Descriptor> m_tileTypes;
    GenericList<RandomMatchableGroup> m_randomMatchableGroups; // one for each tile group
    ITileFiller* m_tileFiller = nullptr;
    Cascader::INewTilePicker* m_newTilePicker = nullptr;
    std::unique_ptr<GameShared::BoosterChainResolver> m_boosterChainResolver;
    std::unique_ptr<DynamicTuner> m_dynamicTuner;
    GenericList<BoosterComponent*> m_boosterTriggerQueue;
    GenericList<BoosterComponent*> m_postCascadeBoosterTriggerQueue;
    GenericList<TileInstance*> m_tileTriggerQueue;
    GenericList<TileInstance*> m_spawnedMatchTiles;
    GenericList<TileInstance*> m_temporarilyInvulnerableTiles;
    GenericList<Cell*> m_validPreGameBoosterCells;
    GenericList<ExpansionAreaState> m_expansionAreaStates; // the areas not yet revealed
    GenericList<TileInstance*> m_generatorTiles;
    GenericList<ITilePathComponent*> m_tilePathsToInitialize;
    GenericList<std::shared_ptr<const MatchFinder::Match>> m_matchCache;   // of the running phase
    GenericList<std::shared_ptr<const MatchFinder::Match>> m_trialMatches; // of a swap that is only tried
    GenericList<std::shared_ptr<const MoveFinder::Move>> m_availableMoves;
    std::set<int32_t> m_hiddenByExpansionArea; // cell indices
    std::unique_ptr<GameShared::RevealControl> m_revealControl;
    std::unique_ptr<LuckControl> m_luckControl;
    std::unique_ptr<GameShared::ConveyorBeltControl> m_conveyorBeltControl;
    std::unique_ptr<GameShared::ElevatorControl> m_elevatorControl;
    std::unique_ptr<GameShared::ConsumerControl> m_consumerControl;
    std::unique_ptr<GameShared::ShrinkingControl> m_shrinkingControl;
    std::unique_ptr<GameShared::WaterControl> m_waterControl;
    std::unique_ptr<MetaCollectibleControl> m_metaCollectibleControl;
    MoveStats m_moveStats;
    bool m_conveyorBeltsWereUpdated = false;
    bool m_tilesShrunk = false;
    bool m_waterSpread = false;
    bool m_expansionAreasWereRevealed = false;
    bool m_tileWasCollected = false;
    bool m_tileWasDetected = false;
    int32_t m_multiGridLoopCount = 0;
    bool m_isLoadingGrid = false;
    int32_t m_butterflyMultiplier = 1;
    bool m_preGameBoostersSpawned = false;
    int32_t m_slideOffset = 0; // lowest visible row of a sliding board
    int32_t m_currentSlideStep = 0;
    int32_t m_slideSteps = 0;
    int32_t m_visibleHeight = 0; // 0: the board does not slide
    int32_t m_levelHeight = 0;
    int32_t m_yMin = 0; // the visible rows, both included
    int32_t m_yMax = 0;
    GenericList<DelayedDestroy> m_tilesToDestroyBeforeDispose;
    GenericList<DelayedDestroy> m_layersToDestroyBeforeDispose;
    GenericList<AllowedNewTileLimit> m_allowedTileLimits;
    bool m_hasTileLimits = false; // few levels have any
    EnumDictionary<TileType, int32_t> m_allowedOnGridTileCounts;
    DisposedObjects m_disposedObjects;
};

} // namespace Core::GameShared
