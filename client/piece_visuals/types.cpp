/*
 * Builds the constant table of visuals classes that content files may name, with one
 * Engine::type<>() entry per class. Nothing runs through it step by step: the includes bring in
 * the classes, and the list turns each into an entry. There are more entries than headers, so some
 * headers supply several classes. Classes of the Dunmere namespace stand beside global ones, which
 * is why each entry spells out its namespace.
 */
#include "client/piece_visuals/types.h"

#include "client/level_ui/hud_objective_list.h"
#include "client/piece_visuals/armature_piece_visuals.h"
#include "client/piece_visuals/booster_animation_visuals.h"
#include "client/piece_visuals/booster_blocker_view.h"
#include "client/piece_visuals/booster_crossover_generic_view.h"
#include "client/piece_visuals/booster_view.h"
#include "client/piece_visuals/butterfly_booster_view.h"
#include "client/piece_visuals/consumer_visuals.h"
#include "client/piece_visuals/conveyor_view.h"
#include "client/piece_visuals/destroy_on_particle_system_end.h"
#include "client/piece_visuals/destroy_timer.h"
#include "client/piece_visuals/detector_layer_visuals.h"
#include "client/piece_visuals/effect_components.h"
#include "client/piece_visuals/effect_direction_visuals.h"
#include "client/piece_visuals/elevator_visuals.h"
#include "client/piece_visuals/frame_sprite_visuals.h"
#include "client/piece_visuals/gameplay_reward_view.h"
#include "client/piece_visuals/matchable_animation_visuals.h"
#include "client/piece_visuals/meta_collectible_visuals.h"
#include "client/piece_visuals/objective_counter_item_spawn_point.h"
#include "client/piece_visuals/rotate_towards_movement_direction.h"
#include "client/piece_visuals/shrinking_tile_path_visuals.h"
#include "client/piece_visuals/skinned_object.h"
#include "client/piece_visuals/spawner_group_generator_visuals.h"
#include "client/piece_visuals/tiled_layer_visuals.h"

using Engine::type;

// The entries are sorted by their full name in character code order, where capitals come before
// small letters: FrameSpriteVisuals stands before FramedMatchableView, and TilePathVisuals before
// TiledLayerVisuals. The global classes therefore lie on both sides of the Dunmere block, from
// BlobControl to CustomDistortion ahead of it and from Follow to UVOffset after it. Each class is
// listed once. A new class needs its header above and an entry here; keeping the order makes a
// missing or doubled one easy to spot.
const Engine::Types pieceVisualsTypes = {
    type<BlobControl>(),
    type<BoosterCrossoverGenericView>(),
    type<CopyRotation>(),
    type<CopyTransform>(),
    type<CustomDistortion>(),
    type<Dunmere::ArmaturePieceVisuals>(),
    type<Dunmere::ArmatureSpriteOverrides>(),
    type<Dunmere::BombBoosterView>(),
    type<Dunmere::BoosterAnimationVisuals>(),
    type<Dunmere::BoosterBlockerView>(),
    type<Dunmere::BoosterView>(),
    type<Dunmere::ButterflyBoosterView>(),
    type<Dunmere::ConsumerVisuals>(),
    type<Dunmere::ConveyorView>(),
    type<Dunmere::CrossBoosterView>(),
    type<Dunmere::DestroyOnParticleSystemEnd>(),
    type<Dunmere::DestroyTimer>(),
    type<Dunmere::DetectorLayerVisuals>(),
    type<Dunmere::DunmereSkeletonAnimation>(),
    type<Dunmere::EffectDirectionVisuals>(),
    type<Dunmere::ElevatorVisuals>(),
    type<Dunmere::FrameSpriteVisuals>(),
    type<Dunmere::FramedMatchableView>(),
    type<Dunmere::GameplayRewardView>(),
    type<Dunmere::LightningBoosterView>(),
    type<Dunmere::LineCleanerBoosterView>(),
    type<Dunmere::LollipopBoosterView>(),
    type<Dunmere::MatchableAnimationVisuals>(),
    type<Dunmere::MetaCollectibleVisuals>(),
    type<Dunmere::ObjectiveCounterItemSpawnPoint>(),
    type<Dunmere::RescueItemVisuals>(),
    type<Dunmere::ShrinkingTilePathView>(),
    type<Dunmere::ShrinkingTilePathVisuals>(),
    type<Dunmere::SkinnedArmatureObject>(),
    type<Dunmere::SkinnedObject>(),
    type<Dunmere::SkinnedSprite>(),
    type<Dunmere::SpawnerGroupGeneratorVisuals>(),
    type<Dunmere::SpriteVisuals>(),
    type<Dunmere::TilePathVisuals>(),
    type<Dunmere::TiledLayerVisuals>(),
    type<Follow>(),
    type<FollowHorizontally>(),
    type<Rotate>(),
    type<RotateTowardsMovementDirection>(),
    type<Route>(),
    type<ShockwaveAnimation>(),
    type<ShockwaveEffectAnimation>(),
    type<ShockwaveEffectArmature>(),
    type<UVOffset>(),
};
