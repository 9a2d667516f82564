/*
 * Lists the component types of the world map in one table for the engine. The two framework
 * headers complete types that the map's own headers only declare in advance.
 */
#include "client/type_table.h"

#include "client/framework/components/blueprint_tile_map.h"
#include "client/framework/input/pan_and_zoom.h"
#include "client/world/map/character_visuals.h"
#include "client/world/map/location_controller.h"
#include "client/world/map/location_visuals.h"
#include "client/world/map/map_view.h"

const Engine::Types worldMapTypes = {
    Engine::type<Dunmere::CharacterVisuals>(),        Engine::type<Dunmere::LocationView>(),
    Engine::type<Dunmere::LocationVisuals>(),         Engine::type<Dunmere::MapView>(),
    Engine::type<Dunmere::QuestHotspotPlaceholder>(), Engine::type<Highfold::LocationController>(),
};
