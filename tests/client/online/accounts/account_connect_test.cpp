/*
 * Plays the linking of a game to a network account against a test server that already knows two
 * players, each with progress of their own. A scripted sign-in starts the connect, watch() answers
 * the popups and condenses them into a short story, and expectSettled() then compares session,
 * save and server. Some tests choose between the two games in the conflict popup, others restart
 * the session or the app midway. The parameterized tests disturb one request of the connect at a
 * time, first with an error and then with silence. The last test signs in from the title screen
 * through the device's dialog.
 */
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/views/spinner_popup.h"
#include "client/online/accounts/account_conflict_popup.h"
#include "client/online/accounts/account_disconnect_popup.h"
#include "client/online/accounts/account_login_popup.h"
#include "client/online/session/session_manager.h"
#include "client/online/sync/network_error_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/services/helpdesk/settings_popup.h"
#include "client/support/synced_app.h"
#include "client/support/test_server.h"
#include "client/world/hud/meta_hud.h"
#include "client/world/world_scene.h"
#include "engine/device/preferences.h"
#include "engine/device/sign_in.h"

#include <gtest/gtest.h>

namespace Dunmere {
namespace {

using Engine::SignIn;
using Kesmar::UI::PopupHost;

// The player has won one level. Another one has won three, and owns the network's account "theirs".
class AccountConnect : public testing::Test {
protected:
    AccountConnect() {
        {
            // Player and SessionManager are reached through Instance(), so this app has to be gone
            // before the player's own starts. Its wins are flushed because the server must keep
            // them, and its id is read while it still runs.
            SyncedApp other(server);
            SessionManager::Instance()->AddNetwork(Velcor::FacebookNetworkCredentialsBuilder::Create("theirs"), {});
            for (int level = 0; level < 3; ++level) other.winAtOnce();
            other.flush();
            m_theirs = Player::Instance()->SaveFileUserId();
        }
        start();
        // This win is not flushed, so a connect may begin while the server does not know it yet.
        app->winAtOnce();
        m_mine = Player::Instance()->SaveFileUserId();
    }

    // The old app is destroyed first; the assignment alone would build the new one while the old
    // still ran. Both use the same data folder, so the new app finds the saves of the old one, as
    // after a real restart.
    void start() {
        app.reset();
        app = std::make_unique<SyncedApp>(server, GameOptions{.data = m_folder.path()});
    }

    void openSettings() {
        app->run(0.2f);
        tapAt(*app, app->find<Highfold::MetaHUD>(), "Safe/Settings/Body/Button");
        app->waitFor<SettingsPopup>();
    }

    void signInAs(const std::string& token) {
        // The token is captured by value because the script is called after this function has
        // returned. It gives the same account whichever network is asked.
        SignIn::setScript([token](const std::string&) { return SignIn::Answer{.account = SignIn::accountOf(token)}; });
        openSettings();
        app->answer("Panel/Rows/Account/Connect");
        server.forgetRequests();
        tapAt(*app, PopupHost::TopmostPopup(), "Panel/Networks/Facebook");
    }

    // Answers the popups as they come, and names them, until one needs a choice or nothing more happens.
    std::string watch() {
        std::string story;
        for (;;) {
            // A popup asks something if it is on top, active and neither the spinner nor the
            // settings, which stay open below the connect. During a change of scenes nothing
            // counts as a question.
            const auto asks = [] {
                const auto top = PopupHost::TopmostPopup();
                return top && top->isActive() && !Engine::as<SpinnerPopup>(top) && !Engine::as<SettingsPopup>(top) &&
                       !SceneManager::Instance()->IsChangingScene();
            };
            // The "..." marks a wait that ran out, either because all is done or because an answer
            // is still missing. Tests tell the two apart by the state of the session.
            if (!runUntil(*app, asks, 10, 0.05f)) return story + "...";
            app->run(0.3f);
            const auto top = PopupHost::TopmostPopup();
            // The list of networks and the conflict stay open, since the test has to choose there.
            // The login popup is confirmed here, so after "connected" it no longer covers the
            // settings.
            if (Engine::as<AccountLoginInfoPopup>(top)) return story + "networks";
            if (Engine::as<AccountConflictPopup>(top)) return story + "conflict";
            if (Engine::as<AccountLoginPopup>(top)) {
                app->answer("Panel/Continue");
                return story + "connected";
            }
            story += "error ";
            app->answer(top->GetContent<bool>("canRetry") ? "Panel/Question/No" : "Panel/Notice/Confirm");
            // "error " has six characters, so the eleventh error in a row makes 66 and ends the
            // loop. Without this a popup that kept coming back would hang the test.
            if (story.size() > 60) return story;
        }
    }

    void keepProgress() { tapAt(*app, PopupHost::TopmostPopup(), "Panel/Current/Choose"); }

