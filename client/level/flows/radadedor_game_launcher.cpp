/*
 * Takes a developer from the title screen straight into a chosen level. Launch checks the level
 * and makes an object that presses Play until the world scene has started; the start signal then
 * opens the level and, if there is an input log, begins its replay. m_levelId is the shared
 * switch: zero means that nothing is left to open, which stops the pressing and makes later
 * signals harmless.
 */
#include "client/level/flows/radadedor_game_launcher.h"

#include "client/common.h"
#include "client/data/cache/file_cache.h"
#include "client/devtools/cheats/cheats_level_select_popup.h"
#include "client/devtools/cheats/input_runner.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/world_scene_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/game_scene.h"
#include "client/online/startup/splash_scene.h"
#include "client/scenes/scene_manager.h"
#include "core/meta/config/level_packs.h"

#include <stdexcept>
#include <string>

using Dunmere::GameEvents::SceneStarted;
using Dunmere::GameEvents::WorldScene::WorldSceneOnStart;

void RadadedorGameLauncher::Launch(int levelNumber, std::string inputLog) {
    using namespace Core::GameShared;
    // Level numbers count from 1 and the index in the pack from 0, so level 12 is made from 11.
    const int levelId = LevelId::Make(LevelPackOrderId::Saga, levelNumber - 1);
    if (!Dunmere::FileCache::GetLevelPath(levelId)) {
        throw std::runtime_error("There is no level " + std::to_string(levelNumber));
    }
    const auto launcher = Engine::make("Launcher");
    // The object has to outlast the title screen and the world, since the replay still runs on it
    // in the level.
    Engine::keep(launcher);
    const auto component = launcher->add<RadadedorGameLauncher>();
    component->m_levelId = levelId;
    component->m_inputLog = std::move(inputLog);
    Kesmar::RunCoroutine(launcher, component->CoPressPlay());
}

Task RadadedorGameLauncher::CoPressPlay() {
    // Looks again on every round, as the title screen may not exist yet or may not offer Play.
    // SceneStarted ends the loop by setting the id to zero.
    while (m_levelId != 0) {
        const auto splash = Engine::find<Dunmere::SplashScene>();
        if (splash && splash->OffersPlay()) splash->PlayButtonClicked();
        co_yield nullptr;
    }
}

void RadadedorGameLauncher::wake() {
    Signals::Register<WorldSceneOnStart, &RadadedorGameLauncher::WorldSceneStarts>(this);
}

void RadadedorGameLauncher::WorldSceneStarts() {
    // Listens only from here on, so that a scene which starts before the world cannot use up the
    // level.
    Signals::Register<::SceneStarted, &RadadedorGameLauncher::SceneStarted>(this);
}

void RadadedorGameLauncher::SceneStarted() {
    // Coming back to the world registers this again; the zero id then makes it return without
    // opening anything.
    Signals::Unregister<::SceneStarted, &RadadedorGameLauncher::SceneStarted>(this);
    const int levelId = std::exchange(m_levelId, 0); // once: then the player's own game goes on
    if (levelId == 0) return;
    Dunmere::CheatsLevelSelectPopup::StartLevel(levelId);
    if (!m_inputLog.empty()) Kesmar::RunCoroutine(object(), CoReplay());
}

Task RadadedorGameLauncher::CoReplay() {
    while (!Dunmere::GameScene::Instance() || Dunmere::SceneManager::Instance()->IsChangingScene()) co_yield nullptr;
    const auto runner = object()->add<Dunmere::InputRunner>();
    runner->inputJson = m_inputLog;
    runner->Run();
}
