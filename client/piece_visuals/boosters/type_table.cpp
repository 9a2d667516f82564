/*
 * Gathers the booster views and visuals of this folder into one table of engine types. Each entry
 * comes from a class template argument, so the includes above the table must bring in a
 * declaration for every class named there. The small structs nested in these classes have no
 * entries of their own.
 */
#include "client/type_table.h"

#include "client/piece_visuals/boosters/booster_animation_visuals.h"
#include "client/piece_visuals/boosters/booster_blocker_view.h"
#include "client/piece_visuals/boosters/booster_crossover_generic_view.h"
#include "client/piece_visuals/boosters/booster_tween_visuals.h"
#include "client/piece_visuals/boosters/booster_view.h"
#include "client/piece_visuals/boosters/butterfly_booster_view.h"
#include "client/piece_visuals/boosters/damage_random_view.h"
#include "client/piece_visuals/boosters/effect_direction_visuals.h"
#include "client/piece_visuals/boosters/fever_tween_visuals.h"
#include "client/piece_visuals/boosters/lightning_booster_animation_visuals.h"
#include "client/piece_visuals/boosters/lightning_booster_view.h"
#include "client/piece_visuals/boosters/line_clearing_booster_fx_visuals.h"

// Sorted by name, with the one class from outside the namespace first. A const at namespace scope
// is visible only in its own source file unless an earlier declaration makes it extern.
const Engine::Types pieceVisualsBoostersTypes = {
    Engine::type<BoosterCrossoverGenericView>(),
    Engine::type<Dunmere::BombBoosterView>(),
    Engine::type<Dunmere::BoosterAnimationVisuals>(),
    Engine::type<Dunmere::BoosterBlockerView>(),
    Engine::type<Dunmere::BoosterTweenVisuals>(),
    Engine::type<Dunmere::BoosterView>(),
    Engine::type<Dunmere::ButterflyBoosterView>(),
    Engine::type<Dunmere::CrossBoosterView>(),
    Engine::type<Dunmere::DamageRandomView>(),
    Engine::type<Dunmere::EffectDirectionVisuals>(),
    Engine::type<Dunmere::FeverTweenVisuals>(),
    Engine::type<Dunmere::LightningBoosterAnimationVisuals>(),
    Engine::type<Dunmere::LightningBoosterView>(),
    Engine::type<Dunmere::LineCleanerBoosterView>(),
    Engine::type<Dunmere::LineClearingBoosterFXVisuals>(),
    Engine::type<Dunmere::LollipopBoosterView>(),
};
