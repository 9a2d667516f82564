/*
 * Plays the guided first steps of a new player in a simulated app, by taps, back presses and frame
 * steps, and checks what is left on the screen, in the balance and in the preferences. A test
 * picks a tutorial group, sets the player's progress with standAfter, then waits for the guide's
 * face or finger before it touches anything, since a tap without that wait could come before the
 * step it is meant for. Preferences outlive the app object, so the constructor wipes them first.
 * Snapshots of the HUD from before a tutorial are compared with later ones to show that lifted
 * pieces went back.
 */
#include "client/data/player.h"
#include "client/framework/signals/world_scene_events.h"
#include "client/level/game_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/story/journal/journal_popup.h"
#include "client/support/reports.h"
#include "client/support/set_field.h"
#include "client/support/story_app.h"
#include "client/world/action_hotspot_hud.h"
#include "client/world/hud/meta_hud.h"
#include "client/world/rewards/reward_popup.h"
#include "client/world/world_scene.h"
#include "client/world/world_tutorials/ftue_manager.h"
#include "core/meta/meta_game_host.h"
#include "engine/device/preferences.h"
#include "engine/input/event_system.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

// A new player in a group of tutorials.
class GuidedApp : public StoryApp {
public:
    // Marks of finished tutorials lie in the global preferences, so those of an earlier test would
    // keep a tutorial from starting here. The group is set before a test calls standAfter.
    explicit GuidedApp(const std::string& group) {
        Engine::Preferences::removeAll();
        config().clientConfig.ftueConfig->ftueGroup = group;
    }

    // Tells whether the overlay object is active, not whether it can be seen: it may be active
    // with an alpha of 0.
    bool isDimmed() { return find("Guide/Overlay")->isActive(); }
    static bool isDone(const std::string& tutorial) { return Engine::Preferences::number("FTUE" + tutorial) > 0; }
    std::string milestones() const { return reports.of("ftue", {"ftue_description"}); }

    const Reports reports;

    // Looks before each step, for at most 1200 frames. It throws instead of returning null, so
    // callers use the result without a check.
    Ref<Engine::SceneObject> untilActive(std::string_view name) {
        for (int frame = 0; frame < 60 * 20; ++frame, step()) {
            if (const auto object = Engine::find(name)) return object;
        }
        throw std::runtime_error("Nothing shows: " + std::string(name));
    }
    // Presses where the guide's finger touches.
    void follow() {
        // The finger gets half a second before its place is read, because the tap goes to where it
        // stands at that moment. The step at the end lets the app take up the tap before the
        // caller looks for the next finger.
        const auto tip = untilActive("FingerTip");
        run(0.5f);
        tap(onScreen(tip));
        step();
    }
    void hearOut() {
        untilActive("Guide face");
        run(3);
        tap({667, 500});
    }
    // Waits for the popup, and after the tap runs on for 2.5 seconds so that callers can compare
    // balances at once.
    void claimGift() {
        tap(onScreen(waitFor<Highfold::RewardPopup>()->ClaimButton()->object()));
        run(2.5f);
    }

    // Everything that a step may lift, with its place.
    std::vector<std::string> places() {
        // Positions are kept in rounded hundredths, so that tiny float differences do not count:
        // 12.3401 and 12.344 both give 1234. The sibling index is included because a piece may
        // return to its place but not to its drawing order. A missing piece becomes "away" and can
        // be compared as well.
        std::vector<std::string> all;
        for (const char* path : {"HUD/Safe/Play", "HUD/Safe/Journal", "HUD/Safe/Bars/Stars", "Actions/Layer"}) {
            const auto rect = find(path) ? find(path)->get<Engine::UiRect>() : nullptr;
            all.push_back(
                !rect ? "away"
                      : testing::PrintToString(std::tuple(rect->siblingIndex(), std::lround(rect->position().x * 100),
                                                          std::lround(rect->position().y * 100), rect->size().x)));
        }
        return all;
    }
    // Gives what is just leaving 0.4 seconds to go before it looks.
    void expectLayerClear() {
        run(0.4f);
        EXPECT_FALSE(isDimmed());
        EXPECT_FALSE(Engine::find("Guide face"));
        EXPECT_FALSE(Engine::find("FingerTip"));
    }
};

