#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

namespace Base {

// UTF-8 and code points. What is no valid UTF-8 or no code point becomes U+FFFD.
std::u32string codePoints(std::string_view text);
std::string utf8(std::u32string_view codePoints);

// Case of A to Z only; every other character stays as it is.
std::string lower(std::string_view text);
std::string upper(std::string_view text);
bool equalIgnoringCase(std::string_view a, std::string_view b);

// Integers of every width, float and double. Flags and characters are no numbers here.
template<class T>
concept Number = std::is_arithmetic_v<T> && !std::same_as<T, bool> && !std::same_as<T, char>;

// The number as text, the same in every locale. Floats have as few digits as lead back to the same value.
template<Number T> std::string toText(T number);

// The whole text as a number; none when it is anything else, does not fit the type or is not finite.
template<Number T> std::optional<T> toNumber(std::string_view text);

} // namespace Base
