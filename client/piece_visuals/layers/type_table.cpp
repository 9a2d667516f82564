/*
 * Gathers the type entries of eight layer visuals and views into one constant table for the
 * engine. A new class of this folder joins them with its header above and a line in the list.
 */
#include "client/type_table.h"

#include "client/piece_visuals/layers/alpha_mask_spreading_tiled_layer_visuals.h"
#include "client/piece_visuals/layers/blinders_layer_view.h"
#include "client/piece_visuals/layers/blinders_visuals.h"
#include "client/piece_visuals/layers/conveyor_view.h"
#include "client/piece_visuals/layers/elevator_target_visuals.h"
#include "client/piece_visuals/layers/elevator_thunder_target_visuals.h"
#include "client/piece_visuals/layers/elevator_visuals.h"
#include "client/piece_visuals/layers/tiled_layer_visuals.h"

// A const at namespace scope stays private to its source file unless an earlier declaration makes
// it extern.
const Engine::Types pieceVisualsLayersTypes = {
    Engine::type<Dunmere::AlphaMaskSpreadingTiledLayerVisuals>(),
    Engine::type<Dunmere::BlindersLayerView>(),
    Engine::type<Dunmere::BlindersVisuals>(),
    Engine::type<Dunmere::ConveyorView>(),
    Engine::type<Dunmere::ElevatorTargetVisuals>(),
    Engine::type<Dunmere::ElevatorThunderTargetVisuals>(),
    Engine::type<Dunmere::ElevatorVisuals>(),
    Engine::type<Dunmere::TiledLayerVisuals>(),
};
