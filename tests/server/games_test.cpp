/*
 * Sends operations of the game to the server and checks the state it answers with. Make gives each
 * operation its id from nextId, Sync sends a list of them and returns the player's state, and
 * SyncText does so with JSON written by hand, for requests that Make could not build. Since the
 * server keeps the state between calls, most sums go on from the 500 coins of a new player. The
 * tests cover repeated and broken operations, several devices, purchases and events.
 */
#include "base/disk.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/bundle_operations.h"
#include "core/meta/operations/inventory_operations.h"
#include "core/meta/operations/level_complete_operations.h"
#include "core/meta/operations/session_operations.h"
#include "core/meta/operations/single_player_operations.h"
#include "core/meta/operations/story_operations.h"
#include "core/wire/billing.h"
#include "server/support/server_fixture.h"

#include <array>
#include <random>

namespace {

using namespace Core::GameShared;

class GameServer : public ServerFixture {
protected:
    // Takes the next id at each call. Within braces the calls run from left to right, so a list is
    // numbered in its order.
    auto Deposit(int coins) { return Make<InventoryDepositOperation>("Coins", coins, ConsumableGainType::Free); }
    static std::int64_t Coins(const Synced& synced) { return synced.playerProfile->coins; }
};

TEST_F(GameServer, ANewPlayerBeginsWithTheInitialInventory) {
    // A player has no profile before the first sync.
    const Server::Answer unknown = Get("/gameserver/player/profile");
    EXPECT_EQ(unknown.status, 404);
    EXPECT_EQ(unknown.body.find("not found"), std::string::npos);

    const Synced first = Sync({}, "login");
    // -1 stands for no operation yet, as ids begin at 0.
    EXPECT_EQ(first.lastOperationId, -1);
    EXPECT_EQ(Base::Epoch + first.serverTime * Base::Millisecond, now);
    EXPECT_EQ(first.state->ClientVersion, "");
    EXPECT_EQ(Coins(first), 500);

    // Sets the version but does not hand out the initial coins again.
    const Synced second = Sync({Make<GameInitOperation>("1.2.3")});
    EXPECT_EQ(second.state->ClientVersion, "1.2.3");
    EXPECT_EQ(Coins(second), 500);

    // The nick is taken over and the coins are not, since these follow from operations.
    server->Respond(Request("POST", "/gameserver/player/profile", R"({"nick":"Maren","coins":9999})"));
    const auto profile = Base::fromJson<PlayerProfile>(Get("/gameserver/player/profile").body);
    EXPECT_EQ(profile.nick, "Maren");
    EXPECT_EQ(profile.coins, 500);
}

TEST_F(GameServer, OnlyThePingNeedsNoToken) {
    // A refresh token does not pass as an access token, so these requests count as having none.
    player.accessToken = player.refreshToken;
    EXPECT_EQ(Get("/gameserver/ping").body, "ok");
    EXPECT_EQ(Get("/gameserver/player/profile").status, 401);
    for (const std::string path : {"login", "operation/apply", "operation/wallet", "player/profile"}) {
        const Server::Answer answer = server->Respond(Request("POST", "/gameserver/" + path, R"({"operations":[]})"));
        // Read from the body, which repeats the status.
        EXPECT_EQ(Base::fromJson<Dunmere::Networking::ErrorResponse>(answer.body).status, 401) << path;
    }
}

TEST_F(GameServer, AnOperationCountsOnceAlsoWhenANewSaveUsesItsIdAgain) {
    const Operations sent = {Deposit(1), Deposit(10)};
    Sync(sent);
    Restart();
    // The first two were counted before the restart and are skipped: 500 + 1 + 10 + 100 = 611, not
    // 622.
    EXPECT_EQ(Coins(Sync({sent[0], sent[1], Deposit(100)})), 611);
    EXPECT_EQ(Sync().lastOperationId, 2);

    Pass(Base::Minute);
    // Id 0 was used by Deposit(1), but this is another operation, sent a minute later, and it
    // counts. The last id falls back from 2 to 0 with it.
    nextId = 0;
    const Synced ofNewSave = Sync({Deposit(1000)});
    EXPECT_EQ(Coins(ofNewSave), 1611);
    EXPECT_EQ(ofNewSave.lastOperationId, 0);
}

TEST_F(GameServer, AGameThatTheServerHasLostComesBackWithTheLogin) {
    Sync({Deposit(1)});
    Dunmere::Network::Data::LoginRequest login;
    login.operations = {Deposit(10)}; // which the state holds
    // A copy of the state at 501 coins, marked as containing operation 1. The 9000 set below tell
    // it apart from the server's own game.
    login.game = {1, {*server->StateOf(player.playerId)}, {}};
    login.game->state.Consumables->Find([](const auto& one) { return one->type == "Coins"; })->amountFree = 9000;
    // The server has a game, so it ignores the one sent and applies the operation: 501 + 10 = 511.
    EXPECT_EQ(Coins(SyncText(login.ToJson(), "login")), 511) << "The server's own game counts";

    // A player without a game gets the one sent. Its operation has id 1, which that game already
    // contains, so nothing is added to the 9000, and a second login changes nothing either.
    player = Register();
    for (int tries = 0; tries < 2; ++tries) {
        const Synced synced = SyncText(login.ToJson(), "login");
        EXPECT_EQ(Coins(synced), 9000);
        EXPECT_EQ(synced.lastOperationId, 1);
    }
}

// Without an entry for stars there are none, which is not an error.
std::int64_t StarsOf(const IMetaGameSyncedSaveData& state) {
    const auto stars = state.Consumables->Find([](const auto& held) { return held->type == "Stars"; });
    return stars ? stars->Amount() : 0;
}

TEST_F(GameServer, TakesNoStarsForAnActionThatWasWatchedOnAnotherDevice) {
    ReachLevel(6);
    const auto pay = [&] { return Make<InventoryWithdrawOperation>("Stars", 1); };
    const auto watch = [&](int action) { return Make<CutsceneWatchedOperation>(action, std::nullopt, std::nullopt); };
    // Five stars less two payments.
    EXPECT_EQ(StarsOf(*Sync({pay(), watch(102), pay(), watch(103)}).state), 3);
    // The first two pairs have new ids but name actions already watched, so their payments are not
    // taken. 104 is new and costs one: 3 - 1 = 2.
    EXPECT_EQ(StarsOf(*Sync({pay(), watch(102), pay(), watch(103), pay(), watch(104)}).state), 2);
    // A payment with no watched action after it is taken as usual.
    EXPECT_EQ(StarsOf(*Sync({pay()}).state), 1);
}

// A device that plays without a network until it syncs.
struct Device {
    IMetaGameSyncedSaveData state;
    std::vector<std::shared_ptr<MetaGameOperation>> queue;

