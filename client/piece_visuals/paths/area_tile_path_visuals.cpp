/*
 * Covers the cells of a sign with pieces that join up. CreatePathVisuals runs on the head: it
 * makes one controller, chooses a piece for each cell by its neighbours, and gives piece and
 * controller to the tile there. From then on a tile reports hits to both, but the head alone holds
 * the list of pieces and returns them to the pool. On collection the head completes the controller
 * and counts the sign, while the other tiles wait for that controller before they go.
 */
#include "client/piece_visuals/paths/area_tile_path_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "core/board/model/tile_instance.h"

namespace Dunmere {

using GameEvents::Ingame::TransitionIn;
using GameEvents::Ingame::TransitionOut;
using Kesmar::SceneObjectPool;

static int SignPieceOrder(const TileView& tile) { return GridView::GetSortingOrder(tile) + 5; }

// The head's cell is not part of the path but has to be in the shape. With the head at (2, 2) and
// a path of (3, 2), the second cell would otherwise find no neighbour and get the single piece
// instead of a cap.
static GenericList<Point> SignShape(Point head, const GenericList<Point>& path) {
    GenericList<Point> shape;
    shape.Add(head);
    for (const Point& point : path) shape.Add(point);
    return shape;
}

void AreaTilePathVisuals::Dispose(bool immediate) {
    // Asked before DisposeItems, which empties m_pathController and would make the head look like
    // any other tile.
    if (m_parentController && !m_pathController) m_blockView->object()->setActive(false); // the head gives it back
    DisposeItems();
    m_blockView = nullptr;
    m_parentController = nullptr;
    Signals::Unregister<TransitionIn, &AreaTilePathVisuals::TransitionInItems>(this);
    Signals::Unregister<TransitionOut, &AreaTilePathVisuals::TransitionOutItems>(this);
    TilePathVisuals::Dispose(immediate);
}

void AreaTilePathVisuals::SetSortingLayer(const std::string& layer) {
    // Remembered because pieces may be made later; SetUpPiece gives it to them.
    m_sortingLayer = layer;
    TilePathVisuals::SetSortingLayer(layer);
    for (const Item& item : m_items) item.view->SetSortingLayer(layer);
}

void AreaTilePathVisuals::SetSortingOrder(int order) {
    m_sortingOrder = order;
    TilePathVisuals::SetSortingOrder(order);
    // Each piece is ordered by its own tile, not by the order given to the head, since the pieces
    // lie on different cells.
    for (const Item& item : m_items) item.view->SetSortingOrder(SignPieceOrder(*item.tileView));
}

Task AreaTilePathVisuals::CoDamaged(int hitPointsLeft, MatchGroup damageGroup) {
    if (m_parentController) {
        m_blockView->OnHit();
        m_parentController->OnHit();
    }
    const auto damaged = RunGameGridCoroutine(object(), SpriteVisuals::CoDamaged(hitPointsLeft, damageGroup));
    co_yield Co::Wait(damaged);
}

Task AreaTilePathVisuals::CoCollected() {
    if (m_pathController || !m_parentController) { // a sign of one cell has no path, and no controller
        // Lives to the end of this block, so the board knows of the flight until the progress has
        // been added. The sign is counted after the controller has completed, and not at all if
        // the HUD has no item for it.
        const GridView::ObjectiveFlight uncounted(m_view->GridView(), m_view->object());
        if (m_pathController) co_yield Co::WaitOrContinue(m_pathController->OnComplete());
        if (const auto item = m_view->GetHudObjectiveItem()) {
            item->AddProgress(Engine::as<GridObjectView>(m_view)->ObjectiveValue(), false);
        }
    } else {
        // The head goes with the others. If it does not, the level has given this piece too few hit points.
        const auto* clock = GameTimeManager::GameGridClock();
        // A deadline on the grid's clock: a wait that begins at 12 gives up at 13, unless the
        // controller is completing by then, which may take as long as it needs. The wait also ends
        // if the controller goes.
        const float patience = clock->Time() + 1;
        while (m_parentController && !m_parentController->HasCompleted() &&
               (m_parentController->IsCompleting() || clock->Time() < patience)) {
            co_yield nullptr;
        }
    }
    const auto collected = RunGameGridCoroutine(object(), TilePathVisuals::CoCollected());
    co_yield Co::Wait(collected);
}

// The pieces

std::pair<AreaTilePathVisuals::Piece, float> AreaTilePathVisuals::GetBlueprint(Point position,
                                                                               const TilePath& shape) const {
    // One bit for each side on which the shape goes on, with y growing upwards. Diagonal
    // neighbours do not count, and the cases below cover all 16 sums.
    enum Side { U = 1, D = 2, L = 4, R = 8 };
    const auto [x, y] = position;
    const Blueprints& all = m_blueprints;
    // clang-format off
    switch (PathContains(shape, x, y + 1) * U | PathContains(shape, x, y - 1) * D |
            PathContains(shape, x - 1, y) * L | PathContains(shape, x + 1, y) * R) {
    case U | D | L | R: return {all.center, 0};
    case U | D | L:     return {all.straightCrossLeft, 0};
    case U | D | R:     return {all.straightCrossRight, 0};
    // Positive angles turn counterclockwise. This piece is open above, below and right; turned by
    // 90 these become left, right and above, which are the sides asked for.
    case U | L | R:     return {all.straightCrossRight, 90};
    case D | L | R:     return {all.straightCrossLeft, 90};
    case U | L:         return {all.counterClockwise, -90};
    case U | R:         return {all.clockwise, 90};
    case D | L:         return {all.counterClockwise, 0};
    case D | R:         return {all.clockwise, 0};
    case U | D:         return {all.straight, 0};
    case L | R:         return {all.straight, 90};
    case U:             return {all.cap, 0};
    case D:             return {all.cap, 180};
    case R:             return {all.cap, -90};
    case L:             return {all.cap, 90};
    default:            return {all.one, 0};
    }
    // clang-format on
}

void AreaTilePathVisuals::CreatePathVisuals(const TilePath& path) {
    TilePathVisuals::CreatePathVisuals(path);
    // Clears the pieces of an earlier call, so that a new path replaces the old one.
    DisposeItems();
    const Ref<GridView> board = m_view->GridView();
    m_pathController = Engine::instantiate(m_pathControllerBlueprint, board->GridParent());
    m_pathController->object()->setName(m_pathController->name() + " [" +
                                        std::to_string(Engine::as<GridObjectView>(m_view)->id) + "]");

    const TilePath shape = SignShape(m_view->Position(), path);
    InitPathTile(*this, shape);
    for (const Point& point : path) {
        // A cell with no tile, or whose tile has no such visuals, is left without a piece, but it
        // still counts as a neighbour in the shape.
        const auto tile = board->GetGridObjectView<TileView>(point.x, point.y);
        if (const auto visuals = tile ? tile->getInChildren<AreaTilePathVisuals>() : nullptr) {
            InitPathTile(*visuals, shape);
        }
    }
    Signals::Register<TransitionIn, &AreaTilePathVisuals::TransitionInItems>(this);
    Signals::Register<TransitionOut, &AreaTilePathVisuals::TransitionOutItems>(this);
}

// Runs on the head for every tile of the sign, itself included: the piece is noted in the head's
// list, and the tile gets references to it and to the controller.
void AreaTilePathVisuals::InitPathTile(AreaTilePathVisuals& visuals, const TilePath& shape) {
    const auto tile = Engine::as<TileView>(visuals.m_view);
    const auto [blueprint, rotation] = GetBlueprint(tile->Position(), shape);
    // Such a tile has neither piece nor controller from this call.
    if (!blueprint) return Engine::Log::error("Missing area tile path blueprint: " + tile->name(), tile);

    const Piece piece = SceneObjectPool::New(blueprint->object())->get<BlockCustomShapeTileView>();
    piece->transform()->setParent(m_pathController->transform());
    // Placed in world space, because the piece hangs under the controller and not under its tile.
    piece->transform()->setPosition(visuals.m_visualsRoot->position());
    SetUpPiece(*piece, rotation, SignPieceOrder(*tile));
    visuals.m_blockView = piece;
    visuals.m_parentController = m_pathController;
    m_items.push_back({tile, piece});
}

void AreaTilePathVisuals::SetUpPiece(BlockCustomShapeTileView& piece, float rotation, int order) const {
    // Scale and turn are set outright, since a pooled piece may still have those of its last cell.
    piece.transform()->setLocalScale({1, 1, 1});
    piece.transform()->setLocalAngles({0, 0, rotation});
    piece.Init();
    piece.SetSortingLayer(m_sortingLayer);
    piece.SetSortingOrder(order);
}

void AreaTilePathVisuals::DisposeItems() {
    // The pieces are children of the controller, so they go back to the pool before it is
    // destroyed; otherwise they could be destroyed with it.
    for (const Item& item : std::exchange(m_items, {})) SceneObjectPool::Dispose(item.view->object(), true);
    if (const auto controller = std::exchange(m_pathController, nullptr)) Engine::destroyNow(controller->object());
}

void AreaTilePathVisuals::CreateEditorVisuals(const Instance& instance, const TilePath& path,
                                              const TilePathViewConfig& config, SceneObject endPiece,
                                              Ref<Engine::Transform> parent, std::vector<SceneObject>& list,
                                              const PointToPosition& pointToPosition) {
    TilePathVisuals::CreateEditorVisuals(instance, path, config, endPiece, parent, list, pointToPosition);
    // There is no tile view to ask here, so the head's position comes from the instance. The
    // pieces are instantiated, not pooled, have no controller, and are handed to the caller in the
    // list.
    const TilePath shape = SignShape({instance.X(), instance.Y()}, path);
    for (const Point& point : shape) InitEditorPathTile(point, shape, parent, list, pointToPosition);
}

void AreaTilePathVisuals::InitEditorPathTile(Point point, const TilePath& shape, Ref<Engine::Transform> parent,
                                             std::vector<SceneObject>& list,
                                             const PointToPosition& pointToPosition) const {
    const auto [blueprint, rotation] = GetBlueprint(point, shape);
    if (!blueprint) return Engine::Log::error("Missing area tile path blueprint");
    const Piece piece = Engine::instantiate(blueprint, parent);
    piece->transform()->setLocalPosition(pointToPosition(point));
    // No tile gives an order here, so all pieces share the one set on this object.
    SetUpPiece(*piece, rotation, m_sortingOrder);
    list.push_back(piece->object());
}

// The board comes and goes

void AreaTilePathVisuals::TransitionItems(Transition transition, GridView& board, Tasks& tasks) {
    // The pieces do not hang under their tiles, so each is given a transition of its own, with the
    // position of its tile.
    for (const Item& item : m_items) {
        StartTransition(transition, board, item.view->object(), item.tileView->Position(), tasks);
    }
}

void AreaTilePathVisuals::TransitionInItems(Ref<GridView> gridView, Tasks& tasks) {
    TransitionItems(&GridView::CoTransitionIn, *gridView, tasks);
}

void AreaTilePathVisuals::TransitionOutItems(Ref<GridView> gridView, Tasks& tasks) {
    TransitionItems(&GridView::CoTransitionOut, *gridView, tasks);
}

} // namespace Dunmere
