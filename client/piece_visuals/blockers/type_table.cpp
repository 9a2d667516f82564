/*
 * Gathers the type descriptors of the blocker visuals in one constant table; BoxOfStuffVisualsBase
 * is abstract, so its two subclasses stand here instead.
 */
#include "client/type_table.h"

#include "client/piece_visuals/blockers/blocker_bomb_visuals.h"
#include "client/piece_visuals/blockers/box_of_stuff_visuals.h"
#include "client/piece_visuals/blockers/framed_pieces.h"

const Engine::Types pieceVisualsBlockersTypes = {
    Engine::type<Dunmere::BlockerBombVisuals>(),       Engine::type<Dunmere::BlockerProjectileBombVisuals>(),
    Engine::type<Dunmere::BoxOfStuffVisuals>(),        Engine::type<Dunmere::CateringCoverVisuals>(),
    Engine::type<Dunmere::ColoredBoxOfStuffVisuals>(), Engine::type<Dunmere::JellyAnimationVisuals>(),
};
