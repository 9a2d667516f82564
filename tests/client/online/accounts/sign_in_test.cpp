/*
 * Tests the steps around signing in: the managers of the three networks, the popup that offers
 * them, the consent to the terms and the question about tracking. Network answers come from a
 * script or from taps in the device's dialog, and backend answers from a test server whose faults
 * can be set for one request or until it is healed. Results are gathered through callbacks, so the
 * tests also see when one is missing or comes twice. The apps and the device's records are shared
 * state, which is why several tests set it anew for each row.
 */
#include "client/data/player.h"
#include "client/devtools/cheats/debug_popup.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/online/accounts/account_login_popup.h"
#include "client/online/accounts/apple_sign_in_manager.h"
#include "client/online/accounts/consent_popup.h"
#include "client/online/accounts/facebook_manager.h"
#include "client/online/accounts/google_sign_in_manager.h"
#include "client/online/accounts/tracking_authorization_handler.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/velcor_login_system.h"
#include "client/online/sync/network_error_popup.h"
#include "client/support/career_app.h"
#include "client/support/test_server.h"
#include "engine/device/browser.h"
#include "engine/device/tracking.h"

#include <gtest/gtest.h>

namespace Dunmere {
namespace {

using Engine::SignIn;
using Facebook::FacebookManager;
using Kesmar::UI::PopupHost;
using SignInResults = std::vector<NetworkProviderManagerResult>;

TEST(SignInManagers, EachAnswerOfANetworkIsOneResult) {
    using enum NetworkProviderManagerResult;
    LevelApp app;
    INetworkProviderManager* const managers[] = {FacebookManager::Instance().get(),
                                                 AppleSignInManager::Instance().get(),
                                                 Highfold::GoogleSignInManager::Instance().get()};
    // The outcome decides, not the error text: the second row carries an error beside its account
    // and still counts as a success.
    const std::pair<SignIn::Answer, NetworkProviderManagerResult> cases[] = {
        {{.account = SignIn::accountOf("token")}, Success},
        {{.account = SignIn::accountOf("token"), .error = "1001"}, Success},
        {{.outcome = SignIn::Outcome::Canceled}, Canceled},
        {{.outcome = SignIn::Outcome::Error, .error = "NetworkError"}, Error},
    };
    for (INetworkProviderManager* manager : managers) {
        for (const auto& row : cases) {
            SignIn::setScript([&](const std::string&) { return row.first; });
            SignInResults results;
            manager->Login([&](NetworkProviderManagerResult result) { results.push_back(result); });
            app.run(0.2f);
            // Comparing the whole list catches a callback that comes twice as well as one that
            // never comes.
            EXPECT_EQ(results, SignInResults{row.second});
            EXPECT_EQ(manager->IdToken(), row.first.account.token);
            // Logging out after each row keeps an account from reaching the next one, where a
            // cancelled login would otherwise find it.
            manager->Logout();
            EXPECT_EQ(manager->UserId(), "");
        }
    }
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Sign in with Apple failed"));
}

TEST(SignInManagers, ASecondSocialLoginWaitsForTheFirstAndTheTokenCanBeExpired) {
    using enum NetworkProviderManagerResult;
    WorldApp app;
    const auto manager = FacebookManager::Instance();
    SignInResults results;
    // The second login starts while the dialog of the first is open. It must not ask the device
    // again, so one confirmation yields two results and a single request.
    for (int i = 0; i < 2; ++i) manager->Login([&](NetworkProviderManagerResult result) { results.push_back(result); });
    app.run(0.1f);
    // While the dialog is open the session may not be restarted.
    EXPECT_FALSE(Player::Instance()->CanRestartSession());
    app.tapOn("Dialog/Panel/Buttons/Confirm");
    app.run(0.1f);
    EXPECT_EQ(results, (SignInResults{Success, Success}));
    EXPECT_EQ(SignIn::requests().size(), 1u);

    // Without cheats the call must change nothing, so that case runs first and finds the player
    // still logged in. With cheats the token expires and the debug popup opens.
    for (const bool hasCheats : {false, true}) {
        setCheats(hasCheats);
        manager->ForceExpireAccessToken({});
        app.run(0.1f);
        EXPECT_EQ(FacebookManager::IsLoggedIn(), !hasCheats);
        EXPECT_EQ(PopupHost::IsOpen<DebugPopup>(), hasCheats);
    }
}

TEST(SignInManagers, ASocialNetworkThatDoesNotStartIsAnErrorAndNoEndlessWait) {
    // The app does not wait for the login, so that the failure can be set before the social
    // network starts up.
    LevelApp app({.waitsForLogin = false});
    Engine::SocialNetwork::record().failsToInitialise = true;
    untilLoggedIn(app);
    SignInResults results;
    FacebookManager::Instance()->Login([&](NetworkProviderManagerResult result) { results.push_back(result); });
    app.run(0.1f);
    EXPECT_EQ(results, SignInResults{NetworkProviderManagerResult::Error});
}

TEST(SignInManagers, TheSocialNetworkUsesDataFreelyOnlyWhileThePlayerAllowsIt) {
    for (const bool knowsConsents : {true, false}) {
        TestServer server;
        // If the list of consents cannot be had, the network must be told to restrict its data
        // processing, which shows as a non-empty record. The event is passed on in both cases.
        if (!knowsConsents) server.fail("consents/list", TestServer::gone());
        SplashApp app({.server = &server});
        ASSERT_TRUE(runUntil(app, splashOffersPlay));
        Signals::Fire<GameEvents::SingularEventSent>(std::string("level_5"));
        EXPECT_EQ(Engine::SocialNetwork::record().dataProcessing.empty(), knowsConsents);
        EXPECT_EQ(Engine::SocialNetwork::record().events.back(), "level_5");
    }
}

TEST(SignInPopup, OffersToTryAgainBeforeTheBackendLogin) {
    TestServer server;
    // No count is given, so the fault lasts until heal(). The backend login cannot finish before
    // that, and choosing a network brings up the error popup instead of the sign-in.
    server.fail("/backend/", TestServer::gone());
    CareerApp app(GameOptions{.server = &server});
    PopupHost::Show<AccountLoginInfoPopup>();
    app.run(0.4f);
    app.answer("Panel/Networks/Apple");
    ASSERT_TRUE(PopupHost::IsOpen<NetworkErrorPopup>());
    server.heal();
    runUntil(
        app, [] { return VelcorLoginSystem::Instance()->DependencyManager().IsSystemInitialized(); }, 30, 0.1f);
    // The recovered backend must not start the sign-in by itself; the request goes out once the
    // player says yes to another try.
    EXPECT_TRUE(SignIn::requests().empty());
    app.answer("Panel/Question/Yes");
    EXPECT_EQ(SignIn::requests(), std::vector<std::string>{"Apple"});
}

TEST(ConsentPopup, ClosesOnlyWhenTheBackendHasTheAnswer) {
    TestServer server;
    CareerApp app(GameOptions{.server = &server});
    std::vector<Velcor::Consents::Answer> answers;
    const auto show = [&](std::shared_ptr<ConsentPopup::TosConsent> tos) {
        ConsentPopup::Show(tos, [&](Velcor::Consents::Answer answer) { answers.push_back(answer); });
    };
    std::string failure;
    const auto fail = [&](Velcor::TosDialog::ErrorCode, const std::string& message) { failure = message; };
    // An empty list is a valid answer but lacks the terms, so fail is called and no popup opens.
    // The fault holds for one request, and the second Initialize gets the real list.
    server.fail("consents/list", TestServer::answer(200, R"({"consents":[]})"), 1);
    ConsentPopup::Initialize(show, fail);
    app.run(0.1f);
    EXPECT_EQ(failure, "Missing tos consent!");

    ConsentPopup::Initialize(show, fail);
    const auto popup = app.waitFor<ConsentPopup>();
    EXPECT_EQ(textAt(popup, "Panel/Info/Text"), "Read the terms");
    app.answer("Panel/Info");
    ASSERT_EQ(Engine::Browser::opened().size(), 1u);
    EXPECT_NE(Engine::Browser::opened()[0].find("/pages/terms"), std::string::npos);

    // The first answer is lost on its way. The popup has to stay open and the callback silent, so
    // that the player can accept again and the caller hears of one Yes.
    server.fail("consents/answer", TestServer::gone(), 1);
    app.answer("Panel/Accept");
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Failed to update consent answer: NetworkError"));
    app.log().texts(Engine::Log::Error);
    app.answer("Panel/Notice/Confirm");
    EXPECT_TRUE(answers.empty());
    app.answer("Panel/Accept");
    EXPECT_EQ(answers, std::vector{Velcor::Consents::Answer::Yes});
    EXPECT_TRUE(PopupHost::Empty());
}

TEST(TrackingCheck, AsksOnlyWhereAndAsOftenAsItMay) {
    using Permission = Engine::TrackingPermission;
    using Placement = Highfold::TrackingAuthorizationHandler::Placement;
    struct Case {
        const char* why;
        // The level the player stands before, the level stored at the last check and the number of
        // requests made so far.
        int level, lastChecked, requested;
        bool asks;
        int lastCheckedAfter;
        Placement placement = Placement::AfterLevelComplete;
        Permission::Status status = Permission::Status::NotDetermined;
    };
    TestServer server;
    LevelApp app({.server = &server});
    CareerApp::config().clientConfig.trackingAuthorizationParameters =
        Core::GameShared::TrackingAuthorizationParameters{
            .maximumRequestTimes = 2, .requestPlacement = Placement::AfterLevelComplete, .afterLevel = 10};
    // With a limit of 2 requests and level 10 to be passed, the first row asks: 11 is past 10,
    // differs from the last check, and 1 request is below 2. The other rows each break one
    // condition. The stored level moves on in "too early" (9 to 10) and "answered" (10 to 11), but
    // stays at 10 when the requests are used up or the placement differs, so these two must be
    // ruled out before it is written.
    for (const Case& row :
         {Case{"past the level", 11, 10, 1, true, 11},
          {"too early", 10, 9, 0, false, 10},
          {"the same level again", 11, 11, 0, false, 11},
          {"often enough", 11, 10, 2, false, 10},
          {"another placement", 11, 10, 0, false, 10, Placement::AfterLogin},
          {"answered", 11, 10, 0, false, 11, Placement::AfterLevelComplete, Permission::Status::Denied}}) {
        SCOPED_TRACE(row.why);
        CareerApp::standBefore(row.level);
        // The second value is what the player will answer. No row starts as Authorized, so finding
        // that status afterwards proves that the question was asked.
        Permission::makeAvailable(row.status, Permission::Status::Authorized);
        auto& state = Player::Instance()->LocalData().appTracking;
        state.lastCheckedLevelNumber = row.lastChecked;
        state.requestedTimes = row.requested;
        const auto session = SessionManager::Instance();
        const Running check = Kesmar::RunCoroutine(
            session->object(), session->TrackingAuthorizationHandler()->TrackingAuthorizationCheck(row.placement));
        EXPECT_TRUE(runUntil(
            app, [&] { return check->IsFinished(); }, 1));
        EXPECT_EQ(Permission::status() == Permission::Status::Authorized, row.asks);
        // The boolean adds 1 when the question was asked, so the first row goes from 1 to 2 and
        // the others keep their number.
        EXPECT_EQ(state.requestedTimes, row.requested + row.asks);
        EXPECT_EQ(state.lastCheckedLevelNumber, row.lastCheckedAfter);
    }
}

} // namespace
} // namespace Dunmere
