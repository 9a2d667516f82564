#include "client/story/content/story_manager.h"

#include "core/meta/meta_game_host.h"

#include <algorithm>
#include <utility>

namespace Highfold {

// Loading

Task StoryManager::LoadAssetBundles() {
    Reset();
    co_return;
}

void StoryManager::Reset() {
    m_chapters.clear();
    m_cutsceneActions.clear();
    m_completedActions.clear();
    m_lastWatchedActionId = 0;
    m_initCompleted = false;
}

void StoryManager::InitActions() {
    if (std::exchange(m_initCompleted, true)) return;
    Action previous;
    for (const Chapter& chapter : m_chapters) {
        for (const Action& action : chapter->Actions()) {
            m_cutsceneActions.emplace(action->Id(), action);
            action->Chapter = chapter;
            action->PreviousAction = std::exchange(previous, action);
            for (const Action& next : action->NextActions()) next->AddParent(action);
        }
    }
}

// Content

StoryManager::Chapter StoryManager::LastChapter() const {
    if (!m_chapters.empty()) return m_chapters.back();
    Engine::Log::error("Last chapter does not exist");
    return nullptr;
}

StoryManager::Chapter StoryManager::GetChapterData(int episodeNumber, int chapterNumber) const {
    for (const Chapter& chapter : m_chapters) {
        if (chapter->EpisodeNumber() == episodeNumber && chapter->ChapterNumber() == chapterNumber) return chapter;
    }
    return nullptr;
}

std::vector<StoryManager::Action> StoryManager::AllActions() const {
    std::vector<Action> all;
    for (const Chapter& chapter : m_chapters) std::ranges::copy(chapter->Actions(), std::back_inserter(all));
    return all;
}

StoryManager::Action StoryManager::FindCutsceneActionById(int id) const {
    if (const auto found = m_cutsceneActions.find(id); found != m_cutsceneActions.end()) return found->second;
    Engine::Log::error("Cutscene action " + std::to_string(id) + " not found");
    return nullptr;
}

// Progress

void StoryManager::RefreshCompletedActions(const Core::GameShared::MetaGameHost& metaGameState) {
    m_completedActions.clear();
    m_lastWatchedActionId = 0;
    for (const int id : metaGameState.WatchedCutscenes) {
        m_completedActions.insert(id);
        m_lastWatchedActionId = id;
    }
}

void StoryManager::SaveCompletedAction(Action action) {
    m_completedActions.insert(action->Id());
    m_lastWatchedActionId = action->Id();
}

bool StoryManager::IsActionCompleted(Action action) const {
    if (!action) Engine::Log::error("Null action data");
    return action && IsActionCompleted(action->Id());
}

bool StoryManager::ParentActionsCompleted(Action action) const {
    return std::ranges::all_of(action->Parents, [this](const Action& parent) { return IsActionCompleted(parent); });
}

bool StoryManager::IsChapterProgressCompleted(Chapter chapter) const {
    return IsActionCompleted(chapter->LastActionWithProgress());
}

bool StoryManager::IsEndOfContent() const {
    return !m_chapters.empty() && IsActionCompleted(LastChapter()->LastAction());
}

StoryManager::Action StoryManager::GetLastWatchedCutsceneAction() const {
    return m_completedActions.empty() ? nullptr : FindCutsceneActionById(m_lastWatchedActionId);
}

StoryManager::Action StoryManager::GetNextCutsceneAction() const {
    if (m_chapters.empty()) return nullptr;
    Action action = GetLastWatchedCutsceneAction();
    if (!action) action = m_chapters.front()->FirstAction();
    if (!IsActionCompleted(action) || action->NextActions().size() > 1) return action; // at a fork the player chooses

    const Action next = GetNextAction(action);
    const auto isCompleted = [this](const Action& other) { return IsActionCompleted(other); };
    return next && next->AutoPlay() && std::ranges::all_of(action->AlternativeActions(), isCompleted) ? next : action;
}

StoryManager::Action StoryManager::GetNextAction(Action action) const {
    if (const Action next = action->NextAction()) return next;
    auto chapter = std::ranges::find(m_chapters, action->Chapter);
    if (chapter == m_chapters.end() || ++chapter == m_chapters.end()) return nullptr;
    return (*chapter)->FirstAction();
}

} // namespace Highfold
