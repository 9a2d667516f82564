/*
 * Collects the names an enumeration allows, looks a field up in a list of names, and tests a text
 * against a pattern.
 */
#include "client/framework/support/field_markers.h"

#include <algorithm>
#include <regex>

namespace Kesmar {

EnumStringAttribute::EnumStringAttribute(const Base::Enumeration& enumeration) {
    for (const auto& entry : enumeration.entries()) m_values.emplace_back(entry.name);
}

bool Data::IncludedFieldsAttribute::IsFieldIncluded(std::string_view fieldName) const {
    return std::find(m_fieldNames.begin(), m_fieldNames.end(), fieldName) != m_fieldNames.end();
}

} // namespace Kesmar

namespace Dunmere {

// An empty set means that the value passed. With the pattern "^[a-z]+$" the value "Ab1" gives one
// message, which quotes the field, the value, the help text and the pattern.
RegexAttribute::Messages RegexAttribute::ValidateRegex(const std::string& value, std::string_view field) const {
    constexpr std::size_t LongestValue = 4096; // a longer one could exhaust the stack
    // The size comes first, so that no regex is built or run for an overlong value; such a value
    // is reported like a mismatch.
    if (value.size() <= LongestValue && std::regex_search(value, std::regex(pattern))) return {};
    return {"[" + std::string(field) + "] field has value as [" + value + "]. " + helpMessage + ".Pattern should be " +
            pattern};
}

} // namespace Dunmere
