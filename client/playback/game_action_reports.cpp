/*
 * Turns each report of the engine into an action and hangs it into the tree of the current phase.
 * Nearly all the work is in Record: it takes an action from the pool of its class, fills the
 * fields, opens a root if the phase has none yet, and leaves the new action open. What the engine
 * reports next becomes its child, until EndAction closes it. The reports themselves add just what
 * cannot wait for the playback. These side effects stand outside Record, which returns early while
 * actions are blocked.
 */
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/playback/actions/belt_actions.h"
#include "client/playback/actions/board_change_actions.h"
#include "client/playback/actions/booster_actions.h"
#include "client/playback/actions/cascade_actions.h"
#include "client/playback/actions/level_actions.h"
#include "client/playback/actions/match_actions.h"
#include "client/playback/actions/mechanic_actions.h"
#include "client/playback/actions/power_up_actions.h"
#include "core/board/config/consumable_type.h"

#include <tuple>

// What the engine reports, and what is written down for it. The fields of an action take the arguments in their order.
// Some things happen at once and not only when the action plays: tiles are locked for the player, the input is switched
// off, and what lies ahead is counted. That happens too while actions are blocked.

namespace Dunmere {

// An action class has to offer a constant Instances, from which its pool takes both of its sizes.
template<class T> struct Pool : Kesmar::ObjectPool<T> {
    Pool() : Kesmar::ObjectPool<T>(T::Instances, T::Instances) {}
};
// A class may be listed only once, because the same type cannot be a direct base twice.
template<class... T> struct PoolsOf : Pool<T>... {}; // a tuple this long compiles slowly

// Every class that is passed to Record or New has to be in this list. If it is missing, the cast
// in New does not compile, so the omission shows at build time and not during a level.
struct GameActionHandler::Pools {
    PoolsOf<RootAction, SequentialGroupAction, ConcurrentGroupAction, LevelStartedAction, LevelCompletedAction,
            LevelFailedAction, PreGameplayMoveAction, MovesUpdatedAction, ScoreUpdatedAction, ObjectiveUpdatedAction,
            CurrencyBalanceUpdatedAction, CellCreatedAction, LayerCreatedAction, MetaCollectibleCreatedAction,
            MetaCollectibleRemovedAction, GridObjectDisposedAction, TileCascadedAction, TileCreatedAction,
            CascadeStepAction, CascadeStartedAction, ReshuffleAction, GridChangedAction, GridSlideAction,
            GridClearedAction, TileSwappedAction, BoosterChainAction, BoosterStepAction, BoosterHitAction,
            BoosterRotatedAction, BoosterChargedAction, BoosterQueuedAction, BoosterWillActivateAgainAction,
            LevelCompleteBoosterCreatedAction, PreGameBoosterCreatedAction, CollectMatchesAction, MatchCollectedAction,
            TileCollectedAction, TileDamagedAction, TileReplacedAction, TileConsumedAction, TileDetectedAction,
            LayerCollectedAction, LayerDamagedAction, LayerReplacedAction, LayerConsumedAction,
            GridObjectObjectiveValueChangedAction, GridObjectChildObjectiveValueChangedAction, TreasureCollectedAction,
            GameplayTreasureCollectedAction, ConveyorBeltsCreatedAction, ConveyorBeltUpdatedAction,
            ConveyorBeltGridObjectMovedAction, ElevationSequenceAction, ElevateAction, ExpansionAreaCreatedAction,
            ExpansionAreaRevealedAction, ExpansionAreaDisposedAction, WaterSpreadStartedAction, WaterSpreadAction,
            CarpetSpreadAction, TilePathCreatedAction, TilePathShrunkAction, ShrinkingChargeChangedAction,
            ShrinkingCompletedAction, ConsumerTargetChangedAction, GridObjectEdgesUpdatedAction,
            PowerUpTapActivatedAction, PowerUpSwapActivatedAction>
        all;
};

GameActionHandler::GameActionHandler() : m_pools(std::make_unique<Pools>()) {}
// Defaulted here and not in the header, since Pools has to be complete to be deleted.
GameActionHandler::~GameActionHandler() = default;

template<class T> T& GameActionHandler::New() {
    // The cast picks the one base that is the pool of T. This is settled at compile time and needs
    // no lookup.
    T& action = static_cast<Pool<T>&>(m_pools->all).New();
    action.m_handler = this;
    // The object may have been played before, and the mark from that time must not stay.
    action.m_hasRun = false;
    // What is still in this set at the end is what LogLeasedActions counts.
    m_leasedActions.insert(&action);
    return action;
}

// Each call opens exactly one action, or none while blocked, and thus needs one EndAction. For
// example, the first report of a phase finds the stack empty: the root goes on, then the action,
// which makes two. EndAction leaves the root alone on the stack, and the next report becomes its
// second child. RunActions takes the root off at last.
template<class T, class... Args> T* GameActionHandler::Record(const Args&... args) {
    // Callers that use the result have to check it for null.
    if (m_blockActions) return nullptr;
    T& action = New<T>();
    // The assignment compiles only if there are as many arguments as fields, so nothing is left
    // over from an earlier use. Two arguments of the same type in the wrong order are not noticed.
    // Actions recorded without arguments need no Fields at all.
    if constexpr (sizeof...(args) > 0) action.Fields() = std::tie(args...);
    if (m_actionStack.empty()) {
        m_actionStack.push_back(&New<RootAction>());
        // The root is queued while it is still empty and is filled through the pointer afterwards.
        m_actionQueue.Enqueue(*m_actionStack.back());
    }
    // Before the push, while the top of the stack is still the parent.
    m_actionStack.back()->AddChild(action);
    m_actionStack.push_back(&action);
    return &action;
}

void GameActionHandler::EndAction() {
    // Record opened nothing either while blocked, so there is nothing to close.
    if (m_blockActions) return;
    if (m_actionStack.empty()) {
        // Printed first, so that the log has the recorded trees when the exception ends the phase.
        PrintActions();
        throw std::logic_error("No action is open");
    }
    m_actionStack.pop_back();
}

// Takes a lock under another tag than the one CoRun lifts after the playback. The call in CoRun
// does not name this lock.
static void SwitchInputOff() {
    GameScene::Instance()->GameStateManager()->SetInputEnabled(false, GameStateManager::INPUT_LOCK_TAG);
}

// The two groups differ in the order of their children: together here, one after another in
// SequenceActions.
void GameActionHandler::GroupActions() { Record<ConcurrentGroupAction>(); }
void GameActionHandler::SequenceActions() { Record<SequentialGroupAction>(); }
void GameActionHandler::CellCreated(Point position, bool exists, bool isRescueExit, int32_t spawnerGroup) {
    Record<CellCreatedAction>(position, exists, isRescueExit, spawnerGroup);
}
void GameActionHandler::LevelStarted() { Record<LevelStartedAction>(); }
void GameActionHandler::LevelCompleted() { Record<LevelCompletedAction>(); }
void GameActionHandler::LevelFailed() { Record<LevelFailedAction>(); }
void GameActionHandler::PreGameplayMove() { Record<PreGameplayMoveAction>(); }
void GameActionHandler::CascadeStarted() { Record<CascadeStartedAction>(); }
void GameActionHandler::CascadeStep() {
    Record<CascadeStepAction>();
    // Counted at the report, so the number is already right before the playback has begun.
    ++m_upcomingCascadeSteps;
}
// Opens no action. An EndAction after it closes whatever was open before.
void GameActionHandler::CascadeEnded() {}
void GameActionHandler::Reshuffle() {
    Record<ReshuffleAction>();
    // Off from the report on, so the player cannot make a move in the frames before the action
    // plays.
    SwitchInputOff();
}
void GameActionHandler::CollectMatches() { Record<CollectMatchesAction>(); }
void GameActionHandler::MatchCollected(const GenericList<int32_t>& ids, MatchType type, int64_t score,
                                       int64_t totalScore) {
    Record<MatchCollectedAction>(ids, type, score, totalScore);
    // A match may have many tiles, and each is locked by itself. This needs the grid view from
    // OnAwake, even while actions are blocked.
    for (const int32_t id : ids) m_gridView->LockTile(id);
}

void GameActionHandler::BoosterChain(BoosterType boosterType, BoosterCombinations combination) {
    Record<BoosterChainAction>(boosterType, combination);
}
void GameActionHandler::BoosterStep(int32_t id, int32_t step) { Record<BoosterStepAction>(id, step); }
void GameActionHandler::BoosterHit(int32_t id, BoosterType type, Point position) {
    Record<BoosterHitAction>(id, type, position);
    // Counts hits and not boosters: one booster that is reported with three hits adds 3.
    ++m_upcomingBoosterHits;
}
void GameActionHandler::BoosterRotated(int32_t id) { Record<BoosterRotatedAction>(id); }
// The combination is not kept. The group merely holds together what the engine reports until the
// matching EndAction, and plays it at the same time.
void GameActionHandler::BoostersCombined(TileType, MatchGroup, TileType, MatchGroup, BoosterCombinations) {
    Record<ConcurrentGroupAction>();
}
void GameActionHandler::BoosterCharged(int32_t id) { Record<BoosterChargedAction>(id); }
void GameActionHandler::BoosterWillActivateAgain(int32_t id) { Record<BoosterWillActivateAgainAction>(id); }
void GameActionHandler::BoosterQueued(int32_t id) { Record<BoosterQueuedAction>(id); }
void GameActionHandler::LevelCompleteBoosterCreated() { Record<LevelCompleteBoosterCreatedAction>(); }

void GameActionHandler::ConveyorBeltsCreated(const GenericList<ConveyorBelt>& belts) {
    Record<ConveyorBeltsCreatedAction>(belts);
}
void GameActionHandler::ConveyorBeltUpdated(int32_t id) { Record<ConveyorBeltUpdatedAction>(id); }
void GameActionHandler::ConveyorBeltGridObjectMoved(int32_t id, Point newPosition, std::optional<Point> warpIn) {
    Record<ConveyorBeltGridObjectMovedAction>(id, newPosition, warpIn);
    // The tile is about to change its cell, so the player must not take hold of it where it still
    // seems to lie.
    m_gridView->LockTile(id);
}

void GameActionHandler::ObjectiveUpdated(ObjectiveType type, int64_t collected, int64_t total) {
    Record<ObjectiveUpdatedAction>(type, collected, total);
}
// As with combined boosters, a plain group stands for the purchase, and its id and product are not
// kept.
void GameActionHandler::SoftIAPPurchased(const std::string&, const SoftIAP&) { Record<ConcurrentGroupAction>(); }
void GameActionHandler::GridCleared() { Record<GridClearedAction>(); }
void GameActionHandler::GridChanged(int32_t gridNumber, bool isPreview) {
    Record<GridChangedAction>(gridNumber, isPreview);
    // The board is going to be exchanged, so moves on the one still shown are cut off at once.
    SwitchInputOff();
}
void GameActionHandler::GridSlide(int32_t slideAmount, bool isLevelTop, bool isLevelBottom) {
    Record<GridSlideAction>(slideAmount, isLevelTop, isLevelBottom);
    SwitchInputOff();
}
void GameActionHandler::ScoreUpdated(int64_t currentScore) { Record<ScoreUpdatedAction>(currentScore); }
void GameActionHandler::TreasureCollected(const std::string& type, int64_t amount) {
    Record<TreasureCollectedAction>(type, amount);
}
void GameActionHandler::GameplayRewardCollected(GameplayRewardType type, TileType tileType, int64_t amount,
                                                int64_t totalScore) {
    Record<GameplayTreasureCollectedAction>(type, tileType, amount, totalScore);
}

// Unlike the reports that move or remove a tile, this one locks nothing.
void GameActionHandler::TileCreated(int32_t id, const std::shared_ptr<const GroupedTileType>& groupedTile,
                                    TileType objectiveAlias, MatchGroup group, int32_t hitPoints, Point position,
                                    int32_t objectiveValue, int32_t childObjectiveValue, bool isBoosterBlocker) {
    Record<TileCreatedAction>(id, groupedTile, objectiveAlias, group, hitPoints, position, objectiveValue,
                              childObjectiveValue, isBoosterBlocker);
}
void GameActionHandler::TileCascaded(int32_t id, Point newPosition) {
    Record<TileCascadedAction>(id, newPosition);
    // Locked while it still shows at its old place, since the engine already has it at the new
    // one.
    m_gridView->LockTile(id);
}
void GameActionHandler::TileDamaged(int32_t id, int32_t hitPointsLeft, MatchGroup damageGroup, int64_t score,
                                    int64_t totalScore) {
    // A consumer plays its damage when the consumed object reaches it, and nobody waits for that.
    const auto action = Record<TileDamagedAction>(id, hitPointsLeft, damageGroup, score, totalScore);
    // The action is null while blocked. IsConsumption is asked after Record, when the fields of
    // the pooled object are those of this report.
    if (action && !action->IsConsumption()) m_tileDamagedActions.Enqueue(id, *action);
}
void GameActionHandler::TileCollected(int32_t id, int64_t score, int64_t totalScore) {
    Record<TileCollectedAction>(id, score, totalScore);
    // The engine is done with this tile although it still shows. The lock keeps the player from
    // moving it until it is gone.
    m_gridView->LockTile(id);
}
void GameActionHandler::TileReplaced(int32_t id) {
    Record<TileReplacedAction>(id);
    // The old tile is locked; the report names no successor.
    m_gridView->LockTile(id);
}
void GameActionHandler::TileConsumed(int32_t id, int32_t consumerId) {
    Record<TileConsumedAction>(id, consumerId);
    // Only the consumed tile is locked, not the consumer.
    m_gridView->LockTile(id);
}
void GameActionHandler::TileCrossedDetector(int32_t id, int32_t detectorId, bool wasDetected) {
    Record<TileDetectedAction>(id, detectorId, wasDetected);
}
void GameActionHandler::TilesSwapped(int32_t id1, Point p1, int32_t id2, Point p2, bool triggerBoosters) {
    // The state manager hears of the swap even while actions are blocked, and before the action
    // exists.
    GameScene::Instance()->GameStateManager()->TilesSwapped(id1, id2);
    Record<TileSwappedAction>(id1, p1, id2, p2, triggerBoosters);
}
void GameActionHandler::ConsumerTargetChanged(int32_t id, ObjectiveType type, int32_t target) {
    Record<ConsumerTargetChangedAction>(id, type, target);
}
void GameActionHandler::MetaCollectibleCreated(int32_t id, const std::string& type, int64_t amount) {
    Record<MetaCollectibleCreatedAction>(id, type, amount);
}
void GameActionHandler::MetaCollectibleRemoved(int32_t id, const std::string& type) {
    Record<MetaCollectibleRemovedAction>(id, type);
}

void GameActionHandler::LayerCreated(int32_t id, LayerType type, LayerType objectiveAlias, int32_t hitPoints,
                                     Point position, int32_t objectiveValue, int32_t indexInCell) {
    Record<LayerCreatedAction>(id, type, objectiveAlias, hitPoints, position, objectiveValue, indexInCell);
}
void GameActionHandler::LayerDamaged(int32_t id, int32_t hitPointsLeft, MatchGroup damageGroup, int64_t score,
                                     int64_t totalScore) {
    const auto action = Record<LayerDamagedAction>(id, hitPointsLeft, damageGroup, score, totalScore);
    // There is no exception for consumers as there is with tiles: each recorded layer damage is
    // entered.
    if (action) m_layerDamagedActions.Enqueue(id, *action);
}
// The reports on layers lock nothing, in contrast to those on tiles.
void GameActionHandler::LayerCollected(int32_t id, int64_t score, int64_t totalScore) {
    Record<LayerCollectedAction>(id, score, totalScore);
}
void GameActionHandler::LayerReplaced(int32_t id) { Record<LayerReplacedAction>(id); }
void GameActionHandler::LayerConsumed(int32_t id, int32_t consumerId) { Record<LayerConsumedAction>(id, consumerId); }

void GameActionHandler::CarpetSpread(Point position) { Record<CarpetSpreadAction>(position); }
void GameActionHandler::WaterSpreadStarted() { Record<WaterSpreadStartedAction>(); }
void GameActionHandler::WaterSpread(Point from, Point to, int32_t distance) {
    // The fields are both cells, the distance, the squared distance, the speed and a flag. A
    // distance of 3 is recorded as 3, 0, 1, true; the squared distance stays 0 and the speed is
    // fixed.
    Record<WaterSpreadAction>(from, to, distance, 0, 1.f, true);
}
void GameActionHandler::DoubleCarpetFluidSpread(Point from, Point to, int32_t squareDistance, float speed) {
    // The counterpart: a squared distance of 9 at speed 2 is recorded as 0, 9, 2, false. Whoever
    // reads the action has to know which of the two distances is filled.
    Record<WaterSpreadAction>(from, to, 0, squareDistance, speed, false);
}

void GameActionHandler::GridObjectObjectiveValueChanged(int32_t id, int32_t value) {
    Record<GridObjectObjectiveValueChangedAction>(id, value);
}
void GameActionHandler::GridObjectChildObjectiveValueChanged(int32_t id, int32_t value) {
    Record<GridObjectChildObjectiveValueChangedAction>(id, value);
}
void GameActionHandler::GridObjectEdgesUpdated(int32_t id, const GridObjectEdges& edges) {
    Record<GridObjectEdgesUpdatedAction>(id, edges);
}
void GameActionHandler::GridObjectDisposed(int32_t id) {
    Record<GridObjectDisposedAction>(id);
    // Locked from the report on, as the view remains until the action disposes of it.
    m_gridView->LockTile(id);
}

void GameActionHandler::PreGameBoosterCreated(const std::string& id) { Record<PreGameBoosterCreatedAction>(id); }
void GameActionHandler::PowerUpActivated(PowerUpType type, int32_t x, int32_t y) {
    Record<PowerUpTapActivatedAction>(type, x, y);
    // Taps and swaps go into the same count, so a tap and a swap that both wait give 2.
    ++m_upcomingPowerUpActivations;
}
void GameActionHandler::PowerUpActivated(PowerUpType type, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) {
    Record<PowerUpSwapActivatedAction>(type, fromX, fromY, toX, toY);
    ++m_upcomingPowerUpActivations;
}

void GameActionHandler::TilePathCreated(int32_t id, const GenericList<Point>& path) {
    Record<TilePathCreatedAction>(id, path);
}
void GameActionHandler::ShrinkingChargeChanged(int32_t id, int32_t currentCharge) {
    Record<ShrinkingChargeChangedAction>(id, currentCharge);
}
void GameActionHandler::TilePathShrunk(int32_t shrinkingTileId, int32_t endPieceId, int32_t x, int32_t y) {
    Record<TilePathShrunkAction>(shrinkingTileId, endPieceId, x, y);
}
void GameActionHandler::ShrinkingCompleted(int32_t shrinkingTileId, int32_t targetId) {
    Record<ShrinkingCompletedAction>(shrinkingTileId, targetId);
}
void GameActionHandler::ElevationSequence() { Record<ElevationSequenceAction>(); }
void GameActionHandler::Elevate(int32_t id, Point from, Point to, int32_t index) {
    Record<ElevateAction>(id, from, to, index);
}

void GameActionHandler::ExpansionAreaCreated(const std::shared_ptr<const ExpansionArea>& expansionArea) {
    Record<ExpansionAreaCreatedAction>(expansionArea);
}
void GameActionHandler::ExpansionAreaRevealed(const std::shared_ptr<const ExpansionArea>& expansionArea) {
    Record<ExpansionAreaRevealedAction>(expansionArea);
}
void GameActionHandler::ExpansionAreaDisposed(const std::shared_ptr<const ExpansionArea>& expansionArea) {
    Record<ExpansionAreaDisposedAction>(expansionArea);
}

// The actions keep new totals, never changes. The engine does not close these nodes.
void GameActionHandler::Gained(const std::string& type, int64_t, int64_t totalAmount) {
    ConsumablesUpdated(type, totalAmount);
}
void GameActionHandler::Consumed(const std::string& type, int64_t, int64_t totalAmount) {
    ConsumablesUpdated(type, totalAmount);
}
// Closes its own action, so the stack is as deep afterwards as before. If a root and a collected
// tile are open, the new action makes three, EndAction brings it back to two, and the next report
// is again a child of the tile.
void GameActionHandler::ConsumablesUpdated(const std::string& type, int64_t totalAmount) {
    // Moves have an action class of their own, which needs no type. The action for coins keeps the
    // type along with the total.
    if (type == ConsumableType::Moves) {
        Record<MovesUpdatedAction>(totalAmount);
    } else if (type == ConsumableType::Coins) {
        Record<CurrencyBalanceUpdatedAction>(type, totalAmount);
    } else {
        // Nothing was opened here, so EndAction below must not run. It would close an action that
        // the engine still has open.
        return;
    }
    EndAction();
}

} // namespace Dunmere
