#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "client/services/inbox/inbox_interfaces.h"
#include "engine/interface/ui_rect.h"
#include "engine/text/text.h"

#include <string>

namespace Highfold {

class RewardItemView;

// Shows what a chapter, an event or a message has brought.
// TODO(first version): it lists the rewards as they come; it knows no chapter, and a final prize looks like any other.
class ChapterCompletedPopup : public Kesmar::UI::Popup, public Puzzle::PlayerCommunication::IPlayerCommRewardPopup {
public:
    // The texts are translated.
    void Setup(const std::string& title, const std::string& subText, bool isFinal,
               const GenericList<ConsumableBalance>& rewards);
    void Setup(const std::string& title, const std::string& subText,
               const Puzzle::PlayerCommunication::PlayerCommRewards& rewards) override;
    void Loading() override { CloseButton()->object()->setActive(false); }
    bool IsOpen() const override { return !IsDisappearing(); }
    void Close() override { Popup::Close(); }

private:
    Ref<RewardItemView> m_rewardItemViewBlueprint;
    Ref<Engine::UiRect> m_rewardsContainer;
    Ref<Engine::SdfText> m_rewardTitle, m_eventText;

    BOOST_DESCRIBE_CLASS(ChapterCompletedPopup, (Kesmar::UI::Popup), (), (),
                         (m_rewardItemViewBlueprint, m_rewardsContainer, m_rewardTitle, m_eventText))
};

} // namespace Highfold
