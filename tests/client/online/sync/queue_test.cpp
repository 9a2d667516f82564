/*
 * Runs the game against a test server and checks what becomes of operations that wait to be sent.
 * Most tests begin a flush whose answer is delayed, change something meanwhile, and then let the
 * answer arrive: what the server has taken leaves the queue, and what came later is put on top of
 * its state. Others lose, edit or refuse the answer, or change the account or scene under it. The
 * fixture's server, app and queue are shared by all steps of a test, and expectInSync() at the end
 * compares both sides.
 */
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/data/saves/meta_game_synced_save_data.h"
#include "client/online/sync/game_server.h"
#include "client/scenes/scene_manager.h"
#include "client/support/synced_app.h"
#include "client/world/world_scene.h"
#include "core/meta/operations/bundle_operations.h"
#include "core/meta/operations/story_operations.h"
#include "core/wire/game_server.h"
#include "engine/device/preferences.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Network::Data::LoginResponse;
using RequestType = ClientOperationManager::RequestType;
using Response = ClientOperationManager::PlayerResponseStatus;
using Sync = ClientOperationManager::SyncStatus;

namespace {

class OperationQueue : public testing::Test {
protected:
    static void earn(std::int64_t coins) {
        Player::Instance()->GetMetaGame()->GainConsumables("Coins", coins, Core::GameShared::ConsumableGainType::Free);
    }
    static int counter() { return Player::Instance()->Data().clientOperations.index; }
    // State, counter and queue in one text, so a single comparison shows that an answer has
    // changed none of them.
    static std::string saved() {
        const auto& queued = Player::Instance()->Data().clientOperations;
        return Base::toJson(Player::Instance()->State()) + std::to_string(queued.index) +
               Network::Data::ClientOperationRequest{"", queued.operations}.ToJson();
    }
    // The server handles the request as usual, and only its answer is altered on the way back. So
    // the server's own state stays true.
    static TestServer::Fault edited(std::function<void(LoginResponse&)> edit) {
        return TestServer::changed([edit](Engine::WebAnswer& answer) {
            auto response = Base::fromJson<LoginResponse>(answer.body);
            edit(response);
            answer.body = Base::toJson(response);
        });
    }
    // A flush whose request has reached the server, and whose answer is still on its way.
    Running beginFlush(TestServer::Fault fault = {}, RequestType type = RequestType::Optional) {
        // The answer takes 0.2 seconds and the app runs for 0.1, so the caller goes on in the
        // middle of the send. The fault is meant for one request, and later flushes are answered
        // normally.
        fault.delay = 0.2;
        server.fail("gameserver/operation", fault, 1);
        const Running flush = queue->Flush({}, type);
        app.run(0.1f);
        EXPECT_EQ(queue->CurrentSyncStatus(), Sync::Syncing);
        return flush;
    }

    TestServer server;
    SyncedApp app{server};
    const Ref<ClientOperationManager> queue = ClientOperationManager::Instance();
    // The tests compare with this amount, since a new player may already own coins. It is read
    // from the running app, so it must be declared after it.
    const std::int64_t coins = app.held("Coins");
};

} // namespace

TEST_F(OperationQueue, WhatIsDoneDuringASendStaysAndGoesWithTheNext) {
    earn(1);
    const Running flush = beginFlush();
    // The request has left with the first coin only. The answer's state therefore lacks these ten,
    // and they must be applied to it again and stay queued.
    earn(10);
    app.until(flush);
    EXPECT_EQ(app.held("Coins"), coins + 11);
    EXPECT_EQ(queue->QueueSize(), 1);
    EXPECT_EQ(queue->CurrentSyncStatus(), Sync::Pending);

    earn(100);
    EXPECT_EQ(app.flush(), ServerRequestStatus::Success);
    EXPECT_EQ(queue->CurrentSyncStatus(), Sync::Success);
    EXPECT_EQ(app.held("Coins"), coins + 111);
    app.expectInSync();
}

