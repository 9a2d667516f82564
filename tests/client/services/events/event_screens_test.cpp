/*
 * Plays the screens of an event in a running app: its badge, its popup, the payment of tiers when
 * the player lands in the world, and the toast inside a level. Most tests build on EventWorld and
 * change the shared event object in place, so a new score, theme or id takes effect without a
 * delivery. Landings are set off through the controller or by firing WorldSceneReady. The tests
 * then close the popups by touch or back key and check texts, active parts, claims and whether the
 * landing has ended.
 */
#include "client/data/player.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/signals/game_events.h"
#include "client/scenes/scene_manager.h"
#include "client/services/events/event_badge.h"
#include "client/services/events/event_controller_logic.h"
#include "client/services/events/event_signals.h"
#include "client/services/events/single_player_event_popup.h"
#include "client/story/journal/chapter_completed_popup.h"
#include "client/support/career_app.h"
#include "client/world/world_scene.h"
#include "engine/content/assets.h"
#include "engine/device/preferences.h"
#include "engine/interface/canvas.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using namespace Highfold::Events;
using Kesmar::UI::PopupHost;

namespace {

// The world with the badge of an event, at 2 of 10 tokens.
struct EventWorld : CareerApp {
    // The member event is initialised before this body runs, so InitController already finds an
    // event to show.
    EventWorld() {
        events()->Logic().InitController();
        run(0.5f);
    }
    Ref<SinglePlayerEventPopup> openEventPopup() {
        tapAt(*this, find<MetaEventBadge>(), "Sign");
        return waitFor<SinglePlayerEventPopup>();
    }
    std::size_t badges() { return find("HUD/Safe/Events")->getAllInChildren<MetaEventBadge>().size(); }

    const std::shared_ptr<SinglePlayerEvent> event = startEvent(Stake::Tokens);
};

} // namespace

TEST(EventScreens, EachSkinIsCompleteInEveryLanguage) {
    LevelApp app;
    for (const char* locale : {"en-EN", "de-DE"}) {
        Kesmar::UI::Localizer::Instance()->SetLocale(locale);
        for (const auto& skin : CareerApp::events()->Skins()) {
            SCOPED_TRACE(skin->EventTheme() + " " + locale);
            EXPECT_EQ(skin->Validate(), "");
            // The popup puts a number in place of {0}, so a translation that loses the placeholder
            // would lose the number too.
            EXPECT_NE(skin->GuidanceText().find("{0}"), std::string::npos);
            std::string texts = skin->Title() + skin->TokenName() + skin->InfoText() + skin->BasicRewardText() +
                                skin->FinalRewardText();
            for (const char* name : {"tip", "toastInfo", "lossText"}) {
                texts += Kesmar::UI::Localizer::Localize(skin->TextKey(name));
            }
            // A key left in the text means that a translation is missing.
            EXPECT_EQ(texts.find("EVENTS/"), std::string::npos) << texts;
        }
    }
}

