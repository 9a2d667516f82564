/*
 * Plays what one completed action has added to a chapter, as routines meant to run in the order
 * bar, lead, entry. The bar routine rebuilds the view as it was before the action; the later ones
 * add their item to that state and wait until its popup has gone. AnimateRewardSequence follows
 * the lead or the entry whose marker it sends to the HUD.
 */
#include "client/framework/tasks/wait_until_time.h"
#include "client/framework/views/popup.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/world/hud/main_hud.h"

#include <algorithm>

namespace Highfold {

std::vector<ChapterProgressView::Action> ChapterProgressView::EnumeratePreviousActions(Action completedAction) {
    std::vector<Action> actions = completedAction->Chapter->Actions();
    std::erase_if(actions, [&](const Action& action) { return action->Id() == completedAction->Id(); });
    return actions;
}

Engine::Routine ChapterProgressView::AnimateProgressBarSequence(Action completedAction) {
    const auto chapter = completedAction->Chapter;
    ResetLeads();
    InitRewardVisuals(chapter->EpisodeNumber(), chapter->ChapterNumber());
    const int total = chapter->TotalProgressPoints(), gained = completedAction->ProgressPoints();
    // The action already counts as completed, so it is left out here; otherwise its points would
    // be in both start and gained.
    const int start = ShowChapterProgress(EnumeratePreviousActions(completedAction));
    SetProgressBar(float(start), total, start < total);

    m_particles->object()->setActive(true);
    const auto fill = [&](float time) {
        // From 4 points with 2 gained of 10, the bar stands at 5 of 10 halfway. Time is capped at
        // 1 so that the bar can't run past the new sum.
        SetProgressBar(float(start) + float(gained) * std::min(time, 1.f), total, start + gained < total);
    };
    co_yield WaitUntilTime0_1(0.75f, fill);
    m_particles->object()->setActive(false);
    co_yield Engine::Seconds(0.5f);
}

Engine::Routine ChapterProgressView::AnimateLeadSequence(Action completedAction) {
    const auto lead = completedAction->Lead();
    if (lead) co_yield PresentSequence(lead, AddLead(lead, true));
}

Engine::Routine ChapterProgressView::AnimateEntrySequence(Action completedAction) {
    const auto chapter = completedAction->Chapter;
    if (const auto last = chapter->LastActionWithProgress(); last && last->Id() == completedAction->Id()) {
        co_yield Engine::Seconds(0.5f);
        const auto entry = chapter->NotebookEntry();
        co_yield PresentSequence(entry, SetFinalItem(entry, false));
    }
    co_yield Engine::Seconds(0.5f);
}

// An item that has found no slot has no image, and only its popup shows.
Engine::Routine ChapterProgressView::PresentSequence(Ref<JournalItemData> item, Ref<LeadProgressImage> image) {
    if (image) co_yield image->AnimateSequence(MainHud::Instance()->HudTransform()->position());
    const auto popup = OpenAsNewLead(item);
    while (popup) co_yield Engine::NextFrame();
}

Engine::Routine ChapterProgressView::AnimateRewardSequence(int lead) {
    // Lead 1 is slot 0; a number above the count of slots takes the last one.
    const auto slot = lead < 0 ? m_finalItem : m_leads[std::size_t(std::clamp(lead - 1, 0, int(m_leads.size()) - 1))];
    const auto hud = MainHud::Instance();
    slot->InitForNewItem(hud->HudTransform());
    m_flownRewards.push_back(slot->Reward());
    hud->SetBlockingBg(true);
    co_yield slot->AnimateRewardSequence(hud->HudTransform()->position());
    hud->SetBlockingBg(false);
}

} // namespace Highfold