    void type(const std::string& text) {
        app->type(text);
        app->step();
    }

    // Session and save are those of one player, nothing of the connect is left, and the server has both games unmixed.
    void expectSettled(bool isMine, AccountType linked) {
        const auto session = SessionManager::Instance();
        EXPECT_EQ(Player::Instance()->SaveFileUserId(), isMine ? m_mine : m_theirs);
        EXPECT_EQ(session->GetAccountID(), Player::Instance()->SaveFileUserId());
        EXPECT_EQ(Player::Instance()->SagaProgress(), isMine ? 1 : 3);
        EXPECT_EQ(session->AccountType(), linked);
        EXPECT_FALSE(session->IsAccountConnectInProgress());
        // The back button is disabled while a connect runs, so it must be given back however the
        // connect ended.
        EXPECT_FALSE(Kesmar::Managers::InputManager::Instance()->DisableBackButton);
        EXPECT_FALSE(PopupHost::IsOpen<SpinnerPopup>());
        EXPECT_EQ(app->flush(), ServerRequestStatus::Success);
        app->expectInSync();
        EXPECT_EQ(server.responder().StateOf(m_theirs).value().SagaProgress, 3);
        // The win may never have been sent if the player went over to the other game, so 0 is
        // allowed here. More than 1 would mean that the other game's wins were mixed in. The other
        // game keeps its 3 in either case.
        EXPECT_LE(server.responder().StateOf(m_mine).value().SagaProgress, 1);
    }

