#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"

#include <functional>
#include <memory>

namespace Dunmere {

class ILevelFlow;
class SceneView;

// The level is won: on to the next one, or back to the world. For now it tells only the coins, and none fly.
class LevelCompletedPopup : public Kesmar::UI::Popup {
public:
    using Action = std::function<void()>;
    using Rewards = GenericList<ConsumableBalance>;

    void Setup(Ref<SceneView> sceneView, std::shared_ptr<ILevelFlow> levelFlow, const Rewards& levelRewards,
               bool isEndOfContentLevel, Action onComplete, Action onReturnToMap);
    void PlayNext();
    void OnDisappeared() override;

private:
    bool m_returnToMap = true;
    Ref<SceneView> m_sceneView;
    std::shared_ptr<ILevelFlow> m_levelFlow;
    Action m_onComplete, m_onReturnToMap;

    BOOST_DESCRIBE_CLASS(LevelCompletedPopup, (Kesmar::UI::Popup), (PlayNext), (), ())
};

} // namespace Dunmere
