/*
 * Builds the whole game configuration on the first call and hands out that same object afterwards.
 * The progression has to be read before the chapters, because its chapterOrder says which chapter
 * files to load and in what order.
 */
#include "core/support/game_rules.h"

namespace Core::GameShared {

const MasterConfiguration& GameConfiguration() {
    static const MasterConfiguration configuration = [] {
        MasterConfiguration made;
        made.staticConfig = GameRules();
        made.economyConfig = GameEconomy();
        made.progressionConfig = Content::Read<ProgressionConfiguration>("configuration/progression.json");
        made.clientConfig = Content::Read<ClientConfiguration>("configuration/client.json");
        GenericList<ChapterConfiguration> chapters;
        for (const int32_t id : made.progressionConfig.chapterOrder)
            chapters.Add(
                Content::Read<ChapterConfiguration>("resources/Chapters/chapter" + std::to_string(id) + ".json"));
        made.ApplyChapterConfigurations(chapters);
        return made;
    }();
    return configuration;
}

} // namespace Core::GameShared
