/*
 * Feeds booster chains to the action handler by hand, as nested reports, and watches on the real
 * board views when each booster goes off and each tile leaves. The fixture opens a fixed board,
 * Report writes a chain as actions and starts them, and Watch steps the playback to its end and
 * returns the step in which each cell was first seen to go. The engine makes no move here, so its
 * grid serves to look up the ids of the tiles.
 */
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/level/game_scene.h"
#include "client/level_ui/hud/pre_game_booster_activation.h"
#include "client/playback/game_action_handler.h"
#include "client/support/level_app.h"
#include "client/support/text_level.h"
#include "core/board/config/tile_descriptor.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"

#include <algorithm>
#include <functional>
#include <gtest/gtest.h>
#include <map>

using namespace Core::GameShared;
using namespace Dunmere;

namespace {

// What a booster does in one step of a chain.
struct Step {
    // Cells are {x, y} with y counted from the bottom row, so {2, 3} is the '-' in "PO-R*BOR".
    Point booster;
    int step;
    std::vector<Point> hits;
};

struct Chain {
    const char* name;
    BoosterType type;
    std::vector<Step> steps;
    std::map<std::string, int> expected; // the step in which a booster goes off, or a tile is collected
};

// The board as a chain finds it: which boosters go off and which tiles go, and when.
//     6  RGBPORGB
//     5  GBPORGBP
//     4  BPORGBPO
//     3  PO-R*BOR
//     2  ORG@B%RG
//     1  RGBPORGB
//     0  GBPORGBP
const std::vector<std::string> Board = {"RGBPORGB", "GBPORGBP", "BPORGBPO", "PO-R*BOR",
                                        "ORG@B%RG", "RGBPORGB", "GBPORGBP"};

// The expected steps are those of the screen and can differ from the reported ones. The plane goes
// off in step 2, so the hit reported for step 7 shows in 2 + 4 = 6, and the one at the end of its
// flight in 2 + 16 = 18.
const Chain Chains[] = {
    {"One booster, with a pause between two of its steps",
     BoosterType::LineCleaner,
     {{{2, 3}, 0, {{1, 3}, {3, 3}}}, {{2, 3}, 4, {{0, 3}}}},
     {{"(2, 3)", 0}, {"(1, 3)", 0}, {"(3, 3)", 0}, {"(0, 3)", 4}}},
    {"It sets off another one",
     BoosterType::LineCleaner,
     {{{2, 3}, 0, {{3, 3}}}, {{4, 3}, 6, {{4, 4}}}, {{4, 3}, 7, {{4, 5}}}},
     {{"(2, 3)", 0}, {"(3, 3)", 0}, {"(4, 3)", 6}, {"(4, 4)", 6}, {"(4, 5)", 7}}},
    {"Bolts strike together, 20 steps later; only what is hit in the second step goes at once",
     BoosterType::Lightning,
     {{{3, 2}, 0, {{0, 0}}}, {{3, 2}, 1, {{3, 1}}}, {{3, 2}, 20, {{7, 6}}}},
     {{"(3, 2)", 0}, {"(3, 1)", 0}, {"(0, 0)", 20}, {"(7, 6)", 20}}},
    {"A plane bursts where it stands, 4 steps later, and flies for 16",
     BoosterType::Butterfly,
     {{{5, 2}, 2, {}}, {{5, 2}, 3, {{5, 1}}}, {{5, 2}, 7, {{5, 3}}}, {{5, 2}, 18, {{0, 6}}}},
     {{"(5, 2)", 2}, {"(5, 1)", 2}, {"(5, 3)", 6}, {"(0, 6)", 18}}},
};

class BoosterChains : public testing::Test {
protected:
    BoosterChains() {
        app.open(textLevel(Board), 1);
        app.untilTurn();
    }
    GameActionHandler& Handler() { return *GameScene::Instance()->GameActionHandler(); }
    int IdAt(Point cell) { return app.engine().GetGridCopy()->Get(cell.x, cell.y)->Tile()->Id(); }

