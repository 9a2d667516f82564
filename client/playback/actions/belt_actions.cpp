/*
 * Plays the movement of conveyor belts and of what lies on them. A belt update takes the object
 * moves out of its children, waits, then starts the belt pieces, the remaining children and the
 * moves together, and disposes itself when they have ended. A move slides the view of one object
 * to its new cell, while what it replaces shrinks and what enters grows. An object that leaves and
 * comes back in one update is shown twice, its way out by a temporary copy. The tweens here share
 * the game grid clock.
 */
#include "client/playback/actions/belt_actions.h"

#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/boosters/booster_blocker_view.h"
#include "client/piece_visuals/layers/conveyor_view.h"
#include "client/playback/actions/cascade_actions.h"
#include "client/playback/actions/level_actions.h"
#include "client/playback/actions/match_actions.h"

#include <algorithm>

namespace Dunmere {

// Serves as both delay and length of a pop, so one ends after 0.2 seconds, inside the 0.3 seconds
// of a slide.
static constexpr float PopDuration = 0.1f;

// The scale drops to zero at once, not with the tween, so the object stays hidden during the
// delay.
static void FeedObject(const Ref<GridObjectView>& view, Ease ease) {
    view->transform()->setLocalScale({});
    Tween::scale(view, {1, 1, 1}, PopDuration).delay(PopDuration).ease(ease).on(GameTimeManager::GameGridClock());
}

static void ExitObject(const Ref<GridObjectView>& view) {
    Tween::scale(view, {}, PopDuration).delay(PopDuration).ease(Ease::OutSine).on(GameTimeManager::GameGridClock());
}

// The view takes its new cell before the tween starts, so the sorting order already fits the
// target while the picture is still on its way.
static Task CoSlide(Ref<GridObjectView> view, Point target) {
    using Belt = GameActionHandler::ConveyorBeltUpdatedAction;
    view->SetPosition(target);
    GridView::UpdateSortingOrder(*view);
    const Tween slide = Tween::moveLocal(view, view->GridView()->PointToPosition(target), Belt::MOVE_DURATION)
                            .ease(Belt::MOVE_TWEEN_TYPE)
                            .on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(slide);
}

// Belts

Running GameActionHandler::ConveyorBeltsCreatedAction::Play() {
    // The list goes over by address and must still be filled here; Dispose() empties it.
    Board().CreateConveyorBelts(&belts);
    return IGameAction::Play();
}

void GameActionHandler::ConveyorBeltsCreatedAction::Dispose() {
    belts.Clear();
    IGameAction::Dispose();
}

// An object that leaves the belt and comes back onto it moves twice. A copy of it leaves then; should there be moves in
// between, they do not show.
static void RunMoves(const std::vector<GameActionHandler::ConveyorBeltGridObjectMovedAction*>& moves,
                     std::vector<Running>& running) {
    // For moves of the objects 7, 4, 7 the first runs with a copy and the other two run normally.
    // With a third move of 7, the middle one only runs its children, and the last still brings the
    // real view to its final cell.
    for (std::size_t i = 0; i < moves.size(); ++i) {
        const auto isOfSame = [id = moves[i]->id](const auto* move) { return move->id == id; };
        const auto here = moves.begin() + std::ptrdiff_t(i);
        const bool isFirst = std::none_of(moves.begin(), here, isOfSame);
        const bool isLast = std::none_of(here + 1, moves.end(), isOfSame);
        if (isLast) {
            running.push_back(moves[i]->Run());
        } else {
            running.push_back(isFirst ? moves[i]->RunWithCopy() : moves[i]->RunChildrenAndDispose());
        }
    }
}

Running GameActionHandler::ConveyorBeltUpdatedAction::Play() { return Start(CoMove()); }

Task GameActionHandler::ConveyorBeltUpdatedAction::CoMove() {
    // Taken out before PlayChildren(), which would otherwise start them too, without the choice
    // that RunMoves() makes.
    const auto moves = ExtractChildren<ConveyorBeltGridObjectMovedAction>();
    std::vector<int> fed; // what comes in from outside
    for (const auto* creation : FindChildren<TileCreatedAction>()) fed.push_back(creation->id);
    for (const auto* creation : FindChildren<LayerCreatedAction>()) fed.push_back(creation->id);
    co_yield Co::Wait(MOVE_DURATION);

    std::vector<Running> running;
    if (const auto* belts = Board().ConveyorBelts()) {
        for (const auto& belt : *belts) {
            if (belt.id != id) continue;
            for (const auto& piece : belt.views) running.push_back(piece->Animate(MOVE_DURATION, MOVE_TWEEN_TYPE));
        }
    }
    const Running children = PlayChildren();
    // The views of created objects can be looked up only once the children have started; shrinking
    // them right after that keeps them from showing at full size.
    for (const int object : fed) {
        if (const auto view = Board().GetGridObjectView<GridObjectView>(object)) FeedObject(view, Ease::InCubic);
    }
    RunMoves(moves, running);
    co_yield Co::WaitOrContinue(WaitForAll(std::move(running)));
    co_yield Co::WaitOrContinue(children);
    Dispose();
}

// Objects on them

Running GameActionHandler::ConveyorBeltGridObjectMovedAction::Play() { return Start(CoPlay()); }

Task GameActionHandler::ConveyorBeltGridObjectMovedAction::CoPlay() {
    // Must come before the children play, because the replacements among them change which views
    // the board holds.
    ExitReplaced();
    const Running children = PlayChildren();
    if (const auto view = Board().GetGridObjectView<GridObjectView>(id)) {
        // The object jumps to the entry point first, so that the slide leads from there into the
        // new cell.
        if (warpIn) {
            view->transform()->setLocalPosition(Board().PointToPosition(*warpIn));
            FeedObject(view, Ease::InSine);
        }
        co_yield Co::Wait(Start(CoSlide(view, newPosition)));
    }
    co_yield Co::WaitOrContinue(children);
    // Reached without a view as well, so the tile never stays locked because its view is gone.
    Board().LockedTiles().erase(id);
    Dispose();
}

void GameActionHandler::ConveyorBeltGridObjectMovedAction::ExitReplaced() const {
    const auto exit = [this](int replaced) {
        if (const auto view = Board().GetGridObjectView<GridObjectView>(replaced)) ExitObject(view);
    };
    if (const auto* tile = FindChild<TileReplacedAction>()) exit(tile->id);
    if (const auto* layer = FindChild<LayerReplacedAction>()) exit(layer->id);
}

// The negated id keeps the copy apart from its original: object 12 gets a copy with id -12, under
// which CoWarpCopy() destroys it. The local position is carried over separately, as it can differ
// from that of the cell.
static Ref<GridObjectView> CreateCopy(GridView& board, const GridObjectView& view) {
    const auto place = view.transform()->localPosition();
    Ref<GridObjectView> copy;
    if (view.ObjectType() == GridObjectView::Type::Tile) {
        const auto& tile = static_cast<const TileView&>(view);
        copy = board.CreateTileView(-view.id, tile.GroupedTile(), tile.ObjectiveAlias(), tile.Group(), tile.Position(),
                                    {tile.HitPoints(), tile.ObjectiveValue(), tile.ChildObjectiveValue(),
                                     bool(tile.get<BoosterBlockerView>())});
    } else {
        const auto& layer = static_cast<const LayerView&>(view);
        copy = board.CreateLayerView(-view.id, layer.GetLayerType(), layer.ObjectiveAlias(), layer.Position(),
                                     {layer.HitPoints(), layer.ObjectiveValue(), layer.IndexInCell()});
    }
    copy->transform()->setLocalPosition(place);
    return copy;
}

Running GameActionHandler::ConveyorBeltGridObjectMovedAction::RunWithCopy() { return Start(CoWarpCopy()); }

// The original view stays untouched here, left to the object's last move. The copy has shrunk away
// after 0.2 seconds and is destroyed when its slide ends. The children run even when there is no
// view to copy.
Task GameActionHandler::ConveyorBeltGridObjectMovedAction::CoWarpCopy() {
    if (const auto view = Board().GetGridObjectView<GridObjectView>(id)) {
        const auto copy = CreateCopy(Board(), *view);
        ExitObject(copy);
        co_yield Co::Wait(Start(CoSlide(copy, newPosition)));
        Board().DestroyGridObjectView(-id);
    }
    co_yield Co::WaitOrContinue(RunChildrenAndDispose());
}

} // namespace Dunmere
