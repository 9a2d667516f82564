/*
 * Logs in to the game server under failures, lost saves and lost databases and checks that
 * progress, events, clock and profile come out right. The tests script the answers of a
 * TestServer, play through a SyncedApp and then compare the player's state with the expected one
 * or with the server's. Where a test needs a second run, the first app sits in a block of its own,
 * so that it has ended before the next one starts on the same folder.
 */
#include "base/clock.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/data/saves/meta_game_synced_save_data.h"
#include "client/online/startup/game_server_login_system.h"
#include "client/online/sync/game_server.h"
#include "client/online/sync/network_status.h"
#include "client/support/synced_app.h"
#include "core/wire/game_server.h"
#include "engine/content/files.h"

#include <gtest/gtest.h>

using namespace Dunmere;

static bool isGameServerGateOpen() {
    return GameServerLoginSystem::Instance()->DependencyManager().IsSystemInitialized();
}

TEST(GameServerLogin, GoesOnInTheBackgroundAndMoreSlowlyAfterAServerError) {
    for (const bool hasServerError : {false, true}) {
        TestServer server;
        server.fail("gameserver/login", TestServer::gone());
        // Laid over the lasting rule for one request only: the first login gets the 500, all later
        // ones find no server.
        if (hasServerError) server.fail("gameserver/login", TestServer::answer(500), 1);
        SyncedApp app(server);
        EXPECT_FALSE(GameServerLoginSystem::Instance()->IsBlocking());
        // Won without the server; this is the progress of 1 that must still be there after the
        // late login.
        app.winAtOnce();

        server.forgetRequests();
        runUntil(
            app, [] { return false; }, 120, 0.1f);
        // Without a server error about 22 tries fit into 120 seconds, one every five to six
        // seconds. After the error it must be exactly 3, some 40 seconds apart.
        EXPECT_NEAR(server.count("gameserver/login"), hasServerError ? 3 : 22, hasServerError ? 0 : 2);
        EXPECT_TRUE(Kesmar::UI::PopupHost::Empty());
        EXPECT_EQ(app.log().has(Engine::Log::Error, "Server side error during login"), hasServerError);
        EXPECT_EQ(app.log().has(Engine::Log::Error, "request failed with 500"), hasServerError);

        server.heal();
        EXPECT_TRUE(runUntil(app, isGameServerGateOpen, 40, 0.1f));
        EXPECT_EQ(Player::Instance()->SagaProgress(), 1);
        app.flush();
        app.expectInSync();
    }
}

TEST(GameServerLogin, TheServersClockCountsOnlyAfterALoginOfThisRun) {
    TestServer server;
    const TestFolder folder;
    const auto hoursAhead = [](Base::Date time) { return (time - Base::now()).in(Base::Hour); };
    server.fail("gameserver/login", TestServer::changed([](Engine::WebAnswer& answer) {
                    auto response = Base::fromJson<Network::Data::LoginResponse>(answer.body);
                    // The time is in milliseconds, so this puts the server one hour ahead.
                    response.serverTime += 3'600'000;
                    answer.body = Base::toJson(response);
                }));
    {
        SyncedApp app(server, {.data = folder.path()});
        EXPECT_NEAR(hoursAhead(GameServer::Now()), 1, 0.001);
        EXPECT_EQ(GameServer::ServerToLocalTime(GameServer::Now()), Base::now());
    }
    // The request succeeds, but its body is no login that can be read, so this run never counts as
    // logged in.
    server.fail("gameserver/login", TestServer::answer(200, "{}"));
    SyncedApp app(server, {.data = folder.path()});
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Deserializing server response failed"));
    EXPECT_FALSE(GameServer::IsLoggedIn());
    EXPECT_EQ(GameServer::Now(), Base::now());
    // The hour from the first run is still known, yet Now() leaves it out until a login of this
    // run confirms it.
    EXPECT_NEAR(GameServer::ServerTimeOffset().in(Base::Hour), 1, 0.001);
}

