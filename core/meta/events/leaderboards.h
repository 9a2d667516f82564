#pragma once

#include "base/describe.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

// The players of an event, the best first.
struct Leaderboards {
    struct Player {
        std::string tag;
        std::string nick;
        int32_t score = 0;
        int32_t avatar = 0;
    };

    GenericList<Player> players;

    // Both -1 for a player who is not listed. Ranks count from 1.
    int32_t GetScore(const std::string& playerTag) const;
    int32_t GetRank(const std::string& playerTag) const;

private:
    int32_t IndexOf(const std::string& playerTag) const;
};
BOOST_DESCRIBE_STRUCT(Leaderboards::Player, (), (tag, nick, score, avatar))
BOOST_DESCRIBE_STRUCT(Leaderboards, (), (players))

} // namespace Core::GameShared
