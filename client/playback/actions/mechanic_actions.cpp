/*
 * Plays what special pieces and areas do on the board: elevators rise, hidden areas open, water
 * flows, paths shrink, consumers change their target. An action about one piece finds its view by
 * id, hands the work to the visuals below it and passes on to its children. A coroutine that needs
 * some children at a moment of their own extracts them first, so that the rest can be played
 * without them. One that calls PlayChildren has to dispose the action itself at the end. A missing
 * view costs only its animation, as the children still play.
 */
#include "client/playback/actions/mechanic_actions.h"

#include "client/board_view/views/expansion_area_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/layers/elevator_visuals.h"
#include "client/piece_visuals/layers/tiled_layer_visuals.h"
#include "client/piece_visuals/paths/shrinking_tile_path_visuals.h"
#include "client/piece_visuals/sprites/consumer_visuals.h"
#include "client/playback/actions/level_actions.h"
#include "core/board/config/sub_grid.h"

#include <cmath>

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;

// The visuals of that kind that the piece has; none also without the piece.
template<class T> static Ref<T> FindVisuals(const Ref<GridObjectView>& view) {
    return view ? view->getInChildren<T>() : nullptr;
}

// Elevators

Running GameActionHandler::ElevateAction::Play() { return Start(CoElevate()); }

Task GameActionHandler::ElevateAction::CoElevate() {
    if (const auto elevator = FindVisuals<ElevatorVisuals>(Board().GetGridObjectView<TileView>(id))) {
        co_yield Co::WaitOrContinue(elevator->Elevate(from, to, index));
    }
    // The children wait until the elevator is up. This also disposes the action, so nothing of it
    // may be used afterwards.
    co_yield Co::WaitOrContinue(IGameAction::Play());
}

Running GameActionHandler::ElevationSequenceAction::Play() { return Start(CoElevationSequence()); }

Task GameActionHandler::ElevationSequenceAction::CoElevationSequence() {
    // A frame passes before the first check, so that elevators started in this same frame have
    // their tweens running by then. Without it the loop could find none and end at once.
    co_yield nullptr;
    while (Board().ElevationTweensRunning()) co_yield nullptr;
    Dispose();
}

// Hidden areas

Running GameActionHandler::ExpansionAreaCreatedAction::Play() {
    Board().CreateExpansionAreaView(expansionArea);
    return IGameAction::Play();
}

Running GameActionHandler::ExpansionAreaDisposedAction::Play() {
    Board().DestroyExpansionAreaView(expansionArea);
    return IGameAction::Play();
}

Running GameActionHandler::ExpansionAreaRevealedAction::Play() { return Start(CoReveal()); }

Task GameActionHandler::ExpansionAreaRevealedAction::CoReveal() {
    Dunmere::GridView& board = Board();
    while (board.IsTweeningObjectives()) co_yield nullptr;
    AudioWrapper::Post("sfx/gameplay/levelarea_unlocked");
    // Both kinds are taken out before PlayChildren, which would start them too early or too late:
    // the covers would go before they have dissolved, and the cells would come after the grid
    // frame.
    const auto removals = ExtractChildren<ExpansionAreaDisposedAction>();
    const auto cells = ExtractChildren<CellCreatedAction>();

    std::vector<Running> reveals;
    if (const auto* covers = board.GetExpansionAreaViews(expansionArea)) {
        // The first cover gets null, each later one the Running of the first.
        for (const auto& cover : *covers) reveals.push_back(cover->Reveal(reveals.empty() ? nullptr : reveals.front()));
    }
    // The order matters: old cell views go, the new ones come, and then the frame is built with
    // the new cells in place.
    for (const int index : expansionArea->area) board.DestroyCellView(board.CellIndexToPoint(index));
    RunActions(cells);
    board.CreateGridFrame(false, false);
    const Running children = PlayChildren();
    co_yield Co::WaitOrContinue(WaitForAll(std::move(reveals)));
    // These destroy the cover views, so they have to wait until the reveals have ended.
    co_yield Co::WaitOrContinue(RunActions(removals));
    co_yield Co::WaitOrContinue(children);
    Dispose();
}

// What spreads from cell to cell

Running GameActionHandler::WaterSpreadStartedAction::Play() {
    // The nearest cells come first. What has a long way flows faster.
    const std::vector<WaterSpreadAction*> spreads = FindChildren<WaterSpreadAction>();
    // The last child decides one speed for all: if its distance is 5 they get 0.5, if it is 6 they
    // get 1. A child with only a square distance has distance 0, which gives 0.5. The speed must
    // be set before the children run, since they divide by it.
    for (WaterSpreadAction* spread : spreads) spread->speed = spreads.back()->distance < 6 ? 0.5f : 1;
    return IGameAction::Play();
}

Running GameActionHandler::WaterSpreadAction::Play() { return RunCoroutine(Board().object(), CoSpread()); }

Task GameActionHandler::WaterSpreadAction::CoSpread() {
    if (audio) AudioWrapper::Post("sfx/gameplay/water_spread");
    const auto* clock = GameTimeManager::GameGridClock();
    const float start = clock->Time();
    // The distance that is not given stays 0, so the comparison finds the one to use. A square
    // distance of 9 counts as 3 cells.
    const float cells = squareDistance >= distance ? std::sqrt(float(squareDistance)) : float(distance);
    // At speed 1 the water passes six cells a second, and the first cell does not wait. Distance 7
    // at speed 1 waits 6 / 6 / 1 = 1 second, distance 4 at speed 0.5 waits 3 / 6 / 0.5 = 1 second.
    const float delay = (cells - 1) / 6 / speed;
    co_yield Co::Wait(delay);

    if (auto* creation = ExtractChild<LayerCreatedAction>()) {
        // The id is read first, because the action may give itself back to its pool while it runs.
        // The view can be looked up only after the run.
        const int layer = creation->id;
        creation->Run();
        if (const auto surface = FindVisuals<TiledLayerVisuals>(Board().GetGridObjectView<LayerView>(layer))) {
            // The wait can end a little after the delay. If 1.02 seconds have passed for a delay
            // of 1, the visuals are told that they are 0.02 late.
            const float late = clock->Time() - start - delay;
            co_yield Co::WaitOrContinue(surface->Spread(from, to, late, distance, speed));
        }
    }
    co_yield Co::WaitOrContinue(RunChildrenAndDispose());
}

