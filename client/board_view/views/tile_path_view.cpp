/*
 * Stores a path piece's id and sorts its renderers alike. The basic Init ignores the points and
 * the config, which are there for overrides.
 */
#include "client/board_view/views/tile_path_view.h"

#include "engine/drawing/scene/renderer.h"

namespace Dunmere {

void TilePathView::Init(int id, Point, Point, Point, const TilePathViewConfig&) { m_id = id; }

void TilePathView::SetSorting(const std::string& sortingLayer, int sortingOrder) {
    for (const auto& renderer : getAllInChildren<Engine::Renderer>(Engine::See::All)) {
        renderer->setSortingLayer(sortingLayer);
        renderer->setSortingOrder(sortingOrder);
    }
}

} // namespace Dunmere
