/*
 * Reads a value that can hold one of several kinds, and keeps such values by name in a table. Each
 * conversion looks at the kind that is held and either answers, falls back to an empty result or
 * throws through `Refuse`. `ToText` has an answer for every kind, which lets `Refuse` quote
 * whatever was held.
 */
#include "client/framework/support/value.h"

#include "base/text.h"

#include <algorithm>

namespace Kesmar {

void Value::Refuse(std::string_view wanted) const {
    throw InvalidCast("The value \"" + ToText() + "\" is no " + std::string(wanted));
}

// Flags, texts and enumerators are refused, not converted. Large integers lose digits in a float:
// 16777217 becomes 16777216.
float Value::ToNumber() const {
    if (const auto* number = std::get_if<std::int32_t>(&m_held)) return float(*number);
    if (const auto* number = std::get_if<std::int64_t>(&m_held)) return float(*number);
    if (const auto* number = std::get_if<float>(&m_held)) return *number;
    Refuse("number");
}

// Nothing counts as false, and a text must be "True" or "False" in any case, so "1" is refused
// although the number 1 is true. Kinds that are neither flag, text nor number are refused by
// `ToNumber`.
bool Value::ToFlag() const {
    if (IsNone()) return false;
    if (const bool* flag = std::get_if<bool>(&m_held)) return *flag;
    if (const auto* text = std::get_if<std::string>(&m_held)) {
        if (Base::equalIgnoringCase(*text, "True")) return true;
        if (Base::equalIgnoringCase(*text, "False")) return false;
        Refuse("flag");
    }
    return ToNumber() != 0;
}

// Gives null for another kind as well, so a caller cannot tell that from a null object held.
Engine::Ref<Engine::Object> Value::ToObject() const {
    const auto* object = std::get_if<Engine::Ref<Engine::Object>>(&m_held);
    return object ? *object : nullptr;
}

std::string Value::ToText() const {
    return std::visit(
        []<class T>(const T& held) -> std::string {
            const auto list = [](std::initializer_list<float> numbers) {
                std::string text;
                // The text is empty only before the first number, which therefore gets the bracket
                // and the later ones a comma.
                for (const float number : numbers) text += (text.empty() ? "(" : ", ") + Base::toText(number);
                return text + ")";
            };
            if constexpr (std::is_same_v<T, std::string>) {
                return held;
            } else if constexpr (std::is_same_v<T, bool>) {
                return held ? "True" : "False";
            } else if constexpr (std::is_arithmetic_v<T>) {
                return Base::toText(held);
            } else if constexpr (std::is_same_v<T, Enumerator>) {
                const std::string_view name = held.names().name(held.value);
                // A number that the enumeration has no name for is written as digits.
                return name.empty() ? std::to_string(held.value) : std::string(name);
            } else if constexpr (std::is_same_v<T, Engine::Colour>) {
                return list({held.r, held.g, held.b, held.a});
            } else if constexpr (std::is_same_v<T, Engine::Vector2>) {
                return list({held.x, held.y});
            } else if constexpr (std::is_same_v<T, Engine::Vector3>) {
                return list({held.x, held.y, held.z});
            } else if constexpr (std::is_same_v<T, Base::TimeSpan>) {
                return Base::toText(held.in(Base::Second)) + " s";
            } else if constexpr (std::is_same_v<T, Engine::Ref<Engine::Object>>) {
                return held ? held->name() : "";
            } else {
                return ""; // nothing, a record or an action
            }
        },
        m_held);
}

// Nothing held means nothing to do, but any other kind that is no action throws.
void Value::Run(const Value& first, const Value& second) const {
    if (IsNone()) return;
    const auto* action = std::get_if<Action>(&m_held);
    if (!action) Refuse("action");
    const Action now = *action; // it may replace this value
    now(first, second);
}

// Adds an empty value at the end when the name is new, so even a mere look leaves an entry; `Find`
// looks without adding. The search comes first, so a name is not entered twice here.
Value& ContentTable::operator[](std::string_view name) {
    const auto found =
        std::find_if(m_entries.begin(), m_entries.end(), [&](const Entry& entry) { return entry.first == name; });
    return found != m_entries.end() ? found->second : m_entries.emplace_back(std::string(name), Value()).second;
}

const Value* ContentTable::Find(std::string_view name) const {
    const auto found =
        std::find_if(m_entries.begin(), m_entries.end(), [&](const Entry& entry) { return entry.first == name; });
    return found != m_entries.end() ? &found->second : nullptr;
}

} // namespace Kesmar
