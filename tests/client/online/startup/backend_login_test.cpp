/*
 * Tests the login from start to end: which session the game asks for, what it does when the
 * backend refuses or is out of reach, and whose save is loaded afterwards. LoginDevice prepares
 * accounts, saves and tokens while nothing but the player is awake; answer then queues the
 * backend's replies, and watchLogin runs the game and writes what happens as a line of words.
 * saves describes the result in the same short form. The table covers combinations of saves and
 * replies, and the tests after it cover connecting, erasure, terms and a running level.
 */
#include "base/fields.h"
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/views/popup_host.h"
#include "client/online/backend/server_settings.h"
#include "client/online/backend/storage.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/startup/splash_scene.h"
#include "client/online/startup/velcor_login_system.h"
#include "client/online/sync/network_error_popup.h"
#include "client/support/career_app.h"
#include "client/support/test_server.h"
#include "engine/device/dialogs.h"
#include "engine/device/preferences.h"

#include <gtest/gtest.h>
#include <map>
#include <sstream>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

// The backend's answer to the next request for a session.
TestServer::Fault sessionAnswer(const std::string& word) {
    // An empty fault lets the request through; it serves to reach a later one, as in "ok
    // PlayerDeleted".
    if (word == "ok") return {};
    if (word == "gone") return TestServer::gone();
    if (word == "silent") return TestServer::silent();
    if (word == "404") return TestServer::answer(404, "Not found");
    // Any other word becomes the reason of a refusal: "Banned" gives a 403 with the reason Banned.
    return TestServer::answer(403, R"({"message":"No","reason":")" + word + R"("})");
}

// A device on which the accounts A and B and a guest have saves, each of which knows whose it was. Nothing has woken
// up but the player.
class LoginDevice {
public:
    // Declared before the app, which keeps a pointer to it, and so destroyed after it.
    TestServer server;
    LevelApp app{{.waitsForLogin = false, .server = &server}};

    LoginDevice(const std::string& saved, const std::string& lastSession, const std::string& rollBackTo = {}) {
        const auto backend = ServerSettings::Of(BuildInfo::Environment::Local);
        const auto player = Player::Instance();
        for (const std::string name : {"A", "B"}) {
            const auto session = std::make_shared<Velcor::Session>(
                Velcor::IdentitySessionParameters{backend.serverUrl, backend.clientId, "1", backend.clientSecret});
            // The accounts are registered through sessions of their own, so the game's session
            // knows nothing of them.
            session->RegisterPlayer([] {}, [](auto) {});
            // The library calls back only when it is updated, so the condition does that first and
            // then looks for the account.
            runUntil(app, [&] { return Velcor::Application::Update(), session->GetAccountId().has_value(); });
            m_accounts[name] = {session->GetAccountId().value(), session->RefreshToken()};
        }
        m_accounts["guest"] = {Player::GUEST_ID};
        for (const auto& [name, account] : m_accounts) {
            player->Load(account.id);
            // Writes the owner's name into each save. Later this tells whose progress is loaded,
            // even when the save has passed to another account.
            player->LocalData().lastVisitedLocation = name;
        }
        player->Load(m_accounts["B"].id); // so that whichever comes next has a file

        std::vector<Player::PlayerListItem> list;
        // Each letter names one account, so "AB" lists A before B. Only A and B may appear here:
        // the map would quietly make an empty account for another letter.
        for (const char name : saved) list.push_back(m_accounts[{name}]);
        Player::SavePlayers(list);
        player->LoadLastPlayer();
        if (!rollBackTo.empty()) {
            // Has to come after the last player was loaded, since the data belongs in the save
            // that the login will find.
            player->LocalData().sessionRollbackData = {m_accounts[rollBackTo].id, m_accounts[rollBackTo].refreshToken};
        }
        // The last session's token is stored apart from the list of players, so a test can have
        // either without the other.
        Velcor::DLQSDK::RemoveSessionRefreshToken();
        if (!lastSession.empty()) {
            Velcor::Storage::Write(Velcor::Storage::RefreshToken, m_accounts[lastSession].refreshToken);
        }
        // Registering A and B has made requests that do not belong to the story.
        server.forgetRequests();
    }

    void answer(const std::string& words) {
        std::istringstream stream(words);
        const std::vector<std::string> answers{std::istream_iterator<std::string>(stream), {}};
        // The server uses the fault added last first, so the words go in backwards: for "gone
        // Banned", Banned is added before gone, and the first request meets gone. Once the words
        // are used up, requests are answered normally.
        for (auto word = answers.rbegin(); word != answers.rend(); ++word) {
            server.fail("/backend/accounts/", sessionAnswer(*word), 1);
        }
    }

