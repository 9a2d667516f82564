#include "core/meta/state/synced_save_data.h"

#include "base/fields.h"

namespace Core::GameShared {

int32_t QuestState::GetHashCode() const {
    const uint32_t hash = (uint32_t(id) * 397u) ^ uint32_t(count);
    return static_cast<int32_t>((hash * 397u) ^ uint32_t(isCompleted));
}

std::string StoryProgress::ToString() const {
    return "StoryProgress { episode=" + std::to_string(episode) + " chapter=" + std::to_string(chapter) +
           " action=" + std::to_string(action) + " }";
}

std::string GameEventState::Serialize() const { return Base::toJson(*this); }

IMetaGameSyncedSaveData::IMetaGameSyncedSaveData(const IMetaGameSyncedSaveData& other) { Base::copy(*this, other); }

IMetaGameSyncedSaveData& IMetaGameSyncedSaveData::operator=(const IMetaGameSyncedSaveData& other) {
    if (this != &other) Base::copy(*this, other);
    return *this;
}

void IMetaGameSyncedSaveData::describe(Base::Record& record) {
    record.emptyAsNull({"ClientVersion"});
    record.secondNames({
        {"Version", "version"},
        {"ClientVersion", "clientVersion"},
        {"SagaProgress", "sagaProgress"},
        {"CollectibleRewardIndex", "collectibleRewardIndex"},
        {"EntryRewardIndex", "entryRewardIndex"},
        {"SeamProgress", "seamProgress"},
        {"ActiveQuests", "activeQuests"},
        {"CompletedQuests", "completedQuests"},
        {"WatchedCutscenes", "watchedCutscenes"},
        {"StoryProgress", "storyProgress"},
        {"CollectedItems", "collectedItems"},
        {"Secrets", "secrets"},
        {"XPLevel", "xplevel"},
        {"Consumables", "consumables"},
        {"Bundles", "bundles"},
        {"GameEventStates", "gameEventStates"},
        {"LastClaimedProgressionRewardBoxLevel", "lastClaimedProgressionRewardBoxLevel"},
        {"UserData", "userData"},
        {"DailyLoginBonusState", "dailyLoginBonusState"},
        {"LongTermLoginBonusState", "longTermLoginBonusState"},
        {"FTUEProgress", "ftueprogress"},
    });
}

} // namespace Core::GameShared

template const Base::Record& Base::recordOf<Core::GameShared::IMetaGameSyncedSaveData>();
