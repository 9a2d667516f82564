/*
 * Builds the short texts that badges, bars and popups share, so that they word scores, amounts and
 * times alike.
 */
#pragma once

#include "base/clock.h"
#include "client/framework/localization/formatting.h"
#include "client/framework/localization/localizer.h"
#include "client/services/events/event_interfaces.h"

#include <cstdint>
#include <string>

// How the screens of an event word what is theirs.
namespace Highfold::Events::Texts {

inline std::string RewardTitle(const IEventSkin& skin) {
    return Kesmar::UI::Localizer::Localize("EVENTS/reward", {{"event", skin.Title()}});
}

inline std::string Progress(int score, int span) { return std::to_string(score) + "/" + std::to_string(span); }

// A plain amount of 3 reads "x3", while minutes become a countdown.
inline std::string Amount(std::int64_t amount, bool countsMinutes) {
    return countsMinutes ? Kesmar::Formatting::FormatCountdownHMSShort(amount) : "x" + std::to_string(amount);
}

inline std::string TimeLeft(std::int64_t end) {
    // Turns the end from milliseconds since 1970 into a date and subtracts the device's clock, so
    // it is negative once the event is over.
    const Base::TimeSpan left = Base::Epoch + end * Base::Millisecond - Base::now();
    return Kesmar::Formatting::FormatCountdownHMS(left, false, true);
}

} // namespace Highfold::Events::Texts
