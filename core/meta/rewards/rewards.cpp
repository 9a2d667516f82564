/*
 * Answers what a set of rewards contains and whether a bundle may give its collection items. An
 * empty list and a missing one give the same answers here.
 */
#include "core/meta/rewards/rewards.h"

#include "base/fields.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/operations/event_level_operations.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

// Afterwards a list that is present has at least one entry; the event progress is left alone.
void MetaGameRewards::CleanUp() {
    if (items && items->IsEmpty()) items.reset();
    if (consumables && consumables->IsEmpty()) consumables.reset();
}

bool MetaGameRewards::HasConsumable(const std::string& type) const {
    return consumables &&
           consumables->FindIndex([&](const ConsumableBalance& balance) { return balance.type == type; }) >= 0;
}

bool MetaGameRewards::HasCollectionItem(int32_t itemId) const { return items && items->Contains(itemId); }

void ItemBundle::describe(Base::Record& record) { record.emptyAsNull({"id", "sourceId"}); }

bool ItemBundle::CanGiveItems(const MasterConfiguration& masterConfig, const IMetaGameSyncedSaveData& saveData,
                              const std::string& eventId) const {
    if (source != SourceType::SecretsLeaderboard) return true;
    // A blocking key quest settles the answer before the event's progress is looked at.
    if (SecretsLevelCompleteOperation::GetBlockingKeyQuest(masterConfig, saveData)) return true;

    // Stays 0 when the player has no state for the event, which is enough only if the required
    // count is 0 or less.
    int32_t progress = 0;
    if (saveData.GameEventStates) {
        for (const auto& state : *saveData.GameEventStates)
            if (state->id == eventId) progress = state->progress;
    }
    const ClientConfiguration& client = masterConfig.clientConfig;
    return client.secretsLeaderboardAlwaysUnlocked && progress >= client.secretsLeaderboardUnlockTokensCount;
}

} // namespace Core::GameShared

template const Base::Record& Base::recordOf<Core::GameShared::MetaGameRewards>();
