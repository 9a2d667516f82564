/*
 * Derives the text keys of a quest from its id: one shared root, with a suffix for each text.
 */
#pragma once

#include "engine/content/asset.h"

#include <string>

namespace Dunmere::Data {

// The keys of the texts of quests.
class QuestData : public Engine::DataAsset {
public:
    static constexpr const char* LOCALIZATION_FORMAT = "CHAPTERS/Chapters/{parentId}/Quests/{id}";

    static std::string GetLocalizationRoot(int id); // of 2005: "CHAPTERS/Chapters/2/Quests/002_005"
    // 2005 gives "CHAPTERS/Chapters/2/Quests/002_005/name".
    static std::string GetLocalizationName(int id) { return GetLocalizationRoot(id) + "/name"; }
    static std::string GetLocalizationHotspot(int id) { return GetLocalizationRoot(id) + "/hotspot"; }

private:
    BOOST_DESCRIBE_CLASS(QuestData, (Engine::DataAsset), (), (), ())
};

} // namespace Dunmere::Data
