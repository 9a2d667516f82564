#include "client/level/flows/radadedor_game_launcher.h"

#include "client/common.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/world_scene_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/flows/developer_level_flows.h"
#include "client/online/splash_scene.h"
#include "core/meta/config/level_packs.h"

using Dunmere::GameEvents::SceneStarted;
using Dunmere::GameEvents::WorldScene::WorldSceneOnStart;

void RadadedorGameLauncher::Launch(int levelNumber) {
    using namespace Core::GameShared;
    const auto launcher = Engine::make("Launcher");
    Engine::keep(launcher);
    const auto component = launcher->add<RadadedorGameLauncher>();
    component->m_levelId = LevelId::Make(LevelPackOrderId::Saga, levelNumber - 1);
    Kesmar::RunCoroutine(launcher, component->CoPressPlay());
}

Task RadadedorGameLauncher::CoPressPlay() {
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
    Signals::Register<::SceneStarted, &RadadedorGameLauncher::SceneStarted>(this);
}

void RadadedorGameLauncher::SceneStarted() {
    Signals::Unregister<::SceneStarted, &RadadedorGameLauncher::SceneStarted>(this);
    const int levelId = std::exchange(m_levelId, 0); // once: then the player's own game goes on
    if (levelId == 0 || !BuildInfo::HasCheats("To open any level")) return;
    const auto flow = std::make_shared<Dunmere::CheatLevelFlow>(levelId, std::nullopt);
    flow->StartNextLevel({}, Dunmere::Analytics::LevelEntryScreen::None, nullptr, nullptr, nullptr, false);
}