TEST_F(OperationQueue, AWinDuringASendIsNotTakenBack) {
    const Running flush = beginFlush();
    // The answer on its way was made before this win, so taking over its state alone would undo
    // it.
    app.winAtOnce();
    const MetaGameSyncedSaveData won(Player::Instance()->State());
    app.until(flush);
    EXPECT_NO_THROW(won.Validate());
    app.flush();
    EXPECT_EQ(Player::Instance()->SagaProgress(), 1);
    app.expectInSync();
}

TEST_F(OperationQueue, TheDevelopersCheckFindsWhatNoOperationExplains) {
    setCheats(true);
    queue->SetCheatValidationEnabled(true);
    earn(1);
    EXPECT_TRUE(Kesmar::UI::PopupHost::Empty());
    // Changed by hand, with no operation behind it. The first earn(1) has shown that the check is
    // silent when all is explained, and the next one lets it compare again.
    ++Player::Instance()->State().XPLevel;
    earn(1);
    ASSERT_FALSE(Kesmar::UI::PopupHost::Empty());
    EXPECT_NE(textAt(Kesmar::UI::PopupHost::TopmostPopup(), "Panel/Message").find("XPLevel mismatch"),
              std::string::npos);
}

TEST_F(OperationQueue, ADelayedSyncEndsWhenTheWorldStarts) {
    setCheats(true);
    Player::Instance()->Data().debug.delaySync = true;
    earn(1);
    const Running flush = beginFlush();
    // The answer needs only 0.2 seconds. After a whole one, nothing but the debug setting can be
    // holding the flush back, and loading the world releases it.
    app.run(1);
    EXPECT_EQ(queue->QueueSize(), 1);
    SceneManager::LoadScene<WorldScene>();
    app.until(flush);
    EXPECT_EQ(queue->QueueSize(), 0);
}

TEST_F(OperationQueue, AfterALostAnswerNothingCountsTwice) {
    earn(1);
    // The server has applied the operation, but the client sees an error and must keep it. The
    // next flush sends it again together with the ten. Counted twice, it would give 12 coins and
    // not 11.
    server.fail("operation/apply", TestServer::lostAnswer(), 1);
    EXPECT_EQ(app.flush(), ServerRequestStatus::Error);
    EXPECT_EQ(queue->QueueSize(), 1);
    earn(10);
    EXPECT_EQ(app.flush(), ServerRequestStatus::Success);
    EXPECT_EQ(app.held("Coins"), coins + 11);
    app.expectInSync();
}

TEST_F(OperationQueue, EnergyAndUnlimitedTimeAreGrantedOnce) {
    const auto metaGame = Player::Instance()->GetMetaGame();
    earn(1000);
    // The energy is emptied so that the refill has something to fill, and the thousand coins pay
    // for it.
    metaGame->LoseConsumables("Energy", app.held("Energy"));
    const Running flush = beginFlush();
    ASSERT_TRUE(metaGame->PurchaseSoftIAP("EnergyRefill"));
    metaGame->OperationManager().Apply<Core::GameShared::FtueEndOperation>(); // its reward has unlimited lives
    const auto energy = app.held("Energy"), coinsNow = app.held("Coins"), end = Player::GetEnergyInfiniteTime();
    // Without energy and unlimited time in hand, the comparisons below would prove nothing.
    ASSERT_TRUE(energy > 0 && Player::IsEnergyInfinite());

    // The answer knows neither of the refill nor of the reward, so both are applied again to its
    // state. Energy, end time and price must come out as they were, and not be added a second
    // time.
    app.until(flush);
    EXPECT_EQ(app.held("Energy"), energy);
    EXPECT_EQ(Player::GetEnergyInfiniteTime(), end);
    EXPECT_EQ(app.held("Coins"), coinsNow);
    app.flush();
    app.expectInSync();
}

