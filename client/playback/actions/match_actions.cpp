/*
 * Plays what happens to tiles and layers when they are matched, hit, replaced, detected, consumed
 * or collected. CollectMatchesAction runs the matches of a phase together and hands each booster
 * group to the match that set it off. A match starts its damages and boosters first, then animates
 * its tiles, draws them into a new booster if there is one, and only then runs the collections.
 * Actions on a single object mostly look up its view, show the score and let the children play
 * beside the animation. Much is started early and awaited late, so the order of the starts matters
 * more than that of the waits.
 */
#include "client/playback/actions/match_actions.h"

#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/animation/detector_layer_visuals.h"
#include "client/piece_visuals/objectives/gameplay_reward_view.h"
#include "client/playback/actions/booster_actions.h"
#include "client/playback/actions/cascade_actions.h"
#include "client/playback/actions/level_actions.h"
#include "client/playback/grid_object_consumption.h"
#include "core/board/config/match_config.h"

#include <algorithm>

namespace Dunmere {

// The matches of one phase

// The match with a booster of the group: it has set the group off.
static GameActionHandler::MatchCollectedAction*
FindMatchOf(const IGameAction& group, const std::vector<GameActionHandler::MatchCollectedAction*>& matches) {
    // Goes down from the group to the steps of its chains and takes the first step whose booster
    // is in a match. With steps for boosters 9 and 7 and a match of tiles 7 and 8, step 9 finds
    // nothing and step 7 finds that match.
    for (const auto* chain : group.FindChildren<GameActionHandler::BoosterChainAction>()) {
        for (const auto* step : chain->FindChildren<GameActionHandler::BoosterStepAction>()) {
            for (auto* match : matches) {
                if (match->ids.Contains(step->id)) return match;
            }
        }
    }
    // No match set this group off, so the caller runs it beside the matches.
    return nullptr;
}

Running GameActionHandler::CollectMatchesAction::Play() { return Start(CoRunMatches()); }

Task GameActionHandler::CollectMatchesAction::CoRunMatches() {
    // Matches and groups are taken out of the children before PlayChildren, which would otherwise
    // play them as well.
    const auto matches = ExtractChildren<MatchCollectedAction>();
    std::vector<IGameAction*> running(matches.begin(), matches.end());
    for (SequentialGroupAction* group : ExtractChildren<SequentialGroupAction>()) {
        // The group has to be in the list of its match before the matches run, because a match
        // starts its boosters early in its own coroutine.
        MatchCollectedAction* const match = FindMatchOf(*group, matches);
        (match ? match->boosterActions : running).push_back(group);
    }
    const Running rest = PlayChildren(); // rescued items and the like come first
    co_yield Co::WaitOrContinue(RunActions(running));
    co_yield Co::WaitOrContinue(rest);
    Dispose();
}

// One match

Running GameActionHandler::MatchCollectedAction::Play() { return Start(CoCollectMatch()); }

Task GameActionHandler::MatchCollectedAction::CoCollectMatch() {
    std::vector<Ref<TileView>> views;
    for (const int id : ids) {
        const auto view = Board().GetGridObjectView<TileView>(id);
        // A missing view is logged and left out, so views can be shorter than ids and their
        // indices need not agree.
        if (!view) {
            Engine::Log::error("Tile view missing: " + std::to_string(id));
            continue;
        }
        // The mark keeps a GridObjectDisposedAction from removing the view in the middle of the
        // animation. It is set before any child runs, since a disposal may be among them.
        if (view->DisposeManuallyAfterMatching()) view->SetDisposedManually(true);
        views.push_back(view);
    }
    // Taken out here so that PlayChildren below leaves them alone: the collections and the new
    // booster have to wait until the tiles have been animated.
    TileCreatedAction* const booster = ExtractChild<TileCreatedAction>();
    const auto collected = ExtractChildren<TileCollectedAction>();
    const auto damaged = ExtractChildren<TileDamagedAction>();
    std::vector<int> survivors;
    for (const TileDamagedAction* damage : damaged) {
        // A matched tile with 1 hit point left survives, one with 0 does not. Damaged tiles
        // outside the match are not noted.
        if (damage->hitPointsLeft > 0 && ids.Contains(damage->id)) survivors.push_back(damage->id);
    }
    // From here to PlayChildren everything starts without being awaited, so it runs beside the
    // match animation. The waits come near the end.
    const Running tileDamages = RunActions(damaged);
    const Running layerDamages = RunActions(ExtractChildren<LayerDamagedAction>());
    const Running boosters = RunActions(boosterActions);
    const Running rest = PlayChildren();

    // The score appears at the mean place of the tiles: two at x = 0 and x = 2 show it at 1.
    // Without any view there is no place, and the division would be by zero.
    if (!views.empty()) {
        Vector3 centre;
        for (const auto& view : views) centre += view->transform()->localPosition();
        Handler().ShowScore(centre / float(views.size()), score, totalScore);
    }
    // The size check also covers the case that one of the two views is missing, in which views[1]
    // would not exist.
    if (matchType == MatchType::BoosterCombo && views.size() == 2) { // both merge in the cell of the first
        views[1]->transform()->setLocalPosition(Board().PointToPosition(views[0]->Position()));
        views[1]->SetPosition(views[0]->Position());
    }
    std::vector<Running> animations;
    for (std::size_t i = 0; i < views.size(); ++i) {
        // The view is told of the booster before its match animation starts. The index passed on
        // counts the views that were found, so a missing one leaves no gap.
        if (booster) views[i]->CreatedBooster();
        animations.push_back(Start(views[i]->CoMatched(int(i))));
    }
    co_yield Co::WaitOrContinue(WaitForAll(std::move(animations)));

    // The glide ends before the collections and the new booster start, so the tiles have arrived
    // in the cell by the time the booster appears there.
    if (booster) co_yield Co::WaitOrContinue(Start(CoSpawnMatchTile(booster->position, survivors)));
    const Running collections = RunActions(collected);
    if (booster) co_yield Co::WaitOrContinue(booster->Run());
    // These were all started earlier, so the match lasts as long as the slowest of them.
    co_yield Co::WaitOrContinue(rest);
    co_yield Co::WaitOrContinue(tileDamages);
    co_yield Co::WaitOrContinue(layerDamages);
    co_yield Co::WaitOrContinue(collections);
    co_yield Co::WaitOrContinue(boosters);

    // A matched tile that only lost a hit point goes on like any other.
    for (const int id : survivors) {
        // Looked up again, because the view may have been removed during the waits above.
        const auto view = Board().GetGridObjectView<TileView>(id);
        if (!view) continue;
        // Takes back the mark from the start of the match. With it, a later
        // GridObjectDisposedAction would leave the view on the board.
        view->SetDisposedManually(false);
        view->SetSortingLayer(view->Sorting().layer);
    }
    Dispose();
}

// The tiles glide to the cell of the booster that they become.
Task GameActionHandler::MatchCollectedAction::CoSpawnMatchTile(Point target, std::vector<int> survivors) {
    // The tweens have the same length and clock and start together, so waiting for the last one
    // covers them all. If no tile moves it stays empty and the wait is skipped.
    Tween last;
    for (const int id : ids) {
        const auto view = Board().GetGridObjectView<TileView>(id);
        // Survivors keep their cells and do not become part of the booster.
        if (!view || std::count(survivors.begin(), survivors.end(), id) > 0) continue;
        if (view->DisposeManuallyAfterMatching()) view->SetDisposedManually(true);
        if (!view->MoveToSpawnPointOnMatch()) continue;
        last = Tween::moveLocal(view, Board().PointToPosition(target), 0.2f)
                   .ease(Ease::InBack)
                   .on(GameTimeManager::GameGridClock());
    }
    if (last) co_yield Co::Wait(last);
}

void GameActionHandler::MatchCollectedAction::Dispose() {
    // An action that is used again would otherwise begin with the booster groups of its former
    // match.
    boosterActions.clear();
    IGameAction::Dispose();
}

// Tiles

void GameActionHandler::ShowScore(Vector3 position, std::int64_t score, std::int64_t totalScore) {
    // Nothing pops up for a score of zero or less. Otherwise the pop-up runs as a coroutine of its
    // own, for which the caller does not wait.
    if (score <= 0) return;
    RunGameUICoroutine(m_gridView->object(), m_gridView->CoShowScore(position, score, totalScore, MatchGroup::None, 1));
}

Running GameActionHandler::TileCollectedAction::Play() { return Start(CoCollect()); }

Task GameActionHandler::TileCollectedAction::CoCollect() {
    WaitViewData<TileView> tile{id};
    co_yield Co::WaitOrContinue(Handler().FindView(tile));
    // Without a view the score and the animation are skipped, but the children still play, so
    // nothing that hangs below this action is lost.
    if (!tile.view) Engine::Log::error("Missing tile view: " + std::to_string(id));
    if (tile.view) Handler().ShowScore(tile.view->transform()->localPosition(), score, totalScore);
    // The children start before CoCollected, because the treasure actions among them enter what
    // the tile gives into its view.
    const Running children = IGameAction::Play();
    if (tile.view) co_yield Co::WaitOrContinue(Start(tile.view->CoCollected()));
    co_yield Co::WaitOrContinue(children);
}

bool GameActionHandler::TileDamagedAction::IsConsumption() const {
    return IsChildOf<TileConsumedAction>() || IsChildOf<LayerConsumedAction>();
}

Running GameActionHandler::TileDamagedAction::Play() { return Start(CoHit()); }

Task GameActionHandler::TileDamagedAction::CoHit() {
    // An ordinary hit goes through the handler's queue for its id before it looks for the view.
    // Damage by a consumer skips the queue, as it plays when the object has reached its consumer.
    if (!IsConsumption()) {
        co_yield Co::WaitOrContinue(Handler().m_tileDamagedActions.Dequeue(Board().object(), id, *this));
    }
    WaitViewData<TileView> tile{id};
    co_yield Co::WaitOrContinue(Handler().FindView(tile));
    Running animation;
    if (tile.view) {
        Handler().ShowScore(tile.view->transform()->localPosition(), score, totalScore);
        // Fired for each hit on such a tile, also when hit points are left.
        if (tile.view->ObjectiveAlias() == TileType::BlockDig1HP) {
            Signals::Fire<GameEvents::Ingame::DigBlockerHit>();
        }
        animation = Start(tile.view->CoDamaged(hitPointsLeft, damageGroup));
    } else {
        Engine::Log::error("Missing tile view: " + std::to_string(id));
    }
    // The damage animation is already running, so the children play beside it, and the action ends
    // when both are done.
    co_yield Co::WaitOrContinue(IGameAction::Play());
    co_yield Co::WaitOrContinue(animation);
}

Running GameActionHandler::TileReplacedAction::Play() { return Start(CoReplace()); }

Task GameActionHandler::TileReplacedAction::CoReplace() {
    WaitViewData<TileView> tile{id};
    co_yield Co::WaitOrContinue(Handler().FindView(tile));
    if (!tile.view) Engine::Log::error("Missing tile view: " + std::to_string(id));
    // Started before CoReplaced, so that the children and the animation run together.
    const Running children = IGameAction::Play();
    if (tile.view) co_yield Co::WaitOrContinue(Start(tile.view->CoReplaced()));
    co_yield Co::WaitOrContinue(children);
}

// What a consumer takes in gets the rest of the action along: it plays when the object has reached its consumer.
template<class View> static Running Consume(IGameAction& action, GridView& board, int id, int consumerId) {
    const auto consumer = board.GetGridObjectView<GridObjectView>(consumerId);
    const auto view = board.GetGridObjectView<View>(id);
    if (!consumer) Engine::Log::error("Missing consumer: " + std::to_string(consumerId));
    if (!view) Engine::Log::error("Consuming non-existing view: " + std::to_string(id));
    // Without both views nothing would ever arrive at the consumer, so the children play now
    // instead of being held back for good.
    if (!consumer || !view) return action.RunChildrenAndDispose();
    // The consumption keeps a reference to the action, which therefore must not be disposed before
    // the object has arrived.
    view->Consumers().push_back(std::make_shared<GridObjectConsumption>(action, consumer));
    // There is nothing to wait for: the caller goes on while the object is still on its way.
    return nullptr;
}

Running GameActionHandler::TileConsumedAction::Play() { return Consume<TileView>(*this, Board(), id, consumerId); }
Running GameActionHandler::LayerConsumedAction::Play() { return Consume<LayerView>(*this, Board(), id, consumerId); }

Running GameActionHandler::TileDetectedAction::Play() {
    // The tile reacts only when it was detected. Its animation is not awaited, and a missing view
    // does not stop the detector below from showing its part.
    if (wasDetected) {
        if (const auto tile = Board().GetGridObjectView<TileView>(id)) {
            Start(tile->CoDetected());
        } else {
            Engine::Log::error("Detected tile missing: " + std::to_string(id));
        }
    }
    const auto detector = Board().GetGridObjectView<LayerView>(detectorId);
    // The detector reacts to every crossing, with a different animation for a tile that it
    // detects. Without a detector view or its visuals nothing is shown.
    if (const auto look = detector ? detector->getInChildren<DetectorLayerVisuals>() : nullptr) {
        wasDetected ? look->DetectableCrossed() : look->TileCrossed();
    }
    return IGameAction::Play();
}

// Treasures. The looks of the collected tile show what it gives.

static Ref<GameplayRewardView> RewardViewOf(const GameActionHandler::TileCollectedAction* collection,
                                            const GridView& board) {
    // A treasure that is not below a TileCollectedAction ends here like one without a reward view:
    // it is logged, and the callers then add nothing.
    const auto view = collection ? board.GetGridObjectView<GameplayRewardView>(collection->id) : nullptr;
    if (!view) Engine::Log::error("Object that is not has a TreasureView tries to give treasures");
    return view;
}

Running GameActionHandler::TreasureCollectedAction::Play() {
    if (const auto view = RewardViewOf(Parent<TileCollectedAction>(), Board())) {
        // Each treasure adds an entry of its own, so one tile can give several.
        view->ConsumableTreasure().push_back({type, amount});
    }
    return IGameAction::Play();
}

Running GameActionHandler::GameplayTreasureCollectedAction::Play() {
    if (const auto view = RewardViewOf(Parent<TileCollectedAction>(), Board())) {
        view->GameplayTreasure().push_back({type, tileType, amount, totalScore, {}, {}});
    }
    return IGameAction::Play();
}

// Layers

Running GameActionHandler::LayerCollectedAction::Play() { return Start(CoCollect()); }

Task GameActionHandler::LayerCollectedAction::CoCollect() {
    // Unlike a tile, a layer is looked up just once, without waiting for its view. If there is
    // none, only the children play.
    const auto view = Board().GetGridObjectView<LayerView>(id);
    if (view) Handler().ShowScore(view->transform()->localPosition(), score, totalScore);
    const Running children = IGameAction::Play();
    if (view) co_yield Co::WaitOrContinue(Start(view->CoCollected()));
    co_yield Co::WaitOrContinue(children);
}

Running GameActionHandler::LayerDamagedAction::Play() { return Start(CoHit()); }

Task GameActionHandler::LayerDamagedAction::CoHit() {
    // The view is looked up after this wait, so that it is the one on the board when the hit
    // plays.
    co_yield Co::WaitOrContinue(Handler().m_layerDamagedActions.Dequeue(Board().object(), id, *this));
    const auto view = Board().GetGridObjectView<LayerView>(id);
    if (!view) Engine::Log::error("Missing layer view: " + std::to_string(id));
    if (view) Handler().ShowScore(view->transform()->localPosition(), score, totalScore);
    const Running children = IGameAction::Play();
    if (view) co_yield Co::WaitOrContinue(Start(view->CoDamaged(hitPointsLeft, damageGroup)));
    co_yield Co::WaitOrContinue(children);
}

Running GameActionHandler::LayerReplacedAction::Play() { return Start(CoReplace()); }

Task GameActionHandler::LayerReplacedAction::CoReplace() {
    const auto view = Board().GetGridObjectView<LayerView>(id);
    // Runs with or without a view. Only the animation depends on it.
    const Running children = IGameAction::Play();
    if (view) co_yield Co::WaitOrContinue(Start(view->CoReplaced()));
    co_yield Co::WaitOrContinue(children);
}

// The values that objects carry. One that was reported beside the creation of its object has to wait for the view.

static void MoveBelowCreation(IGameAction& action) {
    // Only siblings are searched, so an action without a parent stays as it is. The id is
    // dereferenced below, so the action has to have one.
    IGameAction* const parent = action.Parent();
    if (!parent) return;
    IGameAction* creation = parent->FindChildById<GameActionHandler::TileCreatedAction>(*action.Id());
    if (!creation) {
        // LayerCreatedAction does not override Id(), so its field is compared instead.
        creation = parent->FindChild<GameActionHandler::LayerCreatedAction>(
            [&](const auto& layer) { return layer.id == *action.Id(); });
    }
    if (!creation) return;
    // Taken from the old parent first, so that it does not play twice. A value for object 12
    // beside the creation of tile 12 becomes a child of that creation, which plays its children
    // after it has made the view.
    parent->RemoveChild(action);
    creation->AddChild(action);
}

// This has to happen before anything plays, while the value and the creation are still siblings.
void GameActionHandler::GridObjectObjectiveValueChangedAction::PreProcess() { MoveBelowCreation(*this); }
void GameActionHandler::GridObjectChildObjectiveValueChangedAction::PreProcess() { MoveBelowCreation(*this); }

Running GameActionHandler::GridObjectObjectiveValueChangedAction::Play() {
    // If the object has no view the value is dropped, and the children play all the same.
    if (const auto view = Board().GetGridObjectView<GridObjectView>(id)) view->SetObjectiveValue(value);
    return IGameAction::Play();
}

Running GameActionHandler::GridObjectChildObjectiveValueChangedAction::Play() {
    if (const auto view = Board().GetGridObjectView<GridObjectView>(id)) view->SetChildObjectiveValue(value);
    return IGameAction::Play();
}

} // namespace Dunmere
