#include "client/online/splash_scene.h"

#include "client/framework/audio/audio_utils.h"
#include "client/online/scene_manager.h"
#include "client/world/world_scene.h"

namespace Dunmere {

void SplashScene::OnStart() {
    SceneView::OnStart();
    SceneLoaded();
}

void SplashScene::SceneStart() {
    AudioUtils::Instance()->UpdateVolumes(); // the buses have just been opened, whatever the player chose
    SceneManager::LoadScene<WorldScene>();
}

} // namespace Dunmere
