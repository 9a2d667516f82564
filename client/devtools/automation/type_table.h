#pragma once

#include "engine/content/type_table.h"

extern const Engine::Types automationTypes; // the classes of this folder that files may name
