/*
 * Gathers the type records of the components for animated pieces, skeletons and detectors in one
 * constant table. The classes are named as template arguments, so renaming or removing one stops
 * the build here.
 */
#include "client/type_table.h"

#include "client/piece_visuals/animation/animation_visuals.h"
#include "client/piece_visuals/animation/armature_animation_overrides.h"
#include "client/piece_visuals/animation/armature_sprite_overrides.h"
#include "client/piece_visuals/animation/detectable_animation_visuals.h"
#include "client/piece_visuals/animation/detector_layer_visuals.h"
#include "client/piece_visuals/animation/dunmere_skeleton_animation.h"
#include "client/piece_visuals/animation/matchable_animation_visuals.h"

// SkeletonAnimationWithClock, the base of DunmereSkeletonAnimation, has no entry of its own, and
// neither have plain structs such as DetectorAnimations.
const Engine::Types pieceVisualsAnimationTypes = {
    Engine::type<Dunmere::AnimationVisuals>(),           Engine::type<Dunmere::ArmatureAnimationOverrides>(),
    Engine::type<Dunmere::ArmatureSpriteOverrides>(),    Engine::type<Dunmere::DetectorLayerVisuals>(),
    Engine::type<Dunmere::DetectableAnimationVisuals>(), Engine::type<Dunmere::DetectorPillarVisuals>(),
    Engine::type<Dunmere::DunmereSkeletonAnimation>(),   Engine::type<Dunmere::MatchableAnimationVisuals>(),
    Engine::type<Dunmere::WaterDrainAnimationVisuals>(), Engine::type<Dunmere::WispAnimationVisuals>(),
};
