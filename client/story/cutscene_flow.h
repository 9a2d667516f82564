#pragma once

#include "client/common.h"
#include "client/world/hud_controller.h"

#include <memory>

namespace Dunmere {
class IGameFlow;
}
namespace Kesmar {
class Coroutine;
}

namespace Highfold {

// An action of the story, as the world shows it.
class ICutsceneFlow {
public:
    virtual ~ICutsceneFlow() = default;

    virtual Running LoadWorldCutscene(Dunmere::IGameFlow& gameFlow, Ref<ActionHotspotHUD> hud) = 0;
};

// Finds the next action of the story. There is none yet.
class CutsceneFlow {
public:
    static std::shared_ptr<ICutsceneFlow> GetActiveFlow() { return nullptr; }
};

} // namespace Highfold