    // Requests for a session, long pauses, popups and restarts, in their order. "play": the player login has finished.
    std::string watchLogin() {
        std::string story;
        double lastNews = Engine::Time::real();
        const auto tell = [&](const std::string& news) {
            // Rounds the time since the last news to the nearest 5 seconds, so small delays do not
            // matter: 10.6 gives 12 after adding 2 and cutting, and then 10. Less than 3 seconds
            // gives 0 and is not told.
            const int pause = int(Engine::Time::real() - std::exchange(lastNews, Engine::Time::real()) + 2) / 5 * 5;
            story += (pause > 0 ? std::to_string(pause) + "s " : "") + news + " ";
        };
        std::size_t seen = 0;
        bool wasPlaying = false, wasRestarting = false;
        const auto isOver = [&] {
            const bool isIn = VelcorLoginSystem::Instance()->DependencyManager().IsSystemInitialized();
            for (; seen < server.requests().size(); ++seen) {
                const std::string& address = server.requests()[seen].address;
                // The last part of the address is the word in the story, such as restore, register
                // or refresh.
                if (address.find("/accounts/") != address.npos) tell(address.substr(address.rfind('/') + 1));
            }
            // A popup stays for some frames after it was closed; without the second condition it
            // would be told again in each of them.
            if (const auto popup = PopupHost::Get<NetworkErrorPopup>(); popup && !popup->IsDisappearing()) {
                tell("popup");
                popup->Close();
            }
            const bool isPlaying = PlayerLoginSystem::HasFinished(),
                       restarts = Player::Instance()->IsRestartingSession();
            // Told only if the player login is over before the backend login, so the word means
            // that the player plays without a session. The exchange stands first because it has to
            // run in each frame to remember the state.
            if (!std::exchange(wasPlaying, isPlaying) && isPlaying && !isIn) tell("play");
            if (!std::exchange(wasRestarting, restarts) && restarts) tell("restart");
            // Whoever is let into the game must have a game to play.
            EXPECT_TRUE(!isPlaying || Player::Instance()->HasMetaGame());
            return isIn && isPlaying;
        };
        // Cuts off the last space. After 120 seconds without an end the story gets dots instead,
        // which no expected story has, so a login that hangs shows how far it came.
        return runUntil(app, isOver, 120, 0.05f) ? story.substr(0, story.size() - 1) : story + "...";
    }

    // "new(guest) [new A]": the loaded save, whose it was, and the list of accounts.
    std::string saves() const {
        const auto player = Player::Instance();
        std::string list;
        for (const auto& account : Player::LoadPlayers()) list += (list.empty() ? "" : " ") + nameOf(account.id);
        // The name in brackets is the one the constructor wrote into the save. "new(A)" is A's
        // progress under a new account; "new()" is a game begun from nothing.
        return nameOf(player->SaveFileUserId()) + "(" + player->LocalData().lastVisitedLocation + ") [" + list + "]";
    }

private:
    std::string nameOf(const std::string& id) const {
        for (const auto& [name, account] : m_accounts) {
            if (account.id == id) return name;
        }
        // An id that the constructor did not prepare must have been registered during the test.
        return "new";
    }

    std::map<std::string, Player::PlayerListItem> m_accounts;
};

struct LoginCase {
    // The saved accounts, the owner of the stored token and the account to roll back to are what
    // the device starts with. The answers are queued for its requests; story and saves are what
    // must come out. SecondAccount, for example: A is Banned, so its restore is followed by one
    // for B, and A is gone from the list.
    const char *name, *saved, *lastSession, *rollBackTo, *answers, *story, *saves;
    // A text that must be in the error log; null if the case does not look for one.
    const char* error = nullptr;
};
// Lets GoogleTest name the case in its messages instead of printing its bytes.
void PrintTo(const LoginCase& login, std::ostream* out) { *out << login.name; }

constexpr const char *AccountRefused = "Player restore failed: Banned", *SessionRefused = "registering new player";

