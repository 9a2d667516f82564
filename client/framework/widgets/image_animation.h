#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/interface/image.h"

#include <vector>

namespace Kesmar {

// Shows one sprite after the other in the image on its object, round after round.
class ImageAnimation : public Behaviour {
public:
    float speed = 1; // rounds a second

    void OnAwake() override;
    void OnUpdate() override;

private:
    void UpdateSprite(int frame);
    void Show();

    std::vector<Engine::Ref<Engine::Sprite>> m_sprites;
    bool m_setNativeSize = true;
    bool m_randomizeStartTime = false;
    Engine::Ref<Engine::Image> m_image;
    int m_currentFrame = 0;
    float m_time = 0; // in the round, from 0 to 1

    BOOST_DESCRIBE_CLASS(ImageAnimation, (Behaviour), (speed), (), (m_sprites, m_setNativeSize, m_randomizeStartTime))
};

// Plays the default clip of the player on its object.
class AnimateOnStart : public Behaviour {
public:
    void OnStart() override;

private:
    BOOST_DESCRIBE_CLASS(AnimateOnStart, (Behaviour), (), (), ())
};

} // namespace Kesmar
