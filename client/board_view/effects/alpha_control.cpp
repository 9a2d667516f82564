/*
 * Passes one alpha value down to sprites, particle systems and images. AlphaControl gathers its
 * targets in wake() and hands them its alpha on each update(); the helpers then apply it to their
 * own object in their update(), while images are set directly.
 */
#include "client/board_view/effects/alpha_control.h"

#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/scene/sprite_renderer.h"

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
    // In other modes the start colour stays as it is, whatever alpha says.
    if (colour.mode == Mode::Colour || colour.mode == Mode::TwoColours) {
        colour.colour.a = colour.lowerColour.a = std::clamp(alpha, 0.f, 1.f);
    }
}

void AlphaControl::wake() {
    // The lists are filled here and not renewed in update().
    sprites = getAllInChildren<AlphaControlHelperSprite>();
    particles = getAllInChildren<AlphaControlHelperParticles>();
    images = getAllInChildren<Engine::Image>();
}

void AlphaControl::update() {
    for (const auto& sprite : sprites) sprite->alpha = alpha;
    for (const auto& system : particles) system->alpha = alpha;
    for (const auto& image : images) {
        // Reading the colour first keeps red, green and blue. Unlike in the helpers, the alpha is
        // not clamped here.
        Engine::Colour colour = image->colour();
        colour.a = alpha;
        image->setColour(colour);
    }
}

} // namespace Highfold
