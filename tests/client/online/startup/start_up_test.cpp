/*
 * Runs the client from its splash screen against a scripted TestServer and checks where start-up
 * ends. Each row of startCases gives a past, a behaviour of the server and the expected text of
 * startUpState. The StartUp test lets playBefore create that past, starts a SplashApp on the same
 * folder and server, reads the state, then restarts the session and reads it again. Folder and
 * server outlive the apps, and through them saves and accounts pass from one run to the next. The
 * TitleScreen tests look at single features such as the terms, signing in, the back key and the
 * reset.
 */
#include "base/fields.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/level_flow.h"
#include "client/level/flows/radadedor_game_launcher.h"
#include "client/level/game_scene.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/hud/level_hud.h"
#include "client/online/delivery/asset_update_system.h"
#include "client/online/startup/game_server_login_system.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/startup/splash_scene.h"
#include "client/online/startup/velcor_login_system.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/scenes/scene_manager.h"
#include "client/services/helpdesk/quit_game_popup.h"
#include "client/support/career_app.h"
#include "client/support/test_server.h"
#include "core/meta/config/level_packs.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "engine/content/files.h"
#include "engine/device/dialogs.h"
#include "engine/sound/sound_events.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

// The condition is never true, so the app runs for the full time given.
void passSeconds(Engine::TestApp& app, float seconds) {
    runUntil(
        app, [] { return false; }, seconds, 0.25f);
}

// Asks the current instance each time, so the answer stays right after a session restart has armed
// the gates again.
template<class System> bool hasOpened() { return System::Instance()->DependencyManager().IsSystemInitialized(); }

// What the player is shown; the open gates of backend, assets, game server and player; and whose save is loaded.
std::string startUpState() {
    // The order decides: an open dialog hides a popup, and a popup hides the offer to play.
    // "Spinner" is left when none of them is there, so a start-up that hangs shows up as that
    // word.
    const auto popup = PopupHost::TopmostPopup();
    std::string state = Engine::Dialogs::isOpen() ? "Dialog"
                        : popup                   ? std::string(popup->type().shortName)
                        : splashOffersPlay()      ? "Play"
                                                  : "Spinner";
    // Each gate has a fixed place and a dash stands for a closed one: "BA-P" means that only the
    // game server's gate is still closed.
    state += {' ', hasOpened<VelcorLoginSystem>() ? 'B' : '-', hasOpened<AssetUpdateSystem>() ? 'A' : '-',
              hasOpened<GameServerLoginSystem>() ? 'G' : '-', hasOpened<PlayerLoginSystem>() ? 'P' : '-'};
    const auto player = Player::Instance();
    const auto accounts = Player::LoadPlayers();
    // Without a stored account the user id itself is printed, which the rows expect to be "guest".
    if (accounts.empty()) return state + " " + player->SaveFileUserId();
    // Exactly one stored account, and that one in use, counts as the player's own. A second
    // account or another id gives "stranger", which no row expects, so a start that makes a
    // needless account fails.
    const bool isOwn = accounts.size() == 1 && accounts[0].id == player->SaveFileUserId();
    return state + (isOwn ? " account " : " stranger ") + std::to_string(player->State().SagaProgress);
}

// Beyond Nothing, each value includes the three won levels of Played and adds one change in
// playBefore.
enum class Before { Nothing, Played, SaveLost, DatabaseLost, ErasureScheduled, UpdateDemanded, NewerGame };

// The defaults read fields declared further up, so the order of the fields matters: a row without
// afterRestart expects the same state twice, and one without arrangeRestart meets the same server
// twice. "SaveAndThenServerLost" sets both: the server gives back the three levels first, and
// after the restart they must come from the device.
struct StartCase {
    const char* name;
    Before before;                // who has played has won three levels
    void (*arrange)(TestServer&); // none: Offline
    const char* state;            // after two minutes
    int mostRequests;             // in that time
    const char* afterRestart = state;
    std::vector<const char*> errors = {};
    void (*arrangeRestart)(TestServer&) = arrange;
    AccountAction accountAction = AccountAction::None; // for which the session restarts
};
void PrintTo(const StartCase& start, std::ostream* out) { *out << start.name; }

