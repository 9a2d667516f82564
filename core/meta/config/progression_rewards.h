#pragma once

#include "base/describe.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/bounded_math.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Core::GameShared {

enum class LevelDifficultyLabel : int32_t;

// A box that opens when the player reaches a level.
struct ProgressionRewardBox {
    int32_t levelNumber = 0;
    int32_t calculatedLevelNumber = 0; // follows from the chapters
    int32_t questId = 0;
    std::optional<MetaGameRewards> rewards;
};
BOOST_DESCRIBE_STRUCT(ProgressionRewardBox, (), (levelNumber, calculatedLevelNumber, questId, rewards))

// What every quest of a type gives besides its own rewards.
struct QuestRewards {
    std::optional<GenericList<ConsumableBalance>> normal; // an empty list still makes a bundle
};
BOOST_DESCRIBE_STRUCT(QuestRewards, (), (normal))

// One step of a secrets quest: the tokens that it takes and the gift box that it gives.
struct SecretsGrindReward {
    int64_t requiredTokens = 0;
    std::string giftBox;

    // Clears the gift box's name if it is only white space.
    void CleanUp();
};
BOOST_DESCRIBE_STRUCT(SecretsGrindReward, (), (requiredTokens, giftBox))

// The steps of one secrets quest, in order.
struct SecretsGrindRewardHolder {
    GenericList<SecretsGrindReward> rewards;
};
BOOST_DESCRIBE_STRUCT(SecretsGrindRewardHolder, (), (rewards))

// Levels that have no rewards of their own give those of all others.
const GenericList<ConsumableBalance>& ChooseLevelRewards(LevelDifficultyLabel label,
                                                         const GenericList<ConsumableBalance>& normal,
                                                         const std::optional<GenericList<ConsumableBalance>>& hard,
                                                         const std::optional<GenericList<ConsumableBalance>>& extreme);

// Rewards of the secrets side line.
struct SecretsRewards {
    GenericList<ProgressionRewardBox> progressionRewardBoxes;
    GenericList<SecretsGrindRewardHolder> grindRewards;
    GenericList<ConsumableBalance> levelRewards;
    std::optional<GenericList<ConsumableBalance>> levelRewardsHard; // absent: as for other levels
    std::optional<GenericList<ConsumableBalance>> levelRewardsExtreme;

    const GenericList<ConsumableBalance>& GetLevelRewards(LevelDifficultyLabel label) const {
        return ChooseLevelRewards(label, levelRewards, levelRewardsHard, levelRewardsExtreme);
    }
};
BOOST_DESCRIBE_STRUCT(SecretsRewards, (),
                      (progressionRewardBoxes, grindRewards, levelRewards, levelRewardsHard, levelRewardsExtreme))

// One step of a table of rewards for progress in the story.
struct ProgressReward {
    std::string id;
    GenericList<ConsumableBalance> rewards;
};
BOOST_DESCRIBE_STRUCT(ProgressReward, (), (id, rewards))

// Which leads of a chapter give a reward, and whether entering it does.
struct Schedule {
    int32_t episode = 0;
    int32_t chapter = 0;
    GenericList<bool> leads;
    bool entry = false;

    int32_t hash() const { return GetHash(episode, chapter); }
    static int32_t GetHash(int32_t episode, int32_t chapter) {
        return BoundedSum(BoundedProduct(episode, 10), chapter);
    }
};
BOOST_DESCRIBE_STRUCT(Schedule, (), (episode, chapter, leads, entry))

// Rewards for progress in the story. `schedule` is in ascending order of episode and chapter.
struct RewardConfig {
    enum class RewardType : int32_t { Collectible = 0, Entry = 1 };
    BOOST_DESCRIBE_NESTED_ENUM(RewardType, Collectible, Entry)

    // Preferences that hold the index of the next reward.
    static constexpr const char* RewardLeadIndexKey = "RewardLeadIndex";
    static constexpr const char* RewardEntryIndexKey = "RewardEntryIndex";

    std::string id;
    std::string description;
    GenericList<ProgressReward> leadRewards;
    GenericList<ProgressReward> entryReward;
    GenericList<Schedule> schedule;

    int32_t LeadCount() const { return leadRewards.Count(); }
    int32_t EntryCount() const { return entryReward.Count(); }
    // The entry of the chapter, else the closest earlier one.
    const Schedule* GetSchedule(int32_t episode, int32_t chapter) const;
    // `lead` counts from 1.
    bool HasReward(RewardType type, int32_t episode, int32_t chapter, int32_t lead) const;
    const GenericList<ConsumableBalance>* GetRewards(RewardType type, int32_t step, int32_t episode, int32_t chapter,
                                                     int32_t lead) const;
    // Past the last step the last one repeats.
    const ProgressReward& GetReward(RewardType type, int32_t step) const;
};
BOOST_DESCRIBE_STRUCT(RewardConfig, (), (id, description, leadRewards, entryReward, schedule))

} // namespace Core::GameShared
