/*
 * Picks level rewards by difficulty, and story rewards by schedule and step. For story rewards the
 * schedule first decides whether a chapter gives anything; only then does the step choose from the
 * table for leads or for entering. Results point into the configuration, so they must not outlive
 * it.
 */
#include "core/meta/config/progression_rewards.h"

#include "core/board/config/level_configuration.h"
#include "core/board/runtime/portable_compatibility.h"

#include <algorithm>

namespace Core::GameShared {

void SecretsGrindReward::CleanUp() {
    if (PortableCompatibility::Trimmed(giftBox).empty()) giftBox.clear();
}

const GenericList<ConsumableBalance>& ChooseLevelRewards(LevelDifficultyLabel label,
                                                         const GenericList<ConsumableBalance>& normal,
                                                         const std::optional<GenericList<ConsumableBalance>>& hard,
                                                         const std::optional<GenericList<ConsumableBalance>>& extreme) {
    // A list that is present but empty still counts; only an absent one falls back to the normal
    // rewards.
    if (label == LevelDifficultyLabel::Hard && hard) return *hard;
    if (label == LevelDifficultyLabel::Extreme && extreme) return *extreme;
    return normal;
}

const Schedule* RewardConfig::GetSchedule(int32_t episode, int32_t chapter) const {
    const int32_t wanted = Schedule::GetHash(episode, chapter);
    const Schedule* closest = nullptr;
    for (const Schedule& entry : schedule) {
        // Relies on the ascending order: with entries 11, 21 and 31, episode 2 chapter 3 hashes to
        // 23 and gets 21.
        if (entry.hash() > wanted) break;
        closest = &entry;
        if (entry.hash() == wanted) break;
    }
    return closest;
}

bool RewardConfig::HasReward(RewardType type, int32_t episode, int32_t chapter, int32_t lead) const {
    constexpr int32_t MaxLeads = 5;
    const Schedule* entry = GetSchedule(episode, chapter);
    if (!entry) return false;
    if (type == RewardType::Entry) return entry->entry;
    // Leads past the fifth never count, and the range test guards the index.
    return lead >= 1 && lead <= std::min(MaxLeads, entry->leads.Count()) && entry->leads[lead - 1];
}

const GenericList<ConsumableBalance>* RewardConfig::GetRewards(RewardType type, int32_t step, int32_t episode,
                                                               int32_t chapter, int32_t lead) const {
    return HasReward(type, episode, chapter, lead) ? &GetReward(type, step).rewards : nullptr;
}

const ProgressReward& RewardConfig::GetReward(RewardType type, int32_t step) const {
    const GenericList<ProgressReward>& steps = type == RewardType::Entry ? entryReward : leadRewards;
    // With three steps, step 7 gives index 2.
    return steps[PortableCompatibility::Clamp(step, 0, steps.Count() - 1)];
}

} // namespace Core::GameShared
