#include "client/level_ui/type_table.h"

const Engine::Types levelUiTypes = {
    &levelUiHudTypes,
    &levelUiInventoryTypes,
    &levelUiPopupsTypes,
};
