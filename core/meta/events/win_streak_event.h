#pragma once

#include "base/describe.h"
#include "core/board/config/pre_game_booster.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/events/scheduled_event.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

class GameStats;

// Levels won in a row give boosters for the next one.
class WinStreakEvent : public ScheduledEvent {
public:
    static constexpr const char* TYPE_STR = "WIN_STREAK";

    // One tier of rewards.
    struct WinStreakLevel {
        int32_t requiredWinStreak = 0;     // wins that the tier takes
        GenericList<std::string> boosters; // given when it is complete
    };

    struct Data : Schedule {
        int32_t levelThreshold = 0; // for players whose next level is above it
        GenericList<WinStreakLevel> streakLevels;

        bool Validate() const override;
        std::string Serialize() const override;
    };

    // Streak, record and progress, which the saved state holds packed in one number.
    class WinStreakProgress {
    public:
        static constexpr int32_t MAX_STREAK = 2047;
        static constexpr int32_t MAX_RECORD = 2047;
        static constexpr int32_t MAX_PROGRESS = 511;

        WinStreakProgress(int32_t packed, const GenericList<WinStreakLevel>& levels);

        int32_t Pack() const;
        void Unpack(int32_t packed);
        WinStreakProgress& operator++(); // a win
        WinStreakProgress& operator--(); // a loss

        int32_t Streak() const { return m_streak; }
        int32_t Record() const { return m_record; }
        int32_t Progress() const { return m_progress; }
        const GenericList<int32_t>& Tiers() const { return m_tiers; }
        int32_t TotalNumberOfStreakLevels() const { return WinsBefore(m_tiers.Count()); }
        int32_t RewardLevel() const { return RewardLevelFor(m_progress); } // tiers completed
        int32_t RewardLevelFor(int32_t progress) const;
        int32_t ProgressInCurrentRewardLevel() const;
        int32_t RequiredForNextRewardLevel() const;
        GenericList<PreGameBooster> Boosters() const;

        static int32_t BitsUsed(uint32_t value);

    private:
        int32_t WinsBefore(int32_t tier) const; // the wins that all earlier tiers take

        int32_t m_streak = 0;
        int32_t m_record = 0;
        int32_t m_progress = 0;
        GenericList<int32_t> m_tiers; // wins that each takes
        GenericList<WinStreakLevel> m_streakLevelConfig;
    };

    struct Filters : ScheduledEvent::Filters {
        static EventFilter<WinStreakEvent> IsActive(int32_t currentLevelNumber);
    };

    explicit WinStreakEvent(MetaGame& metaGame) : ScheduledEvent(metaGame) {}

    const Data* Config() const override { return m_data.get(); }
    // A level that was still being played when the game ended counts as lost.
    void SetConfig(std::shared_ptr<const Event> config) override;

    int32_t LevelThreshold() const;
    void SetLevelThreshold(int32_t levelNumber) { m_forcedLevelThreshold = levelNumber; } // 0: the delivered one

    // All 0 or empty without a configuration.
    int32_t Progress() const;
    int32_t Streak() const;
    int32_t StreakRecord() const;
    int32_t TotalNumberOfStreakLevels() const;
    int32_t RewardLevel() const;
    int32_t ProgressInCurrentRewardLevel() const;
    int32_t RequiredForNextRewardLevel() const;
    int32_t GetRewardLevelForProgress(int32_t progress) const;
    GenericList<int32_t> Tiers() const;
    GenericList<PreGameBooster> Boosters() const;

    void OnLevelStarted(const GameStats* gameStats);
    void OnLevelCompleted(const GameStats* gameStats);
    void OnLevelFailed(const GameStats* gameStats);

    // A delivery for development.
    static Data Mock(const TimeProvider& serverTime);

private:
    void CheckRageQuit();
    void SendProgress();

    std::shared_ptr<const Data> m_data;
    std::optional<WinStreakProgress> m_progress;
    bool m_isPlayingLevel = false;
    bool m_isRageQuitChecked = false;
    int32_t m_forcedLevelThreshold = 0;
};
BOOST_DESCRIBE_STRUCT(WinStreakEvent::WinStreakLevel, (), (requiredWinStreak, boosters))
BOOST_DESCRIBE_STRUCT(WinStreakEvent::Data, (ScheduledEvent::Schedule), (levelThreshold, streakLevels))

} // namespace Core::GameShared
