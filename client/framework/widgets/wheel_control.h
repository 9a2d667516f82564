#pragma once

#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/objects/transform.h"

// A wheel that spins, wiggles and comes to rest, as an animation moves its numbers. All angles are in degrees.
class WheelControl : public Engine::Component {
public:
    float controller = 0;  // share of the speed
    float toZeroAngle = 0; // how far it has come back to the nearest full turn; 0: it turns freely
    float wiggle = 0;      // share of the wiggling
    float wiggleMagnitude = 0, wiggleSpeed = 0;
    float speed = 0; // degrees a second
    float glow = 0;  // how much of both sprites shows
    Engine::Ref<Engine::SpriteRenderer> glowFront, glowBack;
    float angle = 0;

    void wake() override { angle = m_timer = 0; }
    void update() override;

private:
    float m_timer = 0;

    BOOST_DESCRIBE_CLASS(WheelControl, (Engine::Component),
                         (controller, toZeroAngle, wiggle, wiggleMagnitude, wiggleSpeed, speed, glow, glowFront,
                          glowBack, angle),
                         (), ())
};

// Hangs on a wheel and rocks against it.
class WheelRotation : public Engine::Component {
public:
    Engine::Ref<Engine::Transform> mainRotator;
    float magnitude = 0, frequency = 0, offset = 0;

    void update() override;

private:
    BOOST_DESCRIBE_CLASS(WheelRotation, (Engine::Component), (mainRotator, magnitude, frequency, offset), (), ())
};

namespace Highfold {

// Swings to both sides.
class ZRotator : public Engine::Component {
public:
    float magnitude = 0.25f, frequency = 1, offset = 0;

    void update() override;

private:
    BOOST_DESCRIBE_CLASS(ZRotator, (Engine::Component), (magnitude, frequency, offset), (), ())
};

} // namespace Highfold
