/*
 * Holds the rules of a tiered event: when it runs, how many points a level brings, and which tier
 * is next or due. All of it is worked out on demand from the tiers' prices and claim times and the
 * device's clock. The lookups rely on ascending prices.
 */
#include "client/services/events/single_player_event.h"

#include "base/clock.h"
#include "core/board/runtime/bounded_math.h"

#include <algorithm>

namespace Highfold::Events {

static std::int64_t DeviceTime() { return (Base::now() - Base::Epoch).whole(Base::Millisecond); }

// The first price must be above 0 and each later one above that before it, so 10, 10 fails. An
// event without tiers passes.
bool SinglePlayerEvent::HasSoundTiers(const Core::Wire::LiveEvent& event) {
    int priceBefore = 0;
    for (const EventReward& tier : event.rewards) {
        if (tier.price <= priceBefore || tier.items.IsEmpty()) return false;
        priceBefore = tier.price;
    }
    return true;
}

// Both ends are excluded. An event without tiers counts as completed, so it does not run.
bool SinglePlayerEvent::IsRunning() const {
    const std::int64_t now = DeviceTime();
    return start < now && now < end && !IsCompleted();
}

bool SinglePlayerEvent::IsOver() const { return end < DeviceTime(); }

int SinglePlayerEvent::UpdateScore(const ScoreUpdateData& data) const {
    using Core::GameShared::BoundedSum;
    int points = levelEarnings;
    // With 10 points for a level, 5 for a hard one and 3 for the first attempt, tag 1 at attempt 1
    // gives 18. A tag above 1 takes the extreme bonus.
    if (levelTag && data.LevelTag > 0) points = BoundedSum(points, data.LevelTag == 1 ? HardLevel() : ExtremeLevel());
    return data.LevelAttempt == 1 ? BoundedSum(points, firstAttemptBonus) : points;
}

void SinglePlayerEvent::SetClaimed(int index) { rewards.at(std::size_t(index)).claimTime = DeviceTime(); }

bool SinglePlayerEvent::IsCompleted() const {
    return std::ranges::all_of(rewards, [](const EventReward& tier) { return tier.claimTime > 0; });
}

// Only the tier before the last is looked at, which speaks for the earlier ones as long as tiers
// are claimed in order.
bool SinglePlayerEvent::IsLastReward() const {
    const std::size_t count = rewards.size();
    return count > 0 && rewards.back().claimTime == 0 && (count == 1 || rewards[count - 2].claimTime > 0);
}

// A price that is just reached counts as passed: with prices 10 and 30, 10 points lead to the tier
// at 30.
std::vector<EventReward>::const_iterator SinglePlayerEvent::TierAbove(int points) const {
    return std::ranges::find_if(rewards, [points](const EventReward& tier) { return tier.price > points; });
}

TierRange SinglePlayerEvent::TierProgressForScore(int points) const {
    const auto tier = TierAbove(points);
    if (tier == rewards.end()) return {};
    return {tier == rewards.begin() ? 0 : std::prev(tier)->price, tier->price};
}

Rewards SinglePlayerEvent::NextRewardsForScore(int points) const {
    const auto tier = TierAbove(points);
    return tier != rewards.end() ? tier->items : Rewards();
}

// The lowest tier that is paid for and unclaimed comes first; -1 means that none is due.
int SinglePlayerEvent::HasRewardIndexForScore(int points) const {
    const auto isDue = [points](const EventReward& tier) { return tier.price <= points && tier.claimTime == 0; };
    const auto due = std::ranges::find_if(rewards, isDue);
    return due != rewards.end() ? int(due - rewards.begin()) : -1;
}

Rewards SinglePlayerEvent::NextAvailableReward() const {
    return HasReward() ? rewards[std::size_t(HasRewardIndex())].items : Rewards();
}

} // namespace Highfold::Events
