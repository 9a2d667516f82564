/*
 * Shows what a lost level costs in win streak, secret tokens and energy. Waking switches the
 * object off, and the parts are filled in OnStart, which also switches it off again if neither a
 * win streak reward nor a secrets event is there.
 */
#include "client/level_ui/popups/events_level_fail_overlay.h"

#include "client/data/player.h"
#include "client/level/flows/level_flow.h"
#include "client/level/level_state_manager.h"
#include "client/world/hud/consumable_bars.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/events/win_streak_event.h"

namespace Dunmere {

static std::int64_t SecretTokensOfLevel() {
    // Without a scene or a level flow the count is 0.
    const auto scene = GameScene::Instance();
    const auto flow = scene ? scene->SceneData().levelData->levelFlow : nullptr;
    return flow ? flow->GetCurrentMetaCollectibleAmount(ConsumableType::SecretToken) : 0;
}

void EventsLevelFailOverlay::OnAwake() {
    UIView::OnAwake();
    object()->setActive(false);
}

void EventsLevelFailOverlay::OnStart() {
    UIView::OnStart();
    const MetaGame& metaGame = *Player::Instance()->GetMetaGame();

    const auto winStreak = metaGame.GetWinStreakEvent();
    const int rewardLevel = winStreak ? winStreak->RewardLevel() : 0;
    m_winStreakReward->object()->setActive(rewardLevel > 0);
    if (rewardLevel > 0) m_winStreakReward->SetRewardLevel(rewardLevel, WinStreakReward::Status::Current);

    const bool hasSecrets = metaGame.GetSecretsEvent() != nullptr;
    const std::int64_t tokens = hasSecrets ? SecretTokensOfLevel() : 0;
    m_secretTokenCounter->setActive(tokens > 0);
    m_secretTokenCountText->setText(std::to_string(tokens));

    m_energyIcon->setActive(!EnergyBar::InfiniteEnergyEndTime());
    // A secrets event keeps the overlay on even with 0 tokens; then only the counter is hidden.
    if (rewardLevel <= 0 && !hasSecrets) object()->setActive(false);
}

} // namespace Dunmere
