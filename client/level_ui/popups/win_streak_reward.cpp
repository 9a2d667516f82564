/*
 * Shows one step of a win streak by choosing sprites for its level and switching its parts on or
 * off by its status. SetRewardLevel sets each part it finds anew, so it can be called again when
 * the status changes; it stops the sparkles of a claimed step but leaves starting them to
 * ShowParticles.
 */
#include "client/level_ui/popups/win_streak_reward.h"

#include <algorithm>

namespace Dunmere {

WinStreakReward::Sprite WinStreakReward::SpriteOf(const std::vector<Sprite>& sprites, int rewardLevel) {
    if (sprites.empty() || rewardLevel < 0) return nullptr;
    // With three sprites, level 1 gives the second and level 7 the third. The empty list is ruled
    // out above because size() - 1 would wrap round.
    return sprites[std::min(std::size_t(rewardLevel), sprites.size() - 1)];
}

void WinStreakReward::SetRewardLevel(int rewardLevel, Status status) {
    const bool isClaimed = status == Status::Claimed;
    if (m_plateImage) m_plateImage->setSprite(GetPlateSprite(rewardLevel, status));
    if (m_check) m_check->setActive(isClaimed);
    if (m_reward) m_reward->setActive(!isClaimed);
    if (m_rewardImage) {
        m_rewardImage->setSprite(GetRewardSprite(rewardLevel));
        // Comes after setSprite, because a level without a sprite has to hide the image.
        m_rewardImage->object()->setActive(m_rewardImage->sprite() && !isClaimed);
    }
    if (m_cloche) m_cloche->setActive(status != Status::Current);
    if (m_clocheImage) m_clocheImage->setSprite(GetClocheSprite(rewardLevel));
    if (isClaimed) ShowParticles(false);
}

void WinStreakReward::ShowParticles(bool value) {
    if (!m_sparkles) return;
    if (value) {
        m_sparkles->play();
    } else {
        m_sparkles->stop();
    }
}

} // namespace Dunmere
