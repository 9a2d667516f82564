/*
 * Checks how an isometric map turns places into points and back, and how dropped tiles are sorted
 * into rows. A dropped tile becomes a child of its row, and the row's number also serves as
 * sorting order.
 */
#include "client/framework/components/blueprint_tile_map.h"
#include "client/type_table.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Engine::make;
using Engine::Vector3;

namespace {
struct TileMaps : testing::Test {
    Engine::TestApp app{{.types = clientTypes}};
};
} // namespace

TEST_F(TileMaps, TilesLieInRows) {
    const auto map = make("Map")->add<IsometricBlueprintTileMap>();
    using Point = BlueprintTileMap::Point;
    // The places at 1.5 and 2.5 lie halfway between points. Halves go to the even neighbour, so
    // both give {2, -2}.
    const std::pair<Vector3, Point> places[] = {
        {{0.5f, 0.25f, 0}, {1, 0}}, {{1.5f, 0, 0}, {2, -2}}, {{2.5f, 0, 0}, {2, -2}}, {{-0.5f, 1.25f, 0}, {2, 3}}};
    for (const auto& [place, point] : places) EXPECT_EQ(map->LocalPositionToPoint(place), point) << place.x;
    EXPECT_EQ(map->PointToLocalPosition({1, 0}), Vector3(0.5f, 0.25f, 0));

    map->transform()->setPosition({10, 0, 0});
    const auto tile = make("a")->add<BlueprintTileMapTile>(), other = make("b")->add<BlueprintTileMapTile>();
    tile->object()->add<Engine::SpriteRenderer>();
    map->DragAndDropTile(other, {10.5f, 1.25f});
    map->DragAndDropTile(tile, {12, 1});
    // Less the map's 10, this is {-0.5, 1.25}, or point {2, 3}; the other tile lies at {3, 2}.
    // Both sums are 5, hence the shared row "-5". Dropping the same tile twice still counts it
    // once.
    map->DragAndDropTile(tile, {9.5f, 1.25f});
    tile->UpdateSortingOrder(*map);
    EXPECT_EQ(map->Tiles().size(), 2);
    EXPECT_EQ(tile->transform()->parent()->name(), "-5");
    EXPECT_EQ(tile->transform()->parent(), other->transform()->parent());
    EXPECT_EQ(tile->get<Engine::SpriteRenderer>()->sortingOrder(), -5);
}
