/*
 * Fills a tile's path data from two sources: tile types from the instance settings, points from
 * the grouped tile descriptor.
 */
#include "core/mechanics/paths/path_component.h"

#include "core/board/config/tile_descriptor.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/board/runtime/primitive_hashtable.h"

namespace Core::GameShared {

namespace {

// A missing key gives TileType::None, so neither setting is required; only a key that is there
// goes through StringToEnum.
TileType TileTypeOf(const PrimitiveHashtable& config, const char* key) {
    return config.Has(key) ? PortableCompatibility::StringToEnum<TileType>(config.GetString(key)) : TileType::None;
}

} // namespace

void PathComponent::SetInstanceConfig(const CoreConfiguration&, const PrimitiveHashtable& config) {
    pathTileType = TileTypeOf(config, PATH_TILE_TYPE_KEY);
    endTileType = TileTypeOf(config, END_TILE_TYPE_KEY);
}

void PathComponent::SetGroupedTileType(const GroupedTileType& groupedTile) { points = groupedTile.path; }

} // namespace Core::GameShared
