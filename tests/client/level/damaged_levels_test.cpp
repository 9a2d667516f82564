/*
 * Plays randomly damaged copies of the shipped level files, first with a bot on the bare rules and
 * then on the client's board. A copy that throws while it is read or played, or that the bot fails
 * within five turns, is dropped before the board sees it. The others open one after another in a
 * single app and take up to four suggested moves, and after each move the board has to come back
 * to a turn.
 */
#include "base/fields.h"
#include "client/board_view/grid_view.h"
#include "client/common.h"
#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level/level_state_manager.h"
#include "client/playback/game_action_handler.h"
#include "client/support/level_app.h"
#include "content.h"
#include "core/board/config/level_configuration.h"
#include "core/rules/bot/level_play.h"
#include "damage.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Dunmere;

// What the rules refuse or cannot play is tested there. LONG_TESTS=1 tries some thousand.
static bool isPlayedByRules(const std::shared_ptr<const LevelConfiguration>& level) {
    using namespace Core::GameShared;
    LevelPlay play(
        {.sessionConfig = {.randomSeed = 1}, .levelConfig = level, .masterConfig = Player::Instance()->MasterConfig()});
    Tessik bot({}, Tessik::PurchaseOnceBehaviour(), 1);
    bot.Init(&play.Engine());
    for (int turn = 0; turn < 5 && !bot.IsDone(); ++turn) bot.Step(true);
    return !play.Engine().IsLevelFailed();
}

// Compares the address of the configuration, so a scene still left from the round before does not
// count as this level's turn.
static bool hasTurnAt(const LevelConfiguration& level) {
    const auto scene = GameScene::Instance();
    if (!scene || scene->SceneData().levelData->entryResponse.levelConfig.get() != &level) return false;
    return scene->GameStateManager()->Initialized() && !scene->IsInputLocked() &&
           !scene->GameActionHandler()->IsBusy() && !scene->GridView()->IsTweeningObjectives();
}

// A level from the server or from the editor may ask for what no level of the game does. The board must go on.
TEST(DamagedLevels, DoNotStopTheBoard) {
    std::vector<std::string> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/levels")) {
        if (file.path().extension() == ".json" && file.path().filename() != "order.json") files.push_back(file.path());
    }
    // Directory iteration has no fixed order; sorting lets the same random numbers pick the same
    // files.
    std::sort(files.begin(), files.end());

    LevelApp app;
    std::mt19937 random = DamageRandom();
    int played = 0;
    for (int rounds = DamageRounds(200, 20'000); rounds > 0 && !HasFailure(); --rounds) {
        const std::string text = DamagedJson(Content::ReadFile("../" + files[random() % files.size()]), random);
        const auto level = std::make_shared<LevelConfiguration>();
        try {
            *level = Base::fromJson<LevelConfiguration>(text);
            // Bot and board share this object, so both play without forced moves.
            for (auto& board : level->subGrids) board.forcedMoves.Clear();
            if (!isPlayedByRules(level)) continue;
        } catch (const std::exception&) {
            continue;
        }
        ++played;
        app.open(level, 1);
        for (int turn = 0; turn < 4; ++turn) {
            // Waits 3600 frames at most, so a board that hangs ends in the assertion below, which
            // prints the damaged text, and not in an endless loop.
            for (int frame = 0; frame < 60 * 60 && !hasTurnAt(*level); ++frame) app.step();
            if (app.isOver()) break;
            ASSERT_TRUE(hasTurnAt(*level)) << text;
            const auto move = app.engine().GetSuggestedMove(false);
            if (!move) break;
            GameScene::Instance()->GameStateManager()->Move(move->source, move->target);
            app.run(0.2f);
        }
        Kesmar::UI::PopupHost::CloseAll();
        app.log().clear(); // it may well complain
    }
    // Without this the test would pass even if the rules had dropped every copy.
    EXPECT_GT(played, 0);
}
