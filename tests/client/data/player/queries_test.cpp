/*
 * Small questions to the player are tested here at their boundaries: energy one second before and
 * after it is full, equal scores, ids with a common beginning, and repeated updates. Each test
 * changes the state directly and then asks the player or triggers the update that reacts to it.
 */
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/support/career_app.h"

#include <gtest/gtest.h>

using namespace Dunmere;

TEST(PlayerQueries, EnergyIsFullWhenTheLastMissingPointHasCome) {
    LevelApp app;
    bool isFull = false;
    // With nothing missing there is no time to wait for, so the date is the default one.
    EXPECT_EQ(Player::GetEnergyFullTime(isFull), Base::Date());
    EXPECT_TRUE(isFull);

    Player::Instance()->GetMetaGame()->LoseConsumables("Energy", 3);
    const Base::Date promised = Player::GetEnergyFullTime(isFull);
    for (const bool isDue : {false, true}) {
        // The way is measured anew in each round: first to one second before the promised time,
        // then two seconds on, to one second after it.
        app.passTime((promised - Base::now()).in(Base::Second) + (isDue ? 1 : -1));
        Player::Instance()->GetMetaGame()->Update();
        Player::GetEnergyFullTime(isFull);
        EXPECT_EQ(isFull, isDue);
    }
}

TEST(PlayerQueries, OnlyABetterScoreIsAHighscore) {
    LevelApp app;
    const auto player = Player::Instance();
    // Even 0 is a highscore when none is stored. Asking for an unknown one gives nothing, not 0.
    EXPECT_TRUE(player->SetHighscore("one", 0));
    EXPECT_TRUE(player->SetHighscore("one", 7));
    EXPECT_FALSE(player->SetHighscore("one", 7));
    EXPECT_FALSE(player->SetHighscore("one", 6));
    EXPECT_EQ(player->GetHighscore("one"), 7);
    EXPECT_EQ(player->GetHighscore("two"), std::nullopt);
}

TEST(PlayerQueries, TheQuestListKeepsWhatBeginsWithTheIdOfAnActiveQuest) {
    LevelApp app;
    const auto player = Player::Instance();
    player->State().ActiveQuests = {std::make_shared<Core::GameShared::QuestState>(Core::GameShared::QuestState{1})};
    // Quest 1 is active. "12" stays because it begins with "1", while "21" only contains it.
    player->LocalData().questListQuests = {"1", "12", "21"};
    player->State().QuestsUpdated();
    EXPECT_EQ(player->LocalData().questListQuests, (std::set<std::string>{"1", "12"}));
}

TEST(PlayerQueries, ANewGameStateIsAnnouncedOnceButOnlyTheServerEndsTheSecrets) {
    LevelApp app;
    std::vector<std::pair<GameState, GameState>> changes;
    Signals::Register<GameEvents::GameStateChanged>(
        [&](GameState from, GameState to) { changes.emplace_back(from, to); });
    // An update does not leave Secrets by itself, so that round announces nothing. EndGame changes
    // to Normal in the first update, and the second finds nothing new.
    for (const GameState announced : {GameState::Secrets, GameState::EndGame}) {
        Player::Instance()->LocalData().gameState = announced;
        for (int updates = 0; updates < 2; ++updates) Player::Instance()->State().EventsUpdated();
    }
    EXPECT_EQ(changes, (decltype(changes){{GameState::EndGame, GameState::Normal}}));
}
