#pragma once

#include "client/common.h"
#include "client/world/hud_controller.h"

#include <memory>

namespace Dunmere {
class IGameFlow;
}

namespace Highfold {

// An action of the story, as the world shows it.
// TODO(first version): only what the world flow calls.
class ICutsceneFlow {
public:
    virtual ~ICutsceneFlow() = default;

    virtual Running LoadWorldCutscene(Dunmere::IGameFlow& gameFlow, Ref<ActionHotspotHUD> hud) = 0;
};

// Finds the next action of the story.
// TODO(first version): there is none yet.
class CutsceneFlow {
public:
    static std::shared_ptr<ICutsceneFlow> GetActiveFlow() { return nullptr; }
};

} // namespace Highfold
