/*
 * Defines onlineTypes as an empty table, which contributes no types.
 */
#include "client/online/types.h"

using Engine::type;

const Engine::Types onlineTypes = {};
