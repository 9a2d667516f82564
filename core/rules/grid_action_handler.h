#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

struct ConveyorBelt;
struct ExpansionArea;
struct GridObjectEdges;
struct GroupedTileType;
struct SoftIAP;
enum class BoosterCombinations : int32_t;
enum class BoosterType : int32_t;
enum class GameplayRewardType : int32_t;
enum class LayerType : int32_t;
enum class MatchGroup : int32_t;
enum class MatchType : int32_t;
enum class ObjectiveType : int32_t;
enum class PowerUpType : int32_t;
enum class TileType : int32_t;

// What happened on the board, reported at once and in order, as a tree: a call opens a node below the open one
// and EndAction closes it, so the consequences of something are reported before its node is closed.
// Only RunActions, EndAction and CascadeEnded open nothing. RunActions ends a batch, with no node open.
//
// Objects are named by their id, -1 for none. A handler may read the engine and keep every argument, but it never
// changes or steps the engine from inside a call.
class IGridActionHandler {
public:
    virtual ~IGridActionHandler() = default;

    virtual void RunActions() = 0;
    virtual void GroupActions() = 0;    // the children happen together
    virtual void SequenceActions() = 0; // the children happen one after another
    virtual void EndAction() = 0;

    virtual void CellCreated(Point position, bool exists, bool isRescueExit, int32_t spawnerGroup) = 0;
    virtual void LevelStarted() = 0;
    virtual void LevelCompleted() = 0;
    virtual void LevelFailed() = 0;
    virtual void PreGameplayMove() = 0;
    virtual void CascadeStarted() = 0;
    virtual void CascadeStep() = 0;
    virtual void CascadeEnded() = 0;
    virtual void Reshuffle() = 0;
    virtual void CollectMatches() = 0;
    virtual void MatchCollected(const GenericList<int32_t>& ids, MatchType type, int64_t score, int64_t totalScore) = 0;

    virtual void BoosterChain(BoosterType boosterType, BoosterCombinations combination) = 0;
    virtual void BoosterStep(int32_t id, int32_t step) = 0;
    virtual void BoosterHit(int32_t id, BoosterType type, Point position) = 0;
    virtual void BoosterRotated(int32_t id) = 0;
    virtual void BoostersCombined(TileType firstBooster, MatchGroup firstBoosterGroup, TileType secondBooster,
                                  MatchGroup secondBoosterGroup, BoosterCombinations combination) = 0;
    virtual void BoosterCharged(int32_t id) = 0;
    virtual void BoosterWillActivateAgain(int32_t id) = 0;
    virtual void BoosterQueued(int32_t id) = 0;
    virtual void LevelCompleteBoosterCreated() = 0;

    virtual void ConveyorBeltsCreated(const GenericList<ConveyorBelt>& belts) = 0;
    virtual void ConveyorBeltUpdated(int32_t id) = 0;
    virtual void ConveyorBeltGridObjectMoved(int32_t id, Point newPosition, std::optional<Point> warpIn) = 0;

    virtual void ObjectiveUpdated(ObjectiveType type, int64_t collected, int64_t total) = 0;
    virtual void SoftIAPPurchased(const std::string& id, const SoftIAP& product) = 0;
    virtual void GridCleared() = 0;
    virtual void GridChanged(int32_t gridNumber, bool isPreview) = 0;
    virtual void GridSlide(int32_t slideAmount, bool isLevelTop, bool isLevelBottom) = 0;
    virtual void ScoreUpdated(int64_t currentScore) = 0;
    virtual void TreasureCollected(const std::string& type, int64_t amount) = 0;
    virtual void GameplayRewardCollected(GameplayRewardType type, TileType tileType, int64_t amount,
                                         int64_t totalScore) = 0;

