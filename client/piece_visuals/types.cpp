#include "client/piece_visuals/types.h"

using Engine::type;

const Engine::Types pieceVisualsTypes = {};
