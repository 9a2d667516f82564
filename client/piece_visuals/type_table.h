#pragma once

#include "engine/content/type_table.h"

extern const Engine::Types pieceVisualsTypes; // the classes of this room that files may name

// Those of its folders
extern const Engine::Types pieceVisualsAnimationTypes;
extern const Engine::Types pieceVisualsBlockersTypes;
extern const Engine::Types pieceVisualsBoostersTypes;
extern const Engine::Types pieceVisualsEffectsTypes;
extern const Engine::Types pieceVisualsLayersTypes;
extern const Engine::Types pieceVisualsObjectivesTypes;
extern const Engine::Types pieceVisualsPathsTypes;
extern const Engine::Types pieceVisualsSpritesTypes;
