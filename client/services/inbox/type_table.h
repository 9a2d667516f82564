#pragma once

#include "engine/content/type_table.h"

extern const Engine::Types inboxTypes; // the classes of this folder that files may name