TEST(EventScreens, ABadgeComesWithTheNextUpdateAndGoesWithItsEvent) {
    EventWorld app;
    Core::Wire::LiveEvent next = *app.event;
    next.eventId = "next";
    Player::Instance()->UpdateSinglePlayerEvents({*app.event, next});
    // Repeated landings must not add a second badge for the same event.
    for (int landings = 0; landings < 3; ++landings) app.events()->Logic().InitLanding();
    EXPECT_EQ(app.badges(), 2u);

    next.eventId = "third";
    // This delivery leaves out the event "next", yet its badge stays: the count goes from 2 to 3.
    Player::Instance()->UpdateSinglePlayerEvents({*app.event, next});
    // The events are looked at again on a timer, which comes round between 25 and 31 seconds from
    // here. Landings that each started a timer of their own would bring the third badge sooner.
    for (int i = 0; i < 25; ++i) app.step(1);
    EXPECT_EQ(app.badges(), 2u) << "each landing has added an update of its own";
    for (int i = 0; i < 6; ++i) app.step(1);
    EXPECT_EQ(app.badges(), 3u);

    std::string cleaned;
    app.events()->View()->RaiseEventCleaning.add([&](std::string id) { cleaned += id + " "; });
    // Two days carry the clock past the end of all three events. Each is cleaned once, the last
    // added first.
    app.passTime(2 * 86'400);
    app.step();
    EXPECT_EQ(app.badges(), 0u);
    EXPECT_EQ(cleaned, "third next market ");
}

TEST(EventScreens, ThePopupTellsTheWayToTheNextReward) {
    EventWorld app;
    auto popup = app.openEventPopup();
    // The number is the full price of the tier, not the 8 that are still lacking.
    EXPECT_EQ(textAt(popup, "Panel/Guidance"), "Collect 10 pocket watches for the next reward.");
    EXPECT_EQ(textAt(popup, "Panel/Progress/Score"), "2/10");
    EXPECT_TRUE(textAt(popup, "Panel/Prize/Amount").ends_with("> 600"));
    EXPECT_FALSE(below(popup, "Panel/New")->isActive());
    EXPECT_EQ(below(popup, "Panel/Progress/Tooltip/Bubble/Items")->transform()->childCount(), 3);
    // The first tap on the prize opens the tooltip and the second closes it.
    for (const bool shows : {true, false}) {
        app.answer("Panel/Progress/Prize");
        EXPECT_EQ(below(popup, "Panel/Progress/Tooltip")->isActive(), shows);
    }
    const std::string time = textAt(popup, "Panel/Time/Text");
    // The popup stays open while the hour passes, so the changed text shows that it refreshes its
    // own countdown.
    app.passTime(3600);
    app.answer("Panel/Info");
    EXPECT_EQ(textAt(popup, "Rules/Panel/Tip"), "Win on the first try for extra watches!");
    app.answer("Rules/Panel/Done");
    app.run(1);
    EXPECT_NE(textAt(popup, "Panel/Time/Text"), time);
    app.answer("Panel/Close");

    app.event->theme = "MaskedBall";
    // At 14 points the second tier is next, and its prize is a single item. The prize shows the
    // amount itself, and a tap opens no tooltip, unlike the three items of the first tier.
    app.event->score = 14;
    popup = app.openEventPopup();
    EXPECT_FALSE(below(popup, "Panel/Mascot/Picture")->isActive());
    EXPECT_TRUE(below(popup, "Panel/Mascot")->getInChildren<Engine::ClipPlayer>()->isPlaying());
    EXPECT_EQ(textAt(popup, "Panel/Progress/Prize/Reward/Amount"), "x1");
    app.answer("Panel/Progress/Prize");
    EXPECT_FALSE(below(popup, "Panel/Progress/Tooltip")->isActive());

    // 99 lies far beyond the last price of 30. The sequence still ends, leaves the bar at 10/10
    // and remembers 30 as the progress shown, not 99.
    app.event->score = 99;
    const Engine::Routine catchingUp = Engine::start(popup, popup->Sequence());
    app.run(7);
    EXPECT_FALSE(catchingUp.isRunning());
    EXPECT_EQ(textAt(popup, "Panel/Progress/Score"), "10/10");
    EXPECT_EQ(Engine::Preferences::number("SinglePlayerTierEventProgressShown"), 30);
}

TEST(EventScreens, TheLandingGoesOnHoweverTheIntroductionCloses) {
    EventWorld app;
    for (const std::string way : {"Panel/Close", "back key", "all at once", "Panel/Play"}) {
        SCOPED_TRACE(way);
        // A new id makes the event unknown to the player again, so each round gets its
        // introduction. With a score of 0 no tier is due that could take its place.
        app.event->eventId = way;
        app.event->score = 0;
        const Engine::Routine landing = Engine::start(Player::Instance(), app.events()->LandingSequence());
        EXPECT_TRUE(below(app.waitFor<SinglePlayerEventPopup>(), "Panel/New")->isActive());
        EXPECT_TRUE(landing.isRunning());
        if (way.starts_with("Panel")) app.answer(way);
        if (way == "back key") app.key(Engine::Key::Back);
        if (way == "all at once") PopupHost::CloseAll();
        app.run(0.3f);
        // The landing waits for the popup to close. If one way of closing were not noticed, the
        // routine would hang here and nothing after it in the landing would come.
        EXPECT_FALSE(landing.isRunning());
        EXPECT_EQ(PopupHost::IsOpen<LevelStartPopup>(), way == "Panel/Play");
    }
}

TEST(EventScreens, EachLandingPaysOneTierAlsoWhenTwoOverlap) {
    EventWorld app;
    const std::int64_t coins = app.held("Coins");
    // 35 points reach all three tiers, at 10, 20 and 30, but two landings may pay only two of
    // them. The third must still be due at the end.
    app.event->score = 35;
    for (int landings = 0; landings < 2; ++landings) Signals::Fire<GameEvents::WorldSceneReady>();
    for (const std::size_t tier : {0u, 1u}) {
        app.waitFor<Highfold::ChapterCompletedPopup>();
        EXPECT_EQ(PopupHost::PopupCount(), 1);
        EXPECT_EQ(app.event->HasRewardIndex(), int(tier));
        app.key(Engine::Key::Back);
        // The tier is claimed some time after its popup has closed, so the next round waits for
        // the claim before it looks for the next popup.
        runUntil(app, [&] { return app.event->rewards[tier].claimTime > 0; });
    }
    app.run(3);
    EXPECT_TRUE(PopupHost::Empty());
    EXPECT_EQ(app.event->HasRewardIndex(), 2);
    EXPECT_EQ(app.held("Coins"), coins + 50);
}

TEST(EventScreens, ALandingWaitsForABusyPlayer) {
    EventWorld app;
    // Without points the landing brings the introduction; with 12 it brings the first tier. Both
    // must wait behind the start popup that is already open.
    for (const int score : {0, 12}) {
        app.event->eventId = std::to_string(score);
        app.event->score = score;
        const auto start = app.openStartPopup();
        Signals::Fire<GameEvents::WorldSceneReady>();
        app.run(1);
        EXPECT_EQ(PopupHost::TopmostPopup(), start);
        app.answer("Panel/Close");
        app.run(1);
        EXPECT_EQ(PopupHost::IsOpen<SinglePlayerEventPopup>(), score == 0);
        EXPECT_EQ(PopupHost::IsOpen<Highfold::ChapterCompletedPopup>(), score == 12);
        app.key(Engine::Key::Back);
        app.run(3);
    }
}

TEST(EventScreens, ATierIsPaidToAPlayerWhoLeavesWhileItFlies) {
    EventWorld app;
    app.event->score = 12;
    Signals::Fire<GameEvents::WorldSceneReady>();
    app.waitFor<Highfold::ChapterCompletedPopup>();
    app.key(Engine::Key::Back);
    app.run(0.3f);
    // A third of a second after the popup has closed, the reward is still on its way and the tier
    // unclaimed.
    EXPECT_EQ(app.event->HasRewardIndex(), 0);
    // Changing the scene cuts the flight short. The claim must not depend on its end: the index
    // goes to -1, as 12 points reach no second tier.
    SceneManager::LoadScene<WorldScene>({}, {.showSpinner = false});
    app.run(0.5f);
    EXPECT_EQ(app.event->HasRewardIndex(), -1);
}

TEST(EventScreens, ABadgeCountsUpTierByTierAndAlwaysEnds) {
    const struct {
        // The scores before and after the level. From 8 to 24, the badge fills to 10 and pays the
        // chest, fills to 20 and pays the reward, then stops at 24, which is 4 of the 10 points
        // towards the grand prize.
        int before, after;
        std::string steps; // what it shows at each reward, and at the end
    } cases[] = {{2, 7, "7/10 Chest; "},
                 {8, 13, "10/10 Chest; 3/10 Reward; "},
                 {8, 24, "10/10 Chest; 10/10 Reward; 4/10 GrandPrize; "},
                 {8, 45, "10/10 Chest; 10/10 Reward; 10/10 GrandPrize; hidden"},
                 {25, 45, "10/10 Reward; hidden"}}; // the earlier tiers wait for their landings
    CareerApp app;
    for (const auto& each : cases) {
        const auto event = app.startEvent(CareerApp::Stake::Tokens);
        for (auto& tier : event->rewards) tier.claimTime = 0;
        event->score = each.after;
        // The badge finds its starting point by taking this from the score, such as 24 - 16 = 8.
        event->SetLastScoreAddition(each.after - each.before);
        const auto badge = Engine::instantiate(Engine::Assets::get<EventBadge>("/templates/events/Badge"));
        EXPECT_TRUE(badge->ShowBadge(event, 1, *app.events()));

        std::string steps;
        const auto note = [&] {
            if (!badge->isActive()) return void(steps += "hidden");
            steps += textAt(badge, "Sign/Progress");
            for (const std::string part : {"Chest", "Reward", "GrandPrize"}) {
                if (below(badge, "Sign/" + part)->isActive()) steps += " " + part + "; ";
            }
        };
        // Noted before the claim, so that each step shows the full tier and its prize before the
        // badge moves on to the next.
        const auto claim = [&] {
            note();
            event->SetClaimed(event->HasRewardIndex());
            return badge->RemoveReward();
        };
        const auto getBadgeInfo = [](const auto& of) { return CareerApp::events()->GetBadgeInfoForEvent(of); };
        const auto counting =
            Engine::start(Player::Instance(), badge->StartProgressionSequence(claim, getBadgeInfo, note));
        EXPECT_TRUE(runUntil(
            app, [&] { return !counting.isRunning(); }, 8));
        EXPECT_EQ(steps, each.steps);
    }
}

TEST(EventScreens, TheToastWaitsForTheEndOfALesson) {
    LevelApp app;
    app.teachLessons();
    CareerApp::startEvent(CareerApp::Stake::Tokens)->firstAttemptBonus = 5;
    app.open("lessons/bomb", 1);
    const auto shows = [&] { return app.find("HUD/Safe/Toast/Body")->get<Engine::CanvasGroup>()->alpha > 0; };
    app.run(6);
    // The objectives banner has already gone, exactly once, and still there is no toast: the
    // lesson holds it back.
    ASSERT_EQ(std::ranges::count(app.signals(), "Ingame.ObjectivesBannerDisappeared"), 1);
    EXPECT_FALSE(shows());
    // The first end of a lesson brings the toast within a second. The six seconds after it let the
    // toast fade, so the second signal would reveal a repeat.
    for (const bool isFirst : {true, false}) {
        Signals::Fire<EndTutorial>();
        EXPECT_EQ(runUntil(app, shows, 1), isFirst);
        app.run(6);
    }
}
