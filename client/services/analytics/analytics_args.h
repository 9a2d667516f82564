#pragma once

#include "base/fields.h"
#include "base/text.h"
#include "client/services/analytics/analytics.h"

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace Dunmere {

// The parameters of one event, as texts, in the order in which their keys came first.
class Analytics::Args {
public:
    // A key that is there already keeps its place and gets the new value.
    template<class T> void Add(std::string_view key, const T& value) {
        if constexpr (std::is_same_v<T, bool>) {
            Set(key, value ? "True" : "False");
        } else if constexpr (std::is_enum_v<T>) {
            const std::string_view name = Base::enumName(value);
            Set(key, name.empty() ? Base::toText(std::int64_t(value)) : std::string(name));
        } else if constexpr (Base::Number<T>) {
            Set(key, Base::toText(value));
        } else {
            Set(key, std::string(value));
        }
    }
    template<class T> void Add(std::string_view key, const std::optional<T>& value) {
        if (value) Add(key, *value);
    }
    void AddFixed(std::string_view key, float value, int decimals);

    std::optional<int> Integer(std::string_view key) const;
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

private:
    void Set(std::string_view key, std::string value);

    std::vector<std::pair<std::string, std::string>> m_entries;
};

} // namespace Dunmere
