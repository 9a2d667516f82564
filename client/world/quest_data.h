#pragma once

#include <string>

namespace Dunmere::Data {

// Where the texts of quests lie.
// TODO(first version): only the keys of the texts; it is no data asset yet.
class QuestData {
public:
    static std::string GetLocalizationRoot(int id); // of 2005: "CHAPTERS/Chapters/2/Quests/002_005"
    static std::string GetLocalizationName(int id) { return GetLocalizationRoot(id) + "/name"; }
    static std::string GetLocalizationHotspot(int id) { return GetLocalizationRoot(id) + "/hotspot"; }
};

} // namespace Dunmere::Data
