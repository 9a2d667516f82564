#include "client/board_view/types.h"

using Engine::type;

const Engine::Types boardViewTypes = {};
