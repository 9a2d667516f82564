/*
 * Checks that cheats put progress, balances, quests and the login bonus where they were asked to
 * go, and that requests outside the content are turned down without a change. The fixture builds a
 * short story and a player whose session has begun; the tests then call the cheats and read the
 * outcome from the game, its host and the logged errors. Refusals come in two forms: progress
 * cheats throw, while an unknown pack or a reward index out of range is logged.
 */
#include "core/meta/flows/level_flow_handlers.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "core/meta/operations/cheat_operations.h"
#include "core/support/story.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

struct CheatGame : TestMetaGame {
    CheatGame() : TestMetaGame(Configuration()) {
        game->InitPlayer();
        game->StartSession();
        // Leaves 3 units instead of a full tank, so a cheat that spent or refilled energy on the
        // way would show.
        game->LoseConsumables("Energy", 2);
    }

    static MasterConfiguration Configuration() {
        MasterConfiguration config = Story({"L L L", "L L"}, {"D2 K", "D1"});
        config.economyConfig.consumables = {{"Coins"}, {"SecretToken"}};
        config.progressionConfig.secretReports[0].quests[0].rewards = MetaGameRewards{.items = {{1901}}};
        config.economyConfig.secrets.emplace().grindRewards = {{{{5}, {8}}}};
        return config;
    }
    int64_t Energy() const { return game->GetConsumables("Energy"); }
};

TEST(Cheats, ProgressIsSetWithinTheContent) {
    CheatGame game;
    MetaGameCheats cheats = game->Cheats();
    // Chapter 2 begins after the three levels of the first, hence progress 3. Level progress
    // counts inside the chapter, so 2 makes 3 + 2 = 5, and 3 is refused because the second chapter
    // has two levels.
    cheats.SetChapterProgress(2);
    EXPECT_EQ(game->SagaProgress(), 3);
    EXPECT_EQ(game->ChapterProgress(), 2);
    cheats.SetLevelProgress(2);
    EXPECT_EQ(game->SagaProgress(), 5);
    EXPECT_EQ(game.Energy(), 3);
    EXPECT_THROW(cheats.SetLevelProgress(3), Exception);
    EXPECT_THROW(cheats.SetChapterProgress(0), Exception);
    EXPECT_THROW(cheats.SetSagaProgress(-1), Exception);
    EXPECT_EQ(game->SagaProgress(), 5);

    cheats.SetSecretReportProgress(1);
    cheats.SetSecretsLevelProgress(1);
    EXPECT_EQ(game.host->Secrets.progress, 1);
    EXPECT_THROW(cheats.SetSecretsLevelProgress(2), Exception);
    EXPECT_THROW(cheats.SetSecretReportProgress(3), Exception);
    EXPECT_EQ(game.host->Secrets.progress, 1);
    EXPECT_TRUE(game.logger->Errors().empty());
}

TEST(Cheats, ASnapshotCarriesNoEnergyAndStaysAsItIs) {
    CheatGame game;
    IMetaGameSyncedSaveData& state = *game.host;
    game->GainConsumables("Coins", 7, ConsumableGainType::Free);
    // Taken at 7 coins. The later gain makes 14 and applying brings back 7, so the snapshot must
    // not share its balances with the live state.
    CheatOperation snapshot(state);
    game->GainConsumables("Coins", 7, ConsumableGainType::Free);
    snapshot.Apply({*game.host->config, state, nullptr, *game.logger});
    ASSERT_EQ(state.Consumables->Count(), 1);
    EXPECT_EQ((*state.Consumables)[0]->ToString(), "Coins x7");
}

TEST(Cheats, BalancesAreSetExactly) {
    CheatGame game;
    MetaGameCheats cheats = game->Cheats();
    // Up, down, and once more to the same value.
    for (const int64_t coins : {1000, 30, 30}) {
        cheats.SetConsumables("Coins", coins);
        EXPECT_EQ(game->GetConsumables("Coins"), coins);
    }
    for (const int64_t energy : {1, 4}) {
        cheats.SetConsumables("Energy", energy);
        EXPECT_EQ(game.Energy(), energy);
    }
    const int64_t now = (game.host->now - Base::Epoch).whole(Base::Second);
    // The second period is shorter than the first: the end has to move back to now + 300 seconds,
    // not be added to the hour.
    for (const int64_t minutes : {60, 5}) {
        cheats.SetConsumables("UL_UnlimitedDisco", minutes);
        EXPECT_EQ(game->GetConsumableState("BST_Disco", false)->timestamp, now + minutes * 60);
    }
    game.host->products["Pack"].items = {{"Coins", 5}};
    EXPECT_TRUE(cheats.PurchaseHardIAP("Pack"));
    // The 30 coins set above do not count as paid, so the pack's five stand alone.
    EXPECT_EQ(game->GetConsumableState("Coins", false)->amountPaid, 5);
    EXPECT_EQ(game.host->LastPurchaseTime, game.host->now);
    EXPECT_FALSE(cheats.PurchaseHardIAP("Other"));
    EXPECT_EQ(game.logger->Errors(), std::vector<std::string>{"Hard IAP missing: Other"});
}

TEST(Cheats, SecretsQuestsAreDrivenToTheirEnd) {
    CheatGame game;
    game->Cheats().ActivateQuest(1909); // there is none
    game->Cheats().ActivateQuest(1901);
    ASSERT_EQ(SecretsQuests(*game.host), "| 1901");
    game->Cheats().CompleteSecretsQuest(1901);
    EXPECT_TRUE(game->GetQuestState(1901)->isCompleted);
    EXPECT_EQ(game->GetConsumables("SecretToken"), 0);
    EXPECT_THROW(game->Cheats().CompleteSecretsQuest(1902), Exception); // a key quest has no clue

    CheatGame stuck;
    // Tokens now have no use that could move the quest on. The cheat must still return, leaving
    // the quest open.
    stuck.host->config->economyConfig.secrets.reset(); // nothing asks for tokens
    stuck->Cheats().ActivateQuest(1901);
    stuck->Cheats().CompleteSecretsQuest(1901);
    EXPECT_FALSE(stuck->GetQuestState(1901)->isCompleted);
}

TEST(Cheats, TheLoginBonusCanBeAnyDayOfACycle) {
    CheatGame game;
    game.host->config->economyConfig.dailyLoginBonusConfig =
        DailyLoginBonusConfig{.cyclePool = {.cycles = {{GenericList<DailyReward>::Filled(7, {{{"Coins", 1}}})}}}};
    MetaGameCheats cheats = game->Cheats();
    cheats.SetDailyLoginState(0, 3);
    // Replaces the bundle of the call before, so one bundle is left and its id carries the last
    // pair, 2-6.
    cheats.SetDailyLoginState(2, 6);
    ASSERT_EQ(game.host->Bundles.Count(), 1);
    EXPECT_EQ(game.host->Bundles[0]->id, "DailyLoginBonus7-Cheat-2-6");
    const size_t operations = game.host->operations.size();
    // Seven rewards have the indices 0 to 6; index 7 is logged and adds no operation.
    cheats.SetDailyLoginState(0, 7);
    EXPECT_EQ(game.host->operations.size(), operations);
    EXPECT_EQ(game.logger->Errors(),
              std::vector<std::string>{"Reward index out of range for day: 7 Sould be in range 0-6"});
}

} // namespace
} // namespace Core::GameShared
