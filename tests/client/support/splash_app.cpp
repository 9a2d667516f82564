/*
 * Starts the game at the splash scene and gets it past Play, by way of a general wait that steps
 * the app until a condition holds.
 */
#include "client/support/splash_app.h"

#include "client/online/startup/splash_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/support/world_app.h"

#include <stdexcept>

namespace Dunmere {

bool runUntil(Engine::TestApp& app, const std::function<bool()>& condition, float seconds, float frame) {
    // The condition is asked before each frame, so one that holds already costs no step; the call
    // after the loop covers the last frame.
    for (float time = 0; time < seconds && !condition(); time += frame) app.step(frame);
    return condition();
}

bool splashOffersPlay() {
    const auto splash = Engine::find<SplashScene>();
    return splash && splash->OffersPlay() && !SceneManager::Instance()->IsChangingScene();
}

void pressPlayOnSplash(Engine::TestApp& app) {
    if (!runUntil(app, splashOffersPlay)) throw std::runtime_error("The splash scene offers no Play");
    app.step(); // a button takes touches once it has been laid out
    app.tap(onScreen(app.find("Cover/Front/Play")));
    // A tap that arrives ends the offer or starts a scene change, so an offer that still stands
    // means the button did not get it.
    if (splashOffersPlay()) throw std::runtime_error("Something lies over the splash scene's Play");
}

static GameOptions withoutWaiting(GameOptions options) {
    options.waitsForLogin = false;
    return options;
}

SplashApp::SplashApp(GameOptions options) : LevelApp(withoutWaiting(std::move(options))) { load("Splash"); }

} // namespace Dunmere
