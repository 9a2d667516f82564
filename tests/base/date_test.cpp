/*
 * Checks dates, time spans, their ISO texts and the replaceable clock. Dates run from the start of
 * year 1 to the last tick of year 9999, and sums that would leave this range stop at its ends. A
 * date also carries a UTC mark that goes along with sums and texts but plays no part in
 * comparison, so tests that care about it ask isUtc() separately.
 */
#include "base/clock.h"

#include <cstdint>
#include <gtest/gtest.h>
#include <limits>
#include <random>
#include <stdexcept>

using namespace Base;

namespace {

// Far more ticks than a Date can hold, so ofTicks stops at the last moment of 9999, which gives
// LastMoment.
constexpr auto Forever = std::numeric_limits<std::int64_t>::max();
const Date LastMoment = Date::ofTicks(Forever);

// Walks the calendar with a leap-year rule of its own, independent of the tested code. The date
// starts at the first day of year 1 and is moved only by adding days, so one wrong month length
// would upset the months after it.
TEST(Date, EveryDayOfEveryYearFollowsTheOneBefore) {
    Date date;
    for (int year = 1; year <= 9999; ++year) {
        const bool leap = (year % 4 == 0 && year % 100 != 0) || year % 400 == 0;
        const int lengths[] = {31, leap ? 29 : 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
        for (int month = 1; month <= 12; ++month) {
            ASSERT_EQ(Date::of(year, month, 1), date);
            // From the first to the last day of the month: 30 days on for January, and the step at
            // the end of the loop leads to 1 February.
            date = date + (lengths[month - 1] - 1) * Day;
            ASSERT_EQ(date.year(), year);
            ASSERT_EQ(date.month(), month);
            ASSERT_EQ(date.day(), lengths[month - 1]);
            if (month == 2) {
                ASSERT_THROW(Date::of(year, month, date.day() + 1), std::out_of_range);
            }
            date = date + Day;
        }
    }
    // The last step would lead into year 10000 and stops at the last tick instead.
    EXPECT_EQ(date, LastMoment);
}

TEST(Date, KnownMoments) {
    EXPECT_EQ(Epoch, Date::of(1970, 1, 1));
    EXPECT_EQ(Epoch + 1'700'000'000'000 * Millisecond, Date::of(2023, 11, 14, 22, 13, 20));
    EXPECT_EQ(Date::of(2024, 2, 29, 23, 59, 59).ticks(), 638'448'479'990'000'000);
    const Date moment = Date::of(2024, 3, 5, 14, 7, 9) + Millisecond;
    EXPECT_EQ(moment.hour(), 14);
    EXPECT_EQ(moment.minute(), 7);
    EXPECT_EQ(moment.second(), 9);
    // 9001 milliseconds are the 9 seconds and the one millisecond added above.
    EXPECT_EQ(moment.timeOfDay(), 14 * Hour + 7 * Minute + 9001 * Millisecond);
    EXPECT_EQ(moment.midnight(), Date::of(2024, 3, 5));
}

TEST(Date, SumsAndProductsStopAtTheEnds) {
    // 48 hours before 2 January of year 1 lies a day before the beginning, so the result is the
    // beginning.
    EXPECT_EQ(Date::of(1, 1, 2) - 48 * Hour, Date());
    EXPECT_EQ(Epoch + Forever * Millisecond, LastMoment);
    EXPECT_EQ(Epoch - Forever * Day, Date());
    EXPECT_EQ(Epoch + std::numeric_limits<std::uint64_t>::max() * Second, LastMoment);
    // The product already stops at the lowest 64-bit number, and taking away another second must
    // not wrap round to a positive span.
    EXPECT_EQ((-Forever * Second - Second).ticks(), -Forever - 1);
    // The lowest number has no positive counterpart in 64 bits, so its negation stops at the
    // highest.
    EXPECT_EQ(-(-Forever * Second), TimeSpan(Forever));
    EXPECT_EQ(1e300 * Second, TimeSpan(Forever));
    EXPECT_EQ(-1e300 * Second, TimeSpan(-Forever - 1));
    EXPECT_EQ((LastMoment - Date()).ticks(), LastMoment.ticks());
}

TEST(Date, TheMarkGoesAlongWithSumsAndIsNotCompared) {
    const Date unmarked = Date::of(2024, 3, 5);
    const Date utc = unmarked.asUtc();
    EXPECT_EQ(unmarked, utc);
    EXPECT_EQ(utc - unmarked, TimeSpan());
    EXPECT_TRUE((utc - Second).midnight().isUtc());
    EXPECT_FALSE((unmarked + Second).isUtc());
}

TEST(TimeSpan, IsReadInAnyUnit) {
    struct {
        std::int64_t microseconds, whole, nearest;
    } const cases[] = {{499, 0, 0},  {500, 0, 0},  {501, 0, 1},   {1500, 1, 2},    {2500, 2, 2},
                       {-499, 0, 0}, {-500, 0, 0}, {-501, 0, -1}, {-1500, -1, -2}, {-2500, -2, -2}};
    // A microsecond is ten ticks. whole() cuts towards zero, so -1500 gives -1. nearest() takes
    // the even neighbour when exactly halfway: 500 gives 0, while 1500 and 2500 both give 2.
    for (const auto& c : cases) {
        const TimeSpan span = c.microseconds * TimeSpan(10);
        EXPECT_EQ(span.whole(Millisecond), c.whole) << c.microseconds;
        EXPECT_EQ(span.nearest(Millisecond), c.nearest) << c.microseconds;
    }
    EXPECT_EQ((90 * Minute).in(Hour), 1.5);
    EXPECT_EQ(1.5f * Hour, 90 * Minute);
}

TEST(Date, IsoTexts) {
    const Date date = Date::of(2024, 3, 5, 14, 7, 9);
    // 2,500,000 ticks are a quarter of a second. isoExact writes it as ".25" without trailing
    // zeros, and isoSeconds drops it.
    const Date exact = (date + TimeSpan(2'500'000)).asUtc();
    EXPECT_EQ(isoDay(date), "2024-03-05");
    EXPECT_EQ(isoSeconds(date), "2024-03-05T14:07:09");
    EXPECT_EQ(isoSeconds(exact), "2024-03-05T14:07:09Z");
    EXPECT_EQ(isoExact(exact), "2024-03-05T14:07:09.25Z");
    EXPECT_EQ(isoExact(date), "2024-03-05T14:07:09");
    EXPECT_EQ(isoExact(Date() + TimeSpan(1)), "0001-01-01T00:00:00.0000001");
    EXPECT_EQ(isoExact(LastMoment), "9999-12-31T23:59:59.9999999");
}

TEST(Date, EveryMomentComesBackFromItsText) {
    std::mt19937_64 random(1);
    for (int i = 0; i < 5000; ++i) {
        // The remainder is taken without a sign, so the ticks stay below LastMoment. Every other
        // date carries the UTC mark.
        const Date date = Date::ofTicks(static_cast<std::int64_t>(random() % LastMoment.ticks()), i % 2 == 0);
        const auto back = readIso(isoExact(date));
        ASSERT_TRUE(back) << isoExact(date);
        ASSERT_EQ(*back, date);
        ASSERT_EQ(back->isUtc(), date.isUtc());
    }
}

TEST(Date, ReadsWhatOthersWrite) {
    struct {
        const char* text;
        const char* exact;
    } const cases[] = {
        {"2024-03-05", "2024-03-05T00:00:00"},
        {"2024-03-05 14:07", "2024-03-05T14:07:00"},
        {"2024-03-05T14:07:09.123456789Z", "2024-03-05T14:07:09.1234567Z"},
        {"2024-03-01T01:00:00+02:00", "2024-02-29T23:00:00Z"},
        {"2024-12-31T23:00:00.5-0130", "2025-01-01T00:30:00.5Z"},
        {"2024-03-05T14:07:09+00", "2024-03-05T14:07:09Z"},
        {"0001-01-01T00:00:00+01:00", "0001-01-01T00:00:00Z"},
    };
    // Digits beyond the seventh are cut, not rounded. An offset is taken off to reach UTC: 01:00
    // at +02:00 is 23:00 of the day before, here 29 February. One that would lead before year 1
    // stops at the beginning.
    for (const auto& c : cases) {
        const auto date = readIso(c.text);
        ASSERT_TRUE(date) << c.text;
        EXPECT_EQ(isoExact(*date), c.exact);
    }
}

TEST(Date, RefusesWhatIsNoDate) {
    for (const char* text : {"",
                             "2024",
                             "2024-3-5",
                             "24-03-05",
                             "2023-02-29",
                             "0000-01-01",
                             "2024-13-01",
                             "2024-00-01",
                             "2024-03-00",
                             "2024-03-05Z",
                             "2024-03-05T",
                             "2024-03-05T14",
                             "2024-03-05T24:00:00",
                             "2024-03-05T14:60:00",
                             "2024-03-05T14:07:60",
                             "2024-03-05T14:07:09.",
                             "2024-03-05T14:07:09.Z",
                             "2024-03-05T14:07:09ZZ",
                             "2024-03-05T14:07:09+2",
                             "2024-03-05T14:07:09+24:00",
                             "2024-03-05T14:07:09+02:",
                             "2024-03-05T14:07:0x",
                             " 2024-03-05",
                             "2024-03-05 ",
                             "+024-03-05",
                             "2024-03-05T-1:00:00"})
        EXPECT_FALSE(readIso(text)) << text;
}

TEST(Clock, TellsTheTimeOfWhoeverSetIt) {
    Date time = Date::of(2024, 3, 5);
    // The clock reads time by reference, so changing the variable moves now(). setClock returns
    // the clock it replaces, which is put back at the end for the tests that follow.
    const Clock before = setClock([&time] { return time; });
    EXPECT_EQ(now(), time);
    // The date was set without the mark, so it is now() that adds it.
    EXPECT_TRUE(now().isUtc());
    time = time + Hour;
    EXPECT_EQ(now(), time);

    setClock({});
    EXPECT_THROW(now(), std::logic_error);

    setClock(before);
    EXPECT_GT(systemTime(), Date::of(2020, 1, 1));
}

} // namespace