TEST(WorldTutorials, LeadThroughTheFirstTwoActionsAndToPlay) {
    GuidedApp app("Default");
    app.standAfter(1, 1);
    // Taken while no tutorial runs, as the measure for both halves of the test.
    const auto places = app.places();
    EXPECT_FALSE(app.isDimmed());

    app.standAfter(1, 1, 2);
    const auto words = app.untilActive("Guide face")->getInChildren<Kesmar::UI::LocalizedSdfText>();
    app.run(3);
    // Neither the back button nor an answer to a different question may move the guide on, so the
    // text key must still be the welcome.
    app.pressBack();
    app.answer("Panel/Cancel"); // of another question
    app.run(1);
    EXPECT_EQ(words->LocalizationKey(), "GUIDE/welcome");
    app.hearOut();
    app.follow(); // the hotspot
    app.untilActive("FingerTip");
    // Back and a tap beside the finger must not end the step: the next follow still needs a finger
    // to press.
    app.pressBack();
    app.tap({300, 560});
    app.follow(); // the price
    app.untilSignal("WorldSceneReady");
    EXPECT_TRUE(app.isDone("FirstAction"));
    app.follow(); // Play
    EXPECT_EQ(app.places(), places);
    // Without a close button the player cannot leave the popup in the middle of the tutorial.
    EXPECT_FALSE(below(app.waitFor<LevelStartPopup>(), "Panel/Close")->isActive());
    app.follow();
    app.untilSignal("SceneStarted");
    EXPECT_TRUE(SceneManager::IsIn<GameScene>());
    // The order counts as well as the names, since the milestones are compared as one string.
    EXPECT_EQ(app.milestones(),
              "lady_welcome; first_hotspot_press; tap_hud_star_tutorial; tap_play_button; tap_play_level_start");
    // Otherwise the milestones of the first action would stand before those of the second in the
    // last comparison.
    app.reports.clear();

    app.standAfter(2, 1, 3);
    app.follow();
    app.follow();
    app.untilActive("Halo");
    app.hearOut();
    app.expectLayerClear();
    EXPECT_EQ(app.places(), places);
    EXPECT_FALSE(app.find<Highfold::ChapterProgressView>());
    // The single star given by standAfter has paid for the action.
    EXPECT_EQ(app.held(ConsumableType::Stars), 0);
    EXPECT_EQ(app.milestones(),
              "second_hotspot_press; tap_hud_stars_tutorial_no_lady; watched_cutscene; progress_lady_tutorial");
    // A real tap on the journal shows that no invisible layer still catches the input.
    tapAt(app, app.find<Highfold::JournalButton>(), "Body/Button");
    EXPECT_TRUE(PopupHost::IsOpen<Highfold::JournalPopup>());
}

TEST(WorldTutorials, LeadToTheNextLevelBackToTheWorldAndToTheGift) {
    GuidedApp app("Default");
    app.standAfter(3, 0, 3);
    // With no star in hand the second action cannot be played here, so it is marked as done before
    // the world is entered again.
    Highfold::FTUE::FTUETutorial::MarkAsDone("SecondAction");
    app.arrive();
    app.untilLevel();
    const auto third = app.win();
    for (int i = 0; i < 5; ++i) { // too early
        tapAt(app, third, "Stage/Next");
        app.pressBack();
    }
    app.follow();
    // The button must hang under its usual parent again after the guide has used it.
    EXPECT_TRUE(third->transform()->child("Stage/Next/Body/Button"));
    // Stops as soon as the popup counts as open, so the next check sees it before waitFor gives it
    // more time.
    ASSERT_TRUE(runUntil(app, [] { return PopupHost::IsOpen<LevelStartPopup>(); }));
    EXPECT_FALSE(below(PopupHost::Get<LevelStartPopup>(), "Panel/Close")->isActive()); // not for a frame
    app.waitFor<LevelStartPopup>();
    app.follow();

    app.untilLevel();
    const auto fourth = app.win();
    // After this win the button does not lead on to a level: it shows its tooltip, and the text
    // sends the player back to the world.
    tapAt(app, fourth, "Stage/Next");
    EXPECT_TRUE(below(fourth, "Stage/Next/Body/Tooltip")->isActive());
    EXPECT_EQ(textAt(fourth, "Stage/TapToContinue"), "Back to the case first. Tap anywhere.");
    app.follow();

    app.waitFor<Highfold::RewardPopup>();
    // The balance is read while the gift is unclaimed. Closing the popups must not lose it: on the
    // next arrival it is offered again and adds 200, so 1000 would become 1200.
    const auto coins = app.held(ConsumableType::Coins);
    PopupHost::CloseAll();
    app.arrive();
    app.claimGift();
    EXPECT_EQ(app.held(ConsumableType::Coins), coins + 200);
    EXPECT_EQ(app.find<Highfold::MetaHUD>()->Coin()->Value(), coins + 200);
    EXPECT_EQ(app.milestones(), "tap_play_next; start_level_play_next; return_main_screen; collect_end_rewards");

    // Wiping the preferences removes the local marks, yet no popup may come, so a claimed gift
    // cannot depend on those marks alone.
    Engine::Preferences::removeAll(); // another device
    app.arrive();
    EXPECT_TRUE(PopupHost::Empty());
}