    // Applies the operation to the device's own state at once, as a game without a network would,
    // and keeps it for the next sync. The move must come last, because it empties the pointer.
    void Do(const MasterConfiguration& config, std::shared_ptr<MetaGameOperation> operation) {
        MetaGameLogger logger;
        operation->Apply({config, state, nullptr, logger});
        queue.push_back(std::move(operation));
    }
};

TEST_F(GameServer, LevelsPayForTheirStoryOnHoweverManyDevicesTheyArePlayed) {
    constexpr int Levels = 30;
    // The configuration that the server delivers, so that devices and server reckon alike.
    const auto config =
        Base::fromJson<MasterConfiguration>(Base::Disk::read(options.deliveredFolder + "/masterConfig.json").value());
    // Every fifth level can carry a label: 5 gives 1, 10 gives 2, 15 gives 0, and 20 begins the
    // round again.
    const auto label = [](int level) { return LevelDifficultyLabel(level % 5 == 0 ? level / 5 % 3 : 0); };
    // Cutscene n costs what level n gives, so the stars are just enough. One star lost or taken
    // twice would leave the last cutscene out of reach.
    std::vector<int> costs; // all that the levels give
    for (int level = 1; level <= Levels; ++level)
        costs.push_back(label(level) == LevelDifficultyLabel::None ? 1 : 1 + int(label(level)));

    // Fixed seeds repeat the same games in each run, and the trace names the seed of a failure.
    for (unsigned seed = 1; seed <= 5; ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        player = Register();
        nextId = 0;
        std::array<Device, 2> devices;
        // Empties the queue as it sends it, and replaces the device's own state by the server's.
        const auto sync = [&](Device& device) { device.state = *Sync(std::exchange(device.queue, {})).state; };
        const auto play = [&](Device& device) {
            const int watched = device.state.WatchedCutscenes.Count(), level = device.state.SagaProgress + 1;
            // About one turn in four goes to the next cutscene if the stars suffice; otherwise the
            // next level is played, or nothing when all are done. The bound on watched is tested
            // before it serves as an index into costs.
            if (random() % 4 == 0 && watched < Levels && StarsOf(device.state) >= costs[std::size_t(watched)]) {
                device.Do(config, Make<InventoryWithdrawOperation>("Stars", costs[std::size_t(watched)]));
                device.Do(config, Make<CutsceneWatchedOperation>(watched + 1, std::nullopt, std::nullopt));
            } else if (level <= Levels) {
                device.Do(config, Make<EmberwickLevelCompleteOperation>(level, label(level), nullptr));
            }
        };
        // The first 0 only fetches a state for both devices. In the stretches of up to 10 and 40
        // turns they play apart from the same progress and may finish the same levels. The last 0
        // brings both queues in, and as devices[1] syncs second, it then knows everything.
        for (const int longestStretch : {0, 10, 40, 0}) {
            for (Device& device : devices) sync(device);
            for (Device& device : devices) {
                for (unsigned left = random() % (longestStretch + 1); left > 0; --left) play(device);
            }
        }
        // 600 turns, of which about 150 try a cutscene, are plenty for the 30 there are.
        for (int left = 0; left < 20 * Levels; ++left) play(devices[1]);
        sync(devices[1]);
        EXPECT_EQ(devices[1].state.WatchedCutscenes.Count(), int(costs.size()));
    }
}

TEST_F(GameServer, WhatCannotBeAppliedDoesNotHoldUpTheRest) {
    // In turn: an unknown type with control characters, missing fields, an unknown bundle, text
    // for a number, a cheat while cheats are off, and a deposit that works.
    const std::string body = R"({"operations":[
        {"id":0,"type":"\u001b[2JNonsense\u009b"}, {"id":1,"type":"QuestStart","metaVersion":9},
        {"id":2,"type":"ClaimBundle","metaVersion":9,"bundleId":"none"},
        {"id":3,"type":"InventoryWithdraw","metaVersion":9,"consumable":"Coins","amount":"all"},
        {"id":4,"type":"Cheat","metaVersion":9,"sagaProgress":40},
        {"id":5,"type":"InventoryDeposit","metaVersion":9,"consumable":"Coins","amount":7}]})";
    const Synced synced = SyncText(body);
    // What failed counts as dealt with, so the game need not send it again.
    EXPECT_EQ(synced.lastOperationId, 5);
    EXPECT_EQ(Coins(synced), 507);
    EXPECT_EQ(synced.state->SagaProgress, 0);
    for (int id = 0; id < 5; ++id) EXPECT_TRUE(HasLogged("Operation " + std::to_string(id))) << id;
    // Both control characters are logged as question marks, so that a name can not steer the
    // terminal that shows the log.
    EXPECT_TRUE(HasLogged(": ?[2JNonsense?\n"));

    options.allowsCheats = true;
    // The new option needs a new server, and the ids 0 to 5 need a player who has not used them.
    Restart();
    player = Register();
    EXPECT_EQ(SyncText(body).state->SagaProgress, 40);
}

