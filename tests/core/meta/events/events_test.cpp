/*
 * Runs timed events against a test host with a fixed clock: how their levels are drawn, which
 * delivered events are set up, and how progress, streaks and rewards are kept. Small builders make
 * valid event data, which a test then spoils or extends before handing it to SetupEvents. That
 * call turns the delivery into event objects, while their progress outlives the MetaGame in the
 * host, so a second MetaGame on the same host finds it again. Level flow handlers and operations
 * then move the events on, and the tests read the result from the event, the host or its recorded
 * calls.
 */
#include "core/board/runtime/portable_compatibility.h"
#include "core/meta/events/event_level_flow_handlers.h"
#include "core/meta/operations/event_level_operations.h"
#include "core/meta/operations/event_operations.h"
#include "core/meta/operations/single_player_operations.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

using SourceType = ItemBundle::SourceType;

// Milliseconds since the epoch, as the event data and serverTime have them. The event lasts 60,000
// of them, one minute.
constexpr int64_t Start = 1'700'000'000'000;
constexpr int64_t End = Start + 60'000;

template<class Data> Data Scheduled(const std::string& id) {
    Data data;
    data.id = id;
    data.type = "TYPE";
    data.start = Start;
    data.end = End;
    data.levelThreshold = 3;
    return data;
}

EndGameEvent::Data EndGame(const std::string& id) {
    auto data = Scheduled<EndGameEvent::Data>(id);
    data.levelCount = 4;
    data.levelDifficultyPattern = {0};
    return data;
}

SecretsEvent::Data Secrets(const std::string& id) {
    auto data = Scheduled<SecretsEvent::Data>(id);
    data.levelCount = 2;
    data.levelDifficultyPattern = {0};
    // A week beyond maxWeek makes the event invalid; a test below lowers maxWeek to 0 for that.
    data.maxSecret = data.week = data.maxWeek = 1;
    return data;
}

WinStreakEvent::Data WinStreak(const std::string& id) {
    auto data = Scheduled<WinStreakEvent::Data>(id);
    data.type = WinStreakEvent::TYPE_STR;
    // The numbers are wins needed for each further tier, not totals, so the tiers are reached at
    // 1, 2, 4, 6 and 9 wins. Count() is read before the entry is added, which names them Tier0 to
    // Tier4.
    for (const int32_t wins : {1, 1, 2, 2, 3})
        data.streakLevels.Add({wins, {"Tier" + std::to_string(data.streakLevels.Count()), "PreGameBoosterRocket"}});
    return data;
}

// A game that stands at the very start of the events. The recorded calls are cleared last, so a
// test sees only those it caused itself.
struct EventGame : TestMetaGame {
    EventGame() {
        host->Init();
        host->config->clientConfig.secretsEnabled = true;
        host->now = Base::Epoch + Start * Base::Millisecond;
        host->calls.clear();
    }
    // Puts a state into the host directly, without an operation, so a test can begin with states
    // whose events were never delivered.
    void AddState(const std::string& id, const std::string& type, int32_t progress = 0) {
        host->GameEventStates->Add(std::make_shared<GameEventState>(
            GameEventState{.id = id, .progress = progress, .type = type, .playing = true}));
    }
    // Keeps the order of the list and ends each id with a space, hence the trailing space in the
    // expected texts.
    std::string States() const {
        std::string ids;
        for (const auto& state : *host->GameEventStates) ids += state->id + " ";
        return ids;
    }
    template<class Operation, class... Arguments> void Apply(const Arguments&... arguments) {
        game->OperationManager().Apply<Operation>(arguments...);
    }
};

