#pragma once

#include "engine/content/type_table.h"

extern const Engine::Types levelUiTypes; // the classes of this room that files may name