// clang-format off
const LoginCase loginCases[] = {
    {"FirstStart",            "",   "",  "",  "",                                   "register", "new(guest) [new]"},
    {"FirstStartLater",       "",   "",  "",  "gone gone",                          "register play 10s register 10s register", "new(guest) [new]"},
    {"FirstStartTimesOut",    "",   "",  "",  "silent silent",                      "register 15s play 10s register 70s register", "new(guest) [new]"},
    {"RegistrationRefused",   "",   "",  "",  "Banned",                             "register popup register", "new(guest) [new]"},
    {"RegistrationRefusedLater", "", "", "",  "gone Banned",                        "register play 10s register 10s register", "new(guest) [new]"},

    {"Account",               "AB", "A", "",  "",                                   "restore", "A(A) [A B]"},
    {"AccountLater",          "AB", "A", "",  "gone 404",                           "restore play 10s restore 10s restore", "A(A) [A B]"},
    {"SecondAccount",         "AB", "A", "",  "Banned",                             "restore restore", "B(B) [B]", AccountRefused},
    {"SecondAccountLater",    "AB", "A", "",  "Banned gone",                        "restore restore play 10s restore", "B(B) [B]", AccountRefused},
    {"SecondAccountInPlay",   "AB", "A", "",  "gone Banned",                        "restore play 10s restore restore restart restore", "B(B) [B]", AccountRefused},
    {"AllRefused",            "AB", "A", "",  "Banned Banned",                      "restore restore register", "new() [new]", AccountRefused},
    {"AllRefusedInPlay",      "A",  "A", "",  "gone Banned",                        "restore play 10s restore register restart restore", "new() [new]", AccountRefused},
    {"AccountUnknown",        "AB", "A", "",  "PlayerNotFound",                     "restore register", "new(A) [new B]"},
    {"AccountUnknownInPlay",  "A",  "A", "",  "gone PlayerNotFound",                "restore play 10s restore register", "new(A) [new]"},
    {"AccountUnknownAndGone", "A",  "A", "",  "PlayerNotFound gone PlayerNotFound", "restore register play 10s restore register", "new(A) [new]"},
    {"AccountDeletedInPlay",  "A",  "A", "",  "gone PlayerDeleted PlayerDeleted",   "restore play 10s restore restart restore register", "new() [new]"},

    {"LastSession",           "",   "A", "",  "",                                   "restore", "A(A) [A]"},
    {"LastSessionInPlay",     "",   "A", "",  "gone gone",                          "restore play 10s restore 10s restore restart restore", "A(A) [A]"},
    {"LastSessionBanned",     "",   "A", "",  "Banned",                             "restore popup restore", "A(A) [A]"},
    {"LastSessionUnknown",    "",   "A", "",  "PlayerNotFound gone",                "restore register play 10s register", "new(guest) [new]", SessionRefused},
    {"LastSessionUnknownInPlay", "", "A", "", "gone PlayerNotFound",                "restore play 10s restore register", "new(guest) [new]", SessionRefused},

    {"RollBack",              "A",  "B", "A", "",                                   "restore", "A(A) [A]"},
    {"RollBackInsists",       "A",  "B", "A", "gone Banned gone",                   "restore popup restore popup restore popup restore", "A(A) [A]"},
    {"RollBackUnknown",       "A",  "B", "A", "PlayerNotFound",                     "restore register", "new(A) [new A]", SessionRefused},
};
// clang-format on

class BackendLogin : public testing::TestWithParam<LoginCase> {};

} // namespace

TEST_P(BackendLogin, EndsWithTheRightSave) {
    const LoginCase& login = GetParam();
    LoginDevice device(login.saved, login.lastSession, login.rollBackTo);
    // AccountLater shows how a row is read: with "gone 404" the first restore fails and the player
    // is let in, the second fails 10 seconds later, and the third, after another 10, succeeds. A's
    // save and the list are as before. A ban costs the save, as in SecondAccount, whereas
    // PlayerNotFound keeps it and moves it to a newly registered account.
    device.answer(login.answers);
    EXPECT_EQ(device.watchLogin(), login.story);
    EXPECT_EQ(device.saves(), login.saves);
    const auto session = SessionManager::Instance();
    // Save, session and the head of the list must agree on the account, or the next start would
    // log in as somebody else.
    EXPECT_EQ(Player::Instance()->SaveFileUserId(), session->GetAccountID());
    EXPECT_EQ(Player::LoadPlayers().at(0).refreshToken, session->GetRefreshToken());
    EXPECT_FALSE(session->IsAccountConnectInProgress());
    if (login.error) {
        EXPECT_TRUE(device.app.log().has(Engine::Log::Error, login.error));
    }
}

// GoogleTest wants these names unique and made of letters, digits and underscores, which a new row
// has to respect.
INSTANTIATE_TEST_SUITE_P(, BackendLogin, testing::ValuesIn(loginCases),
                         [](const auto& row) { return std::string(row.param.name); });

TEST(BackendLogins, InsistWhileAnAccountIsConnectedOrAboutToBeErased) {
    for (const bool isConnecting : {true, false}) {
        LoginDevice device("AB", "A");
        // Exactly one of the two reasons holds in each round.
        Player::Instance()->LocalData().isScheduledForErasure = !isConnecting;
        PlayerLoginSystem::Instance()->IsConnectingAccount = isConnecting;
        device.answer("gone gone");
        // With the same failures a row of the table would say play after the first. Here the
        // player is not let in: a popup comes each time and the login tries again.
        EXPECT_EQ(device.watchLogin(), "restore 10s popup restore 10s popup restore");
        EXPECT_EQ(device.saves(), "A(A) [A B]");
        EXPECT_FALSE(Player::Instance()->LocalData().isScheduledForErasure);
        EXPECT_TRUE(device.app.log().has(Engine::Log::Info, "Login progress: Initializing Velcor\nRetry: 2"));
    }
}