TEST(EventLevelList, IsTheSameEverywhere) {
    // Difficulty 0 has five levels, difficulty 1 has seven and difficulty 2 none, so a pattern
    // that reaches the last finds nothing to draw.
    const LevelDifficultyPool pool{{{0, 1, 2, 3, 4}, {0, 1, 2, 3, 4, 5, 6}, {}}};
    const auto levels = [&](const GenericList<int32_t>& pattern, int64_t start, int32_t levelCount) {
        EventLevelList list;
        // Start does not fit into 32 bits. The cast keeps the lower ones, here -807,049,216, and
        // the expected orders below hold for that value.
        list.Prepare(&pool, pattern, static_cast<int32_t>(start), levelCount);
        return list.GetLevelIds(0, 12);
    };
    // The pattern alternates, so even places draw from difficulty 0: 3, 1, 4, 2, 0, and then 3
    // again once all five are used. Odd places draw 3, 6, 2, 5, 1, 4 from the seven of difficulty
    // 1 without a repeat.
    EXPECT_EQ(levels({0, 1}, Start, 150), (GenericList<int32_t>{3, 3, 1, 6, 4, 2, 2, 5, 0, 1, 3, 4}));
    // With a levelCount of 5 the first five places repeat, even in the middle of the pattern.
    EXPECT_EQ(levels({0, 1}, Start, 5), (GenericList<int32_t>{3, 3, 1, 6, 4, 3, 3, 1, 6, 4, 3, 3}));
    EXPECT_EQ(levels({0, 1, 2}, Start, 2).Count(), 12); // the last one is never reached
    // One level more than in the line above brings the empty difficulty into play, and the whole
    // list comes out empty. An unknown difficulty such as -1 does the same.
    EXPECT_TRUE(levels({0, 1, 2}, Start, 3).IsEmpty());
    EXPECT_TRUE(levels({0, -1}, Start, 3).IsEmpty());

    EventLevelList endless;
    EXPECT_FALSE(endless.Prepare(nullptr, {0}, 1, 1));
    EXPECT_EQ(endless.GetLevelId(0), -1);
    EXPECT_TRUE(endless.Prepare(&pool, {0, 0, 1}, 1, std::numeric_limits<int32_t>::max()));
    std::multiset<int32_t> drawn;
    // Of fifteen places in a row, ten have i % 3 below 2 and draw from the five levels of
    // difficulty 0, so each level must appear exactly twice, even this far into an endless event.
    for (int32_t i = 2'000'000'000; i < 2'000'000'015; ++i)
        if (i % 3 < 2) drawn.insert(endless.GetLevelId(i));
    EXPECT_EQ(drawn, (std::multiset<int32_t>{0, 0, 1, 1, 2, 2, 3, 3, 4, 4}));
}

TEST(MetaGameEvents, RunBetweenTheirTimesByTheServersClock) {
    EventGame game;
    game.host->now = Base::Date::of(2030, 1, 1);
    // At first the offset maps the local clock to Start. The delivery says Start - 1 and must
    // replace it: with the old offset the event would already be running at the first check.
    game.host->serverTimeOffset = Base::Epoch + Start * Base::Millisecond - game.host->now;
    MetaGameEventManager::Configuration delivered{.endGameEvents = {EndGame("end")}};
    delivered.serverTime = Start - 1;
    game->SetupEvents(&delivered, false);
    const auto event = game->EventManager().GetEvent<EndGameEvent>("end");
    ASSERT_TRUE(event);
    const auto at = [&](int64_t sinceStart) {
        // Local 2030-01-01 now means Start - 1 on the server, so one millisecond is added to land
        // on Start + sinceStart.
        game.host->now = Base::Date::of(2030, 1, 1) + (sinceStart + 1) * Base::Millisecond;
        return std::pair(event->IsStarted(), event->IsEnded());
    };
    EXPECT_EQ(at(-1), std::pair(false, false));
    EXPECT_EQ(at(0), std::pair(true, false));
    EXPECT_EQ(game->GetEndGameEvent(), event);
    // The start belongs to the event and the end does not: at 59,999 ms it still runs, at 60,000
    // it is over. IsStarted stays true afterwards.
    EXPECT_EQ(at(End - Start - 1), std::pair(true, false));
    EXPECT_EQ(at(End - Start), std::pair(true, true));
    EXPECT_EQ(game->GetEndGameEvent(), nullptr);

    game.host->now = Base::Date::of(2030, 1, 1);
    game->SetupEvents(&delivered, true);
    // The clock is back at Start - 1, so 60.001 seconds are left and whole seconds are told. The
    // next check wants the same object, so pointers held across a repeated set-up stay valid.
    EXPECT_EQ(event->GetSecondsLeft(), 60);
    EXPECT_EQ(game->EventManager().GetEvent<EndGameEvent>("end"), event);
    event->Destroy();
    EXPECT_EQ(game->EventManager().GetEvent<EndGameEvent>("end"), nullptr);
    EXPECT_EQ(event->Serialize(), "");
}

