#include "client/devtools/cheats/cheat.h"

#include "client/framework/platform/build_info.h"

static bool AreCheatsOn() {
    const BuildInfo* build = BuildInfo::Get();
    return build && build->cheats;
}

void Dunmere::Cheat::OnAwake() {
    if (AreCheatsOn()) return;
    if (m_scope == Scope::SceneObject) {
        Engine::destroy(object());
    } else {
        Engine::destroy(this);
    }
}

void Kesmar::UI::CheatsVisibilityTag::start() {
    if (!AreCheatsOn()) Engine::destroy(object());
}
