/*
 * Fills a popup with rewards in one of three ways: for a chapter, for an event with its own title
 * and text, or for rewards from player communication, which are converted and passed to the event
 * form. All of them show their items through ShowItems, which leaves the loading state and makes
 * one view for each kind of reward. Loading can come first, while the rewards are awaited.
 */
#include "client/story/journal/chapter_completed_popup.h"

#include "client/level_ui/inventory/inventory_system.h"
#include "client/world/rewards/reward_item_view.h"
#include "core/board/runtime/bounded_math.h"

#include <algorithm>

namespace Highfold {

// Keeps the order in which types first appear: 2 of A, 1 of B and 3 of A become 5 of A and 1 of B.
// The given list stays as it is.
ChapterCompletedPopup::Rewards ChapterCompletedPopup::MergeDuplicates(const Rewards& list) {
    Rewards merged;
    for (const ConsumableBalance& reward : list) {
        const auto same = std::ranges::find(merged, reward.type, &ConsumableBalance::type);
        if (same == merged.end()) {
            merged.Add(reward);
        } else {
            same->amount = Core::GameShared::BoundedSum(same->amount, reward.amount);
        }
    }
    return merged;
}

std::vector<Ref<RewardItemView>> ChapterCompletedPopup::ShowItems(const Rewards& rewards) {
    m_container->setActive(true);
    m_loading->setActive(false);
    std::vector<Ref<RewardItemView>> items;
    for (const ConsumableBalance& reward : MergeDuplicates(rewards)) {
        items.push_back(Engine::instantiate(m_rewardItemViewBlueprint, m_rewardsContainer));
        items.back()->Init(reward, false);
    }
    return items;
}

// The heading depends on isCompleted: the title with the chapter's number, or else the general
// reward title. This form also logs the rewards as gained, which the other two do not.
void ChapterCompletedPopup::Setup(bool isCompleted, int chapter, const Rewards& rewards) {
    using Dunmere::InventorySystem;
    ShowItems(rewards);
    m_title->object()->setActive(isCompleted);
    m_rewardTitle->object()->setActive(!isCompleted);
    m_eventText->object()->setActive(false);
    m_finalPrizeBanner->setActive(false);
    if (isCompleted) m_title->SetArgument("number", chapter);
    // Logs the list as it was given, before duplicates are merged for display.
    InventorySystem::Instance()->LogGained(rewards, InventorySystem::GainType::Free,
                                           InventorySystem::GainAction::Reward,
                                           InventorySystem::GainSource::StoryProgression, "");
}

void ChapterCompletedPopup::Setup(const std::string& title, const std::string& subText, bool isFinal,
                                  const Rewards& rewards) {
    const auto items = ShowItems(rewards);
    m_title->object()->setActive(false);
    m_rewardTitle->object()->setActive(true);
    m_rewardTitle->setText(title);
    m_eventText->object()->setActive(true);
    m_eventText->setText(subText);
    m_finalPrizeBanner->setActive(isFinal);
    // Only the final prize gets the glow and the moved, enlarged row of items.
    if (!isFinal) return;
    for (const auto& item : items) item->EnableGlow();
    m_rewardsContainer->setAnchoredPosition({0, 130});
    m_rewardsContainer->setLocalScale({1.3f, 1.3f, 1});
}

void ChapterCompletedPopup::Setup(const std::string& title, const std::string& subText,
                                  const Puzzle::PlayerCommunication::PlayerCommRewards& commRewards) {
    m_isOpen = true;
    Rewards rewards;
    for (const auto& reward : commRewards) rewards.Add({reward.type, reward.amount});
    Setup(title, subText, false, rewards);
    // Loading disables the button, so the popup could not be closed with it after the rewards
    // arrive unless it is enabled again here.
    CloseButton()->setInteractable(true);
}

// Hides the contents and locks the close button until a Setup brings the container back through
// ShowItems.
void ChapterCompletedPopup::Loading() {
    m_container->setActive(false);
    m_rewardTitle->object()->setActive(false);
    m_loading->setActive(true);
    CloseButton()->setInteractable(false);
}

void ChapterCompletedPopup::Close() {
    m_isOpen = false;
    Popup::Close();
}

} // namespace Highfold
