#pragma once

#include "client/common.h"
#include "client/type_table.h"
#include "core/rules/gamelogic.h"
#include "core/rules/input_log.h"
#include "support/test_app.h"

#include <string>
#include <vector>

namespace Dunmere {

class GridObjectView;

// A game that is in a level, or on its way there.
class LevelApp : public Engine::TestApp {
public:
    explicit LevelApp(Engine::Drawing drawing = Engine::Drawing::Off, Vector2 screen = {1334, 750});

    void open(const std::string& level, int seed); // of content/levels/
    void open(std::shared_ptr<const LevelConfiguration> level, int seed, std::shared_ptr<InputLog> inputLogToRun = {});
    void untilReplayed(int commands);   // until the board shows what the last of them has come to
    void untilTurn(float seconds = 60); // until the player can move or the level is over, or fails
    bool isOver();
    Gamelogic& engine();
    static Vector2 on(Point cell);      // where it is on the screen
    std::vector<std::string> signals(); // in order, without "Dunmere.GameEvents."

    // At the player's turn. Fails for each tile and layer of the engine without exactly one view, at rest in its place
    // and in its layer and order; for other views; for what is left over of the playback; and for wrong counters.
    void expectBoardShowsEngine();

private:
    void expectInPlace(const GridObjectView& view);
};

} // namespace Dunmere
