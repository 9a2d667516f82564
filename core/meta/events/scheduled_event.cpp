/*
 * Places an event in time by comparing its delivered start and end with the server's clock. The
 * start belongs to the event and the end does not: with start 1000 and end 2000 it runs at 1000
 * and at 1999, but no longer at 2000.
 */
#include "core/meta/events/scheduled_event.h"

#include "core/board/runtime/portable_compatibility.h"

namespace Core::GameShared {

EventFilter<ScheduledEvent> ScheduledEvent::Filters::IsStarted(bool expected) {
    return [=](const ScheduledEvent& event) { return event.IsStarted() == expected; };
}

EventFilter<ScheduledEvent> ScheduledEvent::Filters::IsEnded(bool expected) {
    return [=](const ScheduledEvent& event) { return event.IsEnded() == expected; };
}

Base::Date ScheduledEvent::StartTime() const {
    // Config() is typed as the plain event record, so the cast finds the schedule in it. It gives
    // null for a destroyed event too, and the device's time is returned then.
    const auto* schedule = dynamic_cast<const Schedule*>(Config());
    return schedule ? PortableCompatibility::DateTimeFromTimeStamp(schedule->start) : Base::now();
}

Base::Date ScheduledEvent::EndTime() const {
    const auto* schedule = dynamic_cast<const Schedule*>(Config());
    return schedule ? PortableCompatibility::DateTimeFromTimeStamp(schedule->end) : Base::now();
}

Base::Date ScheduledEvent::Now() const { return m_serverTime ? m_serverTime->Now() : Base::now(); }

Base::Date ScheduledEvent::LastRefreshTime() const {
    return m_serverTime ? m_serverTime->LastRefreshTime() : Base::now();
}

int32_t ScheduledEvent::GetSecondsLeft() const {
    return PortableCompatibility::TimeDifferenceSeconds(Now(), EndTime());
}

} // namespace Core::GameShared
