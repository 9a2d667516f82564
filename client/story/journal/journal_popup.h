#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"

namespace Dunmere {
class IGameFlow;
}

namespace Highfold {

class EpisodeView;
class MemoriesView;
class PeopleView;

// The player's notebook of the story, with three pages. Content: "gameFlow".
class JournalPopup : public Kesmar::UI::Popup {
public:
    void SetContent(std::optional<Kesmar::ContentTable> content) override;
    void OnStart() override;

    // A ribbon calls its own whenever it changes. Only a page that shows is filled.
    void InitEpisodeView();
    void InitPeopleView();
    void InitMemoriesView();

private:
    Ref<EpisodeView> m_episodeView;
    Ref<PeopleView> m_peopleView;
    Ref<MemoriesView> m_memoriesView;
    Ref<Dunmere::IGameFlow> m_gameFlow;

    BOOST_DESCRIBE_CLASS(JournalPopup, (Kesmar::UI::Popup), (InitEpisodeView, InitPeopleView, InitMemoriesView), (),
                         (m_episodeView, m_peopleView, m_memoriesView))
};

} // namespace Highfold