    // As the engine would report it. The booster leaves in its last step.
    void Report(BoosterType type, const std::vector<Step>& steps, std::function<int(Point)> boosterId) {
        // Each call up to the matching EndAction opens a level of nesting: the chain holds steps,
        // a step holds hits, and a hit holds the tile it collects. The actions run only after the
        // outermost one is closed.
        Handler().BoosterChain(type, BoosterCombinations::None);
        for (const Step& step : steps) {
            const int id = boosterId(step.booster);
            Handler().BoosterStep(id, step.step);
            for (const Point hit : step.hits) {
                Handler().BoosterHit(id, type, hit);
                Handler().TileCollected(IdAt(hit), 0, 0);
                Handler().EndAction();
                Handler().EndAction();
            }
            // True for all when no later step belongs to the same booster; the addresses give the
            // order, as the steps lie in one vector. In the first chain (2, 3) has steps 0 and 4
            // and leaves in 4, while in the second it leaves in step 0, since the later ones
            // belong to (4, 3).
            const auto isLast = [&](const Step& other) { return other.booster != step.booster || &other <= &step; };
            if (std::all_of(steps.begin(), steps.end(), isLast)) {
                Handler().TileCollected(id, 0, 0);
                Handler().EndAction();
            }
            Handler().EndAction();
        }
        Handler().EndAction();
        Handler().RunActions();
    }

    // Two frames a step. A booster that goes off takes over the removal of its view.
    std::map<std::string, int> Watch() {
        const auto board = GameScene::Instance()->GridView();
        std::map<std::string, Ref<TileView>> views;
        // The views are gathered before the playback and held by reference, so each can still be
        // asked after it has left its cell.
        for (const auto& view : board->GetGridObjectViews<TileView>()) views[view->Position().ToString()] = view;
        std::map<std::string, int> happened;
        constexpr int Opening = 3; // frames before a playback begins
        for (int frame = -Opening; Handler().IsBusy(); ++frame) {
            for (const auto& [cell, view] : views) {
                // A view stays collected, but emplace keeps the first entry. Frames 1 and 2 count
                // as step 1, frames 3 and 4 as step 2, and the frames of the opening up to 0 give
                // step 0.
                if (view->IsCollected() || view->DisposedManually()) happened.emplace(cell, (frame + 1) / 2);
            }
            // Slightly more than half a step, so two frames always reach the next step in spite of
            // rounding.
            app.step(board->BoosterStepDuration() * 0.501f);
        }
        return happened;
    }

    LevelApp app;
};

} // namespace

TEST_F(BoosterChains, PlayOnTimelinesOfTheirOwn) {
    for (const Chain& chain : Chains) {
        SCOPED_TRACE(chain.name);
        Report(chain.type, chain.steps, [this](Point cell) { return IdAt(cell); });
        EXPECT_TRUE(Handler().HasUpcomingBoosterHits());
        const auto happened = Watch();
        EXPECT_EQ(happened, chain.expected);
        EXPECT_FALSE(Handler().HasUpcomingBoosterHits());
        Handler().LogLeasedActions(); // an error for each that has not come back

        // The chain has removed views that the next one needs, so the board is opened anew.
        app.open(textLevel(Board), 1);
        app.untilTurn();
    }
}

// The hits are the engine's word: they count, whatever the screen shows.
TEST_F(BoosterChains, PlayWithoutAView) {
    // No view has this id, so the booster itself cannot be shown while its two hits can.
    Report(BoosterType::Bomb, {{{4, 3}, 0, {{4, 4}, {4, 2}}}}, [](Point) { return 100000; });
    const auto happened = Watch();
    EXPECT_TRUE(happened.contains("(4, 4)") && happened.contains("(4, 2)"));
    EXPECT_FALSE(Handler().HasUpcomingBoosterHits());
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Booster view missing: 100000"));
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Missing tile view: 100000")); // it cannot leave either
    Handler().LogLeasedActions();
}

TEST_F(BoosterChains, BeginWithWhatThePlayerBrings) {
    const auto bomb = std::make_shared<GroupedTileType>(TileType::BoosterBomb);
    Handler().PreGameBoosterCreated("PreGameBoosterRocketBomb");
    // The tile in the cell is disposed of before the bomb is created there, both inside the action
    // of the booster the player brought.
    Handler().GridObjectDisposed(IdAt({6, 6}));
    Handler().EndAction();
    Handler().TileCreated(5000, bomb, TileType::None, MatchGroup::None, 1, {6, 6}, 1, 0, false);
    Handler().EndAction();
    Handler().EndAction();
    Handler().RunActions();
    app.run(1);
    const auto board = GameScene::Instance()->GridView();
    EXPECT_TRUE(app.find<PreGameBoosterActivation>()); // it shows what comes
    EXPECT_FALSE(board->GridObjectExists(5000));
    // Called only to play everything to its end; the steps are of no interest here.
    Watch();
    EXPECT_FALSE(app.find<PreGameBoosterActivation>());
    EXPECT_TRUE(board->GridObjectExists(5000));
}
