#pragma once

#include "base/describe.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Core::Wire {

// A live event with the player's part in it. Times are in milliseconds since 1970.
struct LiveEvent {
    struct Tier {
        std::int32_t price = 0;     // the score that reaches it
        std::int64_t claimTime = 0; // 0 until it is claimed
        GameShared::GenericList<GameShared::ConsumableBalance> items;
    };

    // Extra points for difficult levels.
    struct LevelBonus {
        std::int32_t hard = 0;
        std::int32_t superHard = 0;
    };

    std::string eventId;
    std::string type;
    std::int64_t start = 0;
    std::int64_t end = 0;
    std::string classification;
    std::int32_t requiredLevel = 0;
    std::string theme;
    std::int64_t lastUpdated = 0;
    std::vector<Tier> rewards; // by ascending price
    std::vector<Tier> completionRewards;
    std::int32_t levelEarnings = 0;
    std::int32_t levelCollectibles = 0;
    std::int32_t firstAttemptBonus = 0;
    bool rewardsVisible = false;
    std::int32_t score = 0;
    bool levelTag = true; // whether the bonuses count
    LevelBonus levelBonuses;
};
BOOST_DESCRIBE_STRUCT(LiveEvent::Tier, (), (price, claimTime, items))
BOOST_DESCRIBE_STRUCT(LiveEvent::LevelBonus, (), (hard, superHard))
BOOST_DESCRIBE_STRUCT(LiveEvent, (),
                      (eventId, type, start, end, classification, requiredLevel, theme, lastUpdated, rewards,
                       completionRewards, levelEarnings, levelCollectibles, firstAttemptBonus, rewardsVisible, score,
                       levelTag, levelBonuses))

} // namespace Core::Wire
