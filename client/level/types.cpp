#include "client/level/types.h"

using Engine::type;

const Engine::Types levelTypes = {};
