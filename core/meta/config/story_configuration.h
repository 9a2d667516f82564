#pragma once

#include "base/describe.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <string>

namespace Highfold {

// The assets that the cutscenes of one chapter need.
struct CutsceneChapterConfiguration {
    int32_t episodeNumber = 0;
    int32_t chapterNumber = 0;
    std::string chapterDataName;
    Core::GameShared::GenericList<std::string> additionalAssetBundles;

    std::string SceneBundleName() const { return "cutscene_" + chapterDataName; }
};
BOOST_DESCRIBE_STRUCT(CutsceneChapterConfiguration, (),
                      (episodeNumber, chapterNumber, chapterDataName, additionalAssetBundles))

// An episode of the story with its chapters.
struct EpisodeConfiguration {
    int32_t episodeNumber = 0;
    std::string episodeName;
    Core::GameShared::GenericList<CutsceneChapterConfiguration> chapters;
};
BOOST_DESCRIBE_STRUCT(EpisodeConfiguration, (), (episodeNumber, episodeName, chapters))

// Where the pictures and emotions of a character are found.
struct CharacterConfig {
    std::string id;
    std::string assetBundleName;
    std::string emotionsDataName;
};
BOOST_DESCRIBE_STRUCT(CharacterConfig, (), (id, assetBundleName, emotionsDataName))

// Which scene of the engine holds a cutscene while it is being edited.
struct EditorSceneMapping {
    std::string cutsceneName;
    std::string engineSceneName;
};
BOOST_DESCRIBE_STRUCT(EditorSceneMapping, (), (cutsceneName, engineSceneName))

// The episodes of the story and who appears in them.
struct StoryConfiguration {
    Core::GameShared::GenericList<EpisodeConfiguration> episodes;
    CutsceneChapterConfiguration intro;
    Core::GameShared::GenericList<CharacterConfig> characters;
    Core::GameShared::GenericList<EditorSceneMapping> sceneMappings;
};
BOOST_DESCRIBE_STRUCT(StoryConfiguration, (), (episodes, intro, characters, sceneMappings))

} // namespace Highfold
