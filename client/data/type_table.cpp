#include "client/data/type_table.h"

using Engine::type;

const Engine::Types dataTypes = {};