TEST_F(GameServer, ARefusedRequestChangesNothing) {
    const std::string deposit = R"({"id":0,"type":"InventoryDeposit","metaVersion":9,"consumable":"Coins","amount":7})";
    // The second operation has no id, which refuses the whole request. The deposit before it must
    // not count, nor its id be taken: sent again alone, it brings 507.
    EXPECT_THROW(SyncText(R"({"operations":[)" + deposit + R"(,{"type":"Version"}]})"), std::runtime_error);
    EXPECT_EQ(Coins(Sync()), 500);
    EXPECT_EQ(Coins(SyncText(R"({"operations":[)" + deposit + "]}")), 507);
}

TEST_F(GameServer, GivesTheDailyBonus) {
    // The level is reached by this request's operations, after the bonus was decided, so the
    // bundle comes with the next sync.
    EXPECT_TRUE(ReachLevel(6).state->Bundles.IsEmpty()); // it comes before the operations of a request
    const std::string bundle = Sync().state->Bundles[0]->id;
    Sync({Make<ClaimItemBundleOperation>(bundle)});
    // Claimed for today; the next one comes after a day.
    EXPECT_TRUE(Sync().state->Bundles.IsEmpty());
    Pass(Base::Day);
    EXPECT_EQ(Sync().state->Bundles[0]->source, ItemBundle::SourceType::DailyLoginWeekly);
}

