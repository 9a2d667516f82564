/*
 * Feeds the objective, score and move counters of a running level and reads their texts, scales
 * and colours after set stretches of time, so the checks depend on the pace of the animations as
 * well as on the numbers. The last test plays a level to its win instead: enterAsNextLevel starts
 * it with a flow that pays, and what the coin counter showed is compared with what the player
 * gained.
 */
#include "client/framework/signals/ingame_events.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/sequential_level_flow.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/hud/hud_app.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/level_ui/hud/level_objectives_banner.h"
#include "client/level_ui/hud/score_label.h"
#include "client/level_ui/popups/level_completed_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/support/world_app.h"
#include "engine/drawing/particles/particle_system.h"

#include <gtest/gtest.h>
#include <optional>

using namespace Dunmere;

// Each row is what one counter of twelve gets next, and how it answers.
TEST(Counters, CountDownAndTickOffOnce) {
    HudApp app;
    app.enter(HudApp::plainLevel());
    const auto list = HudObjectiveList::Instance();
    // This replaces the objectives of the level by a single one, so index 0 is the red counter and
    // index 1 gives nothing.
    list->SetObjectives({ObjectiveStatus{{.target = 12}, ObjectiveType::Red}}, true); // the first update is silent
    const auto item = list->GetObjectiveItem(0);
    EXPECT_FALSE(list->GetObjectiveItem(1));
    app.run(0.05f);
    EXPECT_EQ(item->transform()->localScale().x, 1);

    // The label shows target less collected: 5 of 12 leaves "7". A lower 3 afterwards is stale and
    // changes nothing, 11 leaves "1", and both 12 and 14 show the tick, so overshooting never
    // gives a negative number.
    const struct {
        int collected;
        std::string shown; // empty: the tick
        bool bounces;
    } updates[] = {{5, "7", true}, {3, "7", false}, {11, "1", true}, {12, "", true}, {14, "", true}};
    for (const auto& [collected, shown, bounces] : updates) {
        SCOPED_TRACE(collected);
        Signals::Fire<GameEvents::Ingame::ObjectiveUpdated>(ObjectiveType::Red, collected, 12);
        // After 0.08 seconds a bounce is still under way and the scale above 1. The 0.3 seconds at
        // the end of the pass let it settle, or the next row would see the bounce of this one.
        app.run(0.08f);
        EXPECT_EQ(item->transform()->localScale().x > 1, bounces);
        const auto label = below(item, "Group/Panel/Target")->get<Engine::SdfText>();
        EXPECT_EQ(label->enabled() ? label->text() : "", shown);
        EXPECT_EQ(below(item, "Group/Panel/Tick")->isActive(), shown.empty());
        app.run(0.3f);
    }
    // Two rows reach the target, 12 and 14, yet a single particle system may have been added.
    EXPECT_EQ(item->getAllInChildren<Engine::ParticleSystem>().size(), 1u); // one completion
}

TEST(Counters, TheScoreGoesFromItsLabelToItsCounterAndStandsOnTheBanner) {
    HudApp app;
    const auto level = HudApp::plainLevel();
    level->objectives = {{.type = ObjectiveType::Score, .target = 5000}, {.type = ObjectiveType::Red, .target = 20}};
    app.open(level, 1);
    while (!app.find<LevelObjectivesBanner>()) app.step();
    // The banner exists before its contents are ready to be read, hence the extra half second.
    app.run(0.5f);
    const auto banner = app.find<LevelObjectivesBanner>();
    const auto shown = banner->getAllInChildren<HudObjectiveItem>();
    EXPECT_EQ(textAt(shown.at(0), "ScoreText"), "5,000 points");
    EXPECT_EQ(textAt(shown.at(1), "Group/Panel/Target"), "20");
    EXPECT_EQ(shown.at(1)->get<Engine::UiRect>()->size().x, 2 * 168); // all cells are as wide as the widest item
    EXPECT_EQ(textAt(banner, "Strip/Moves"), "Moves: 20");

    app.untilBannerHasGone();
    // Points that are not positive are ignored: adding 0 and -5 to 1,234 would give 1,229, but the
    // label and the counter keep 1,234.
    for (const int points : {1234, 0, -5}) app.find<ScoreLabel>()->AddScore(points);
    EXPECT_EQ(app.text("Left/Score/Text"), "1,234");
    const auto counter = HudObjectiveList::Instance()->GetObjectiveItem(ObjectiveType::Score);
    EXPECT_EQ(textAt(counter, "Group/Panel/Status"), "1,234 / 5,000");
}

