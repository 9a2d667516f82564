/*
 * Writes numbers, sizes and remaining times for the player. The current locale picks the
 * separators from a fixed table, and German gets some units of its own. Most countdowns cut their
 * span with Clock, which also starts the text with the icon if asked, and then choose what to show
 * by which units are above 0. Abbreviated numbers and whole units are cut off, while tenths are
 * rounded.
 */
#include "client/framework/localization/formatting.h"

#include "client/framework/localization/localizer.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Kesmar {

using Span = Base::TimeSpan;
using std::to_string;

// Numbers

std::string Formatting::CurrentCultureName() {
    const std::string& locale = UI::Localizer::Instance()->CurrentLocale();
    // The table of cultures knows English as en-US, whatever the localizer calls it.
    return locale == UI::Localizer::ENGLISH_LOCALE_ID ? "en-US" : locale;
}

const Formatting::Culture& Formatting::CurrentCultureInfo() {
    static constexpr std::string_view space = "\u00a0"; // that does not break
    static constexpr Culture cultures[] = {
        {"en-US", ",", "."},   {"ja-JP", ",", "."},   {"ko-KR", ",", "."},   {"zh-CN", ",", "."},
        {"zh-TW", ",", "."},   {"de-DE", ".", ","},   {"es-ES", ".", ","},   {"id-ID", ".", ","},
        {"it-IT", ".", ","},   {"nl-NL", ".", ","},   {"pt-BR", ".", ","},   {"tr-TR", ".", ","},
        {"fi-FI", space, ","}, {"fr-FR", space, ","}, {"pl-PL", space, ","}, {"ru-RU", space, ","},
        {"sv-SE", space, ","},
    };
    const auto found = std::ranges::find(cultures, CurrentCultureName(), &Culture::name);
    // A locale that is not listed gets the first entry, so English has to stay there. The table is
    // static, so callers may keep the reference.
    return found == std::end(cultures) ? cultures[0] : *found;
}

static bool IsGerman() { return Formatting::CurrentCultureName() == "de-DE"; }

static std::string Group(std::int64_t number, std::string_view separator) {
    std::string text = to_string(number);
    const std::size_t first = number < 0 ? 1 : 0;
    // Goes from the right, so the places still to come do not shift, however many bytes the
    // separator has. The minus sign is no digit: -123456 becomes -123,456 and not -,123,456.
    for (std::size_t at = text.size(); at > first + 3;) text.insert(at -= 3, separator);
    return text;
}

// As few digits as lead back to the same value.
template<class Real> static std::string Shortest(Real value) {
    // The fixed form has no exponent, which Tenths could not cut apart. Even the largest or
    // smallest double takes fewer than 400 characters this way.
    char digits[512];
    return {digits, std::to_chars(digits, std::end(digits), value, std::chars_format::fixed).ptr};
}

static std::string WithDecimal(std::string number, std::string_view decimal) {
    if (const std::size_t point = number.find('.'); point != number.npos) number.replace(point, 1, decimal);
    return number;
}

// Tenths of a number that is not below 0. Halves go up, judged by the digits that one would write.
template<class Real> static std::int64_t Tenths(Real value) {
    std::string digits = Shortest(value);
    const std::size_t point = std::min(digits.find('.'), digits.size());
    // Puts two digits behind the whole part, filling up with zeros and cutting the rest: 7 gives
    // 700, 59.95 gives 5995 and 1.249 gives 124. Adding 5 and dividing by 10 then makes 70, 600
    // and 12.
    digits = digits.substr(0, point) + (digits + "00").substr(std::min(point + 1, digits.size()), 2);
    const std::int64_t hundredths = std::stoll(digits);
    return (hundredths + 5) / 10;
}

std::string Formatting::FormatOneDecimal(float number) {
    const std::int64_t tenths = Tenths(number);
    return to_string(tenths / 10) + "." + to_string(tenths % 10);
}

std::string Formatting::FormatNumber(std::int64_t number) { return Group(number, CurrentCultureInfo().group); }
std::string Formatting::FormatScoreWithSpace(std::int64_t score) { return Group(score, " ") + ".00"; }

double Formatting::FloorRoundNumber(std::int64_t number, std::int64_t divisor, int decimals) {
    double scale = 1;
    // A smaller divisor keeps more digits: 12345 by 1000 with two decimals becomes 12345 / 10 =
    // 1234, and the scale of 100 makes it 12.34. The loop ends once the divisor is below 10, so
    // further decimals cannot bring it to 0.
    for (; decimals > 0 && divisor >= 10; --decimals) {
        divisor /= 10;
        scale *= 10;
    }
    return double(number / divisor) / scale;
}

