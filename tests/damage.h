#pragma once

#include <iterator>
#include <random>
#include <string>

// What a bad line or a lying peer makes of a JSON text: often still JSON, but with another value somewhere.
inline std::string DamagedJson(std::string text, std::mt19937& random) {
    static const char* const values[] = {
        "null", "-1",     "0",    "2147483647",        "-9223372036854775808",          "1e400",       "true", "[]",
        "{}",   "[null]", "\"\"", "\"../../escaped\"", "\"'; DROP TABLE players; --\"", "\"a\\r\\nb\""};
    const auto below = [&](std::size_t end) { return std::size_t(random() % end); };
    if (text.empty()) return values[below(std::size(values))];
    const std::size_t at = below(text.size());
    const std::size_t value = text.find("\":", at);
    switch (below(value == text.npos ? 3 : 8)) {
    case 0:
        return text.substr(0, at);
    case 1:
        text[at] = char(random());
        return text;
    case 2:
        return values[below(std::size(values))];
    default: // the old value becomes that of a member which nobody knows
        return text.insert(value + 2, std::string(values[below(std::size(values))]) + ",\"x\":");
    }
}
