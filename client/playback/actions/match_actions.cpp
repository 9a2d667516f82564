#include "client/playback/actions/match_actions.h"

#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/game_time_manager.h"
#include "client/framework/ingame_events.h"
#include "client/piece_visuals/detector_layer_visuals.h"
#include "client/piece_visuals/gameplay_reward_view.h"
#include "client/playback/actions/booster_actions.h"
#include "client/playback/actions/cascade_actions.h"
#include "client/playback/actions/level_actions.h"
#include "client/playback/grid_object_consumption.h"
#include "core/rules/match_config.h"

namespace Dunmere {

using Engine::Tween;
using Engine::Vector2;
using Engine::Vector3;
using Kesmar::Co;
using Kesmar::Signals;
using Kesmar::Task;
using Running = IGameAction::Running;

// The matches of one phase

Running GameActionHandler::CollectMatchesAction::Play(bool) {
    ExtractChildren(m_matches);
    ExtractChildren(m_otherGroups);
    std::erase_if(m_otherGroups, [this](SequentialGroupAction* group) {
        MatchCollectedAction* match = FindMatchOf(*group);
        if (match) match->boosterGroups.push_back(group);
        return match != nullptr;
    });
    return Start(CoRunMatches());
}

// The match whose booster begins one of the chains of the group.
GameActionHandler::MatchCollectedAction*
GameActionHandler::CollectMatchesAction::FindMatchOf(const SequentialGroupAction& group) const {
    for (const BoosterChainAction* chain : group.FindChildren<BoosterChainAction>()) {
        for (const BoosterStepAction* step : chain->FindChildren<BoosterStepAction>()) {
            for (MatchCollectedAction* match : m_matches) {
                if (match->ids.Contains(step->id)) return match;
            }
        }
    }
    return nullptr;
}

Task GameActionHandler::CollectMatchesAction::CoRunMatches() {
    const Running rest = IGameAction::Play(false); // rescued items and the like come first
    std::vector<Running> running;
    for (std::size_t i = 0; i < m_matches.size(); ++i) running.push_back(m_matches[i]->Run());
    running.push_back(RunActions(m_otherGroups));
    co_yield Co::WaitOrContinue(WaitForAll(std::move(running)));
    co_yield Co::WaitOrContinue(rest);
    Dispose();
}

void GameActionHandler::CollectMatchesAction::Dispose() {
    m_matches.clear();
    m_otherGroups.clear();
    IGameAction::Dispose();
}

// One match

Running GameActionHandler::MatchCollectedAction::Play(bool) {
    for (const int id : ids) {
        const auto view = Board().GetGridObjectView<TileView>(id);
        if (!view) {
            Engine::Log::error("Tile view missing: " + std::to_string(id));
            continue;
        }
        if (view->DisposeManuallyAfterMatching()) view->SetDisposedManually(true);
        m_views.push_back(view);
    }
    return Start(CoCollectMatch());
}

Task GameActionHandler::MatchCollectedAction::CoCollectMatch() {
    TileCreatedAction* const booster = ExtractChild<TileCreatedAction>();
    ExtractChildren(m_collections);
    ExtractChildren(m_tileDamages);
    ExtractChildren(m_layerDamages);
    std::vector<int> survivors;
    for (const TileDamagedAction* damage : m_tileDamages) {
        if (damage->hitPointsLeft > 0 && ids.Contains(damage->id)) survivors.push_back(damage->id);
    }
    const Running tileDamages = RunActions(m_tileDamages);
    const Running layerDamages = RunActions(m_layerDamages);
    const Running boosters = RunActions(boosterGroups);
    const Running rest = IGameAction::Play(false);

    if (!m_views.empty()) {
        Vector3 centre;
        for (const auto& view : m_views) centre += view->transform()->localPosition();
        ShowScore(Handler(), centre / float(m_views.size()), score, totalScore);
    }
    if (matchType == MatchType::BoosterCombo && m_views.size() == 2) { // both merge in the cell of the first
        m_views[1]->transform()->setLocalPosition(Board().PointToPosition(m_views[0]->Position()));
        m_views[1]->SetPosition(m_views[0]->Position());
    }
    std::vector<Running> animations;
    for (std::size_t i = 0; i < m_views.size(); ++i) {
        if (booster) m_views[i]->CreatedBooster();
        animations.push_back(Start(m_views[i]->CoMatched(int(i))));
    }
    co_yield Co::WaitOrContinue(WaitForAll(std::move(animations)));

    if (booster) co_yield Co::WaitOrContinue(Start(CoGather(booster->position)));
    const Running collections = RunActions(m_collections);
    if (booster) co_yield Co::WaitOrContinue(booster->Run());
    co_yield Co::WaitOrContinue(rest);
    co_yield Co::WaitOrContinue(tileDamages);
    co_yield Co::WaitOrContinue(layerDamages);
    co_yield Co::WaitOrContinue(collections);
    co_yield Co::WaitOrContinue(boosters);

    // A matched tile that only lost a hit point goes on like any other.
    for (const int id : survivors) {
        const auto view = Board().GetGridObjectView<TileView>(id);
        if (!view) continue;
        view->SetDisposedManually(false);
        view->SetSortingLayer(view->Sorting().layer);
    }
    Dispose();
}

// The tiles glide to the cell of the booster that they become.
Task GameActionHandler::MatchCollectedAction::CoGather(Point target) {
    Tween last;
    for (const auto& view : m_views) {
        if (!view) continue;
        if (view->DisposeManuallyAfterMatching()) view->SetDisposedManually(true);
        if (!view->MoveToSpawnPointOnMatch()) continue;
        last = Tween::moveLocal(view, Board().PointToPosition(target), 0.2f)
                   .ease(Engine::Ease::InBack)
                   .on(GameTimeManager::GameGridClock());
    }
    if (last) co_yield Co::Wait(last);
}

void GameActionHandler::MatchCollectedAction::Dispose() {
    boosterGroups.clear();
    m_views.clear();
    m_collections.clear();
    m_tileDamages.clear();
    m_layerDamages.clear();
    IGameAction::Dispose();
}

// Tiles

void GameActionHandler::ShowScore(GameActionHandler& handler, Vector3 position, std::int64_t score,
                                  std::int64_t totalScore) {
    if (score <= 0) return;
    const auto board = handler.GridView();
    RunGameUICoroutine(board->object(), board->CoShowScore(position, score, totalScore, MatchGroup::None, 1));
}

Running GameActionHandler::TileCollectedAction::Play(bool callDispose) { return Start(CoCollect(callDispose)); }

Task GameActionHandler::TileCollectedAction::CoCollect(bool callDispose) {
    WaitViewData<TileView> tile{id, Board().GetGridObjectView<TileView>(id)};
    if (!tile.view) co_yield Co::WaitOrContinue(Start(CoWaitView(Handler().GridView(), &tile)));
    if (!tile.view) Engine::Log::error("Missing tile view: " + std::to_string(id));
    if (tile.view) ShowScore(Handler(), tile.view->transform()->localPosition(), score, totalScore);
    const Running children = IGameAction::Play(callDispose);
    if (tile.view) co_yield Co::WaitOrContinue(Start(tile.view->CoCollected()));
    co_yield Co::WaitOrContinue(children);
}

bool GameActionHandler::TileDamagedAction::IsConsumption() const {
    return IsChildOf<TileConsumedAction>() || IsChildOf<LayerConsumedAction>();
}

Running GameActionHandler::TileDamagedAction::Play(bool callDispose) { return Start(CoHit(callDispose)); }

Task GameActionHandler::TileDamagedAction::CoHit(bool callDispose) {
    if (!IsConsumption()) {
        co_yield Co::WaitOrContinue(Handler().m_tileDamagedActions.Dequeue(Board().object(), id, *this));
    }
    WaitViewData<TileView> tile{id, Board().GetGridObjectView<TileView>(id)};
    if (!tile.view) co_yield Co::WaitOrContinue(Start(CoWaitView(Handler().GridView(), &tile)));
    Running animation;
    if (tile.view) {
        ShowScore(Handler(), tile.view->transform()->localPosition(), score, totalScore);
        if (tile.view->ObjectiveAlias() == TileType::BlockDig1HP) {
            Signals::Fire<GameEvents::Ingame::DigBlockerHit>();
        }
        animation = Start(tile.view->CoDamaged(hitPointsLeft, damageGroup));
    } else {
        Engine::Log::error("Missing tile view: " + std::to_string(id));
    }
    co_yield Co::WaitOrContinue(IGameAction::Play(callDispose));
    co_yield Co::WaitOrContinue(animation);
}

Running GameActionHandler::TileReplacedAction::Play(bool callDispose) { return Start(CoReplace(callDispose)); }

Task GameActionHandler::TileReplacedAction::CoReplace(bool callDispose) {
    WaitViewData<TileView> tile{id, Board().GetGridObjectView<TileView>(id)};
    if (!tile.view) co_yield Co::WaitOrContinue(Start(CoWaitView(Handler().GridView(), &tile)));
    if (!tile.view) Engine::Log::error("Missing tile view: " + std::to_string(id));
    const Running children = IGameAction::Play(callDispose);
    if (tile.view) co_yield Co::WaitOrContinue(Start(tile.view->CoReplaced()));
    co_yield Co::WaitOrContinue(children);
}

// What a consumer takes in gets the rest of the action along: it plays when the object has reached its consumer.
template<class View> static Running Consume(IGameAction& action, GridView& board, int id, int consumerId) {
    const auto consumer = board.GetGridObjectView<GridObjectView>(consumerId);
    const auto view = board.GetGridObjectView<View>(id);
    if (!consumer) Engine::Log::error("Missing consumer: " + std::to_string(consumerId));
    if (!view) Engine::Log::error("Consuming non-existing view: " + std::to_string(id));
    if (!consumer || !view) return action.RunChildrenAndDispose();
    view->Consumers().push_back(std::make_shared<GridObjectConsumption>(action, consumer));
    return nullptr;
}

Running GameActionHandler::TileConsumedAction::Play(bool) { return Consume<TileView>(*this, Board(), id, consumerId); }
Running GameActionHandler::LayerConsumedAction::Play(bool) {
    return Consume<LayerView>(*this, Board(), id, consumerId);
}

Running GameActionHandler::TileDetectedAction::Play(bool callDispose) {
    if (wasDetected) {
        if (const auto tile = Board().GetGridObjectView<TileView>(id)) {
            Start(tile->CoDetected());
        } else {
            Engine::Log::error("Detected tile missing: " + std::to_string(id));
        }
    }
    const auto detector = wasDetected ? Board().GetGridObjectView<LayerView>(detectorId) : nullptr;
    if (const auto look = detector ? detector->getInChildren<DetectorLayerVisuals>() : nullptr) {
        look->DetectableCrossed();
    }
    return IGameAction::Play(callDispose);
}

// Treasures. The looks of the collected tile show what it gives.

static Engine::Ref<GameplayRewardView> RewardViewOf(const GameActionHandler::TileCollectedAction* collection,
                                                    const GridView& board) {
    const auto view = collection ? board.GetGridObjectView<GameplayRewardView>(collection->id) : nullptr;
    if (!view) Engine::Log::error("Object that is not has a TreasureView tries to give treasures");
    return view;
}

Running GameActionHandler::TreasureCollectedAction::Play(bool callDispose) {
    if (const auto view = RewardViewOf(Parent<TileCollectedAction>(), Board())) {
        view->ConsumableTreasure().push_back({type, amount});
    }
    return IGameAction::Play(callDispose);
}

Running GameActionHandler::GameplayTreasureCollectedAction::Play(bool callDispose) {
    if (const auto view = RewardViewOf(Parent<TileCollectedAction>(), Board())) {
        view->GameplayTreasure().push_back({type, tileType, amount, totalScore, {}, {}});
    }
    return IGameAction::Play(callDispose);
}

// Layers

Running GameActionHandler::LayerCollectedAction::Play(bool callDispose) { return Start(CoCollect(callDispose)); }

Task GameActionHandler::LayerCollectedAction::CoCollect(bool callDispose) {
    const auto view = Board().GetGridObjectView<LayerView>(id);
    if (view) ShowScore(Handler(), view->transform()->localPosition(), score, totalScore);
    const Running children = IGameAction::Play(callDispose);
    if (view) co_yield Co::WaitOrContinue(Start(view->CoCollected()));
    co_yield Co::WaitOrContinue(children);
}

Running GameActionHandler::LayerDamagedAction::Play(bool callDispose) { return Start(CoHit(callDispose)); }

Task GameActionHandler::LayerDamagedAction::CoHit(bool callDispose) {
    co_yield Co::WaitOrContinue(Handler().m_layerDamagedActions.Dequeue(Board().object(), id, *this));
    const auto view = Board().GetGridObjectView<LayerView>(id);
    if (!view) Engine::Log::error("Missing layer view: " + std::to_string(id));
    if (view) ShowScore(Handler(), view->transform()->localPosition(), score, totalScore);
    const Running children = IGameAction::Play(callDispose);
    if (view) co_yield Co::WaitOrContinue(Start(view->CoDamaged(hitPointsLeft, damageGroup)));
    co_yield Co::WaitOrContinue(children);
}

Running GameActionHandler::LayerReplacedAction::Play(bool callDispose) { return Start(CoReplace(callDispose)); }

Task GameActionHandler::LayerReplacedAction::CoReplace(bool callDispose) {
    const auto view = Board().GetGridObjectView<LayerView>(id);
    const Running children = IGameAction::Play(callDispose);
    if (view) co_yield Co::WaitOrContinue(Start(view->CoReplaced()));
    co_yield Co::WaitOrContinue(children);
}

// The values that objects carry. One that was reported beside the creation of its object has to wait for the view.

void GameActionHandler::MoveBelowCreation(IGameAction& action) {
    IGameAction* const parent = action.Parent();
    if (!parent) return;
    IGameAction* creation = parent->FindChildById<TileCreatedAction>(*action.Id());
    if (!creation) {
        creation = parent->FindChild<LayerCreatedAction>(
            [&](const LayerCreatedAction& layer) { return layer.id == *action.Id(); });
    }
    if (!creation) return;
    parent->RemoveChild(action);
    creation->AddChild(action);
}

void GameActionHandler::GridObjectObjectiveValueChangedAction::PreProcess() { MoveBelowCreation(*this); }
void GameActionHandler::GridObjectChildObjectiveValueChangedAction::PreProcess() { MoveBelowCreation(*this); }

Running GameActionHandler::GridObjectObjectiveValueChangedAction::Play(bool callDispose) {
    if (const auto view = Board().GetGridObjectView<GridObjectView>(id)) view->SetObjectiveValue(value);
    return IGameAction::Play(callDispose);
}

Running GameActionHandler::GridObjectChildObjectiveValueChangedAction::Play(bool callDispose) {
    if (const auto view = Board().GetGridObjectView<GridObjectView>(id)) view->SetChildObjectiveValue(value);
    return IGameAction::Play(callDispose);
}

} // namespace Dunmere
