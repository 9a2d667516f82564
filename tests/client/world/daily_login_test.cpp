/*
 * Plays the daily login popup against a test server, from the return of the player to the paid
 * reward. A test moves the clock and syncs with `comeBackAfter`, starts the sequence with `land`,
 * then pets the mascot and claims. `land` keeps the popup and the running routine, which the
 * tapping helpers and `week` rely on. The tests watch two numbers apart, the amount held and the
 * value on the bar, since the bar follows later.
 */
#include "client/data/player.h"
#include "client/framework/signals/notification_events.h"
#include "client/services/notifications/local_notification_manager.h"
#include "client/support/reports.h"
#include "client/support/synced_app.h"
#include "client/world/daily_login/daily_login_controller.h"
#include "client/world/daily_login/daily_login_popup.h"
#include "client/world/hud/meta_hud.h"
#include "core/meta/meta_game_host.h"
#include "engine/content/assets.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Dunmere;
using namespace Highfold::DailyLogin;
using Highfold::MainHud;
using Highfold::RewardItemView;
using Kesmar::UI::PopupHost;

namespace {

// A player who is far enough for daily rewards.
class DailyApp : public SyncedApp {
public:
    explicit DailyApp(TestServer& server, GameOptions options = {}) : SyncedApp(server, std::move(options)) {
        while (Player::Instance()->SagaProgress() < 6) winAtOnce();
        flush();
    }

    static Core::GameShared::MetaGameHost& state() { return Player::Instance()->GetMetaGame()->State(); }
    static auto bundle() {
        return Player::Instance()->GetMetaGame()->GetBundle(ItemBundle::SourceType::DailyLoginWeekly);
    }
    static auto controller() {
        return Engine::Assets::get<DailyLoginController>("/templates/daily_login/DailyLoginController");
    }

    // With 0 days the clock stands still and this is just a step and a sync, which shows whether
    // the same day is offered again.
    void comeBackAfter(int days) {
        passTime(days * 24 * 3600);
        step();
        EXPECT_EQ(flush(), ServerRequestStatus::Success);
    }
    void land() {
        // The popup is fetched without a step in between, so it is found only if the sequence
        // opens it as soon as it starts. The routine is kept to tell when the landing has ended.
        landing = Engine::start(find<MainHud>(), controller()->LandingSequence());
        popup = PopupHost::Get<DailyLoginPopup>();
    }
    void tapWhenShown(std::string_view path) {
        // Waits up to 100 steps of 0.1 seconds, then taps whether or not the object has appeared,
        // so a missing one shows up in the checks that follow. For the mascot it is the parent
        // that must be active, but its child `Pet` that is tapped.
        for (int i = 0; i < 100 && !below(popup, path)->isActive(); ++i) step(0.1f);
        step(0.3f);
        tapAt(*this, popup, path == "Panel/Mascot" ? "Panel/Mascot/Pet" : path);
    }
    void pet() { tapWhenShown("Panel/Mascot"); }
    void petAtPrompt() { tapWhenShown("Panel/TapToPet"); } // it looks like a button
    void claim() { tapWhenShown("Panel/Claim"); }
    void skip(float seconds) {
        for (; seconds > 0; seconds -= 0.1f) step(0.1f);
    }

    // Each day's skin with its label, or with a tick when it has been collected.
    std::string week() const {
        std::string days;
        for (const auto& day : popup->getAllInChildren<DailyLoginButton>()) {
            days += below(day, "Coin")->get<Engine::SkeletonGraphic>()->skeleton().skin();
            if (below(day, "Label")->isActive()) days += ":" + textAt(day, "Label");
            // The plus needs exactly one child in the container as well as the tick, so a
            // collected day whose reward is missing or shown twice does not match.
            if (below(day, "Check")->isActive() && day->RewardContainer()->childCount() == 1) days += "+";
            days += " ";
        }
        return days;
    }

    Ref<DailyLoginPopup> popup;
    Engine::Routine landing;
};

} // namespace