TEST_F(GameServer, EachPurchaseBecomesOneBundle) {
    using Core::Wire::Purchase;
    const std::string id = Ask(Purchase{"CoinPack1", "first"}).purchaseId;
    // The same purchase sent again gets the same id and is not counted twice.
    EXPECT_EQ(Ask(Purchase{"CoinPack1", "first"}).purchaseId, id);
    Ask(Purchase{"CoinPack1", "second"});
    EXPECT_EQ(Ask(Purchase{"Bundle1", "third"}).entries.size(), 3u);
    EXPECT_EQ(Post(Purchase{"Nothing", "fourth"}).status, 400);
    // Purchases do not come with an ordinary sync; the wallet has to be asked for them.
    EXPECT_TRUE(Sync().state->Bundles.IsEmpty());

    const Synced paid = Sync({}, "operation/wallet");
    // Three purchases show as two bundles, because two of them are of CoinPack1. Once Bundle1 and
    // one CoinPack1 are claimed, the other CoinPack1 remains, to be claimed under the same id.
    ASSERT_EQ(paid.state->Bundles.Count(), 2);
    EXPECT_EQ(paid.state->Bundles[0]->source, ItemBundle::SourceType::HardIAP);
    EXPECT_EQ(Sync({Make<ClaimItemBundleOperation>("Bundle1"), Make<ClaimItemBundleOperation>("CoinPack1")})
                  .state->Bundles.Count(),
              1);
    EXPECT_EQ(Coins(Sync({Make<ClaimItemBundleOperation>("CoinPack1")})), 2000);

    // A purchase already turned into a bundle and claimed stays settled when it is sent again.
    EXPECT_TRUE(Ask(Purchase{"CoinPack1", "first"}).entries.empty());
    EXPECT_TRUE(Sync({}, "operation/wallet").state->Bundles.IsEmpty());
    player = Register();
    // It belongs to the first player, and another one can not use it.
    EXPECT_EQ(Post(Purchase{"CoinPack1", "first"}).status, 409);
}

TEST_F(GameServer, EventsTakeTurnsWithoutAGap) {
    const auto events = *Sync().singlePlayerEvents;
    ASSERT_EQ(events.size(), 2u);
    EXPECT_LE(events[0].start, Sync().serverTime);
    EXPECT_EQ(events[0].end - events[0].start, 3 * 86'400'000);
    EXPECT_EQ(events[1].start, events[0].end);
    EXPECT_NE(events[1].theme, events[0].theme);

    // Goes to the very end of the first event, a moment that already belongs to the second.
    Pass(Base::Epoch + events[0].end * Base::Millisecond - now);
    const auto later = *Sync().singlePlayerEvents;
    EXPECT_EQ(later[0].eventId, events[1].eventId);
    EXPECT_EQ(later[1].theme, events[0].theme);
    // The theme comes round again, but as an event of its own.
    EXPECT_NE(later[1].eventId, events[0].eventId);
}

