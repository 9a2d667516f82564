/*
 * Keeps an event's parameters by a linear search over the stored pairs, so that each key occurs
 * once.
 */
#include "client/services/analytics/analytics_args.h"

#include <charconv>
#include <iterator>

namespace Dunmere {

void Analytics::Args::Set(std::string_view key, std::string value) {
    for (auto& [known, text] : m_entries) {
        if (known != key) continue;
        text = std::move(value);
        return;
    }
    m_entries.emplace_back(key, std::move(value));
}

void Analytics::Args::AddFixed(std::string_view key, float value, int decimals) {
    char text[64]; // the largest float has 39 digits
    // to_chars writes no terminating zero, so the text must end at the returned pointer. Decimals
    // add to the digits in the buffer.
    Set(key, {text, std::to_chars(text, std::end(text), value, std::chars_format::fixed, decimals).ptr});
}

std::optional<int> Analytics::Args::Integer(std::string_view key) const {
    for (const auto& [known, text] : m_entries) {
        if (known == key) return Base::toNumber<int>(text);
    }
    return std::nullopt;
}

} // namespace Dunmere
