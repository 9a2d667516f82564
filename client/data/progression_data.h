#pragma once

#include "client/common.h"
#include "core/meta/config/progression_configuration.h"
#include "core/meta/config/story_content.h"

namespace Dunmere::Data {

// How the player gets on: what ships with the app.
// TODO(first version): `BuildConfig` takes no game data and collects no asset dependencies.
class ProgressionData {
public:
    using Chapters = GenericList<ChapterConfiguration>;

    ProgressionConfiguration BuildConfig() const { return m_config; } // without the chapters
    void Load(ProgressionConfiguration config);

    // Those of the chapter order, without the missing ones.
    static Chapters LoadBundledChapters(const ProgressionConfiguration& progression);

private:
    ProgressionConfiguration m_config;
};

} // namespace Dunmere::Data
