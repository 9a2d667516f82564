#pragma once

#include "base/describe.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

// The player as the game server tells of them.
struct PlayerProfile {
    std::string tag;
    std::string nick;
    int32_t avatar = 0;
    int64_t coins = 0;
    int32_t sagaProgress = 0;
};
BOOST_DESCRIBE_STRUCT(PlayerProfile, (), (tag, nick, avatar, coins, sagaProgress))

} // namespace Core::GameShared
