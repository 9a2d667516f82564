/*
 * Works out where the player stands in the story from the watched cutscenes in the save.
 * `RefreshCompletedActions` rebuilds the set of completed actions and the id of the last watched
 * one, after `InitStoryProgress` has brought an old save up to date; `SaveCompletedAction` then
 * adds single actions. The completion checks and the search for the next action combine these two
 * fields with the loaded chapters. The chapters therefore have to be loaded before the refresh.
 */
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/story/content/story_manager.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/operations/story_operations.h"

#include <algorithm>

namespace Highfold {

using Core::GameShared::MetaGameHost;

void StoryManager::RefreshCompletedActions(const MetaGameHost& metaGameState) {
    // Comes first, because the migration records watched cutscenes that the loop below is meant to
    // read.
    InitStoryProgress(metaGameState);
    m_completedActions.clear();
    m_lastWatchedActionId = 0;
    // The last id with a known action wins, but every id counts as completed. With 5 and 7 known,
    // the list 5, 7, 99 ends at 7. The list 99 alone ends at 99 as long as no action has the id 0,
    // since the starting value is then unknown as well.
    for (const int id : metaGameState.WatchedCutscenes) {
        m_completedActions.insert(id);
        // A newer program may have written the save, with actions that this one does not know.
        if (m_cutsceneActions.contains(id) || !m_cutsceneActions.contains(m_lastWatchedActionId))
            m_lastWatchedActionId = id;
    }
}

// The way to the next chapter is no news: the player has taken it back if that chapter cannot be loaded.
bool StoryManager::IsBehind(const MetaGameHost& metaGameState) const {
    // The test against the end has to stay first, because the last one reads the action that was
    // found.
    const auto isNews = [this](int id) {
        const auto known = m_cutsceneActions.find(id);
        return known != m_cutsceneActions.end() && !IsActionCompleted(id) &&
               known->second->ActionType() != CutsceneActionType::Go;
    };
    return std::ranges::any_of(metaGameState.WatchedCutscenes, isNews);
}

// Records one action as watched, together with the ids it yields: its lead, if it has one, and the
// notebook entry of the chapter if the action ends that chapter.
static void ApplyAsWatched(const CutsceneActionData& action) {
    Core::GameShared::GenericList<std::int32_t> leads;
    if (action.Lead()) leads.Add(action.Lead()->Id());
    if (action.Chapter && action.Chapter->NotebookEntry() && action.IsEndOfChapter())
        leads.Add(action.Chapter->NotebookEntry()->Id());
    auto& operations = Dunmere::Player::Instance()->GetMetaGame()->OperationManager();
    operations.Apply<Core::GameShared::CutsceneWatchedOperation>(action.Id(), leads, std::nullopt);
}

// An old save has only a position in the story. Everything up to there counts as watched.
void StoryManager::InitStoryProgress(const MetaGameHost& metaGameState) {
    const auto position = metaGameState.StoryProgress;
    const int watchedCount = metaGameState.WatchedCutscenes.Count();
    Engine::Log::info("InitStoryProgress");
    Engine::Log::info("StoryProgress=" + position.ToString() +
                      " WatchedCutscenesCount=" + std::to_string(watchedCount));
    // One watched cutscene is enough to rule out a migration, so calling this at each refresh does
    // not repeat it.
    if (watchedCount > 0 || position.Unstarted()) return;

    Engine::Log::info("Migrating story progress from IMetaGameState to WatchedCutscenes");
    const Chapter chapter = GetChapterData(position.episode, position.chapter);
    if (!chapter) return Engine::Log::error("Invalid episode/chapter number in StoryProgress");
    const auto actions = chapter->Actions();
    // The index is used below without another check, so it must lie between 0 and the number of
    // actions less one.
    if (position.action < 0 || position.action >= std::ssize(actions)) {
        return Engine::Log::error("Invalid action index in StoryProgress. Required chapter has " +
                                  std::to_string(actions.size()) + " actions.");
    }
    // Goes through the actions from the beginning of the story, not of the chapter. The test comes
    // after the recording, so the position itself is included: index 2 also records the third
    // action of its chapter.
    for (const Action& action : AllActions()) {
        ApplyAsWatched(*action);
        if (action->Id() == actions[std::size_t(position.action)]->Id()) break;
    }
}

// Changes only the two fields in memory, and applies no operation to the save.
void StoryManager::SaveCompletedAction(Action action) {
    m_completedActions.insert(action->Id());
    m_lastWatchedActionId = action->Id();
}

// What is completed

bool StoryManager::IsActionCompleted(Action action) const {
    // Null is logged and counts as not completed, so callers may pass on the result of a search
    // without testing it.
    if (!action) Engine::Log::error("Null action data");
    return action && IsActionCompleted(action->Id());
}

// True for an action without parents, which is how the first ones become available. The action
// itself must not be null.
bool StoryManager::ParentActionsCompleted(Action action) const {
    return std::ranges::all_of(action->Parents, [this](const Action& parent) { return IsActionCompleted(parent); });
}

bool StoryManager::IsChapterProgressCompleted(Chapter chapter) const {
    return IsActionCompleted(chapter->LastActionWithProgress());
}

bool StoryManager::IsEpisodeProgressCompleted(int episodeNumber) const {
    // Tells an episode with no loaded chapter from a finished one: without this flag, an episode
    // that the loop never meets would count as completed.
    bool hasChapter = false;
    for (const Chapter& chapter : m_chapters) {
        if (chapter->EpisodeNumber() != episodeNumber) continue;
        if (!IsChapterProgressCompleted(chapter)) return false;
        hasChapter = true;
    }
    return hasChapter;
}

// False whenever the end cannot be determined. The empty list is ruled out first, because the
// error message below names the last chapter.
bool StoryManager::IsEndOfContent() const {
    if (m_chapters.empty()) return false; // `Validate` has reported that
    if (const Action last = EndOfStoryAction()) return IsActionCompleted(last);
    Engine::Log::error("Failed to find last action to determine end of content. Last chapter: " +
                       LastChapter()->name());
    return false;
}

std::vector<StoryManager::Item> StoryManager::CollectedItems() const {
    std::vector<Item> items;
    for (const int id : Dunmere::Player::Instance()->State().CollectedItems) items.push_back(FindItemById(id));
    return items;
}

bool StoryManager::IsItemCollected(int itemId) {
    return Dunmere::Player::Instance()->State().CollectedItems.Contains(itemId);
}

// Where the story stands

int StoryManager::GetLastWatchedActionIndex() const {
    const auto actions = AllActions();
    const auto last = std::ranges::find(actions, m_lastWatchedActionId, [](const Action& one) { return one->Id(); });
    return last == actions.end() ? -1 : int(last - actions.begin()) + 1;
}

StoryManager::Action StoryManager::GetLastWatchedCutsceneAction() const {
    // The set decides whether anything was watched, since the id alone is 0 both after a reset and
    // before the first action.
    return m_completedActions.empty() ? nullptr : FindCutsceneActionById(m_lastWatchedActionId);
}

// Gives the action to show now, which may be a completed one. Without a known last action it is
// the first of the story. If A is completed and leads only to B, the result is B when B plays by
// itself and all the alternatives to A are completed; otherwise it stays at A.
StoryManager::Action StoryManager::GetNextCutsceneAction() const {
    if (m_chapters.empty()) return nullptr;
    Action action = GetLastWatchedCutsceneAction();
    if (!action) action = m_chapters.front()->FirstAction();
    if (!IsActionCompleted(action) || action->NextActions().size() > 1) return action; // at a fork the player chooses

    const Action next = GetNextAction(action);
    const auto isCompleted = [this](const Action& other) { return IsActionCompleted(other); };
    return next && next->AutoPlay() && std::ranges::all_of(action->AlternativeActions(), isCompleted) ? next : action;
}

// Within a chapter this follows the link of the action; at its end it goes on to the first action
// of the next loaded chapter. Null means that there is no later chapter, or that the action's
// chapter is not in the list.
StoryManager::Action StoryManager::GetNextAction(Action action) const {
    if (const Action next = action->NextAction()) return next;
    auto chapter = std::ranges::find(m_chapters, action->Chapter);
    // The order of the tests matters: the iterator may be advanced only after it is known not to
    // be the end.
    if (chapter == m_chapters.end() || ++chapter == m_chapters.end()) return nullptr;
    return (*chapter)->FirstAction();
}

} // namespace Highfold
