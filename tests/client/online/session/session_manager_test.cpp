/*
 * Tests the session's owner and its wrapper against a test server that can be told to fail. The
 * fixture logs in before each of its tests; a test then queues faults by address, calls the
 * session, lets time pass and compares the answers, the popups, the log and the number of
 * requests. The fault added last is used first, and one with a count is used up after that many
 * requests, so a lasting fault is queued before the exception to it. Callbacks add words to one
 * string, which shows their order as well as their number.
 */
#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/spinner_popup.h"
#include "client/level_ui/inventory/hard_iap_finder.h"
#include "client/online/backend/billing.h"
#include "client/online/backend/server_settings.h"
#include "client/online/session/session_manager.h"
#include "client/online/session/velcor_wrapper.h"
#include "client/online/sync/network_error_popup.h"
#include "client/support/test_server.h"
#include "client/support/world_app.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;
using Velcor::NetworkProvider;

namespace {

class SessionOwner : public testing::Test {
protected:
    SessionOwner() { untilLoggedIn(app); }

    // The condition is never true, so this runs the full time, in frames of a tenth of a second to
    // keep long waits cheap.
    void pass(float seconds) {
        runUntil(
            app, [] { return false; }, seconds, 0.1f);
    }
    void answerRetry(bool retries) {
        ASSERT_TRUE(runUntil(app, PopupHost::IsOpen<NetworkErrorPopup>, 1));
        // A popup ignores presses while it is still appearing, so it gets a second before the tap.
        // The second after the tap lets the chosen way take effect, such as a new request and its
        // popup.
        app.run(1);
        tapAt(app, PopupHost::Get<NetworkErrorPopup>(), retries ? "Panel/Question/Yes" : "Panel/Question/No");
        app.run(1);
    }
    SessionManager::FlagCallback noted() {
        // Appending keeps a callback that comes twice, or not at all, from going unnoticed.
        return [this](bool answer) { answers += answer ? "yes " : "no "; };
    }
    void link() { session->AddNetwork(Velcor::GoogleNetworkCredentialsBuilder::Create("app", "token"), noted()); }

    // The server comes before the app, which holds a pointer to it: members are built in this
    // order and destroyed in reverse. The session is asked for once the app stands.
    TestServer server;
    SplashApp app{{.server = &server}};
    const Ref<SessionManager> session = SessionManager::Instance();
    std::string answers;
};

} // namespace

TEST(SessionOwnerOffline, FailsEveryRequestInALaterFrame) {
    LevelApp app;
    const auto session = SessionManager::Instance();
    int failures = 0;
    // One callback for calls that report an error, one for calls whose answer is empty or false;
    // both raise the same counter.
    const auto failed = [&](const auto&...) { ++failures; };
    const auto refused = [&](const auto& answer) { failures += !answer; };
    session->GetAccessToken(refused, false);
    session->GetAppConfig(refused);
    session->RemoveNetwork(NetworkProvider::ProviderGoogle, refused);
    session->RegisterPlayer([&](auto result) { failures += result == SessionManager::Result::NetworkUnavailable; });
    session->LoadAssets({"a"}, {}, failed);
    session->LoadAssetsMetadata({"a"}, {}, failed);
    session->RefreshConsents("", {}, failed);
    session->UpdateConsentAnswer("tos", "1", Velcor::Consents::Answer::Yes, {}, failed);
    // None may call back from within the call itself, since callers may not be ready for it. A
    // frame later all eight have failed.
    EXPECT_EQ(failures, 0);
    app.run(0.1f);
    EXPECT_EQ(failures, 8);
    // Joined, the three are empty only if each of them is.
    EXPECT_EQ(session->GetAccountID() + session->GetCustomerID() + session->GetRefreshToken(), "");
    EXPECT_EQ(session->AccountType(), AccountType::None);
    EXPECT_THROW(SessionManager::AppId(), std::runtime_error);
}

