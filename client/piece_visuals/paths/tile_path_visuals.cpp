/*
 * Turns a list of cells into pieces laid along a path, either on the board from a pool or for an
 * editor as plain objects. Both ways get their pieces from SegmentsOf, which gives each one its
 * cell and its two neighbours, and both turn the piece at the end the same way. On the board, the
 * pieces are kept in order from the tile to the end and follow the board's transitions through two
 * signals. They go back to the pool when the path is replaced, collected or disposed of.
 */
#include "client/piece_visuals/paths/tile_path_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_path_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "core/board/model/tile_instance.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace Dunmere {

using GameEvents::Ingame::TransitionIn;
using GameEvents::Ingame::TransitionOut;
using Kesmar::SceneObjectPool;

namespace {

// Where a piece of a path lies.
struct PathSegment {
    Ref<TilePathView> blueprint;
    Point point, previous, next;

    void Lay(TilePathView& piece, int id, Vector3 position, const TilePathViewConfig& config) const {
        // Position and scale are set anew because a pooled piece may still have those of its last
        // use. The position is local, so the parent has to be set before.
        piece.transform()->setLocalPosition(position);
        piece.transform()->setLocalScale({1, 1, 1});
        piece.Init(id, point, previous, next, config);
    }
    void Sort(TilePathView& piece, const TilePathViewConfig& config) const {
        // The order in the config is only a base. The order of the cell is added to it, so pieces
        // in different cells overlap as their cells do.
        piece.SetSorting(config.Sorting().layer, config.Sorting().order + GridView::GetSortingOrder(point.x, point.y));
    }
};

// The last cell has none: the end piece stands there.
std::vector<PathSegment> SegmentsOf(Point start, const GenericList<Point>& path, const TilePathViewConfig& config) {
    std::vector<PathSegment> segments;
    // The start stands in as its own previous cell, which tells the piece that nothing leads into
    // it. Reading path[0] needs a path that is not empty; both callers check that.
    if (config.StartBlueprint()) segments.push_back({config.StartBlueprint(), start, start, path[0]});
    // From (0, 0) along (1, 0), (2, 0), (2, 1) this gives a piece at (1, 0) between (0, 0) and (2,
    // 0), and one at (2, 0) between (1, 0) and (2, 1). A path of one cell gives none.
    for (int i = 0; i + 1 < path.Count(); ++i) {
        segments.push_back({config.Blueprint(), path[i], i > 0 ? path[i - 1] : start, path[i + 1]});
    }
    return segments;
}

void TurnEndPiece(Engine::Transform& endPiece, Point start, const GenericList<Point>& path) {
    const int last = path.Count() - 1;
    // In a path of one cell, the end is reached straight from the start.
    endPiece.setLocalAngles(
        {0, 0, TilePathVisuals::GetEndPieceRotation(last > 0 ? path[last - 1] : start, path[last])});
}

} // namespace

void TilePathVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    SpriteVisuals::Init(view, visualsRoot, isOverlay);
    // Renderers set in the template are kept, and a list that was filled once is not searched for
    // again.
    if (m_renderers.empty()) m_renderers = getAllInChildren<Engine::Renderer>(Engine::See::All);
}

void TilePathVisuals::Dispose(bool immediate) {
    // The pieces go at once here, whatever the argument says.
    RemovePathViews(true);
    m_path.Clear();
    m_endPiece = nullptr;
    Signals::Unregister<TransitionIn, &TilePathVisuals::TransitionInPath>(this);
    Signals::Unregister<TransitionOut, &TilePathVisuals::TransitionOutPath>(this);
    SpriteVisuals::Dispose(immediate);
}

void TilePathVisuals::SetSortingLayer(const std::string& layer) {
    for (const auto& renderer : m_renderers) renderer->setSortingLayer(layer);
}

void TilePathVisuals::SetSortingOrder(int order) {
    for (const auto& renderer : m_renderers) {
        // Each renderer adds its own offset, so their order among themselves is kept: with order
        // 10, offsets 0 and 2 give 10 and 12.
        renderer->setSortingOrder(order + Kesmar::SortingOrderOffset::Of(*renderer));
    }
}

Task TilePathVisuals::CoCollected() {
    RemovePathViews(false);
    const auto collected = RunGameGridCoroutine(object(), SpriteVisuals::CoCollected());
    co_yield Co::Wait(collected);
}

// The pieces

