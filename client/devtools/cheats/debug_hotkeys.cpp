/*
 * Reads the developers' keys once per update and acts on the scene that is open. OnUpdate handles
 * the break key first, then passes level keys on to ReadLevelHotkeys.
 */
#include "client/devtools/cheats/debug_hotkeys.h"

#include "client/devtools/cheats/cheats_popup.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/world/world_scene.h"
#include "engine/app/debug_break.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"

#include <algorithm>

namespace Dunmere {

using Engine::Input;
using Engine::Key;
using Kesmar::UI::PopupHost;

static void ReadLevelHotkeys() {
    auto& game = *GameTimeManager::GameClock();
    auto& grid = *GameTimeManager::GameGridClock();
    // One chain, so at most one of these keys acts in an update, with Backspace ahead of the rest.
    if (Input::wentDown(Key::Backspace)) {
        Cheat::LeaveScene();
        GameScene::Instance()->ReloadScene();
    } else if (Input::wentDown(Key::O)) {
        grid.SetIsPaused(!grid.IsPaused());
    } else if (Input::wentDown(Key::KeypadMinus)) {
        // The floor keeps time from running backwards: 0.05 goes to 0, not to -0.05. From a
        // standstill, one step up gives 0.25.
        game.SetTimeScale(std::max(0.f, game.TimeScale() - 0.1f));
    } else if (Input::wentDown(Key::KeypadPlus)) {
        game.SetTimeScale(game.TimeScale() + 0.25f);
    } else if (Input::wentDown(Key::KeypadMultiply)) {
        game.SetTimeScale(100);
    } else if (Input::wentDown(Key::KeypadDivide)) {
        game.SetTimeScale(100);
        Engine::Screen::frameRate = 5;
    }
}

void DebugHotkeys::OnUpdate() {
    if (Input::wentDown(Key::P)) return Engine::debugBreak();
    // Below this, the scene instances are used. The break key stands above it and so works during
    // a change too.
    if (SceneManager::Instance()->IsChangingScene()) return;
    if (SceneManager::IsIn<GameScene>()) {
        ReadLevelHotkeys();
    } else if (SceneManager::IsIn<WorldScene>() && Input::wentDown(Key::Backspace) &&
               !PopupHost::IsOpen<CheatsPopup>()) {
        Cheat::LeaveScene();
        WorldScene::Instance()->ReloadScene();
    }
}

} // namespace Dunmere
