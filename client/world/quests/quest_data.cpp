/*
 * Builds the root of a quest's text keys by filling the placeholders of a template.
 */
#include "client/world/quests/quest_data.h"

#include "client/level_ui/inventory/formatting.h"
#include "core/meta/config/story_content.h"

namespace Dunmere::Data {

std::string QuestData::GetLocalizationRoot(int id) {
    std::string key = LOCALIZATION_FORMAT;
    const auto fill = [&](std::string_view name, const std::string& text) {
        // The name must occur in the key: otherwise find gives npos and replace throws.
        key.replace(key.find(name), name.size(), text);
    };
    fill("{parentId}", std::to_string(Core::GameShared::Chapter::ChapterFromId(id)));
    fill("{id}", Formatting::FormatId(id));
    return key;
}

} // namespace Dunmere::Data
