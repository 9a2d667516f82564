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
struct IMetaGameSyncedSaveData;
struct LevelDifficultyPool;
struct LevelFTUEDifficultyPool;

// Levels that bring secret tokens, which drive the quests of the secret reports.
class SecretsEvent : public ScheduledEvent, public IRankedGameEvent {
public:
    static constexpr const char* TYPE_STR = "SECRETS";

    struct Data : Schedule {
        int32_t levelCount = 0;
        GenericList<int32_t> levelDifficultyPattern; // repeats over the levels
        GenericList<GenericList<Reward>> rewards;    // for display
        std::optional<Leaderboards> leaderboard;
        int32_t levelThreshold = 0; // for players whose next level is above it
        int32_t maxSecret = 0;      // number of the last secret report that the event opens
        int32_t week = 0;
        int32_t maxWeek = 0;

        bool Validate() const override;
        std::string Serialize() const override;
    };

    struct Filters {
        static EventFilter<SecretsEvent> IsStarted(bool expected = true);
        static EventFilter<SecretsEvent> IsEnded(bool expected = true);
        static EventFilter<SecretsEvent> IsFinished(bool expected = true);
    };

    SecretsEvent(MetaGame& metaGame, std::string playerTag);

    const Data* Config() const override { return m_data.get(); }
    void SetConfig(std::shared_ptr<const Event> config) override;
    std::shared_ptr<ItemBundle> GetPendingReward() const override;
    const Leaderboards* Leaderboard() const override;
    int32_t Score() const override;
    int32_t Rank() const override;

    int32_t Progress() const;      // tokens
    int32_t LevelProgress() const; // levels won in this event
    const GenericList<GenericList<Reward>>& Rewards() const;
    int32_t Seed() const;
    int32_t LevelCount() const;
    const GenericList<int32_t>& LevelDifficultyPattern() const;
    int32_t MaxSecret() const;
    int32_t Week() const;
    int32_t MaxWeek() const;
    int32_t LevelThreshold() const;
    void SetLevelThreshold(int32_t levelNumber) { m_forcedLevelThreshold = levelNumber; } // 0: the delivered one
    bool IsFinished() const; // over, with a reward that waits

    void OnLevelCompleted(const Gamelogic*) {}
    // The tutorial levels come first, once for each player. -1 for none.
    int32_t GetNextLevelId(const LevelFTUEDifficultyPool* pool);
    bool PrepareLevelCache(const LevelDifficultyPool* pool);
    int32_t GetLevelIdByIndex(int32_t index, const LevelDifficultyPool* pool);
    GenericList<int32_t> GetNextLevelIds(const LevelDifficultyPool* pool, int32_t count);

    // For development: a delivery, and the reward that ends the event.
    static Data Mock(const TimeProvider& serverTime, const std::string& playerTag, std::optional<int32_t> progress,
                     int32_t maxSecret, const std::string& id, int32_t minutesOffset, int32_t durationMinutes,
                     int32_t week, int32_t maxWeek);
    void EditorMockFinish(IMetaGameSyncedSaveData& saveData) const;

private:
    std::shared_ptr<const Data> m_data;
    std::string m_playerTag;
    int32_t m_forcedLevelThreshold = 0;
    EventLevelList m_levelList;
};
BOOST_DESCRIBE_STRUCT(SecretsEvent::Data, (ScheduledEvent::Schedule),
                      (levelCount, levelDifficultyPattern, rewards, leaderboard, levelThreshold, maxSecret, week,
                       maxWeek))

} // namespace Core::GameShared
