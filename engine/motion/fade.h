#pragma once

#include "engine/motion/tween.h"
#include "engine/objects/transform.h"

namespace Engine {

// The alpha of an object with all sprites and skeletons on and below it, also inactive ones.
void setAlpha(Ref<SceneObject> object, float alpha);

// Each of them goes there from the alpha that it has when the delay is over. The tween's `onUpdate` is taken.
Tween fade(Ref<SceneObject> object, float to, float seconds);

} // namespace Engine
