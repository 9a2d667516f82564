/*
 * Builds the journal page for the episode of the current action, with a tab for each configured
 * chapter that has data. Switching the tabs drives the rest: a tab's listener clears the hotspots,
 * opens its chapter and, for the chapter of the current action, lists the next actions. A chosen
 * action closes the journal and is then clicked in the scene, so the page itself starts nothing.
 */
#include "client/story/journal/episode_view.h"

#include "client/framework/audio/music_handler.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/story/journal/journal_popup.h"

namespace Highfold {

void ChapterTab::Init(Ref<CutsceneChapterData> data) {
    Data = data;
    SetTagArguments(*this, "label", {{"number", data->ChapterNumber()}});
}

void EpisodeView::Init(std::shared_ptr<ICutsceneFlow> cutsceneFlow, Ref<JournalPopup> journalPopup) {
    Reset();
    // The progress view stays hidden if no episode is found or no started chapter gets opened.
    m_chapterProgress->object()->setActive(false);
    const auto action = CurrentActionOf(cutsceneFlow.get());
    const auto episode = action ? EpisodeOf(*action) : std::nullopt;
    if (!episode) return;
    SetEpisodeHeading(*this, "episodeInfo", *episode);
    SetTagContent("episodeImage", PlayersStory().GetEpisodeImage(episode->episodeNumber));

    Ref<ChapterTab> currentTab;
    for (const CutsceneChapterConfiguration& config : episode->chapters) {
        const auto chapter = PlayersStory().GetChapterData(episode->episodeNumber, config.chapterNumber);
        if (!chapter) continue;
        const auto tab = AddChapterTab(chapter);
        const bool isCurrent = chapter->EpisodeNumber() == action->Chapter->EpisodeNumber() &&
                               chapter->ChapterNumber() == action->Chapter->ChapterNumber();
        if (isCurrent) currentTab = tab;
        // The listener is attached before the current tab is switched on below, so that this first
        // switch opens the chapter as a tap would. It also handles a tab going off, which clears
        // the hotspots and opens nothing.
        tab->Toggle()->changed.add([this, chapter, isCurrent, cutsceneFlow, journalPopup](bool isOn) {
            DeleteAllHotspots();
            if (!isOn) return;
            OpenChapter(chapter);
            if (isCurrent && cutsceneFlow) InitHotspots(cutsceneFlow->NextFlows(), journalPopup);
        });
    }
    if (currentTab) {
        currentTab->Toggle()->setOn(true);
    } else {
        Engine::Log::error("Tab for chapter of action " + action->name() + " not found");
    }
}

Ref<ChapterTab> EpisodeView::AddChapterTab(Ref<CutsceneChapterData> chapter) {
    const auto tab = Engine::instantiate(m_chapterTabBlueprint, m_chapterTabsContainer->transform());
    tab->Init(chapter);
    // A chapter that has not started is locked and not tested for completion.
    if (!PlayersStory().IsChapterStarted(chapter)) {
        tab->Lock();
    } else if (PlayersStory().IsChapterProgressCompleted(chapter)) {
        tab->MarkAsCompleted();
    }
    tab->Toggle()->setGroup(m_chapterTabsContainer);
    m_chapterTabs.push_back(tab);
    return tab;
}

void EpisodeView::OpenChapter(Ref<CutsceneChapterData> chapter) {
    const bool isStarted = PlayersStory().IsChapterStarted(chapter);
    m_chapterProgress->object()->setActive(isStarted);
    // For a locked chapter the hidden panel keeps its old content, and the chapter name and the
    // music stay as they were.
    if (!isStarted) return;
    const std::string id = CutsceneChapterData::GetChapterId(chapter->EpisodeNumber(), chapter->ChapterNumber());
    SetTagContent("chapterName", "UI/CHAPTER_NAMES/" + id);
    m_chapterProgress->Init(chapter);
    m_chapterProgress->MakeInteractable();
    MusicHandler::ChapterStart(chapter->ChapterNumber());
}

// So that the action starts just as it does from the scene.
static void ClickHotspotOf(int actionId) {
    const auto controller = CutsceneController::Instance();
    if (!controller) return;
    // If no visible hotspot leads to the action, the click is dropped without a message.
    for (const auto& hotspot : controller->VisibleHotspots()) {
        if (hotspot->NextActionId() == actionId) return hotspot->HandleClick();
    }
}

void EpisodeView::InitHotspots(const ICutsceneFlow::Flows& nextFlows, Ref<JournalPopup> journalPopup) {
    const auto end = PlayersStory().EndOfStoryAction(); // which only says so
    for (const auto& flow : nextFlows) {
        if (!flow->Available() || flow->ActionData() == end) continue;
        const auto panel = Engine::instantiate(m_actionHotspotBlueprint, m_actionsContainer);
        m_hotspots.push_back(panel);
        panel->Init(flow->ActionData(), [journalPopup, id = flow->ActionData()->Id()] {
            // The click is queued before Close, so that the closing can run it. It keeps the id
            // alone and needs neither the flow nor this panel, which the page destroys when it is
            // disabled.
            journalPopup->onClose.push_back([id] { ClickHotspotOf(id); });
            journalPopup->Close();
        });
    }
}

void EpisodeView::Reset() {
    DeleteAllHotspots();
    DeleteAllChapterTabs();
}

} // namespace Highfold
