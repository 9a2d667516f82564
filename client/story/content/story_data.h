#pragma once

#include "core/meta/config/story_configuration.h"

#include <vector>

namespace Highfold {

// The story that ships: its episodes, chapters and characters.
// TODO(first version): it is no asset yet, and only walks the configuration that it is given.
class StoryData {
public:
    // The intro, if the story has one, and then the chapters of each episode.
    static std::vector<CutsceneChapterConfiguration> EnumerateAllChapters(const StoryConfiguration& configuration) {
        std::vector<CutsceneChapterConfiguration> chapters;
        if (!configuration.intro.chapterDataName.empty()) chapters.push_back(configuration.intro);
        for (const EpisodeConfiguration& episode : configuration.episodes) {
            chapters.insert(chapters.end(), episode.chapters.begin(), episode.chapters.end());
        }
        return chapters;
    }
};

} // namespace Highfold
