/*
 * Turns a fall that is reported step by step into one smooth glide for each tile. Play first
 * regroups the moves by tile: the cells it goes through, the actions that belong to each cell and,
 * for a new tile, its creation. Then a coroutine for each tile waits out the start delay, runs the
 * creation, finds the view and tweens it along its path, running the actions as it passes. Each
 * coroutine holds a reference into m_cascadingTiles, so that list must be complete before they
 * start and stay untouched until all have ended.
 */
#include "client/playback/actions/cascade_actions.h"

#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/boosters/booster_animation_visuals.h"
#include "client/playback/actions/booster_actions.h"
#include "client/playback/actions/match_actions.h"
#include "core/board/config/booster_types.h"
#include "engine/loop/at_end.h"

#include <algorithm>
#include <cmath>

namespace Dunmere {

Running GameActionHandler::TileCreatedAction::Play() {
    const auto view = Board().CreateTileView(id, groupedTile, objectiveAlias, group, position,
                                             {hitPoints, objectiveValue, childObjectiveValue, isBoosterBlocker});
    view->transform()->setLocalPosition(Board().PointToPosition(position));
    // The animation is started but not returned, so this action does not wait for it.
    if (IsChildOf<MatchCollectedAction>()) {
        Start(view->CoCreated());
    } else if (const auto* hit = Parent<BoosterHitAction>(); hit && hit->type == BoosterType::Lightning) {
        if (const auto look = view->getInChildren<BoosterAnimationVisuals>()) look->CreatedByLightningCombo();
    }
    return IGameAction::Play();
}

void GameActionHandler::TileCreatedAction::Dispose() {
    groupedTile = nullptr;
    IGameAction::Dispose();
}

Running GameActionHandler::CascadeStepAction::Play() {
    // CollectCascadingTiles runs the steps while it regroups them, so the counter has gone down by
    // all steps of the cascade before the first tile glides.
    --Handler().m_upcomingCascadeSteps;
    return IGameAction::Play();
}

Running GameActionHandler::CascadeStartedAction::Play() {
    CollectCascadingTiles();
    return Start(CoRunCascades());
}

void GameActionHandler::CascadeStartedAction::Dispose() {
    m_cascadingTiles.clear();
    IGameAction::Dispose();
}

void GameActionHandler::CascadeStartedAction::CollectCascadingTiles() {
    int index = 0;
    for (CascadeStepAction* step : ExtractChildren<CascadeStepAction>()) {
        for (TileCascadedAction* move : step->ExtractChildren<TileCascadedAction>()) {
            // The move is disposed only afterwards, because its id and position are still read
            // here.
            AddCascadeStep(index, *step, *move);
            move->Dispose();
        }
        if (!step->Children().empty()) Engine::Log::error("Something left in cascade step");
        step->Run();
        ++index;
    }
}

void GameActionHandler::CascadeStartedAction::AddCascadeStep(int index, IGameAction& step,
                                                             const TileCascadedAction& move) {
    // The creation is taken out before the other actions of the tile. It has the same id, so the
    // sweep below would otherwise put it among the path actions.
    TileCreatedAction* create = step.ExtractChildById<TileCreatedAction>(move.id);
    auto tile = std::find_if(m_cascadingTiles.begin(), m_cascadingTiles.end(),
                             [&](const CascadingTile& tile) { return tile.id == move.id; });
    if (tile == m_cascadingTiles.end()) {
        // The delay is the index of the first step that moves the tile. Later steps in which it
        // rests leave no gap: one that moves in steps 1 and 3 gets delay 1 and a path of two
        // points.
        tile = m_cascadingTiles.insert(tile, {.startDelay = index, .id = move.id, .createAction = create});
    }
    // Both lists grow by one entry for each move, so an index into the path also finds the actions
    // of that point.
    tile->path.push_back(move.position);
    step.ExtractAssignableChildren(tile->pathActions.emplace_back(),
                                   [&](const IGameAction& action) { return action.Id() == move.id; });
}

Task GameActionHandler::CascadeStartedAction::CoRunCascades() {
    std::vector<Running> running;
    for (std::size_t i = 0; i < m_cascadingTiles.size(); ++i) running.push_back(Start(CoCascade(i)));
    co_yield Co::WaitOrContinue(WaitForAll(std::move(running)));
    Dispose();
}

void GameActionHandler::CascadeStartedAction::PassPoint(CascadingTile& tile, std::size_t index) {
    // The list is emptied before its actions run, so passing the same point again does nothing.
    for (IGameAction* action : std::exchange(tile.pathActions[index], {})) action->Run();
}

void GameActionHandler::CascadeStartedAction::PutAtEnd(const CascadingTile& tile, TileView& view) {
    // The glide moves only the transform. The view gets its new cell here, straight from the first
    // to the last.
    const Point end = tile.path.back();
    view.transform()->setLocalPosition(Board().PointToPosition(end));
    view.SetPosition(end);
    Board().UpdateSortingOrder(view);
}

void GameActionHandler::CascadeStartedAction::Land(const CascadingTile& tile, TileView& view) {
    PutAtEnd(tile, view);
    if (view.ShouldApplyCascadeForce()) view.AddForce(Vector2{0, -Board().Springs().cascadeStopImpulse});
    Start(view.CoCascaded());
    Board().LockedTiles().erase(tile.id);
}

// Where a tile is on its path, of which it has done so many steps.
static Vector3 PlaceOnPath(const std::vector<Vector3>& path, float steps) {
    // The path needs at least one point, or size() - 1 would wrap around. CoCascade puts the
    // starting place in first.
    const std::size_t last = path.size() - 1;
    const std::size_t from = std::min(std::size_t(steps), last);
    // With three points, 1.25 steps give a place a quarter of the way from path[1] to path[2]. At
    // 2 steps both indices are 2, so the tile rests on the last point.
    return mix(path[from], path[std::min(from + 1, last)], std::clamp(steps - float(from), 0.f, 1.f));
}

// A new tile passes the frame half-way through its first step. From then on it unfolds with its top at the frame, so
// that it seems to come from behind it.
static Vector3 EmergingScale(float steps) {
    // Nothing shows up to 0.5 steps. At 0.75 the height is 0.5 and the width about 0.71; at 1 both
    // are full.
    const float height = std::clamp(2 * steps - 1, 0.f, 1.f);
    return {std::sqrt(height), height, 1};
}

// Half of the row beside the window shows too.
static bool IsHidden(const GridView& board, Point point) {
    return board.IsOffScreen(point) && board.IsOffScreen(point.x, point.y - 1) &&
           board.IsOffScreen(point.x, point.y + 1);
}

Task GameActionHandler::CascadeStartedAction::CoCascade(std::size_t index) {
    CascadingTile& tile = m_cascadingTiles[index];
    Dunmere::GridView& board = Board();
    if (tile.startDelay > 0) co_yield Co::Wait(float(tile.startDelay) * CascadeStepDuration);
    // The creation has to run before the search below, as it makes the view that is looked for.
    if (tile.createAction) tile.createAction->Run();

    WaitViewData<TileView> found{tile.id};
    co_yield Co::WaitOrContinue(Handler().FindView(found));
    const Ref<TileView> view = found.view;
    if (view) view->CancelTweens(); // it may still be gliding back from a refused swap
    // A tile that starts and ends out of sight is not animated: its actions run at once, in path
    // order, and it is put in its last cell. Without a view the actions run all the same.
    if (!view || (IsHidden(board, view->Position()) && IsHidden(board, tile.path.back()))) {
        for (std::size_t i = 0; i < tile.path.size(); ++i) PassPoint(tile, i);
        if (!view) {
            Engine::Log::error("Tile view missing: " + std::to_string(tile.id));
            co_return;
        }
        PutAtEnd(tile, *view);
        co_return;
    }

    const auto clock = GameTimeManager::GameGridClock();
    bool isEmerging = tile.createAction != nullptr;
    // The call that reaches 1 still sets the full size; later calls leave the scale alone.
    const auto emerge = [&](float done) {
        if (isEmerging) view->transform()->setLocalScale(EmergingScale(done));
        isEmerging = isEmerging && done < 1;
    };
    emerge(0);
    // The present place comes first, so the tween value, counted in steps, is also the index into
    // this path.
    std::vector<Vector3> path{view->transform()->localPosition()};
    for (const Point point : tile.path) path.push_back(board.PointToPosition(point));
    view->CascadeStarted();

    // What belongs to a point happens when the tile is half-way to it.
    const float steps = float(tile.path.size());
    // Shared by the tween and the loop after it, so that no point is left out. Point 0 counts as
    // passed beyond 0.5 steps, point 1 beyond 1.5.
    std::size_t reachedIndex = 0;
    const auto glide = [&](float done) {
        view->transform()->setLocalPosition(PlaceOnPath(path, done));
        emerge(done);
        while (reachedIndex < tile.path.size() && float(reachedIndex) + 0.5f < done) PassPoint(tile, reachedIndex++);
    };
    // Short falls get at least two step durations: one step takes 0.15 s, three steps take 3.6 *
    // 0.075 = 0.27 s.
    const Tween fall = Tween::value(view, 0, steps, CascadeStepDuration * std::max(2.f, steps + 0.6f))
                           .ease(Ease::InSine)
                           .on(clock)
                           .onUpdate(glide);
    const Engine::AtEnd cancel = [fall] { fall.cancel(); }; // which works on this body
    co_yield Co::Wait(fall);
    while (reachedIndex < tile.path.size())
        PassPoint(tile, reachedIndex++); // also when something else has taken the tile away
    if (board.GetGridObjectView<TileView>(tile.id) != view) co_return; // it has left the board on its way

    // Gives a new tile its full size even if the tween ended before its first step was done.
    emerge(steps);
    Land(tile, *view);
}

} // namespace Dunmere
