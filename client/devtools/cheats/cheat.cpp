/*
 * Decides whether developer objects may stay, and clears popups and lessons before a forced change
 * of scene. Both kinds of component ask the same function when they start up.
 */
#include "client/devtools/cheats/cheat.h"

#include "client/framework/platform/build_info.h"
#include "client/framework/views/popup_host.h"
#include "client/world/level_tutorials/ftue.h"
#include "engine/loop/per_run.h"

static Engine::PerRun<bool> s_areCheatObjectsLeftOut;

void Dunmere::Cheat::LeaveOutObjects() { *s_areCheatObjectsLeftOut = true; }

void Dunmere::Cheat::LeaveScene() {
    Kesmar::UI::PopupHost::CloseAll();
    FTUE::Clear();
}

// Without build information the answer is no, as in a build without cheats.
static bool AreCheatObjectsWanted() {
    const BuildInfo* build = BuildInfo::Get();
    return build && build->cheats && !*s_areCheatObjectsLeftOut;
}

void Dunmere::Cheat::OnAwake() {
    if (AreCheatObjectsWanted()) return;
    if (m_scope == Scope::SceneObject) {
        Engine::destroy(object());
    } else {
        Engine::destroy(this);
    }
}

void Kesmar::UI::CheatsVisibilityTag::start() {
    if (!AreCheatObjectsWanted()) Engine::destroy(object());
}
