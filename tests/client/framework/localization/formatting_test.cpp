/*
 * Compares formatted numbers, sizes, times, key words, digests and dates with the exact text they
 * should give. Most cases are tables of a result and its expected text, passed to expect() of the
 * fixture. The formatters follow the current locale, so the order within a test counts: the number
 * test checks the starting locale first and then switches to German. The last checks are about
 * text components that change to the system font.
 */
#include "client/framework/localization/formatting.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/localization/system_font.h"
#include "client/framework/support/date_time_utils.h"
#include "client/framework/support/string_utils.h"
#include "client/support/small_components.h"
#include "client/type_table.h"
#include "engine/device/device.h"
#include "engine/text/text.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using F = Formatting;
using Base::Day;
using Base::Hour;
using Base::Minute;
using Base::Second;

namespace {
struct Formats : ::testing::Test {
    Engine::TestApp app{{.types = {&frameworkTypes}}};
    // The texts are formatted while the caller builds the list, so a locale has to be set before
    // the call.
    void expect(std::vector<std::pair<std::string, const char*>> cases) {
        for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
    }
};
} // namespace

TEST_F(Formats, OfNumbersFollowTheLanguage) {
    // Abbreviated numbers are cut, not rounded: 999999 stays 999.99k and does not become 1,000k.
    // They start at 10000, or at 1000 with the third argument. The smallest 64-bit number is there
    // because its positive counterpart does not fit the type. Nine decimals for 12345 add no
    // zeros. Sizes step by 1024, so 1048575, one byte below 1024 * 1024, is still 1023 KB. A card
    // multiplier shows what it has above 100.
    expect({{F::FormatNumber(-1234567), "-1,234,567"},
            {F::FormatNumber(999), "999"},
            {F::AbbreviateNumber(9999, 2), "9,999"},
            {F::AbbreviateNumber(10000, 2), "10k"},
            {F::AbbreviateNumber(1000, 2, true), "1k"},
            {F::AbbreviateNumber(999999, 2), "999.99k"},
            {F::AbbreviateNumber(-12345, 2), "-12.34k"},
            {F::AbbreviateNumber(1999999, 2), "1.99M"},
            {F::AbbreviateNumber(std::numeric_limits<std::int64_t>::min(), 2), "-9223372036.85B"},
            {F::AbbreviateNumber(12345, 9), "12.345k"},
            {F::FormatDownloadSize(1023), "1023 B"},
            {F::FormatDownloadSize(1048575), "1023 KB"},
            {F::FormatDownloadSize(1048576), "1.0 MB"},
            {F::FormatCardMultiplier(100), "0"},
            {F::FormatCardMultiplier(150), "+50"},
            {F::FormatScoreWithSpace(1234567), "1 234 567.00"}});

    UI::Localizer::Instance()->SetLocale("de-DE");
    expect({{F::FormatNumber(12345), "12.345"},
            {F::AbbreviateNumber(12345, 2), "12,34k"},
            {F::FormatDownloadSize(1600000), "1,5 MB"},
            {F::FormatCountdownHMS(Day + 2 * Hour, false, true), "1T 2h 00min"},
            {F::FormatInitialCountdownHMS(30 * Minute), "30\u00a0min"},
            {F::FormatCountdownHMSShort(30 * Minute), "30\u00a0min"},
            {F::FormatInitialCountdownHMS(90 * Minute), "1h30min"},
            {F::FormatPercentage(20), "20\u00a0%"}});
    EXPECT_EQ(F::CurrentCultureName(), "de-DE");
}

