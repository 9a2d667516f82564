// Damaged answers of all servers. What can be read is played on; what the player had is there again with the next true
// answer. LONG_TESTS=1 tries much more.
#include "client/data/cache/file_cache.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/support/string_utils.h"
#include "client/online/session/session_manager.h"
#include "client/services/events/event_controller.h"
#include "client/services/events/event_controller_logic.h"
#include "client/services/events/event_signals.h"
#include "client/support/synced_app.h"
#include "core/meta/meta_game_exception.h"
#include "core/wire/accounts.h"
#include "core/wire/billing.h"
#include "core/wire/game_server.h"
#include "damage.h"
#include "engine/device/dialogs.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Network::Data::LoginResponse;

namespace {

// Gives the player what an answer holds. Each part is optional, and a missing one leaves what the
// player has, so taking the true answer repairs just the parts it contains.
void take(const LoginResponse& answer) {
    const auto player = Player::Instance();
    if (answer.playerProfile) player->SetProfile(*answer.playerProfile);
    if (answer.state) player->UpdateFromServerState(*answer.state);
    if (answer.singlePlayerEvents) player->UpdateSinglePlayerEvents(*answer.singlePlayerEvents);
}

// What the world and a won level do with the events.
void followEvents() {
    auto& events = CareerApp::events()->Logic();
    events.CheckEventsUpdateFromVelcor();
    // Fired as a level would fire them, so the listeners also work on the damaged events.
    Signals::Fire<Highfold::Events::LevelStarted>();
    Signals::Fire<Highfold::Events::EndLevelComplete>();
    events.GetMetaBadgeInfo();
    events.GetStartPopupBadgeInfo(20);
    events.GetCompletedPopupBadgeInfo();
    events.GetEventAnalytics();
    // The loop goes over a list of its own, so a claim may change the player's list meanwhile.
    for (const auto& event : Highfold::Events::EventList(Player::Instance()->SinglePlayerEvents())) {
        events.GetProgressBarInfo(*event);
        events.ShowLossRewardAversion(event);
        for (int tiers = 0; tiers < 3; ++tiers) events.TryClaimReward(*event);
    }
    events.InitLanding();
}

// Uses the state as a player would after an answer. Results are ignored, since only exceptions
// matter, and those go on to the caller, which knows the permitted ones.
void playOn() {
    const auto player = Player::Instance();
    MetaGame& game = *player->GetMetaGame();
    game.StartSession();
    followEvents();
    for (const auto& bundle : Core::GameShared::GenericList(player->State().Bundles)) game.ClaimBundle(bundle->id);
    game.GainConsumables("Coins", 1, Core::GameShared::ConsumableGainType::Free);
    bool isFull = false;
    Player::GetEnergyFullTime(isFull);
    Player::GetEnergyInfiniteTime();
    player->CurrentLevelDifficulty();
    SyncedApp::winAtOnce();
}

} // namespace

