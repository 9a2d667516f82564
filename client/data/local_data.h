#pragma once

#include <cstdint>
#include <set>
#include <string>

namespace Dunmere {

// What the game notes about the player on this device alone.
// TODO(first version): it is not saved.
struct LocalData {
    std::int32_t endOfLevelContentProgress = 0; // levels won since the content ended last
    bool isEndOfContentStartShown = false;
    std::int32_t endOfStoryContentShownActionId = 0;
    std::string lastVisitedLocation;
    std::set<std::string> questListQuests; // ids of those that the list shows
    std::set<std::string> oldQuests;       // ids of those that the player has been offered
    std::int32_t tessikIndex = 0;          // which test bot has played last
};

} // namespace Dunmere
