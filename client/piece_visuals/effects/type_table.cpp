/*
 * Gathers the component types of the effects into one constant table. The includes bring in the
 * full definition of each type that is named in it.
 */
#include "client/type_table.h"

#include "client/piece_visuals/effects/blob_control.h"
#include "client/piece_visuals/effects/clips_on_board_clock.h"
#include "client/piece_visuals/effects/destroy_on_particle_system_end.h"
#include "client/piece_visuals/effects/destroy_timer.h"
#include "client/piece_visuals/effects/followers.h"
#include "client/piece_visuals/effects/particles_on_board_clock.h"
#include "client/piece_visuals/effects/rotate.h"
#include "client/piece_visuals/effects/rotate_towards_movement_direction.h"
#include "client/piece_visuals/effects/route.h"
#include "client/piece_visuals/effects/shockwave.h"
#include "client/piece_visuals/effects/uv_offset.h"

// Sorted by name, with the namespace as part of it. Plain structs such as TimedFX are not
// components and have no entry. A const at namespace scope stays local to its file unless it was
// declared extern before, so that declaration has to come first.
const Engine::Types pieceVisualsEffectsTypes = {
    Engine::type<BlobControl>(),
    Engine::type<CopyRotation>(),
    Engine::type<CopyTransform>(),
    Engine::type<CustomDistortion>(),
    Engine::type<Dunmere::ClipsOnBoardClock>(),
    Engine::type<Dunmere::DestroyOnParticleSystemEnd>(),
    Engine::type<Dunmere::DestroyTimer>(),
    Engine::type<Dunmere::ParticlesOnBoardClock>(),
    Engine::type<Follow>(),
    Engine::type<FollowHorizontally>(),
    Engine::type<Rotate>(),
    Engine::type<RotateTowardsMovementDirection>(),
    Engine::type<Route>(),
    Engine::type<ShockwaveAnimation>(),
    Engine::type<ShockwaveEffectAnimation>(),
    Engine::type<ShockwaveEffectArmature>(),
    Engine::type<UVOffset>(),
};
