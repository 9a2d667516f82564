#pragma once

#include "engine/content/type_table.h"

#include <vector>

// The tables of all rooms of the client, for the program and for tests of the content.
extern const std::vector<const Engine::Types*> clientTypes;
