#pragma once

#include "client/common.h"
#include "core/meta/config/progression_configuration.h"
#include "core/meta/config/story_content.h"

#include <cstdint>

namespace Dunmere::Data {

// How the player gets on: the experience levels and the order of the chapters that ship with the app.
class ProgressionData {
public:
    using Chapters = GenericList<ChapterConfiguration>;
    using XPLevelConfig = Core::GameShared::XPLevelConfig;

    // What `content/configuration/progression.json` holds. The last two are for the tools; no configuration has them.
    struct Source : ProgressionConfiguration {
        GenericList<std::int32_t> abTestChapters;
        std::int32_t includedChapters = 2;
    };

    void Load(Source source) { m_source = std::move(source); }

    const GenericList<XPLevelConfig>& XPLevels() const { return m_source.xpLevels; }
    const GenericList<std::int32_t>& ChapterOrder() const { return m_source.chapterOrder; }
    const GenericList<std::int32_t>& ABTestChapters() const { return m_source.abTestChapters; }
    std::int32_t IncludedChapters() const { return m_source.includedChapters; }

    ProgressionConfiguration BuildConfig() const; // without the chapters

    // Those of the chapter order, without the missing ones.
    static Chapters LoadBundledChapters(const ProgressionConfiguration& progression);

private:
    Source m_source;
};
BOOST_DESCRIBE_STRUCT(ProgressionData::Source, (ProgressionConfiguration), (abTestChapters, includedChapters))

} // namespace Dunmere::Data
