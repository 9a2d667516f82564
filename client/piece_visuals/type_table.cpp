/*
 * Joins the type tables of the eight folders into one, holding each by address.
 */
#include "client/type_table.h"

const Engine::Types pieceVisualsTypes = {
    &pieceVisualsAnimationTypes, &pieceVisualsBlockersTypes,   &pieceVisualsBoostersTypes, &pieceVisualsEffectsTypes,
    &pieceVisualsLayersTypes,    &pieceVisualsObjectivesTypes, &pieceVisualsPathsTypes,    &pieceVisualsSpritesTypes,
};
