#pragma once

#include "client/story/content/cutscene_action_data.h"

#include <string>

namespace Highfold {

// A chapter of the story: the graph of its actions, and the entry that the notebook gets when it is complete.
class CutsceneChapterData : public Engine::DataAsset {
public:
    // The names of a chapter's delivered files
    static std::string GetChapterId(int episodeNumber, int chapterNumber);
    static std::string GetDialogueConfigKey(int episodeNumber, int chapterNumber);
    static std::string GetLocalizationKey(int episodeNumber, int chapterNumber, const std::string& localeId);

    int EpisodeNumber() const { return m_episodeNumber; }
    int ChapterNumber() const { return m_chapterNumber; }
    Ref<CutsceneActionData> FirstAction() const { return m_firstAction; }
    Ref<JournalItemData> NotebookEntry() const { return m_notebookEntry; }

    CutsceneActionData::Actions Actions() const; // in story order: depth first, each once
    Ref<CutsceneActionData> LastAction() const;
    Ref<CutsceneActionData> LastActionWithProgress() const; // the one that leads into the closing `Go`
    int TotalProgressPoints() const;

    // With copies of its actions and items, which no story has linked yet. Alternatives still name the originals.
    Ref<CutsceneChapterData> Clone() const;

private:
    int m_episodeNumber = 0, m_chapterNumber = 0;
    Ref<CutsceneActionData> m_firstAction;
    Ref<JournalItemData> m_notebookEntry;

    BOOST_DESCRIBE_CLASS(CutsceneChapterData, (Engine::DataAsset), (), (),
                         (m_episodeNumber, m_chapterNumber, m_firstAction, m_notebookEntry))
};

} // namespace Highfold
