// A save may be damaged, a delivered configuration wrong, and an operation forged. Whatever can be read is played on.
// LONG_TESTS=1 tries some hundred times more.
#include "core/meta/flows/level_flow_handlers.h"
#include "core/meta/operations/operation_json.h"
#include "core/support/game_rules.h"
#include "core/support/test_host.h"
#include "damage.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// A player who has been around for some days.
std::string PlayedState() {
    TestMetaGame game(GameConfiguration());
    game->InitPlayer();
    // Twelve levels at nine hours each make 108 hours, four and a half days, so the save comes
    // from a game that went through several calendar days.
    for (int32_t level = 1; level <= 12; ++level) {
        game->StartSession();
        SagaMetaGameLevelFlowHandler(game.game, nullptr).OnLevelCompleted(nullptr);
        game.host->now = game.host->now + 9 * Base::Hour;
    }
    return Base::toJson<MetaGameHost>(*game.host);
}

// What the game does between two levels.
void LiveOn(TestMetaGame& game) {
    // Nothing is caught in here, so the caller decides what counts as a refusal: the test of
    // states takes Exception, that of configurations std::exception, that of operations nothing at
    // all.
    game->StartSession();
    game->Update();
    game.host->now = game.host->now + Base::Hour;
    // The loop walks a GenericList made for it instead of the host's own, since claiming a quest
    // inside the loop could change ActiveQuests. The bundles below are walked in the same way.
    for (const auto& quest : GenericList(game.host->ActiveQuests)) {
        game->GetCompletedSubTaskCount(quest->id);
        if (quest->isCompleted) game->ClaimCompletedQuest(quest->id);
    }
    SagaMetaGameLevelFlowHandler(game.game, nullptr).OnLevelCompleted(nullptr);
    game->GainConsumables("Energy", 3, ConsumableGainType::Free);
    game->LoseConsumables("Coins", 3);
    for (const auto& bundle : GenericList(game.host->Bundles)) game->ClaimBundle(bundle->id);
    game->StateSynced();
    game->NextEnergyTime();
    game->XPLevelProgress();
    game->GameState();
}

} // namespace

