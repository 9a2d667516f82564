#pragma once

#include "base/date.h"
#include "base/describe.h"
#include "core/meta/events/leaderboards.h"
#include "core/meta/events/meta_game_event.h"
#include "core/meta/time_provider.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Core::GameShared {

// An event that runs from one moment to another, by the server's clock.
class ScheduledEvent : public MetaGameEvent {
public:
    // In milliseconds since 1970. The event is over at `end`.
    struct Schedule : Event {
        int64_t start = 0;
        int64_t end = 0;

        bool Validate() const override { return Event::Validate() && start >= 1 && end > start; }
    };

    struct Filters : MetaGameEvent::Filters {
        static EventFilter<ScheduledEvent> IsStarted(bool expected = true);
        static EventFilter<ScheduledEvent> IsEnded(bool expected = true);
    };

    using MetaGameEvent::MetaGameEvent;

    bool IsRunning() const override { return IsStarted() && !IsEnded(); }

    const std::optional<TimeProvider>& ServerTime() const { return m_serverTime; }
    void SetServerTime(const TimeProvider& serverTime) { m_serverTime = serverTime; }
    Base::Date StartTime() const;
    Base::Date EndTime() const;
    bool IsStarted() const { return StartTime() <= Now(); }
    bool IsEnded() const { return EndTime() <= Now(); }
    Base::Date LastRefreshTime() const;
    int32_t GetSecondsLeft() const; // negative after the end

protected:
    Base::Date Now() const; // the device's time as long as there is no server time

private:
    std::optional<TimeProvider> m_serverTime;
};
BOOST_DESCRIBE_STRUCT(ScheduledEvent::Schedule, (MetaGameEvent::Event), (start, end))

// An event in which players are ranked. -1 without a place.
class IRankedGameEvent {
public:
    virtual ~IRankedGameEvent() = default;
    virtual const Leaderboards* Leaderboard() const = 0;
    virtual int32_t Score() const = 0;
    virtual int32_t Rank() const = 0;
};

// An event that has a place in the world.
class ILocatedGameEvent {
public:
    virtual ~ILocatedGameEvent() = default;
    virtual std::string LocationId() const = 0;
};

} // namespace Core::GameShared