std::string Formatting::AbbreviateNumber(std::int64_t number, int decimals, bool useShortThousands) {
    // Unsigned, because the lowest 64-bit number has no positive counterpart and negating it would
    // overflow.
    const std::uint64_t size = number < 0 ? 0 - std::uint64_t(number) : std::uint64_t(number);
    const auto write = [&](std::int64_t divisor, const char* unit) {
        // Cutting keeps 999999 with one decimal at 999.9k, where rounding would give 1000k. The
        // shortest form has no zeros at the end, so 12000 is 12k.
        return WithDecimal(Shortest(FloorRoundNumber(number, divisor, decimals)), CurrentCultureInfo().decimal) + unit;
    };
    if (size >= 1'000'000'000) return write(1'000'000'000, "B");
    if (size >= 1'000'000) return write(1'000'000, "M");
    // Four digits stay written out unless short thousands are wanted: 9999 is 9,999 in English, or
    // 9.99k with two decimals.
    if (size > (useShortThousands ? 999 : 9999)) return write(1000, "k");
    return FormatNumber(number);
}

std::string Formatting::FormatCardMultiplier(std::int64_t multiplier) {
    // Anything up to 100 reads 0 without a sign, so 80 does not become -20.
    return multiplier <= 100 ? "0" : "+" + to_string(multiplier - 100);
}

std::string Formatting::FormatPercentage(int percentage) {
    return to_string(percentage) + (IsGerman() ? "\u00a0%" : "%");
}

std::string Formatting::FormatDownloadSize(std::int64_t bytes) {
    if (bytes < 1024) return to_string(bytes) + " B";
    if (bytes < 1024 * 1024) return to_string(bytes / 1024) + " KB";
    // The exponent of -20 divides by 1024 * 1024, so 1572864 bytes are 1.5 MB. The smaller units
    // are cut to whole numbers instead: 1535 bytes are 1 KB.
    const std::int64_t tenths = Tenths(std::ldexp(float(bytes), -20));
    return to_string(tenths / 10) + std::string(CurrentCultureInfo().decimal) + to_string(tenths % 10) + " MB";
}

// Times

namespace {

// A time cut into units: capital letters count all of it, small ones what is left of the larger unit.
struct Clock {
    std::string text; // so far
    // For 93723 seconds D is 1, H 26, M 1562 and S 93723, while h is 2, m 2 and s 3.
    std::int64_t D, H, M, S, h, m, s;

    Clock(Span span, bool showIcon) : text(showIcon ? Formatting::CLOCK : "") {
        // Has to come before the units are taken: Two and the tests for above 0 count on none
        // being negative.
        span = std::max(span, Span());
        D = span.whole(Base::Day);
        H = span.whole(Base::Hour);
        M = span.whole(Base::Minute);
        S = span.whole(Base::Second);
        h = H % 24;
        m = M % 60;
        s = S % 60;
    }
};

std::string Two(std::int64_t number) { return (number < 10 ? "0" : "") + to_string(number); }

// Hours and seconds have the same letters in every language. An "m" is a metre in German.
std::string Days(std::int64_t number) { return to_string(number) + (IsGerman() ? "T" : "d"); }
std::string Minutes(const std::string& number) { return number + (IsGerman() ? "min" : "m"); }
std::string LoneMinutes(std::int64_t number, const char* englishUnit) {
    return to_string(number) + (IsGerman() ? "\u00a0min" : englishUnit);
}

} // namespace

std::string Formatting::FormatCountdown(Span span, bool showIcon) {
    const Clock t(span, showIcon);
    if (t.H > 0) return t.text + to_string(t.H) + ":" + Two(t.m) + ":" + Two(t.s);
    // The first unit is not padded, those behind it are: 65 seconds are 1:05.
    return t.text + to_string(t.M) + ":" + Two(t.s);
}

std::string Formatting::FormatCountdownShort(Span span, bool showIcon) {
    const Clock t(span, showIcon);
    if (t.H > 0) return t.text + to_string(t.H) + "h";
    return t.text + to_string(t.m) + ":" + Two(t.s);
}

std::string Formatting::FormatCountdownBooster(Span span, bool showIcon) {
    const Clock t(span, showIcon);
    // The inner call writes the icon itself, so the text of this clock must not go in front of it.
    return t.M > 0 ? FormatCountdown(span, showIcon) : t.text + to_string(t.s);
}

static std::string TournamentTime(Span span, bool showIcon, const char* space) {
    const Clock t(span, showIcon);
    if (t.H > 0) return t.text + to_string(t.H) + "h" + space + Minutes(Two(t.m));
    if (t.M > 0) return t.text + Minutes(to_string(t.m)) + space + Two(t.s) + "s";
    return t.text + to_string(t.s) + " s";
}
std::string Formatting::FormatCountdownTournamentTime(Span span, bool showIcon) {
    return TournamentTime(span, showIcon, "");
}
std::string Formatting::FormatCountdownTournamentTimeWithSpace(Span span, bool showIcon) {
    return TournamentTime(span, showIcon, " ");
}

