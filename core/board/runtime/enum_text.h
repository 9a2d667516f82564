#pragma once

#include "base/fields.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

// The name of a value as messages show it; a value without a name shows as its number.
template<class E> std::string EnumText(E value) {
    const std::string_view name = Base::enumName(value);
    return name.empty() ? std::to_string(static_cast<int64_t>(value)) : std::string(name);
}

} // namespace Core::GameShared
