/*
 * Answers which episodes, chapters, characters and scenes the story has, by searching the
 * configuration that Current() picks. The choice is made anew at each call, so two calls in a row
 * may read different configurations. Searches compare exactly, take the first match and give
 * std::nullopt on a miss.
 */
#include "client/story/content/story_data.h"

#include "client/data/player.h"
#include "core/meta/config/master_configuration.h"

namespace Highfold {

// Current() uses this same test to tell whether the master has a story at all, so a master with
// episodes but no intro is passed over for the bundled one.
static bool HasIntro(const StoryConfiguration& configuration) { return !configuration.intro.chapterDataName.empty(); }

// The order is that of the lists, not of the episode numbers. An intro and episodes of 3 and 2
// chapters give six entries, with the second episode starting at index 4.
std::vector<CutsceneChapterConfiguration> StoryData::EnumerateAllChapters(const StoryConfiguration& configuration) {
    std::vector<CutsceneChapterConfiguration> chapters;
    if (HasIntro(configuration)) chapters.push_back(configuration.intro);
    for (const EpisodeConfiguration& episode : configuration.episodes) {
        chapters.insert(chapters.end(), episode.chapters.begin(), episode.chapters.end());
    }
    return chapters;
}

const StoryConfiguration& StoryData::Current() const {
    using Dunmere::Player;
    // Before a player exists there is no master to ask, and the bundled configuration answers.
    const auto* master = Player::IsInstantiated() ? Player::Instance()->MasterConfig().get() : nullptr;
    return master && HasIntro(master->storyConfig) ? master->storyConfig : m_storyConfiguration;
}

std::optional<EpisodeConfiguration> StoryData::FindEpisodeConfig(int episodeNumber) const {
    for (const EpisodeConfiguration& episode : Current().episodes) {
        if (episode.episodeNumber == episodeNumber) return episode;
    }
    return std::nullopt;
}

std::vector<CharacterConfig> StoryData::AllCharacters() const {
    const auto& characters = Current().characters;
    return {characters.begin(), characters.end()};
}

std::optional<CharacterConfig> StoryData::FindCharacter(std::string_view characterId) const {
    for (const CharacterConfig& character : Current().characters) {
        if (character.id == characterId) return character;
    }
    return std::nullopt;
}

std::vector<EditorSceneMapping> StoryData::SceneMappings() const {
    // Mappings have a fallback of their own: a master story without them is used together with the
    // bundled mappings.
    const auto& mappings = (Current().sceneMappings.Count() > 0 ? Current() : m_storyConfiguration).sceneMappings;
    return {mappings.begin(), mappings.end()};
}

const std::vector<std::string>& StoryData::AllScenes() {
    if (const auto mappings = SceneMappings(); mappings.size() != m_allScenes.size()) {
        m_allScenes.clear();
        for (const EditorSceneMapping& mapping : mappings) m_allScenes.push_back(mapping.engineSceneName);
    }
    return m_allScenes;
}

std::optional<std::string> StoryData::FindEditorSceneName(std::string_view cutsceneName) const {
    for (const EditorSceneMapping& mapping : SceneMappings()) {
        if (mapping.cutsceneName == cutsceneName) return mapping.engineSceneName;
    }
    return std::nullopt;
}

} // namespace Highfold
