#pragma once

#include "core/meta/operations/meta_game_operation.h"
#include "core/meta/state/consumable_state.h"

#include <cstdint>
#include <optional>

namespace Core::GameShared {

struct Quest;
struct QuestState;
struct SecretsGrindReward;

// Spends secret tokens on a step of a quest.
struct ClaimSecretsQuestProgressOperation : MetaGameOperation {
    int32_t questId = 0;
    int32_t maxSecret = 0; // the last secret report that the running event opens

    ClaimSecretsQuestProgressOperation() = default;
    ClaimSecretsQuestProgressOperation(int32_t quest, int32_t maxSecretReport)
        : MetaGameOperation(OperationType::ClaimSecretsQuestProgress, LAST_QUEST_VERSION), questId(quest),
          maxSecret(maxSecretReport) {}
    OperationResult Apply(const Context& context) override;
    // What the last successful claim took.
    const std::optional<ConsumableConsumptionSummary>& ConsumptionSummary() const { return m_consumptionSummary; }

    // Of the collection that the quest adds to.
    static int32_t CountCompletedItems(const MasterConfiguration& masterConfig, const IMetaGameSyncedSaveData& saveData,
                                       const Quest& quest);
    // What the next step of the quest costs and gives, where `completedItems` of its collection are completed.
    // None for a quest that tokens do not drive.
    static const SecretsGrindReward* GetGrindReward(const MasterConfiguration& masterConfig, const QuestState& state,
                                                    int32_t completedItems);
    // -1 without such a step.
    static int64_t GetRequiredSecretTokenCount(const MasterConfiguration& masterConfig, const QuestState& state,
                                               int32_t completedItems);
    static void FlagQuestAsCompleted(int32_t metaVersion, const MasterConfiguration& masterConfig,
                                     IMetaGameSyncedSaveData& saveData, int32_t questId, int32_t maxSecret);

private:
    std::optional<ConsumableConsumptionSummary> m_consumptionSummary;
};
BOOST_DESCRIBE_STRUCT(ClaimSecretsQuestProgressOperation, (MetaGameOperation), (questId, maxSecret))

} // namespace Core::GameShared
