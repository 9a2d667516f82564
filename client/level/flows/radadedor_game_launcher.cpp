#include "client/level/flows/radadedor_game_launcher.h"

#include "client/common.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/world_scene_events.h"
#include "client/level/flows/developer_level_flows.h"
#include "core/meta/config/level_packs.h"

using Dunmere::GameEvents::SceneStarted;
using Dunmere::GameEvents::WorldScene::WorldSceneOnStart;

void RadadedorGameLauncher::Launch(int levelNumber) {
    using namespace Core::GameShared;
    const auto launcher = Engine::make("Launcher");
    Engine::keep(launcher);
    launcher->add<RadadedorGameLauncher>()->m_levelId = LevelId::Make(LevelPackOrderId::Saga, levelNumber - 1);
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
