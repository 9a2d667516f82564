/*
 * Builds a constant list of engine type descriptors for seven Dunmere classes: board views, a view
 * config and visuals. Each entry comes from one `type<T>()` call when the list is initialised.
 */
#include "client/board_view/types.h"

#include "client/board_view/views/grind_blocker_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_path_view.h"
#include "client/board_view/visuals/power_up_activation_visuals.h"
#include "client/board_view/visuals/tween_visuals.h"

using Engine::type;

const Engine::Types boardViewTypes = {
    type<Dunmere::GrindBlockerView>(), type<Dunmere::LayerView>(),          type<Dunmere::PowerUpActivationVisuals>(),
    type<Dunmere::TilePathView>(),     type<Dunmere::TilePathViewConfig>(), type<Dunmere::TileView>(),
    type<Dunmere::TweenVisuals>(),
};