TEST(DailyLogin, EightDaysInARowAndThenAMissedOne) {
    const std::string first =
        "Normal:Today Tomorrow:Tomorrow Normal:Day 3 Normal:Day 4 Normal:Day 5 Normal:Day 6 Gold:Day 7 ";
    // Keys are the days of the loop, from 0. Day 7 is the eighth in a row and begins a new week.
    // Day 8 would be the second of that week, but the missed day before it sends the player back
    // to the first.
    const std::map<int, std::string> weeks = {
        {0, first},
        {5, "PastDay+ PastDay+ PastDay+ PastDay+ PastDay+ Normal:Today GoldTomorrow:Tomorrow "},
        {6, "PastDay+ PastDay+ PastDay+ PastDay+ PastDay+ PastDay+ Gold:Today "},
        {7, first},
        {8, first},
    };
    TestServer server;
    DailyApp app(server);
    const auto coins = MainHud::Instance()->Coin();
    for (int day = 0; day < 9; ++day) {
        SCOPED_TRACE(day);
        app.comeBackAfter(day == 8 ? 2 : 1);
        ASSERT_TRUE(app.controller()->RequireSequence());
        const auto rewards = *app.bundle()->consumables;
        const std::int64_t before = app.held("Coins");
        // Counts the first reward alone, and only when it is coins; on other days the coins must
        // stay as they are.
        const std::int64_t after = before + (rewards[0].type == "Coins" ? rewards[0].amount : 0);

        app.land();
        app.skip(3);
        if (weeks.contains(day)) {
            EXPECT_EQ(app.week(), weeks.at(day));
        }
        day % 2 == 0 ? app.pet() : app.petAtPrompt();
        app.skip(1.2f);
        // Only the seventh day, 6 in the loop, has an animated reward. It must be gone 3 seconds
        // later, when the tray holds one view for each reward.
        EXPECT_EQ(bool(app.popup->getInChildren<AnimatedReward>()), day == 6);
        app.skip(3);
        EXPECT_FALSE(app.popup->getInChildren<AnimatedReward>());
        EXPECT_EQ(int(below(app.popup, "Panel/Tray/Rewards")->getAllInChildren<RewardItemView>().size()),
                  rewards.Count());
        EXPECT_EQ(app.held("Coins"), before);

        const Reports reports;
        app.claim();
        // The claim pays at once, while the bar still shows the old number until the coins have
        // flown. The landing outlasts the flight by a moment, so whatever follows it begins with
        // the right number on the bar.
        EXPECT_EQ(app.held("Coins"), after);
        EXPECT_EQ(coins->Value(), before);
        // Coins are reported as a currency and other rewards as an item. Joining both texts lets
        // one check serve either kind of day.
        EXPECT_TRUE((reports.of("currency_gain", {"action_sub1"}) + reports.of("item_gain", {"action"}))
                        .starts_with("daily_login_weekly"));
        app.skip(2.5f);
        EXPECT_EQ(coins->Value(), after);
        EXPECT_TRUE(app.landing.isRunning());
        app.skip(1);
        EXPECT_FALSE(app.landing.isRunning());
        app.comeBackAfter(0);
        EXPECT_FALSE(app.controller()->RequireSequence());
        EXPECT_EQ(app.held("Coins"), after);
        app.expectInSync();
    }
}

TEST(DailyLogin, ADayThatIsLeftBeforeTheClaimComesAgainAndIsPaidOnce) {
    TestServer server;
    DailyApp app(server);
    std::vector<GameNotifications::NotificationRequestEvent> reminders;
    Signals::Register<GameEvents::Notifications::NotificationRequest>(
        [&](const GameNotifications::NotificationRequestEvent& request) { reminders.push_back(request); });
    const std::int64_t before = app.held("Coins");
    app.comeBackAfter(1);
    app.land();
    ASSERT_EQ(reminders.size(), 1u);
    EXPECT_EQ(reminders[0].NotificationId, "DailyReward");
    EXPECT_EQ(reminders[0].DeliveryTime, Engine::Time::local() + Base::Day);
    app.pet();
    app.skip(4);
    // Closes the popup after the petting but before the claim, so the day is still owed.
    PopupHost::CloseAll();

    app.comeBackAfter(0);
    ASSERT_TRUE(app.controller()->RequireSequence());
    app.land();
    app.pet();
    app.skip(4);
    // Two taps in the same moment must pay 25 coins, not 50.
    app.tapTwiceAtOnce("Panel/Claim");
    app.skip(3);
    EXPECT_EQ(app.held("Coins"), before + 25);
}

