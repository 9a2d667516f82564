#include "client/piece_visuals/type_table.h"

#include "client/level_ui/hud/hud_objective_list.h"
#include "client/piece_visuals/animation/armature_piece_visuals.h"
#include "client/piece_visuals/animation/detector_layer_visuals.h"
#include "client/piece_visuals/animation/matchable_animation_visuals.h"
#include "client/piece_visuals/boosters/booster_animation_visuals.h"
#include "client/piece_visuals/boosters/booster_blocker_view.h"
#include "client/piece_visuals/boosters/booster_crossover_generic_view.h"
#include "client/piece_visuals/boosters/booster_view.h"
#include "client/piece_visuals/boosters/butterfly_booster_view.h"
#include "client/piece_visuals/boosters/effect_direction_visuals.h"
#include "client/piece_visuals/effects/destroy_on_particle_system_end.h"
#include "client/piece_visuals/effects/destroy_timer.h"
#include "client/piece_visuals/effects/effect_components.h"
#include "client/piece_visuals/effects/rotate_towards_movement_direction.h"
#include "client/piece_visuals/layers/conveyor_view.h"
#include "client/piece_visuals/layers/elevator_visuals.h"
#include "client/piece_visuals/layers/tiled_layer_visuals.h"
#include "client/piece_visuals/objectives/gameplay_reward_view.h"
#include "client/piece_visuals/objectives/meta_collectible_visuals.h"
#include "client/piece_visuals/objectives/objective_counter_item_spawn_point.h"
#include "client/piece_visuals/paths/shrinking_tile_path_visuals.h"
#include "client/piece_visuals/sprites/consumer_visuals.h"
#include "client/piece_visuals/sprites/frame_sprite_visuals.h"
#include "client/piece_visuals/sprites/skinned_object.h"
#include "client/piece_visuals/sprites/spawner_group_generator_visuals.h"

using Engine::type;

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