TEST(MetaGameEvents, OnlyValidAndEnabledOnesAreSetUp) {
    EventGame game;
    // Each spoiled entry breaks one rule: an empty id, an end that is no later than the start, no
    // difficulty pattern, a week past the last, no streak tiers. The others must survive, in the
    // order of the delivery.
    MetaGameEventManager::Configuration delivered{
        .endGameEvents = {EndGame("end"), EndGame(""), EndGame("late"), EndGame("empty")},
        .secretsEvents = {Secrets("secrets"), Secrets("weeks")},
        .winStreakEvents = {WinStreak("streak"), WinStreak("tiers")}};
    delivered.serverTime = Start;
    delivered.endGameEvents[2].end = Start;
    delivered.endGameEvents[3].levelDifficultyPattern.Clear();
    delivered.secretsEvents[1].maxWeek = 0;
    delivered.winStreakEvents[1].streakLevels.Clear();
    const auto ids = [&](const EventFilter<MetaGameEvent>& filter = {}) {
        std::string found;
        for (const auto& event : game->GetEvents(filter)) found += event->Id() + " ";
        return found;
    };
    game->SetupEvents(&delivered, false);
    EXPECT_EQ(ids(), "end secrets streak ");

    using Filters = MetaGameEvent::Filters;
    using List = GenericList<EventFilter<MetaGameEvent>>;
    const List both = {Filters::EventId("end"), Filters::EventType<SecretsEvent>()};
    EXPECT_EQ(ids(Filters::Any(both)), "end secrets ");
    EXPECT_EQ(ids(Filters::None(both)), "streak ");
    // No event has the id "end" and is a SecretsEvent as well. With an empty list All lets
    // everything through and Any nothing.
    EXPECT_EQ(ids(Filters::All(both)), "");
    EXPECT_EQ(ids(Filters::All(List())), "end secrets streak ");
    EXPECT_EQ(ids(Filters::Any(List())), "");
    EXPECT_EQ(ids(Filters::EventType<RankedEvent>()), ""); // not what derives from it
    // GetEvents matches derived classes too, whereas the EventType filter above wants the exact
    // class.
    EXPECT_EQ(game->EventManager().GetEvents<RankedEvent>().Count(), 2);

    game.host->config->clientConfig.secretsEnabled = false;
    game->SetupEvents(&delivered, false);
    EXPECT_EQ(ids(), "end streak ");
    game->SetupEvents(nullptr, false);
    EXPECT_EQ(ids(), "");
    EXPECT_EQ(game.host->calls.back(), "EventsUpdated");
}

// A state goes only if its type is WIN_STREAK and its event is not delivered: b goes, while c and
// d stay for their types. With true as the second argument nothing is erased, and the last set-up,
// without a delivery, leaves a alone.
TEST(MetaGameEvents, StatesOfStreaksThatAreOverAreErasedOnce) {
    EventGame game;
    game.AddState("a", "WIN_STREAK");
    game.AddState("b", "WIN_STREAK");
    game.AddState("c", "END_GAME");
    game.AddState("d", "");
    MetaGameEventManager::Configuration delivered{.winStreakEvents = {WinStreak("a")}};
    game->SetupEvents(&delivered, true);
    EXPECT_EQ(game.States(), "a b c d ");
    game->SetupEvents(&delivered, false);
    EXPECT_EQ(game.States(), "a c d ");
    EXPECT_EQ(game.logger->lines.back(), "Erasing game event state with id b");
    game->SetupEvents(nullptr, false);
    EXPECT_EQ(game.States(), "a c d ");
}

