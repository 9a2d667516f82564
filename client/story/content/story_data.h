#pragma once

#include "client/common.h"
#include "client/story/content/hotspot_icon_mapping.h"
#include "core/meta/config/story_configuration.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Highfold {

// Which episodes, chapters and characters the story has. The player's master configuration says it; where that has no
// story, the configuration that ships in this asset does. Answers are copies, since a login may replace the master.
class StoryData : public Engine::DataAsset {
public:
    static constexpr const char* CHARACTER_BUNDLE_NAME_PREFIX = "character_";

    // The intro, if the story has one, and then the chapters of each episode.
    static std::vector<CutsceneChapterConfiguration> EnumerateAllChapters(const StoryConfiguration& configuration);

    StoryConfiguration Config() const { return Current(); }
    const StoryConfiguration& BundledConfig() const { return m_storyConfiguration; }
    Ref<HotspotIconMapping> IconMapping() const { return m_hotspotIconMapping; }

    std::vector<CutsceneChapterConfiguration> AllChapters() const { return EnumerateAllChapters(Current()); }
    std::optional<EpisodeConfiguration> FindEpisodeConfig(int episodeNumber) const;
    std::vector<CharacterConfig> AllCharacters() const;
    std::optional<CharacterConfig> FindCharacter(std::string_view characterId) const;

    std::vector<EditorSceneMapping> SceneMappings() const;
    const std::vector<std::string>& AllScenes(); // the engine's names of all cutscene scenes
    std::optional<std::string> FindEditorSceneName(std::string_view cutsceneName) const;

private:
    const StoryConfiguration& Current() const;

    StoryConfiguration m_storyConfiguration;
    Ref<HotspotIconMapping> m_hotspotIconMapping;
    std::vector<std::string> m_allScenes;

    BOOST_DESCRIBE_CLASS(StoryData, (Engine::DataAsset), (), (), (m_storyConfiguration, m_hotspotIconMapping))
};

} // namespace Highfold
