#include "client/devtools/cheats/type_table.h"

#include "client/devtools/cheats/cheat.h"
#include "client/devtools/cheats/debug_level_loader.h"
#include "client/devtools/cheats/debug_popup.h"
#include "client/devtools/cheats/fps.h"

const Engine::Types cheatsTypes = {
    Engine::type<DebugPopup>(),
    Engine::type<Dunmere::Cheat>(),
    Engine::type<FPS>(),
    Engine::type<FpsInfo>(),
    Engine::type<Highfold::DebugLevelLoader>(),
    Engine::type<Kesmar::UI::CheatsVisibilityTag>(),
};