TEST(WorldTutorials, ComeAgainUntilTheirActionIsWatched) {
    GuidedApp app("Default");
    app.standAfter(2, 1, 3);
    app.follow();
    // Leaves after the hotspot but before the price. The tutorial then starts over with its first
    // finger, and only the watched action keeps it from coming a third time.
    app.arrive();
    EXPECT_FALSE(app.isDone("SecondAction"));
    app.follow();
    app.follow();
    app.untilSignal("WorldSceneReady");
    app.arrive();
    app.expectLayerClear();
}

TEST(WorldTutorials, ATransparentDimmerGoesUnseen) {
    GuidedApp app("Default");
    app.standAfter(2, 1, 3);
    app.follow();
    app.follow();
    ASSERT_TRUE(app.isDimmed());
    const auto dimmer = app.find("Guide/Overlay")->get<Engine::Image>();
    // The alpha is read before each of 20 steps. The overlay is active at first though nobody can
    // see it, and must have been switched off by the end.
    for (int frame = 0; frame < 20; ++frame, app.step()) ASSERT_EQ(dimmer->colour().a, 0);
    EXPECT_FALSE(app.isDimmed());
}

TEST(WorldTutorials, LeaveNothingBehindWhenTheyCannotGoOn) {
    // The three numbers go to standAfter in this order; act then plays up to the point where the
    // tutorial has to give up.
    struct Case {
        const char* what;
        int after, stars, level;
        std::function<void(GuidedApp&)> act;
    };
    const Case cases[] = {
        {"no hotspot", 10, 1, 2,
         [](GuidedApp& app) {
             app.hearOut();
             app.run(4);
             EXPECT_TRUE(app.log().has(Engine::Log::Exception, "Missing hotspot"));
         }},
        {"the card is closed before it is locked", 1, 1, 2,
         [](GuidedApp& app) {
             app.hearOut();
             app.follow();
             app.pressBack();
             app.run(4);
         }},
        {"no star for the second action", 2, 0, 3, [](GuidedApp& app) { app.run(1); }},
        {"the price is too high", 3, 1, 3,
         [](GuidedApp& app) {
             // One star does not pay for this action. Opening and closing the start popup
             // afterwards shows that Play still works as usual.
             app.follow();
             app.follow();
             pressPlayInWorld(app);
             tapAt(app, app.waitFor<LevelStartPopup>(), "Panel/Close");
         }},
    };
    // One app serves all cases, so anything a case leaves behind would show up in the next one
    // too.
    GuidedApp app("Default");
    app.standAfter(1, 1);
    const auto places = app.places();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        app.standAfter(c.after, c.stars, c.level);
        c.act(app);
        app.expectLayerClear();
        EXPECT_EQ(app.places(), places);
        // Giving up must not count as done, or the tutorial would not be offered again.
        EXPECT_FALSE(app.isDone("FirstAction") || app.isDone("SecondAction"));
    }
    // Announces the same world once more, without a new standAfter: the tutorial that gave up last
    // must be able to start again.
    WorldScene::Instance()->OnWorldSceneReady();
    EXPECT_TRUE(app.isDimmed()) << "the next landing may start one again";
}

