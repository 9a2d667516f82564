#pragma once

#include "engine/content/assets.h"

#include <string>
#include <vector>

// How files become scenes, templates and data assets. Only the engine includes this.
namespace Engine {

class SceneObject;

Ref<Object> readTemplate(const Assets::File& file);
Ref<Object> readDataAsset(const Assets::File& file);
Ref<Object> readAsset(const Assets::File& file, const Class& type); // that holds nothing but the fields of one

// The root objects of a scene, not yet placed or woken. A piece that cannot be read is an error in the log, and the
// rest of the scene still stands.
std::vector<SceneObject*> readScene(const std::string& path);

} // namespace Engine