    virtual void TileCreated(int32_t id, const std::shared_ptr<const GroupedTileType>& groupedTile,
                             TileType objectiveAlias, MatchGroup group, int32_t hitPoints, Point position,
                             int32_t objectiveValue, int32_t childObjectiveValue, bool isBoosterBlocker) = 0;
    virtual void TileCascaded(int32_t id, Point newPosition) = 0;
    virtual void TileDamaged(int32_t id, int32_t hitPointsLeft, MatchGroup damageGroup, int64_t score,
                             int64_t totalScore) = 0;
    virtual void TileCollected(int32_t id, int64_t score, int64_t totalScore) = 0;
    virtual void TileReplaced(int32_t id) = 0;
    virtual void TileConsumed(int32_t id, int32_t consumerId) = 0;
    virtual void TileCrossedDetector(int32_t id, int32_t detectorId, bool wasDetected) = 0;
    // Tile id1 moved to p1 and tile id2 to p2.
    virtual void TilesSwapped(int32_t id1, Point p1, int32_t id2, Point p2, bool triggerBoosters) = 0;
    virtual void ConsumerTargetChanged(int32_t id, ObjectiveType type, int32_t target) = 0;
    virtual void MetaCollectibleCreated(int32_t id, const std::string& type, int64_t amount) = 0;
    virtual void MetaCollectibleRemoved(int32_t id, const std::string& type) = 0;

    virtual void LayerCreated(int32_t id, LayerType type, LayerType objectiveAlias, int32_t hitPoints, Point position,
                              int32_t objectiveValue, int32_t indexInCell) = 0;
    virtual void LayerDamaged(int32_t id, int32_t hitPointsLeft, MatchGroup damageGroup, int64_t score,
                              int64_t totalScore) = 0;
    virtual void LayerCollected(int32_t id, int64_t score, int64_t totalScore) = 0;
    virtual void LayerReplaced(int32_t id) = 0;
    virtual void LayerConsumed(int32_t id, int32_t consumerId) = 0;

    virtual void CarpetSpread(Point position) = 0;
    virtual void WaterSpreadStarted() = 0;
    virtual void WaterSpread(Point from, Point to, int32_t distance) = 0;
    virtual void DoubleCarpetFluidSpread(Point from, Point to, int32_t squareDistance, float speed) = 0;

    virtual void GridObjectObjectiveValueChanged(int32_t id, int32_t value) = 0;
    virtual void GridObjectChildObjectiveValueChanged(int32_t id, int32_t value) = 0;
    virtual void GridObjectEdgesUpdated(int32_t id, const GridObjectEdges& edges) = 0;
    virtual void GridObjectDisposed(int32_t id) = 0;

    virtual void PreGameBoosterCreated(const std::string& id) = 0;
    virtual void PowerUpActivated(PowerUpType type, int32_t x, int32_t y) = 0;
    virtual void PowerUpActivated(PowerUpType type, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) = 0;

    virtual void TilePathCreated(int32_t id, const GenericList<Point>& path) = 0;
    virtual void ShrinkingChargeChanged(int32_t id, int32_t currentCharge) = 0;
    virtual void TilePathShrunk(int32_t shrinkingTileId, int32_t endPieceId, int32_t x, int32_t y) = 0;
    virtual void ShrinkingCompleted(int32_t shrinkingTileId, int32_t targetId) = 0;
    virtual void ElevationSequence() = 0;
    virtual void Elevate(int32_t id, Point from, Point to, int32_t index) = 0;

    // One area is always the same object, so a handler may use it as a key.
    virtual void ExpansionAreaCreated(const std::shared_ptr<const ExpansionArea>& expansionArea) = 0;
    virtual void ExpansionAreaRevealed(const std::shared_ptr<const ExpansionArea>& expansionArea) = 0;
    virtual void ExpansionAreaDisposed(const std::shared_ptr<const ExpansionArea>& expansionArea) = 0;
};

// Consumables gained and spent within a level. Both calls open no node.
class IConsumableActionHandler {
public:
    virtual ~IConsumableActionHandler() = default;

    virtual void Gained(const std::string& type, int64_t amountGained, int64_t totalAmount) = 0;
    virtual void Consumed(const std::string& type, int64_t amountConsumed, int64_t totalAmount) = 0;
};

} // namespace Core::GameShared