TEST(BackendLogins, TellTheOwnerOfALinkedAccountThatTheyPlayWithoutIt) {
    for (const bool isLost : {false, true}) { // then the next player is linked with nothing
        LoginDevice device("A", "A");
        // A token in the save is what makes the account count as linked.
        Player::Instance()->Data().appleIdentityToken = "token";
        device.answer(isLost ? "PlayerNotFound gone" : "gone");
        EXPECT_EQ(device.watchLogin(), isLost ? "restore register play 10s restore" : "restore popup play 10s restore");
    }
}

TEST(BackendLogins, LeaveALevelAloneWhenAnotherSaveIsDue) {
    LoginDevice device("", "A");
    device.answer("gone");
    untilLoggedIn(device.app);
    // The guest is in a level by the time the login is tried again, and the account due then is A.
    device.app.open("saga/02", 1);
    device.app.untilTurn();
    VelcorLoginSystem::Instance()->Retry();
    const auto metaGame = Player::Instance()->GetMetaGame();
    device.app.run(1);
    EXPECT_TRUE(SessionManager::Instance()->IsSessionInitialized());
    // The session is up, but the game underneath is the same object and the guest's save is still
    // loaded, though the list already names A. Outside a level this would restart the game, as
    // LastSessionInPlay shows.
    EXPECT_EQ(Player::Instance()->GetMetaGame(), metaGame);
    EXPECT_EQ(device.saves(), "guest(guest) [A]");
    EXPECT_EQ(device.server.count("/gameserver/"), 0);
}

TEST(BackendLogins, PauseWhenTheTermsCannotBeShown) {
    LoginDevice device("A", "A");
    device.server.fail("consents/list", TestServer::answer(200, "{}"), 2);
    EXPECT_EQ(device.watchLogin(), "restore play");
    // The story tells nothing after play, so the time spent on the two failed lists has to be
    // checked here.
    EXPECT_NEAR(Engine::Time::real(), 22, 2);
    EXPECT_TRUE(device.app.log().has(Engine::Log::Error, "Failed to initialize ToS dialog, code OtherError"));
    // The third list is a proper one, so the terms are answered in the end.
    EXPECT_TRUE(Player::Instance()->LocalData().isConsentGiven);
}

TEST(BackendLogins, AskForTheTermsAgainWhenTheBackendHasNotTakenTheAnswer) {
    LoginDevice device("A", "A");
    device.server.fail("consents/answer", TestServer::gone(), 1);
    EXPECT_EQ(device.watchLogin(), "restore popup");
    // Once before the answer failed to arrive and once after the popup.
    EXPECT_EQ(Engine::Dialogs::asked().size(), 2u);
    EXPECT_TRUE(device.app.log().has(Engine::Log::Error, "Failed to update answer"));
}

TEST(BackendLogins, BeginAgainWhenTheAccountIsErasedUnderItsDialog) {
    LoginDevice device("A", "A");
    Engine::Dialogs::setScript([](const Engine::Dialog&) { return Engine::Dialog::Answer::Confirm; });
    // The state is given once, as scheduled for a time far ahead, which brings up the dialog. The
    // script confirms it, but cancelling is refused for good.
    device.server.fail("erasure/state", TestServer::answer(200, R"({"scheduledFor":2000000000})"), 1);
    device.server.fail("erasure/cancel", TestServer::answer(409, R"({"message":"Erasure can not be cancelled"})"));
    // The first restore succeeds. The one after the restart learns that the player is deleted, and
    // a new account is registered.
    device.answer("ok PlayerDeleted");
    Engine::Preferences::set("RewardLeadIndex", 3);
    EXPECT_EQ(device.watchLogin(), "restore restart restore register");
    EXPECT_EQ(device.saves(), "new() [new]") << "nor is it the game that the erased one had begun as a guest";
    // What the device remembered for the erased player must be gone as well.
    EXPECT_FALSE(Engine::Preferences::has("RewardLeadIndex"));
}

TEST(BackendLogins, GoOnWithAnotherSaveWhenTheAccountIsErasedBeforeTheGameServerAnswers) {
    LoginDevice device("A", "A");
    device.server.fail("/gameserver/", TestServer::gone());
    // Used before the lasting fault above: the first call to the game server is refused as
    // unauthorised, and the later ones do not get through.
    device.server.fail("/gameserver/", TestServer::answer(401), 1);
    // The words meet the requests in turn: the restore passes, the refresh that the 401 brings
    // about finds the player deleted and causes the restart, and the second restore hears the
    // same. The registration after it has no fault left.
    device.answer("ok PlayerDeleted PlayerDeleted");
    EXPECT_EQ(device.watchLogin(), "restore refresh restart restore register");
    EXPECT_EQ(device.saves(), "new() [new]");
}