void TilePathVisuals::CreatePathVisuals(const TilePath& path) {
    // Stored before the checks below, so PathPoints gives the path even when no pieces are laid
    // for it.
    m_path = path;
    RemovePathViews(false);
    const auto config = m_view->get<TilePathViewConfig>();
    if (!config || !config->Blueprint() || path.IsEmpty()) return;

    const Ref<GridView> board = m_view->GridView();
    for (const PathSegment& segment : SegmentsOf(m_view->Position(), path, *config)) {
        const auto piece = SceneObjectPool::New(segment.blueprint->object())->get<TilePathView>();
        // Must come before Lay, whose position is relative to this parent.
        piece->transform()->setParent(board->GridParent());
        segment.Sort(*piece, *config);
        segment.Lay(*piece, Engine::as<GridObjectView>(m_view)->id, board->PointToPosition(segment.point), *config);
        m_pathViews.push_back(piece);
    }

    const Point last = path[path.Count() - 1];
    if (const auto end = board->GetGridObjectView<TileView>(last.x, last.y)) {
        if (config->ShouldRotateEndPiece()) TurnEndPiece(*end->transform(), m_view->Position(), path);
        // Stays empty if the tile at the end has no path visuals, so users of EndPiece have to
        // check it.
        m_endPiece = end->getInChildren<TilePathVisuals>();
    } else {
        Engine::Log::error("Missing tile path end point for " + m_view->name(), m_view);
    }
    Signals::Register<TransitionIn, &TilePathVisuals::TransitionInPath>(this);
    Signals::Register<TransitionOut, &TilePathVisuals::TransitionOutPath>(this);
}

void TilePathVisuals::CreateEditorVisuals(const Instance& instance, const TilePath& path,
                                          const TilePathViewConfig& config, SceneObject endPiece,
                                          Ref<Engine::Transform> parent, std::vector<SceneObject>& list,
                                          const PointToPosition& pointToPosition) {
    if (path.IsEmpty() || !config.Blueprint()) return;
    const Point start(instance.X(), instance.Y());
    for (const PathSegment& segment : SegmentsOf(start, path, config)) {
        const auto piece = Engine::instantiate(segment.blueprint, parent);
        // A piece in the tile's own cell keeps the sorting of its blueprint here.
        if (segment.point != start) segment.Sort(*piece, config);
        segment.Lay(*piece, instance.Id(), pointToPosition(segment.point), config);
        list.push_back(piece->object());
    }
    if (endPiece && config.ShouldRotateEndPiece()) TurnEndPiece(*endPiece->transform(), start, path);
}

void TilePathVisuals::RemovePathViews(bool immediate) {
    // The list is emptied before the first piece is disposed of, so no disposed piece can be found
    // in it.
    for (const auto& piece : std::exchange(m_pathViews, {})) SceneObjectPool::Dispose(piece->object(), immediate);
}

float TilePathVisuals::GetEndPieceRotation(Point prevPoint, Point thisPoint) {
    const auto way = Vector2(float(thisPoint.x - prevPoint.x), float(thisPoint.y - prevPoint.y));
    // A step to y + 1 gives 90 - 90 = 0, to x + 1 gives -90, to x - 1 gives 90, and to y - 1 gives
    // -180. Two equal cells give -90, as atan2 of two zeros is 0.
    return std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float> - 90;
}

// The board comes and goes

void TilePathVisuals::StartTransition(Transition transition, GridView& board, SceneObject piece, Point cell,
                                      Tasks& tasks) {
    // The coroutine runs on the board's object, not on that of the piece.
    if (piece->isActive()) tasks.push_back(RunGameGridCoroutine(board.object(), (board.*transition)(piece, cell)));
}

void TilePathVisuals::TransitionPath(Transition transition, GridView& board, Tasks& tasks) {
    // Ends with the shorter of the two lists: the last cell has no piece, and a path that shrinks
    // loses pieces while m_path stays as it is.
    for (int i = 0; i < m_path.Count() && std::size_t(i) < m_pathViews.size(); ++i) {
        const auto piece = m_pathViews[std::size_t(i)];
        if (piece) StartTransition(transition, board, piece->object(), m_path[i], tasks);
    }
}

void TilePathVisuals::TransitionInPath(Ref<GridView> gridView, Tasks& tasks) {
    TransitionPath(&GridView::CoTransitionIn, *gridView, tasks);
}

void TilePathVisuals::TransitionOutPath(Ref<GridView> gridView, Tasks& tasks) {
    TransitionPath(&GridView::CoTransitionOut, *gridView, tasks);
}

} // namespace Dunmere
