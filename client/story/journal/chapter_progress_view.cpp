/*
 * Draws a chapter's progress in one pass: empty the slots, switch on the markers of what brings a
 * reward, fill slots from the actions, then set the bar from the points these gave. The order
 * matters, because emptying a slot hides its marker and filling one may hide it again. No slot
 * belongs to a certain lead: the size of m_collectedLeads picks the next one. The notebook entry
 * joins the same list, so it has to come after the leads.
 */
#include "client/story/journal/chapter_progress_view.h"

#include "client/framework/localization/formatting.h"
#include "client/story/content/story_manager.h"
#include "client/story/journal/journal_item_popup.h"
#include "client/story/journal/journal_page.h"

#include <cmath>
#include <utility>

namespace Highfold {

void ChapterProgressView::Init(Ref<CutsceneChapterData> chapter) {
    ResetLeads();
    InitRewardVisuals(chapter->EpisodeNumber(), chapter->ChapterNumber());
    const int completed = ShowChapterProgress(chapter->Actions()), total = chapter->TotalProgressPoints();
    SetProgressBar(float(completed), total, completed < total);
    const auto entry = chapter->NotebookEntry();
    if (entry && StoryManager::IsItemCollected(entry->Id())) SetFinalItem(entry, true);
}

void ChapterProgressView::ResetLeads() {
    DestroyViews(m_collectedLeads);
    for (const auto& slot : m_leads) slot->Setup();
    m_finalItem->Setup();
}

void ChapterProgressView::InitRewardVisuals(int episode, int chapter) {
    const Core::GameShared::Schedule* schedule = ProgressRewards().GetSchedule(episode, chapter);
    for (int i = 0; const auto& slot : m_leads) {
        // The schedule may be missing or shorter than the row of slots; a slot past its end gets
        // no marker.
        slot->Reward()->setActive(schedule && i < schedule->leads.Count() && schedule->leads[i]);
        ++i;
    }
    m_finalItem->Reward()->setActive(schedule && schedule->entry);
}

int ChapterProgressView::ShowChapterProgress(const std::vector<Action>& actions) {
    int points = 0;
    for (const Action& action : actions) {
        if (PlayersStory().IsActionCompleted(action)) points += action->ProgressPoints();
        if (action->Lead() && StoryManager::IsItemCollected(action->Lead()->Id())) AddLead(action->Lead(), false);
    }
    return points;
}

void ChapterProgressView::SetProgressBar(float completedPoints, int totalPoints, bool adjustVisually) {
    // With 3 of 12 points the fraction is 0.25: an adjusted bar and its particles end at 0.23,
    // while the text is still made from 25. Without points or a total it is 0, which also avoids a
    // division by zero.
    const float fraction = completedPoints > 0 && totalPoints > 0 ? completedPoints / float(totalPoints) : 0;
    const Vector2 tip{adjustVisually && fraction > 0 && fraction < 1 ? fraction - 0.02f : fraction, 0.5f};
    m_progressBar->setAnchorMax(tip);
    m_particles->setAnchors(tip, tip);
    m_percentageNumber->setText(Kesmar::Formatting::FormatPercentage(int(std::lrint(fraction * 100))));
}

// The slots

Ref<LeadProgressImage> ChapterProgressView::AddLead(Ref<JournalItemData> item, bool preserveReward) {
    const std::size_t index = m_collectedLeads.size();
    if (index >= m_leads.size()) {
        Engine::Log::error("Lead index " + std::to_string(index) + " is out of range");
        return nullptr;
    }
    m_leads[index]->QuestionMarkIcon()->object()->setActive(false);
    // A marker kept here is still there for AnimateRewardSequence to send to the HUD.
    if (!preserveReward) m_leads[index]->SetCollected();
    return CreateLeadImage(item, m_leads[index]);
}

Ref<LeadProgressImage> ChapterProgressView::SetFinalItem(Ref<JournalItemData> item, bool init) {
    m_finalItem->QuestionMarkIcon()->object()->setActive(false);
    if (init) m_finalItem->SetCollected();
    return CreateLeadImage(item, m_finalItem);
}

Ref<LeadProgressImage> ChapterProgressView::CreateLeadImage(Ref<JournalItemData> item, Ref<Clue> lead) {
    const auto image = Engine::instantiate(m_leadBlueprint, lead->Container());
    // The count includes the new image: with just the marker beside it the count is 2, so the
    // image goes to index 0 and the marker stays last.
    image->transform()->setSiblingIndex(lead->Container()->childCount() - 2); // below the marker
    image->Init(item);
    m_collectedLeads.push_back(image);
    return image;
}

void ChapterProgressView::MakeInteractable() {
    for (const auto& image : m_collectedLeads) image->SetInteractable(true);
}

Ref<Kesmar::UI::Popup> ChapterProgressView::OpenAsNewLead(Ref<JournalItemData> item) {
    return JournalItemPopup::Show(item, true);
}

void ChapterProgressView::SetHaloTutorial() {
    for (std::size_t i = 1; i < m_leads.size(); ++i) m_leads[i]->Halo()->setActive(true);
    m_finalItem->Halo()->setActive(true);
}

// Coming and going

void ChapterProgressView::Open() {
    if (const auto animation = get<Engine::ClipPlayer>()) animation->play("ChapterProgressTab");
}

void ChapterProgressView::Close(bool destroy) {
    // Kept for DestroyItem, which runs when the clip ends. Without a player there is no clip to
    // wait for, so the view goes at once.
    m_destroy = destroy;
    if (const auto animation = get<Engine::ClipPlayer>()) {
        animation->play("ChapterProgressTabClose");
    } else if (destroy) {
        Engine::destroy(object());
    }
}

void ChapterProgressView::DestroyItem() {
    // A closing that keeps the view spares it once; the flag then returns to true, its initial
    // value.
    if (std::exchange(m_destroy, true)) Engine::destroy(object());
}

void ChapterProgressView::destroyed() {
    for (const auto& reward : m_flownRewards) Engine::destroy(reward);
}

} // namespace Highfold