// Each round gets a new game, so the damage of one save cannot leak into the next. Reading and
// entering may refuse a save with a JsonError or with the one MetaGameException named below; an
// exception of another type leaves the test body and gtest reports a failure.
TEST(Damaged, StatesThatCanBeReadArePlayedOn) {
    const std::string sound = PlayedState();
    std::mt19937 random = DamageRandom();
    const int count = DamageRounds(300, 100'000);
    int played = 0;
    for (int round = 0; round < count; ++round) {
        const std::string text = DamagedJson(sound, random);
        TestMetaGame game(GameConfiguration());
        try {
            Base::read<MetaGameHost>(*game.host, Base::JsonDocument(text).root());
            game->StartSession(); // else the player could not enter
            // Counted once the save has been read and entered, so a round that LiveOn breaks off
            // later still counts as played.
            ++played;
        } catch (const Base::JsonError&) {
            continue;
        } catch (const MetaGameException& error) { // a newer game wrote it
            EXPECT_STREQ(error.what(), "Old client version");
            continue;
        }
        try {
            LiveOn(game);
        } catch (const Exception&) { // such as a quest that there is no more
        }
    }
    // Guards against a test that passes because it refuses everything: of 300 rounds more than 30
    // must get as far as playing.
    EXPECT_GT(played, count / 10);
}

// The reverse of the test above: the configuration is damaged and the state is sound. Any
// std::exception counts as a refusal, whether it comes from parsing, from building the game or
// from playing.
TEST(Damaged, ConfigurationsAreRefusedOrPlayedBy) {
    const std::string sound = Base::toJson(GameConfiguration()), state = PlayedState();
    std::mt19937 random = DamageRandom();
    const int count = DamageRounds(50, 20'000);
    int played = 0;
    for (int round = 0; round < count; ++round) {
        const std::string text = DamagedJson(sound, random);
        try {
            TestMetaGame game(Base::fromJson<MasterConfiguration>(text));
            Base::read<MetaGameHost>(*game.host, Base::JsonDocument(state).root());
            LiveOn(game);
            // Stands after LiveOn, so here a round counts only if the whole sequence ran without
            // an exception.
            ++played;
        } catch (const std::exception&) {
        }
    }
    EXPECT_GT(played, count / 10);
}

// One game serves all rounds, unlike in the tests above, so the effects of accepted operations
// pile up and later ones meet a state that earlier forgeries have shaped.
TEST(Damaged, OperationsAreRefusedOrApplied) {
    const std::string state = PlayedState();
    TestMetaGame game(GameConfiguration());
    Base::read<MetaGameHost>(*game.host, Base::JsonDocument(state).root());
    // Neighbouring literals without a comma between them are joined into one string, as in
    // SagaLevel. A comma put there would make two texts, neither of them complete JSON.
    const std::vector<std::string> sound = {
        R"({"id":1,"type":"GameInit","metaVersion":9,"timestamp":17,"clientVersion":"1.2.3"})",
        R"({"id":1,"type":"ProgressQuestSync","metaVersion":8,"timestamp":17})",
        R"({"id":1,"type":"InventoryDeposit","metaVersion":9,"consumable":"Coins","amount":5,"gainType":"Paid"})",
        R"({"id":1,"type":"InventoryWithdraw","metaVersion":9,"consumable":"Coins","amount":5})",
        R"({"id":1,"type":"SagaLevel","metaVersion":8,"levelCompleteBoosters":{"BoosterBomb":2},"sagaProgress":4,)"
        R"("questId":5,"levelDifficulty":"Hard","levelLabel":"Extreme"})",
        R"({"id":1,"type":"SeamLevel","metaVersion":9,"stats":{"s":1},"seamProgress":4,"levelDifficulty":"Hard"})",
        R"({"id":1,"type":"SecretsLevel","metaVersion":9,"eventId":"e","tokensCollected":2,"levelLabel":"Hard"})",
        R"({"id":1,"type":"QuestStart","metaVersion":8,"questId":1013,"maxSecret":2})",
        R"({"id":1,"type":"QuestComplete","metaVersion":8,"questId":1012})",
        R"({"id":1,"type":"ClaimSecretsQuestProgress","metaVersion":8,"questId":5,"maxSecret":2})",
        R"({"id":1,"type":"SoftIAPPurchase","metaVersion":9,"productId":"MoveRefill"})",
        R"({"id":1,"type":"SetUserValue","metaVersion":9,"data":{"k":"v"}})",
        R"({"id":1,"type":"StartSession","metaVersion":9,"timestamp":17,"maxSecret":2})",
        R"({"id":1,"type":"GiftBox","metaVersion":9,"timestamp":17,"sourceId":"s"})",
        R"({"id":1,"type":"CutsceneWatched","metaVersion":9,"actionId":4,"leads":[5],"info":{"collectible":1,)"
        R"("entry":2,"collectibleRewardIndex":3,"entryRewardIndex":4}})",
        R"({"id":1,"type":"StoryProgress","metaVersion":9,"episode":1,"chapter":2,"action":3})",
        R"({"id":1,"type":"SinglePlayerJoin","metaVersion":9,"eventId":"e","eventType":"t","lastUpdated":3,)"
        R"("rewards":[{"price":9,"claimed":true,"items":[{"type":"Coins","amount":5}]}]})",
        R"({"id":1,"type":"SinglePlayer","metaVersion":9,"timestamp":17,"eventId":"e","score":2})",
        R"({"id":1,"type":"SinglePlayerClaim","metaVersion":9,"timestamp":17,"eventId":"e","index":0})",
    };
    std::mt19937 random = DamageRandom();
    const int count = DamageRounds(1000, 300'000);
    int applied = 0;
    for (int round = 0; round < count; ++round) {
        const std::string text = DamagedJson(sound[random() % sound.size()], random);
        try {
            const auto operation = ReadOperation(Base::JsonDocument(text).root());
            // The comparison is done before the addition and adds 0 or 1. A result other than
            // Success adds nothing, and neither does an exception, which leaves before the sum is
            // stored.
            applied +=
                operation->Apply({*game.host->config, *game.host, nullptr, *game.logger}) == OperationResult::Success;
        } catch (const std::exception&) {
        }
        // The logger lives as long as the game, so its lines would otherwise pile up over all
        // rounds.
        game.logger->lines.clear();
        // Runs in round 0 and every hundredth after it, outside the try: an exception here fails
        // the test, because applied operations must not leave a state that the game cannot go on
        // with.
        if (round % 100 == 0) LiveOn(game);
    }
    EXPECT_GT(applied, count / 10);
}

} // namespace Core::GameShared
