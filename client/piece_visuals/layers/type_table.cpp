#include "client/piece_visuals/type_table.h"

#include "client/piece_visuals/layers/conveyor_view.h"
#include "client/piece_visuals/layers/elevator_visuals.h"
#include "client/piece_visuals/layers/tiled_layer_visuals.h"

const Engine::Types pieceVisualsLayersTypes = {
    Engine::type<Dunmere::ConveyorView>(),
    Engine::type<Dunmere::ElevatorVisuals>(),
    Engine::type<Dunmere::TiledLayerVisuals>(),
};