// Paths of tiles

Running GameActionHandler::TilePathCreatedAction::Play() {
    if (const auto visuals = FindVisuals<ITilePathVisuals>(Board().GetGridObjectView<TileView>(id))) {
        visuals->CreatePathVisuals(path);
    }
    return IGameAction::Play();
}

Running GameActionHandler::ShrinkingChargeChangedAction::Play() {
    if (const auto visuals = FindVisuals<ShrinkingTilePathVisuals>(Board().GetGridObjectView<TileView>(id))) {
        visuals->ChargeChanged(currentCharge);
    }
    return IGameAction::Play();
}

Running GameActionHandler::TilePathShrunkAction::Play() { return Start(CoShrink()); }

Task GameActionHandler::TilePathShrunkAction::CoShrink() {
    // Charges and completions show the state after the move, so they are kept back until the end
    // piece has arrived. The other children play during the move.
    const auto completions = ExtractChildren<ShrinkingCompletedAction>();
    const auto charges = ExtractChildren<ShrinkingChargeChangedAction>();
    const Running children = PlayChildren();

    const auto shrinkingTile = Board().GetGridObjectView<TileView>(shrinkingTileId);
    const auto endPiece = Board().GetGridObjectView<TileView>(endPieceId);
    if (shrinkingTile && endPiece) {
        co_yield Co::WaitOrContinue(Start(CoMove(shrinkingTile, endPiece)));
    } else {
        const auto name = [](const Ref<TileView>& view) { return view ? view->name() : "none"; };
        Engine::Log::error("Missing shrinking tile view (" + name(shrinkingTile) + ") or its end piece view (" +
                           name(endPiece) + ")");
    }
    // The charges are started but not waited for, while the completions hold up the end of the
    // action.
    RunActions(charges);
    co_yield Co::WaitOrContinue(RunActions(completions));
    co_yield Co::WaitOrContinue(children);
    Dispose();
}

Task GameActionHandler::TilePathShrunkAction::CoMove(Ref<TileView> shrinkingTile, Ref<TileView> endPiece) {
    constexpr float seconds = 0.3f;
    const auto* clock = GameTimeManager::GameGridClock();
    const Point end(x, y);
    Point previous = end;
    if (const auto visuals = FindVisuals<ShrinkingTilePathVisuals>(shrinkingTile)) {
        visuals->ShrinkingStarted(seconds);
        const auto& path = visuals->Path();
        const int index = path.IndexOf(end);
        // With the tile at (2,2) and the path (3,2), (4,2), the new end (4,2) has (3,2) before it,
        // and (3,2) has the tile itself. For the end (2,2) the result is the end again, which
        // means home. Without visuals it also stays the end.
        previous = index > 0 ? path[index - 1] : shrinkingTile->Position();
    }
    if (previous == end) { // it has come home
        // It shrinks to nothing in the second half of the slide: 0.15 seconds of delay and 0.15 of
        // tween end together with it.
        Tween::scale(endPiece, {}, seconds / 2).delay(seconds / 2).ease(Ease::InSine).on(clock);
    } else {
        const float angle = endPiece->transform()->localAngles().z;
        // The remainder lies between -180 and 180, so the piece never turns the long way round.
        // From 270 to 0 the difference is -270, the remainder 90, and the piece turns on to 360.
        const float shortestTurn = std::remainder(TilePathVisuals::GetEndPieceRotation(previous, end) - angle, 360.f);
        Tween::turn(endPiece, angle + shortestTurn, seconds).ease(Ease::InSine).on(clock);
    }
    const Vector3 target = Board().PointToPosition(end);
    const Tween slide = Tween::moveLocal(endPiece, target, seconds).on(clock);
    co_yield Co::Wait(slide);
    // The view may have been destroyed during the slide.
    if (!endPiece) co_return;
    endPiece->transform()->setLocalPosition(target);
    endPiece->SetPosition(end);
    Dunmere::GridView::UpdateSortingOrder(*endPiece);
}

// Others

Running GameActionHandler::ConsumerTargetChangedAction::Play() { return Start(CoSetTarget()); }

Task GameActionHandler::ConsumerTargetChangedAction::CoSetTarget() {
    const auto view = Board().GetGridObjectView<TileView>(id);
    if (!view) Engine::Log::error("Consumer tile view missing: " + std::to_string(id));
    // A missing view gives no visuals here, so after the error the children still play.
    if (const auto consumer = FindVisuals<IConsumerVisuals>(view)) {
        co_yield Co::WaitOrContinue(consumer->SetTarget(type, target));
    }
    co_yield Co::WaitOrContinue(IGameAction::Play());
}

Running GameActionHandler::GridObjectEdgesUpdatedAction::Play() {
    if (const auto view = Board().GetGridObjectView<GridObjectView>(id)) view->SetEdgesActive(edges);
    return IGameAction::Play();
}

} // namespace Dunmere
