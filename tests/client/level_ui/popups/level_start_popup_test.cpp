/*
 * Opens the popup before a level and checks what it promises against what the level then does. The
 * path runs from the Play button through the energy check, and through the refill if there is
 * none, to the loading of the level. Signals and the session data tell whether it was loaded once
 * and with the chosen booster. Configuration and events are set before the popup opens, since it
 * is compared with them as it first appears. Other cases cover tags, a level that fails to load
 * and the cheat.
 */
#include "client/data/player.h"
#include "client/framework/platform/build_info.h"
#include "client/level/flows/developer_level_flows.h"
#include "client/level/game_scene.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/level_ui/popups/level_utils.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/support/career_app.h"
#include "client/world/hud/main_hud.h"
#include "client/world/world_scene.h"
#include "engine/drawing/scene/camera.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

TEST(LevelStartPopup, ShowsWhatTheLevelWillAskAndTakesTheChosenBoosterAlong) {
    CareerApp app;
    app.standBefore(22);
    const auto popup = app.openStartPopup();
    EXPECT_EQ(textAt(popup, "Panel/Title"), "Level 22");
    EXPECT_FALSE(below(popup, "Companion")->isActive());
    // The statuses are copied out while the popup is open, because they are compared after the
    // level has replaced it.
    std::vector<ObjectiveStatus> shown;
    for (const auto& item : popup->getAllInChildren<HudObjectiveItem>()) shown.push_back(item->Status());

    const auto boosters = popup->getAllInChildren<PreGameBoosterView>();
    ASSERT_EQ(boosters.size(), 3);
    const std::string chosen = boosters[1]->Id();
    app.tap(onScreen(boosters[1]->object()));
    // Two taps in a row must load a single level, which the count of signals below confirms.
    app.tapTwiceAtOnce("Panel/Play");
    app.untilLevel();

    EXPECT_EQ(std::ranges::count(app.signals(), "Ingame.LevelLoaded"), 1);
    const auto& taken = GameScene::Instance()->SceneData().levelData->entryResponse.sessionConfig.preGameBoosters;
    // Only the booster that was tapped goes along, not the other two on offer.
    ASSERT_EQ(taken.Count(), 1);
    EXPECT_EQ(taken[0].id, chosen);
    const auto asked = GameScene::Instance()->GameStateManager()->GetObjectiveStatus();
    ASSERT_EQ(int(shown.size()), asked.Count());
    // The level must ask for the same goals in the same order as the popup listed them.
    for (int i = 0; i < asked.Count(); ++i) {
        EXPECT_EQ(shown[std::size_t(i)].type, asked[i].type);
        EXPECT_EQ(shown[std::size_t(i)].target, asked[i].target);
    }
}

TEST(LevelStartPopup, SaysHowManyPointsAreWanted) {
    CareerApp app;
    app.standBefore("saga/jackpot");
    EXPECT_EQ(textAt(app.openStartPopup()->getInChildren<HudObjectiveItem>(), "ScoreText"), "5,500 points");
}

TEST(LevelStartPopup, ATagTellsWhatADifficultLevelPays) {
    // Without an event the tag shows coins alone. An event that does not pay for tags adds
    // nothing, and one that does adds its tokens. Level 15 without coins in the hard rewards has
    // no tag at all, even with such an event, and the extreme level shows its 50 although the hard
    // ones are set to 40. The ">" belongs to the comparison, so that 150 would not pass for 50.
    const struct {
        std::string level;
        std::optional<bool> eventPays; // none: no event
        std::int64_t hardCoins;
        std::string tag, coins, tokens;
    } cases[] = {
        {"saga/14", true, 50, "", "", ""},         {"saga/15", {}, 50, "Hard", ">50", ""},
        {"saga/15", false, 50, "Hard", ">50", ""}, {"saga/15", true, 50, "Hard", ">50", ">+2"},
        {"saga/15", true, 0, "", "", ""},          {"saga/30", true, 40, "Extreme", ">50", ">+4"},
    };
    CareerApp app;
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        app.config().economyConfig.levelRewardsHard = {{"Stars", 2}, {"Coins", each.hardCoins}};
        const auto event = app.startEvent(each.eventPays ? CareerApp::Stake::Tokens : CareerApp::Stake::Nothing);
        // Without a stake there is no event, and then eventPays is empty as well, so it is read
        // only behind this check.
        if (event) event->levelTag = *each.eventPays;
        app.standBefore(each.level);
        const auto popup = app.openStartPopup();
        EXPECT_EQ(below(popup, "Panel/Badge")->isActive(), bool(event));
        for (const std::string tag : {"Hard", "Extreme"}) {
            // An empty tag in the table matches neither name, so both must be hidden. The details
            // are read only on the one that shows.
            ASSERT_EQ(below(popup, "Panel/" + tag)->isActive(), tag == each.tag);
            if (tag != each.tag) continue;
            EXPECT_TRUE(textAt(popup, "Panel/" + tag + "/Coins").ends_with(each.coins));
            EXPECT_EQ(below(popup, "Panel/" + tag + "/Tokens")->isActive(), !each.tokens.empty());
            EXPECT_TRUE(textAt(popup, "Panel/" + tag + "/Tokens").ends_with(each.tokens));
        }
        app.answer("Panel/Close");
    }
}

