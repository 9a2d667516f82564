#include "core/game_rules.h"
#include "core/meta/operations/bundle_operations.h"
#include "core/meta/operations/cheat_operations.h"
#include "core/meta/operations/claim_secrets_quest_progress_operation.h"
#include "core/meta/operations/event_level_operations.h"
#include "core/meta/operations/event_operations.h"
#include "core/meta/operations/inventory_operations.h"
#include "core/meta/operations/level_complete_operations.h"
#include "core/meta/operations/operation_json.h"
#include "core/meta/operations/progress_quest_sync_operation.h"
#include "core/meta/operations/quest_operations.h"
#include "core/meta/operations/session_operations.h"
#include "core/meta/operations/single_player_operations.h"
#include "core/meta/operations/story_operations.h"
#include "core/meta/test_host.h"

#include <gtest/gtest.h>
#include <set>
#include <typeindex>

namespace Core::GameShared {
namespace {

std::string Write(const MetaGameOperation& operation) {
    std::string text;
    Base::JsonWriter json(text);
    WriteOperation(operation, json);
    return text;
}

std::shared_ptr<MetaGameOperation> Read(const std::string& text) {
    return ReadOperation(Base::JsonDocument(text).root());
}

TEST(Operations, AreWrittenWithAllTheirMembers) {
    TestHost host;
    host.now = Base::Epoch + 1700000000000 * Base::Millisecond;
    EmberwickLevelCompleteOperation level(42, LevelDifficultyLabel::Hard, nullptr);
    level.id = 8;
    level.levelCompleteBoosters["BoosterBomb"] = 2;
    EXPECT_EQ(
        Write(level),
        R"({"id":8,"type":"SagaLevel","configSignature":null,"metaVersion":9,"timestamp":1700000000000,"stats":{},)"
        R"("levelCompleteBoosters":{"BoosterBomb":2},"sagaProgress":42,"levelDifficulty":"Average",)"
        R"("levelLabel":"Hard"})");
}

TEST(Operations, AreReadIntoTheClassOfTheirVersion) {
    TestHost host;
    const auto isA = [](const std::type_info& type, const char* text) { return typeid(*Read(text)) == type; };
    EXPECT_TRUE(isA(typeid(QuestStartOperation), R"({"type": "QuestStart", "metaVersion": 8, "questId": 5})"));
    EXPECT_TRUE(isA(typeid(SagaLevelCompleteOperation), R"({"type": "SagaLevel", "metaVersion": 8})"));
    EXPECT_TRUE(isA(typeid(EmberwickLevelCompleteOperation), R"({"type": "SagaLevel", "metaVersion": 9})"));
    EXPECT_EQ(Read(R"({"type": "Version"})")->metaVersion, 9);

    const std::string unmapped = "Class type mapping missing for meta game operation type: ";
    const std::string unparsed = "Could not parse client operation type: ";
    const struct {
        const char* text;
        std::string error;
    } cases[] = {
        {R"({"type": "QuestStart", "metaVersion": 9})", unmapped + "QuestStart"},
        {R"({"type": "ActivateConsumables", "metaVersion": 3})", unmapped + "ActivateConsumables"},
        {R"({"type": "None", "metaVersion": 9})", unmapped + "None"},
        {R"({"type": "queststart"})", unparsed + "queststart"},
        {R"({"type": "11"})", unparsed + "11"},
        {R"({"type": 11})", unparsed},
        {R"({})", unparsed},
        {R"([])", unparsed},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.text);
        try {
            Read(test.text);
            ADD_FAILURE();
        } catch (const Exception& error) {
            EXPECT_EQ(error.what(), test.error);
        }
    }
}

TEST(Operations, OnlySuccessesReachTheListener) {
    TestMetaGame game;
    game.host->Init();
    game->OperationManager().Apply(std::make_shared<InventoryDepositOperation>()); // has no type
    EXPECT_EQ(game.logger->Errors(), std::vector<std::string>{"Invalid operation type: "});
    game->OperationManager().Apply<ClaimItemBundleOperation>("Missing");
    EXPECT_TRUE(game.host->operations.empty());
    game->OperationManager().Apply<InventoryDepositOperation>("Coins", 5, ConsumableGainType::Free);
    EXPECT_EQ(game.host->operations.size(), 1);
}

} // namespace
} // namespace Core::GameShared
