#pragma once

#include "client/common.h"

namespace Highfold {

// Movements that the parts of the HUD share.
class TweenMeta {
public:
    // In a bow to where the target is now, and a short rest there.
    static Task CoTweenToUI(Ref<Engine::SceneObject> obj, Ref<Engine::SceneObject> target, float speed);
    static void Wobble(Ref<Engine::SceneObject> obj); // if it has a clip for that
};

} // namespace Highfold