TEST_F(GameServer, AFinishedEventStaysFinishedAndPaysOnce) {
    const std::string id = Sync().singlePlayerEvents->at(0).eventId;
    // The 40 coins stand in this list that the join brings, and 540 below shows that they are what
    // is paid.
    const GenericList<GameEventState::EventReward> tiers = {{.price = 30, .items = {{"Coins", 40}}}};
    const auto join = [&] { return Make<SinglePlayerJoinEventOperation>(id, "SINGLE_PLAYER", tiers, 1); };
    const auto claim = [&] { return Make<SinglePlayerClaimOperation>(id, 0); };
    // Claims twice before the end and once more after joining again, yet the tier is paid once.
    // Joining again does not reset the score either.
    Sync({join(), Make<SinglePlayerEventOperation>(35, id), claim(), claim(), Make<SinglePlayerEndOperation>(id)});

    const Synced synced = Sync({join(), claim()});
    EXPECT_EQ(Coins(synced), 540);
    const Core::Wire::LiveEvent event = synced.singlePlayerEvents->at(0);
    EXPECT_EQ(event.score, 35);
    EXPECT_EQ(event.rewards[0].claimTime, synced.serverTime);
    // 0 stands for not claimed.
    EXPECT_EQ(event.rewards[1].claimTime, 0);
    EXPECT_EQ(Sync({Make<SinglePlayerEventOperation>(5, id)}).singlePlayerEvents->at(0).score, 40);
}

TEST_F(GameServer, AnEventOfThePastIsNamedUntilThePlayerHasEndedIt) {
    const Core::Wire::LiveEvent event = Sync().singlePlayerEvents->at(0);
    const GenericList<GameEventState::EventReward> tiers = {{.price = 30, .items = event.rewards[0].items}};
    Sync({Make<SinglePlayerJoinEventOperation>(event.eventId, event.type, tiers, event.lastUpdated),
          Make<SinglePlayerEventOperation>(35, event.eventId)});
    Pass(10 * Base::Day);
    const auto later = *Sync().singlePlayerEvents;
    // The two of the schedule and, before them, the past one, which still has a tier to claim.
    ASSERT_EQ(later.size(), 3u);
    EXPECT_EQ(later[0].eventId, event.eventId);
    EXPECT_EQ(later[0].end, event.end);
    EXPECT_EQ(later[0].score, 35);
    const Synced ended =
        Sync({Make<SinglePlayerClaimOperation>(event.eventId, 0), Make<SinglePlayerEndOperation>(event.eventId)});
    EXPECT_EQ(ended.singlePlayerEvents->size(), 2u);
    EXPECT_TRUE(ended.state->GameEventStates->IsEmpty());
}

// Two devices have reached the second tier together, and the one that ends the event knows only its own points.
TEST_F(GameServer, ATierThatIsDueOutlivesTheEndOfItsEvent) {
    const Core::Wire::LiveEvent event = Sync().singlePlayerEvents->at(0);
    const std::string id = event.eventId;
    const GenericList<GameEventState::EventReward> tiers; // the server has them
    const auto points = [&] { return Make<SinglePlayerEventOperation>(40, id); };
    const auto claim = [&](int tier) { return Make<SinglePlayerClaimOperation>(id, tier); };
    const auto end = [&] { return Make<SinglePlayerEndOperation>(id); };
    // Two times 40 points make 80, which reaches the second tier.
    Sync({Make<SinglePlayerJoinEventOperation>(id, event.type, tiers, event.lastUpdated), points(), points()});
    Pass(10 * Base::Day);

    // The first tier is claimed but the second is still due, so the end is put off and the event
    // stays in the list.
    const auto due = *Sync({claim(0), end()}).singlePlayerEvents;
    ASSERT_EQ(due.size(), 3u);
    EXPECT_EQ(due[0].eventId, id);
    EXPECT_EQ(due[0].score, 80);
    // With the second tier paid, 50 coins, the same operation now ends the event.
    const Synced paid = Sync({claim(1), end()});
    EXPECT_EQ(Coins(paid), 550);
    EXPECT_EQ(paid.singlePlayerEvents->size(), 2u);
    EXPECT_TRUE(paid.state->GameEventStates->IsEmpty());
}

