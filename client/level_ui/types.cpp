#include "client/level_ui/types.h"

using Engine::type;

const Engine::Types levelUiTypes = {};