TEST_F(OperationQueue, ALateAnswerDoesNotBringBackAStoryRewardThatWasPaid) {
    using Watched = Core::GameShared::CutsceneWatchedOperation;
    const auto watch = [](int action, int nextStep) {
        // The step lives in two places, the preference and the player's state, and both must agree
        // after the answer.
        Engine::Preferences::set("RewardLeadIndex", nextStep);
        Player::Instance()->GetMetaGame()->OperationManager().Apply<Watched>(
            action, std::nullopt, Watched::RewardInfo{.collectibleRewardIndex = nextStep});
    };
    watch(1, 2);
    // The answer carries step 2, while the player has meanwhile gone on to 0. Taking the 2 over
    // would offer the paid reward again.
    const Running flush = beginFlush();
    watch(2, 0); // the last step is paid, and the table begins again
    app.until(flush);
    EXPECT_EQ(Engine::Preferences::number("RewardLeadIndex"), 0);
    EXPECT_EQ(Player::Instance()->State().CollectibleRewardIndex, 0);
}

TEST_F(OperationQueue, AnAnswerWithoutStateAppliesNothingAgain) {
    earn(1);
    // The answer still says which operations were taken, so the first leaves the queue. With no
    // state to start from, the second must not be applied again, or the coins would be 21 ahead.
    const Running flush = beginFlush(edited([](LoginResponse& answer) { answer.state.reset(); }));
    earn(10);
    app.until(flush);
    EXPECT_EQ(queue->QueueSize(), 1);
    EXPECT_EQ(app.held("Coins"), coins + 11);
}

TEST_F(OperationQueue, APartialRejectLeavesOnlyWhatTheServerHas) {
    for (const int ahead : {-2, 0, 40}) { // of the counter, as it is when the answer comes
        earn(1);
        earn(1);
        // With a counter of 12 after the two coins, counterThen is 13, because earn(100) follows.
        // The accepted id becomes 10, 13 or 53, and the counter afterwards must be 13, 13 or 54.
        // It never goes back, and it moves past any id that the server has seen.
        const int counterThen = counter() + 1, accepted = counterThen + (ahead < 0 ? ahead - 1 : ahead);
        const std::int64_t sent = app.held("Coins");
        const Running flush = beginFlush(edited([=](LoginResponse& answer) { answer.lastOperationId = accepted; }));
        earn(100);
        app.until(flush);
        EXPECT_EQ(queue->LastPlayerResponse(), Response::PartialReject);
        EXPECT_EQ(queue->QueueSize(), 0);
        // The hundred coins were earned on top of what was rejected, so they go too. What remains
        // is the answer's state, with both single coins in it.
        EXPECT_EQ(app.held("Coins"), sent);
        EXPECT_EQ(counter(), ahead > 0 ? accepted + 1 : counterThen);
    }
}

TEST_F(OperationQueue, WhatAnotherDeviceHasSentRejectsNothing) {
    // Nothing has been earned before this flush, so a high id in its answer is no verdict on this
    // device's operations. The coin earned meanwhile must stay, and the next flush must be
    // accepted with ids that follow.
    const Running empty = beginFlush(edited([](LoginResponse& answer) { answer.lastOperationId = 5000; }));
    earn(1);
    app.until(empty);
    EXPECT_EQ(app.held("Coins"), coins + 1);
    const Running flush = beginFlush();
    earn(10);
    app.until(flush);
    EXPECT_EQ(app.held("Coins"), coins + 11);
    app.flush();
    app.expectInSync();
}

