/*
 * Reads 32-bit decimal numbers without regard to locale. TryParseInt does the work and reports
 * failure as an empty result, which ParseExisting turns into an exception for the other two
 * parsers.
 */
#include "core/board/portable_compatibility.h"

#include "core/board/debug_util.h"

#include <charconv>
#include <string>

namespace Core::GameShared {

std::string_view PortableCompatibility::Trimmed(std::string_view text) {
    constexpr std::string_view WhiteSpace = " \t\n\v\f\r";
    const size_t first = text.find_first_not_of(WhiteSpace);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(WhiteSpace) - first + 1);
}

std::optional<int32_t> PortableCompatibility::TryParseInt(std::string_view text) {
    std::string_view digits = Trimmed(text);
    if (digits.starts_with('+')) {
        digits.remove_prefix(1);
        // from_chars reads a minus by itself, so without this test "+-5" would pass as -5.
        if (digits.starts_with('-')) return std::nullopt;
    }
    int32_t value = 0;
    const char* end = digits.data() + digits.size();
    const auto [stopped, error] = std::from_chars(digits.data(), end, value);
    // Text left over, as in "12a", is refused just like a number out of range.
    if (error != std::errc{} || stopped != end) return std::nullopt;
    return value;
}

namespace {

int32_t ParseExisting(std::string_view text) {
    const std::optional<int32_t> value = PortableCompatibility::TryParseInt(text);
    if (!value) throw Exception("Not a 32-bit number: '" + std::string(text) + "'");
    return *value;
}

} // namespace

// Only truly empty text gives 0; a single blank throws.
int32_t PortableCompatibility::ParseInt(std::string_view text) { return text.empty() ? 0 : ParseExisting(text); }

GenericList<int32_t> PortableCompatibility::ParseInts(std::string_view text) {
    GenericList<int32_t> values;
    while (true) {
        const size_t comma = text.find(',');
        // Without a comma this takes the rest of the text. An empty piece throws, so "1,,2", "1,"
        // and "" all fail.
        values.Add(ParseExisting(text.substr(0, comma)));
        if (comma == std::string_view::npos) return values;
        text.remove_prefix(comma + 1);
    }
}

} // namespace Core::GameShared
