#pragma once

#include "base/describe.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/rewards/rewards.h"
#include "core/meta/state/consumable_state.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace Base {
class Record;
}

namespace Core::GameShared {

struct Quest;

// An active quest.
struct QuestState {
    int32_t id = 0;
    int32_t count = 0;        // levels won for a grind, finished sub-tasks of a group
    bool isCompleted = false; // waits to be claimed

    bool operator==(const QuestState&) const = default;
    int32_t GetHashCode() const;
};
BOOST_DESCRIBE_STRUCT(QuestState, (), (id, count, isCompleted))

// States are shared, because callers keep them while the list changes, but they are compared by what they say.
template<> struct ItemEquality<std::shared_ptr<QuestState>> {
    static bool Equal(const std::shared_ptr<QuestState>& a, const std::shared_ptr<QuestState>& b) {
        return a == b || (a && b && *a == *b);
    }
};

// The player's place in the story.
struct StoryProgress {
    int32_t episode = 0;
    int32_t chapter = 0;
    int32_t action = 0;

    bool Unstarted() const { return episode == 0 && chapter == 0 && action == 0; }
    std::string ToString() const;
};
BOOST_DESCRIBE_STRUCT(StoryProgress, (), (episode, chapter, action))

// The secrets side line.
struct SecretsSaveData {
    int32_t progress = 0;     // running number of its level
    int32_t levelsPlayed = 0; // over all events
    GenericList<std::shared_ptr<QuestState>> activeQuests;
    GenericList<int32_t> completedQuests;
    int32_t lastClaimedRewardBoxLevel = 0;
};
BOOST_DESCRIBE_STRUCT(SecretsSaveData, (),
                      (progress, levelsPlayed, activeQuests, completedQuests, lastClaimedRewardBoxLevel))

// The player's part in one event.
struct GameEventState {
    // What a score earns.
    struct EventReward {
        int32_t price = 0; // the score that it takes
        bool claimed = false;
        GenericList<ConsumableBalance> items;
    };

    std::string id;
    int32_t progress = 0; // levels won, tokens, score or streak: each kind of event has its own
    int32_t level = 0;    // a second counter, whose meaning the event decides too
    std::string type;
    bool playing = false; // a level of the event was started and has not ended
    GenericList<EventReward> rewards;
    bool introShown = false;
    int64_t lastUpdated = 0; // when the rewards were delivered, in milliseconds since 1970

    std::string Serialize() const;
};
BOOST_DESCRIBE_STRUCT(GameEventState::EventReward, (), (price, claimed, items))
BOOST_DESCRIBE_STRUCT(GameEventState, (), (id, progress, level, type, playing, rewards, introShown, lastUpdated))

// Where the player stands in the cycle of daily rewards. Times are in milliseconds since 1970.
struct DailyLoginBonusState {
    int64_t lastClaimTimestamp = 0; // the last login that counted
    int32_t cyclesComplete = 0;     // -1 after a break until the next login that counts
    int32_t currentCycleStreak = 0; // the day in the cycle from 0, -1 likewise
};
BOOST_DESCRIBE_STRUCT(DailyLoginBonusState, (), (lastClaimTimestamp, cyclesComplete, currentCycleStreak))

// On how many days the player has played.
struct LongTermLoginBonusState {
    int32_t totalDaysPlayed = 0;
    int64_t lastIncrementTimestamp = 0;
};
BOOST_DESCRIBE_STRUCT(LongTermLoginBonusState, (), (totalDaysPlayed, lastIncrementTimestamp))

// Whether the first tutorial is over.
struct FTUEProgress {
    bool ftueComplete = false;
};
BOOST_DESCRIBE_STRUCT(FTUEProgress, (), (ftueComplete))

// The part of the player's state that the game server keeps. Only operations change it, on the device and on the
// server alike. A copy shares nothing with the original.
struct IMetaGameSyncedSaveData {
    int32_t Version = 0; // of the rules that the state follows; 0 for a new player
    std::string ClientVersion;
    int32_t SagaProgress = 0;           // levels won; the next level has this number plus 1
    int32_t CollectibleRewardIndex = 0; // next reward for leads
    int32_t EntryRewardIndex = 0;       // next reward for entering a chapter
    int32_t SeamProgress = 0;           // levels won after the end of the content
    GenericList<std::shared_ptr<QuestState>> ActiveQuests;
    GenericList<int32_t> CompletedQuests;  // in the order of completion
    GenericList<int32_t> WatchedCutscenes; // ids of story actions
    GameShared::StoryProgress StoryProgress;
    GenericList<int32_t> CollectedItems; // leads
    SecretsSaveData Secrets;
    int32_t XPLevel = 0;
    std::optional<GenericList<std::shared_ptr<ConsumableState>>> Consumables; // none: the player is not initialised
    GenericList<std::shared_ptr<ItemBundle>> Bundles;                         // wait to be claimed
    std::optional<GenericList<std::shared_ptr<GameEventState>>> GameEventStates;
    int32_t LastClaimedProgressionRewardBoxLevel = 0;
    std::map<std::string, std::string> UserData;
    std::optional<GameShared::DailyLoginBonusState> DailyLoginBonusState;
    std::optional<GameShared::LongTermLoginBonusState> LongTermLoginBonusState;
    GameShared::FTUEProgress FTUEProgress;

    IMetaGameSyncedSaveData() = default;
    IMetaGameSyncedSaveData(const IMetaGameSyncedSaveData& other);
    IMetaGameSyncedSaveData& operator=(const IMetaGameSyncedSaveData& other);

    // The game server spells the members in its own way.
    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(IMetaGameSyncedSaveData, (),
                      (Version, ClientVersion, SagaProgress, CollectibleRewardIndex, EntryRewardIndex, SeamProgress,
                       ActiveQuests, CompletedQuests, WatchedCutscenes, StoryProgress, CollectedItems, Secrets, XPLevel,
                       Consumables, Bundles, GameEventStates, LastClaimedProgressionRewardBoxLevel, UserData,
                       DailyLoginBonusState, LongTermLoginBonusState, FTUEProgress))

} // namespace Core::GameShared

extern template const Base::Record& Base::recordOf<Core::GameShared::IMetaGameSyncedSaveData>();
