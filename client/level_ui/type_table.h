#pragma once

#include "engine/content/type_table.h"

extern const Engine::Types levelUiTypes; // the classes of this room that files may name

// Those of its folders
extern const Engine::Types levelUiHudTypes;
extern const Engine::Types levelUiInventoryTypes;
extern const Engine::Types levelUiPopupsTypes;
