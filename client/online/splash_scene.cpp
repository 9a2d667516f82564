#include "client/online/splash_scene.h"

#include "client/online/scene_manager.h"
#include "client/world/world_scene.h"

namespace Dunmere {

void SplashScene::OnStart() {
    SceneView::OnStart();
    SceneLoaded();
}

void SplashScene::SceneStart() { SceneManager::LoadScene<WorldScene>(); }

} // namespace Dunmere
