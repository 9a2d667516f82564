#pragma once

#include "client/story/journal/journal_page.h"
#include "engine/interface/ui_rect.h"

#include <memory>
#include <vector>

namespace Highfold {

class CutsceneChapterData;
class ICutsceneFlow;
class JournalItemData;

// The tab of an episode, with its picture.
class EpisodeTab : public JournalTab {
public:
    EpisodeConfiguration Config;

    void Init(const EpisodeConfiguration& episode, const StoryManager& storyManager);
    void Complete() { SetTagContent(COMPLETED_TAG_NAME, true); }

private:
    BOOST_DESCRIBE_CLASS(EpisodeTab, (JournalTab), (), (), ())
};

// The picture of something that was found. A tap shows it large.
class MemoriesChapterItem : public Kesmar::UI::UIView {
public:
    void Init(Ref<JournalItemData> itemData);
    void HandleClick() { OpenJournalItem(); }

private:
    void OpenJournalItem();

    Ref<JournalItemData> m_item;

    BOOST_DESCRIBE_CLASS(MemoriesChapterItem, (Kesmar::UI::UIView), (HandleClick), (), ())
};

// All that was found in one chapter.
class MemoriesChapterView : public Kesmar::UI::UIView {
public:
    void Init(Ref<CutsceneChapterData> chapterData, const StoryManager& storyManager);

private:
    Ref<MemoriesChapterItem> m_itemBlueprint;
    Ref<Engine::Transform> m_itemsContainer;

    BOOST_DESCRIBE_CLASS(MemoriesChapterView, (Kesmar::UI::UIView), (), (), (m_itemBlueprint, m_itemsContainer))
};

// The journal's page of all episodes, with what was found in the chapters of the chosen one.
class MemoriesView : public Kesmar::UI::UIView {
public:
    void Init(const std::shared_ptr<ICutsceneFlow>& cutsceneFlow);
    void OpenEpisode(const EpisodeConfiguration& episode);
    void Reset();

    void disable() override { Reset(); }

private:
    void HandleTabChanged(const EpisodeTab& tab, bool isOn);

    Ref<EpisodeTab> m_episodeTabBlueprint;
    Ref<Engine::ToggleGroup> m_episodeTabsContainer;
    Ref<MemoriesChapterView> m_chapterViewBlueprint;
    Ref<Engine::UiRect> m_chaptersContainer;
    std::vector<Ref<EpisodeTab>> m_episodeTabs;
    std::vector<Ref<MemoriesChapterView>> m_chapters;

    BOOST_DESCRIBE_CLASS(MemoriesView, (Kesmar::UI::UIView), (), (),
                         (m_episodeTabBlueprint, m_episodeTabsContainer, m_chapterViewBlueprint, m_chaptersContainer))
};

} // namespace Highfold
