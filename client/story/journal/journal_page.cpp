/*
 * Gives the journal's views their shared lookups of where the story stands, the filling in of
 * localised texts, and the behaviour common to ribbons and tabs. A view passes its flow to
 * CurrentActionOf, the action to EpisodeOf and the episode to SetEpisodeHeading. The lookups go
 * through the Player singleton, so a player must exist before they are called.
 */
#include "client/story/journal/journal_page.h"

#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/localization/localized_text.h"
#include "client/story/content/story_data.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_flow.h"

namespace Highfold {

StoryManager& PlayersStory() { return Dunmere::Player::Instance()->StoryManager(); }

const Core::GameShared::RewardConfig& ProgressRewards() {
    // Static, because the caller gets a reference that has to outlive the call.
    static const Core::GameShared::RewardConfig none;
    const auto& rewards = Dunmere::Player::Instance()->MasterConfig()->clientConfig.progressRewards;
    return rewards ? *rewards : none;
}

Ref<CutsceneActionData> CurrentActionOf(const ICutsceneFlow* flow) {
    return flow ? flow->ActionData() : PlayersStory().GetNextCutsceneAction();
}

std::optional<EpisodeConfiguration> EpisodeOf(const CutsceneActionData& action) {
    const auto data = StoryManager::Data();
    const int number = action.Chapter->EpisodeNumber();
    // Number 0 takes the first configured episode, whatever number that one carries.
    if (number != 0) return data->FindEpisodeConfig(number);
    const StoryConfiguration story = data->Config();
    return story.episodes.IsEmpty() ? std::nullopt : std::optional(story.episodes[0]);
}

void SetTagArguments(const Kesmar::UI::UIView& view, std::string_view tag, const Kesmar::ContentTable& arguments) {
    const auto text = view.FindTag(tag)->get<Kesmar::UI::LocalizedSdfText>();
    for (const auto& [name, value] : arguments.Entries()) text->SetArgument(name, value);
}

void SetEpisodeHeading(const Kesmar::UI::UIView& view, std::string_view tag, const EpisodeConfiguration& episode) {
    // The name in the configuration is itself a key, so it is resolved before it becomes an
    // argument of the heading.
    const std::string name = Kesmar::UI::Localizer::Localize(episode.episodeName);
    SetTagArguments(view, tag, {{"number", episode.episodeNumber}, {"name", name}});
}

void JournalTab::OnAwake() {
    UIView::OnAwake();
    m_toggle = get<Engine::Toggle>();
    m_toggle->click.add([] { AudioWrappers::Core::AudioWrapper::Post("SFX/UI/Select"); });
    // Both marks start hidden, so this has to run before Lock or EpisodeTab::Complete shows one.
    SetTagContent(LOCK_TAG_NAME, false);
    SetTagContent(COMPLETED_TAG_NAME, false);
}

void JournalTab::Lock() {
    m_toggle->setInteractable(false);
    SetTagContent(LOCK_TAG_NAME, true);
}

} // namespace Highfold
