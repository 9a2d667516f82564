#include "client/world/types.h"

using Engine::type;

const Engine::Types worldTypes = {};
