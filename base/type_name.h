#pragma once

#include <array>
#include <string_view>

namespace Base {

// The full name of a type with dots: "Kesmar.UI.Popup". The type need not be complete.
template<class T> constexpr std::string_view typeName();

// Its last part: "Popup".
template<class T> constexpr std::string_view shortTypeName();

namespace TypeNames {

template<class T> constexpr std::string_view spelled() {
    constexpr std::string_view text = __PRETTY_FUNCTION__; // "... [with T = A::B; ...]", or "... [T = A::B]"
    constexpr std::size_t begin = text.find("T = ") + 4;
    return text.substr(begin, text.find_first_of(";]", begin) - begin);
}

template<class T> inline constexpr auto dotted = [] {
    std::pair<std::array<char, spelled<T>().size()>, std::size_t> name{};
    for (const char character : spelled<T>()) {
        if (character == ':' && name.second > 0 && name.first[name.second - 1] == ':') {
            name.first[name.second - 1] = '.';
        } else {
            name.first[name.second++] = character;
        }
    }
    return name;
}();

} // namespace TypeNames

template<class T> constexpr std::string_view typeName() {
    return {TypeNames::dotted<T>.first.data(), TypeNames::dotted<T>.second};
}

template<class T> constexpr std::string_view shortTypeName() {
    const std::string_view name = typeName<T>();
    const std::size_t dot = name.substr(0, name.find('<')).rfind('.');
    return name.substr(dot == name.npos ? 0 : dot + 1);
}

} // namespace Base
