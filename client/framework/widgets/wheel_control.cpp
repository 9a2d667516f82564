/*
 * Turns a wheel by adding up steps of each frame, and swings two other kinds of parts by the
 * clock.
 */
#include "client/framework/widgets/wheel_control.h"

#include "engine/loop/time.h"

#include <algorithm>
#include <cmath>

void WheelControl::update() {
    for (const auto& sprite : {glowFront, glowBack}) {
        if (sprite) sprite->colour.a = glow;
    }
    angle = std::fmod(angle, 360.f);
    float shown;
    if (toZeroAngle != 0) {
        // `angle` stays put meanwhile, so the blend has a fixed start: from 270, a toZeroAngle of
        // 0.5 shows 315.
        shown = Engine::mix(angle, angle > 180 ? 360.f : 0.f, std::clamp(toZeroAngle, 0.f, 1.f));
    } else {
        angle += Engine::Time::delta() * speed * controller;
        shown = angle + std::sin(m_timer * wiggleSpeed) * wiggleMagnitude * wiggle;
    }
    transform()->setAngles({0, 0, shown});
    m_timer += Engine::Time::delta();
}

static float Swing(float frequency, float offset) {
    // The phase is in radians: a frequency of 1 takes about 6.28 seconds there and back.
    return float(std::cos(Engine::Time::now() * double(frequency) + double(offset)));
}

void WheelRotation::update() {
    const float own = transform()->angles().x;
    transform()->setAngles({own, own, Swing(frequency, offset) * magnitude - mainRotator->angles().x});
}

void Highfold::ZRotator::update() { transform()->setAngles({0, 0, Swing(frequency, offset) * magnitude}); }
