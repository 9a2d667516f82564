#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "client/world/rewards/reward_item_view.h"
#include "core/board/runtime/generic_list.h"

#include <functional>
#include <string>

namespace Highfold {

// A gift. Its only way out is the claim, which lets the rewards fly to the HUD; crediting them is left to the caller.
class RewardPopup : public Kesmar::UI::Popup {
public:
    // The bars are hidden until the rewards have arrived and `onComplete` has run.
    void Setup(const GenericList<ConsumableBalance>& rewards, std::function<void()> onComplete);
    void SetAnimation(const std::string& name);

    Ref<Engine::Button> ClaimButton() const { return m_claimButton; }

private:
    Ref<Engine::UiRect> m_rewardContainer;
    Ref<RewardItemView> m_rewardBlueprint;
    Ref<Engine::Button> m_claimButton;

    BOOST_DESCRIBE_CLASS(RewardPopup, (Kesmar::UI::Popup), (), (),
                         (m_rewardContainer, m_rewardBlueprint, m_claimButton))
};

} // namespace Highfold
