/*
 * Tests the reminders the game leaves with the device, the question that asks the player for them,
 * and messages pushed from outside. A request arrives as a signal and is held by the game, and it
 * goes to the device when the app loses focus or quits. The tests read the device's list as one
 * line of text and compare it as a whole. Both the configuration and the player's settings have a
 * switch that can stop the reminders. The question sets the player's switch, and a refusal by the
 * device turns it off again.
 */
#include "client/data/player.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/signals/notification_events.h"
#include "client/framework/views/message_popup.h"
#include "client/services/notifications/local_notification_manager.h"
#include "client/services/notifications/local_notification_popups.h"
#include "client/services/notifications/remote_notification_manager.h"
#include "client/support/career_app.h"
#include "client/support/reports.h"
#include "client/support/strict_platform.h"
#include "engine/device/notifications.h"
#include "engine/loop/time.h"
#include "support/test_folder.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using namespace GameNotifications;
using namespace LocalNotifications;
using Base::Minute;
using Kesmar::UI::PopupHost;
using Refusal = StrictPlatform::Refusal;

namespace {

LocalData& settings() { return Player::Instance()->LocalData(); }

void setSwitches(bool inConfiguration, bool inSettings) {
    CareerApp::config().clientConfig.localNotificationConfig->notificationsEnabled = inConfiguration;
    settings().localNotificationsEnabled = inSettings;
}

// An internal id of 0 stands for none, and the reminder then goes by the number of its kind: 1 for
// EnergyFull and 2 for DailyReward. Another id, such as 40, lets a second reminder of the same
// kind exist beside the first.
void request(const char* id, Base::TimeSpan dueIn, int internalId = 0) {
    Signals::Fire<GameEvents::Notifications::NotificationRequest>(NotificationRequestEvent{
        .NotificationId = id, .InternalIdOverride = internalId, .DeliveryTime = Engine::Time::local() + dueIn});
}

// Id, badge number and minutes to go.
std::string onDevice() {
    std::string text;
    for (const Engine::Notification& one : Engine::Notifications::scheduled()) {
        // Rounded to the nearest minute, so the moments a test itself takes do not show.
        text += std::to_string(one.id) + "#" + std::to_string(one.number) + "@" +
                std::to_string((one.fireTime - Engine::Time::local()).nearest(Minute)) + " ";
    }
    return text;
}

void goAwayAndBack(Engine::TestApp& app) {
    app.focus(false);
    app.focus(true);
}

} // namespace

// The second EnergyFull replaces the first, so it is due in 60 minutes and not in 5. The one in 59
// seconds is too near and is left out, while a full minute is enough. Badge numbers follow the due
// time and not the order of the requests: 41 is due first and gets 1, the daily one comes last and
// gets 4.
TEST(Reminders, GoToTheDeviceInTheirOrderWhenTheGameGoesAway) {
    LevelApp app;
    setSwitches(true, true);
    request("EnergyFull", 5 * Minute);
    request("EnergyFull", 60 * Minute);
    request("DailyReward", Base::Day);
    request("DailyReward", 10 * Minute, 40);
    request("DailyReward", Minute, 41);
    request("TestNotification", 59 * Base::Second);
    request("Unheard", 5 * Minute);
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "non existing notification with id Unheard"));
    EXPECT_EQ(onDevice(), "");
    app.focus(false);
    EXPECT_EQ(onDevice(), "41#1@1 40#2@10 1#3@60 2#4@1440 ");
    EXPECT_EQ(Engine::Notifications::scheduled().back().title, "A scratching at the door");

    // Two minutes pass, so the reminder due after one has been displayed, and the return to the
    // game clears it away.
    app.passTime(120);
    EXPECT_EQ(Engine::Notifications::displayed().size(), 1u);
    app.focus(true);
    EXPECT_TRUE(Engine::Notifications::displayed().empty());
    Signals::Fire<GameEvents::Notifications::NotificationCancel>(NotificationCancelEvent{"DailyReward", 40});
    // The cancelled 40 is gone at once, but the others keep the badges 3 and 4, since numbers are
    // given when the game goes away. Their times are two minutes shorter, 58 and 1438.
    EXPECT_EQ(onDevice(), "1#3@58 2#4@1438 ");
}

