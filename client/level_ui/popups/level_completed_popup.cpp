#include "client/level_ui/popups/level_completed_popup.h"

#include "client/framework/views/popup_host.h"
#include "client/level/flows/level_flow.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "core/board/config/consumable_type.h"

namespace Dunmere {

void LevelCompletedPopup::Setup(Ref<SceneView> sceneView, std::shared_ptr<ILevelFlow> levelFlow,
                                const Rewards& levelRewards, bool, Action onComplete, Action onReturnToMap) {
    m_sceneView = sceneView;
    m_levelFlow = std::move(levelFlow);
    m_onComplete = std::move(onComplete);
    m_onReturnToMap = std::move(onReturnToMap);

    std::int64_t coins = 0;
    const auto count = [&coins](const Rewards& rewards) {
        for (const auto& reward : rewards) coins += reward.type == ConsumableType::Coins ? reward.amount : 0;
    };
    count(levelRewards);
    if (const auto rewards = m_levelFlow->LevelCompletionRewards(); rewards && rewards->consumables) {
        count(*rewards->consumables);
    }
    SetTagContent("coins", coins);
}

void LevelCompletedPopup::PlayNext() {
    if (IsDisappearing()) return;
    m_returnToMap = false;
    Close();
}

void LevelCompletedPopup::OnDisappeared() {
    if (m_onComplete) m_onComplete();
    if (m_returnToMap) {
        if (m_onReturnToMap) m_onReturnToMap();
    } else if (const auto next = Kesmar::UI::PopupHost::Show<LevelStartPopup>()) {
        next->SetupNext(m_sceneView, *m_levelFlow, LevelEndReason::Completed, m_onReturnToMap);
    }
    Popup::OnDisappeared();
}

} // namespace Dunmere
