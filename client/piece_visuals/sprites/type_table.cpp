/*
 * Gathers the engine type entries of the view, visuals and skin classes of these headers in one
 * table.
 */
#include "client/type_table.h"

#include "client/level_ui/hud/objective_item_blueprints.h"
#include "client/piece_visuals/sprites/consumer_visuals.h"
#include "client/piece_visuals/sprites/frame_sprite_visuals.h"
#include "client/piece_visuals/sprites/skinned_object.h"
#include "client/piece_visuals/sprites/skinned_sprite.h"
#include "client/piece_visuals/sprites/spawner_group_generator_visuals.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"

// Written out by hand, so a new class is in it only once it is added here. ConsumingVisuals has no
// entry of its own, only the two classes built on it.
const Engine::Types pieceVisualsSpritesTypes = {
    Engine::type<Dunmere::ConsumerBoosterVisuals>(), Engine::type<Dunmere::ConsumerVisuals>(),
    Engine::type<Dunmere::FrameSpriteVisuals>(),     Engine::type<Dunmere::FramedMatchableView>(),
    Engine::type<Dunmere::SkinnedArmatureObject>(),  Engine::type<Dunmere::SkinnedObject>(),
    Engine::type<Dunmere::SkinnedSprite>(),          Engine::type<Dunmere::SpawnerGroupGeneratorVisuals>(),
    Engine::type<Dunmere::SpriteVisuals>(),
};
