/*
 * Calculates with spans and dates as counts of 100 ns, and turns dates into calendar fields and
 * ISO texts and back. The calendar comes from std::chrono, whose days count from 1970, so
 * calendarDay and make shift by EpochDay in opposite directions. Sums of dates go through
 * TimeSpan, which stops at its own ends, and then through Date::ofTicks, which clamps to the
 * calendar. For reading, one Reader is handed from step to step and gets shorter; a number that is
 * not there travels on as -1 until a range check refuses it.
 */
#include "base/date.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <stdexcept>

namespace Base {
namespace {

constexpr std::int64_t EpochDay = Epoch.ticks() / Day.ticks();

// Ticks of a date are never negative, so the division gives the day it lies in, counted from 0 for
// 0001-01-01.
std::chrono::year_month_day calendarDay(Date date) {
    return std::chrono::sys_days(std::chrono::days(date.ticks() / Day.ticks() - EpochDay));
}

std::optional<Date> make(int year, int month, int day, int hour, int minute, int second) {
    if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > 31) return {};
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59) return {};
    const auto calendar = std::chrono::year(year) / month / day;
    // The ranges above let 30 February through; this refuses it, and 29 February outside leap
    // years.
    if (!calendar.ok()) return {};
    const std::int64_t days = std::chrono::sys_days(calendar).time_since_epoch().count() + EpochDay;
    return Date() + days * Day + hour * Hour + minute * Minute + second * Second;
}

// Takes a text apart from its beginning.
class Reader {
public:
    explicit Reader(std::string_view text) : m_rest(text) {}

    bool atEnd() const { return m_rest.empty(); }
    bool atDigit() const { return !atEnd() && m_rest[0] >= '0' && m_rest[0] <= '9'; }

    bool take(char expected) {
        if (!m_rest.starts_with(expected)) return false;
        m_rest.remove_prefix(1);
        return true;
    }

    // Only after atDigit(), since it looks at the first character unchecked.
    int takeDigit() {
        const int digit = m_rest[0] - '0';
        m_rest.remove_prefix(1);
        return digit;
    }

    // A number of exactly so many digits; -1, which no date has in it, when they are not there.
    int takeNumber(int digits) {
        int number = 0;
        for (; digits > 0; --digits) {
            if (!atDigit()) return -1;
            number = number * 10 + takeDigit();
        }
        return number;
    }

private:
    std::string_view m_rest;
};

TimeSpan takeFraction(Reader& reader) {
    std::int64_t ticks = 0;
    // The unit starts at 1'000'000 ticks and reaches 0 after seven digits, so further digits are
    // taken but add nothing. ".25" gives 2 * 1'000'000 + 5 * 100'000 = 2'500'000 ticks.
    for (std::int64_t unit = Second.ticks() / 10; reader.atDigit(); unit /= 10) ticks += reader.takeDigit() * unit;
    return TimeSpan(ticks);
}

// How far the zone behind a time is ahead of UTC.
std::optional<TimeSpan> takeZone(Reader& reader) {
    if (reader.take('Z')) return TimeSpan();
    const bool behind = reader.take('-');
    if (!behind && !reader.take('+')) return {};
    const int hours = reader.takeNumber(2);
    // Accepts +02, +0200 and +02:00. After a colon the minutes must follow, and anything else left
    // over has to be minutes too.
    const bool more = reader.take(':') || !reader.atEnd();
    const int minutes = more ? reader.takeNumber(2) : 0;
    if (hours < 0 || hours > 23 || minutes < 0 || minutes > 59) return {};
    const TimeSpan ahead = hours * Hour + minutes * Minute;
    return behind ? -ahead : ahead;
}

std::string isoTime(Date date) {
    char text[16];
    std::snprintf(text, sizeof text, "T%02d:%02d:%02d", date.hour(), date.minute(), date.second());
    return text;
}

} // namespace

std::int64_t TimeSpan::nearest(TimeSpan unit) const {
    const std::int64_t count = whole(unit);
    // Comparing the rest with what is missing to the next unit avoids doubling it, which could
    // overflow. With a unit of 10, 25 has 5 and 5 and stays at the even 2, while 35 goes from 3 to
    // 4.
    const std::int64_t rest = std::abs(m_ticks % unit.m_ticks);
    const std::int64_t missing = unit.m_ticks - rest;
    const bool away = rest > missing || (rest == missing && count % 2 != 0);
    // The sign comes from the ticks, because the count may be 0: -7 in units of 10 is cut to 0 and
    // becomes -1.
    return !away ? count : m_ticks < 0 ? count - 1 : count + 1;
}

double TimeSpan::in(TimeSpan unit) const { return static_cast<double>(m_ticks) / static_cast<double>(unit.m_ticks); }

TimeSpan operator+(TimeSpan a, TimeSpan b) {
    std::int64_t ticks = 0;
    if (!__builtin_add_overflow(a.ticks(), b.ticks(), &ticks)) return TimeSpan(ticks);
    // A sum overflows only when both have the same sign, so the first one tells at which end.
    return TimeSpan(a.ticks() < 0 ? std::numeric_limits<std::int64_t>::min()
                                  : std::numeric_limits<std::int64_t>::max());
}