void serverUp(TestServer&) {}
void serverGone(TestServer& server) { server.fail("", TestServer::gone()); }
void serverSilent(TestServer& server) { server.fail("", TestServer::silent()); }
void gameServerFails(TestServer& server) { server.fail("/gameserver/", TestServer::answer(500)); }
void tokensRefused(TestServer& server) { server.fail("/gameserver/", TestServer::answer(401)); }

void tokensRefusedAndThenServerGone(TestServer& server) {
    // The lasting rule comes first and the one for a single request after it: one restore is still
    // answered, the next finds no server. So the refused tokens cannot be replaced and the
    // backend's gate ends up closed.
    server.fail("accounts/restore", TestServer::gone());
    server.fail("accounts/restore", {}, 1);
    tokensRefused(server);
}

// It counts from the start after the one that has fetched it.
void demandUpdate(TestServer& server) {
    // The configuration is read, changed in one field and delivered again, so everything else in
    // it stays as the server had it.
    auto configuration = Base::fromJson<MasterConfiguration>(server.delivered("masterConfig.json"));
    configuration.forceUpdate = true;
    server.deliver("masterConfig.json", Base::toJson(configuration));
}

using enum Before;
// clang-format off
const StartCase startCases[] = {
    {"Offline",            Nothing,          nullptr,         "Play BA-P guest", 0},
    {"First",              Nothing,          serverUp,        "Play BAGP account 0", 35},
    {"Second",             Played,           serverUp,        "Play BAGP account 3", 15},
    {"FirstWithoutServer", Nothing,          serverGone,      "Play ---P guest", 13, "NetworkErrorPopup ---- guest"},
    {"ServerGone",         Played,           serverGone,      "Play ---P account 3", 13, "NetworkErrorPopup ---- account 3"},
    {"ServerSilent",       Played,           serverSilent,    "Play ---P account 3", 3},
    {"GameServerFails",    Played,           gameServerFails, "Play BA-P account 3", 22, "Play BA-P account 3", {"failed with 500", "Server side error"}},
    {"GameServerFailsAndThenAll", Played,    gameServerFails, "Play BA-P account 3", 22, "Play ---P account 3", {"failed with 500", "Server side error"}, serverGone},
    {"TokensRefused",      Played,           tokensRefused,   "Play BA-P account 3", 50, "Play BA-P account 3", {"Server side error"}},
    {"TokensRefusedAndThenServerGone", Played, tokensRefusedAndThenServerGone, "Play ---P account 3", 35, "NetworkErrorPopup ---- account 3"},
    {"TokensRefusedAfterSigningOut", Played, serverUp,        "Play BAGP account 3", 15, "Play BA-P account 3", {"Server side error"}, tokensRefused, AccountAction::Disconnect},
    {"SaveLost",           SaveLost,         serverUp,        "Play BAGP account 3", 20},
    {"SaveAndThenServerLost", SaveLost,      serverUp,        "Play BAGP account 3", 20, "Play ---P account 3", {}, serverGone},
    {"SaveLostAndGameServerFails", SaveLost, gameServerFails, "NetworkErrorPopup BA-- account 0", 20, "NetworkErrorPopup BA-- account 0", {"failed with 500"}},
    {"DatabaseLost",       DatabaseLost,     serverUp,        "Play BAGP account 3", 35},
    {"SaveAndServerLost",  SaveLost,         serverGone,      "NetworkErrorPopup ---- account 0", 2},
    {"ErasureScheduled",   ErasureScheduled, serverUp,        "Dialog ---- account 3", 4},
    {"UpdateDemanded",     UpdateDemanded,   serverUp,        "ForceUpdatePopup BAG- account 3", 15},
    {"SaveOfANewerGame",   NewerGame,        serverGone,      "ForceUpdatePopup ---- account 3", 13, "NetworkErrorPopup ---- account 3", {"Old client version"}},
};
// clang-format on