// The levels, the ranking and the reward of an event for the end of the saga.
TEST(EndGameEvent, IsPlayedUntilItsRewardIsClaimed) {
    EventGame game;
    game.host->config->economyConfig.levelRewards = {{"Coins", 25}};
    game.host->config->economyConfig.levelEntryFee = {{"Energy", 1}};
    auto data = EndGame("end");
    data.leaderboard = Leaderboards{{{"1", "", 9}, {"me", "", 7}}};
    // The playerTag picks the player's own row of the leaderboard, which gives rank 2 and score 7.
    MetaGameEventManager::Configuration delivered{.playerTag = "me", .serverTime = Start, .endGameEvents = {data}};
    game->SetupEvents(&delivered, false);
    const auto event = game->GetEndGameEvent();
    EXPECT_EQ(event->Rank(), 2);
    EXPECT_EQ(event->Score(), 7);
    EXPECT_EQ(data.leaderboard->GetRank("nobody"), -1);

    const auto pool = std::make_shared<LevelDifficultyPool>(LevelDifficultyPool{{{11, 12, 13, 14}}});
    EndGameMetaGameLevelFlowHandler handler(game.game, "end", pool);
    EXPECT_EQ(handler.LocationId(), "LOC_BookStore");
    EXPECT_EQ(handler.EntryFee()[0].type, "Energy");
    std::set<int32_t> levels;
    for (int32_t i = 0; i < 4; ++i) {
        // The level is read before it is completed, since completion moves the event on. Four
        // levels in the pool and a levelCount of 4 mean that no level may repeat, so the set must
        // hold four.
        levels.insert(handler.LevelId());
        handler.OnEnterLevel();
        handler.OnLevelCompleted(nullptr);
    }
    EXPECT_EQ(levels.size(), 4);
    EXPECT_EQ(event->Progress(), 4);
    EXPECT_EQ(handler.LevelId(), event->GetLevelIdByIndex(0, nullptr)); // from the beginning
    // Four levels at 25 coins each.
    EXPECT_EQ(game->GetConsumables("Coins"), 100);

    const auto bundle = std::make_shared<ItemBundle>();
    bundle->id = "prize";
    // Source and sourceId tie the bundle to the event and make it the pending reward. It may wait
    // before the end, but the event is finished only when its minute is over.
    bundle->source = SourceType::GameEvent;
    bundle->sourceId = "end";
    game.host->Bundles.Add(bundle);
    EXPECT_FALSE(event->IsFinished());
    game.host->now = game.host->now + 60 * Base::Second;
    EXPECT_TRUE(event->IsFinished());
    event->TryClaimReward(event->GetPendingReward()->id);
    // Claiming the reward also removes the event's state from the host.
    EXPECT_EQ(game.States(), "");
    EXPECT_FALSE(event->HasPendingReward());

    event->Destroy();
    EXPECT_EQ(handler.LevelId(), -1);
    handler.OnLevelCompleted(nullptr); // nothing is left to change
}

