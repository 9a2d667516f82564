#pragma once

#include "base/describe.h"
#include "core/meta/events/ranked_event.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

class Gamelogic;
struct IMetaGameSyncedSaveData;
struct LevelFTUEDifficultyPool;

// Levels that bring secret tokens, which drive the quests of the secret reports. Players are ranked by their tokens.
class SecretsEvent : public RankedEvent {
public:
    static constexpr const char* TYPE_STR = "SECRETS";

    struct Data : RankedEvent::Data {
        int32_t maxSecret = 0; // number of the last secret report that the event opens
        int32_t week = 0;
        int32_t maxWeek = 0;

        bool Validate() const override;
        std::string Serialize() const override;
    };

    using RankedEvent::RankedEvent;

    const Data* Config() const override { return static_cast<const Data*>(m_data.get()); }
    void SetConfig(std::shared_ptr<const Event> config) override;
    std::shared_ptr<ItemBundle> GetPendingReward() const override;

    int32_t LevelProgress() const; // levels won in this event
    int32_t MaxSecret() const;
    int32_t Week() const;
    int32_t MaxWeek() const;

    void OnLevelCompleted(const Gamelogic*) {}
    // The tutorial levels come first, once for each player. -1 for none.
    int32_t GetNextLevelId(const LevelFTUEDifficultyPool* pool);

    // For development: a delivery, and the reward that ends the event.
    static Data Mock(const TimeProvider& serverTime, const std::string& playerTag, std::optional<int32_t> progress,
                     int32_t maxSecret, const std::string& id, int32_t minutesOffset, int32_t durationMinutes,
                     int32_t week, int32_t maxWeek);
    void EditorMockFinish(IMetaGameSyncedSaveData& saveData) const;

private:
    int32_t LevelsWon() const override { return LevelProgress(); }
};
BOOST_DESCRIBE_STRUCT(SecretsEvent::Data, (RankedEvent::Data), (maxSecret, week, maxWeek))

} // namespace Core::GameShared
