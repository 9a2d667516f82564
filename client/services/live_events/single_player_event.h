#pragma once

#include "client/services/live_events/event_interfaces.h"
#include "core/wire/live_event.h"

#include <algorithm>

namespace Highfold::Events {

using EventReward = Core::Wire::LiveEvent::Tier;

// A live event with the player's part in it, as the game server has sent it and as it is saved.
// TODO(first version): the record is whole; of its rules there are those that the popups around a level use.
class SinglePlayerEvent : public Core::Wire::LiveEvent, public ISinglePlayerEvent {
public:
    std::string Theme() const override { return theme; }
    int LevelEarnings() const override { return levelEarnings; }
    bool LevelTag() const override { return levelTag; }
    int HardLevel() const override { return levelBonuses.hard; }
    int ExtremeLevel() const override { return levelBonuses.superHard; }
    int LastScoreAddition() const override { return m_lastScoreAddition; }
    void SetLastScoreAddition(int points) override { m_lastScoreAddition = points; }

    int HasRewardIndex() const { // of the first tier that is reached and not claimed, or -1
        const auto isDue = [this](const EventReward& tier) { return tier.price <= score && tier.claimTime == 0; };
        const auto due = std::find_if(rewards.begin(), rewards.end(), isDue);
        return due != rewards.end() ? int(due - rewards.begin()) : -1;
    }
    bool HasReward() const override { return HasRewardIndex() >= 0; }
    Rewards NextAvailableReward() const override {
        return HasReward() ? rewards[std::size_t(HasRewardIndex())].items : Rewards();
    }
    bool IsLastReward() const override {
        const std::size_t count = rewards.size();
        return count > 0 && rewards.back().claimTime == 0 && (count == 1 || rewards[count - 2].claimTime > 0);
    }

private:
    int m_lastScoreAddition = 0;

    BOOST_DESCRIBE_CLASS(SinglePlayerEvent, (Core::Wire::LiveEvent), (), (), ())
};

} // namespace Highfold::Events