TEST(DailyLogin, AGameThatIsKilledBeforeTheClaimOffersTheDayAgain) {
    TestServer server;
    const TestFolder running, killed;
    std::int64_t before = 0;
    {
        DailyApp app(server, {.data = running.path()});
        before = app.held("Coins");
        app.comeBackAfter(1);
        app.land();
        app.pet();
        app.skip(4);
        // Copied while the program still runs, so the copy holds what was on the disk at this
        // moment and nothing that is written when the program ends in good order.
        std::filesystem::copy(running.path(), killed.path(), std::filesystem::copy_options::recursive);
    }
    for (const bool isOffered : {true, false}) {
        DailyApp app(server, {.data = killed.path(), .secondsLater = 24 * 3600 + (isOffered ? 600. : 1200.)});
        // Here the start of the program opens the popup, not `land`, so it has to be fetched by
        // hand before `pet` and `claim` can use it. The second start finds the day claimed and
        // must keep the same 25 coins.
        app.popup = PopupHost::Get<DailyLoginPopup>();
        ASSERT_EQ(bool(app.popup), isOffered);
        if (isOffered) {
            app.pet();
            app.skip(4);
            app.claim();
        }
        app.flush();
        EXPECT_EQ(app.held("Coins"), before + 25);
        app.expectInSync();
    }
}

TEST(DailyLogin, WaitsForItsLevel) {
    TestServer server;
    DailyApp app(server);
    app.comeBackAfter(1);
    // The player has won 6 levels and stands before the seventh, so 8 is too high and 7 is just
    // enough.
    app.config().economyConfig.dailyLoginBonusConfig->minLevel = 8;
    EXPECT_FALSE(app.controller()->RequireSequence());
    app.config().economyConfig.dailyLoginBonusConfig->minLevel = 7;
    EXPECT_TRUE(app.controller()->RequireSequence());
}

TEST(DailyLogin, ABundleThatHasGoneGivesNothing) {
    TestServer server;
    DailyApp app(server);
    const std::int64_t before = app.held("Coins");
    app.comeBackAfter(1);
    app.land();
    app.pet();
    app.state().Bundles.Clear(); // claimed on another device
    app.claim();
    EXPECT_TRUE(app.log().has(Engine::Log::Exception, "non-existing bundle"));
    app.skip(0.3f);
    EXPECT_TRUE(PopupHost::Empty());
    EXPECT_FALSE(app.find<RewardItemView>());

    // `land` does not ask `RequireSequence` first, so this runs the sequence with no bundle at
    // all. It may leave neither a popup nor coins behind.
    app.land();
    app.pet();
    EXPECT_TRUE(PopupHost::Empty());
    EXPECT_EQ(app.held("Coins"), before);
}

TEST(DailyLogin, ADayThatTheWeekNoLongerHasIsPaidAtOnce) {
    TestServer server;
    DailyApp app(server);
    // The days of a week count from 0 to 6, so these are the nearest values outside on either
    // side. The streak is set after the sync, just before the landing that reads it, and the
    // reward is noted earlier because the landing pays it without a tap.
    for (const int streak : {-1, 7}) { // as a new configuration leaves it
        app.comeBackAfter(1);
        const ConsumableBalance reward = app.bundle()->consumables->operator[](0);
        const std::int64_t before = app.held(reward.type);
        app.state().DailyLoginBonusState->currentCycleStreak = streak;
        app.land();
        EXPECT_TRUE(app.log().has(Engine::Log::Error, "no day " + std::to_string(streak)));
        EXPECT_TRUE(PopupHost::Empty());
        app.skip(3.5f);
        EXPECT_FALSE(app.landing.isRunning());
        EXPECT_EQ(app.held(reward.type), before + reward.amount);
        app.comeBackAfter(0);
        app.expectInSync();
    }
}

TEST(DailyLogin, ARewardWithoutAnIconIsClaimedLikeAnyOther) {
    TestServer server;
    DailyApp app(server);
    app.comeBackAfter(1);
    app.config().economyConfig.consumables.Add({.type = "Teacups"}); // newer than the program
    // The type is added to the configuration first and then made the only reward of the day, so
    // the claim deals with a known type that has no picture.
    app.bundle()->consumables = {{"Teacups", 2}};
    server.fail("", TestServer::gone()); // its state would replace this one
    app.land();
    app.pet();
    app.claim();
    app.skip(4);
    EXPECT_EQ(app.held("Teacups"), 2);
    EXPECT_FALSE(app.landing.isRunning());
}
