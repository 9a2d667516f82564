#pragma once

#include "core/meta/managers/i_meta_game_inventory.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

// What the engine uses where it is given nothing: bots, replays and the server play without a view and without a
// player's inventory.

// Ignores every report of the board.
class DummyGridActionHandler : public IGridActionHandler {
public:
    // The engine calls this at the end of a working step and after a purchase to have the
    // collected reports shown. Nothing is collected here, so control returns at once.
    void RunActions() override {}
    void GroupActions() override {}
    void SequenceActions() override {}
    void EndAction() override {}
    // Parameters stay unnamed here and below because none is read. The types must still match the
    // interface exactly, or override stops the build.
    void CellCreated(Point, bool, bool, int32_t) override {}
    void LevelStarted() override {}
    void LevelCompleted() override {}
    void LevelFailed() override {}
    void PreGameplayMove() override {}
    void CascadeStarted() override {}
    void CascadeStep() override {}
    void CascadeEnded() override {}
    void Reshuffle() override {}
    void CollectMatches() override {}
    // The list comes by reference and is neither copied nor kept, so it need not outlive the call.
    void MatchCollected(const GenericList<int32_t>&, MatchType, int64_t, int64_t) override {}
    void BoosterChain(BoosterType, BoosterCombinations) override {}
    void BoosterStep(int32_t, int32_t) override {}
    void BoosterHit(int32_t, BoosterType, Point) override {}
    void BoosterRotated(int32_t) override {}
    void BoostersCombined(TileType, MatchGroup, TileType, MatchGroup, BoosterCombinations) override {}
    void BoosterCharged(int32_t) override {}
    void BoosterWillActivateAgain(int32_t) override {}
    void BoosterQueued(int32_t) override {}
    void LevelCompleteBoosterCreated() override {}
    void ConveyorBeltsCreated(const GenericList<ConveyorBelt>&) override {}
    void ConveyorBeltUpdated(int32_t) override {}
    void ConveyorBeltGridObjectMoved(int32_t, Point, std::optional<Point>) override {}
    void ObjectiveUpdated(ObjectiveType, int64_t, int64_t) override {}
    void SoftIAPPurchased(const std::string&, const SoftIAP&) override {}
    void GridCleared() override {}
    void GridChanged(int32_t, bool) override {}
    void GridSlide(int32_t, bool, bool) override {}
    void ScoreUpdated(int64_t) override {}
    void TreasureCollected(const std::string&, int64_t) override {}
    void GameplayRewardCollected(GameplayRewardType, TileType, int64_t, int64_t) override {}
    void TileCreated(int32_t, const std::shared_ptr<const GroupedTileType>&, TileType, MatchGroup, int32_t, Point,
                     int32_t, int32_t, bool) override {}
    void TileCascaded(int32_t, Point) override {}
    void TileDamaged(int32_t, int32_t, MatchGroup, int64_t, int64_t) override {}
    void TileCollected(int32_t, int64_t, int64_t) override {}
    void TileReplaced(int32_t) override {}
    void TileConsumed(int32_t, int32_t) override {}
    void TileCrossedDetector(int32_t, int32_t, bool) override {}
    void TilesSwapped(int32_t, Point, int32_t, Point, bool) override {}
    void ConsumerTargetChanged(int32_t, ObjectiveType, int32_t) override {}
    void MetaCollectibleCreated(int32_t, const std::string&, int64_t) override {}
    void MetaCollectibleRemoved(int32_t, const std::string&) override {}
    void LayerCreated(int32_t, LayerType, LayerType, int32_t, Point, int32_t, int32_t) override {}
    void LayerDamaged(int32_t, int32_t, MatchGroup, int64_t, int64_t) override {}
    void LayerCollected(int32_t, int64_t, int64_t) override {}
    void LayerReplaced(int32_t) override {}
    void LayerConsumed(int32_t, int32_t) override {}
    void CarpetSpread(Point) override {}
    void WaterSpreadStarted() override {}
    void WaterSpread(Point, Point, int32_t) override {}
    void DoubleCarpetFluidSpread(Point, Point, int32_t, float) override {}
    void GridObjectObjectiveValueChanged(int32_t, int32_t) override {}
    void GridObjectChildObjectiveValueChanged(int32_t, int32_t) override {}
    void GridObjectEdgesUpdated(int32_t, const GridObjectEdges&) override {}
    void GridObjectDisposed(int32_t) override {}
    void PreGameBoosterCreated(const std::string&) override {}
    // Two overloads, told apart by the two or four integers after the type; a change to one in the
    // interface has to be made in the matching one here.
    void PowerUpActivated(PowerUpType, int32_t, int32_t) override {}
    void PowerUpActivated(PowerUpType, int32_t, int32_t, int32_t, int32_t) override {}
    void TilePathCreated(int32_t, const GenericList<Point>&) override {}
    void ShrinkingChargeChanged(int32_t, int32_t) override {}
    void TilePathShrunk(int32_t, int32_t, int32_t, int32_t) override {}
    void ShrinkingCompleted(int32_t, int32_t) override {}
    void ElevationSequence() override {}
    void Elevate(int32_t, Point, Point, int32_t) override {}
    // The pointer is taken by reference and not copied, so ignoring the report adds no owner that
    // could keep an area alive.
    void ExpansionAreaCreated(const std::shared_ptr<const ExpansionArea>&) override {}
    void ExpansionAreaRevealed(const std::shared_ptr<const ExpansionArea>&) override {}
    void ExpansionAreaDisposed(const std::shared_ptr<const ExpansionArea>&) override {}
};

// Ignores every report of a consumable.
class DummyConsumableActionHandler : public IConsumableActionHandler {
public:
    // No balance is kept here, so a gain followed by an equal loss leaves nothing to undo.
    void Gained(const std::string&, int64_t, int64_t) override {}
    void Consumed(const std::string&, int64_t, int64_t) override {}
};

// Has enough of everything, but no shop: purchases fail.
class DummyMetaGameInventory : public IMetaGameInventory {
public:
    // Gains and losses leave no trace: after losing 500, GetConsumables still answers 10,000,000.
    // Code that compares the amount before and after a change sees no difference.
    void GainConsumables(const std::string&, int64_t, ConsumableGainType) override {}
    void LoseConsumables(const std::string&, int64_t) override {}
    // The same answer for each type, known or not. It lies far below the int64_t limit, so adding
    // ordinary amounts to it does not overflow.
    int64_t GetConsumables(const std::string&) override { return 10'000'000; }
    // Null for each type, whatever the flag says, although GetConsumables reports plenty of it.
    std::shared_ptr<ConsumableState> GetConsumableState(const std::string&, bool) override { return nullptr; }
    // Does not look at the amount: a price of 20,000,000 can be paid although GetConsumables
    // reports 10,000,000. The overloads for one balance and for a list agree with this one.
    bool CanPay(const std::string&, int64_t) override { return true; }
    bool CanPay(const ConsumableBalance&) override { return true; }
    bool CanPay(const GenericList<ConsumableBalance>&) override { return true; }
    // The empty optional means that there is no bundle to hand out. A yes from CanPay therefore
    // does not promise that a purchase succeeds.
    std::optional<ItemBundle> PurchaseSoftIAP(const std::string&) override { return std::nullopt; }
    void ActivateConsumables() override {}
};

} // namespace Core::GameShared
