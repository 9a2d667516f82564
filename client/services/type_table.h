#pragma once

#include "engine/content/type_table.h"

extern const Engine::Types servicesTypes; // the classes of this room that files may name

// Folders with a table of their own
extern const Engine::Types shopTypes;
