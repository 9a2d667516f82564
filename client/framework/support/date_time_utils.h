#pragma once

#include "base/date.h"
#include "engine/loop/time.h"

namespace Kesmar {

// Between dates and the milliseconds since 1970 that servers count. Dates are in UTC.
class DateTimeUtils {
public:
    static Base::Date FromMillisSinceEpoch(std::int64_t millis) { return Base::Epoch + millis * Base::Millisecond; }
    static std::int64_t ToMillisSinceEpoch(Base::Date date) { return (date - Base::Epoch).nearest(Base::Millisecond); }
    static std::string ToDateString(Base::Date date) { return Base::isoDay(date); }
    static Base::TimeSpan EpochTmeSpan() { return Engine::Time::utc() - Base::Epoch; }
    static Base::Date EpochDateTime() { return Base::Date::ofTicks(Base::Epoch.ticks()); } // without a mark
};

} // namespace Kesmar