TEST(Counters, BoughtMovesCountUpToWhatIsLeftByThen) {
    namespace Ingame = GameEvents::Ingame;
    HudApp app;
    app.enter(HudApp::plainLevel());
    const auto number = app.hud("Left/Moves/Text")->get<Engine::SdfText>();
    const Engine::Colour normal = number->colour();
    // Running out of moves changes the colour of the number; the end of the test expects the
    // normal one back.
    Signals::Fire<Ingame::MovesUpdated>(0);
    EXPECT_FALSE(number->colour() == normal);

    // The purchase is told first and the new number of moves 0.3 seconds later, so the counter has
    // to wait at 0 for its goal.
    Signals::Fire<Ingame::MovesPurchased>();
    app.run(0.3f);
    Signals::Fire<Ingame::MovesUpdated>(5);
    std::string seen;
    for (int frame = 0; frame < 90; ++frame, app.step()) {
        // A text is added only when it differs from the last one, so seen lists the values and not
        // the frames. This relies on single digits.
        if (!seen.ends_with(number->text())) seen += number->text();
        // A move is used just as the count arrives at 5. The number must then go to 4 and stay
        // there, which gives "0123454", instead of holding on to the 5.
        if (seen == "012345") Signals::Fire<Ingame::MovesUpdated>(4);
    }
    EXPECT_EQ(seen, "0123454");
    EXPECT_TRUE(number->colour() == normal);
    EXPECT_EQ(number->transform()->localScale().x, 1);
}

// With the flow of the saga, which pays.
static void enterAsNextLevel(HudApp& app, std::shared_ptr<const LevelConfiguration> level) {
    HudApp::reachLevel(6);
    const auto flow = std::make_shared<Highfold::RadadedorLevelFlow>(Player::Instance());
    const auto data = std::make_shared<GameScene::Data>();
    data->levelType = LevelType::Normal;
    data->levelData = std::make_shared<LevelEntryData>();
    data->levelData->levelFlow = flow;
    // The given level is put into the entry response, in the place where the scene looks for the
    // level to play.
    data->levelData->entryResponse.levelConfig = std::move(level);
    // The same seed for each entry keeps the payouts of the passes comparable.
    data->levelData->entryResponse.sessionConfig.randomSeed = 1;
    // The meta game has to know of the entry before the scene loads, as the win is settled through
    // the flow.
    Player::Instance()->GetMetaGame()->EnterLevel(*flow, {});
    SceneManager::LoadScene<GameScene>(data);
    app.untilBannerHasGone();
}

TEST(Counters, AWinPaysWhatTheCoinCounterShowsAlsoWhenItIsSkipped) {
    // It outlives the passes on purpose. The first one, which skips nothing, reads the amount from
    // the counter, and the four that skip must pay exactly the same.
    std::int64_t counted = 0;
    for (const std::optional<float> skipAfter : {std::optional<float>(), {0.f}, {0.7f}, {2.f}, {3.5f}}) {
        SCOPED_TRACE(skipAfter.value_or(-1));
        HudApp app;
        const auto level = HudApp::plainLevel();
        level->difficulty = int(Core::GameShared::LevelDifficulty::Hard); // without a label it pays no more
        level->turns = 8;
        // The three green ones that makeMove gathers meet this target, so the level is won with
        // its first move and 7 of the 8 turns are left over.
        level->objectives = {{.type = ObjectiveType::Green, .target = 3}};
        enterAsNextLevel(app, level);
        // Taken after the entry, so that the difference below holds nothing but the win.
        const std::int64_t before = WorldApp::held(ConsumableType::Coins);
        app.makeMove();
        const auto hint = app.find("HUD/TapToSkip");
        for (int frame = 0; frame < 600 && !hint->isActive(); ++frame) app.step();
        ASSERT_TRUE(hint->isActive());
        if (skipAfter) {
            app.run(*skipAfter);
            ASSERT_TRUE(hint->isActive());
            app.tap({667, 375});
            EXPECT_TRUE(GameScene::Instance()->HasSkippedLevelComplete());
        }
        for (int frame = 0; frame < 60 * 60 && !Kesmar::UI::PopupHost::IsOpen<LevelCompletedPopup>(); ++frame) {
            app.step();
            const auto coins = app.hud("Left/Objectives")->getInChildren<HudObjectiveItem>();
            // The item is read in each frame while it acts as a counter, so the last value kept is
            // the final one.
            if (!skipAfter && coins && coins->Mode() == HudObjectiveItem::ModeType::Counter) {
                counted = std::stoll(textAt(coins, "Group/Panel/Target"));
            }
        }
        EXPECT_TRUE(Kesmar::UI::PopupHost::IsOpen<LevelCompletedPopup>());
        EXPECT_FALSE(hint->isActive());
        EXPECT_GT(counted, 0);
        EXPECT_EQ(WorldApp::held(ConsumableType::Coins) - before, counted);
    }
}