TEST(LevelStartPopup, ARetryWithoutEnergyLeadsThroughTheRefill) {
    CareerApp app;
    // One energy is enough for the first attempt. Losing it leaves none for the retry.
    app.hold("Energy", 1);
    app.standBefore("saga/02");
    app.untilLevel();
    app.useUpMoves();
    app.answer("Panel/GiveUp");
    const auto retry = app.waitFor<LevelStartPopup>();
    EXPECT_EQ(textAt(retry, "Panel/Play/Text"), "Try again");

    app.tapTwiceAtOnce("Panel/Play");
    app.run(0.3f);
    // A press during the cheer must not open the refill early or a second time.
    app.answer("Panel/Play");
    app.run(0.4f);
    EXPECT_EQ(PopupHost::PopupCount(), 1) << "Maren cheers first";
    app.run(2);
    ASSERT_EQ(PopupHost::PopupCount(), 2);
    const std::int64_t coins = app.held("Coins");
    // The refill now lies above the retry. Taps at and around the place of the Play button meet
    // the refill instead, and must not hit its Buy button.
    for (const float y : {50.f, 0.f, -50.f}) { // who goes on clicking there buys nothing
        app.tap(onScreen(below(retry, "Panel/Play")) + Vector2(0, y));
        app.run(0.5f);
        ASSERT_EQ(app.held("Coins"), coins);
    }
    ASSERT_EQ(PopupHost::PopupCount(), 2);
    app.answer("Panel/Close");
    // Closing the refill has to end the pending press. If it were kept, the next press on Play
    // would do nothing.
    EXPECT_FALSE(retry->PlayPress);

    app.tapTwiceAtOnce("Panel/Play");
    app.waitFor<Highfold::OutOfEnergyPopup>();
    ASSERT_EQ(PopupHost::PopupCount(), 2);
    // The purchase goes on to the level by itself, with no further press on Play. The second
    // signal is that of the retry, after the one of the first attempt.
    app.answer("Panel/Buy");
    app.untilLevel();
    EXPECT_TRUE(PopupHost::Empty());
    EXPECT_EQ(std::ranges::count(app.signals(), "Ingame.LevelLoaded"), 2);
    EXPECT_EQ(GameScene::Instance()->SceneData().levelData->entryScreen, Analytics::LevelEntryScreen::LevelFailedRetry);
    EXPECT_EQ(app.held("Coins"), coins - 200);
    // The refill costs 200 coins and leaves the energy full, also after the level has been
    // entered.
    EXPECT_EQ(app.held("Energy"), Player::Instance()->GetMetaGame()->MaxEnergy());
}

TEST(LevelStartPopup, ALevelThatCannotBeLoadedCostsNothing) {
    CareerApp app;
    const std::int64_t energy = app.held("Energy");
    const auto hud = Highfold::MainHud::Instance();
    // The flow names a level that cannot be loaded. The popup stays usable and can be closed, the
    // coins are shown again, and no energy is taken.
    PopupHost::Show<LevelStartPopup>()->SetupLevelStart(
        WorldScene::Instance(), hud, std::make_shared<CheatLevelFlow>(LevelId::Make(1, 900), std::nullopt));
    app.run(0.5f);
    app.answer("Panel/Play");
    EXPECT_TRUE(app.log().has(Engine::Log::Exception, "Failed to load level"));
    app.answer("Panel/Close");
    app.run(1);
    EXPECT_TRUE(PopupHost::Empty());
    EXPECT_TRUE(hud->Coin()->IsOnScreen());
    EXPECT_EQ(app.held("Energy"), energy);
}

TEST(LevelStartPopup, OnlyADeveloperCompletesALevelFromIt) {
    for (const bool cheats : {false, true}) {
        CareerApp app;
        setCheats(cheats);
        // The method is called directly, since what counts is that it refuses without cheats: the
        // level stays 1 and the popup stays open.
        app.openStartPopup()->CheatComplete();
        app.run(2);
        EXPECT_EQ(Player::Instance()->CurrentLevelNumber(), cheats ? 2 : 1);
        EXPECT_EQ(PopupHost::Empty(), cheats);
    }
}

TEST(LevelUtils, NamesDifficultLevelsUnlessThatIsSwitchedOff) {
    using Difficulty = LevelUtils::LevelDifficulty;
    CareerApp app;
    // Tough is a difficulty of its own but has no tag, so the caller must be ready for an empty
    // result.
    EXPECT_EQ(LevelUtils::GetLevelDifficultyCustomPopupTag(Difficulty::Tough), std::nullopt);
    EXPECT_EQ(LevelUtils::GetLevelDifficultyCustomPopupTag(Difficulty::Hard), "hardLevel");
    EXPECT_EQ(LevelUtils::GetLevelDifficultyCustomPopupTag(Difficulty::Extreme), "extremeLevel");
    // The switch acts on what the interface is told: an extreme level is then shown as an average
    // one.
    app.config().clientConfig.levelTaggingEnabled = false;
    EXPECT_EQ(LevelUtils::GetLevelDifficultyForUI(Difficulty::Extreme), Difficulty::Average);
}
