#pragma once

#include "engine/content/assets.h"

// How files become clips and skeletons. Only the engine includes this.
namespace Engine {

Ref<Object> readClip(const Assets::File& file);
Ref<Object> readSkeleton(const Assets::File& file);

} // namespace Engine
