/*
 * Gathers descriptors of game types in one constant table for the engine. Each entry is made by
 * type<T>() from a class name, so a new class needs both its header among the includes and a line
 * in the list. The table is a namespace-scope object, so code that runs while other such objects
 * are being initialized should not count on it being filled.
 */
#include "client/type_table.h"

#include "client/board_view/grid_view.h"
#include "client/data/configuration/difficulty_content.h"
#include "client/data/configuration/game_data.h"
#include "client/data/configuration/level_pack_data.h"
#include "client/data/configuration/level_validation_rule.h"
#include "client/data/configuration/story_assets.h"
#include "client/level/game_scene.h"
#include "client/level/grid_input.h"
#include "client/level_ui/hud/level_hud.h"
#include "client/level_ui/hud/level_number_badge.h"
#include "client/level_ui/hud/level_objectives_banner.h"
#include "client/level_ui/hud/power_up_button_view.h"
#include "client/level_ui/hud/power_up_info_tooltip.h"
#include "client/services/notifications/notifications_config.h"
#include "client/story/content/story_data.h"
#include "client/world/level_tutorials/ftue_data.h"
#include "client/world/map/character_visuals.h"
#include "client/world/map/location_visuals.h"
#include "client/world/map/map_view.h"
#include "engine/interface/image.h"

using Engine::type;

// Sorted by the full name with its namespaces, which makes a missing or doubled entry easy to
// spot.
const Engine::Types levelTypes = {
    type<DifficultyContent>(),
    type<Dunmere::ChapterData>(),
    type<Dunmere::Data::CharacterData>(),
    type<Dunmere::Data::GameData>(),
    type<Dunmere::Data::LayerData>(),
    type<Dunmere::Data::LevelPackData>(),
    type<Dunmere::Data::LevelPackOrderData>(),
    type<Dunmere::Data::LevelPoolData>(),
    type<Dunmere::Data::LevelValidationRule>(),
    type<Dunmere::Data::LocationData>(),
    type<Dunmere::Data::LuckData>(),
    type<Dunmere::Data::StaticData>(),
    type<Dunmere::Data::TileData>(),
    type<Dunmere::FixerData>(),
    type<Dunmere::GridInput>(),
    type<Dunmere::LevelABTestData>(),
    type<Highfold::RadadedorGameScene>(),
};
