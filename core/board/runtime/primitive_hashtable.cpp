/*
 * Keeps settings as text and converts them at the moment they are read. The typed readers go
 * through GetString, so a missing key throws for them too, while text that does not parse falls
 * back to a default. The setters write text that the matching readers understand.
 */
#include "core/board/runtime/primitive_hashtable.h"

#include "base/text.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/portable_compatibility.h"

namespace Core::GameShared {

const std::string& PrimitiveHashtable::GetString(std::string_view key) const {
    const auto found = m_values.find(key);
    if (found == m_values.end()) throw Exception("Key not found:" + std::string(key));
    return found->second;
}

int32_t PrimitiveHashtable::GetInt(std::string_view key) const {
    return PortableCompatibility::TryParseInt(GetString(key)).value_or(DefaultInt);
}

int32_t PrimitiveHashtable::GetCount(std::string_view key) const {
    // Text that does not parse arrives here as -1, which lies inside the limits and passes
    // unchanged.
    return PortableCompatibility::Clamp(GetInt(key), -MaxCount, MaxCount);
}

int32_t PrimitiveHashtable::GetSteps(std::string_view key) const {
    return PortableCompatibility::Clamp(GetInt(key), -MaxSteps, MaxSteps);
}

float PrimitiveHashtable::GetFloat(std::string_view key) const {
    const std::string_view text = GetString(key);
    const size_t separator = text.find_first_of(",.");
    if (separator == std::string_view::npos) return DefaultFloat;
    const std::string_view rest = text.substr(separator + 1);
    // Digits after a second separator are dropped: "1.25.7" reads as 1.25.
    const std::string_view decimals = rest.substr(0, rest.find_first_of(",."));

    const auto whole = PortableCompatibility::TryParseInt(text.substr(0, separator));
    const auto fraction = PortableCompatibility::TryParseInt(decimals);
    if (!whole || !fraction) return DefaultFloat;

    double scale = 1.0;
    // The scale follows the number of characters, so leading zeros keep their weight: "2.05" gives
    // 5 * 0.01 + 2.
    for (size_t i = 0; i < decimals.size(); ++i) scale *= 10.0;
    const float unit = static_cast<float>(1.0 / scale);
    const float part = static_cast<float>(*fraction) * unit;
    return part + static_cast<float>(*whole);
}

bool PrimitiveHashtable::GetBool(std::string_view key) const {
    // Any other text, "1" and "yes" included, reads as false and is no error.
    return Base::equalIgnoringCase(PortableCompatibility::Trimmed(GetString(key)), "true");
}

void PrimitiveHashtable::SetString(std::string_view key, std::string_view value) {
    m_values.insert_or_assign(std::string(key), std::string(value));
}

void PrimitiveHashtable::SetInt(std::string_view key, int32_t value) { SetString(key, std::to_string(value)); }

void PrimitiveHashtable::SetBool(std::string_view key, bool value) { SetString(key, value ? "True" : "False"); }

} // namespace Core::GameShared