void playBefore(Before before, std::optional<TestServer>& server, const std::string& folder) {
    // Leaves neither a save nor an account, so the test's own app makes a true first start.
    if (before == Nothing) return;
    // Has to come before the app below, because that run must fetch the configuration for the next
    // one to obey it.
    if (before == UpdateDemanded) demandUpdate(*server);
    LevelApp app({.data = folder, .server = &*server});
    const auto player = Player::Instance();
    player->GetMetaGame()->Cheats().SetSagaProgress(3);
    // The flush and the seconds after it bring the three levels to the server. Without them
    // SaveLost could not expect "account 3", as its progress can come from nowhere else.
    ClientOperationManager::Instance()->Flush();
    passSeconds(app, 5);
    if (before == ErasureScheduled) server->responder().ScheduleErasure(SessionManager::Instance()->GetCustomerID());
    // Raised after the flush and before quitting, so the save carries the higher version while the
    // server never hears of it.
    if (before == NewerGame) ++player->State().Version;
    // The path is asked for while the player still exists. The file goes only after the app has
    // quit, since a running app could write it again.
    const std::string save = player->SavePath();
    app.quit();
    if (before == SaveLost) std::filesystem::remove(save);
    // Builds a new, empty server in place of the old one, whereas the device keeps its save. The
    // app that pointed to the old server has quit by now.
    if (before == DatabaseLost) server.emplace(true);
}

class StartUp : public testing::TestWithParam<StartCase> {};

} // namespace

TEST_P(StartUp, EndsAtPlayOrAtItsPopup) {
    const StartCase& start = GetParam();
    const TestFolder folder;
    // Exists in the Offline case too, where the app gets a null pointer instead: its count must
    // then stay at the row's limit of 0. Declared before the app, it is also destroyed after it.
    std::optional<TestServer> server(std::in_place, true);
    playBefore(start.before, server, folder.path());
    // The requests of playBefore must not count towards mostRequests.
    server->forgetRequests();
    if (start.arrange) start.arrange(*server);

    SplashApp app({.data = folder.path(), .server = start.arrange ? &*server : nullptr});
    passSeconds(app, 120);
    EXPECT_EQ(startUpState(), start.state);
    EXPECT_LE(server->count(), start.mostRequests);

    // Changes the server only after the first state has been checked, so the restart alone meets
    // the new behaviour.
    if (start.arrangeRestart) start.arrangeRestart(*server);
    Player::Instance()->RestartSession(start.accountAction);
    passSeconds(app, 120);
    EXPECT_EQ(startUpState(), start.afterRestart);
    // The log is not cleared in between, so an error may stem from the first start or from the
    // restart.
    for (const char* error : start.errors) EXPECT_TRUE(app.log().has(Engine::Log::Error, error)) << error;
}

// The row's name becomes the end of the test's name, so it must be unique and made of letters and
// digits only.
INSTANTIATE_TEST_SUITE_P(, StartUp, testing::ValuesIn(startCases),
                         [](const auto& row) { return std::string(row.param.name); });

TEST(TitleScreen, AsksForTheTermsOnceAndThenLeadsToALevel) {
    const TestFolder folder;
    TestServer server;
    {
        SplashApp app({.data = folder.path(), .server = &server, .acceptsTerms = false});
        // The first button does not settle the question: a dialog must be open again within a
        // second, with the gates still closed, before the second button accepts.
        for (const char* button : {"Dialog/Panel/Buttons/Other", "Dialog/Panel/Buttons/Confirm"}) {
            ASSERT_TRUE(runUntil(app, Engine::Dialogs::isOpen, 1));
            app.run(0.5f);
            EXPECT_EQ(startUpState(), "Dialog ---- account 0");
            app.tapOn(button);
        }
        // Two dialogs were opened and two buttons tapped, hence two of each sound.
        for (const char* sound : {"SFX/UI/PopupOpen", "SFX/UI/Select"}) {
            EXPECT_EQ(
                std::ranges::count(Engine::SoundEvents::current()->posts(), sound, &Engine::SoundEvents::Post::event),
                2);
        }
        enterLevelFromWorld(app);
        app.untilTurn();
    }
    // Again nothing accepts the terms beforehand, so only the answer kept in the folder can spare
    // the player the question.
    SplashApp app({.data = folder.path(), .server = &server, .acceptsTerms = false});
    pressPlayOnSplash(app);
    EXPECT_TRUE(Engine::Dialogs::asked().empty());
    EXPECT_EQ(Player::Instance()->LocalData().splashScreenOpened, 2);
}

TEST(TitleScreen, AServerThatComesInMidLevelGetsTheGuestsProgress) {
    TestServer server;
    serverGone(server);
    CareerApp app({.server = &server});
    app.untilLevel();
    // Kept to compare pointers later: a login in mid-level must not swap the game state that the
    // running level works on.
    const auto metaGame = Player::Instance()->GetMetaGame();
    server.heal();
    ASSERT_TRUE(runUntil(app, hasOpened<GameServerLoginSystem>, 15));
    EXPECT_TRUE(GameScene::Instance() && metaGame == Player::Instance()->GetMetaGame());
    app.win();
    ClientOperationManager::Instance()->Flush();
    app.run(1);
    // The server's own record is read here, so the win must have arrived there and not just on the
    // device.
    EXPECT_EQ(server.responder().StateOf(Player::Instance()->SaveFileUserId()).value().SagaProgress, 1);
}

