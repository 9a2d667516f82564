#pragma once

#include "client/common.h"
#include "client/type_table.h"
#include "client/world/level_tutorials/ftue_data.h"
#include "core/rules/gamelogic.h"
#include "core/rules/input_log.h"
#include "support/test_app.h"

#include <string>
#include <vector>

class TestServer;

namespace Dunmere {

class GridObjectView;

// How a test starts the game.
struct GameOptions {
    Engine::Drawing drawing = Engine::Drawing::Off;
    Vector2 screen = {1334, 750};
    bool isTaught = false; // lessons and guide come as they do for a player
    bool hasStory = false; // it begins with the intro; without it the world shows the map
    std::string data = {}; // a `TestFolder`, for a second run on what the first has left; none: one for this run alone
    double secondsLater = 0;      // than the date at which runs begin
    bool waitsForLogin = true;    // false: nothing has woken up yet
    TestServer* server = nullptr; // none: the environment is Offline
    bool acceptsTerms = true;     // without showing them
    bool getsMail = false;        // true: the server's letters come, from level 8 on
    bool hasCheats = true;        // false: the build settings of a player
    bool showsCheats = false;     // their buttons, hotkeys and console
};

void setCheats(bool hasCheats); // in the build settings of this run

// Steps until the player login has finished. Before that there is no meta game.
void untilLoggedIn(Engine::TestApp& app);

// A game that is in a level, or on its way there. Its player needs no lessons and no story, unless the test asks for
// them.
class LevelApp : public Engine::TestApp {
public:
    explicit LevelApp(Engine::Drawing drawing = Engine::Drawing::Off, Vector2 screen = {1334, 750});
    explicit LevelApp(const GameOptions& options);

    void teachLessons();                    // before the first level or start popup; see `followLesson`
    void tellStory() { m_hasStory = true; } // before the world opens; see `StoryReader`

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
    void leaveOutLessons();
    void leaveOutStory();
    bool isLeftOut(const LevelConfiguration& level) const; // its lessons are, and with them its scripted moves
    void expectInPlace(const GridObjectView& view);

    std::vector<FTUEData::FTUEConfig> m_lessonsLeftOut;
    bool m_hasStory;
};

} // namespace Dunmere
