/*
 * Builds the text key of a quest from its id. Only the last part is padded: 12034 gives
 * "CHAPTERS/Chapters/12/Quests/012_034".
 */
#include "client/world/quest_data.h"

#include <cstdio>

namespace Dunmere::Data {

std::string QuestData::GetLocalizationRoot(int id) {
    char number[32];
    std::snprintf(number, sizeof number, "%03d_%03d", id / 1000, id % 1000);
    return "CHAPTERS/Chapters/" + std::to_string(id / 1000) + "/Quests/" + number;
}

} // namespace Dunmere::Data