TEST(SecretsEvent, BringsTokensAndBeginsWithTheTutorial) {
    EventGame game;
    auto& secrets = game.host->config->economyConfig.secrets.emplace();
    secrets.levelRewards = {{"SecretToken", 2}};
    // Extreme levels have a reward list of their own, which replaces the two tokens with a coin.
    secrets.levelRewardsExtreme = {{{"Coins", 1}}};
    MetaGameEventManager::Configuration delivered{.serverTime = Start, .secretsEvents = {Secrets("secrets")}};
    game->SetupEvents(&delivered, false);
    const auto event = game->GetSecretsEvent();
    const LevelFTUEDifficultyPool pool{{1, 2}, {}, {{{21, 22}}}};

    GenericList<int32_t> levels;
    for (const auto label : {LevelDifficultyLabel::None, LevelDifficultyLabel::Hard, LevelDifficultyLabel::Extreme}) {
        // A new handler for each level, so what carries over has to be kept outside it.
        SecretsMetaGameLevelFlowHandler handler(game.game, nullptr, event, &pool);
        levels.Add(handler.LevelId());
        handler.SetCollectedSecretTokens(3);
        handler.SetLevelDifficultyLabel(label);
        handler.OnLevelCompleted(nullptr);
    }
    // After the tutorial the event's own levels go on where its counter stands.
    EXPECT_EQ(levels, (GenericList<int32_t>{1, 2, event->GetLevelIdByIndex(2, &pool.pool)}));
    EXPECT_EQ(event->Progress(), 13); // 3 + 2, the same for a hard level, 3
    // Progress counts tokens and LevelProgress counts levels, so the two drift apart: 13 against
    // 3.
    EXPECT_EQ(event->LevelProgress(), 3);
    EXPECT_EQ(game->TotalSecretsLevelsPlayed(), 3);
    EXPECT_EQ(game->GetConsumables("SecretToken"), 13);

    event->EditorMockFinish(*game.host);
    EXPECT_TRUE(event->HasPendingReward());
    EXPECT_TRUE(game->GetGameEventRewards().IsEmpty());
}

TEST(WinStreak, LosesATierWithEveryLoss) {
    using Progress = WinStreakEvent::WinStreakProgress;
    const auto levels = WinStreak("").streakLevels;
    const auto packed = [](int32_t streak, int32_t progress, int32_t record) {
        // One int32_t holds three numbers: the streak in the lowest 11 bits, the progress in the
        // next 9 and the record above them. For 3, 5 and 7 that is 7 * 1,048,576 + 5 * 2,048 + 3 =
        // 7,350,275.
        return record * 1'048'576 + progress * 2'048 + streak;
    };
    EXPECT_EQ(Progress(packed(3, 5, 7), levels).Pack(), 7'350'275);

    const struct {
        int32_t progress, tier, inTier, required, afterLoss;
    } cases[] = {{0, 0, 0, 1, 0}, {1, 1, 0, 1, 0}, {3, 2, 1, 2, 1}, {5, 3, 1, 2, 2}, {9, 5, 0, 0, 6}, {20, 5, 0, 0, 6}};
    for (const auto& test : cases) {
        SCOPED_TRACE(test.progress);
        Progress progress(packed(2, test.progress, 3), levels);
        EXPECT_EQ(progress.RewardLevel(), test.tier);
        EXPECT_EQ(progress.ProgressInCurrentRewardLevel(), test.inTier);
        EXPECT_EQ(progress.RequiredForNextRewardLevel(), test.required);
        const auto boosters = progress.Boosters();
        // Stops the test on a wrong count, as the lines below index into the list.
        ASSERT_EQ(boosters.Count(), test.tier == 0 ? 0 : 2);
        if (test.tier > 0) {
            // Tiers count from 1 and their names from 0. The rocket is handed out in one of two
            // directions, and either is accepted.
            EXPECT_EQ(boosters[0].id, "Tier" + std::to_string(test.tier - 1));
            EXPECT_TRUE(boosters[1].id.ends_with("Horizontal") || boosters[1].id.ends_with("Vertical"));
        }
        --progress;
        // A loss clears the streak and lowers the progress but leaves the record.
        EXPECT_EQ(progress.Pack(), packed(0, test.afterLoss, 3));
    }

    // The highest value of each field; together they fill all 31 bits of a positive int32_t. A
    // further win must change nothing, as an overflowing streak would carry into the progress.
    Progress most(packed(2047, 511, 2047), levels);
    ++most;
    EXPECT_EQ(most.Pack(), packed(2047, 511, 2047));
}