TEST(SessionWrapper, TellsOfTheLoginOnceAndHasNoTokenBefore) {
    TestServer server;
    // The app must not wait for the login, or the wrapper would be made too late to hear of it.
    LevelApp app({.waitsForLogin = false, .server = &server});
    const auto wrapper = Engine::make("Wrapper")->add<VelcorWrapper>();
    int logins = 0;
    wrapper->OnLogin().add([&] { ++logins; });
    // A value that no answer would give, so an empty token below proves that the callback has run,
    // and without a frame in between.
    Kesmar::IVelcorWrapper::Token token = "unanswered";
    wrapper->GetAccessToken([&](auto given) { token = given; }, true);
    EXPECT_FALSE(token || wrapper->AccessToken() || wrapper->IsLoggedIn() || !wrapper->IsAccessTokenExpired());

    untilLoggedIn(app);
    EXPECT_TRUE(logins == 1 && wrapper->AccessToken() && wrapper->IsLoggedIn() && !wrapper->IsAccessTokenExpired());
    // The token asked for by force before the login must not have led to a refresh.
    EXPECT_EQ(server.count("accounts/refresh"), 0);
    std::string failure;
    wrapper->LoadAssets(
        {"nothing"}, [](const auto&) {},
        [&](const auto&, const auto& missing, const auto& status, const auto&) {
            failure = missing.at(0) + " " + status;
        },
        {});
    app.run(0.5f);
    EXPECT_EQ(failure, "nothing ErrorAssetNotFound");
}

TEST_F(SessionOwner, RefreshesATokenOnlyWhenItMust) {
    std::optional<std::string> token;
    const auto fetch = [&](bool forces) {
        // Still there afterwards if the callback was not called, which is something else than an
        // empty token.
        token = "unanswered";
        session->GetAccessToken([&](auto given) { token = given; }, forces);
        app.run(0.1f);
        return token;
    };
    const auto first = fetch(false);
    EXPECT_EQ(first, session->GetAccessToken().Token);
    // After 3700 seconds the token is too old, so even a call without force has to fetch another.
    app.passTime(3700);
    const auto second = fetch(false);
    EXPECT_TRUE(second && second != first);
    server.fail("accounts/refresh", TestServer::gone(), 1);
    // The network failed: the caller is answered, with no token.
    EXPECT_FALSE(fetch(true));
    server.fail("accounts/refresh", TestServer::answer(410, R"({"message":"No","reason":"PlayerDeleted"})"), 1);
    // The player is deleted: the caller is not answered at all, because the game session restarts
    // instead.
    EXPECT_EQ(fetch(true), "unanswered");
    EXPECT_TRUE(app.log().has(Engine::Log::Info, "Restarting game session"));
}

TEST_F(SessionOwner, StartsBillingAfterEachLoginUntilItWorks) {
    // Billing starts after the login and needs a moment to finish.
    pass(1);
    ASSERT_EQ(session->BillingStatus(), BillingStatus::Initialized);
    HardIAPFinder finder;
    EXPECT_FALSE(finder.GetHardIAP("Sack", false));
    const auto* purse = finder.GetHardIAP("CoinPack2", false);
    ASSERT_TRUE(purse);
    // Prices are in millionths of the currency unit, so this is 4.99.
    EXPECT_EQ(purse->referencePriceMicros, 4'990'000);
    EXPECT_EQ(purse->items[0].amount, 1400);

    // Held here so that the old object can still be asked after the session has replaced it.
    const auto old = session->Billing();
    server.forgetRequests();
    // Two failures and then a success make three catalogue requests. At 1.8 seconds the status is
    // Failed, and within another second the third try has worked.
    server.fail("billing/catalogue", TestServer::gone(), 2);
    session->RestorePlayer(session->GetRefreshToken(), [](auto) {});
    EXPECT_TRUE(old->IsDisposed());
    EXPECT_EQ(session->BillingStatus(), BillingStatus::None);
    app.run(1.8f);
    EXPECT_EQ(session->BillingStatus(), BillingStatus::Failed);
    app.run(1);
    EXPECT_TRUE(session->IsBillingInitialized());
    EXPECT_EQ(server.count("billing/catalogue"), 3);
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "Failed to initialize Payment"));
}

TEST_F(SessionOwner, LinksOnceWhenAnAnswerComesAfterTheTimeOut) {
    server.fail("accounts/link", TestServer::silent());
    // Added last and so used first: the first request is answered 40 seconds late and the second
    // stays silent. The late answer must still count, and only once.
    server.fail("accounts/link", TestServer::late(40), 1);
    link();
    pass(150);
    EXPECT_EQ(answers, "yes ");
    EXPECT_EQ(server.count("accounts/link"), 2);
    EXPECT_EQ(session->AccountType(), AccountType::Google);
    EXPECT_TRUE(PopupHost::Empty());
}

