/*
 * Moves the player to another level, chapter or story point and keeps the controls in step.
 * ShowProgress fills the numbers and goes on through UpdateChapters to UpdateLevels. A picked
 * chapter or level is first set in the meta game, and then ForgetWhatWasShown drops the marks of
 * the old place. For the story, SaveSelectedCutsceneAction cuts the ordered list of actions before
 * the selected one, and SetStoryProgress applies what is left as the whole progress. Fills use
 * setIndexQuietly, while the next and previous buttons use setIndex so that the change handlers do
 * the work.
 */
#include "client/data/configuration/story_assets.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/devtools/cheats/cheat.h"
#include "client/devtools/cheats/cheats_level_select_popup.h"
#include "client/devtools/cheats/cheats_popup.h"
#include "client/devtools/cheats/typed_number.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/level_state_manager.h"
#include "client/online/startup/splash_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/story_manager.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "core/meta/operations/cheat_operations.h"
#include "core/meta/operations/story_operations.h"

#include <algorithm>

// The cheats that move the player through levels and story.

namespace Dunmere {

using Base::toText;
using Core::GameShared::Chapter;
using StoryAction = Highfold::StoryManager::Action;

// Levels

void CheatsPopup::ShowProgress() {
    const auto player = Player::Instance();
    ShowNumber(m_progression.levelCapInput, player->MasterConfig()->clientConfig.endOfContentLevelLimit);
    ShowNumber(m_progression.sagaProgressInput, player->SagaProgress());
    // Shown counting from 1 but stored from 0. The value is widened before the one is added, so
    // that the largest int does not overflow.
    ShowNumber(m_progression.seamProgressInput, std::int64_t(player->LocalData().endOfLevelContentProgress) + 1);
    UpdateChapters();
}

void CheatsPopup::LevelCapModified() { Player::Instance()->CheatLevelCap(TypedNumber(m_progression.levelCapInput)); }

// A new saga progress can lie in another chapter, so both dropdowns are filled again along with
// the numbers. Unlike a jump by dropdown, this does not call ForgetWhatWasShown.
void CheatsPopup::SagaProgressModified() {
    Player::Instance()->GetMetaGame()->Cheats().SetSagaProgress(TypedNumber(m_progression.sagaProgressInput));
    ShowProgress();
}

void CheatsPopup::SeamProgressModified() {
    // Takes off the one that ShowProgress adds: 5 typed is stored as 4 and shown as 5 again.
    const int progress = Core::GameShared::BoundedDifference(TypedNumber(m_progression.seamProgressInput), 1);
    // The progress is kept in two places, and ShowProgress reads the local one. Writing only to
    // the meta game would leave the input showing the old number.
    Player::Instance()->LocalData().endOfLevelContentProgress = progress;
    Player::Instance()->GetMetaGame()->Cheats().SetSeamProgress(progress);
}

void CheatsPopup::UpdateChapters() {
    const ProgressionConfiguration& progression = Player::Instance()->MasterConfig()->progressionConfig;
    m_chapters.clear();
    int levels = 0;
    for (const int id : progression.chapterOrder) {
        if (!progression.FindChapter(id)) continue;
        // The end progress of a chapter serves as its number of levels, and the running sum gives
        // the range in the label. With chapters of 20 and 30 levels the labels say 1-20 and 21-50.
        const int count = progression.GetChapterEndProgress(id);
        m_chapters.push_back("[" + toText(id) + "] " + toText(levels + 1) + "-" + toText(levels + count) + ". " +
                             Kesmar::UI::Localizer::Localize(ChapterData::GetLocalizationName(id)) + " ");
        levels += count;
    }
    m_progression.chaptersDropdown->setOptions(m_chapters);
    // Chapter progress counts from 1, rows from 0. The quiet call keeps SelectChapter from
    // running, so the levels are filled by hand below.
    m_progression.chaptersDropdown->setIndexQuietly(Player::Instance()->ChapterProgress() - 1);
    UpdateLevels();
}

void CheatsPopup::UpdateLevels() {
    const auto player = Player::Instance();
    const ProgressionConfiguration& progression = player->MasterConfig()->progressionConfig;
    m_chapterLevels.clear();
    // An index for which the configuration has no chapter leaves the level list empty, and the
    // dropdown gets no rows.
    if (const Chapter* chapter =
            progression.FindChapter(progression.GetChapterId(m_progression.chaptersDropdown->index() + 1))) {
        // This comes from the player's current chapter, not from the dropdown, so the two must
        // agree before this runs. If the chapter starts at level 21, first is 20: row 0 gets an id
        // made from 20, the saga number 21 and the number 1 in the chapter.
        const int first = player->CurrentChapterFirstLevelNumber() - 1;
        for (int i = 0; i < chapter->CountEndProgress(); ++i) {
            AddLevel(*chapter, LevelId::Make(Core::GameShared::LevelPackOrderId::Saga, first + i), first + i + 1,
                     i + 1);
        }
    }
    m_progression.levelsDropdown->setOptions(m_chapterLevels);
    m_progression.levelsDropdown->setIndexQuietly(player->LevelProgressInChapter());
}

// Of the quest that has the level, and of the first item that it gives; -1 for none.
static std::pair<int, int> GetQuestAndItemNumbersForLevelNumber(const Chapter& chapter, int numberInChapter) {
    // Adds up the levels quest by quest until the sum reaches the wanted number. With quests of 3
    // and 4 levels, number 3 is still in quest 1, number 5 is in quest 2 because 7 is the first
    // sum not below it, and number 8 lies past the end and gives -1 for both.
    int questNumber = 0, levels = 0;
    for (const Quest& quest : chapter.quests) {
        questNumber += 1;
        levels += quest.LevelCount();
        if (levels < numberInChapter) continue;
        const bool givesItem = quest.rewards && quest.rewards->GivesCollectionItems();
        // The item list is read only if the rewards say that they give collection items, which has
        // to mean that it has a first entry.
        return {questNumber, givesItem ? Chapter::NumberFromId((*quest.rewards->items)[0]) : -1};
    }
    return {-1, -1};
}

void CheatsPopup::AddLevel(const Chapter& chapter, int levelId, int sagaNumber, int numberInChapter) {
    // Parts that are -1 are left out. Saga level 57 in quest 2 with item 4 starts with "[57] Q2.
    // i4. ", and without a quest or item with just "[57] ".
    const auto [quest, item] = GetQuestAndItemNumbersForLevelNumber(chapter, numberInChapter);
    m_chapterLevels.push_back("[" + toText(sagaNumber) + "] " + (quest < 0 ? "" : "Q" + toText(quest) + ". ") +
                              (item < 0 ? "" : "i" + toText(item) + ". ") + toText(LevelId::GetLevelNumber(levelId)));
}

void CheatsPopup::SelectChapter() {
    const auto player = Player::Instance();
    const int number = m_progression.chaptersDropdown->index() + 1;
    // Picking the chapter that the player is already in must not set its progress anew or wipe the
    // marks of what was shown.
    if (!m_chapters.empty() && number != player->ChapterProgress()) {
        // Must come before UpdateLevels, which takes the first level number from the player's
        // current chapter. The other way round, the new rows would carry the old chapter's
        // numbers.
        player->GetMetaGame()->Cheats().SetChapterProgress(number);
        ForgetWhatWasShown();
    }
    UpdateLevels();
}

void CheatsPopup::LevelChanged() {
    const auto player = Player::Instance();
    const int index = m_progression.levelsDropdown->index();
    // The row index equals the levels passed in the chapter, so row 0 means none passed. An equal
    // index changes nothing and keeps the shown marks.
    if (index == player->LevelProgressInChapter()) return;
    player->GetMetaGame()->Cheats().SetLevelProgress(index);
    ForgetWhatWasShown();
}

// After a jump to another level.
void CheatsPopup::ForgetWhatWasShown() {
    const auto player = Player::Instance();
    ResetQuestShownStates();
    ResetTutorials();
    // There may be no active quest, or the configuration may not know its id. Both end in a null
    // quest, which is tested before its location is read.
    const auto state = player->GetMetaGame()->FirstActiveQuest();
    const Quest* quest = state ? player->MasterConfig()->progressionConfig.TryFindQuest(state->id) : nullptr;
    player->LocalData().lastVisitedLocation = quest ? quest->locationId : "";
    // The jump came from a dropdown, which already stands on the new place; the saga number beside
    // it has to follow.
    ShowNumber(m_progression.sagaProgressInput, player->SagaProgress());
}

void CheatsPopup::NextLevel() {
    const Dropdown levels = m_progression.levelsDropdown;
    if (m_chapterLevels.empty()) return;
    // Going through setIndex lets LevelChanged set the progress. From row 3 of 10, 4 is below 10
    // and becomes the new row.
    if (levels->index() + 1 < int(m_chapterLevels.size())) return levels->setIndex(levels->index() + 1);
    SelectChapter();
    levels->setIndex(0);
}

void CheatsPopup::PreviousLevel() { m_progression.levelsDropdown->setIndex(m_progression.levelsDropdown->index() - 1); }

void CheatsPopup::PlayLevel() {
    Kesmar::UI::PopupHost::Show<CheatsLevelSelectPopup>();
    Close();
}

void CheatsPopup::ReplayLastLevel() {
    const auto player = Player::Instance();
    // A replay needs both the recorded input and the data the level was entered with; without
    // either one the button does nothing.
    if (!player->LastLevelInputLog || !player->LastLevelEntryData) return;
    const auto data = std::make_shared<GameScene::Data>();
    data->levelType = LevelType::Normal;
    // Works on a copy, since the input log is set on it next. Writing to the shared entry would
    // alter the player's record of the last level.
    data->levelData = std::make_shared<LevelEntryData>(*player->LastLevelEntryData);
    data->levelData->inputLogToRun = player->LastLevelInputLog;
    Cheat::LeaveScene();
    SceneManager::LoadScene<GameScene>(data);
}

void CheatsPopup::ResetQuestShownStates() {
    Player::Instance()->LocalData().oldQuests.clear();
    Player::Instance()->LocalData().questListQuests.clear();
}

// These marks are local data only. ForgetWhatWasShown uses this too, so whatever is cleared here
// is also cleared on each jump between levels.
void CheatsPopup::ResetTutorials() {
    Player::Instance()->LocalData().forcedMovesShown.clear();
    Player::Instance()->LocalData().tutorialNamesShown.clear();
}

void CheatsPopup::ResetTutorialsWithoutPrompt() {
    LocalData& data = Player::Instance()->LocalData();
    data.tutorialNamesShown.clear();
    data.forcedMovesShown.clear();
    data.analytics.loggedFTUESteps.clear();
    data.analytics.loggedLevelFTUESteps.clear();
    data.hasSeenIntro = false;
}

void CheatsPopup::ResetAllProgress() {
    const auto data = std::make_shared<SplashScene::Data>();
    // Nothing is erased at this point; the flag travels with the scene data, and the splash scene
    // gets it when it loads.
    data->cheatReset = true;
    Cheat::LeaveScene();
    SceneManager::LoadScene<SplashScene>(data);
}

// Story

static void SetStoryProgress(const std::vector<StoryAction>& watched) {
    GenericList<std::int32_t> actionIds, leadIds;
    for (const StoryAction& action : watched) {
        actionIds.Add(action->Id());
        if (action->Lead()) leadIds.Add(action->Lead()->Id());
        const auto notebookEntry = action->Chapter->NotebookEntry();
        // A notebook entry counts as a lead once its chapter has ended. If action 7 ends a
        // chapter, has lead 3 and the chapter has entry 9, the leads gain 3 and 9.
        if (action->IsEndOfChapter() && notebookEntry) leadIds.Add(notebookEntry->Id());
    }
    const auto player = Player::Instance();
    auto& operations = player->GetMetaGame()->OperationManager();
    operations.Apply<Core::GameShared::CheatStoryProgressOperation>(actionIds, leadIds);
    // An empty list would be taken for an old save, and be filled up to this mark again.
    if (watched.empty()) operations.Apply<Core::GameShared::StoryProgressOperation>(0, 0, 0);
    // Has to follow the operations, as it works out the completed actions from the state they have
    // changed. The save comes last so that it holds the result.
    player->StoryManager().RefreshCompletedActions(player->State());
    player->Save();
}

// Falls back to the first row if the entry is missing or null, and also gives 0 for an empty list,
// so the result alone does not prove that a row exists.
template<class T> static int IndexOrFirst(const std::vector<T>& list, const T& entry) {
    const auto found = std::ranges::find(list, entry);
    return found == list.end() ? 0 : int(found - list.begin());
}

void CheatsPopup::UpdateCutsceneChapters() {
    const auto& story = Player::Instance()->StoryManager();
    m_cutsceneChapters = story.AllChapters();
    std::vector<std::string> names;
    for (const auto& chapter : m_cutsceneChapters) {
        const int episode = chapter->EpisodeNumber(), number = chapter->ChapterNumber();
        names.push_back(episode == 0 && number == 0 ? "Intro" : "Ep " + toText(episode) + " Ch " + toText(number));
    }
    m_story.chaptersDropdown->setOptions(std::move(names));
    // Null as long as no action has been watched; the first chapter is selected then.
    const StoryAction last = story.GetLastWatchedCutsceneAction();
    m_story.chaptersDropdown->setIndexQuietly(last ? IndexOrFirst(m_cutsceneChapters, last->Chapter) : 0);
    UpdateCutsceneActions();
}

void CheatsPopup::UpdateCutsceneActions() {
    const auto& story = Player::Instance()->StoryManager();
    // A negative index turns into a huge number by the cast, fails the size test below and leaves
    // the list empty.
    const auto chapter = size_t(m_story.chaptersDropdown->index());
    m_cutsceneActions.clear();
    std::vector<std::string> names;
    for (const StoryAction& action : story.AllActions()) {
        if (chapter >= m_cutsceneChapters.size() || action->Chapter != m_cutsceneChapters[chapter]) continue;
        std::string name =
            action->HasName() ? Kesmar::UI::Localizer::Localize(action->ActionNameLocKey()) : action->name();
        // The name ends with the suffix, so the last parenthesis is the one that opens it: "Door
        // (2)(Clone)" becomes "Door (2)".
        if (name.ends_with("(Clone)")) name.erase(name.rfind('('));
        // The number is taken before the push, so it starts at 0 and matches the row. Name and
        // action are added in the same pass to keep the two lists aligned.
        names.push_back(toText(names.size()) + ": " + name);
        m_cutsceneActions.push_back(action);
    }
    m_story.actionsDropdown->setOptions(std::move(names));
    const StoryAction last = story.GetLastWatchedCutsceneAction();
    // Selects the action after the last one watched, which matches how a selection is saved. If
    // that action belongs to another chapter, the first row is selected, quietly, so browsing
    // chapters saves nothing.
    m_story.actionsDropdown->setIndexQuietly(last ? IndexOrFirst(m_cutsceneActions, last->NextAction()) : 0);
}

void CheatsPopup::NextCutsceneChapter() { m_story.chaptersDropdown->setIndex(m_story.chaptersDropdown->index() + 1); }
void CheatsPopup::PreviousCutsceneChapter() {
    m_story.chaptersDropdown->setIndex(m_story.chaptersDropdown->index() - 1);
}
void CheatsPopup::NextCutsceneAction() { m_story.actionsDropdown->setIndex(m_story.actionsDropdown->index() + 1); }
void CheatsPopup::PreviousCutsceneAction() { m_story.actionsDropdown->setIndex(m_story.actionsDropdown->index() - 1); }

// The story goes to just before the selected action.
void CheatsPopup::SaveSelectedCutsceneAction() {
    if (m_cutsceneActions.empty()) return;
    const int index = m_story.actionsDropdown->index();
    Engine::Log::info("Saving story progress from cheats: ch=" + toText(m_story.chaptersDropdown->index()) +
                      " act=" + toText(index));
    const StoryAction selected = m_cutsceneActions[size_t(index)];
    std::vector<StoryAction> passed = Player::Instance()->StoryManager().AllActions();
    // The selected action came from this same full list, so it is found. With A, B, C, D and C
    // selected, A and B remain.
    passed.erase(std::ranges::find(passed, selected), passed.end());
    if (!passed.empty() && passed.back()->Chapter != selected->Chapter) {
        // A fork's later branches stand behind the end of their chapter, but the story goes on from the last one
        // watched.
        const auto end = std::ranges::find(passed, passed.back()->Chapter->LastAction());
        // Moves the chapter's last action behind the branches and keeps their order: A, End, F1,
        // F2 becomes A, F1, F2, End.
        if (end != passed.end()) std::rotate(end, end + 1, passed.end());
    }
    // Compared only now, because the rotation decides which action is last. An empty list is not
    // stopped here: selecting the very first action has to reset the story.
    if (!passed.empty() && passed.back()->Id() == Player::Instance()->State().LastWatchedCutsceneId()) return;
    SetStoryProgress(passed);
}

void CheatsPopup::ResetStoryProgress() { SetStoryProgress({}); }

void CheatsPopup::RestartStory() {
    ResetStoryProgress();
    CloseButtonPressed();
}

} // namespace Dunmere
