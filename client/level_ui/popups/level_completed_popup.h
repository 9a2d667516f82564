#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "client/scenes/scene_view.h"
#include "client/services/events/event_badge.h"
#include "client/services/events/event_controller.h"
#include "client/services/notifications/local_notification_manager.h"
#include "client/world/hud/play_button.h"
#include "client/world/rewards/reward_item_view.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"

#include <functional>
#include <memory>

namespace Dunmere {

class ILevelFlow;

// The level is won: what it has paid, and the way on to the next one. A tap beside the button leads to the world.
// Either way the rewards first go into their bars, and a live event counts its tokens.
class LevelCompletedPopup : public Kesmar::UI::Popup {
public:
    using Action = std::function<void()>;
    using Rewards = GenericList<ConsumableBalance>;

    // The player holds the rewards already.
    void Setup(Ref<ISceneView> sceneView, std::shared_ptr<ILevelFlow> levelFlow, const Rewards& levelRewards,
               bool isEndOfContentLevel, Action onComplete, Action onReturnToMap);

    Ref<Engine::Button> TapButton() const { return CloseButton(); }
    Ref<PlayButton> NextButton() const { return m_playButton; }
    Ref<Highfold::Events::IEventBadge> EventBadge() const { return m_eventBadge; }

    void Close() override; // begins the end; the popup stays until the rewards have arrived
    void OnDisappeared() override;

private:
    std::int64_t ExtraCoins() const;
    void ShowRewards();
    static void LockBar(const ConsumableBalance& reward);
    void SetupEvents();
    void SetPlayNextButton();
    void PlayNext();

    void EndOfFloating() { Engine::start(this, EndOfFloatingSequence()); }
    Engine::Routine EndOfFloatingSequence();
    Engine::Routine RewardSequence(Highfold::Events::SinglePlayerEventPtr event);
    std::vector<Ref<UIBar>> ShowBarsFor(const Rewards& rewards);

    Ref<Highfold::RewardItemView> m_rewardItemViewBlueprint;
    Ref<Engine::UiRect> m_rewardsContainer, m_mainRewardsContainer;
    Ref<PlayButton> m_playButton, m_endOfContentplayButton;
    Ref<Engine::SceneObject> m_tapToContinue, m_header;
    Ref<Highfold::Events::EventController> m_eventController;
    Ref<Highfold::Events::EventBadge> m_eventBadge;

    Ref<ISceneView> m_sceneView;
    std::shared_ptr<ILevelFlow> m_levelFlow;
    Action m_onComplete, m_onReturnToMap;
    Rewards m_rewards;
    int m_triggerLocalNotificationEnableLevel = GameNotifications::LocalNotificationManager::NO_LEVEL;
    bool m_returnToMap = true;
    bool m_isClosing = false;

    BOOST_DESCRIBE_CLASS(LevelCompletedPopup, (Kesmar::UI::Popup), (), (),
                         (m_rewardItemViewBlueprint, m_rewardsContainer, m_mainRewardsContainer, m_playButton,
                          m_endOfContentplayButton, m_tapToContinue, m_header, m_eventController, m_eventBadge))
};

} // namespace Dunmere

// Cuts a shine to the shape of a reward's picture.
class LevelWinRewardView : public Engine::Component {
public:
    void SetupMask() { m_maskSprite->setSprite(m_rewardSprite->sprite()); }

private:
    Ref<Engine::Image> m_rewardSprite, m_maskSprite;

    BOOST_DESCRIBE_CLASS(LevelWinRewardView, (Engine::Component), (SetupMask), (), (m_rewardSprite, m_maskSprite))
};
