#pragma once

#include "engine/objects/object.h"

#include <cstdint>
#include <string>
#include <type_traits>
#include <variant>
#include <vector>

namespace Engine {

// What a described function is called with: nothing, a flag, a number or a text.
using Argument = std::variant<std::monostate, bool, std::int64_t, double, std::string>;

template<class T> Argument toArgument(const T& value) {
    if constexpr (std::is_same_v<T, bool>) {
        return value;
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
        return std::int64_t(value);
    } else if constexpr (std::is_floating_point_v<T>) {
        return double(value);
    } else if constexpr (std::is_convertible_v<const T&, std::string>) {
        return std::string(value);
    } else {
        return {};
    }
}

// Calls the described function of that name, or says that there is none. A scene object stands for the first of its
// components that has it. The argument is converted to what the
// function takes, and left out if it takes nothing.
bool call(Ref<Object> object, std::string_view function, const Argument& argument = {});

// Calls that a file stores in an event.
class StoredCalls {
public:
    struct Call {
        Ref<Object> target;
        std::string call;
        Argument argument; // in place of what the event brings
    };
    std::vector<Call> calls;

    void run() const { run(Argument()); }
    template<class First, class... Rest> void run(const First& first, const Rest&...) const {
        if (!calls.empty()) run(toArgument(first));
    }
    void run(const Argument& brought) const;
};

} // namespace Engine
