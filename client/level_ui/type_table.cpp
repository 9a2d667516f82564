/*
 * Joins the tables of the three subfolders into one, by address.
 */
#include "client/type_table.h"

const Engine::Types levelUiTypes = {
    &levelUiHudTypes,
    &levelUiInventoryTypes,
    &levelUiPopupsTypes,
};
