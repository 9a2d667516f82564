#pragma once

#include "engine/content/assets.h"

// How files become sounds. Only the engine includes this.
namespace Engine {

Ref<Object> readSound(const Assets::File& file);

} // namespace Engine
