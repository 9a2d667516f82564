/*
 * Passes the game flow from the popup's content on to whichever page is showing. SetContent has to
 * run before OnStart, since the episode and memories pages stay unfilled without a game flow; the
 * people page needs none.
 */
#include "client/story/journal/journal_popup.h"

#include "client/level/flows/game_flow.h"
#include "client/story/journal/episode_view.h"
#include "client/story/journal/memories_view.h"
#include "client/story/journal/people_view.h"

namespace Highfold {

void JournalPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    Popup::SetContent(std::move(content));
    m_gameFlow = GetContent<Ref<Dunmere::IGameFlow>>("gameFlow");
}

void JournalPopup::OnStart() {
    Popup::OnStart();
    InitEpisodeView();
}

void JournalPopup::InitEpisodeView() {
    // The cutscene flow is asked for at each call, so a page gets the one that is active when it
    // opens.
    if (m_gameFlow && m_episodeView->object()->isActive()) m_episodeView->Init(m_gameFlow->ActiveCutsceneFlow(), this);
}

void JournalPopup::InitPeopleView() {
    if (m_peopleView->object()->isActive()) m_peopleView->Init();
}

void JournalPopup::InitMemoriesView() {
    if (m_gameFlow && m_memoriesView->object()->isActive()) m_memoriesView->Init(m_gameFlow->ActiveCutsceneFlow());
}

} // namespace Highfold
