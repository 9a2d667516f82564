#include "client/world/world_scene.h"

#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/level/level_state_manager.h"
#include "client/online/scene_manager.h"
#include "core/meta/level_packs.h"

namespace Dunmere {

void WorldScene::OnStart() {
    SceneView::OnStart();
    SceneLoaded();
}

void WorldScene::SceneStart() {
    using namespace Core::GameShared;
    const auto entry = GetSceneData<Data>();
    const auto levelData = std::make_shared<LevelEntryData>();
    for (const int number : {entry ? entry->nextLevel : 1, 1}) { // behind the last level the first one follows
        levelData->levelNumber = number;
        levelData->levelConfig =
            Player::Instance()->State().LoadLevel(LevelId::Make(LevelPackOrderId::Saga, number - 1));
        if (levelData->levelConfig) break;
    }
    levelData->sessionConfig.randomSeed = 1;

    const auto data = std::make_shared<GameScene::Data>();
    data->levelType = LevelType::Normal;
    data->levelData = levelData;
    SceneManager::LoadScene<GameScene>(data);
}

} // namespace Dunmere