TEST_F(SessionOwner, AsksBeforeItTriesALinkAgain) {
    server.fail("accounts/link", TestServer::gone());
    link();
    // In 70 seconds no second request goes out by itself; it takes the player's Yes. That one
    // fails too, and the No then gives the caller a single refusal.
    pass(70);
    EXPECT_EQ(server.count("accounts/link"), 1);
    answerRetry(true);
    answerRetry(false);
    EXPECT_EQ(answers, "no ");
    EXPECT_EQ(server.count("accounts/link"), 2);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Failed to add network ErrorNetworkFailure"));
}

TEST_F(SessionOwner, DropsANetworkFromTheSaveOnlyWhenTheBackendHas) {
    session->DisconnectAccount(false, noted());
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Trying to disconnect non-existing account"));
    link();
    pass(1);
    // Refers to the field in the save itself, so the checks below see what the session does to it.
    std::string& token = Player::Instance()->Data().googleIdentityToken = "token";
    server.fail("accounts/unlink", TestServer::gone(), 1);
    session->DisconnectAccount(false, noted());
    answerRetry(false);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Failed to remove network"));
    // The backend still has the link, so the save must keep its token.
    EXPECT_EQ(token, "token");

    session->DisconnectAccount(false, noted());
    EXPECT_TRUE(PopupHost::IsOpen<SpinnerPopup>());
    pass(2);
    // In order: nothing to disconnect, linked, unlinking given up, unlinked.
    EXPECT_EQ(answers, "no yes no yes ");
    EXPECT_EQ(token, "");
    EXPECT_TRUE(PopupHost::Empty() && !session->IsLinkedWithGoogle());
}

TEST_F(SessionOwner, GivesAllWhoAskForConsentsOneAnswer) {
    const auto refresh = [&] {
        // Each case starts with no requests and no answers, so the count below is its own.
        server.forgetRequests();
        answers.clear();
        for (int caller = 0; caller < 2; ++caller) {
            session->RefreshConsents(
                "", [&](const auto&) { answers += "list "; }, [&](auto, const auto&) { answers += "error "; });
        }
        pass(1);
        // Both callers ask in the same frame and share one request.
        EXPECT_EQ(server.count("consents/list"), 1);
        // The permissions follow the callers' answers. Without a sale the text ends in a space,
        // which the expected strings below repeat.
        return answers + (session->CanShowPersonalizedOffers() ? "offers " : "") +
               (session->CanSellPersonalInfo() ? "sale" : "");
    };
    const auto refreshWith = [&](const std::string& offers, const std::string& sale) {
        server.fail("consents/list",
                    TestServer::answer(200, R"({"consents":[{"Id":"gdpr.personalised-offers","Answer":")" + offers +
                                                R"("},{"Id":"sell-personal-info","Answer":")" + sale + R"("}]})"),
                    1);
        return refresh();
    };
    EXPECT_EQ(refresh(), "list list offers sale");
    server.fail("consents/list", TestServer::gone(), 1);
    // After a failure personalised offers are off, although they were allowed a moment ago, while
    // the sale stays allowed.
    EXPECT_EQ(refresh(), "error error sale");
    EXPECT_EQ(refreshWith("YES", "NO"), "list list offers ");
    // An obsolete answer counts as no consent to offers but does not forbid the sale.
    EXPECT_EQ(refreshWith("OBSOLETE", "OBSOLETE"), "list list sale");
    server.fail("consents/list", TestServer::answer(200, "{}"), 1);
    // An answer without a list still reaches the callers as a list, yet allows neither.
    EXPECT_EQ(refresh(), "list list ");
}

TEST_F(SessionOwner, LogsOnlyFailuresOfTheNetworkAsWarnings) {
    server.fail("/configuration", TestServer::gone(), 1);
    session->GetAppConfig([&](const auto& json) { answers += json ? "json " : "none "; });
    pass(1);
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "Failed to fetch App Configuration"));
    // The request succeeds but its body is not JSON, which is logged as an error; the broken
    // connection above was a warning. The caller gets nothing either way.
    server.fail("/configuration", TestServer::answer(200, "?"), 1);
    session->GetAppConfig([&](const auto& json) { answers += json ? "json " : "none "; });
    pass(1);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Failed to fetch App Configuration"));
    EXPECT_EQ(answers, "none none ");
    EXPECT_EQ(SessionManager::GetGameLogURL(7), std::string(TestServer::Address) + "/dashboard/apps/" +
                                                    ServerSettings::Of(BuildInfo::Environment::Local).clientId +
                                                    "/tools/gamelogs/7");
}
