/*
 * Fills the page of episodes: a tab for each configured episode and, for the chosen one, its
 * chapters with the leads that were collected. Init builds the tabs and turns on the current one,
 * whose change event leads through HandleTabChanged to OpenEpisode and on to the chapter views.
 * Locked tabs get no listener and so open nothing. The views made here are kept in two lists,
 * which Reset empties before a new filling and when the page is disabled.
 */
#include "client/story/journal/memories_view.h"

#include "client/story/content/story_data.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_flow.h"
#include "client/story/journal/journal_item_popup.h"

#include <algorithm>

namespace Highfold {

static bool HasCollectedLead(const Ref<CutsceneActionData>& action) {
    return action->Lead() && StoryManager::IsItemCollected(action->Lead()->Id());
}

void EpisodeTab::Init(const EpisodeConfiguration& episode, const StoryManager& storyManager) {
    // A copy, because the episode comes from a local of MemoriesView::Init that is gone when the
    // tab is tapped.
    Config = episode;
    SetTagArguments(*this, "label", {{"number", episode.episodeNumber}});
    SetTagContent("episodeTabImage", storyManager.GetEpisodeImage(episode.episodeNumber));
}

void MemoriesChapterItem::Init(Ref<JournalItemData> itemData) {
    m_item = itemData;
    SetTagContent("icon", itemData->Icon());
}

void MemoriesChapterItem::OpenJournalItem() { JournalItemPopup::Show(m_item, false); }

void MemoriesChapterView::Init(Ref<CutsceneChapterData> chapterData, const StoryManager& storyManager) {
    SetTagArguments(*this, "header", {{"number", chapterData->ChapterNumber()}});
    for (const auto& action : chapterData->Actions()) {
        // The story may have no item for a collected lead, which is then left out.
        const auto item = HasCollectedLead(action) ? storyManager.FindItemById(action->Lead()->Id()) : nullptr;
        if (item) Engine::instantiate(m_itemBlueprint, m_itemsContainer)->Init(item);
    }
}

void MemoriesView::Init(const std::shared_ptr<ICutsceneFlow>& cutsceneFlow) {
    Reset();
    const auto action = CurrentActionOf(cutsceneFlow.get());
    if (!action) return;
    const auto currentEpisode = EpisodeOf(*action);
    // For the intro this is the number of the first episode, not 0. With episodes 1 to 3 and
    // current 2, tab 1 is ticked, 2 is opened and 3 is locked.
    const int current = currentEpisode ? currentEpisode->episodeNumber : action->Chapter->EpisodeNumber();
    const StoryConfiguration story = StoryManager::Data()->Config();

    int completed = 0;
    Ref<EpisodeTab> currentTab;
    for (const EpisodeConfiguration& episode : story.episodes) {
        // Counted by the player's progress, not by position, so the current episode counts too
        // once it is completed.
        if (PlayersStory().IsEpisodeProgressCompleted(episode.episodeNumber)) ++completed;
        const auto tab = Engine::instantiate(m_episodeTabBlueprint, m_episodeTabsContainer->transform());
        m_episodeTabs.push_back(tab);
        tab->Init(episode, PlayersStory());
        tab->Toggle()->setGroup(m_episodeTabsContainer);
        if (episode.episodeNumber > current) {
            tab->Lock();
            continue;
        }
        if (episode.episodeNumber < current) {
            tab->Complete();
        } else {
            currentTab = tab;
        }
        // Attached before setOn below, since that change is what fills the page for the first
        // time.
        tab->Toggle()->changed.add([this, tab](bool isOn) { HandleTabChanged(*tab, isOn); });
    }
    SetTagArguments(*this, "episodesCompleted", {{"completed", completed}, {"total", int(m_episodeTabs.size())}});
    if (currentTab) {
        currentTab->Toggle()->setOn(true);
    } else {
        Engine::Log::error("Tab for episode of action " + action->name() + " not found");
    }
}

void MemoriesView::HandleTabChanged(const EpisodeTab& tab, bool isOn) {
    // A tab that goes off clears the chapters just as one that goes on, so the group has to report
    // the old tab before the new one.
    DestroyViews(m_chapters);
    // Scrolls back to the top, since the last episode may have been scrolled down.
    m_chaptersContainer->setAnchoredPosition({m_chaptersContainer->anchoredPosition().x, 0});
    if (isOn) OpenEpisode(tab.Config);
}

void MemoriesView::OpenEpisode(const EpisodeConfiguration& episode) {
    SetEpisodeHeading(*this, "episodeName", episode);
    for (const CutsceneChapterConfiguration& config : episode.chapters) {
        const auto chapter = PlayersStory().GetChapterData(episode.episodeNumber, config.chapterNumber);
        // The first chapter not started ends the list, while one without collected leads is only
        // passed over. If chapter 2 of 4 has none and 4 is not started, 1 and 3 are shown.
        if (!chapter || !PlayersStory().IsChapterStarted(chapter)) break;
        if (std::ranges::none_of(chapter->Actions(), HasCollectedLead)) continue;
        m_chapters.push_back(Engine::instantiate(m_chapterViewBlueprint, m_chaptersContainer));
        m_chapters.back()->Init(chapter, PlayersStory());
    }
}

void MemoriesView::Reset() {
    DestroyViews(m_chapters);
    DestroyViews(m_episodeTabs);
}

} // namespace Highfold
