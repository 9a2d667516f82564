#pragma once

#include "base/describe.h"
#include "core/board/generic_list.h"
#include "core/meta/events/event_level_list.h"
#include "core/meta/events/leaderboards.h"
#include "core/meta/events/scheduled_event.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

class Gamelogic;
struct LevelDifficultyPool;

// Levels for those who have played the saga to its end.
class EndGameEvent : public ScheduledEvent, public IRankedGameEvent, public ILocatedGameEvent {
public:
    static constexpr const char* TYPE_STR = "END_GAME";

    struct Data : Schedule {
        int32_t levelCount = 0;
        GenericList<int32_t> levelDifficultyPattern; // repeats over the levels
        GenericList<GenericList<Reward>> rewards;    // for display
        std::optional<Leaderboards> leaderboard;
        std::string location;
        int32_t levelThreshold = 0; // for players whose next level is above it

        bool Validate() const override;
        std::string Serialize() const override;
    };

    struct Filters {
        static EventFilter<EndGameEvent> IsStarted(bool expected = true);
        static EventFilter<EndGameEvent> IsEnded(bool expected = true);
        static EventFilter<EndGameEvent> IsFinished(bool expected = true);
    };

    EndGameEvent(MetaGame& metaGame, std::string playerTag);

    const Data* Config() const override { return m_data.get(); }
    void SetConfig(std::shared_ptr<const Event> config) override;
    const Leaderboards* Leaderboard() const override;
    int32_t Score() const override;
    int32_t Rank() const override;
    std::string LocationId() const override;

    int32_t Progress() const; // levels won
    const GenericList<GenericList<Reward>>& Rewards() const;
    int32_t Seed() const;
    int32_t LevelCount() const;
    const GenericList<int32_t>& LevelDifficultyPattern() const;
    int32_t LevelThreshold() const;
    void SetLevelThreshold(int32_t levelNumber) { m_forcedLevelThreshold = levelNumber; } // 0: the delivered one
    bool IsFinished() const; // over, with a reward that waits

    void OnLevelCompleted(const Gamelogic* gamelogic);
    bool PrepareLevelCache(const LevelDifficultyPool* pool);
    int32_t GetNextLevelId(const LevelDifficultyPool* pool); // -1 for none
    int32_t GetLevelIdByIndex(int32_t index, const LevelDifficultyPool* pool);
    GenericList<int32_t> GetNextLevelIds(const LevelDifficultyPool* pool, int32_t count);

    // A delivery for development.
    static Data Mock(const TimeProvider& serverTime, const std::string& playerTag, std::optional<int32_t> progress = {},
                     const std::string& id = {});

private:
    std::shared_ptr<const Data> m_data;
    std::string m_playerTag;
    int32_t m_forcedLevelThreshold = 0;
    EventLevelList m_levelList;
};
BOOST_DESCRIBE_STRUCT(EndGameEvent::Data, (ScheduledEvent::Schedule),
                      (levelCount, levelDifficultyPattern, rewards, leaderboard, location, levelThreshold))

} // namespace Core::GameShared
