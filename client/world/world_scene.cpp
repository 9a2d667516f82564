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
    const int level = LevelId::Make(LevelPackOrderId::Saga, 0);
    const auto levelData = std::make_shared<LevelEntryData>();
    levelData->levelConfig = Player::Instance()->State().LoadLevel(level);
    levelData->sessionConfig.randomSeed = 1;

    const auto data = std::make_shared<GameScene::Data>();
    data->levelType = LevelType::Normal;
    data->levelData = levelData;
    SceneManager::LoadScene<GameScene>(data);
}

} // namespace Dunmere
