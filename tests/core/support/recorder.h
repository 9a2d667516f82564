/*
 * Declares a receiver for the engine's reports that keeps them as text, together with the depth of
 * open nodes and the ids of live and gone objects. The callbacks share this state, so reports have
 * to arrive in the order in which things happen. Unless its comment says otherwise, a callback
 * opens a node and needs an EndAction before RunActions ends the batch.
 */
#pragma once

#include "core/rules/grid_action_handler.h"

#include <set>
#include <string>

namespace Core::GameShared {

// Writes the report of a level as text: a line for each node, its children indented below it. The running test fails
// when a batch ends with a node open, when a node is closed that nobody opened, and when a report names an object that
// was not created yet or is gone.
//
//     Recorder report;
//     auto engine = Gamelogic::Create(..., &report, &report);
//     report.Take(); // the first board
//     engine->Step();
//     EXPECT_EQ(report.Take(), "...");
class Recorder : public IGridActionHandler, public IConsumableActionHandler {
public:
    // The text since the last call.
    std::string Take();
    // For long plays, where only the checks are wanted.
    void StopWriting() { m_isWriting = false; }

    // Ends a batch: the nodes opened in it must be closed by now. Opens nothing itself.
    void RunActions() override;
    void GroupActions() override;
    void SequenceActions() override;
    // Closes the node opened last. It does not name that node, so a missing or surplus call is
    // noticed, but not a misplaced one.
    void EndAction() override;
    void CellCreated(Point position, bool exists, bool isRescueExit, int32_t spawnerGroup) override;
    void LevelStarted() override;
    void LevelCompleted() override;
    void LevelFailed() override;
    void PreGameplayMove() override;
    void CascadeStarted() override;
    void CascadeStep() override;
    // Needs no EndAction: it writes a line without opening a node.
    void CascadeEnded() override;
    void Reshuffle() override;
    void CollectMatches() override;
    void MatchCollected(const GenericList<int32_t>& ids, MatchType type, int64_t score, int64_t totalScore) override;
    void BoosterChain(BoosterType boosterType, BoosterCombinations combination) override;
    void BoosterStep(int32_t id, int32_t step) override;
    void BoosterHit(int32_t id, BoosterType type, Point position) override;
    void BoosterRotated(int32_t id) override;
    void BoostersCombined(TileType firstBooster, MatchGroup firstBoosterGroup, TileType secondBooster,
                          MatchGroup secondBoosterGroup, BoosterCombinations combination) override;
    void BoosterCharged(int32_t id) override;
    void BoosterWillActivateAgain(int32_t id) override;
    void BoosterQueued(int32_t id) override;
    void LevelCompleteBoosterCreated() override;
    void ConveyorBeltsCreated(const GenericList<ConveyorBelt>& belts) override;
    void ConveyorBeltUpdated(int32_t id) override;
    void ConveyorBeltGridObjectMoved(int32_t id, Point newPosition, std::optional<Point> warpIn) override;
    void ObjectiveUpdated(ObjectiveType type, int64_t collected, int64_t total) override;
    void SoftIAPPurchased(const std::string& id, const SoftIAP& product) override;
    void GridCleared() override;
    void GridChanged(int32_t gridNumber, bool isPreview) override;
    void GridSlide(int32_t slideAmount, bool isLevelTop, bool isLevelBottom) override;
    void ScoreUpdated(int64_t currentScore) override;
    void TreasureCollected(const std::string& type, int64_t amount) override;
    void GameplayRewardCollected(GameplayRewardType type, TileType tileType, int64_t amount,
                                 int64_t totalScore) override;
    // Makes the id known, as LayerCreated does, and must come before the reports that check it.
    // Tiles and layers share the same sets of ids, so a layer may not reuse the id of a tile.
    void TileCreated(int32_t id, const std::shared_ptr<const GroupedTileType>& groupedTile, TileType objectiveAlias,
                     MatchGroup group, int32_t hitPoints, Point position, int32_t objectiveValue,
                     int32_t childObjectiveValue, bool isBoosterBlocker) override;
    void TileCascaded(int32_t id, Point newPosition) override;
    void TileDamaged(int32_t id, int32_t hitPointsLeft, MatchGroup damageGroup, int64_t score,
                     int64_t totalScore) override;
    void TileCollected(int32_t id, int64_t score, int64_t totalScore) override;
    void TileReplaced(int32_t id) override;
    void TileConsumed(int32_t id, int32_t consumerId) override;
    void TileCrossedDetector(int32_t id, int32_t detectorId, bool wasDetected) override;
    void TilesSwapped(int32_t id1, Point p1, int32_t id2, Point p2, bool triggerBoosters) override;
    void ConsumerTargetChanged(int32_t id, ObjectiveType type, int32_t target) override;
    void MetaCollectibleCreated(int32_t id, const std::string& type, int64_t amount) override;
    void MetaCollectibleRemoved(int32_t id, const std::string& type) override;
    void LayerCreated(int32_t id, LayerType type, LayerType objectiveAlias, int32_t hitPoints, Point position,
                      int32_t objectiveValue, int32_t indexInCell) override;
    void LayerDamaged(int32_t id, int32_t hitPointsLeft, MatchGroup damageGroup, int64_t score,
                      int64_t totalScore) override;
    void LayerCollected(int32_t id, int64_t score, int64_t totalScore) override;
    void LayerReplaced(int32_t id) override;
    void LayerConsumed(int32_t id, int32_t consumerId) override;
    void CarpetSpread(Point position) override;
    void WaterSpreadStarted() override;
    void WaterSpread(Point from, Point to, int32_t distance) override;
    void DoubleCarpetFluidSpread(Point from, Point to, int32_t squareDistance, float speed) override;
    void GridObjectObjectiveValueChanged(int32_t id, int32_t value) override;
    void GridObjectChildObjectiveValueChanged(int32_t id, int32_t value) override;
    void GridObjectEdgesUpdated(int32_t id, const GridObjectEdges& edges) override;
    // Retires the id for good. It may name an object whose creation was not reported, but naming
    // one twice is a fault.
    void GridObjectDisposed(int32_t id) override;
    void PreGameBoosterCreated(const std::string& id) override;
    void PowerUpActivated(PowerUpType type, int32_t x, int32_t y) override;
    void PowerUpActivated(PowerUpType type, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) override;
    void TilePathCreated(int32_t id, const GenericList<Point>& path) override;
    void ShrinkingChargeChanged(int32_t id, int32_t currentCharge) override;
    void TilePathShrunk(int32_t shrinkingTileId, int32_t endPieceId, int32_t x, int32_t y) override;
    void ShrinkingCompleted(int32_t shrinkingTileId, int32_t targetId) override;
    void ElevationSequence() override;
    void Elevate(int32_t id, Point from, Point to, int32_t index) override;
    void ExpansionAreaCreated(const std::shared_ptr<const ExpansionArea>& expansionArea) override;
    void ExpansionAreaRevealed(const std::shared_ptr<const ExpansionArea>& expansionArea) override;
    void ExpansionAreaDisposed(const std::shared_ptr<const ExpansionArea>& expansionArea) override;
    // Like Consumed, a line without a node: an EndAction sent for it would close the node around
    // it.
    void Gained(const std::string& type, int64_t amountGained, int64_t totalAmount) override;
    void Consumed(const std::string& type, int64_t amountConsumed, int64_t totalAmount) override;

private:
    // Writes a line and opens a node, so that the following lines are indented below it until its
    // EndAction.
    template<class... Values> void Open(const char* name, const Values&... values);
    // Writes a line and leaves the depth as it is. Both templates are defined in the source file,
    // next to the Text overloads they need, and can be used only there.
    template<class... Values> void Leaf(const char* name, const Values&... values);
    void Create(int32_t id);
    // Faults unless the id was created and has not gone. It hands the id back in either case, so a
    // check can stand right where the value is passed to Open.
    int32_t Live(int32_t id);
    // Adds the fault to the text and to the running test's failures, then lets the play go on.
    void Fail(const std::string& fault);

    std::string m_text;
    // Switches off the lines but not the depth, the ids or the faults, which still go into m_text.
    bool m_isWriting = true;
    // Number of open nodes, never below zero.
    int32_t m_depth = 0;
    std::set<int32_t> m_liveIds;
    // Kept for the whole life of the recorder, so that a late report or a reused id is recognised.
    std::set<int32_t> m_goneIds;
};

} // namespace Core::GameShared
