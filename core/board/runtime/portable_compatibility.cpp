/*
 * Reads numbers and enumeration values from text, and converts between dates and counts of time.
 * Number parsing all runs through TryParseInt, which reports failure as none; ParseExisting turns
 * that into an exception for ParseInt and ParseInts, while FindEnumerator throws its own.
 */
#include "core/board/runtime/portable_compatibility.h"

#include "base/text.h"
#include "core/board/runtime/debug_util.h"

#include <limits>
#include <string>

namespace Core::GameShared {

namespace {

int32_t ParseExisting(std::string_view text) {
    const std::optional<int32_t> value = PortableCompatibility::TryParseInt(text);
    if (!value) throw Exception("Not a 32-bit number: '" + std::string(text) + "'");
    return *value;
}

} // namespace

std::string_view PortableCompatibility::Trimmed(std::string_view text) {
    // A fixed set, so the locale has no say in what is trimmed.
    constexpr std::string_view WhiteSpace = " \t\n\v\f\r";
    const size_t first = text.find_first_not_of(WhiteSpace);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(WhiteSpace) - first + 1);
}

std::optional<int32_t> PortableCompatibility::TryParseInt(std::string_view text) {
    std::string_view number = Trimmed(text);
    // "+-5" keeps its plus, as dropping it would leave a valid -5.
    if (number.starts_with('+') && !number.starts_with("+-")) number.remove_prefix(1);
    return Base::toNumber<int32_t>(number);
}

// Only text of length 0 gives 0; blanks alone go on to ParseExisting and throw.
int32_t PortableCompatibility::ParseInt(std::string_view text) { return text.empty() ? 0 : ParseExisting(text); }

GenericList<int32_t> PortableCompatibility::ParseInts(std::string_view text) {
    GenericList<int32_t> values;
    while (true) {
        const size_t comma = text.find(',');
        // Without a comma this takes the whole rest. Empty text or a trailing comma, as in "1,2,",
        // leaves an empty piece, which throws.
        values.Add(ParseExisting(text.substr(0, comma)));
        if (comma == std::string_view::npos) return values;
        text.remove_prefix(comma + 1);
    }
}

int64_t PortableCompatibility::FindEnumerator(const Base::Enumeration& enumeration, std::string_view text) {
    if (const auto named = enumeration.value(text)) return *named;
    const auto number = TryParseInt(text);
    // A number counts only if some enumerator has it, so no unnamed value gets through.
    if (number && !enumeration.name(*number).empty()) return *number;
    throw Exception("No value has the name '" + std::string(text) + "'");
}

Base::Date PortableCompatibility::DateTimeFromTimeStamp(int64_t milliseconds) {
    return Base::Epoch + milliseconds * Base::Millisecond;
}

int64_t PortableCompatibility::TimeStampFromDateTime(Base::Date date) {
    return (date - Base::Epoch).whole(Base::Millisecond);
}

Base::Date PortableCompatibility::TimeTruncatedToDay(Base::Date date) {
    return Base::Date::ofTicks(date.midnight().ticks());
}

int32_t PortableCompatibility::TimeDifferenceSeconds(Base::Date from, Base::Date to) {
    using Limits = std::numeric_limits<int32_t>;
    const int64_t seconds = (to - from).whole(Base::Second);
    // Clamped before narrowing, since 32 bits of seconds reach only about 68 years either way.
    return static_cast<int32_t>(std::clamp<int64_t>(seconds, Limits::min(), Limits::max()));
}

int32_t PortableCompatibility::TimeDifferenceMinutes(Base::Date from, Base::Date to) {
    // Rounds toward zero: 119 seconds are 1 minute, -119 are -1.
    return TimeDifferenceSeconds(from, to) / 60;
}

} // namespace Core::GameShared
