#pragma once

#include "engine/content/type_table.h"

extern const Engine::Types shopTypes; // the classes of this folder that files may name
