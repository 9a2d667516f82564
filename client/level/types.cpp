/*
 * Lists five data types in a constant Engine::Types table, made with type<T>().
 */
#include "client/level/types.h"

#include "client/level/data/game_data.h"

using Engine::type;

const Engine::Types levelTypes = {
    type<Dunmere::Data::GameData>(), type<Dunmere::Data::LayerData>(), type<Dunmere::Data::StaticData>(),
    type<Dunmere::Data::TileData>(), type<Dunmere::FixerData>(),
};
