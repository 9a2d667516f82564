/*
 * Hands out the progression record as a cleaned copy and reads the chapters it orders from the
 * bundled resources. A chapter whose text is absent or empty costs a warning and is skipped, so
 * the list can be shorter than the order and positions in the two need not match.
 */
#include "client/data/progression_data.h"

#include "base/fields.h"
#include "engine/content/resources.h"
#include "engine/log/log.h"

namespace Dunmere::Data {

ProgressionConfiguration ProgressionData::BuildConfig() const {
    // Copying into the base type drops the two members that Source adds for the tools.
    ProgressionConfiguration config = m_source;
    for (XPLevelConfig& level : config.xpLevels) {
        if (level.rewards) level.rewards->CleanUp();
    }
    return config;
}

ProgressionData::Chapters ProgressionData::LoadBundledChapters(const ProgressionConfiguration& progression) {
    Chapters chapters;
    for (const std::int32_t id : progression.chapterOrder) {
        const std::string number = std::to_string(id);
        const auto text = Engine::Resources::text("Chapters/chapter" + number);
        if (!text) {
            Engine::Log::warning("Could not find chapter" + number);
            continue;
        }
        // Empty text never reaches the parser; it ends in the same warning as a chapter that comes
        // back as none.
        auto chapter = text->empty() ? std::nullopt : Base::fromJson<std::optional<ChapterConfiguration>>(*text);
        if (chapter) {
            chapters.Add(std::move(*chapter));
        } else {
            Engine::Log::warning("Could not load chapter " + number + " config");
        }
    }
    return chapters;
}

} // namespace Dunmere::Data
