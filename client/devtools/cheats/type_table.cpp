/*
 * Gathers the component classes of the cheat tools, such as popups, hotkeys and the frame rate
 * display, into one constant table of engine types.
 */
#include "client/type_table.h"

#include "client/devtools/cheats/cheat.h"
#include "client/devtools/cheats/cheats_level_select_popup.h"
#include "client/devtools/cheats/cheats_popup.h"
#include "client/devtools/cheats/debug_hotkeys.h"
#include "client/devtools/cheats/debug_level_loader.h"
#include "client/devtools/cheats/debug_popup.h"
#include "client/devtools/cheats/fps.h"
#include "client/devtools/cheats/google_debug_popup.h"
#include "client/devtools/cheats/input_runner.h"
#include "client/devtools/cheats/level_cheats_popup.h"

// Entries stand in the order of their full names, which keeps the classes of a namespace together.
// A new class needs its header above and its own entry here.
const Engine::Types cheatsTypes = {
    Engine::type<DebugPopup>(),
    Engine::type<Dunmere::Cheat>(),
    Engine::type<Dunmere::CheatsLevelSelectPopup>(),
    Engine::type<Dunmere::CheatsPopup>(),
    Engine::type<Dunmere::DebugHotkeys>(),
    Engine::type<Dunmere::InputRunner>(),
    Engine::type<Dunmere::LevelCheatsPopup>(),
    Engine::type<FPS>(),
    Engine::type<FpsInfo>(),
    Engine::type<Highfold::DebugLevelLoader>(),
    Engine::type<Highfold::GoogleDebugPopup>(),
    Engine::type<Kesmar::UI::CheatsVisibilityTag>(),
};