TEST(WinStreak, ALevelThatWasNeverEndedIsLost) {
    const struct {
        int64_t sessionStart; // after the event's
        bool hasEvent;        // in the delivery, before the game ends
        int32_t progress;     // afterwards
    } cases[] = {{1, true, 0}, {0, true, 1}, {1, false, 1}};
    // A loss takes both an unfinished OnLevelStarted and a session that began later than the
    // event. A session that began in the same millisecond as the event does not count.
    for (const auto& test : cases) {
        EventGame game;
        game.host->SagaProgress = 10;
        MetaGameEventManager::Configuration delivered{.serverTime = Start, .winStreakEvents = {WinStreak("streak")}};
        game->SetupEvents(&delivered, false);
        const auto event = game->GetWinStreakEvent();
        event->OnLevelStarted(nullptr);
        event->OnLevelCompleted(nullptr);
        EXPECT_EQ(event->StreakRecord(), 1);
        if (test.hasEvent) event->OnLevelStarted(nullptr);
        // Setting up again within the same game is no loss, since the level is still being played.
        game->SetupEvents(&delivered, false); // the level goes on
        EXPECT_EQ(event->Progress(), 1);

        game.host->LevelSession.emplace().startTime = Base::Epoch + (Start + test.sessionStart) * Base::Millisecond;
        // A second MetaGame on the same host acts as a restart: the streak must be found there,
        // and the open level is judged at its set-up.
        const auto next = MetaGame::Create(game.host, game.logger, nullptr);
        next->SetupEvents(&delivered, false);
        EXPECT_EQ(next->GetWinStreakEvent()->Progress(), test.progress);
        EXPECT_EQ(next->GetWinStreakEvent()->Streak(), test.progress);
        EXPECT_EQ(next->GetWinStreakEvent()->StreakRecord(), 1);
    }
}

TEST(LiveEvents, CollectScoreForTheirRewards) {
    EventGame game;
    const GenericList<GameEventState::EventReward> old = {{10, false, {{"Coins", 1}}}};
    const GenericList<GameEventState::EventReward> tiers = {
        {10, false, {{"UL_UnlimitedLives", 30}, {"UL_UnlimitedDisco", 15}, {"Coins", 100}}}};
    game.Apply<SinglePlayerEventOperation>(5, std::string("live")); // not joined yet
    game.Apply<SinglePlayerJoinEventOperation>("live", "LIVE", old, 1);
    game.Apply<SinglePlayerEventOperation>(10, "live");
    // The join with the newer stamp, 2, replaces the rewards and keeps the score; the late one
    // with stamp 1 is ignored. So 10 + 15 = 25 points remain, and the 5 from before the first join
    // are lost.
    game.Apply<SinglePlayerJoinEventOperation>("live", "LIVE", tiers, 2);
    game.Apply<SinglePlayerJoinEventOperation>("live", "LIVE", old, 1);
    game.Apply<SinglePlayerEventOperation>(15, "live");
    EXPECT_EQ(game.host->GameEventStates->operator[](0)->progress, 25);

    game.host->operations.clear();
    // With a single tier only index 0 exists. The refused claims, like the one for an unknown
    // event, must not be recorded as operations.
    for (const int32_t index : {-1, 1, 0}) game.Apply<SinglePlayerClaimOperation>("live", index);
    game.Apply<SinglePlayerClaimOperation>("other", 0);
    EXPECT_EQ(game.host->operations.size(), 1);
    const int64_t now = Start / 1000;
    // Unlimited items are given in minutes and kept as an end time in seconds: 30 minutes become
    // 1800 and 15 become 900.
    EXPECT_EQ(game->GetConsumableState("Energy", false)->timestamp, now + 1800);
    EXPECT_EQ(game->GetConsumableState("BST_Disco", false)->timestamp, now + 900);
    EXPECT_EQ(game->GetConsumables("Coins"), 100);

    for (int32_t i = 0; i < 2; ++i) game.Apply<SinglePlayerEndOperation>("live");
    EXPECT_EQ(game.States(), "");
    // Ending twice is harmless to the state, yet both calls are recorded: one claim and two ends.
    EXPECT_EQ(game.host->operations.size(), 3);
}

} // namespace
} // namespace Core::GameShared