std::string Formatting::FormatCountdown2Digits(Span span, bool showIcon, bool spaceBetweenUnits) {
    const Clock t(span, showIcon);
    const std::string space = spaceBetweenUnits ? " " : "";
    // Two days or more drop the hours, so this test has to come before the one for a single day,
    // which keeps them.
    if (t.D > 1) return t.text + to_string(t.D) + space + "days";
    if (t.D > 0) return t.text + Days(t.D) + space + to_string(t.h) + "h";
    if (t.M > 0 && t.H == 0) return t.text + to_string(t.m) + ":" + Two(t.s) + "s";
    // Here D is 0, and either H is above 0 or M is 0. What comes out is like 5h02m03s or 3s.
    return FormatCountdownHMS(span, showIcon, spaceBetweenUnits);
}

std::string Formatting::FormatCountdownHMS(Span span, bool showIcon, bool spaceBetweenUnits) {
    const Clock t(span, showIcon);
    const std::string space = spaceBetweenUnits ? " " : "";
    // Beside days the seconds are dropped; below a day they are shown.
    if (t.D > 0) return t.text + Days(t.D) + space + to_string(t.h) + "h" + space + Minutes(Two(t.m));
    if (t.H > 0) return t.text + to_string(t.H) + "h" + space + Minutes(Two(t.m)) + space + Two(t.s) + "s";
    if (t.M > 0) return t.text + Minutes(to_string(t.m)) + space + Two(t.s) + "s";
    return t.text + to_string(t.s) + "s";
}

std::string Formatting::FormatCountdownHMSMedium(Span span, bool showIcon) {
    const Clock t(span, showIcon);
    if (t.D > 0) return t.text + Days(t.D) + to_string(t.h) + "h";
    if (t.H > 0) return t.text + to_string(t.H) + "h" + Minutes(Two(t.m));
    return FormatCountdownHMS(span, showIcon);
}

std::string Formatting::FormatCountdownHMSShort(Span span, bool showIcon) {
    const Clock t(span, showIcon);
    // Only the largest unit is shown and the rest is cut: 119 minutes are 1h.
    if (t.H > 0) return t.text + to_string(t.H) + "h";
    if (t.M > 0) return t.text + LoneMinutes(t.m, "m");
    return t.text + to_string(t.s) + "s";
}

std::string Formatting::FormatCountdownDecimals(Span span) {
    span = std::max(span, Span());
    const auto write = [&](Span unit, const char* name) {
        // Fractions are needed here, which Clock does not keep. 90 minutes are 1.5 h, two hours
        // are 2 h and half a second is .5 s.
        const std::int64_t tenths = Tenths(span.in(unit));
        const std::string whole = tenths >= 10 ? to_string(tenths / 10) : "";
        return whole + (tenths % 10 ? "." + to_string(tenths % 10) : "") + name;
    };
    if (span >= Base::Hour) return write(Base::Hour, " h");
    if (span >= Base::Minute) return write(Base::Minute, " min");
    return write(Base::Second, " s");
}

std::string Formatting::FormatInitialCountdownHMS(Span span, bool showIcon) {
    Clock t(span, showIcon);
    if (t.H > 0) t.text += to_string(t.H) + "h";
    // Minutes with no other unit beside them get the longer name: 300 seconds are 5 min in
    // English, but 330 are 5m30s.
    const bool isAlone = t.H == 0 && t.s == 0;
    if (t.m > 0) t.text += isAlone ? LoneMinutes(t.m, " min") : Minutes(to_string(t.m));
    if (t.s > 0) t.text += to_string(t.s) + "s";
    return t.text;
}

// Marks

static void ReplaceAll(std::string& text, std::string_view what, std::string_view with) {
    // Going on behind the inserted text keeps a replacement from being replaced again. An empty
    // search text would match forever.
    for (std::size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size()) {
        text.replace(at, what.size(), with);
    }
}

std::string Formatting::FormatKeyWords(std::string_view text, std::string_view font, std::string_view material) {
    std::string result;
    std::size_t done = 0;
    // All before done is already in the result. In "Get [two] gems" the bracket is at 4, so open
    // becomes 5 and close 8; "Get " and the marked word are added, and done moves to 9.
    for (std::size_t open = text.find('['); open != text.npos; open = text.find('[', open)) {
        const std::size_t close = text.find(']', ++open);
        // Without a closing bracket the rest is copied unmarked after the loop.
        if (close == text.npos) break;
        // As done stays, the empty pair is copied along with the text that follows.
        if (close == open) continue; // no word between them
        result += text.substr(done, open - 1 - done);
        result += "<font=\"";
        (result += font) += "\" material=\"";
        (result += material) += "\">";
        (result += text.substr(open, close - open)) += "</font>";
        done = open = close + 1;
    }
    result += text.substr(done);
    ReplaceAll(result, "[[", "[");
    ReplaceAll(result, "]]", "]");
    return result;
}

} // namespace Kesmar
