/*
 * Declares the journal page that shows an episode's chapters as tabs and the next actions as
 * hotspots. One progress view serves all the tabs and is refilled for the chapter opened. Tabs and
 * hotspots are made from blueprints, the tabs in Init and the hotspots when a tab is switched on,
 * and Reset destroys both. Init therefore has to run again after the page was disabled.
 */
#pragma once

#include "client/story/cutscene/cutscene_action_hotspot_view.h"
#include "client/story/cutscene/cutscene_flow.h"
#include "client/story/journal/journal_page.h"

#include <memory>
#include <vector>

namespace Highfold {

class ChapterProgressView;
class CutsceneChapterData;
class JournalPopup;

// The tab of a chapter.
class ChapterTab : public JournalTab {
public:
    Ref<CutsceneChapterData> Data;

    void Init(Ref<CutsceneChapterData> data);
    void MarkAsCompleted() { SetTagContent(COMPLETED_TAG_NAME, true); }

private:
    BOOST_DESCRIBE_CLASS(ChapterTab, (JournalTab), (), (), ())
};

// The journal's page of the current episode: its chapters, the leads of the chosen one, and what can be done next.
class EpisodeView : public Kesmar::UI::UIView {
public:
    void Init(std::shared_ptr<ICutsceneFlow> cutsceneFlow, Ref<JournalPopup> journalPopup);
    void OpenChapter(Ref<CutsceneChapterData> chapter);
    // Adds panels without removing those already there; the tab's listener clears them first.
    void InitHotspots(const ICutsceneFlow::Flows& nextFlows, Ref<JournalPopup> journalPopup);
    void Reset();

    void disable() override { Reset(); }

private:
    Ref<ChapterTab> AddChapterTab(Ref<CutsceneChapterData> chapter);
    void DeleteAllHotspots() { DestroyViews(m_hotspots); }
    void DeleteAllChapterTabs() { DestroyViews(m_chapterTabs); }

    Ref<CutsceneActionHotspotView> m_actionHotspotBlueprint;
    Ref<Engine::Transform> m_actionsContainer;
    Ref<ChapterProgressView> m_chapterProgress;
    Ref<ChapterTab> m_chapterTabBlueprint;
    Ref<Engine::ToggleGroup> m_chapterTabsContainer;
    // They belong to the open tab, and a switch of tabs destroys them before others are made.
    std::vector<Ref<CutsceneActionHotspotView>> m_hotspots;
    std::vector<Ref<ChapterTab>> m_chapterTabs;

    BOOST_DESCRIBE_CLASS(EpisodeView, (Kesmar::UI::UIView), (), (),
                         (m_actionHotspotBlueprint, m_actionsContainer, m_chapterProgress, m_chapterTabBlueprint,
                          m_chapterTabsContainer))
};

} // namespace Highfold
