#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/image.h"

#include <vector>

namespace Dunmere {

// One step of a win streak: its reward on a plate, under a cloche unless the player stands at this step. A template
// may leave out any of its parts.
class WinStreakReward : public Kesmar::UI::UIView {
public:
    enum class Status : int { Claimed = 0, Current = 1, Forthcoming = 2 };
    using Sprite = Ref<Engine::Sprite>;

    void SetRewardLevel(int rewardLevel, Status status);
    void ShowParticles(bool value);

    // Levels beyond the last sprite repeat it.
    Sprite GetPlateSprite(int rewardLevel, Status) const { return SpriteOf(m_plateSprites, rewardLevel); }
    Sprite GetRewardSprite(int rewardLevel) const { return SpriteOf(m_rewardSprites, rewardLevel); }
    Sprite GetClocheSprite(int rewardLevel) const { return SpriteOf(m_clocheSprites, rewardLevel); }

private:
    static Sprite SpriteOf(const std::vector<Sprite>& sprites, int rewardLevel);

    std::vector<Sprite> m_rewardSprites, m_plateSprites, m_clocheSprites;
    Ref<Engine::Image> m_plateImage, m_rewardImage, m_clocheImage;
    Ref<Engine::SceneObject> m_reward, m_cloche, m_check;
    Ref<Engine::ParticleSystem> m_sparkles;

    BOOST_DESCRIBE_CLASS(WinStreakReward, (Kesmar::UI::UIView), (), (),
                         (m_rewardSprites, m_plateSprites, m_clocheSprites, m_plateImage, m_rewardImage, m_clocheImage,
                          m_reward, m_cloche, m_check, m_sparkles))
};

} // namespace Dunmere
