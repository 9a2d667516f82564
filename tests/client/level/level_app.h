#pragma once

#include "client/types.h"
#include "core/rules/gamelogic.h"
#include "support/test_app.h"

#include <string>
#include <vector>

namespace Dunmere {

// The game from its first scene on.
class LevelApp : public Engine::TestApp {
public:
    explicit LevelApp(Engine::Drawing drawing = Engine::Drawing::Off, Engine::Vector2 screen = {1334, 750});

    void untilTurn(float seconds = 30); // until the player can move, or fails
    Core::GameShared::Gamelogic& engine();
    std::vector<std::string> signals(); // in order, without "Dunmere.GameEvents."

    // Fails for each tile and layer of the engine without exactly one view at rest in its place, and for other views.
    void expectBoardShowsEngine();
};

} // namespace Dunmere
