#pragma once

#include "base/date.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Kesmar {

// Numbers and times as the player reads them.
class Formatting {
public:
    static constexpr std::string_view CLOCK = "<sprite=\"sdf_ui\" name=\"clock\">";
    static constexpr std::string_view COIN = "<sprite=\"sdf_ui\" name=\"coin\">";
    static constexpr std::string_view GEM = "<sprite=\"sdf_ui\" name=\"gem\">";

    // How the current language writes numbers.
    struct Culture {
        std::string_view name, group, decimal;
    };
    static std::string CurrentCultureName(); // "en-US"
    static const Culture& CurrentCultureInfo();

    static std::string FormatScore(std::int64_t score) { return FormatNumber(score); }
    static std::string FormatNumber(std::int64_t number);                                    // 12,345
    static std::string FormatScoreWithSpace(std::int64_t score);                             // 12 345.00
    static double FloorRoundNumber(std::int64_t number, std::int64_t divisor, int decimals); // rounded down
    static std::string AbbreviateNumber(std::int64_t number, int decimals, bool useShortThousands = false); // 12.34k
    static std::string FormatOneDecimal(float number);                // 59.9, in every language
    static std::string FormatCardMultiplier(std::int64_t multiplier); // of 150 percent: +50
    static std::string FormatPercentage(int percentage);              // 20%
    static std::string FormatDownloadSize(std::int64_t bytes);

    // Time that is left. What is below 0 counts as 0.
    using Span = Base::TimeSpan;
    static std::string FormatCountdown(Span span, bool showIcon = false);                        // 26:02:03
    static std::string FormatCountdownShort(Span span, bool showIcon = false);                   // 26h
    static std::string FormatCountdownBooster(Span span, bool showIcon = false);                 // 26:02:03
    static std::string FormatCountdownTournamentTime(Span span, bool showIcon = false);          // 26h02m
    static std::string FormatCountdownTournamentTimeWithSpace(Span span, bool showIcon = false); // 26h 02m
    static std::string FormatCountdown2Digits(Span span, bool showIcon = false, bool spaceBetweenUnits = false); // 1d2h
    static std::string FormatCountdownHMS(Span span, bool showIcon = false, bool spaceBetweenUnits = false); // 1d2h02m
    static std::string FormatCountdownHMS(std::int64_t minutes, bool showIcon = false, bool spaceBetweenUnits = false) {
        return FormatCountdownHMS(minutes * Base::Minute, showIcon, spaceBetweenUnits);
    }
    static std::string FormatCountdownHMSMedium(Span span, bool showIcon = false); // 1d2h
    static std::string FormatCountdownHMSShort(Span span, bool showIcon = false);  // 26h
    static std::string FormatCountdownHMSShort(std::int64_t minutes, bool showIcon = false) {
        return FormatCountdownHMSShort(minutes * Base::Minute, showIcon);
    }
    static std::string FormatCountdownDecimals(Span span); // 26.1 h

    // How long something lasts, without the units that are 0: 1h5s.
    static std::string FormatInitialCountdownHMS(Span span, bool showIcon = false);
    static std::string FormatDuration(std::int32_t seconds, bool showIcon = false) {
        return FormatInitialCountdownHMS(seconds * Base::Second, showIcon);
    }

    // Gives words in square brackets a font and a material of their own.
    static std::string FormatKeyWords(std::string_view text, std::string_view font, std::string_view material);
};

} // namespace Kesmar
