#pragma once

#include "engine/content/types.h"

extern const Engine::Types storyTypes; // the classes of this room that files may name
