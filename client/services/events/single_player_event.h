#pragma once

#include "client/services/events/event_interfaces.h"
#include "core/wire/live_event.h"

namespace Highfold::Events {

// A live event with the player's part in it, as the game server has sent it and as it is saved.
class SinglePlayerEvent : public Core::Wire::LiveEvent, public ISinglePlayerEvent {
public:
    // Whether the prices ascend from 0 and every tier gives something. All rules and views rely on it.
    static bool HasSoundTiers(const Core::Wire::LiveEvent& event);

    std::string EventId() const override { return eventId; }
    std::string EventType() const override { return type; }
    std::string Theme() const override { return theme; }
    std::int64_t Start() const override { return start; }
    std::int64_t End() const override { return end; }
    std::int64_t LastUpdated() const override { return lastUpdated; }
    int RequiredLevel() const override { return requiredLevel; }
    bool IsRunning() const override; // no longer when it is completed
    bool IsOver() const override;
    bool UpdateEventState(std::int64_t stamp) const { return lastUpdated < stamp; }

    int Score() const override { return score; }
    void SetScore(int points) override { score = points; }
    int LastScoreAddition() const override { return m_lastScoreAddition; }
    void SetLastScoreAddition(int points) override { m_lastScoreAddition = points; }

    int LevelEarnings() const override { return levelEarnings; }
    int FirstAttemptBonus() const override { return firstAttemptBonus; }
    bool LevelTag() const override { return levelTag; }
    int HardLevel() const override { return levelBonuses.hard; }
    int ExtremeLevel() const override { return levelBonuses.superHard; }
    int UpdateScore(const ScoreUpdateData& data) const override;

    const std::vector<EventReward>& AllRewards() const override { return rewards; }
    const std::vector<EventReward>& CompletionRewards() const override { return completionRewards; }
    void SetClaimed(int index) override;
    bool IsCompleted() const override;
    bool IsLastReward() const override;
    TierRange TierProgressForScore(int points) const override;
    Rewards NextRewardsForScore(int points) const override;
    int HasRewardIndexForScore(int points) const override;
    Rewards NextAvailableReward() const override;

private:
    std::vector<EventReward>::const_iterator TierAbove(int points) const;

    int m_lastScoreAddition = 0;

    BOOST_DESCRIBE_CLASS(SinglePlayerEvent, (Core::Wire::LiveEvent), (), (), ())
};

} // namespace Highfold::Events