TEST(DamagedAnswers, OfTheGameServerAreRefusedOrPlayedOn) {
    TestServer server(true);
    SyncedApp app(server, {.hasCheats = false});
    // Wins levels 1 to 29, the progress that each round must find again after its repair.
    for (int level = 1; level < 30; ++level) app.winAtOnce();
    std::string sound;
    // Nothing is changed here: the hook copies the next answer of the game server and is then used
    // up. That sample is the basis of all rounds.
    server.fail("gameserver", TestServer::changed([&](Engine::WebAnswer& answer) { sound = answer.body; }), 1);
    // The purchase goes straight to the responder, past the client, so the bundle first reaches
    // the client in the answer to the flush.
    server.responder().Respond({.method = "POST",
                                .target = Core::Wire::Purchase::Path,
                                .accessToken = SessionManager::Instance()->GetAccessToken().Token,
                                .body = R"({"product":"Bundle1","receipt":"paid"})"});
    app.flush(SyncedApp::RequestType::Wallet);
    // A sample without event rewards or a bundle would leave those parts undamaged in all rounds.
    EXPECT_TRUE(sound.find("\"rewards\"") != sound.npos && sound.find("\"bundles\":[{") != sound.npos) << sound;

    const auto truth = Base::fromJson<LoginResponse>(sound);
    const auto player = Player::Instance();
    std::mt19937 random = DamageRandom();
    const int count = DamageRounds(500, 150'000);
    int played = 0;
    // Stops at the first failure, so the trace names the one round that caused it.
    for (int round = 0; round < count && !testing::Test::HasFailure(); ++round) {
        SCOPED_TRACE(round);
        try {
            // An answer that cannot be read throws here, before the player has taken any of it, so
            // that round can skip the repair.
            const auto answer = Base::fromJson<LoginResponse>(DamagedJson(sound, random));
            EXPECT_NO_THROW(take(answer));
            playOn();
            ++played;
        } catch (const Base::JsonError&) {
            continue;
        } catch (const Core::GameShared::Exception& error) { // a bundle may hold anything
            EXPECT_TRUE(std::string_view(error.what()).starts_with("Missing consumable: ")) << error.what();
        }
        // Whatever was accepted must survive being written and read, or the save would keep the
        // player out at the next start.
        EXPECT_NO_THROW(Base::fromJson<PlayerData>(Base::toJson(player->Data()))); // as the next start does
        if (round % 20 == 0) app.step();
        // Operations recorded on the damaged state are dropped before the true answer is taken, so
        // they cannot be sent on top of it.
        player->Data().clientOperations.operations.clear();
        take(truth);
        EXPECT_EQ(player->State().SagaProgress, 29);
        app.log().clear();
    }
    // Guards the test itself: if nearly all answers were refused, it would show little. Of 500
    // rounds more than 125 must be played to the end.
    EXPECT_GT(played, count / 4);
}

TEST(DamagedAnswers, NeverKeepThePlayerOut) {
    TestServer server(true);
    const TestFolder folder;
    const GameOptions device{.data = folder.path(), .server = &server, .getsMail = true};
    std::int64_t coins = 0;
    {
        SyncedApp app(server, device);
        for (int level = 1; level < 12; ++level) app.winAtOnce();
        app.flush();
        // The least the player may hold after any later round.
        coins = app.held("Coins");
    }
    const std::string configuration = Kesmar::StringUtils::MD5(server.delivered("masterConfig.json"));
    // The hook below captures by value. Through the shared pointers its copies still use one
    // random sequence and one counter.
    const auto random = std::make_shared<std::mt19937>(DamageRandom());
    const auto answers = std::make_shared<int>(0);
    // An id or a token that reads well would be another account's.
    const auto isOtherAccount = [](const std::string& body, const std::string& damaged) {
        using Core::Wire::SessionGrant;
        // If either text cannot be read as a grant, the answer is none that could lead to another
        // account, and the damage is let through.
        try {
            const auto sent = Base::fromJson<SessionGrant>(body), arrived = Base::fromJson<SessionGrant>(damaged);
            return sent.playerId != arrived.playerId || sent.refreshToken != arrived.refreshToken;
        } catch (const Base::JsonError&) {
            return false;
        }
    };
    const auto damage = TestServer::changed([=](Engine::WebAnswer& answer) {
        ++*answers;
        // Half of the answers pass unchanged, so start-up also gets past its first steps and meets
        // damage further on. They count as answers too.
        if ((*random)() % 2) return;
        std::string damaged = DamagedJson(answer.body, *random);
        if (!isOtherAccount(answer.body, damaged)) answer.body = std::move(damaged);
    });
    const int count = DamageRounds(60, 2'000);
    // The limit applies to answers and not to rounds, as one start takes several of them.
    for (int round = 0; *answers < count && !testing::Test::HasFailure(); ++round) {
        SCOPED_TRACE(round);
        server.fail("", damage);
        {
            SplashApp app(device);
            const auto offersPlay = [&] { // perhaps after the question whether the account shall really be erased
                // The check also acts: it closes a dialog whenever one is open, since the wait
                // could otherwise never end.
                if (Engine::Dialogs::isOpen()) app.tapOn("Dialog/Panel/Buttons/Confirm");
                return splashOffersPlay();
            };
            ASSERT_TRUE(runUntil(app, offersPlay, 60, 0.05f));
            pressPlayOnSplash(app);
            app.run(5);
            ClientOperationManager::Instance()->Flush();
            app.run(5);
            // The cache must hold the configuration as it was delivered, whatever damaged copies
            // arrived in between.
            EXPECT_EQ(FileCache::GetMasterConfigurationHash(), configuration);
            app.quit();
            app.log().clear();
        }
        server.heal();
        SyncedApp app(server, device);
        // A round may add coins but never take any. The new amount becomes the limit for the next
        // round, so a later loss shows as well.
        EXPECT_GE(app.held("Coins"), coins);
        coins = app.held("Coins");
        EXPECT_EQ(Player::Instance()->State().SagaProgress, 11);
        EXPECT_EQ(app.flush(), ServerRequestStatus::Success);
        app.log().clear();
    }
}
