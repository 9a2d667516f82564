#pragma once

#include "client/common.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/views/popup.h"
#include "client/services/inbox/inbox_interfaces.h"
#include "engine/interface/ui_rect.h"

#include <string>
#include <vector>

namespace Highfold {

class RewardItemView;

// Shows what a lead, a chapter, an event or a message has brought. It grants nothing.
class ChapterCompletedPopup : public Kesmar::UI::Popup, public Puzzle::PlayerCommunication::IPlayerCommRewardPopup {
public:
    using Rewards = GenericList<ConsumableBalance>;

    static Rewards MergeDuplicates(const Rewards& list); // each type once, where it came first

    // For the story: a lead's reward, or that of the completed chapter. It reports them as gained.
    void Setup(bool isCompleted, int chapter, const Rewards& rewards);
    // The texts are translated.
    void Setup(const std::string& title, const std::string& subText, bool isFinal, const Rewards& rewards);

    // For the inbox
    void Setup(const std::string& title, const std::string& subText,
               const Puzzle::PlayerCommunication::PlayerCommRewards& commRewards) override;
    void Loading() override;
    bool IsOpen() const override { return m_isOpen; }
    void Close() override;

private:
    std::vector<Ref<RewardItemView>> ShowItems(const Rewards& rewards);

    Ref<RewardItemView> m_rewardItemViewBlueprint;
    Ref<Engine::UiRect> m_rewardsContainer;
    Ref<Kesmar::UI::LocalizedSdfText> m_title; // of a completed chapter
    Ref<Engine::SdfText> m_rewardTitle, m_eventText;
    Ref<Engine::SceneObject> m_finalPrizeBanner, m_container, m_loading;
    bool m_isOpen = false;

    BOOST_DESCRIBE_CLASS(ChapterCompletedPopup, (Kesmar::UI::Popup), (), (),
                         (m_rewardItemViewBlueprint, m_rewardsContainer, m_title, m_rewardTitle, m_eventText,
                          m_finalPrizeBanner, m_container, m_loading))
};

} // namespace Highfold
