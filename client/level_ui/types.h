#pragma once

#include "engine/content/types.h"

extern const Engine::Types levelUiTypes; // the classes of this room that files may name
