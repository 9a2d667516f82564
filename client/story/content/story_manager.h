#pragma once

#include "client/common.h"
#include "client/story/content/cutscene_chapter_data.h"
#include "client/story/dialogue_data.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace Core::GameShared {
class MetaGameHost;
}

namespace Highfold {

// The story of the running game: its chapters, which actions the player has watched, and which one comes next.
//
// TODO(first version): it loads no bundles and no dialogues, and knows no items, characters, backgrounds and tutorial
// triggers. So the story is empty, which counts as valid, unless a test adds chapters.
class StoryManager {
public:
    using Action = Ref<CutsceneActionData>;
    using Chapter = Ref<CutsceneChapterData>;
    using DialogueConfig = std::map<std::string, DialogueData::Dialogue>; // a delivered file: dialogues by their names

    // Loading
    Task LoadAssetBundles();
    void LoadCachedAssets() {}
    void AddChapter(Chapter chapter) { m_chapters.push_back(chapter); } // in story order
    void Reset();
    void InitActions(); // once after each reset
    bool Validate() const { return true; }

    // Content
    const std::vector<Chapter>& AllChapters() const { return m_chapters; }
    Chapter LastChapter() const;
    Chapter GetChapterData(int episodeNumber, int chapterNumber) const; // or none
    std::vector<Action> AllActions() const;
    Action FindCutsceneActionById(int id) const;

    // Progress
    void RefreshCompletedActions(const Core::GameShared::MetaGameHost& metaGameState);
    void SaveCompletedAction(Action action); // here alone: the saved list changes by an operation
    bool IsActionCompleted(int actionId) const { return m_completedActions.contains(actionId); }
    bool IsActionCompleted(Action action) const;
    bool ParentActionsCompleted(Action action) const;
    bool IsChapterProgressCompleted(Chapter chapter) const;
    bool IsEndOfContent() const;
    Action GetLastWatchedCutsceneAction() const;
    Action GetNextCutsceneAction() const; // at which the story stands: the player sees its scene and its hotspots
    Action GetNextAction(Action action) const;

private:
    std::vector<Chapter> m_chapters;
    std::map<int, Action> m_cutsceneActions;
    std::set<int> m_completedActions;
    int m_lastWatchedActionId = 0;
    bool m_initCompleted = false;
};

} // namespace Highfold
