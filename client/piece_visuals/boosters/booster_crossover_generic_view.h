#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/motion/clip_player.h"

// Two boosters become one: it shows both of them for a moment. It is pooled and gives itself back.
class BoosterCrossoverGenericView : public Engine::Component {
public:
    struct Animations { // by how long boosters take
        Ref<Engine::Clip> normal, halfDuration;
    };

    void enable() override;
    void SetViews(BoosterType type1, BoosterType type2);

    // Called by the clips
    void TurnOnSplash();
    void ActivateShockWave();

private:
    Task CoDestroy();
    void SetBoosterSprite(Ref<Engine::SpriteRenderer> renderer, BoosterType type) const;

    bool iSsplashBig = false;
    Ref<Engine::ParticleSystem> splash, splashBig;
    std::string effectName; // of the shock wave on the screen
    Ref<Engine::SpriteRenderer> Placeholder_A, Placeholder_B;
    Ref<Engine::Sprite> bombSprite, discoballSprite, planeSprite, rocketSprite, crossSprite, lollipopSprite;
    Ref<Engine::ClipPlayer> m_animator;
    Animations m_animations;

    BOOST_DESCRIBE_CLASS(BoosterCrossoverGenericView, (Engine::Component), (TurnOnSplash, ActivateShockWave), (),
                         (iSsplashBig, splash, splashBig, effectName, Placeholder_A, Placeholder_B, bombSprite,
                          discoballSprite, planeSprite, rocketSprite, crossSprite, lollipopSprite, m_animator,
                          m_animations))
};
BOOST_DESCRIBE_STRUCT(BoosterCrossoverGenericView::Animations, (), (normal, halfDuration))
