/*
 * Converts between positions and grid points, and files tiles under the row object for their
 * point. A dropped tile goes from world position to point and back to a local position, which
 * snaps it to the grid.
 */
#include "client/framework/components/blueprint_tile_map.h"

#include "engine/drawing/scene/renderer.h"
#include "engine/objects/transform.h"

#include <algorithm>
#include <cmath>

namespace Kesmar {

using Engine::Vector3;

BlueprintTileMap::Point BlueprintTileMap::WorldPositionToPoint(Vector3 position) const {
    return LocalPositionToPoint(transform()->toWorld().inverse().point(position));
}

void BlueprintTileMap::DragAndDropTile(Engine::Ref<BlueprintTileMapTile> tile, Engine::Vector2 position) {
    const Point point = WorldPositionToPoint(position);
    tile->position = point;
    // A tile that is moved again is already listed and must not be listed twice.
    if (!std::ranges::count(m_tiles, tile)) m_tiles.push_back(tile);
    tile->transform()->setParent(GetTileParent(point), Engine::Keep::Local);
    // The position is now relative to the row, so it agrees with the map's own space only while
    // the row has no offset, turn or scale.
    tile->transform()->setLocalPosition(PointToLocalPosition(point));
}

Engine::Ref<Engine::Transform> BlueprintTileMap::GetTileParent(Point point) {
    const std::string name = GetParentName(point);
    const auto parent = transform()->child(name);
    return parent ? parent : Engine::make(name, transform())->transform();
}

void BlueprintTileMapTile::UpdateSortingOrder(const BlueprintTileMap& map) {
    for (const auto& renderer : getAllInChildren<Engine::Renderer>()) {
        renderer->setSortingOrder(map.GetTileSortingOrder(position));
    }
}

// With tiles of 1 by 0.5, the position (0.5, 0.25) gives x = 0.5 and y = 0.5, hence the point (1,
// 0). `PointToLocalPosition` leads back to (0.5, 0.25).
BlueprintTileMap::Point IsometricBlueprintTileMap::LocalPositionToPoint(Vector3 position) const {
    const float x = position.x / m_tileWidth, y = position.y / m_tileHeight;
    return {int(std::nearbyint(x + y)), int(std::nearbyint(y - x))};
}

Vector3 IsometricBlueprintTileMap::PointToLocalPosition(Point point) const {
    return {float(point.x - point.y) * m_tileWidth * 0.5f, float(point.x + point.y) * m_tileHeight * 0.5f, 0};
}

} // namespace Kesmar