TEST_F(OperationQueue, AnAnswerThatIsRefusedChangesNothing) {
    // Each answer fails for a reason of its own, from the status and the body to single fields of
    // a readable state. INT32_MAX leaves no number for the next operation, as the counter would
    // overflow.
    const std::pair<const char*, TestServer::Fault> cases[] = {
        {"500", TestServer::answer(500)},
        {"empty", TestServer::answer(200, "{}")},
        {"a reject without state", edited([](LoginResponse& answer) { answer = {.serverTime = answer.serverTime}; })},
        {"version 0", edited([](LoginResponse& answer) { answer.state->Version = 0; })},
        {"no inventory", edited([](LoginResponse& answer) { answer.state->Consumables.reset(); })},
        {"a null entry", edited([](LoginResponse& answer) { answer.state->Bundles.Add(nullptr); })},
        {"no room for ids", edited([](LoginResponse& answer) { answer.lastOperationId = INT32_MAX; })},
        {"before 1970", edited([](LoginResponse& answer) { answer.serverTime = -1; })},
    };
    earn(1);
    // Taken once for all cases: a case that leaves anything behind also fails those after it.
    const std::string before = saved();
    for (const auto& [name, fault] : cases) {
        SCOPED_TRACE(name);
        server.fail("operation/apply", fault, 1);
        EXPECT_NE(app.flush(), ServerRequestStatus::Success);
        EXPECT_EQ(saved(), before);
        EXPECT_EQ(queue->LastSyncStatus(), Sync::Failure);
        EXPECT_EQ(queue->LastPlayerResponse(), Response::Failure);
    }
    // One error is logged for each case, neither none nor two.
    EXPECT_EQ(app.log().texts(Engine::Log::Error).size(), std::size(cases));
}

TEST_F(OperationQueue, AFlushBehindItsLikeIsSentOnlyWhenSomethingIsLeftToDo) {
    const struct {
        const char* name;
        RequestType second;
        TestServer::Fault first;
        bool earnsMeanwhile;
        int requests;
    } cases[] = {
        {"nothing new", RequestType::Optional, {}, false, 1},
        {"another type", RequestType::Mandatory, {}, false, 2},
        {"a new operation", RequestType::Optional, {}, true, 2},
        {"the first has failed", RequestType::Optional, TestServer::gone(), false, 2},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        server.forgetRequests();
        // The second flush is asked for while this one runs. It may share the first one's answer
        // only if the type is the same, nothing was added and the first succeeds. Otherwise it
        // needs a request of its own, and in every case it ends in success.
        beginFlush(one.first);
        if (one.earnsMeanwhile) earn(1);
        EXPECT_EQ(app.flush(one.second), ServerRequestStatus::Success);
        EXPECT_EQ(server.count("operation/apply"), one.requests);
        EXPECT_EQ(queue->LastPlayerResponse(), Response::Success);
    }
}

TEST_F(OperationQueue, OneSendRunsAtATimeAlsoBeforeTheFirstOperation) {
    // A counter of 0 must not be mistaken for a queue with no send under way.
    Player::Instance()->Data().clientOperations.index = 0;
    server.forgetRequests();
    beginFlush();
    queue->Flush();
    // This makes 0.15 seconds since the first request, so its answer is still out and a second
    // request would show.
    app.run(0.05f);
    EXPECT_EQ(server.count("operation/apply"), 1);
}

TEST_F(OperationQueue, OnlyAnAnswerOfTheWalletSettlesAPurchase) {
    const auto walletRequestsOfAFlush = [&] {
        server.forgetRequests();
        app.flush();
        return server.count("operation/wallet");
    };
    for (const RequestType running : {RequestType::Optional, RequestType::WalletOptional}) {
        const Running flush = beginFlush({}, running);
        // The purchase comes after the request has left, so even a wallet answer to that request
        // cannot include it.
        queue->AddPendingWalletRequest();
        app.until(flush);
        server.fail("operation/wallet", TestServer::gone(), 1);
        // The first flush asks the wallet and gets nothing, so the purchase stays pending. The
        // second is answered and settles it, and the third has no reason to ask.
        EXPECT_EQ(walletRequestsOfAFlush(), 1);
        EXPECT_EQ(walletRequestsOfAFlush(), 1);
        EXPECT_EQ(walletRequestsOfAFlush(), 0);
    }

    queue->AddPendingWalletRequest();
    // After the reset the next flush has to log in, and the pending wallet request must outlive
    // that.
    GameServer::Instance()->ResetSystem();
    EXPECT_EQ(walletRequestsOfAFlush(), 0); // it is a login
    EXPECT_EQ(walletRequestsOfAFlush(), 1);
}

