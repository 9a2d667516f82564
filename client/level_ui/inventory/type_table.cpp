/*
 * Lists the types of the inventory UI for the engine, from data assets and views to the popup and
 * the inventory system.
 */
#include "client/type_table.h"

#include "client/level_ui/inventory/consumable_data.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/level_ui/inventory/item_info_popup.h"
#include "client/level_ui/inventory/power_up_data.h"
#include "client/level_ui/inventory/pre_game_booster_data.h"
#include "client/level_ui/inventory/pre_game_booster_view.h"

// Each type needs its full definition here, hence the includes. ConsumableItemView comes with the
// header of the popup.
const Engine::Types levelUiInventoryTypes = {
    Engine::type<Dunmere::ConsumableData>(),     Engine::type<Dunmere::ConsumableItemView>(),
    Engine::type<Dunmere::Data::PowerUpData>(),  Engine::type<Dunmere::Data::PreGameBoosterData>(),
    Engine::type<Dunmere::InventorySystem>(),    Engine::type<Dunmere::ItemInfoPopup>(),
    Engine::type<Dunmere::PreGameBoosterView>(),
};
