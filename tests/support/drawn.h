#pragma once

#include "engine/math/rect.h"
#include "engine/objects/scene_object.h"

#include <string>
#include <vector>

namespace Engine {

class Camera;

// Something that shows on the screen. Of a canvas it is each graphic.
struct Drawn {
    Ref<SceneObject> object;
    std::string layer; // for sorting
    int order = 0;
    Rect rect;         // in pixels of the screen
    float opacity = 0; // of its most opaque part
};

// What is seen now, from back to front, camera by camera. It needs no graphics.
std::vector<Drawn> listDrawn();

} // namespace Engine