TEST(Reminders, ObeyBothSwitches) {
    const struct {
        bool inConfiguration, inSettings, quits;
        // With both switches on, each reminder has badge 1 because they were handed over on
        // separate departures. With the configuration off, going away sends nothing new and leaves
        // what the device has, and a restart clears that too. With the player's switch off,
        // nothing is left in either case.
        const char* left;
    } cases[] = {
        {true, true, true, "1#1@30 2#1@60 "}, {true, false, false, ""}, {true, false, true, ""},
        {false, true, false, "2#1@60 "},      {false, true, true, ""},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        // Declared before the app, so that it is destroyed after it and the app can still save
        // when it quits.
        const TestFolder folder;
        std::optional<LevelApp> app(std::in_place, GameOptions{.data = folder.path()});
        setSwitches(true, true);
        request("DailyReward", 60 * Minute);
        // Brings the first reminder to the device while both switches are on. The one requested
        // next is still held by the game when the switches change, so the cases cover both states.
        goAwayAndBack(*app);
        request("EnergyFull", 30 * Minute);
        setSwitches(each.inConfiguration, each.inSettings);
        if (each.quits) {
            // Destroys the running game before it builds the next one from the same data, which
            // makes this a quit and a restart.
            app.emplace(GameOptions{.data = folder.path()});
        } else {
            app->focus(false);
        }
        EXPECT_EQ(onDevice(), each.left);
    }
}

TEST(Reminders, TellOfFullEnergyUnlessTheWinHasGivenItBack) {
    CareerApp app;
    setSwitches(true, true);
    app.standBefore("saga/02");
    app.untilLevel();
    app.makeMove();
    app.untilTurn();
    goAwayAndBack(app);
    // The level has taken energy that comes back within one regeneration period, so that is when
    // the reminder is due.
    const int minutes = app.config().economyConfig.energyRegenSeconds / 60;
    EXPECT_EQ(onDevice(), "1#1@" + std::to_string(minutes) + " ");
    // The win has to remove two things: the reminder that went to the device above and the one
    // that is held by the game from here on.
    LocalNotificationManager::UpdateEnergyNotification(); // and one is pending too
    app.win();
    app.focus(false);
    EXPECT_EQ(onDevice(), "");
}

TEST(Reminders, AStartByOneOfThemIsReported) {
    const TestFolder folder;
    {
        // The end of this block quits the game, which hands the reminder to the device. The next
        // game starts an hour later from the same folder and has to recognise which reminder was
        // pressed.
        LevelApp app(GameOptions{.data = folder.path()});
        setSwitches(true, true);
        request("DailyReward", Base::Day);
    }
    SplashApp app({.data = folder.path(), .secondsLater = 3600});
    Engine::Notifications::pressNewest();
    const Reports reports;
    pressPlayOnSplash(app);
    EXPECT_EQ(reports.of("ui_action", {"action", "action_sub1", "action_sub2", "ui_element"}),
              "open DailyReward LOCAL NOTIFICATIONS/dailyMessage game_opened_via_notification");
}

// An empty refusal means that the device permits reminders. A tick set twice is off again, so that
// player is asked once more. A No with the tick leads to a confirmation: Ok ends everything, while
// Close returns to the question, which can then still be answered with Yes. If the device refuses,
// Yes leads to an explanation instead and the setting stays off.
TEST(ReminderQuestion, EndsAsItIsAnswered) {
    const struct {
        std::optional<Refusal> refusal;
        std::vector<const char*> taps;
        int popupsLeft;
        bool isEnabled, isAskedAgain;
        const char* reported;
    } cases[] = {
        {{}, {"Yes"}, 0, true, false, "yes "},
        {{}, {"No"}, 0, false, true, "no "},
        {{}, {"Close"}, 0, false, true, ""},
        {{}, {"DontAsk", "DontAsk", "No"}, 0, false, true, "no "},
        {{}, {"DontAsk", "No", "Ok"}, 0, false, false, "no dont_ask"},
        {{}, {"DontAsk", "No", "Close"}, 1, false, false, "no dont_ask"},
        {{}, {"DontAsk", "No", "Close", "Yes"}, 0, true, false, "no dont_ask; yes dont_ask"},
        {Refusal::Earlier, {"Yes", "Ok"}, 0, false, true, "yes "},
        {Refusal::Earlier, {"Yes", "Close"}, 1, false, true, "yes "},
        {Refusal::WhenAsked, {"Yes"}, 2, false, true, "yes "},
        {Refusal::WhenAsked, {"Yes", "Close"}, 1, false, true, "yes "},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        CareerApp app;
        const Reports reports;
        if (each.refusal) StrictPlatform::install(*each.refusal);
        // Level 7 is not one of the levels for the question and gives -1, while 6 and 25 are.
        EXPECT_EQ(LocalNotificationManager::GetPermissionPopUpLevel(7), -1);
        LocalNotificationPermissionPopup::Show(LocalNotificationManager::GetPermissionPopUpLevel(6));
        app.run(0.5f);
        for (const std::string button : each.taps) app.answer("Panel/" + button);
        EXPECT_EQ(PopupHost::PopupCount(), each.popupsLeft);
        // The level counts as answered however the question ended, also after a mere Close.
        EXPECT_EQ(settings().localNotificationQuestionAnsweredLevel, 6);
        EXPECT_EQ(settings().localNotificationsEnabled, each.isEnabled);
        EXPECT_EQ(LocalNotificationManager::GetPermissionPopUpLevel(25), each.isAskedAgain ? 25 : -1);
        EXPECT_EQ(reports.of("ui_action", {"action_sub1", "action_sub2"}), each.reported);
    }
}

