/*
 * Small components that pass a value or a place on once a frame. AlphaControl gathers its targets
 * in wake and pushes its alpha to them in update; a helper then writes the value it was given to
 * the renderer or particle system beside it, if there is one. The others sway a transform with
 * noise, report a position to a material or follow a camera.
 */
#include "client/board_view/effects/small_effects.h"

#include "engine/loop/time.h"
#include "engine/math/random.h"

#include <algorithm>

namespace Highfold {

void AlphaControlHelperSprite::update() {
    if (const auto renderer = get<Engine::SpriteRenderer>()) renderer->colour.a = std::clamp(alpha, 0.f, 1.f);
}

void AlphaControlHelperParticles::update() {
    const auto system = get<Engine::ParticleSystem>();
    if (!system) return;
    using Mode = Engine::ParticleColour::Mode;
    Engine::ParticleColour& colour = system->startColour;
    // Both alphas get the same value, so a range between two colours keeps its hues but loses its
    // spread in alpha.
    if (colour.mode == Mode::Colour || colour.mode == Mode::TwoColours) {
        colour.colour.a = colour.lowerColour.a = std::clamp(alpha, 0.f, 1.f);
    }
}

void AlphaControl::wake() {
    // Gathered once: a helper or image added below later is not faded until wake runs again.
    sprites = getAllInChildren<AlphaControlHelperSprite>();
    particles = getAllInChildren<AlphaControlHelperParticles>();
    images = getAllInChildren<Engine::Image>();
}

void AlphaControl::update() {
    for (const auto& sprite : sprites) sprite->alpha = alpha;
    for (const auto& system : particles) system->alpha = alpha;
    for (const auto& image : images) {
        Engine::Colour colour = image->colour();
        colour.a = alpha;
        image->setColour(colour);
    }
}

void PositionWiggle::update() {
    // Maps noise from 0..1 to -1..1, so 0.75 becomes 0.5. The different rows keep x, y and the
    // angle from moving in step.
    const auto sway = [t = m_timer + timeOffset](float row) { return 2 * Engine::noise(t, row) - 1; };
    const float reach = isDeprecatedUsing ? magnitude : posMagnitude;
    if (isPosWiggling) animatedObject->setLocalPosition(Vector3(sway(0.13479f), sway(17.52784f)) * reach);
    if (isRotWiggling) {
        Vector3 angles = animatedObject->angles();
        angles.z = sway(24.12234f) * rotMagnitude;
        animatedObject->setAngles(angles);
    }
    // Summing up scaled steps lets the speed change without a jump in the sway.
    m_timer += Engine::Time::delta() * speed;
}

} // namespace Highfold

void PosSender::lateUpdate() {
    const Vector3 place = transform()->position();
    mat->set("_WorldPosX", place.x);
    mat->set("_WorldPosY", place.y);
}

void AlignToCamera::update() {
    if (!cam) return;
    Vector3 place = cam->viewportToWorld({0.5f, 0.5f, 0});
    place.z = transform()->position().z;
    transform()->setPosition(place);
}
