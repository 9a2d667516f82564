/*
 * Counts its openings, waits for the player login and then loads the world; when a session
 * restarts, it tells the player so and counts nothing.
 */
#include "client/online/splash_scene.h"

#include "client/data/player.h"
#include "client/online/scene_manager.h"
#include "client/online/startup/player_login_system.h"
#include "client/world/world_scene.h"
#include "core/meta/bounded_math.h"

namespace Dunmere {

void SplashScene::OnAwake() {
    SceneView::OnAwake();
    const auto data = GetSceneData<Data>();
    if (data && data->restartSession) return Player::Instance()->SessionRestarted();
    std::int32_t& openings = Player::Instance()->LocalData().splashScreenOpened;
    openings = Core::GameShared::BoundedSum(openings, 1);
}

void SplashScene::OnStart() {
    SceneView::OnStart();
    SceneLoaded();
}

void SplashScene::SceneStart() {
    // Without a PlayerLoginSystem instance WhenFinished registers nothing, and the scene does not
    // go on.
    PlayerLoginSystem::WhenFinished(Base::Callback<void()>::of<&SplashScene::PlayerLoggedIn>(this));
}

void SplashScene::PlayerLoggedIn() { SceneManager::LoadScene<WorldScene>(); }

} // namespace Dunmere
