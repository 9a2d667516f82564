#pragma once

#include "base/describe.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace Core::GameShared {

// One setting of a component as configurations write it.
struct KeyValue {
    std::string key;
    std::string value;
};
BOOST_DESCRIBE_STRUCT(KeyValue, (), (key, value))

// The settings of a component: texts by key, read as what the component needs. Reading a key that is not there
// throws; a text that cannot be read as asked gives the default.
class PrimitiveHashtable {
public:
    static constexpr int32_t DefaultInt = -1;
    static constexpr float DefaultFloat = 0.0F;
    static constexpr bool DefaultBool = false;

    using Values = std::map<std::string, std::string, std::less<>>;

    void SetValues(Values values) { m_values = std::move(values); }

    bool Has(std::string_view key) const { return m_values.contains(key); }

    const std::string& GetString(std::string_view key) const;
    int32_t GetInt(std::string_view key) const;
    // For distances and amounts, which get added and multiplied: no further from 0 than MaxCount.
    static constexpr int32_t MaxCount = 9999;
    int32_t GetCount(std::string_view key) const;
    // For the delays of boosters: short enough that several in a row still let their chain end.
    static constexpr int32_t MaxSteps = 999;
    int32_t GetSteps(std::string_view key) const;
    // Needs a decimal point or comma: "7" gives the default. The fraction is added to a negative number too:
    // "-1.5" gives -0.5. Settings are balanced on that.
    float GetFloat(std::string_view key) const;
    bool GetBool(std::string_view key) const;

    void SetString(std::string_view key, std::string_view value);
    void SetInt(std::string_view key, int32_t value);
    void SetBool(std::string_view key, bool value);

private:
    Values m_values;
};

} // namespace Core::GameShared
