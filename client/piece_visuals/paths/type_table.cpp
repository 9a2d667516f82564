/*
 * Collects the engine's type entries for the components of the path visuals in one constant table.
 * Engine::type names each class, so a further entry needs the header of its class included here
 * too.
 */
#include "client/type_table.h"

#include "client/piece_visuals/paths/area_tile_path_visuals.h"
#include "client/piece_visuals/paths/block_custom_shape.h"
#include "client/piece_visuals/paths/shrinking_tile_path_view.h"
#include "client/piece_visuals/paths/shrinking_tile_path_visuals.h"
#include "client/piece_visuals/paths/tile_path_visuals.h"

const Engine::Types pieceVisualsPathsTypes = {
    Engine::type<BlockCustomShapeTileView>(),          Engine::type<BlockCustomShapeTilesViewController>(),
    Engine::type<Dunmere::AreaTilePathVisuals>(),      Engine::type<Dunmere::ShrinkingTilePathView>(),
    Engine::type<Dunmere::ShrinkingTilePathVisuals>(), Engine::type<Dunmere::TilePathVisuals>(),
};
