#pragma once

#include "base/date.h"

#include <functional>

namespace Base {

// The one wall clock of all rooms. A program sets it to `systemTime` at its start, a test to a time of its own; nothing
// else asks the system. Set it before other threads read it.
using Clock = std::function<Date()>;

// Gives back the clock that was set before.
Clock setClock(Clock clock);

// The time in UTC. Throws std::logic_error as long as no clock is set.
Date now();

Date systemTime();

} // namespace Base