TEST_F(OperationQueue, FlushesWhenThePlayerComesBackToTheWorld) {
    // Counts what is sent after an absence of the given length. With an empty queue 4 seconds are
    // too short and 6 are enough. With a coin waiting, 1 second is enough, and inside a level even
    // 6 cause nothing.
    const auto flushesAfter = [&](double seconds) {
        server.forgetRequests();
        app.pause();
        app.passTime(seconds);
        app.pause(false);
        app.run(0.3f);
        return server.count("operation/apply");
    };
    EXPECT_EQ(flushesAfter(4), 0);
    EXPECT_EQ(flushesAfter(6), 1);
    earn(1);
    EXPECT_EQ(flushesAfter(1), 1);
    app.untilLevel();
    EXPECT_EQ(flushesAfter(6), 0);
}

TEST_F(OperationQueue, OneAccountsOperationsNeverMeetAnothers) {
    const auto player = Player::Instance();
    earn(1);
    const Running flush = beginFlush();
    // The answer still on its way belongs to the former account, and must not touch the state or
    // the queue of this one.
    player->Load("other");
    player->LoadMasterConfiguration(player->MasterConfig());
    const std::string before = saved();
    app.until(flush);
    EXPECT_EQ(queue->LastSyncStatus(), Sync::Failure);

    server.forgetRequests();
    // The login is still that of the former account, so the flush has to fail before anything at
    // all is sent.
    EXPECT_EQ(app.flush(RequestType::Mandatory), ServerRequestStatus::Error);
    EXPECT_EQ(server.count("gameserver"), 0);
    EXPECT_EQ(saved(), before);
    EXPECT_EQ(player->SaveFileUserId(), "other");
}

TEST_F(OperationQueue, AServerThatKeepsRefusingTheSessionRestartsIt) {
    earn(1);
    server.forgetRequests();
    server.fail("operation/apply", TestServer::answer(401), 3);
    // No status means that the flush never reports: the third refusal restarts the session
    // instead. A flush asked for during the restart gets no report either.
    EXPECT_EQ(app.flush(), std::nullopt);
    EXPECT_EQ(server.count("operation/apply"), 3);
    EXPECT_TRUE(Player::Instance()->IsRestartingSession());
    EXPECT_EQ(app.flush(), std::nullopt);

    // The restarted session logs in and sends by itself. The coin was never accepted before, so it
    // must still be queued and count once.
    for (int frame = 0; frame < 600 && queue->CurrentSyncStatus() != Sync::Success; ++frame) app.step();
    EXPECT_EQ(server.count("gameserver/login"), 1);
    EXPECT_EQ(app.held("Coins"), coins + 1);
    app.expectInSync();
}

// A lie that is well-formed cannot be told from the truth, but the next true answer mends it.
TEST_F(OperationQueue, SurvivesALyingServer) {
    const std::string account = Player::Instance()->SaveFileUserId();
    const int rounds = std::getenv("LONG_TESTS") ? 3000 : 120;
    server.fail("operation/apply", TestServer::lying(1));
    int refusals = 0;
    for (int round = 0; round < rounds && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        earn(1);
        const std::string before = saved();
        const auto status = app.flush();
        ASSERT_TRUE(status);
        // An accepted lie may have changed the state, so only refusals can be compared with what
        // was before.
        if (status == ServerRequestStatus::Success) continue;
        ++refusals;
        EXPECT_EQ(saved(), before);
    }
    // Were nearly all the lies accepted, the comparison above would hardly have been made.
    EXPECT_GT(refusals, rounds / 10);
    app.log().texts(Engine::Log::Error);

    server.heal();
    EXPECT_EQ(app.flush(), ServerRequestStatus::Success);
    EXPECT_EQ(Player::Instance()->SaveFileUserId(), account);
    // Every coin counts once, whatever the lies said: the server's own state was true all the
    // time, and the client has lost no operation.
    EXPECT_EQ(app.held("Coins"), coins + rounds);
    app.expectInSync();
}
