/*
 * Collects the types of the world scene, its HUD, locations, quest list, game flow and tutorial
 * finger in one constant table, where each entry needs the header of its class.
 */
#include "client/world/types.h"

#include "client/level/flows/radadedor_game_flow.h"
#include "client/world/hud_controller.h"
#include "client/world/location_controller.h"
#include "client/world/quest_list_view.h"
#include "client/world/tutorial_finger.h"
#include "client/world/world_scene.h"
#include "engine/interface/canvas.h"

using Engine::type;

const Engine::Types worldTypes = {
    type<Dunmere::HUDController>(),      type<Dunmere::TutorialFinger>(),      type<Dunmere::WorldScene>(),
    type<Highfold::ActionHotspotHUD>(),  type<Highfold::LocationController>(), type<Highfold::QuestListView>(),
    type<Highfold::RadadedorGameFlow>(),
};
