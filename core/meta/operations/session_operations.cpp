/*
 * Applies the operations that frame a session: first-time setup, version updates, start-of-session
 * tidying and storing client values. Each one works directly on the save data in the context and
 * reports success or failure. Setup depends on the stored version being 0 and then replaces it,
 * while the client version moves forward only when the new text is readable and newer than a
 * readable stored one. Starting a session may also complete a secrets key quest that blocks the
 * player.
 */
#include "core/meta/operations/session_operations.h"

#include "core/meta/config/game_version.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/event_level_operations.h"
#include "core/meta/operations/inventory_operations.h"
#include "core/meta/operations/quest_operations.h"
#include "core/meta/rewards/meta_game_reward_manager.h"
#include "core/meta/rewards/progression_reward_boxes.h"
#include "core/meta/state/consumable_state.h"
#include "core/meta/state/synced_save_data.h"

#include <algorithm>

namespace Core::GameShared {

OperationResult GameInitOperation::Apply(const Context& context) {
    IMetaGameSyncedSaveData& saveData = context.saveData;
    // Version 0 marks a state that hasn't been set up. Setting the version after the gifts keeps a
    // later run from giving them again once the stored version is nonzero.
    if (saveData.Version == 0) {
        for (const ConsumableBalance& initial : context.masterConfig.economyConfig.initialState.inventory) {
            InventoryOperation::GetOrCreateConsumableState(saveData, initial.type)
                .Gain(initial.amount, ConsumableGainType::Free);
        }
        saveData.XPLevel = 1;
        saveData.Version = metaVersion;
    }
    // Every later session compares its own version with the stored one.
    if (saveData.ClientVersion.empty() && GameVersion::IsReadable(clientVersion))
        saveData.ClientVersion = clientVersion;
    return OperationResult::Success;
}

OperationResult UpdateVersionOperation::Apply(const Context& context) {
    // Taking the larger value means an operation with an older version can't lower the stored one:
    // stored 7 and incoming 6 stays 7.
    context.saveData.Version = std::max(context.saveData.Version, metaVersion);
    return OperationResult::Success;
}

OperationResult UpdateClientVersionOperation::Apply(const Context& context) {
    IMetaGameSyncedSaveData& saveData = context.saveData;
    if (!GameVersion::IsReadable(clientVersion)) return OperationResult::Failure;
    // The stored text is tested first because it may be empty or unreadable, in which case any
    // readable version is accepted. An equal version fails, so repeating the operation neither
    // stores nor rewards anything.
    if (GameVersion::IsReadable(saveData.ClientVersion) &&
        GameVersion(clientVersion) <= GameVersion(saveData.ClientVersion))
        return OperationResult::Failure;
    saveData.ClientVersion = clientVersion;

    const auto& notice = context.masterConfig.economyConfig.clientUpdateNotice;
    if (notice && !notice->rewards.IsEmpty()) {
        // The version is part of the bundle id, and CreateBundle refuses an id that is already
        // present, so one version can't have two bundles waiting at once.
        MetaGameRewardManager::CreateBundle({.consumables = notice->rewards}, "ClientUpdate-" + clientVersion,
                                            ItemBundle::SourceType::ClientUpdate, clientVersion, saveData,
                                            context.logger);
    }
    return OperationResult::Success;
}

OperationResult StartSessionOperation::Apply(const Context& context) {
    if (metaVersion <= 5) GiveMysteryBoxVersion5(context.masterConfig, context.saveData, context.logger);
    // The result is ignored: having no quest to release is normal and doesn't fail the session
    // start.
    CleanUpSecretsEventQuests(metaVersion, context.masterConfig, context.saveData, maxSecret, context.logger, false);
    return OperationResult::Success;
}

bool StartSessionOperation::CleanUpSecretsEventQuests(int32_t, const MasterConfiguration& masterConfig,
                                                      IMetaGameSyncedSaveData& saveData, int32_t maxSecret,
                                                      MetaGameLogger&, bool dryRun) {
    // A limit of zero or less means that no report is open, so nothing can be released.
    if (maxSecret <= 0) return false;
    // A leaderboard bundle still in the save data holds the release back.
    for (const auto& bundle : saveData.Bundles)
        if (bundle->source == ItemBundle::SourceType::SecretsLeaderboard) return false;

    const Quest* keyQuest = SecretsLevelCompleteOperation::GetBlockingKeyQuest(masterConfig, saveData);
    if (!keyQuest || SecretsLevelCompleteOperation::IsAtLastSecretReport(masterConfig, saveData, maxSecret))
        return false;
    const auto state = QuestCompleteOperation::GetQuestState(saveData, keyQuest->id);
    // A quest completed earlier may still be in the active list; this check makes a second call
    // return false.
    if (!state || state->isCompleted) return false;
    // The dry run passes through the same checks and differs only here, so its answer matches what
    // a real run would do on the same state.
    if (!dryRun) state->isCompleted = true;
    return true;
}

OperationResult SetUserValueOperation::Apply(const Context& context) {
    // Existing keys are overwritten and keys not named in the operation keep their values.
    for (const auto& [key, value] : data) context.saveData.UserData[key] = value;
    return OperationResult::Success;
}

OperationResult PlayerStateRequestOperation::Apply(const Context&) { return OperationResult::Success; }

} // namespace Core::GameShared
