/*
 * Reads the wall clock and the local offset from it, in seconds east of UTC; a failed conversion
 * gives zero.
 */
#include "engine/loop/time.h"

#include "base/clock.h"

#include <ctime>

namespace Engine {

Base::Date Time::utc() { return Base::now(); }

Base::TimeSpan Time::utcOffset() {
    const std::time_t now = (utc() - Base::Epoch).whole(Base::Second);
    std::tm local{};
    return localtime_r(&now, &local) ? local.tm_gmtoff * Base::Second : Base::TimeSpan();
}

} // namespace Engine
