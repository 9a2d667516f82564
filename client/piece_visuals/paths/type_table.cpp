#include "client/piece_visuals/type_table.h"

#include "client/piece_visuals/paths/shrinking_tile_path_visuals.h"
#include "client/piece_visuals/paths/tile_path_visuals.h"

const Engine::Types pieceVisualsPathsTypes = {
    Engine::type<Dunmere::ShrinkingTilePathView>(),
    Engine::type<Dunmere::ShrinkingTilePathVisuals>(),
    Engine::type<Dunmere::TilePathVisuals>(),
};
