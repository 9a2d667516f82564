/*
 * Runs the show after a cutscene action: it blocks touches, opens the bar, plays the progress, the
 * lead and its reward, then the notebook entry and its reward, and reports which reward steps were
 * earned. The steps are chosen before the first wait and kept in members, so that ReportRewards
 * can still hand them over when the game quits halfway. The next step of each table is stored in
 * the preferences and moves on when the steps are reported, not when they are shown.
 */
#include "client/story/journal/journal_button.h"

#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/views/popup_host.h"
#include "client/services/analytics/analytics.h"
#include "client/story/content/story_manager.h"
#include "client/story/journal/chapter_completed_popup.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/story/journal/journal_page.h"
#include "client/world/hud/main_hud.h"
#include "client/world/world_scene.h"
#include "engine/device/preferences.h"

#include <algorithm>
#include <utility>

namespace Highfold {

using Core::GameShared::RewardConfig;

void JournalButton::wake() {
    InitBar([] { Dunmere::WorldScene::Instance()->OpenJournal(); });
}

// The sequence

static void ReportCompleted(const CutsceneChapterData& chapter) {
    Dunmere::Analytics::ChapterCompleted(chapter.ChapterNumber());
    if (PlayersStory().IsEpisodeProgressCompleted(chapter.EpisodeNumber())) {
        Dunmere::Analytics::EpisodeCompleted(chapter.EpisodeNumber());
    }
}

// The place of a new lead among those of its chapter, counted from 1.
static int LeadNumber(Ref<CutsceneActionData> action) {
    // Two other collected leads make this one number 3. AddLead fills the slots from the same
    // list, so the number also points at the slot of the new lead, index 2.
    const auto others = ChapterProgressView::EnumeratePreviousActions(action);
    return 1 + int(std::ranges::count_if(others, [](const auto& other) {
               return other->Lead() && StoryManager::IsItemCollected(other->Lead()->Id());
           }));
}

Engine::Routine JournalButton::ShowProgressionFlow(Ref<CutsceneActionData> completedActionData,
                                                   Ref<Dunmere::WorldScene> worldScene,
                                                   Dunmere::CutsceneWatchedInfo onComplete) {
    const auto chapter = completedActionData->Chapter;
    // There is nothing to show, so the HUD returns at once and the callback runs directly, without
    // being stored for ReportRewards.
    if (!chapter || completedActionData->ProgressPoints() == 0) {
        worldScene->ReopenMetaHud();
        onComplete(-1, -1);
        co_return;
    }
    const int lead = LeadNumber(completedActionData);
    const bool isLeadRewarded =
        completedActionData->Lead() &&
        ProgressRewards().HasReward(RewardType::Collectible, chapter->EpisodeNumber(), chapter->ChapterNumber(), lead);
    const bool hasEntry = PlayersStory().IsChapterProgressCompleted(chapter) && chapter->NotebookEntry();
    // An index of -1 stands both for no reward and for an empty table; ShowRewardSequence and
    // ReportRewards skip it.
    m_collectibleRewardIndex = isLeadRewarded ? GetRewardIndex(RewardType::Collectible) : -1;
    m_entryRewardIndex = hasEntry ? GetRewardIndex(RewardType::Entry) : -1;
    // From here on quitting reports the steps too, so both indexes have to be set before.
    m_onComplete = onComplete;

    m_button->setInteractable(false);
    m_touchBlocker->setActive(true);
    const Kesmar::Awaited<> isShown;
    ShowBar(true, isShown);
    while (!isShown) co_yield Engine::NextFrame();

    m_progressView = Engine::instantiate(m_chapterProgressViewBlueprint, m_chapterProgressionRoot);
    co_yield m_progressView->AnimateProgressBarSequence(completedActionData);
    co_yield m_progressView->AnimateLeadSequence(completedActionData);

    co_yield ShowRewardSequence(chapter, m_collectibleRewardIndex, lead, worldScene);
    if (hasEntry) {
        m_progressView->Open();
        co_yield Engine::Seconds(0.5f);
        co_yield m_progressView->AnimateEntrySequence(completedActionData);
        co_yield ShowRewardSequence(chapter, m_entryRewardIndex, -1, worldScene);
        ReportCompleted(*chapter);
    }

    // No wait lies between this and ReportRewards, so the report is made in the same step that
    // lets touches through again.
    m_touchBlocker->setActive(false);
    if (!m_noClosing) ClosePanel(worldScene);
    Signals::Fire<Dunmere::GameEvents::EndOfProgressSequence>();
    ReportRewards();
}

void JournalButton::ReportRewards() {
    // Taking the callback out makes a second call do nothing, such as quitting after the sequence
    // has ended.
    const auto onComplete = std::exchange(m_onComplete, nullptr);
    if (!onComplete) return;
    // The stored index moves on, while the callback gets the one that was earned: with 2 stored in
    // a table of 5, 3 is saved and 2 is reported.
    if (m_collectibleRewardIndex >= 0) SetRewardIndex(RewardType::Collectible, ProgressRewards().LeadCount());
    if (m_entryRewardIndex >= 0) SetRewardIndex(RewardType::Entry, ProgressRewards().EntryCount());
    onComplete(m_collectibleRewardIndex, m_entryRewardIndex);
}

Engine::Routine JournalButton::ShowRewardSequence(Ref<CutsceneChapterData> chapter, int index, int lead,
                                                  Ref<Dunmere::WorldScene> worldScene) {
    if (index < 0) co_return;
    const bool isEntry = lead < 0;
    const RewardType type = isEntry ? RewardType::Entry : RewardType::Collectible;
    const Rewards* step =
        ProgressRewards().GetRewards(type, index, chapter->EpisodeNumber(), chapter->ChapterNumber(), lead);
    if (!step || step->IsEmpty()) co_return;
    // Held by value, since the routine goes on over many frames and would otherwise lean on a
    // pointer into the reward tables.
    const Rewards rewards = *step;

    co_yield m_progressView->AnimateRewardSequence(lead);
    // After a lead the view closes but is kept, because the entry may open it again; after the
    // entry it is left to ClosePanel.
    if (!isEntry) m_progressView->Close(false);
    worldScene->ReopenMetaHud();
    const auto popup = OpenRewardsPopup(*chapter, rewards, isEntry);
    while (popup) co_yield Engine::NextFrame(); // not its close action, which `CloseAll` leaves out

    const Kesmar::Awaited<> hasLanded;
    MainHud::Instance()->GiveRewardsSequence(rewards, hasLanded);
    while (!hasLanded) co_yield Engine::NextFrame();
}

Ref<ChapterCompletedPopup> JournalButton::OpenRewardsPopup(const CutsceneChapterData& chapter, const Rewards& rewards,
                                                           bool isEntry) {
    const auto popup = Kesmar::UI::PopupHost::Show<ChapterCompletedPopup>();
    popup->Setup(isEntry, chapter.ChapterNumber(), rewards);
    return popup;
}

void JournalButton::SetEndOfProgress() {
    ClosePanel(Dunmere::WorldScene::Instance());
    m_noClosing = false;
    Signals::Fire<Dunmere::GameEvents::EndOfProgressSequence>();
}

void JournalButton::ClosePanel(Ref<Dunmere::WorldScene> worldScene) {
    if (m_progressView) Engine::destroy(m_progressView->object());
    worldScene->ReopenMetaHud();
    m_button->setInteractable(true);
}

// The next step of each table of rewards

static std::string RewardIndexKey(RewardConfig::RewardType type) {
    return type == RewardConfig::RewardType::Entry ? RewardConfig::RewardEntryIndexKey
                                                   : RewardConfig::RewardLeadIndexKey;
}

static int StoredRewardIndex(RewardConfig::RewardType type, int steps) {
    if (steps <= 0) return -1;
    // A stored 7 with 5 steps gives 2. Adding the steps before the second remainder also brings a
    // negative value into range: -1 becomes 4.
    return (Engine::Preferences::number(RewardIndexKey(type)) % steps + steps) % steps;
}

int JournalButton::GetRewardIndex(RewardType type) {
    const int steps = type == RewardType::Entry ? ProgressRewards().EntryCount() : ProgressRewards().LeadCount();
    const int index = StoredRewardIndex(type, steps);
    Engine::Log::info("GetRewardIndex(" + RewardIndexKey(type) + ") => " + std::to_string(index));
    return index;
}

int JournalButton::SetRewardIndex(RewardType type, int maxCount) {
    // After the last step the table starts over: index 4 of 5 is followed by 0. An empty table
    // stores 0.
    const int next = maxCount > 0 ? (StoredRewardIndex(type, maxCount) + 1) % maxCount : 0;
    Engine::Preferences::set(RewardIndexKey(type), next);
    Engine::Preferences::save();
    Engine::Log::info("SetRewardIndex(" + RewardIndexKey(type) + ", " + std::to_string(next) + ")");
    return next;
}

} // namespace Highfold
