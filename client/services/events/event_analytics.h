#pragma once

#include "base/describe.h"

#include <cstdint>
#include <string>

namespace Highfold::Events {

// One event in the report of a level.
struct EventAnalytics {
    std::string event_id, event_type, event_theme;
    std::string start_date, end_date; // UTC: 2024-03-05 14:07:09
    std::int32_t player_score = 0;
    std::int32_t grand_prize = 0;               // the price of the last tier
    std::int32_t player_current_tier_score = 0; // where the present tier begins
    std::int32_t current_tier_score = 0;        // and ends

    bool IsValid() const {
        return !event_id.empty() && !event_type.empty() && !event_theme.empty() && !start_date.empty() &&
               !end_date.empty() && player_score > 0 && grand_prize > 0 && current_tier_score > 0;
    }
};
BOOST_DESCRIBE_STRUCT(EventAnalytics, (),
                      (event_id, event_type, event_theme, start_date, end_date, player_score, grand_prize,
                       player_current_tier_score, current_tier_score))

} // namespace Highfold::Events
