/*
 * Opens the settings from the button in the world and taps through the rows and the help desk
 * behind them, as a player would. Most checks compare what the popup shows with what lies beneath:
 * the session, the player's local data, or what the pretend browser and help desk have recorded.
 * Rows depend on the server and the client config, which a test therefore changes before it opens
 * the popup. The help desk lies above the settings and outlives a restart of the session, so its
 * tests follow which window takes the Back key and which object remains.
 */
#include "client/data/player.h"
#include "client/online/session/session_manager.h"
#include "client/services/helpdesk/kesmar_help_desk.h"
#include "client/services/helpdesk/settings_popup.h"
#include "client/support/career_app.h"
#include "client/support/strict_platform.h"
#include "client/support/test_server.h"
#include "client/world/hud/meta_hud.h"
#include "engine/device/browser.h"
#include "engine/device/help_desk.h"

#include <gtest/gtest.h>

namespace Dunmere {
namespace {

using Kesmar::UI::PopupHost;

// The short run lets the world settle before the tap. The popup is returned so that tests can look
// at its rows and notice when it is gone.
Ref<SettingsPopup> openSettings(CareerApp& app) {
    app.run(0.2f);
    tapAt(app, app.find<Highfold::MetaHUD>(), "Safe/Settings/Body/Button");
    return app.waitFor<SettingsPopup>();
}

void pressBack(CareerApp& app) {
    app.key(Engine::Key::Back);
    app.run(0.4f);
}

TEST(Settings, LeadToThePagesOfTheServer) {
    TestServer server;
    CareerApp app(GameOptions{.server = &server});
    const auto settings = openSettings(app);
    EXPECT_EQ(textAt(settings, "Panel/Rows/Footer/Customer"),
              "Player id " + SessionManager::Instance()->GetCustomerID());
    app.answer("Panel/Rows/Pages/Privacy");
    app.answer("Panel/Rows/Pages/Licences");
    // This has to be fatal, since the lines below read both entries.
    ASSERT_EQ(Engine::Browser::opened().size(), 2u);
    EXPECT_NE(Engine::Browser::opened()[0].find("/pages/privacy"), std::string::npos);
    EXPECT_EQ(Engine::Browser::opened()[1], std::string(TestServer::Address) + "/pages/licences?locale=en");
}

TEST(Settings, OfferNothingThatIsNotThere) {
    CareerApp app(GameOptions{});
    app.config().clientConfig.helpDeskEnabled = false;
    app.config().clientConfig.localNotificationConfig = {{.notificationsEnabled = false}};
    // The count is taken before the popup opens. A help desk that is switched off must not even be
    // asked for news.
    const int fetches = Engine::HelpDesk::fetches();
    const auto settings = openSettings(app);
    for (const std::string row : {"Account", "Switches/Reminders", "Pages/Help", "Pages/Privacy", "Pages/Licences"}) {
        EXPECT_FALSE(below(settings, "Panel/Rows/" + row)->isActive()) << row;
    }
    EXPECT_EQ(Engine::HelpDesk::fetches(), fetches);
}

TEST(Settings, RemindersStayOffOnADeviceThatRefusesThem) {
    CareerApp app;
    app.config().clientConfig.localNotificationConfig = {{.notificationsEnabled = true}};
    const auto settings = openSettings(app);
    // Taps the switch, closes whatever popup comes up to explain, and checks that the picture of
    // the switch agrees with the stored setting. That setting is the result.
    const auto isOnAfterTap = [&] {
        app.answer("Panel/Rows/Switches/Reminders/Switch");
        while (PopupHost::TopmostPopup() != settings) PopupHost::TopmostPopup()->Close(); // it has said why
        app.run(1);
        const bool isOn = Player::Instance()->LocalData().localNotificationsEnabled;
        EXPECT_EQ(below(settings, "Panel/Rows/Switches/Reminders/Switch/Off")->isActive(), !isOn);
        return isOn;
    };
    EXPECT_TRUE(isOnAfterTap());
    EXPECT_FALSE(isOnAfterTap());
    // The first two taps have switched reminders on and off again. From here the device refuses,
    // so a third tap, which would otherwise switch them on, must leave them off.
    StrictPlatform::install(StrictPlatform::Refusal::Earlier);
    EXPECT_FALSE(isOnAfterTap());
}

TEST(HelpDeskInTheGame, AnAnswerIsMarkedUntilItIsRead) {
    // Both games share this folder, so the second one belongs to the player who asked the question
    // in the first.
    const TestFolder folder;
    {
        TestServer server;
        CareerApp app(GameOptions{.data = folder.path(), .server = &server});
        const auto settings = openSettings(app);
        EXPECT_FALSE(below(settings, "Panel/Rows/Pages/Help/Blip")->isActive());
        app.answer("Panel/Rows/Pages/Help");
        tapAt(app, app.find<HelpDeskUI>(), "ButtonLayer/Panel/Ask");
        // The window for the question gets one frame to appear before its button is tapped.
        app.step();
        tapAt(app, app.find<HelpDeskUI>(), "MainWindow/Panel/Send");
        EXPECT_EQ(Engine::HelpDesk::hiddenFields().at(1), SessionManager::Instance()->GetEncodedAppEnvironment());
        EXPECT_NE(Engine::HelpDesk::hiddenFields().at(2).find(R"("LastLoadedLevel": 0)"), std::string::npos);
    }
    CareerApp app(GameOptions{.data = folder.path()});
    app.run(6); // without a backend the network counts as unreachable
    const auto hudMark = below(app.find<Highfold::MetaHUD>(), "Safe/Settings/Body/Button/Blip");
    EXPECT_TRUE(hudMark->isActive());
    // The mark is shown twice, on the settings button in the world and on the help row. Opening
    // the help desk has to clear both.
    const auto mark = below(openSettings(app), "Panel/Rows/Pages/Help/Blip");
    EXPECT_TRUE(mark->isActive());
    app.answer("Panel/Rows/Pages/Help");
    EXPECT_TRUE(textAt(app.find<HelpDeskUI>(), "ButtonLayer/Panel/Text").starts_with("The pretend help desk has"));
    EXPECT_FALSE(mark->isActive() || hudMark->isActive());
}

TEST(HelpDeskInTheGame, TheBackKeyClosesOneWindowAtATime) {
    CareerApp app(GameOptions{});
    const auto settings = openSettings(app);
    app.answer("Panel/Rows/Pages/Help");
    app.run(6); // it becomes ready meanwhile
    const auto windows = app.find<HelpDeskUI>();
    tapAt(app, windows, "ButtonLayer/Panel/Ask");
    ASSERT_TRUE(windows->ShowsMainWindow());
    pressBack(app);
    EXPECT_TRUE(windows->ShowsButtonLayer() && !windows->ShowsMainWindow());
    app.key(Engine::Key::Back);
    // After a tenth of a second the window is still closing. The next Back must be swallowed by it
    // and must not reach the settings, which have to be there still.
    app.run(0.1f);
    pressBack(app); // while it closes
    EXPECT_FALSE(KesmarHelpDesk::Instance()->IsHelpDeskOpen());
    ASSERT_TRUE(settings);
    pressBack(app);
    EXPECT_TRUE(PopupHost::Empty());
}

TEST(HelpDeskInTheGame, ClosesAtARestartOfTheSessionAndStaysTheOnlyOne) {
    CareerApp app(GameOptions{});
    openSettings(app);
    app.answer("Panel/Rows/Pages/Help");
    const auto helpDesk = KesmarHelpDesk::Instance();
    ASSERT_TRUE(helpDesk->IsHelpDeskOpen());
    Player::Instance()->RestartSession(AccountAction::None);
    ASSERT_TRUE(runUntil(app, splashOffersPlay));
    // Comparing the whole list shows two things at once: the old object has survived the restart,
    // and no second one has been made beside it.
    EXPECT_EQ(Engine::findAll<KesmarHelpDesk>(), std::vector{helpDesk});
    EXPECT_FALSE(helpDesk->IsHelpDeskOpen());
}

} // namespace
} // namespace Dunmere