TEST(GameServerLogin, ACareerPlayedWithoutTheServerArrivesAtOnceAndSurvivesTheSave) {
    TestServer server;
    const TestFolder folder;
    std::optional<MetaGameSyncedSaveData> played;
    std::string savePath;
    server.fail("", TestServer::gone());
    {
        SyncedApp app(server, {.data = folder.path()});
        app.untilLevel();
        app.win();
        // Three more wins after the one played in full make the progress of 4 expected below.
        for (int level = 0; level < 3; ++level) app.winAtOnce();
        ASSERT_TRUE(Player::Instance()->GetMetaGame()->PurchaseSoftIAP("Pack_BST_RocketBomb"));
        played.emplace(Player::Instance()->State());
    }
    server.heal();
    // In the first pass the career comes from the device's save. In the second that file is gone,
    // so the server alone can supply it. The path is known by then, as the first pass stores it at
    // its end.
    for (const bool hasLostItsSave : {false, true}) {
        if (hasLostItsSave) Engine::Files::remove(savePath);
        SyncedApp app(server, {.data = folder.path(), .secondsLater = hasLostItsSave ? 2000. : 1000.});
        played->Bundles = Player::Instance()->State().Bundles; // the daily bonus has come
        EXPECT_NO_THROW(played->Validate());
        EXPECT_EQ(Player::Instance()->SagaProgress(), 4);
        app.expectInSync();
        savePath = Player::Instance()->SavePath();
    }
}

TEST(GameServerLogin, ALostDatabasePaysNoTierOfAnEventAgain) {
    std::optional<TestServer> server(std::in_place);
    const TestFolder folder;
    // Fetches the event anew at each call, because the second app has a player of its own.
    const auto event = [] { return Player::Instance()->Data().singlePlayerEvents.at(0); };
    {
        SyncedApp app(*server, {.data = folder.path()});
        event()->SetScore(event()->rewards.at(0).price);
        event()->SetClaimed(0);
    }
    // The new server knows neither score nor claim, so both can only come from the device.
    server.emplace();
    SyncedApp app(*server, {.data = folder.path()});
    EXPECT_EQ(event()->Score(), event()->rewards.at(0).price);
    EXPECT_GT(event()->rewards.at(0).claimTime, 0);
    EXPECT_FALSE(event()->HasReward());
}

TEST(GameServerLogin, TheSupportCodeTellsHowTheLastFlushWent) {
    TestServer server;
    SyncedApp app(server);
    const auto status = app.find<NetworkStatus>();
    const std::string synced = status->GetEncodedState();
    EXPECT_TRUE(synced.starts_with("10000-11-11") && synced.ends_with("-10200-01")) << synced;
    // Only the sending of operations fails while the login stands, so the changed ending of the
    // code is due to the flush.
    server.fail("operation/apply", TestServer::gone());
    app.flush();
    EXPECT_TRUE(status->GetEncodedState().ends_with("-120-32")) << status->GetEncodedState();
}

TEST(GameServerLogin, ThePlayersProfileCanBeChangedAndRead) {
    TestServer server;
    SyncedApp app(server);
    app.winAtOnce();
    app.flush();
    app.until(GameServer::Instance()->Profile({}, R"({"nick": "Ounce"})", false));
    // Stays null if the request brings no profile, which the assertion below catches before it is
    // read.
    std::shared_ptr<const Player::PlayerProfile> profile;
    app.until(GameServer::Instance()->GetProfile([&](auto, auto answer) { profile = answer; }, false));
    ASSERT_TRUE(profile);
    EXPECT_EQ(profile->nick, "Ounce");
    // The change named only the nick, so the progress flushed before must still be there.
    EXPECT_EQ(profile->sagaProgress, 1);
    app.flush();
    EXPECT_EQ(Player::GetProfile()->nick, "Ounce");
}
