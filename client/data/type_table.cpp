#include "client/data/type_table.h"

const Engine::Types dataTypes = {};
