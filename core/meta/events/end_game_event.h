#pragma once

#include "base/describe.h"
#include "core/meta/events/ranked_event.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

class Gamelogic;

// Levels for those who have played the saga to its end. They are ranked by the levels that they win.
class EndGameEvent : public RankedEvent, public ILocatedGameEvent {
public:
    static constexpr const char* TYPE_STR = "END_GAME";

    struct Data : RankedEvent::Data {
        std::string location;

        std::string Serialize() const override;
    };

    using RankedEvent::RankedEvent;

    const Data* Config() const override { return static_cast<const Data*>(m_data.get()); }
    void SetConfig(std::shared_ptr<const Event> config) override;
    std::string LocationId() const override;

    void OnLevelCompleted(const Gamelogic* gamelogic);
    int32_t GetNextLevelId(const LevelDifficultyPool* pool); // -1 for none

    // A delivery for development.
    static Data Mock(const TimeProvider& serverTime, const std::string& playerTag, std::optional<int32_t> progress = {},
                     const std::string& id = {});

private:
    int32_t LevelsWon() const override { return Progress(); }
};
BOOST_DESCRIBE_STRUCT(EndGameEvent::Data, (RankedEvent::Data), (location))

} // namespace Core::GameShared
