#pragma once

#include "engine/content/assets.h"

// How files become textures, sprites and materials. Only the engine includes this.
namespace Engine {

Ref<Object> readTexture(const Assets::File& file);
Ref<Object> makeSprite(const Assets::File& file); // that shows the whole picture
Ref<Object> readSprite(const Assets::File& file);
Ref<Object> readMaterial(const Assets::File& file);

} // namespace Engine
