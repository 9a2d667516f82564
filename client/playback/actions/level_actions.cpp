#include "client/playback/actions/level_actions.h"

#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/data/player.h"
#include "client/framework/signals/ingame_events.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/playback/actions/board_change_actions.h"
#include "client/playback/actions/booster_actions.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/objective.h"

namespace Dunmere {

namespace Ingame = GameEvents::Ingame;

Running GameActionHandler::LevelStartedAction::Play(bool callDispose) {
    Board().CreateGridFrame(false, false);
    const auto manager = GameScene::Instance()->GameStateManager();
    if (manager->IsMultiGrid()) return IGameAction::Play(callDispose); // the first board opens the level
    manager->LevelLoaded();
    return Start(CoStart(callDispose));
}

Task GameActionHandler::LevelStartedAction::CoStart(bool callDispose) {
    co_yield Co::WaitOrContinue(GameScene::Instance()->TransitionIn());
    co_yield Co::WaitOrContinue(IGameAction::Play(callDispose));
}

Running GameActionHandler::LevelCompletedAction::Play(bool callDispose) {
    Engine::Log::info("LEVEL COMPLETED");
    Signals::Fire<Ingame::LevelCompleted>(Player::Instance()->CurrentLevelNumber());
    return Start(CoComplete(callDispose));
}

Task GameActionHandler::LevelCompletedAction::CoComplete(bool callDispose) {
    while (Board().IsTweeningObjectives()) co_yield nullptr;
    co_yield Co::WaitOrContinue(GameScene::Instance()->ShowLevelCompletedBanner());
    co_yield Co::WaitOrContinue(IGameAction::Play(callDispose));
}

Running GameActionHandler::LevelFailedAction::Play(bool callDispose) {
    Engine::Log::info("LEVEL FAILED");
    return Start(CoFail(callDispose));
}

Task GameActionHandler::LevelFailedAction::CoFail(bool callDispose) {
    while (Board().IsTweeningObjectives()) co_yield nullptr;
    co_yield Co::Wait(0.5f);
    co_yield Co::WaitOrContinue(IGameAction::Play(callDispose));
}

Running GameActionHandler::PreGameplayMoveAction::Play(bool callDispose) {
    Signals::Fire<Ingame::PreGameplayMove>();
    return IGameAction::Play(callDispose);
}

Running GameActionHandler::MovesUpdatedAction::Play(bool callDispose) {
    Signals::Fire<Ingame::MovesUpdated>(int(moves));
    return IGameAction::Play(callDispose);
}

Running GameActionHandler::ObjectiveUpdatedAction::Play(bool callDispose) {
    // Other objectives are counted by the pieces that fly to the interface.
    const bool isCountedHere = type == ObjectiveType::Carpet || type == ObjectiveType::Water ||
                               (Objective::TileFromObjective(type) == TileType::None &&
                                Objective::LayerFromObjective(type) == LayerType::None);
    if (isCountedHere) Signals::Fire<Ingame::ObjectiveUpdated>(type, currentValue, maxValue);
    return IGameAction::Play(callDispose);
}

Running GameActionHandler::CurrencyBalanceUpdatedAction::Play(bool callDispose) {
    if (IsChildOf<BoosterStepAction>() && type == ConsumableType::Coins) GiveLevelCompleteCoins();
    Signals::Fire<Ingame::CurrencyBalanceUpdated>(type, amount);
    return IGameAction::Play(callDispose);
}

void GameActionHandler::CurrencyBalanceUpdatedAction::GiveLevelCompleteCoins() {
    const auto booster = Board().GetGridObjectView<TileView>(*Parent()->Id());
    const Vector3 place = booster ? Board().PointToPosition(booster->Position()) : Board().VisibleCenter();
    Board().HudObjectiveList()->GiveLevelCompleteCoins(int(amount), Board().transform()->toWorld().point(place), 1);
}

Running GameActionHandler::CellCreatedAction::Play(bool callDispose) {
    Board().CreateCellView(position, exists, isRescueExit, spawnerGroup);
    return IGameAction::Play(callDispose);
}

Running GameActionHandler::LayerCreatedAction::Play(bool callDispose) {
    Board()
        .CreateLayerView(id, type, objectiveAlias, position, hitPoints, objectiveValue, indexInCell, true)
        ->transform()
        ->setLocalPosition(Board().PointToPosition(position));
    return IGameAction::Play(callDispose);
}

Running GameActionHandler::MetaCollectibleCreatedAction::Play(bool callDispose) {
    Board().CreateMetaCollectible(id, type, amount);
    return IGameAction::Play(callDispose);
}

Running GameActionHandler::MetaCollectibleRemovedAction::Play(bool callDispose) {
    Board().DestroyMetaCollectible(id, type);
    return IGameAction::Play(callDispose);
}

Running GameActionHandler::GridObjectDisposedAction::Play(bool callDispose) {
    if (!Handler().m_coroutinesToWaitBeforeDisposal.empty()) return Start(CoRemoveView(callDispose));
    RemoveView();
    return IGameAction::Play(callDispose);
}

Task GameActionHandler::GridObjectDisposedAction::CoRemoveView(bool callDispose) {
    co_yield Co::Wait(Handler().m_coroutinesToWaitBeforeDisposal);
    Handler().m_coroutinesToWaitBeforeDisposal.clear();
    RemoveView();
    co_yield Co::WaitOrContinue(IGameAction::Play(callDispose));
}

void GameActionHandler::GridObjectDisposedAction::RemoveView() {
    const auto view = Board().GetGridObjectView<GridObjectView>(id);
    if (view && (!view->DisposedManually() || IsChildOf<GridChangedAction>())) Board().DestroyGridObjectView(id);
}

} // namespace Dunmere
