/*
 * Defines the table of data types as empty: it registers none.
 */
#include "client/data/types.h"

using Engine::type;

const Engine::Types dataTypes = {};