TEST(WorldTutorials, TooltipsStandAtThePlayButtons) {
    GuidedApp app("Tooltips");
    app.standAfter(1, 0, 2);
    const auto tooltip = app.find("HUD/Safe/Play/Body/Tooltip");
    // The tooltip gives way to the start popup and returns once that is closed; the 0.6 seconds
    // leave the popup time to go.
    EXPECT_TRUE(tooltip->isActive());
    const auto popup = app.openStartPopup();
    EXPECT_FALSE(tooltip->isActive());
    tapAt(app, popup, "Panel/Close");
    app.run(0.6f);
    EXPECT_TRUE(tooltip->isActive());

    app.standAfter(1, 0, 3);
    app.untilLevel();
    const auto won = app.win();
    app.run(0.2f);
    EXPECT_TRUE(below(won, "Stage/Next/Body/Tooltip")->isActive());
}

TEST(WorldTutorials, TheTooltipAtTheHotspotLeadsToTheGift) {
    GuidedApp app("Tooltips");
    app.standAfter(1, 1, 7);
    const auto places = app.places();
    const auto tooltip = app.untilActive("HotspotTip");
    const Vector3 hotspot = app.hotspot(2)->transform()->position();
    // The hotspot lies in the world and its tooltip on the screen, so the place is projected
    // through the cutscene camera and has to match to within one unit.
    const Vector2 expected(Highfold::CutsceneController::Instance()->CutsceneCamera()->worldToScreen(hotspot));
    EXPECT_LT((onScreen(tooltip) - expected).length(), 1);

    // The tooltip must not lie over the journal, but has to return when the journal closes.
    tapAt(app, app.find<Highfold::JournalButton>(), "Body/Button");
    EXPECT_FALSE(tooltip->isActive());
    tapAt(app, app.waitFor<Highfold::JournalPopup>(), "Panel/Close");
    EXPECT_TRUE(tooltip->isActive());

    app.tapHotspot(2);
    app.tapBuy();
    app.untilSignal("WorldSceneReady");
    app.run(1);
    EXPECT_TRUE(below(app.find<Highfold::ChapterProgressView>(), "Tooltip")->isActive());
    // The coin counter stays away while the progress tooltip is up; a tap on the screen then leads
    // to the gift.
    EXPECT_FALSE(app.find<Highfold::MetaHUD>()->Coin()->IsOnScreen());
    app.tap({667, 400});
    app.waitFor<Highfold::RewardPopup>();

    const auto coins = app.held(ConsumableType::Coins);
    PopupHost::CloseAll();
    app.arrive(); // the gift is still owed
    app.claimGift();
    app.expectLayerClear();
    EXPECT_EQ(app.held(ConsumableType::Coins), coins + 200);
    EXPECT_EQ(app.places(), places);
    EXPECT_TRUE(app.isDone("HotspotTooltip"));
}

TEST(WorldTutorials, TriggersNeedTheirDialogueAndTheirLine) {
    GuidedApp app("Default");
    app.standAfter(1, 0);
    const auto manager = app.find<Highfold::FTUE::FTUEManager>();
    EXPECT_EQ(manager->FindCutsceneTutorialTrigger("dialogue_3_1", 0),
              manager->FindCutsceneTutorialTriggerById("FirstLevel"));
    EXPECT_TRUE(manager->IsCutsceneTutorialTrigger("dialogue_3_1", 0));
    EXPECT_FALSE(manager->IsCutsceneTutorialTrigger("dialogue_3_1", 1) ||
                 manager->IsCutsceneTutorialTrigger("Dialogue_3_1", 0));
}

TEST(WorldTutorials, TheConfigurationChoosesTheGroup) {
    GuidedApp app("default");
    // Upper and lower case matter: "default" runs no tutorial and logs no missing group, while
    // "Default" dims the screen. The coin counter has to be on screen whichever group is set.
    for (const std::string group : {"default", "", "Default"}) {
        app.config().clientConfig.ftueConfig->ftueGroup = group;
        app.standAfter(1, 1, 2);
        app.run(2);
        EXPECT_EQ(app.find("Guide/Overlay")->isActive(), group == "Default");
        EXPECT_EQ(app.log().has(Engine::Log::Exception, "Missing ab test group"), group != "default");
        EXPECT_TRUE(app.find<Highfold::MetaHUD>()->Coin()->IsOnScreen());
    }
}

} // namespace
