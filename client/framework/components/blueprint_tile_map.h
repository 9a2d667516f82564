/*
 * Describes a tile map whose geometry is left to subclasses. The base class does the dropping and
 * parenting of tiles through four virtual methods, and a tile stores the point it was given. The
 * isometric map supplies the formulas for diamonds and derives both the row name and the drawing
 * order from the same sum.
 */
#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/math/vector.h"

#include <string>
#include <vector>

namespace Kesmar {

// Declared ahead because the map refers to tiles, while the tile holds a `Point` that is nested in
// the map.
class BlueprintTileMapTile;

// Places tiles on the points of a grid, below one object for each row.
class BlueprintTileMap : public Behaviour {
public:
    struct Point {
        int x = 0, y = 0;
        bool operator==(const Point&) const = default;
        std::string ToString() const { return "(" + std::to_string(x) + ", " + std::to_string(y) + ")"; }
    };

    const std::vector<Engine::Ref<BlueprintTileMapTile>>& Tiles() const { return m_tiles; }

    virtual Point LocalPositionToPoint(Engine::Vector3 position) const = 0;
    // Has to be the inverse of `LocalPositionToPoint` for whole points, or a dropped tile would be
    // placed away from the point it stores.
    virtual Engine::Vector3 PointToLocalPosition(Point point) const = 0;
    // Points with equal names share one parent object, which is looked up by this name below the
    // map.
    virtual std::string GetParentName(Point point) const = 0;
    virtual int GetTileSortingOrder(Point point) const = 0;

    Point WorldPositionToPoint(Engine::Vector3 position) const;
    void DragAndDropTile(Engine::Ref<BlueprintTileMapTile> tile, Engine::Vector2 position);
    Engine::Ref<Engine::Transform> GetTileParent(Point point);
    void CleanTileParents() {}

private:
    std::vector<Engine::Ref<BlueprintTileMapTile>> m_tiles;

    BOOST_DESCRIBE_CLASS(BlueprintTileMap, (Behaviour), (), (), (m_tiles))
};
BOOST_DESCRIBE_STRUCT(BlueprintTileMap::Point, (), (x, y))

// A tile of such a map. Its point decides in which order its renderers are drawn.
class BlueprintTileMapTile : public Engine::Component {
public:
    BlueprintTileMap::Point position;

    // Dropping a tile does not call this, so the order follows a new point only after a call.
    void UpdateSortingOrder(const BlueprintTileMap& map);

private:
    BOOST_DESCRIBE_CLASS(BlueprintTileMapTile, (Engine::Component), (position), (), ())
};

// A grid of diamonds.
class IsometricBlueprintTileMap : public BlueprintTileMap {
public:
    Point LocalPositionToPoint(Engine::Vector3 position) const override;
    Engine::Vector3 PointToLocalPosition(Point point) const override;
    // The points (2, 1) and (1, 2) both give "-3" and so share a row.
    std::string GetParentName(Point point) const override { return std::to_string(GetTileSortingOrder(point)); }
    int GetTileSortingOrder(Point point) const override { return -point.x - point.y; } // lower ones in front

private:
    // Neither may be zero, since positions are divided by them.
    float m_tileWidth = 1, m_tileHeight = 0.5f;

    BOOST_DESCRIBE_CLASS(IsometricBlueprintTileMap, (BlueprintTileMap), (), (), (m_tileWidth, m_tileHeight))
};

} // namespace Kesmar
