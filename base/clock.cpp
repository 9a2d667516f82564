/*
 * Holds one exchangeable clock, which now() asks and marks as UTC, and offers the system's time as
 * one to set.
 */
#include "base/clock.h"

#include <chrono>
#include <stdexcept>
#include <utility>

namespace Base {

static Clock& wallClock() {
    static Clock clock;
    return clock;
}

Clock setClock(Clock clock) { return std::exchange(wallClock(), std::move(clock)); }

Date now() {
    if (!wallClock()) throw std::logic_error("No wall clock is set");
    return wallClock()().asUtc();
}

Date systemTime() {
    using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    // Ticks of 100 ns fit TimeSpan, and Epoch brings the UTC mark.
    return Epoch + TimeSpan(std::chrono::duration_cast<Ticks>(sinceEpoch).count());
}

} // namespace Base