TEST(TitleScreen, KeepsWhatTheLoginDoesFromPlayers) {
    TestServer server;
    for (const bool isPlayer : {true, false}) {
        SplashApp app({.server = &server, .hasCheats = !isPlayer});
        const auto status = app.find("Cover/Front/Edge/Status")->get<Engine::SdfText>();
        std::string told;
        // The text is collected at each check and not just read at the end, so a message that is
        // gone again by the time Play appears still counts.
        runUntil(app, [&] { return told += status->text(), splashOffersPlay(); });
        EXPECT_EQ(told.empty(), isPlayer) << told;
    }
}

TEST(TitleScreen, OffersToSignInOnlyToThoseWhoCan) {
    struct Case {
        bool hasServer, isEnabled, isLinked;
    };
    // The first row meets all conditions, and each of the others breaks exactly one: no server,
    // sign-in switched off, already linked.
    for (const Case row : {Case{true, true, false}, {false, true, false}, {true, false, false}, {true, true, true}}) {
        TestServer server;
        LevelApp app({.server = row.hasServer ? &server : nullptr});
        auto& client = CareerApp::config().clientConfig;
        client.appleSignInEnabled = client.facebookSignInEnabled = client.googleSignInEnabled = row.isEnabled;
        if (row.isLinked) {
            SessionManager::Instance()->AddNetwork(Velcor::FacebookNetworkCredentialsBuilder::Create("token"), {});
            app.run(0.1f);
        }
        // The splash is loaded only after configuration and account are arranged, as they have to
        // be in place when it decides on the button.
        app.load("Splash");
        ASSERT_TRUE(runUntil(app, splashOffersPlay));
        EXPECT_EQ(app.find("Cover/Front/SignIn")->isActive(), row.hasServer && row.isEnabled && !row.isLinked);
    }
}

TEST(TitleScreen, TheBackKeyAsksBeforeItQuits) {
    SplashApp app;
    app.run(0.5f);
    app.key(Engine::Key::Back);
    app.run(0.5f);
    EXPECT_TRUE(PopupHost::IsOpen<QuitGamePopup>());
}

TEST(TitleScreen, IsPassedOnTheWayToADevelopersLevel) {
    SplashApp app;
    // Launched while the splash is still up, so start-up has to finish on the way to level 7.
    RadadedorGameLauncher::Launch(7);
    app.untilTurn();
    EXPECT_EQ(LevelId::GetLevelNumber(GameScene::Instance()->SceneData().levelData->levelFlow->LevelId()), 7);
    EXPECT_EQ(textAt(GameScene::Instance()->UIManager()->LevelNumberBadge(), "Text"), "7");
    EXPECT_THROW(RadadedorGameLauncher::Launch(10000), std::runtime_error);
}

TEST(TitleScreen, ResetsThePlayerOnlyInABuildWithCheats) {
    for (const auto& [hasServer, hasCheats] : {std::pair{true, true}, {false, true}, {true, false}}) {
        TestServer server;
        const TestFolder folder;
        LevelApp app({.data = folder.path(), .server = hasServer ? &server : nullptr});
        setCheats(hasCheats);
        Player::Instance()->Save();
        const std::string save = Player::Instance()->SavePath();
        SceneManager::LoadScene<SplashScene>(
            std::make_shared<SplashScene::Data>(SplashScene::Data{.cheatReset = true}));
        // With cheats this ends as soon as the data is gone. Without them it runs the full 3
        // seconds, giving a wrong reset time to happen; the result is not needed, as the checks
        // below decide.
        runUntil(
            app, [] { return !Player::Instance()->HasData(); }, 3);
        app.quit();
        EXPECT_EQ(std::filesystem::exists(save), !hasCheats);
        // The booleans add up as numbers: 0 without a server, 1 for the first account, and 2 with
        // cheats, because the reset player has to register anew.
        EXPECT_EQ(server.count("accounts/register"), hasServer + (hasServer && hasCheats));
    }
}
