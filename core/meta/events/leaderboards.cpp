/*
 * Finds a player's score and rank by tag with a search through the list.
 */
#include "core/meta/events/leaderboards.h"

namespace Core::GameShared {

int32_t Leaderboards::IndexOf(const std::string& playerTag) const {
    if (playerTag.empty()) return -1;
    return players.FindIndex([&](const Player& player) { return player.tag == playerTag; });
}

int32_t Leaderboards::GetScore(const std::string& playerTag) const {
    const int32_t index = IndexOf(playerTag);
    return index < 0 ? -1 : players[index].score;
}

int32_t Leaderboards::GetRank(const std::string& playerTag) const {
    const int32_t index = IndexOf(playerTag);
    // The rank is the place in the list, not computed from scores, so players with equal scores
    // still get different ranks.
    return index < 0 ? -1 : index + 1;
}

} // namespace Core::GameShared