TEST_F(GameServer, ATierThatTheScheduleHasGotSinceIsPaid) {
    const Core::Wire::LiveEvent event = Sync().singlePlayerEvents->at(0);
    const GenericList<GameEventState::EventReward> known = {{.price = 30, .items = event.rewards[0].items}};
    Sync({Make<SinglePlayerJoinEventOperation>(event.eventId, event.type, known, event.lastUpdated),
          Make<SinglePlayerEventOperation>(80, event.eventId)});
    // The player joined knowing one tier. The claim for the second is met from the server's
    // schedule and brings 50 coins.
    EXPECT_EQ(Coins(Sync({Make<SinglePlayerClaimOperation>(event.eventId, 1)})), 550);
}

TEST_F(GameServer, WhatADeviceSendsAfterAnotherHasEndedTheEventStillCounts) {
    const Core::Wire::LiveEvent event = Sync().singlePlayerEvents->at(0);
    // An id that the server's schedule does not have.
    const std::string ofAnotherSchedule = "Regatta-7";
    const auto join = [&](const std::string& id) {
        return Make<SinglePlayerJoinEventOperation>(id, event.type, GenericList<GameEventState::EventReward>(),
                                                    event.lastUpdated);
    };
    const auto points = [&](const std::string& id) { return Make<SinglePlayerEventOperation>(40, id); };
    const auto claim = [&](int tier) { return Make<SinglePlayerClaimOperation>(event.eventId, tier); };
    const auto end = [&](const std::string& id) { return Make<SinglePlayerEndOperation>(id); };
    Sync({join(event.eventId), join(ofAnotherSchedule)});
    Pass(10 * Base::Day);
    Sync({end(event.eventId), end(ofAnotherSchedule)});

    // The scores are 40, 80 and 120, so points add up across the ends between them. Tier 0 brings
    // no coins and tier 1 brings 50 in the second round; in the third it was paid already, and 550
    // stays.
    for (int score = 40; const int tier : {0, 1, 1}) { // the second has 50 coins, once
        const Synced late = Sync({points(event.eventId), claim(tier), claim(tier)});
        EXPECT_EQ(Coins(late), 500 + 50 * tier);
        ASSERT_EQ(late.singlePlayerEvents->size(), 3u) << "the next landing ends it";
        // exchange gives the score expected now and sets the one for the next round.
        EXPECT_EQ(late.singlePlayerEvents->at(0).score, std::exchange(score, score + 40));
        EXPECT_EQ(late.singlePlayerEvents->at(0).end, event.end);
        EXPECT_EQ(Sync({end(event.eventId)}).singlePlayerEvents->size(), 2u);
    }
    const std::string neverJoined = Sync().singlePlayerEvents->at(0).eventId;
    // Late points revive neither an ended event outside the schedule nor one that was never
    // joined.
    EXPECT_TRUE(Sync({points(ofAnotherSchedule), points(neverJoined), claim(1)}).state->GameEventStates->IsEmpty());
}

TEST(GameServerAnswer, OneThatWouldHarmThePlayerDoesNotDecode) {
    using Dunmere::Network::Data::LoginResponse;
    // The least that a state needs is a version and its consumables.
    EXPECT_EQ(Base::fromJson<LoginResponse>(R"({"state":{"version":9,"consumables":[],"xplevel":3}})").state->XPLevel,
              3);
    for (const char* text :
         {R"({"state":{}})", R"({"state":{"version":9}})", R"({"state":{"consumables":[]}})",
          R"({"state":{"version":9,"consumables":[null]}})",
          R"({"state":{"version":9,"consumables":[],"secrets":{"activeQuests":[null]}}})", R"({"lastOperationId":-2})",
          R"({"lastOperationId":2147483647})", R"({"serverTime":-1})", R"({"serverTime":9000000000000000000})"}) {
        EXPECT_THROW(Base::fromJson<LoginResponse>(text), Base::JsonError) << text;
    }
}

} // namespace
