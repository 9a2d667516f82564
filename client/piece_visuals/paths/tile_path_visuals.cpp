#include "client/piece_visuals/paths/tile_path_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_path_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"

#include <cmath>
#include <numbers>

namespace Dunmere {

using GameEvents::Ingame::TransitionIn;
using GameEvents::Ingame::TransitionOut;
using Kesmar::SceneObjectPool;

void TilePathVisuals::CreatePathVisuals(const TilePath& path) {
    m_path = path;
    RemovePathViews(false);
    const auto config = m_view->get<TilePathViewConfig>();
    if (!config || !config->Blueprint() || path.IsEmpty()) return;

    const Ref<GridView> board = m_view->GridView();
    const Point start = m_view->Position();
    const auto lay = [&](Ref<TilePathView> blueprint, Point point, Point previous, Point next) {
        const auto piece = SceneObjectPool::New(blueprint->object())->get<TilePathView>();
        piece->transform()->setParent(board->GridParent());
        piece->transform()->setLocalPosition(board->PointToPosition(point));
        piece->transform()->setLocalScale({1, 1, 1});
        piece->SetSorting(config->Sorting().layer,
                          config->Sorting().order + GridView::GetSortingOrder(point.x, point.y));
        piece->Init(Engine::as<GridObjectView>(m_view)->id, point, previous, next, *config);
        m_pathViews.push_back(piece);
    };
    if (config->StartBlueprint()) lay(config->StartBlueprint(), start, start, path[0]);
    Point previous = start;
    const int last = path.Count() - 1;
    for (int i = 0; i < last; ++i) {
        lay(config->Blueprint(), path[i], previous, path[i + 1]);
        previous = path[i];
    }

    if (const auto end = board->GetGridObjectView<TileView>(path[last].x, path[last].y)) {
        if (config->ShouldRotateEndPiece()) {
            end->transform()->setLocalAngles({0, 0, GetEndPieceRotation(previous, path[last])});
        }
        m_endPiece = end->getInChildren<TilePathVisuals>();
    } else {
        Engine::Log::error("Missing tile path end point for " + m_view->name(), m_view);
    }
    Signals::Register<TransitionIn, &TilePathVisuals::TransitionInPath>(this);
    Signals::Register<TransitionOut, &TilePathVisuals::TransitionOutPath>(this);
}

void TilePathVisuals::RemovePathViews(bool immediate) {
    for (const auto& piece : std::exchange(m_pathViews, {})) SceneObjectPool::Dispose(piece->object(), immediate);
}

float TilePathVisuals::GetEndPieceRotation(Point prevPoint, Point thisPoint) {
    const auto way = Vector2(float(thisPoint.x - prevPoint.x), float(thisPoint.y - prevPoint.y));
    return std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float> - 90;
}

// The pieces come and go with the cells that they lie in.
void TilePathVisuals::TransitionInPath(Ref<GridView> gridView, Tasks& tasks) {
    for (int i = 0; i < m_path.Count() && std::size_t(i) < m_pathViews.size(); ++i) {
        const auto piece = m_pathViews[std::size_t(i)];
        if (!piece || !piece->object()->isActive()) continue;
        tasks.push_back(RunGameGridCoroutine(gridView->object(), gridView->CoTransitionIn(piece->object(), m_path[i])));
    }
}

void TilePathVisuals::TransitionOutPath(Ref<GridView> gridView, Tasks& tasks) {
    for (int i = 0; i < m_path.Count() && std::size_t(i) < m_pathViews.size(); ++i) {
        const auto piece = m_pathViews[std::size_t(i)];
        if (!piece || !piece->object()->isActive()) continue;
        tasks.push_back(
            RunGameGridCoroutine(gridView->object(), gridView->CoTransitionOut(piece->object(), m_path[i])));
    }
}

Task TilePathVisuals::CoCollected() {
    RemovePathViews(false);
    const auto collected = RunGameGridCoroutine(object(), SpriteVisuals::CoCollected());
    co_yield Co::Wait(collected);
}

void TilePathVisuals::Dispose(bool immediate) {
    RemovePathViews(true);
    m_path.Clear();
    m_endPiece = nullptr;
    Signals::Unregister<TransitionIn, &TilePathVisuals::TransitionInPath>(this);
    Signals::Unregister<TransitionOut, &TilePathVisuals::TransitionOutPath>(this);
    SpriteVisuals::Dispose(immediate);
}

} // namespace Dunmere
