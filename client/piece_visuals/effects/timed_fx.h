#pragma once

#include "client/common.h"
#include "engine/interface/ui_rect.h"

#include <vector>

namespace Dunmere {

// An effect that comes a while after the others. Nothing uses it yet.
struct TimedFX {
    Ref<Engine::SceneObject> blueprint;
    float delay = 0;
    Ref<Engine::UiRect> parent;

    static void Run(Ref<Engine::SceneObject> host, const std::vector<TimedFX>& effects);
};
BOOST_DESCRIBE_STRUCT(TimedFX, (), (blueprint, delay, parent))

} // namespace Dunmere
