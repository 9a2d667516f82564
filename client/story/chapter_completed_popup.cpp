/*
 * Fills the popup with two texts and one view for each reward. The overload for player messages
 * converts its rewards to balances and leaves the rest to the other.
 */
#include "client/story/chapter_completed_popup.h"

#include "client/world/rewards/reward_item_view.h"

namespace Highfold {

void ChapterCompletedPopup::Setup(const std::string& title, const std::string& subText, bool,
                                  const GenericList<ConsumableBalance>& rewards) {
    m_rewardTitle->setText(title);
    m_eventText->setText(subText);
    for (const ConsumableBalance& reward : rewards) {
        Engine::instantiate(m_rewardItemViewBlueprint, m_rewardsContainer)->Init(reward, false);
    }
}

void ChapterCompletedPopup::Setup(const std::string& title, const std::string& subText,
                                  const Puzzle::PlayerCommunication::PlayerCommRewards& rewards) {
    GenericList<ConsumableBalance> consumables;
    for (const auto& reward : rewards) consumables.Add({reward.type, reward.amount});
    Setup(title, subText, false, consumables);
    // Loading() hides this button, so it must come back once the rewards are in place.
    CloseButton()->object()->setActive(true);
}

} // namespace Highfold
