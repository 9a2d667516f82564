#pragma once

#include "core/board/generic_list.h"

#include <cstdint>
#include <optional>
#include <string_view>

namespace Core::GameShared {

// Parsing and arithmetic that give the same result on every platform and in every locale.
class PortableCompatibility {
public:
    // A decimal number with an optional sign and white space around it; 0 when the text was left out, so is empty.
    // Anything else throws.
    static int32_t ParseInt(std::string_view text);
    // The same without the exceptions: none when there is no number, so also for the empty text.
    static std::optional<int32_t> TryParseInt(std::string_view text);
    // Numbers between commas, none of them left out.
    static GenericList<int32_t> ParseInts(std::string_view text);
    static std::string_view Trimmed(std::string_view text);

    // For floats these differ from the standard's in which one a not-a-number loses to.
    template<class T> static constexpr T Min(T a, T b) { return a <= b ? a : b; }
    template<class T> static constexpr T Max(T a, T b) { return a >= b ? a : b; }
    // The lower bound wins when the bounds contradict each other.
    static constexpr int32_t Clamp(int32_t value, int32_t min, int32_t max) {
        if (value < min) return min;
        return value > max ? max : value;
    }
};

} // namespace Core::GameShared