TEST(ReminderQuestion, RemembersItsBoxAndTakesOneAnswerAtATime) {
    CareerApp app;
    LocalNotificationPermissionPopup::Show(6);
    app.run(0.5f);
    app.answer("Panel/DontAsk");
    app.answer("Panel/Close");
    const auto question = LocalNotificationPermissionPopup::Show(25);
    app.run(0.5f);
    // The tick was set before the question was closed without an answer, and the next question
    // still has it.
    EXPECT_TRUE(below(question, "Panel/DontAsk/Tick")->get<Engine::Image>()->enabled());
    app.tapTwiceAtOnce("Panel/No");
    // The double tap and this call compete with the answer already taken. The count of two is the
    // question with a single confirmation above it. Closing that empties the host, although the
    // question stays in the table above, because here it has been told to close as well.
    question->Close();
    app.run(0.5f);
    EXPECT_EQ(PopupHost::PopupCount(), 2);
    app.answer("Panel/Close");
    EXPECT_TRUE(PopupHost::Empty());
}

TEST(ReminderQuestion, ADeviceThatDeniesTurnsTheSettingOffAgain) {
    CareerApp app;
    const auto manager = LocalNotificationManager::Instance();
    StrictPlatform::install(Refusal::Earlier);
    setSwitches(true, true);
    int calls = 0;
    manager->EnsureDeviceState([&] { ++calls; });
    app.waitFor<LocalNotificationConfirmationPopup>();
    // The callback has to wait until the player has dismissed the notice. It then comes once, with
    // the setting already turned off.
    EXPECT_EQ(calls, 0);
    app.answer("Panel/Ok");
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(settings().localNotificationsEnabled);
}

TEST(RemoteNotifications, AreKeptUntilTheyAreConsumed) {
    using Kesmar::Managers::INotification;
    LevelApp app;
    const auto manager = Kesmar::Managers::RemoteNotificationManager::Instance();
    std::string announced;
    Signals::Register<Kesmar::KesmarEvents::RemoteNotificationReceived>(
        [&](const INotification& one) { announced += one.Title().value_or("none") + " "; });
    // Of the three messages the second breaks off in the middle and is dropped with a line in the
    // log. The third has no title but is valid, so it is announced as "none" and kept, which makes
    // two.
    manager->NotificationReceived(R"({"notification": {"title": "Sale", "body": "Today"}, "clicked": true,
                                      "data": {"campaignId": "c7", "custom": {"gift": [1, {"a": null}, 0.5]}}})");
    manager->NotificationReceived(R"({"notification": {"title": )");
    manager->NotificationReceived(R"({"to": "me"})");
    EXPECT_TRUE(app.log().has(Engine::Log::Info, "Failed to deserialize remote notification: "));
    EXPECT_EQ(announced, "Sale none ");
    ASSERT_EQ(manager->Count(), 2);

    const auto sale = manager->Find([](const INotification& one) { return one.IsClicked(); });
    EXPECT_EQ(sale->CampaignId(), "c7");
    EXPECT_EQ(sale->CustomData()->at("gift").json, R"([1,{"a":null},0.5])");
    manager->Consume(*sale);
    // Consuming a message again must change nothing. The untitled one is left and has moved to
    // index 0, so index 1 is out of range.
    manager->Consume(*sale);
    EXPECT_EQ(manager->FindAll([](const INotification& one) { return !one.Body(); }), std::vector{manager->Get(0)});
    EXPECT_THROW(manager->Get(1), std::out_of_range);
}
