#pragma once

#include "base/date.h"
#include "base/fields.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <optional>
#include <string_view>

namespace Core::GameShared {

// Parsing, dates and arithmetic that give the same result on every platform and in every locale.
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

    // The value of that name, or of that number when it has a name. Throws for anything else.
    template<class E> static E StringToEnum(std::string_view text) {
        return static_cast<E>(FindEnumerator(Base::enumerationOf<E>(), text));
    }

    // Milliseconds since 1970. A date counts as UTC, marked or not.
    static Base::Date DateTimeFromTimeStamp(int64_t milliseconds);
    static int64_t TimeStampFromDateTime(Base::Date date);
    static Base::Date TimeTruncatedToDay(Base::Date date);
    // From the first to the second, in whole units; what 32 bits cannot hold is as far as they reach.
    static int32_t TimeDifferenceSeconds(Base::Date from, Base::Date to);
    static int32_t TimeDifferenceMinutes(Base::Date from, Base::Date to);

    // For floats these differ from the standard's in which one a not-a-number loses to.
    template<class T> static constexpr T Min(T a, T b) { return a <= b ? a : b; }
    template<class T> static constexpr T Max(T a, T b) { return a >= b ? a : b; }
    // The lower bound wins when the bounds contradict each other.
    static constexpr int32_t Clamp(int32_t value, int32_t min, int32_t max) {
        if (value < min) return min;
        return value > max ? max : value;
    }

private:
    static int64_t FindEnumerator(const Base::Enumeration& enumeration, std::string_view text);
};

} // namespace Core::GameShared
