/*
 * Builds one constant list of engine type descriptors for the components of the board, from views
 * and visuals to camera effects and particle helpers. Each entry is the result of one `type<T>()`
 * call, made when the list is initialised at namespace scope. The `using` declaration lets the
 * entries be written without naming the engine's namespace.
 */
#include "client/type_table.h"

#include "client/board_view/effects/alpha_control.h"
#include "client/board_view/effects/move.h"
#include "client/board_view/effects/position_effects.h"
#include "client/board_view/effects/post_processing_stack.h"
#include "client/board_view/effects/ppfx.h"
#include "client/board_view/effects/shared_particle_system_cache.h"
#include "client/board_view/grid_blueprint_mapping.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/expansion_area_view.h"
#include "client/board_view/views/grind_blocker_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_path_view.h"
#include "client/board_view/visuals/power_up_activation_visuals.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/world/level_tutorials/tutorial_finger.h"
#include "engine/interface/canvas.h"

using Engine::type;

// Sorted by qualified name with capitals before small letters, so `PPFX` stands before
// `PosSender`. A base and its derived class have an entry each, as `ElementView` and `CellView`
// do. Classes without a prefix belong to the global namespace.
const Engine::Types boardViewTypes = {
    type<AlignToCamera>(),
    type<Dunmere::CellView>(),
    type<Dunmere::ElementView>(),
    type<Dunmere::ExpansionAreaView>(),
    type<Dunmere::GridBlueprintMapping>(),
    type<Dunmere::GridView>(),
    type<Dunmere::GrindBlockerView>(),
    type<Dunmere::LayerView>(),
    type<Dunmere::PowerUpActivationVisuals>(),
    type<Dunmere::SharedParticleSystemCache>(),
    type<Dunmere::TilePathView>(),
    type<Dunmere::TilePathViewConfig>(),
    type<Dunmere::TileView>(),
    type<Dunmere::TweenVisuals>(),
    type<Highfold::AlphaControl>(),
    type<Highfold::AlphaControlHelperParticles>(),
    type<Highfold::AlphaControlHelperSprite>(),
    type<Highfold::NaNRemoval>(),
    type<Highfold::PositionWiggle>(),
    type<Move>(),
    type<MoveStopper>(),
    type<PPFX>(),
    type<PosSender>(),
    type<PostProcessingEffect>(),
    type<PostProcessingEffectCopy>(),
    type<PostProcessingEffectFullScreen>(),
    type<PostProcessingLayer>(),
    type<PostProcessingStack>(),
    type<ShockwaveEffectDelayed>(),
};
