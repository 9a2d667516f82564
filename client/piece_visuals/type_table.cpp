#include "client/piece_visuals/type_table.h"

const Engine::Types pieceVisualsTypes = {
    &pieceVisualsAnimationTypes, &pieceVisualsBlockersTypes,   &pieceVisualsBoostersTypes, &pieceVisualsEffectsTypes,
    &pieceVisualsLayersTypes,    &pieceVisualsObjectivesTypes, &pieceVisualsPathsTypes,    &pieceVisualsSpritesTypes,
};
