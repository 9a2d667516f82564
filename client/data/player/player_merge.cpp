#include "base/fields.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/support/list_extensions.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/player_login_system.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/meta_game_exception.h"
#include "core/meta/operations/story_operations.h"
#include "engine/device/preferences.h"

#include <algorithm>

namespace Dunmere {

namespace Log = Engine::Log;
using Engine::Preferences;

static std::vector<Core::GameShared::QuestState> ActiveQuestsOf(const Player::SyncedSaveData& data) {
    std::vector<Core::GameShared::QuestState> quests;
    for (const auto& quest : data.ActiveQuests) quests.push_back(*quest);
    return quests;
}

static bool HasSameProgress(const Player::SyncedSaveData& local, const Player::SyncedSaveData& server) {
    using Highfold::ListsMatch;
    return local.SagaProgress == server.SagaProgress && ListsMatch(local.CompletedQuests, server.CompletedQuests) &&
           ListsMatch(ActiveQuestsOf(local), ActiveQuestsOf(server)) &&
           ListsMatch(local.WatchedCutscenes, server.WatchedCutscenes) &&
           ListsMatch(local.CollectedItems, server.CollectedItems);
}

// `Version`, `Secrets` and `LongTermLoginBonusState` stay as they are.
void Player::UpdateFromServerState(const SyncedSaveData& serverData) {
    const bool hasCheats = BuildInfo::Get()->cheats;
    OfflineMetaGameState& local = State();
    if (hasCheats) {
        Log::info("Updating state from server data:\n\nLOCAL:\n" + Base::toJson(local) + "\n\nSERVER:\n" +
                  Base::toJson(serverData, {.spelling = Base::Spelling::Second}));
    }
    SyncedSaveData server = serverData; // a deep copy, whose parts the local state can take

    const bool isChanged = !HasSameProgress(local, server);
    const bool isFurther = server.SagaProgress > local.SagaProgress;
    local.SagaProgress = server.SagaProgress;
    local.CompletedQuests = std::move(server.CompletedQuests);
    local.ActiveQuests = std::move(server.ActiveQuests);
    local.WatchedCutscenes = std::move(server.WatchedCutscenes);
    local.CollectedItems = std::move(server.CollectedItems);
    local.StoryProgress = server.StoryProgress;
    try {
        // After the load of another account there is no meta game, until the session has restarted.
        if (isChanged && m_metaGame && PlayerLoginSystem::HasFinished()) m_metaGame->StateSynced();
    } catch (const Core::GameShared::PastEndOfContentException&) {
        Log::warning("Synced progress is past end of content");
    }
    if (isFurther) Signals::Fire<GameEvents::ProgressIncreased>();

    local.XPLevel = server.XPLevel;
    local.LastClaimedProgressionRewardBoxLevel = server.LastClaimedProgressionRewardBoxLevel;
    local.UserData = std::move(server.UserData);
    local.GameEventStates = std::move(server.GameEventStates);
    local.ClientVersion = server.ClientVersion;
    local.DailyLoginBonusState = server.DailyLoginBonusState;
    local.FTUEProgress = server.FTUEProgress;
    local.Init(); // the meta game relies on what the server may have left out
    if (server.SeamProgress > local.SeamProgress) {
        local.SeamProgress = server.SeamProgress;
        // Then the player has reached the end of the content on another device.
        if (LocalData().endOfLevelContentProgress == 0) LocalData().isEndOfContentStartShown = true;
    }
    SyncStoryProgressRewards(local, server);
    ReplaceInventory(server);

    if (hasCheats) Log::info("Updated state from server data:\n" + Base::toJson(local));
    if (std::string id = SessionManager::Instance()->GetAccountID(); !id.empty()) m_velcorUserId = std::move(id);
    m_playerLoadCausedReset = false; // what was lost is back
    Signals::Fire<GameEvents::SaveDataUpdated>();
}

static bool HasUnsentRewardIndices(const PlayerData& data) {
    return std::ranges::any_of(data.clientOperations.operations, [](const auto& operation) {
        const auto* const watched = dynamic_cast<const Core::GameShared::CutsceneWatchedOperation*>(operation.get());
        return watched && watched->info;
    });
}

// The preferences hold the highest indices that this device has seen. But the indices go round, so one that is older
// than a queued story action may be higher too, and would pay the last step of its table again.
void Player::SyncStoryProgressRewards(SyncedSaveData& localData, const SyncedSaveData& serverData) {
    const bool isOutdated = HasUnsentRewardIndices(Instance()->Data());
    const auto sync = [isOutdated](const char* preference, std::int32_t& local, std::int32_t server) {
        const int seen = Preferences::number(preference);
        const std::string told = "local=" + std::to_string(local) + " server=" + std::to_string(server) +
                                 " PlayerPrefs=" + std::to_string(seen);
        local = server;
        if (seen < server && !isOutdated) Preferences::set(preference, server);
        return told;
    };
    const std::string leads =
        sync("RewardLeadIndex", localData.CollectibleRewardIndex, serverData.CollectibleRewardIndex);
    const std::string entries = sync("RewardEntryIndex", localData.EntryRewardIndex, serverData.EntryRewardIndex);
    Log::info("Progress Rewards Sync\nCollectibleRewardIndex: " + leads + " EntryRewardIndex: " + entries);
}

// Energy and unlimited periods follow the device's clock, so they stay the local ones.
void Player::ReplaceInventory(SyncedSaveData& serverData) {
    auto& consumables = *State().Consumables;
    const auto before = std::exchange(consumables, {});
    const auto localOf = [&](const std::string& type) {
        return before.Find([&](const auto& state) { return state->type == type; });
    };
    if (const auto energy = localOf(ConsumableType::Energy)) consumables.Add(energy);
    for (const auto& state : serverData.Consumables.value_or(decltype(before){})) {
        if (state->type == ConsumableType::Energy) continue;
        if (const auto local = localOf(state->type); local && local->timestamp > 0) state->timestamp = local->timestamp;
        consumables.Add(state);
    }
    State().Bundles = std::move(serverData.Bundles);
    if (m_metaGame) m_metaGame->ActivateConsumables(); // otherwise the start of its session does
}

void Player::SetProfile(const PlayerProfile& profile) {
    Network::Data::Player& player = Data().player.value().player;
    player.name = profile.nick;
    player.avatar = std::to_string(profile.avatar);
    player.tag = profile.tag;
    Signals::Fire<GameEvents::SaveDataUpdated>();
}

} // namespace Dunmere
