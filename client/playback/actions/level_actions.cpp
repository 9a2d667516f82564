/*
 * Plays the reports that concern the level as a whole: its start, its end, its counters, and how
 * the views of cells, layers and collectibles come and go. Most Play methods do their own work at
 * once and then call IGameAction::Play, which plays the children. Those that have to wait start a
 * coroutine that makes this call at its end, so the children are held back too. The HUD is told
 * through signals, and the views are made and removed through the board.
 */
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

Running GameActionHandler::LevelStartedAction::Play() {
    Board().CreateGridFrame(false, false);
    const auto manager = GameScene::Instance()->GameStateManager();
    if (manager->IsMultiGrid()) return IGameAction::Play(); // the first board opens the level
    manager->LevelLoaded();
    return Start(CoStart());
}

// The children play only when the scene has finished its transition.
Task GameActionHandler::LevelStartedAction::CoStart() {
    co_yield Co::WaitOrContinue(GameScene::Instance()->TransitionIn());
    co_yield Co::WaitOrContinue(IGameAction::Play());
}

Running GameActionHandler::LevelCompletedAction::Play() {
    Engine::Log::info("LEVEL COMPLETED");
    // The signal goes out at once, while pieces may still be flying to the objectives. Only the
    // banner and the children wait for those flights.
    Signals::Fire<Ingame::LevelCompleted>(Player::Instance()->CurrentLevelNumber());
    return Start(CoComplete());
}

Task GameActionHandler::LevelCompletedAction::CoComplete() {
    while (Board().IsTweeningObjectives()) co_yield nullptr;
    co_yield Co::WaitOrContinue(GameScene::Instance()->ShowLevelCompletedBanner());
    co_yield Co::WaitOrContinue(IGameAction::Play());
}

Running GameActionHandler::LevelFailedAction::Play() {
    Engine::Log::info("LEVEL FAILED");
    return Start(CoFail());
}

Task GameActionHandler::LevelFailedAction::CoFail() {
    while (Board().IsTweeningObjectives()) co_yield nullptr;
    co_yield Co::Wait(0.5f);
    co_yield Co::WaitOrContinue(IGameAction::Play());
}

Running GameActionHandler::PreGameplayMoveAction::Play() {
    Signals::Fire<Ingame::PreGameplayMove>();
    return IGameAction::Play();
}

Running GameActionHandler::MovesUpdatedAction::Play() {
    Signals::Fire<Ingame::MovesUpdated>(int(moves));
    return IGameAction::Play();
}

// Carpet and water are counted here whatever they map to. Any other objective is counted here only
// if it maps to neither a tile nor a layer, so one that maps to a layer alone fires no signal.
Running GameActionHandler::ObjectiveUpdatedAction::Play() {
    // Other objectives are counted by the pieces that fly to the interface.
    const bool isCountedHere = type == ObjectiveType::Carpet || type == ObjectiveType::Water ||
                               (Objective::TileFromObjective(type) == TileType::None &&
                                Objective::LayerFromObjective(type) == LayerType::None);
    if (isCountedHere) Signals::Fire<Ingame::ObjectiveUpdated>(type, currentValue, maxValue);
    return IGameAction::Play();
}

Running GameActionHandler::CurrencyBalanceUpdatedAction::Play() {
    if (IsChildOf<BoosterStepAction>() && type == ConsumableType::Coins) GiveLevelCompleteCoins();
    Signals::Fire<Ingame::CurrencyBalanceUpdated>(type, amount);
    return IGameAction::Play();
}

void GameActionHandler::CurrencyBalanceUpdatedAction::GiveLevelCompleteCoins() {
    // The id of the parent is dereferenced without a check, so this may be called only below an
    // action that has one. Play makes sure of a BoosterStepAction, which gives its id.
    const auto booster = Board().GetGridObjectView<TileView>(*Parent()->Id());
    // If the view of the booster is gone, the coins start from the middle of the visible board.
    // The place is local to the board and is turned into world space for the HUD.
    const Vector3 place = booster ? Board().PointToPosition(booster->Position()) : Board().VisibleCenter();
    Board().HudObjectiveList()->GiveLevelCompleteCoins(int(amount), Board().transform()->toWorld().point(place), 1);
}

Running GameActionHandler::CellCreatedAction::Play() {
    Board().CreateCellView(position, exists, isRescueExit, spawnerGroup);
    return IGameAction::Play();
}

Running GameActionHandler::LayerCreatedAction::Play() {
    Board()
        .CreateLayerView(id, type, objectiveAlias, position, {hitPoints, objectiveValue, indexInCell})
        ->transform()
        ->setLocalPosition(Board().PointToPosition(position));
    return IGameAction::Play();
}

Running GameActionHandler::MetaCollectibleCreatedAction::Play() {
    Board().CreateMetaCollectible(id, type, amount);
    return IGameAction::Play();
}

Running GameActionHandler::MetaCollectibleRemovedAction::Play() {
    Board().DestroyMetaCollectible(id, type);
    return IGameAction::Play();
}

Running GameActionHandler::GridObjectDisposedAction::Play() {
    // With nothing to wait for, the view goes within this call, before the children play.
    if (!Handler().m_coroutinesToWaitBeforeDisposal.empty()) return Start(CoRemoveView());
    RemoveView();
    return IGameAction::Play();
}

Task GameActionHandler::GridObjectDisposedAction::CoRemoveView() {
    co_yield Co::Wait(Handler().m_coroutinesToWaitBeforeDisposal);
    // Emptied after the wait, so that later disposals do not wait for coroutines that have already
    // ended.
    Handler().m_coroutinesToWaitBeforeDisposal.clear();
    RemoveView();
    co_yield Co::WaitOrContinue(IGameAction::Play());
}

void GameActionHandler::GridObjectDisposedAction::RemoveView() {
    const auto view = Board().GetGridObjectView<GridObjectView>(id);
    // A view that is marked as disposed manually is left to its own animation, except below a
    // GridChangedAction, where it is removed regardless. An id without a view is passed over.
    if (view && (!view->DisposedManually() || IsChildOf<GridChangedAction>())) Board().DestroyGridObjectView(id);
}

} // namespace Dunmere