    // The server and the folder are declared before the app, so they are destroyed after it and
    // outlive its last use of them.
    TestServer server;
    const TestFolder m_folder;
    std::unique_ptr<SyncedApp> app;
    std::string m_mine, m_theirs;
};

TEST_F(AccountConnect, ANewNetworkJoinsThePlayerAndCanLeaveAgain) {
    signInAs("new");
    EXPECT_EQ(watch(), "connected");
    expectSettled(true, AccountType::Facebook);
    const auto settings = PopupHost::TopmostPopup();
    EXPECT_EQ(textAt(settings, "Panel/Rows/Account/State"), "Connected with Facebook");
    EXPECT_EQ(Player::Instance()->Data().facebookAccessToken, "new");

    server.fail("accounts/unlink", TestServer::gone(), 1);
    // The fault holds for one request, so the first disconnect fails with two error popups and the
    // second succeeds. Success ends in an AccountLoginPopup too, which watch() names "connected"
    // although the network is now removed.
    for (const std::string story : {"error error ...", "connected"}) {
        app->answer("Panel/Rows/Account/Disconnect");
        tapAt(*app, app->waitFor<AccountDisconnectPopup>(), "Panel/Disconnect");
        EXPECT_EQ(watch(), story);
    }
    EXPECT_TRUE(app->log().has(Engine::Log::Error, "Failed to remove network"));
    expectSettled(true, AccountType::None);
    EXPECT_EQ(textAt(settings, "Panel/Rows/Account/State"), "Not connected");
    EXPECT_EQ(Player::Instance()->Data().facebookAccessToken, "");
}

TEST_F(AccountConnect, ALinkWhoseAnswerWasLostIsFoundAtTheNextTry) {
    server.fail("accounts/link", TestServer::lostAnswer(), 1);
    signInAs("new");
    EXPECT_EQ(watch(), "networks");
    server.forgetRequests();
    tapAt(*app, PopupHost::TopmostPopup(), "Panel/Networks/Facebook");
    EXPECT_EQ(watch(), "connected");
    // The server made the link although its answer was lost. The second try must notice this by
    // itself, without sending another request under /accounts/.
    EXPECT_EQ(server.count("/accounts/"), 0);
    expectSettled(true, AccountType::Facebook);
}

TEST_F(AccountConnect, KeepingTheProgressTakesTheNetworkFromTheOtherGame) {
    signInAs("theirs");
    ASSERT_EQ(watch(), "conflict");
    const auto conflict = PopupHost::TopmostPopup();
    // The popup names the level to be played next: one win gives level 2, three wins give level 4.
    EXPECT_NE(textAt(conflict, "Panel/Current/Progress").find(R"(name="level"> 2 )"), std::string::npos);
    EXPECT_NE(textAt(conflict, "Panel/Existing/Progress").find(R"(name="level"> 4 )"), std::string::npos);

    EXPECT_EQ(app->flush(), ServerRequestStatus::Error) << "The win must not be sent as the other player's";
    // The back key must not close the conflict, because the session would be left without a
    // decision on which game it belongs to.
    app->key(Engine::Key::Back);
    app->run(0.3f);
    ASSERT_EQ(PopupHost::TopmostPopup(), conflict);

    keepProgress();
    EXPECT_EQ(watch(), "connected");
    expectSettled(true, AccountType::Facebook);
}

// An error in the log would fail the test.
TEST_F(AccountConnect, NothingIsSentWhileTheSessionIsNobodys) {
    // The login answer is held back for 3 seconds, so the flush after 1 second falls into the gap
    // between the two players. It has to be refused, and the connect still has to reach the
    // conflict afterwards.
    server.fail("accounts/login", TestServer::late(3), 1);
    signInAs("theirs");
    app->run(1);
    EXPECT_EQ(app->flush(), ServerRequestStatus::Error);
    EXPECT_EQ(watch(), "conflict");
}

TEST_F(AccountConnect, LoadingTheOtherGameNeedsAnOkAndRestarts) {
    // A mark in the preferences of the first game, which has to be gone once the other game is
    // loaded.
    Engine::Preferences::set("OfTheFirstGame", 1);
    signInAs("theirs");
    ASSERT_EQ(watch(), "conflict");
    app->answer("Panel/Existing/Choose");
    // The trailing space makes the word wrong, so confirming does nothing and Cancel leads back to
    // the conflict. Case does not matter, as "oK" below shows.
    type("ok ");
    app->answer("Panel/Confirm");
    app->answer("Panel/Cancel");
    ASSERT_EQ(watch(), "conflict");

    app->answer("Panel/Existing/Choose");
    type("oK");
    app->answer("Panel/Confirm");
    EXPECT_EQ(watch(), "connected");
    untilWorldShowsPlayButton(*app);
    expectSettled(false, AccountType::Facebook);
    EXPECT_FALSE(Engine::Preferences::has("OfTheFirstGame"));
    EXPECT_EQ(Player::Instance()->Data().facebookAccessToken, "theirs");

    // A second start from the same folder proves that the choice was saved and did not just hold
    // in the running session.
    start();
    expectSettled(false, AccountType::Facebook);
    Player::Instance()->Load(m_mine);
    EXPECT_EQ(Player::Instance()->State().SagaProgress, 1) << "The first game has kept its own save";
}

TEST_F(AccountConnect, TheOtherGameCanBeLoadedFromTheTitleScreen) {
    SignIn::setScript([](const std::string&) { return SignIn::Answer{.account = SignIn::accountOf("theirs")}; });
    // This restart leads to the title screen, where the player can sign in before playing. The
    // script is set beforehand and answers whichever network is pressed.
    Player::Instance()->RestartSession(AccountAction::None);
    ASSERT_TRUE(runUntil(*app, splashOffersPlay));
    app->tapOn("Cover/Front/SignIn");
    ASSERT_EQ(watch(), "networks");
    tapAt(*app, PopupHost::TopmostPopup(), "Panel/Networks/Facebook");
    ASSERT_EQ(watch(), "conflict");
    app->answer("Panel/Existing/Choose");
    type("OK");
    app->answer("Panel/Confirm");
    EXPECT_EQ(watch(), "connected");
    untilWorldShowsPlayButton(*app);
    expectSettled(false, AccountType::Facebook);
}

TEST_F(AccountConnect, ARestartOfTheSessionUnderTheConflictReturnsToThePlayer) {
    signInAs("theirs");
    ASSERT_EQ(watch(), "conflict");
    // No choice has been made yet, so the restart must drop the half-finished connect and come
    // back to the own game without a linked network.
    Player::Instance()->RestartSession(AccountAction::None);
    untilSceneStands(*app);
    untilWorldShowsPlayButton(*app);
    expectSettled(true, AccountType::None);
}

TEST_F(AccountConnect, AnUnknownAccountOfTheLinkedNetworkBeginsAGameOfItsOwn) {
    signInAs("first");
    ASSERT_EQ(watch(), "connected");
    // Without signing out, the network would still hold "first". The server knows no game for
    // "second", so no conflict comes up and the player gets a new id with progress 0.
    SignIn::signOut("Facebook");
    SignIn::setScript([](const std::string&) { return SignIn::Answer{.account = SignIn::accountOf("second")}; });
    PopupHost::Show<AccountLoginInfoPopup>();
    app->run(0.3f);
    tapAt(*app, PopupHost::TopmostPopup(), "Panel/Networks/Facebook");
    EXPECT_EQ(watch(), "connected");
    untilWorldShowsPlayButton(*app);
    EXPECT_TRUE(app->log().has(Engine::Log::Error, "### User mismatch"));
    EXPECT_NE(Player::Instance()->SaveFileUserId(), m_mine);
    EXPECT_EQ(Player::Instance()->SagaProgress(), 0);
    EXPECT_FALSE(Kesmar::Managers::InputManager::Instance()->DisableBackButton);
}

// The requests of a connect that keeps the progress, in their order.
struct ConnectStep {
    const char* name;
    const char* address;
    // Tells when the fault is set. "accounts/link" is requested both before and after the choice,
    // so the address alone could not single out the second request.
    bool isAfterChoice;
    const char* storyOfFailure;
    AccountType linkedAfterFailure = AccountType::None;
};

class AccountConnectStep : public AccountConnect, public testing::WithParamInterface<ConnectStep> {
protected:
    std::string connectWith(TestServer::Fault fault) {
        const ConnectStep& step = GetParam();
        if (!step.isAfterChoice) server.fail(step.address, fault, 1);
        signInAs("theirs");
        const std::string story = watch();
        // A story that does not end in a conflict has stopped early, and there is no choice to
        // make. Otherwise both parts are joined: for Profile, "error conflict" and "connected"
        // give "error conflict connected".
        if (!story.ends_with("conflict")) return story;
        if (step.isAfterChoice) server.fail(step.address, fault, 1);
        keepProgress();
        return story + " " + watch();
    }
};

TEST_P(AccountConnectStep, Fails) {
    EXPECT_EQ(connectWith(TestServer::answer(500)), GetParam().storyOfFailure);
    // The errors are fetched without being compared, since the failed request logs some and an
    // error left in the log would fail the test.
    app->log().texts(Engine::Log::Error);
    expectSettled(true, GetParam().linkedAfterFailure);
}

TEST_P(AccountConnectStep, IsUnderWayWhenTheGameEnds) {
    // The request gets no answer, so watch() runs out of time under the spinner with the connect
    // still open. The restart then cuts it off, and at whichever step that happens the player must
    // come back unlinked with the own game.
    EXPECT_TRUE(connectWith(TestServer::silent()).ends_with("..."));
    EXPECT_TRUE(SessionManager::Instance()->IsAccountConnectInProgress());
    EXPECT_TRUE(Kesmar::Managers::InputManager::Instance()->DisableBackButton);
    tapAt(*app, PopupHost::Get<SettingsPopup>(), "Panel/Rows/Account/Connect");
    EXPECT_TRUE(Engine::as<SpinnerPopup>(PopupHost::TopmostPopup())) << "No second connect may begin meanwhile";
    start();
    expectSettled(true, AccountType::None);
}

INSTANTIATE_TEST_SUITE_P(
    AccountConnect, AccountConnectStep,
    testing::Values(ConnectStep{"Link", "accounts/link", false, "networks"},
                    ConnectStep{"Login", "accounts/login", false, "networks"},
                    ConnectStep{"Profile", "player/profile", false, "error conflict connected", AccountType::Facebook},
                    ConnectStep{"Unlink", "accounts/unlink", true, "conflict networks"},
                    ConnectStep{"Restore", "accounts/restore", true, "conflict error connected", AccountType::Facebook},
                    ConnectStep{"SecondLink", "accounts/link", true, "conflict networks"}),
    [](const auto& row) { return row.param.name; });

// Through the device's own dialog.
TEST(AccountConnectOnTheTitleScreen, EachNetworkCanBeCancelledAndConnected) {
    for (const AccountType type : {AccountType::Facebook, AccountType::Apple, AccountType::Google}) {
        // The name of the enum value serves as the button's path and as the key of the device's
        // account, so the three have to match.
        const std::string network(Base::enumName(type));
        SCOPED_TRACE(network);
        TestServer server;
        SplashApp app({.server = &server});
        const auto press = [&](const std::string& path) {
            app.run(0.4f);
            tapAt(app, PopupHost::TopmostPopup(), path);
        };
        const auto pressBackKey = [&] {
            app.run(0.4f);
            app.key(Engine::Key::Back);
            app.run(0.1f);
        };
        ASSERT_TRUE(runUntil(app, splashOffersPlay));
        app.step();
        app.tapOn("Cover/Front/SignIn");
        press("Panel/Close");
        ASSERT_TRUE(splashOffersPlay());
        app.step();
        app.tapOn("Cover/Front/SignIn");

        press("Panel/Networks/" + network);
        // The first back key cancels the device's dialog, the second closes the notice about it.
        // The list of networks must still be there for the next press.
        pressBackKey();
        EXPECT_EQ(textAt(PopupHost::Get<NetworkErrorPopup>(), "Panel/Title"), "Sign-in cancelled");
        pressBackKey();

        press("Panel/Networks/" + network);
        app.tapOn("Dialog/Panel/Buttons/Confirm");
        ASSERT_TRUE(runUntil(app, [] { return PopupHost::IsOpen<AccountLoginPopup>(); }));
        pressBackKey();
        EXPECT_TRUE(runUntil(app, [] { return bool(WorldScene::Instance()); }));
        EXPECT_EQ(Player::Instance()->AccountType(), type);
        const std::string token = SignIn::account(network).value().token;
        // The token is a credential, so it must not turn up in the info log.
        EXPECT_FALSE(app.log().has(Engine::Log::Info, token));
    }
}

} // namespace
} // namespace Dunmere
