#pragma once

#include <algorithm>
#include <compare>
#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

namespace Base {

// A length of time, counted in 100 ns. Sums and products stop at the ends of the range instead of wrapping.
// Made as `5 * Minute` and read in any unit above zero: `span.whole(Second)`, `span.in(Hour)`.
class TimeSpan {
public:
    constexpr TimeSpan() = default;
    constexpr explicit TimeSpan(std::int64_t ticks) : m_ticks(ticks) {}

    constexpr std::int64_t ticks() const { return m_ticks; }

    // The number of units: cut towards zero, rounded to the nearest with halves to even, or with its fraction.
    constexpr std::int64_t whole(TimeSpan unit) const { return m_ticks / unit.m_ticks; }
    std::int64_t nearest(TimeSpan unit) const;
    double in(TimeSpan unit) const;

    constexpr auto operator<=>(const TimeSpan&) const = default;

private:
    std::int64_t m_ticks = 0;
};

TimeSpan operator+(TimeSpan a, TimeSpan b);
TimeSpan operator-(TimeSpan a, TimeSpan b);
TimeSpan operator-(TimeSpan span);
TimeSpan operator*(double count, TimeSpan unit);
template<std::integral T> constexpr TimeSpan operator*(T count, TimeSpan unit) {
    using Limits = std::numeric_limits<std::int64_t>;
    std::int64_t ticks = 0;
    if (!__builtin_mul_overflow(count, unit.ticks(), &ticks)) return TimeSpan(ticks);
    return TimeSpan((count < T{}) == (unit < TimeSpan()) ? Limits::max() : Limits::min());
}

inline constexpr TimeSpan Millisecond{10'000};
inline constexpr TimeSpan Second = 1000 * Millisecond;
inline constexpr TimeSpan Minute = 60 * Second;
inline constexpr TimeSpan Hour = 60 * Minute;
inline constexpr TimeSpan Day = 24 * Hour;

// A moment of the years 1 to 9999, counted in 100 ns from their beginning, which is also the date that nobody has set.
// Sums stop at the first and the last moment. A date can be marked as UTC: texts show the mark and sums keep it, while
// differences and comparisons do not look at it.
class Date {
public:
    constexpr Date() = default;
    static constexpr Date ofTicks(std::int64_t ticks, bool utc = false) {
        Date date;
        date.m_ticks = std::clamp<std::int64_t>(ticks, 0, 3'652'059 * Day.ticks() - 1);
        date.m_utc = utc;
        return date;
    }
    // Throws std::out_of_range when the calendar has no such moment.
    static Date of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

    constexpr std::int64_t ticks() const { return m_ticks; }
    constexpr bool isUtc() const { return m_utc; }
    constexpr Date asUtc() const { return ofTicks(m_ticks, true); } // the same time of day, marked

    int year() const;
    int month() const;
    int day() const;
    int hour() const;
    int minute() const;
    int second() const;
    TimeSpan timeOfDay() const;
    Date midnight() const; // at which this day began

private:
    std::int64_t m_ticks = 0;
    bool m_utc = false;
};

Date operator+(Date date, TimeSpan span);
Date operator-(Date date, TimeSpan span);
constexpr TimeSpan operator-(Date a, Date b) { return TimeSpan(a.ticks() - b.ticks()); }
constexpr bool operator==(Date a, Date b) { return a.ticks() == b.ticks(); }
constexpr auto operator<=>(Date a, Date b) { return a.ticks() <=> b.ticks(); }

// 1970-01-01 UTC, from which servers count: `Epoch + ms * Millisecond`, `(date - Epoch).nearest(Second)`.
inline constexpr Date Epoch = Date::ofTicks(719'162 * Day.ticks(), true);

// ISO texts. A Z behind the time tells a UTC date.
std::string isoDay(Date date);     // 2024-03-05
std::string isoSeconds(Date date); // 2024-03-05T14:07:09Z
std::string isoExact(Date date);   // 2024-03-05T14:07:09.25Z, the fraction as short as it can be

// Reads these and what others write: a space for the T, no seconds, more digits than a date keeps, a zone like +02:00.
// With a zone the result is in UTC, without one it has no mark. None when the text is no date.
std::optional<Date> readIso(std::string_view text);

} // namespace Base
