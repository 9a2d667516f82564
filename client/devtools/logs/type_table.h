#pragma once

#include "engine/content/type_table.h"

extern const Engine::Types logsTypes; // the classes of this folder that files may name