TimeSpan operator-(TimeSpan a, TimeSpan b) {
    std::int64_t ticks = 0;
    if (!__builtin_sub_overflow(a.ticks(), b.ticks(), &ticks)) return TimeSpan(ticks);
    // A difference overflows only when the signs differ, so again the first one decides. Zero
    // minus the smallest span stops at the largest.
    return TimeSpan(a.ticks() < 0 ? std::numeric_limits<std::int64_t>::min()
                                  : std::numeric_limits<std::int64_t>::max());
}

TimeSpan operator-(TimeSpan span) { return TimeSpan() - span; }

TimeSpan operator*(double count, TimeSpan unit) {
    // This is 2^63, which a double holds exactly, unlike the largest tick count. The limit itself
    // is already too large, while its negative still fits.
    constexpr double limit = 9223372036854775808.0;
    const double ticks = std::nearbyint(count * static_cast<double>(unit.ticks()));
    if (std::isnan(ticks)) return {};
    if (ticks >= limit) return TimeSpan(std::numeric_limits<std::int64_t>::max());
    if (ticks < -limit) return TimeSpan(std::numeric_limits<std::int64_t>::min());
    return TimeSpan(static_cast<std::int64_t>(ticks));
}

Date Date::of(int year, int month, int day, int hour, int minute, int second) {
    const auto date = make(year, month, day, hour, minute, second);
    if (!date) throw std::out_of_range("No such date");
    return *date;
}

int Date::year() const { return static_cast<int>(calendarDay(*this).year()); }
int Date::month() const { return static_cast<int>(static_cast<unsigned>(calendarDay(*this).month())); }
int Date::day() const { return static_cast<int>(static_cast<unsigned>(calendarDay(*this).day())); }
int Date::hour() const { return static_cast<int>(timeOfDay().whole(Hour)); }
// Minutes since midnight without the full hours: 14:07 is minute 847, and 847 % 60 is 7.
int Date::minute() const { return static_cast<int>(timeOfDay().whole(Minute) % 60); }
int Date::second() const { return static_cast<int>(timeOfDay().whole(Second) % 60); }
TimeSpan Date::timeOfDay() const { return TimeSpan(m_ticks % Day.ticks()); }
Date Date::midnight() const { return *this - timeOfDay(); }

Date operator+(Date date, TimeSpan span) {
    // The mark has to be passed on, as ofTicks makes an unmarked date by default.
    return Date::ofTicks((TimeSpan(date.ticks()) + span).ticks(), date.isUtc());
}

Date operator-(Date date, TimeSpan span) {
    return Date::ofTicks((TimeSpan(date.ticks()) - span).ticks(), date.isUtc());
}

std::string isoDay(Date date) {
    char text[16];
    std::snprintf(text, sizeof text, "%04d-%02d-%02d", date.year(), date.month(), date.day());
    return text;
}

std::string isoSeconds(Date date) { return isoDay(date) + isoTime(date) + (date.isUtc() ? "Z" : ""); }

std::string isoExact(Date date) {
    std::string fraction;
    // Long division, one digit a round: a rest of 2'500'000 gives 2, then 5, then nothing remains.
    // Ending there leaves no zeros behind, and a whole second gets no fraction.
    for (auto rest = date.ticks() % Second.ticks(); rest != 0; rest = rest * 10 % Second.ticks())
        fraction += static_cast<char>('0' + rest * 10 / Second.ticks());
    if (!fraction.empty()) fraction.insert(0, ".");
    return isoDay(date) + isoTime(date) + fraction + (date.isUtc() ? "Z" : "");
}

std::optional<Date> readIso(std::string_view text) {
    Reader reader(text);
    const int year = reader.takeNumber(4);
    if (!reader.take('-')) return {};
    const int month = reader.takeNumber(2);
    if (!reader.take('-')) return {};
    const int day = reader.takeNumber(2);
    // A day alone is its midnight, without a mark.
    if (reader.atEnd()) return make(year, month, day, 0, 0, 0);

    if (!reader.take('T') && !reader.take(' ')) return {};
    const int hour = reader.takeNumber(2);
    if (!reader.take(':')) return {};
    const int minute = reader.takeNumber(2);
    // Seconds may be absent, but after a colon they must be there: the -1 makes the date invalid.
    const int second = reader.take(':') ? reader.takeNumber(2) : 0;
    auto date = make(year, month, day, hour, minute, second);
    if (!date) return {};
    if (reader.take('.')) {
        if (!reader.atDigit()) return {};
        date = *date + takeFraction(reader);
    }
    if (reader.atEnd()) return date;

    const auto ahead = takeZone(reader);
    if (!ahead || !reader.atEnd()) return {};
    // A zone ahead of UTC is subtracted: 14:00+02:00 becomes 12:00Z.
    return (*date - *ahead).asUtc();
}

} // namespace Base
