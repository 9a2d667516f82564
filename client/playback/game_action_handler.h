/*
 * Takes in what the rules engine reports and turns it into pooled actions that are played on the
 * board later. A report that opens an action puts it on m_actionStack, below the one that is open,
 * and EndAction takes it off again; the roots wait in m_actionQueue. RunActions ends the recording
 * and leaves the queue to CoRun. Each action gets a pointer to the handler and so to the state
 * they share, such as the counts of what lies ahead and the queues of damage. A view may not exist
 * yet when it is needed, and FindView bridges that time.
 */
#pragma once

#include "client/board_view/grid_view.h"
#include "client/common.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/playback/game_action.h"
#include "client/playback/game_action_queue.h"
#include "client/playback/grid_object_action_queue.h"
#include "core/rules/grid_action_handler.h"

#include <functional>
#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

namespace Dunmere {

class GameStateManager;

// Shows what the rules engine does. While the engine resolves a phase, the handler only writes down what it hears, as a
// tree of actions. At the end of the phase it plays the tree on the board, and then has the engine stepped again.
class GameActionHandler : public Kesmar::Behaviour,
                          public Core::GameShared::IGridActionHandler,
                          public Core::GameShared::IConsumableActionHandler {
public:
    // actions/level_actions.h
    class RootAction;
    // These classes are nested, so that an action may use the private members of the handler it
    // belongs to. Here they are only declared; a new one also needs a place in the list of Pools,
    // or New does not compile for it.
    class SequentialGroupAction;
    class ConcurrentGroupAction;
    class CellCreatedAction;
    class LevelStartedAction;
    class LevelCompletedAction;
    class LevelFailedAction;
    class PreGameplayMoveAction;
    class MovesUpdatedAction;
    class ScoreUpdatedAction;
    class ObjectiveUpdatedAction;
    class CurrencyBalanceUpdatedAction;
    class LayerCreatedAction;
    class MetaCollectibleCreatedAction;
    class MetaCollectibleRemovedAction;
    class GridObjectDisposedAction;

    // actions/cascade_actions.h
    class CascadeStartedAction;
    class CascadeStepAction;
    class TileCascadedAction;
    class TileCreatedAction;

    // actions/board_change_actions.h
    class ReshuffleAction;
    class GridChangedAction;
    class GridSlideAction;
    class GridClearedAction;
    class TileSwappedAction;

    // actions/booster_actions.h
    class BoosterChainAction;
    class BoosterStepAction;
    class BoosterHitAction;
    class BoosterRotatedAction;
    class BoosterChargedAction;
    class BoosterQueuedAction;
    class BoosterWillActivateAgainAction;
    class LevelCompleteBoosterCreatedAction;
    class PreGameBoosterCreatedAction;

    // actions/match_actions.h
    class CollectMatchesAction;
    class MatchCollectedAction;
    class TileCollectedAction;
    class TileDamagedAction;
    class TileReplacedAction;
    class TileConsumedAction;
    class TileDetectedAction;
    class LayerCollectedAction;
    class LayerDamagedAction;
    class LayerReplacedAction;
    class LayerConsumedAction;
    class GridObjectObjectiveValueChangedAction;
    class GridObjectChildObjectiveValueChangedAction;
    class TreasureCollectedAction;
    class GameplayTreasureCollectedAction;

    // actions/belt_actions.h
    class ConveyorBeltsCreatedAction;
    class ConveyorBeltUpdatedAction;
    class ConveyorBeltGridObjectMovedAction;

    // actions/mechanic_actions.h
    class ElevateAction;
    class ElevationSequenceAction;
    class ExpansionAreaCreatedAction;
    class ExpansionAreaRevealedAction;
    class ExpansionAreaDisposedAction;
    class WaterSpreadStartedAction;
    class WaterSpreadAction;
    class CarpetSpreadAction;
    class TilePathCreatedAction;
    class TilePathShrunkAction;
    class ShrinkingChargeChangedAction;
    class ShrinkingCompletedAction;
    class ConsumerTargetChangedAction;
    class GridObjectEdgesUpdatedAction;

    // actions/power_up_actions.h
    class PowerUpTapActivatedAction;
    class PowerUpSwapActivatedAction;

    using BoosterCombinations = Core::GameShared::BoosterCombinations;
    using ExpansionArea = Core::GameShared::ExpansionArea;
    using GameplayRewardType = Core::GameShared::GameplayRewardType;
    using MatchType = Core::GameShared::MatchType;

    static constexpr float POWER_UP_ACTIVATION_Z = -6;

    // Constructor and destructor are defined where Pools is a complete type, because the
    // unique_ptr cannot delete an incomplete one.
    GameActionHandler();
    ~GameActionHandler() override;
    void OnAwake() override;

    Ref<Dunmere::GridView> GridView() const { return m_gridView; }
    // True from RunActions until CoRun is done with the queue. It is false again by the time CoRun
    // steps the engine.
    bool IsBusy() const { return m_isBusy; }
    // Turns true when the first playback has ended, not when the engine reports LevelStarted. Init
    // sets it back.
    bool HasLevelStarted() const { return m_hasLevelStarted; }

    // Recorded and not played yet. The player cannot drag tiles while there is too much of it.
    bool HasUpcomingBoosterHits() const { return m_upcomingBoosterHits > 0; }
    bool HasUpcomingPowerUpActivations() const { return m_upcomingPowerUpActivations > 0; }
    // A number and not a flag, so a caller can set its own limit: three steps reported and none
    // played yet give 3.
    int UpcomingCascadeSteps() const { return m_upcomingCascadeSteps; }
    // Damage that a consumer takes by consuming is left out, since TileDamaged does not put it in
    // the queue.
    bool HasDamageWaiting() const { return !m_tileDamagedActions.IsEmpty() || !m_layerDamagedActions.IsEmpty(); }

    // While set, nothing is recorded.
    bool BlockActions() const { return m_blockActions; }
    // Switch this only while no action is open. With a root and a group on the stack, an EndAction
    // that comes after blocking is ignored; RunActions then takes off one of the two and logs an
    // error for the other.
    void SetBlockActions(bool block) { m_blockActions = block; }

    void SteppingEnded(); // the engine rests
    // The queue and the stack stay as they are, so this alone does not end a recording or a
    // playback.
    void Reset();         // zeroes the upcoming counts; forgets actions not yet returned to their pool
    // Leaves HasLevelStarted and BlockActions unchanged. The first is set back by Init, when the
    // next game logic is ready.
    void Abandon();       // `Reset`, and drops what is recorded and stops what plays, for another engine
    void LogLeasedActions() const;
    // Lists the roots still in the queue. EndAction also calls it before it throws.
    void PrintActions() const;
    // A null task is ignored, so the result of FindView can be passed on without a check.
    void WaitBeforeDisposal(Running task); // no view is disposed before the task has ended

    // The caller sets the id and keeps the object alive until the task from FindView has ended or
    // been stopped, for the task writes into it.
    template<class T> struct WaitViewData {
        int id = 0;
        Ref<T> view = nullptr;
    };
    // Fills in the view. If it does not exist yet, returns a task that looks for it for twelve frames and half a
    // second.
    template<class T> Running FindView(WaitViewData<T>& data) {
        // The grid view is held by copy, but data by reference: the search writes each result
        // straight into the caller's object, null included. After a search in vain the view is
        // therefore null and has to be checked.
        const auto look = [gridView = m_gridView, &data] {
            data.view = gridView->GetGridObjectView<T>(data.id);
            return bool(data.view);
        };
        // Null means that the view is there already and there is nothing to wait for. Otherwise
        // the task runs on the board's object, where Abandon stops it with the rest.
        return look() ? nullptr : RunGameGridCoroutine(m_gridView->object(), CoWaitView(look));
    }

    // Ends the phase: closes its root, prepares what is queued and starts the playback. If one is
    // running, the new root is simply played after the earlier ones.
    void RunActions() override;
    // Both group calls open a node without fields. What is reported until the matching EndAction
    // becomes its children.
    void GroupActions() override;
    void SequenceActions() override;
    // Closes the innermost open action, whatever its kind, so the calls have to be nested like
    // brackets. Throws std::logic_error if none is open.
    void EndAction() override;
    void CellCreated(Point position, bool exists, bool isRescueExit, int32_t spawnerGroup) override;
    void LevelStarted() override;
    void LevelCompleted() override;
    void LevelFailed() override;
    void PreGameplayMove() override;
    void CascadeStarted() override;
    void CascadeStep() override;
    // Opens no action, unlike the two reports before it.
    void CascadeEnded() override;
    void Reshuffle() override;
    void CollectMatches() override;
    // Locks the tiles of the match at once, before the action plays.
    void MatchCollected(const GenericList<int32_t>& ids, MatchType type, int64_t score, int64_t totalScore) override;
    void BoosterChain(BoosterType boosterType, BoosterCombinations combination) override;
    void BoosterStep(int32_t id, int32_t step) override;
    void BoosterHit(int32_t id, BoosterType type, Point position) override;
    void BoosterRotated(int32_t id) override;
    // Of the arguments nothing is kept; the call opens a concurrent group for what follows.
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
    // This and DoubleCarpetFluidSpread end up in the same action class, with different fields
    // filled.
    void WaterSpread(Point from, Point to, int32_t distance) override;
    void DoubleCarpetFluidSpread(Point from, Point to, int32_t squareDistance, float speed) override;
    void GridObjectObjectiveValueChanged(int32_t id, int32_t value) override;
    void GridObjectChildObjectiveValueChanged(int32_t id, int32_t value) override;
    void GridObjectEdgesUpdated(int32_t id, const GridObjectEdges& edges) override;
    void GridObjectDisposed(int32_t id) override;
    void PreGameBoosterCreated(const std::string& id) override;
    // The overload with one cell is for a tap, the one with two cells for a swap. They share one
    // count of upcoming activations.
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

    // Gained and Consumed close their own action, so no EndAction may follow for them. It would
    // close the action around them.
    void Gained(const std::string& type, int64_t amountGained, int64_t totalAmount) override;
    void Consumed(const std::string& type, int64_t amountConsumed, int64_t totalAmount) override;

private:
    // Needed for the base class itself, which is not nested here. Friendship is not inherited; the
    // nested actions have their access without it.
    friend class IGameAction;
    // Only declared, which spares those who include this header the headers of the actions.
    struct Pools;

    // Runs on the GamelogicInitialized signal and makes no use of its argument.
    void Init(Ref<GameStateManager> gameStateManager);
    // New and Record are defined in game_action_reports.cpp, so they can be instantiated only
    // there.
    template<class T> T& New(); // from the pool of its class
    // A new action with these fields, open below the one that was open. None while they are blocked.
    template<class T, class... Args> T* Record(const Args&... args);
    // The common end of Gained and Consumed. Types other than moves and coins leave no trace.
    void ConsumablesUpdated(const std::string& type, int64_t totalAmount);
    // Static and with its function taken by value: the coroutine keeps its own copy while it is
    // suspended and does not depend on the caller's.
    static Task CoWaitView(std::function<bool()> found);
    // `strike` plays what the power-up does to the board.
    Task CoActivatePowerUp(PowerUpType type, Point from, Point to, std::function<Running()> strike);
    // At most one runs at a time, which m_isBusy sees to.
    Task CoRun();
    void ShowScore(Vector3 position, std::int64_t score, std::int64_t totalScore);

    // The first member, and so destroyed last, after the containers below that hold plain pointers
    // to actions. Those pointers own nothing.
    std::unique_ptr<Pools> m_pools;
    GameActionQueue m_actionQueue;
    // The path from the root to the innermost open action. With a cascade step open inside a
    // cascade it holds three: root, cascade, step. Empty between phases.
    std::vector<IGameAction*> m_actionStack;
    // Used only within RunActions. As a member it keeps its memory from one phase to the next.
    std::vector<IGameAction*> m_preProcessActions;
    // Roots and groups are in here too, since New enters whatever it hands out.
    std::unordered_set<const IGameAction*> m_leasedActions;
    Ref<Dunmere::GridView> m_gridView;
    // Kept so that Abandon can stop it. It is not set to null at the end of a playback, so ask
    // m_isBusy whether one runs.
    Running m_playback;
    bool m_isBusy = false;
    bool m_hasLevelStarted = false;
    bool m_blockActions = false;
    bool m_isFirstGridChange = true;
    // The three counts go up when the engine reports, not when an action is recorded, so they also
    // rise while actions are blocked. Reset sets them to zero.
    int m_upcomingBoosterHits = 0;
    int m_upcomingCascadeSteps = 0;
    int m_upcomingPowerUpActivations = 0;
    Kesmar::CoroutineList m_coroutinesToWaitBeforeDisposal;
    // Tile and layer damage wait apart, each entered under the id of the object that was hit.
    GridObjectActionQueue m_tileDamagedActions;
    GridObjectActionQueue m_layerDamagedActions;

    // Describes Kesmar::Behaviour as the base and lists no members, so reflection does not see the
    // fields.
    BOOST_DESCRIBE_CLASS(GameActionHandler, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
