#pragma once

#include "client/support/level_app.h"

#include <functional>

namespace Dunmere {

// Steps until the condition holds, or until that many seconds have passed; tells whether it holds.
bool runUntil(Engine::TestApp& app, const std::function<bool()>& condition, float seconds = 30, float frame = 1 / 60.f);

bool splashOffersPlay();
void pressPlayOnSplash(Engine::TestApp& app); // waits for the button, and throws when it does not come

// A game that has just been started, as the program starts it: the splash scene has woken up, and no answer has come.
class SplashApp : public LevelApp {
public:
    explicit SplashApp(GameOptions options = {});
};

} // namespace Dunmere
