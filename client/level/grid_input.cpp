/*
 * Turns pointer events on the board into swaps, taps and power-up targets. A press records a cross
 * of the pressed cell and its neighbours; a drag or a second tap picks one arm and plays the swap
 * on the views alone, as a preview. A commit task then waits for the preview to land and either
 * asks the game to make the move or sends the tiles back. m_moved holds the cross positions now
 * shown out of place, and dragging, cancelling and committing all go by it. The board can change
 * under the finger, so a late update keeps checking the cross against the game.
 */
#include "client/level/grid_input.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/piece_visuals/boosters/booster_view.h"
#include "client/playback/game_action_handler.h"
#include "core/board/config/booster_types.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/object_config.h"
#include "engine/drawing/scene/camera.h"
#include "engine/input/box_collider.h"
#include "engine/input/input.h"

#include <algorithm>
#include <cmath>

namespace Dunmere {

namespace Ingame = GameEvents::Ingame;

static constexpr float SWAPPED_Z = -6; // of the dragged tile
static constexpr int SWAPPED_ORDER = 20000;

// The scene references come first because the collider is computed from them, and the late update
// is registered last because it uses m_game straight away.
void GridInput::Init() {
    const Ref<GameScene> scene = GameScene::Instance();
    Engine::Input::setMultiTouch(true);
    m_camera = Engine::Camera::main();
    m_game = scene->GameStateManager();
    m_gridView = scene->GridView();
    m_actionHandler = scene->GameActionHandler();
    m_gridView->OnTileLocked.add(Base::Callback<void(int)>::of<&GridInput::TileLocked>(this));

    // The whole width of the screen, and up as far as the board goes.
    const float scale = m_gridView->GridScale();
    // Without game logic there is no level configuration to ask, so the height comes from the
    // view.
    const int height = m_game->Gamelogic() ? m_game->LevelConfiguration().height : m_gridView->GridHeight();
    const Vector2 left = m_camera->viewportToWorld({0, 0, 0}), right = m_camera->viewportToWorld({1, 1, 0});
    // Boards of up to 9 rows need no shift; one of 12 rows moves the collider up by 3.
    const Vector2 above = {0, float(std::max(0, height - 9))};
    const auto collider = get<Engine::BoxCollider>();
    // The collider is in local units, so the world width is divided by the grid scale: 10 units at
    // scale 0.5 become 20. CellSize is local already. The height is doubled because the box
    // extends equally above and below its offset.
    collider->size = {std::ceil((right.x - left.x) / scale), 2 * std::ceil(m_gridView->CellSize() * float(height))};
    collider->offset = (Vector2(m_camera->transform()->position()) - Vector2(transform()->position()) + above) / scale;

    m_movableTiles = {};
    m_moved.clear();
    RegisterLateUpdate();
}

void GridInput::OnDestroy() {
    // Must name the same method and object as the add in Init, or the grid view would keep a
    // callback to a destroyed object.
    if (m_gridView) m_gridView->OnTileLocked.remove(Base::Callback<void(int)>::of<&GridInput::TileLocked>(this));
    Behaviour::OnDestroy();
}

// Only the collider is switched; a touch or swap already under way keeps its state.
void GridInput::SetInputEnabled(bool enabled) { get<Engine::BoxCollider>()->setEnabled(enabled); }

void GridInput::SetInputType(InputType type) {
    m_inputType = type;
    DeselectCell();
    if (IsTouching()) CancelTouch(); // it was meant for something else
    // Matters when the finger is already up but the commit still waits. m_startedSwap stays set,
    // so that commit finds m_moved empty and reports the swap as cancelled.
    if (m_startedSwap) CancelMove(true);
}

// Where the finger is

Point GridInput::PointerToGridCoordinates(Vector2 screenPosition) const {
    // The depth from the camera to the plane z = 0: a camera at z = -10 gives 10.
    const float distance = -m_camera->transform()->position().z;
    return WorldPositionToGridCoordinates(m_camera->screenToWorld({screenPosition.x, screenPosition.y, distance}));
}

Point GridInput::WorldPositionToGridCoordinates(Vector3 worldPoint) const {
    return GridPositionToGridCoordinates(transform()->toWorld().inverse().point(worldPoint));
}

Point GridInput::GridPositionToGridCoordinates(Vector3 localPoint) const {
    const float cellSize = m_gridView->CellSize();
    // Cell centres lie at whole multiples of the cell size, hence the half. With size 1, x = 1.6
    // gives floor(2.1) = 2. Floor and not a plain cast, because -0.7 must give -1, while cutting
    // off -0.2 would give 0.
    return {int(std::floor(localPoint.x / cellSize + 0.5f)), int(std::floor(localPoint.y / cellSize + 0.5f))};
}

// Clamping makes a far cell in the same row or column count as the arm on that side: from centre
// (3, 3), cell (6, 3) is Right. A cell off both axes, such as (4, 5), belongs to no arm and gives
// an empty result.
std::optional<GridInput::CrossPosition> GridInput::GetCrossPosition(Point cell) const {
    const Point centre = m_movableTiles[Center].position;
    const int dx = std::clamp(cell.x - centre.x, -1, 1), dy = std::clamp(cell.y - centre.y, -1, 1);
    if (dx != 0 && dy != 0) return {};
    return dx < 0 ? Left : dx > 0 ? Right : dy > 0 ? Top : dy < 0 ? Bottom : Center;
}

// Depends on the cross that InitTouch last recorded; the result can be null, so callers check it
// or pass it to SetGlow, which does.
Ref<TileView> GridInput::ViewOf(CrossPosition position) const {
    return m_gridView->GetGridObjectView<TileView>(m_movableTiles[position].id);
}

// What can be moved

bool GridInput::CanMove(int id, Point position) const {
    constexpr int MaxUpcomingCascadeSteps = 6;
    // Pending booster hits, power-up activations or more than six cascade steps hold back the
    // whole board; a lock holds back just its own tile.
    if (m_actionHandler->HasUpcomingBoosterHits() || m_actionHandler->HasUpcomingPowerUpActivations() ||
        m_actionHandler->UpcomingCascadeSteps() > MaxUpcomingCascadeSteps || m_gridView->LockedTiles().contains(id)) {
        return false;
    }
    // One that was matched may still shrink in its cell.
    const auto isThere = [](const TileView& tile) { return !tile.IsCollected(); };
    // An id of 0 or less means a cell without a tile. It can take part in a move once no
    // uncollected tile view remains there.
    if (id <= 0) return !m_gridView->GetGridObjectView<TileView>(position.x, position.y, isThere);
    const auto view = m_gridView->GetGridObjectView<TileView>(id);
    // The view must agree with the game about the cell; while it lags behind, the tile cannot be
    // picked up.
    return view && view->Position() == position;
}

// Fails as soon as the tile has fallen, gone or been replaced, since the cell then holds another
// id.
bool GridInput::IsInPlace(const TilePosition& tile) const { return m_game->GetTileId(tile.position) == tile.id; }

// Records the cross around a cell, with an arm movable only if both the views and the game agree.
// It forgets m_moved without moving any view, so a swap still on show has to be cancelled or
// committed before.
void GridInput::InitTouch(Point centre) {
    const int id = m_game->GetTileId(centre);
    m_movableTiles[Center] = {id, centre, CanMove(id, centre) && m_game->CanStartMove(centre.x, centre.y)};
    // A tapped power-up aims at a single cell, so the arms keep whatever an earlier touch left in
    // them.
    if (m_inputType != InputType::PowerUpTap) {
        const std::pair<CrossPosition, Point> neighbours[] = {
            {Top, {0, 1}}, {Bottom, {0, -1}}, {Left, {-1, 0}}, {Right, {1, 0}}};
        for (const auto& [key, step] : neighbours) {
            const Point cell = centre + step;
            const int neighbour = m_game->GetTileId(cell);
            m_movableTiles[key] = {neighbour, cell, CanMove(neighbour, cell) && m_game->CanMove(centre, cell)};
        }
    }
    m_currentDragGridCoordinate = centre;
    m_moved.clear();
}

// Refreshes the movable flags and cancels the swap if one of its tiles can no longer move. Flags
// can also turn true again, so a tile that was busy at the press may be swapped later in the same
// drag.
void GridInput::OnLateUpdate() {
    if (!m_game->Gamelogic()) return;
    if (m_tapSelectedCellCoordinate && !IsInPlace(*m_tapSelectedCellCoordinate)) DeselectCell();
    const bool isBusy = m_actionHandler->HasUpcomingBoosterHits() || m_actionHandler->HasUpcomingPowerUpActivations();
    // The finger may be up already while the commit still waits for the preview, so an unfinished
    // commit counts too.
    const bool isSwapping = m_startedSwap || (m_commitTask && !m_commitTask->IsFinished()); // dragged, or tapped
    const Point centre = m_movableTiles[Center].position;
    for (int key = Center; key < CrossPositions; ++key) {
        TilePosition& tile = m_movableTiles[std::size_t(key)];
        // Empty cells keep the answer that InitTouch gave them.
        if (tile.id <= 0) continue;
        const bool wasMovable = tile.movable;
        tile.movable =
            !isBusy && !m_gridView->LockedTiles().contains(tile.id) && IsInPlace(tile) &&
            (key == Center ? m_game->CanStartMove(centre.x, centre.y) : m_game->CanMove(centre, tile.position));
        // Losing an arm that is not part of the shown swap only updates its flag.
        const bool isMoved = std::find(m_moved.begin(), m_moved.end(), key) != m_moved.end();
        if (wasMovable && !tile.movable && isSwapping && isMoved) {
            Engine::Log::warning("Canceling move due to: " + tile.position.ToString(), this);
            CancelTouch();
            return;
        }
    }
}

// The finger

void GridInput::BeginTouch(int id) {
    // Both cases only warn; the new id takes over either way.
    if (m_activeTouchEventId == id) {
        Engine::Log::warning("Already touching with id " + std::to_string(id));
    } else if (m_activeTouchEventId) {
        Engine::Log::warning("Already touching, id: " + std::to_string(*m_activeTouchEventId) +
                             " new id: " + std::to_string(id));
    }
    m_activeTouchEventId = id;
}

bool GridInput::IsTouchingWith(const Engine::PointerEvent& event) const {
    // With no touch active the optional is empty and equals no pointer, so other fingers and stray
    // releases are ignored.
    return event.button == 0 && m_activeTouchEventId == event.pointer;
}

void GridInput::pointerDown(const Engine::PointerEvent& event) {
    if (event.button != 0 || IsTouching()) return;
    // Has to come before the checks below, because a commit that ends here changes m_moved and may
    // change the board.
    FinishSwap();
    // That may have begun a turn. Only a lesson wants its end before the next move.
    if (GameScene::Instance()->InputLocks().contains(GameStateManager::FORCED_MOVE_INPUT_LOCK_TAG)) return;
    // A swap is still on show, so this press is spent on sending it back. No touch begins, and the
    // drag and release that follow are ignored.
    if (!m_moved.empty()) {
        CancelMove(false);
        return;
    }
    BeginTouch(event.pointer);
    m_startedSwap = m_hasPreviewed = false;
    const Point cell = PointerToGridCoordinates(event.pressPosition);
    InitTouch(cell);
    if (m_inputType == InputType::PowerUpTap) {
        SelectCell(cell);
    } else if (const auto view = ViewOf(Center); view && m_movableTiles[Center].movable) {
        SetGlow(view, true);
    } else {
        const auto& selected = m_tapSelectedCellCoordinate; // it can be tapped into an empty cell
        const bool isTarget = m_movableTiles[Center].id <= 0 && selected && m_game->CanMove(selected->position, cell);
        // Ending the touch here makes its release do nothing. It is kept for an empty cell next to
        // a selected tile, where the release completes the second tap.
        if (!isTarget) EndTouch();
    }
}

void GridInput::drag(const Engine::PointerEvent& event) {
    if (!IsTouchingWith(event) || m_swapping) return;
    const Point cell = PointerToGridCoordinates(event.position);
    // The rest runs once per cell entered, not for each movement of the finger.
    if (cell == m_currentDragGridCoordinate) return;
    if (m_inputType == InputType::PowerUpTap) {
        // SelectCell overwrites the old selection without unmarking it, so the previous cell is
        // unmarked here.
        m_gridView->SetCellSelected(m_currentDragGridCoordinate.x, m_currentDragGridCoordinate.y, false,
                                    CellSelectionSprite::Target);
        SelectCell(cell);
        InitTouch(cell);
        return;
    }
    if (m_gridView->LockedTiles().contains(m_movableTiles[Center].id) || !IsInPlace(m_movableTiles[Center])) {
        CancelTouch();
        return;
    }
    m_currentDragGridCoordinate = cell;
    DeselectCell();
    const int distance = Point::ManhattanDistance(m_movableTiles[Center].position, cell);
    if (distance > 0) m_startedSwap = true;
    // Dragging far away is a way to back out: from (2, 2) to (6, 5) is 4 + 3 = 7, which cancels.
    // m_startedSwap stays set, so the commit on release reports the cancel.
    if (distance > 6 && m_allowCancel) {
        CancelMove(false);
        return;
    }

    const std::optional<CrossPosition> key = GetCrossPosition(cell);
    // A diagonal cell or a blocked arm leaves a swap already on show as it is.
    if (!key || !m_movableTiles[*key].movable) {
        m_startedSwap = false;
        return;
    }
    if (*key != Center && std::find(m_moved.begin(), m_moved.end(), *key) != m_moved.end()) return;
    // The finger has left the swapped arm for the centre or another arm. The tiles go back first,
    // and a new swap needs the finger to enter yet another cell.
    if (!m_moved.empty()) {
        CancelMove(false);
        return;
    }
    if (*key == Center) return;
    StartSwap(*key);
    // Fires once per press, however many arms the finger tries; pointerDown resets the flag.
    if (!std::exchange(m_hasPreviewed, true)) Signals::Fire<Ingame::SwapStarted>();
    if (m_allowCancel) return;
    // Without m_allowCancel the swap is final as soon as it starts: the commit is queued now and
    // the later release is ignored.
    StartCommit(m_movableTiles[Center].position);
    EndTouch();
}

void GridInput::pointerUp(const Engine::PointerEvent& event) {
    if (!IsTouchingWith(event)) return;
    // The cell of the press, not of the release, since the move starts from there.
    const Point from = PointerToGridCoordinates(event.pressPosition);
    // Serves drags and taps alike: with nothing moved and no swap started, the commit tries to
    // trigger the tile. Selecting by tap, further down, is reached only without m_allowCancel.
    if (m_allowCancel) StartCommit(from);
    EndTouch();
    if (m_startedSwap || m_allowCancel) return;

    if (m_inputType == InputType::PowerUpTap) {
        const Point target = PointerToGridCoordinates(event.position);
        const bool isHidden = m_gridView->IsOffScreen(target);
        const bool isUsed = !isHidden && m_game->PowerUpTargeted(target);
        DeselectCell();
        const auto cell = isHidden ? nullptr : m_gridView->GetCellView(target);
        // An unused power-up released over no existing cell counts as a click outside; an
        // off-screen cell does too, as its view is left null.
        if (!isUsed && !(cell && cell->Exists())) Signals::Fire<Ingame::PowerUpClickedOutsideGrid>();
        return;
    }

    if (!IsInPlace(m_movableTiles[Center])) { // it has fallen under the finger
        SetGlow(ViewOf(Center), false);
        return;
    }
    const std::optional<TilePosition> selected = m_tapSelectedCellCoordinate;
    bool isHandled = false;
    if (selected && Point::ManhattanDistance(selected->position, from) <= 1) {
        // Centres the cross on the first tapped tile, so that the second tap becomes one of its
        // arms.
        InitTouch(selected->position);
        // A distance of at most 1 is never diagonal, so there is a value here. Selected (3, 3) and
        // tapped (3, 4) give Top; tapping the same cell twice gives Center, which commits without
        // a swap and may trigger the tile.
        const CrossPosition key = *GetCrossPosition(from);
        if (m_movableTiles[Center].movable && m_movableTiles[key].movable) {
            if (key != Center) StartSwap(key);
            StartCommit(selected->position);
            isHandled = true;
        }
    }
    DeselectCell(isHandled && !m_moved.empty()); // what moves stays lit until the commit
    if (isHandled) return;
    // Not a usable second tap, so it is treated as a first one and the cross moves to the tapped
    // cell.
    InitTouch(from);
    if (m_movableTiles[Center].movable) {
        SelectCell(from);
    } else {
        SetGlow(ViewOf(Center), false);
    }
}

// A release that never comes would block the board.
void GridInput::appFocused(bool focused) {
    if (focused || !IsTouching()) return;
    CancelTouch();
    DeselectCell();
    // CancelTouch itself sends no signal, so a started swap is reported here, and clearing the
    // flag keeps it from being reported again.
    if (std::exchange(m_startedSwap, false)) Signals::Fire<Ingame::SwapCanceled>();
}

void GridInput::SelectCell(Point cell) {
    m_gridView->SetCellSelected(cell.x, cell.y, true, CellSelectionSprite::Target);
    // The id is kept with the cell so that the late update can drop the selection once another
    // tile is there.
    m_tapSelectedCellCoordinate = {m_game->GetTileId(cell), cell};
}

// With staysLit only the cell marker goes; the tile keeps its glow, which the commit ends.
void GridInput::DeselectCell(bool staysLit) {
    if (!m_tapSelectedCellCoordinate) return;
    const TilePosition tile = *std::exchange(m_tapSelectedCellCoordinate, std::nullopt);
    if (!staysLit) SetGlow(m_gridView->GetGridObjectView<TileView>(tile.id), false);
    m_gridView->SetCellSelected(tile.position.x, tile.position.y, false, CellSelectionSprite::Target);
}

void GridInput::SetGlow(Ref<TileView> view, bool glows) {
    if (!view) return;
    Kesmar::RunCoroutine(view->object(), glows ? view->CoStartGlow() : view->CoStopGlow(),
                         GameTimeManager::GameClock());
}

// The preview

Running GridInput::StartSwap(CrossPosition key, bool isVisualizeSwap) {
    // Set before PlayMove, which reads it to find the matches to show. The neighbour must be last,
    // because back() is used to get it.
    m_moved = {Center, key};
    // The centre comes last so that a dragged booster is found first when the highlight searches
    // from the end.
    return PlayMove({{key, Center}, {Center, key}}, false, isVisualizeSwap);
}

void GridInput::CancelMove(bool immediate) {
    if (m_moved.empty()) return;
    GridMove back;
    // Each tile is sent to its own cell: {Center, Right} becomes Center to Center and Right to
    // Right.
    for (const CrossPosition key : m_moved) back.push_back({key, key});
    // Emptied before PlayMove, so that the way back shows no matches.
    m_moved.clear();
    PlayMove(back, immediate, false);
}

void GridInput::CancelTouch() {
    ClearMatchHighlight();
    SetGlow(ViewOf(Center), false);
    // Must precede CancelMove, which empties m_moved.
    if (!m_moved.empty()) SetGlow(ViewOf(m_moved.back()), false); // the second of two taps
    CancelMove(true);
    EndTouch();
}

void GridInput::CancelMoveFromCommit() {
    CancelMove(false);
    m_startedSwap = false;
    Signals::Fire<Ingame::SwapCanceled>();
}

void GridInput::ReturnTile(int id) {
    const auto view = m_gridView->GetGridObjectView<TileView>(id);
    if (!view) return;
    // While a swap is on show the highlight belongs to it and is left alone.
    if (m_moved.empty()) ClearMatchHighlight(); // of the match that it does not make
    view->CancelTweens();                       // it may still be on its way
    view->SetSortingOrder(0);
    Tween::moveLocal(view, m_gridView->PointToPosition(view->Position()), 0.2f).on(GameTimeManager::GameGridClock());
}

Running GridInput::VisualizeSwap(Point start, Point end) {
    // Exactly one step along one axis is accepted: (2, 2) to (2, 3) gives 1, (2, 2) to (3, 3)
    // gives 2 and is refused. Widening to 64 bits keeps the subtraction from overflowing.
    if (std::abs(std::int64_t(start.x) - end.x) + std::abs(std::int64_t(start.y) - end.y) != 1 ||
        !m_gridView->GetCellView(start)) {
        Engine::Log::error("No swap leads from " + start.ToString() + " to " + end.ToString());
        return nullptr;
    }
    InitTouch(start);
    return StartSwap(*GetCrossPosition(end), true);
}

// The tiles set out here and not in the task, whose clock may be paused. A move takes the place of the one before.
Running GridInput::PlayMove(const GridMove& move, bool immediate, bool isVisualizeSwap) {
    // Left running, the old task would clear m_swapping in the middle of the new move and let a
    // commit through early.
    if (m_swapTask) m_swapTask->Stop();
    m_swapping = !immediate;
    AudioWrappers::Core::AudioWrapper::Post("SFX/Gameplay/TileSwap");
    ClearBoosterHighlight();
    const float duration = m_actionHandler->IsBusy() ? 0.25f : 0.2f;
    for (const Translation& translation : move) MoveTile(translation, immediate, duration);
    // Has to run before ShowMatches, which fills the same list and booster id again.
    ClearMatchHighlight();
    if (!m_moved.empty()) {
        const Point source = m_movableTiles[Center].position;
        ShowMatches(source, m_movableTiles[m_moved.back()].position);
    }
    // To say what a booster would hit, the engine sets it up anew; in the middle of a turn that would disturb it.
    if (m_allowCancel && m_game->Gamelogic()->State() == Core::GameShared::GamelogicState::Idle)
        HandleSwappingBooster(move);
    m_swapTask = immediate ? nullptr
                           : Kesmar::RunCoroutine(object(), CoSwapQueue(duration, isVisualizeSwap),
                                                  GameTimeManager::GameClock());
    return m_swapTask;
}

Task GridInput::CoSwapQueue(float duration, bool isVisualizeSwap) {
    co_yield Co::Wait(duration);
    // No commit follows a swap that is only shown, so it is forgotten here; otherwise the next
    // press would be spent on cancelling it.
    if (isVisualizeSwap) m_moved.clear();
    m_swapping = false;
}

// Both are boosters that act together.
static bool AreCombined(const Ref<TileView>& first, const Ref<TileView>& second) {
    const auto combines = [](const Ref<TileView>& view) {
        const auto* config = view ? static_cast<const TileObjectConfig*>(view->Config()) : nullptr;
        return config && config->canTriggerCombo && Engine::as<BoosterView>(view);
    };
    return combines(first) && combines(second);
}

void GridInput::MoveTile(const Translation& translation, bool immediate, float duration) {
    const auto view = ViewOf(translation.target);
    if (!view) return;
    const auto clock = GameTimeManager::GameGridClock();
    view->CancelTweens();
    Vector3 target = m_gridView->PointToPosition(m_movableTiles[translation.moveTo].position);

    if (translation.target == Center) {
        const bool goesBack = translation.moveTo == Center;
        view->SetSortingOrder(SWAPPED_ORDER);
        if (!immediate) {
            target.z = SWAPPED_Z;
            // Brought forward at once, so that the tile travels at one depth instead of sliding
            // through the others.
            Vector3 place = view->transform()->localPosition();
            place.z = SWAPPED_Z;
            view->transform()->setLocalPosition(place);
            Tween::scale(view, {1.75f, 1.75f, 1}, duration / 2)
                .ease(Ease::InOutSine)
                .pingPong(2)
                .on(clock)
                .onEnd([view, goesBack] { view->SetSortingOrder(goesBack ? 0 : SWAPPED_ORDER); });
        } else if (goesBack) {
            view->SetSortingOrder(0);
        }
    } else {
        view->SetSortingOrder(0);
        // The neighbour stays in its cell and the dragged booster moves onto it, as the two
        // combine rather than change places.
        if (m_inputType == InputType::Normal && translation.moveTo == Center && AreCombined(view, ViewOf(Center))) {
            AudioWrappers::Core::AudioWrapper::Post("SFX/Boosters/Combine");
            return;
        }
    }
    if (immediate) {
        view->transform()->setLocalPosition(target);
    } else {
        // A tile returning to its own cell ends at z = 0; a dragged one in its new cell stays in
        // front at SWAPPED_Z until it is moved again.
        const Vector3 rest(target.x, target.y, translation.moveTo == translation.target ? 0 : target.z);
        Tween::moveLocal(view, target, duration).on(clock).onEnd([view, rest] {
            view->transform()->setLocalPosition(rest);
        });
    }
}

void GridInput::ShowMatches(Point source, Point target) {
    if (const auto matches = m_game->GetPotentialSwapMatches(source, target)) {
        for (const auto& match : *matches) {
            for (const int id : match) {
                // The centre's id is recorded too, though its glow comes from the touch, because
                // TileLocked looks for any tile of the match.
                m_highlightedMatches.push_back(id);
                if (id != m_movableTiles[Center].id) SetGlow(m_gridView->GetGridObjectView<TileView>(id), true);
            }
        }
    }
    m_rotatedBoosterId = m_game->GetPotentialSwapRotatedBooster(source, target);
    if (const auto booster = m_gridView->GetGridObjectView<BoosterView>(m_rotatedBoosterId)) booster->SetRotated(true);
}

void GridInput::ClearMatchHighlight() {
    if (const auto booster = m_gridView->GetGridObjectView<BoosterView>(std::exchange(m_rotatedBoosterId, -1))) {
        booster->SetRotated(false);
    }
    for (const int id : std::exchange(m_highlightedMatches, {})) {
        // The centre's glow belongs to the touch or selection and is ended there.
        if (id != m_movableTiles[Center].id) SetGlow(m_gridView->GetGridObjectView<TileView>(id), false);
    }
}

// Which cells a booster would hit where it is being moved to.
void GridInput::HandleSwappingBooster(const GridMove& move) {
    const auto actsBySwap = [](const Ref<TileView>& view) {
        const auto* config = view ? static_cast<const TileObjectConfig*>(view->Config()) : nullptr;
        return config && Engine::as<BoosterView>(view) && (config->canTriggerBySwap || config->canTriggerByGroupedSwap);
    };
    // Tiles going back to their own cell are skipped, so cancelling a swap highlights nothing.
    const auto booster = std::find_if(move.rbegin(), move.rend(), [&](const Translation& translation) { // dragged: last
        return translation.target != translation.moveTo && actsBySwap(ViewOf(translation.target));
    });
    if (booster == move.rend()) return;
    const int id = m_movableTiles[booster->target].id;
    if (m_game->GetBoosterType(id) == BoosterType::Butterfly) return; // it chooses for itself
    const Point place = m_movableTiles[booster->moveTo].position;
    // Asks as if the booster already stood in its new cell: dragged from (2, 2) to (3, 2), it is
    // asked about (3, 2).
    for (const Point cell : m_game->GetBoosterAffectedCells(id, place.x, place.y)) {
        m_gridView->SetCellSelected(cell.x, cell.y, true, CellSelectionSprite::Effect);
        m_boosterHighlightedPoints.push_back(cell);
    }
}

void GridInput::ClearBoosterHighlight() {
    for (const Point cell : std::exchange(m_boosterHighlightedPoints, {})) {
        m_gridView->SetCellSelected(cell.x, cell.y, false, CellSelectionSprite::Effect);
    }
}

// Making the move

// A fast finger is at its next tile before the last two have arrived.
void GridInput::FinishSwap() {
    m_swapping = false; // the commit waits for that
    // Resumed by hand instead of on the next update. The wait for m_swapping is the commit's only
    // pause, so it then runs to its end.
    if (m_commitTask && !m_commitTask->IsFinished()) m_commitTask->UpdateCoroutine(*GameTimeManager::GameClock());
    m_swapping = false; // a swap that it has refused glides back, and would hold up the next one
}

void GridInput::StartCommit(Point fromCell) {
    if (m_commitTask) m_commitTask->Stop();
    // Whether this is a swap is noted now, since m_moved may be emptied during the wait and a
    // cancelled swap must not pass for a tap.
    m_commitTask =
        Kesmar::RunCoroutine(object(), CoCommitMove(fromCell, !m_moved.empty()), GameTimeManager::GameClock());
}

Task GridInput::CoCommitMove(Point fromCell, bool isSwap) {
    while (m_swapping) co_yield nullptr;
    SetGlow(ViewOf(Center), false);
    ClearBoosterHighlight();
    if (m_moved.size() == 2) {
        const TilePosition other = m_movableTiles[m_moved.back()];
        SetGlow(ViewOf(m_moved.back()), false);
        // Either tile may have fallen or been matched while the preview was gliding.
        if (!IsInPlace(m_movableTiles[Center]) || !IsInPlace(other)) {
            CancelMoveFromCommit();
        } else if (m_inputType == InputType::PowerUpSwap) {
            m_startedSwap = false;
            if (m_game->PowerUpTargeted(fromCell, other.position)) {
                AudioWrappers::Core::AudioWrapper::Post("SFX/Powerups/GloveActivate");
                // Forgotten without moving anything back, since the preview has already put the
                // views in their new cells.
                m_moved.clear();
            } else {
                CancelMoveFromCommit();
            }
        } else if (m_game->IsValidMove(fromCell, other.position) && m_game->HasMoves()) {
            // Tiles locked during Move belong to this very swap; without the flag TileLocked would
            // cancel it while it is being made.
            m_isCommittingMove = true;
            m_game->Move(fromCell, other.position);
            m_moved.clear();
            m_isCommittingMove = false;
        } else {
            CancelMoveFromCommit();
        }
    } else if (m_startedSwap) {
        // The drag began but ended with nothing moved, for example after returning to the centre.
        Signals::Fire<Ingame::SwapCanceled>();
    } else if (!isSwap && m_inputType == InputType::Normal && m_game->CanTriggerTile(fromCell)) {
        m_game->TriggerTile(fromCell);
    }
    m_startedSwap = false;
}

void GridInput::TileLocked(int id) {
    if (m_isCommittingMove) return;
    if (std::find(m_highlightedMatches.begin(), m_highlightedMatches.end(), id) == m_highlightedMatches.end()) return;
    if (m_moved.empty()) return ClearMatchHighlight(); // the swap is made, and a touch by now is for other tiles
    // Something else has claimed a tile of the previewed match, so the preview no longer holds and
    // the swap is undone at once.
    CancelTouch();
}

} // namespace Dunmere
