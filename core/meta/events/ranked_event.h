#pragma once

#include "base/describe.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/events/event_level_list.h"
#include "core/meta/events/leaderboards.h"
#include "core/meta/events/scheduled_event.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>

namespace Core::GameShared {

// An event with endless levels of its own, whose players are ranked.
class RankedEvent : public ScheduledEvent, public IRankedGameEvent {
public:
    struct Data : Schedule {
        int32_t levelCount = 0;
        GenericList<int32_t> levelDifficultyPattern; // repeats over the levels
        GenericList<GenericList<Reward>> rewards;    // for display
        std::optional<Leaderboards> leaderboard;
        int32_t levelThreshold = 0; // for players whose next level is above it

        bool Validate() const override;
    };

    struct Filters : ScheduledEvent::Filters {
        static EventFilter<RankedEvent> IsFinished(bool expected = true);
    };

    RankedEvent(MetaGame& metaGame, std::string playerTag)
        : ScheduledEvent(metaGame), m_playerTag(std::move(playerTag)) {}

    const Data* Config() const override { return m_data.get(); }
    const Leaderboards* Leaderboard() const override;
    int32_t Score() const override;
    int32_t Rank() const override;

    int32_t Progress() const; // what players are ranked by
    const GenericList<GenericList<Reward>>& Rewards() const { return Delivered().rewards; }
    int32_t Seed() const { return static_cast<int32_t>(Delivered().start); } // the start time's low 32 bits
    int32_t LevelCount() const { return Delivered().levelCount; }
    const GenericList<int32_t>& LevelDifficultyPattern() const { return Delivered().levelDifficultyPattern; }
    int32_t LevelThreshold() const;
    void SetLevelThreshold(int32_t levelNumber) { m_forcedLevelThreshold = levelNumber; } // 0: the delivered one
    bool IsFinished() const { return IsEnded() && HasPendingReward(); }

    bool PrepareLevelCache(const LevelDifficultyPool* pool);
    int32_t GetLevelIdByIndex(int32_t index, const LevelDifficultyPool* pool); // -1 for none
    // From the player's next level on.
    GenericList<int32_t> GetNextLevelIds(const LevelDifficultyPool* pool, int32_t count);

protected:
    const Data& Delivered() const;
    virtual int32_t LevelsWon() const = 0; // in this event

    // What deliveries for development have in common.
    static void FillMock(Data& data, const std::string& id, const std::string& playerTag, int32_t score);

    std::shared_ptr<const Data> m_data; // a record of the derived class

private:
    std::string m_playerTag;
    int32_t m_forcedLevelThreshold = 0;
    EventLevelList m_levelList;
};
BOOST_DESCRIBE_STRUCT(RankedEvent::Data, (ScheduledEvent::Schedule),
                      (levelCount, levelDifficultyPattern, rewards, leaderboard, levelThreshold))

} // namespace Core::GameShared
