/*
 * Turns the list of chapters into an index of actions by id and a list of items, and answers
 * look-ups from them. InitActions() builds both and links the actions to each other, so it has to
 * run after the chapters are added. The errors it notes on the way decide what Validate() answers
 * later. The random choice of level backgrounds also depends on it, because it creates the
 * generator.
 */
#include "client/story/content/story_manager.h"

#include "client/data/cache/temporary_files.h"
#include "core/board/runtime/generic_list.h"
#include "engine/content/files.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <utility>

namespace Highfold {

// The index

void StoryManager::InitActions() {
    // The exchange sets the flag and tests its old value, so a repeated call changes nothing.
    if (std::exchange(m_initCompleted, true)) return;
    m_random = Core::GameShared::GameRandom(std::int32_t(Engine::Time::real()));
    m_actionsInitError = false;
    // Lives across chapters, so a chapter's first action follows on from the last one indexed
    // before it. Chapters with A, B and then C give the previous actions null, A and B.
    Action previous;
    for (const Chapter& chapter : m_chapters) {
        if (!chapter->FirstAction()) ReportInitError("Chapter " + chapter->name() + " has no first action");
        for (const Action& action : chapter->Actions()) {
            // A rejected action gets no chapter and is not the previous action of any other.
            if (!IndexAction(action)) continue;
            action->Chapter = chapter;
            action->PreviousAction = std::exchange(previous, action);
        }
        // Comes after the leads of the chapter's actions, which keeps m_items in story order.
        RegisterItem(chapter->NotebookEntry());
    }
}

bool StoryManager::IndexAction(Action action) {
    const std::string id = std::to_string(action->Id());
    if (!action->IsValidId()) {
        ReportInitError("Invalid id " + id + " in action " + action->name());
        return false;
    }
    // emplace() does not overwrite, so the first action keeps the id. Actions() has already
    // dropped repeats within a chapter, so this catches ids that occur again in a later one.
    if (!m_cutsceneActions.emplace(action->Id(), action).second) {
        ReportInitError("Multiple occurrences of action id " + id);
        return false;
    }
    RegisterItem(action->Lead());
    for (const Action& next : action->NextActions()) {
        if (next) {
            next->AddParent(action);
        } else {
            // Marks the index as faulty, yet the action stays in it and its other links are still
            // followed.
            ReportInitError(action->name() + " has null in NextActions list");
        }
    }
    return true;
}

void StoryManager::RegisterItem(Item item) {
    if (!item) return;
    // The first item keeps the id. This is logged without ReportInitError(), so a repeated item
    // does not make Validate() fail.
    if (std::ranges::any_of(m_items, [&](const Item& known) { return known && known->Id() == item->Id(); }))
        return Engine::Log::error("Multiple occurrences of item id " + std::to_string(item->Id()));
    m_items.push_back(item);
}

void StoryManager::ReportInitError(const std::string& message) {
    Engine::Log::error(message);
    m_actionsInitError = true;
}

bool StoryManager::Validate() const {
    if (m_chapters.empty()) {
        Engine::Log::error("Chapters list is empty");
        return false;
    }
    // No message here, since each of these errors was logged when it was found.
    if (m_actionsInitError) return false;
    if (m_chapters.back()->LastAction()) return true;
    Engine::Log::error("No ending action found in last chatper " + m_chapters.back()->name());
    return false;
}

// Content

StoryManager::Chapter StoryManager::LastChapter() const {
    if (!m_chapters.empty()) return m_chapters.back();
    Engine::Log::error("Last chapter does not exist");
    return nullptr;
}

StoryManager::Action StoryManager::EndOfStoryAction() const {
    const Chapter chapter = LastChapter();
    return chapter ? chapter->LastAction() : nullptr;
}

StoryManager::Chapter StoryManager::GetChapterData(int episodeNumber, int chapterNumber) const {
    for (const Chapter& chapter : m_chapters) {
        if (chapter->EpisodeNumber() == episodeNumber && chapter->ChapterNumber() == chapterNumber) return chapter;
    }
    return nullptr;
}

// Walks the chapters afresh, so actions that the index rejected are in this list too.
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

StoryManager::Item StoryManager::FindItemById(int id) const {
    for (const Item& item : m_items) {
        if (item && item->Id() == id) return item;
    }
    Engine::Log::error("Item " + std::to_string(id) + " not found");
    return nullptr;
}

Ref<DialogueEmotionData> StoryManager::FindCharacterEmotions(const std::string& characterId) const {
    const auto found = m_characterEmotions.find(characterId);
    // An entry that holds null counts as not loaded.
    if (found != m_characterEmotions.end() && found->second) return found->second;
    Engine::Log::warning("Emotions not loaded for character " + characterId);
    return nullptr;
}

Ref<Engine::Sprite> StoryManager::GetEpisodeImage(int episodeNumber) const {
    if (const auto found = m_episodeSprites.find(episodeNumber); found != m_episodeSprites.end()) return found->second;
    Engine::Log::warning("Failed to find image for epidoe " + std::to_string(episodeNumber));
    return nullptr;
}

// Level backgrounds

void StoryManager::ClearBackgrounds() {
    LevelBackgrounds.clear();
    // -1 excludes nothing from the next choice.
    m_lastRandomBackGroundId = -1;
}

Ref<Engine::Texture> StoryManager::LoadRandomBackgroundTexture() {
    const int count = int(LevelBackgrounds.size());
    Core::GameShared::GenericList<std::int32_t> excluded;
    // The list is public and may have become shorter since the last choice. An index beyond its
    // end is not excluded, or the count below would be wrong.
    if (m_lastRandomBackGroundId >= 0 && m_lastRandomBackGroundId < count) excluded.Add(m_lastRandomBackGroundId);
    // Nothing is left to choose when the list is empty (0 and 0) or its one picture was the last
    // shown (1 and 1). With three pictures, two remain.
    if (!m_random || count == excluded.Count()) return nullptr;

    // Stored before the file is read, so a picture that cannot be read is also passed over next
    // time.
    m_lastRandomBackGroundId = m_random->GetRandomWithExclusion(0, count, excluded);
    const std::string& name = LevelBackgrounds[std::size_t(m_lastRandomBackGroundId)];
    const auto file = Dunmere::TemporaryFiles::Read(Engine::Folders::temporaryCache() + "/" + name);
    return file ? Engine::Texture::decode(name, *file) : nullptr;
}

} // namespace Highfold
