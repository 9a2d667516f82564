/*
 * Joins nine tables in one list, with the types.h of each folder included for them.
 */
#include "client/types.h"

#include "client/board_view/types.h"
#include "client/data/types.h"
#include "client/framework/types.h"
#include "client/level/types.h"
#include "client/level_ui/types.h"
#include "client/online/types.h"
#include "client/piece_visuals/types.h"
#include "client/story/types.h"
#include "client/world/types.h"

// Holds pointers to tables that live as long as the program, so it neither copies nor owns them.
const std::vector<const Engine::Types*> clientTypes = {
    &boardViewTypes, &dataTypes,         &frameworkTypes, &levelTypes, &levelUiTypes,
    &onlineTypes,    &pieceVisualsTypes, &storyTypes,     &worldTypes,
};
