/*
 * Copies the synced state, cleans it after reading and maps its member names to the server's
 * spelling. Reading runs the null filters registered in describe, so that code working on the
 * lists of shared items can use each entry without a check.
 */
#include "core/meta/state/synced_save_data.h"

#include "base/fields.h"

namespace Core::GameShared {

// Built from the same three fields that equality compares, so equal states have equal hashes. The
// arithmetic is unsigned because it may wrap. Id 1, count 2 and completed give 397 ^ 2 = 399, then
// 399 * 397 = 158403, and ^ 1 makes 158402.
int32_t QuestState::GetHashCode() const {
    const uint32_t hash = (uint32_t(id) * 397u) ^ uint32_t(count);
    return static_cast<int32_t>((hash * 397u) ^ uint32_t(isCompleted));
}

std::string StoryProgress::ToString() const {
    return "StoryProgress { episode=" + std::to_string(episode) + " chapter=" + std::to_string(chapter) +
           " action=" + std::to_string(action) + " }";
}

std::string GameEventState::Serialize() const { return Base::toJson(*this); }

// The lists hold shared pointers, so a plain memberwise copy would leave both states changing the
// same quests, consumables and bundles.
IMetaGameSyncedSaveData::IMetaGameSyncedSaveData(const IMetaGameSyncedSaveData& other) { Base::copy(*this, other); }

IMetaGameSyncedSaveData& IMetaGameSyncedSaveData::operator=(const IMetaGameSyncedSaveData& other) {
    if (this != &other) Base::copy(*this, other);
    return *this;
}

// Saved and delivered lists may hold nulls, which no operation expects.
template<class Item> static void DropNulls(GenericList<std::shared_ptr<Item>>& list) {
    list.KeepAll([](const std::shared_ptr<Item>& item) { return item != nullptr; });
}

// A missing list stays missing and does not become an empty one, since for Consumables the
// difference tells whether the player is initialised.
template<class List> static void DropNulls(std::optional<List>& list) {
    if (list) DropNulls(*list);
}

// Of the secrets only the active quests are held by pointer; the completed ones are plain numbers.
static void DropNulls(SecretsSaveData& secrets) { DropNulls(secrets.activeQuests); }

void IMetaGameSyncedSaveData::describe(Base::Record& record) {
    // The member's type is passed along because DropNulls is overloaded and the type selects which
    // one is meant. A new list of shared items needs its own line here.
    record.afterRead<decltype(IMetaGameSyncedSaveData::ActiveQuests), DropNulls>("ActiveQuests");
    record.afterRead<decltype(IMetaGameSyncedSaveData::Secrets), DropNulls>("Secrets");
    record.afterRead<decltype(IMetaGameSyncedSaveData::Consumables), DropNulls>("Consumables");
    record.afterRead<decltype(IMetaGameSyncedSaveData::Bundles), DropNulls>("Bundles");
    record.afterRead<decltype(IMetaGameSyncedSaveData::GameEventStates), DropNulls>("GameEventStates");
    record.emptyAsNull({"ClientVersion"});
    // Each described member has its pair, and a new one needs one too. The spellings are written
    // out because lowering the first letter is not enough: XPLevel becomes xplevel and
    // FTUEProgress becomes ftueprogress.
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
