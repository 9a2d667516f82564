#pragma once

#include "base/text.h"
#include "engine/interface/text_input.h"

#include <stdexcept>

namespace Dunmere {

// What a developer has typed, without blanks around it. None when that is no number.
template<class T> std::optional<T> TryTypedNumber(Engine::Ref<Engine::TextInput> input) {
    const std::string& text = input->text();
    const auto first = text.find_first_not_of(' ');
    if (first == std::string::npos) return std::nullopt;
    return Base::toNumber<T>(text.substr(first, text.find_last_not_of(' ') + 1 - first));
}

template<class T = std::int32_t> T TypedNumber(Engine::Ref<Engine::TextInput> input) {
    if (const auto number = TryTypedNumber<T>(input)) return *number;
    throw std::invalid_argument("\"" + input->text() + "\" is no number, or too large");
}

inline void ShowNumber(Engine::Ref<Engine::TextInput> input, std::int64_t number) {
    input->setTextQuietly(Base::toText(number));
}

} // namespace Dunmere