TEST_F(Formats, OfTimesChangeWithTheirLength) {
    using Form = std::string (*)(Base::TimeSpan);
    // Chosen on both sides of a minute, an hour and a day, where the forms change their units. The
    // last is negative, as for a countdown that has already run out.
    const Base::TimeSpan spans[] = {59 * Second,        61 * Second,
                                    Hour - Second,      Hour + 2 * Minute + 3 * Second,
                                    Day - Second,       Day + 2 * Hour + 5 * Minute,
                                    3 * Day + 4 * Hour, -5 * Second};
    // Text i of a row belongs to spans[i]. The lambdas fill in the further arguments, so that all
    // forms fit one function pointer type. The forms differ in how they shorten: for a second less
    // than a day FormatCountdownHMSShort cuts to 23h, while FormatCountdownDecimals rounds to 24
    // h; 26 hours and 5 minutes are 26.08 hours and give 26.1 h.
    const std::pair<Form, std::vector<const char*>> cases[] = {
        {[](auto t) { return F::FormatCountdown(t); },
         {"0:59", "1:01", "59:59", "1:02:03", "23:59:59", "26:05:00", "76:00:00", "0:00"}},
        {[](auto t) { return F::FormatCountdownShort(t); },
         {"0:59", "1:01", "59:59", "1h", "23h", "26h", "76h", "0:00"}},
        {[](auto t) { return F::FormatCountdownBooster(t); },
         {"59", "1:01", "59:59", "1:02:03", "23:59:59", "26:05:00", "76:00:00", "0"}},
        {[](auto t) { return F::FormatCountdownTournamentTimeWithSpace(t); },
         {"59 s", "1m 01s", "59m 59s", "1h 02m", "23h 59m", "26h 05m", "76h 00m", "0 s"}},
        {[](auto t) { return F::FormatCountdown2Digits(t, false, true); },
         {"59s", "1:01s", "59:59s", "1h 02m 03s", "23h 59m 59s", "1d 2h", "3 days", "0s"}},
        {[](auto t) { return F::FormatCountdownHMS(t, false, true); },
         {"59s", "1m 01s", "59m 59s", "1h 02m 03s", "23h 59m 59s", "1d 2h 05m", "3d 4h 00m", "0s"}},
        {[](auto t) { return F::FormatCountdownHMSMedium(t); },
         {"59s", "1m01s", "59m59s", "1h02m", "23h59m", "1d2h", "3d4h", "0s"}},
        {[](auto t) { return F::FormatCountdownHMSShort(t); }, {"59s", "1m", "59m", "1h", "23h", "26h", "76h", "0s"}},
        {[](auto t) { return F::FormatCountdownDecimals(t); },
         {"59 s", "1 min", "60 min", "1 h", "24 h", "26.1 h", "76 h", " s"}},
    };
    for (const auto& [form, texts] : cases) {
        // The row sets the bound, so it needs one text for each span to cover them all, and no
        // more than that.
        for (std::size_t i = 0; i < texts.size(); ++i) EXPECT_EQ(form(spans[i]), texts[i]);
    }
    // FormatDuration takes seconds and leaves out parts that are zero: 3605 is 1h5s without
    // minutes. A single unit is written longer, as in 5 min. The integer overload of
    // FormatCountdownHMS takes minutes instead, so 61 gives 1h01m00s; the cast selects it.
    expect({{F::FormatDuration(3605), "1h5s"},
            {F::FormatDuration(300), "5 min"},
            {F::FormatDuration(303), "5m3s"},
            {F::FormatDuration(9000), "2h30m"},
            {F::FormatDuration(0, true), F::CLOCK.data()},
            {F::FormatCountdownHMS(std::int64_t(61), true), "<sprite=\"sdf_ui\" name=\"clock\">1h01m00s"}});
}

TEST_F(Formats, MarkKeyWords) {
    const auto mark = [](const char* text) { return F::FormatKeyWords(text, "f", "m"); };
    // A mark ends at the first closing bracket: in [[a]] the marked part is "[a" and one bracket
    // is left over behind it. Empty brackets and one that is never closed stay as they are.
    expect({{mark("plain"), "plain"},
            {mark("[a] b[c]"), "<font=\"f\" material=\"m\">a</font> b<font=\"f\" material=\"m\">c</font>"},
            {mark("x [[a]] y"), "x <font=\"f\" material=\"m\">[a</font>] y"},
            {mark("[] [open"), "[] [open"}});
}

TEST_F(Formats, DigestsAndDates) {
    // A line break at the end begins another line, even if that is empty.
    EXPECT_EQ(StringUtils::CountLines("a\n"), 2);
    EXPECT_EQ(StringUtils::MD5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(StringUtils::SHA256("").substr(0, 8), "e3b0c442");
    EXPECT_EQ(DateTimeUtils::ToDateString(DateTimeUtils::FromMillisSinceEpoch(Day.whole(Base::Millisecond))),
              "1970-01-02");
    // 15'000 ticks are 1.5 ms and give 2, while 5'000 are 0.5 ms and give 0: halves go to the even
    // number.
    EXPECT_EQ(DateTimeUtils::ToMillisSinceEpoch(Base::Epoch + Base::TimeSpan(15'000)), 2);
    EXPECT_EQ(DateTimeUtils::ToMillisSinceEpoch(Base::Epoch + Base::TimeSpan(5'000)), 0);

    const auto text = Engine::make<Engine::UiRect>("text")->add<FallbackFontText>();
    // Kept for comparison, because the component overwrites the font in its style. The Polish
    // letters stay in this font, the Cyrillic ones need the system font, and the next Latin text
    // must bring the first font back.
    const auto own = text->style().font;
    text->setText("Łódź");
    EXPECT_EQ(text->style().font, own);
    text->setText("Привет");
    EXPECT_EQ(text->style().font, Engine::Font::ofSystem());
    text->setText("Hello");
    EXPECT_EQ(text->style().font, own);
}

TEST(SystemFonts, ReplaceTheFontOfTheirText) {
    const SmallComponents small;
    // No text is set in this test, so the system font has to be there as soon as the components
    // are built.
    EXPECT_EQ(small.at("Log")->get<Engine::Text>()->style().font, Engine::Font::ofSystem());
}
