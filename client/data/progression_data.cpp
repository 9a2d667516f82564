#include "client/data/progression_data.h"

#include "base/fields.h"
#include "engine/content/resources.h"
#include "engine/log/log.h"

namespace Dunmere::Data {

void ProgressionData::Load(ProgressionConfiguration config) {
    for (auto& level : config.xpLevels) {
        if (level.rewards) level.rewards->CleanUp();
    }
    m_config = std::move(config);
}

ProgressionData::Chapters ProgressionData::LoadBundledChapters(const ProgressionConfiguration& progression) {
    Chapters chapters;
    for (const std::int32_t id : progression.chapterOrder) {
        const std::string number = std::to_string(id);
        const auto text = Engine::Resources::text("Chapters/chapter" + number);
        if (!text) {
            Engine::Log::warning("Could not find chapter" + number);
        } else if (text->empty()) {
            Engine::Log::warning("Could not load chapter " + number + " config");
        } else {
            chapters.Add(Base::fromJson<ChapterConfiguration>(*text));
        }
    }
    return chapters;
}

} // namespace Dunmere::Data
