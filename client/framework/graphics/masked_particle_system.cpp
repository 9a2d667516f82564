/*
 * Simulates a particle system by hand each frame and turns its particles into quads of a canvas
 * graphic. Waking finds the particle system and switches off its own renderer; each late update
 * then advances the simulation, asks for a redraw and looks for a changed material or texture.
 * Filling the quads takes the place, turn and sheet frame of each particle.
 */
#include "client/framework/graphics/masked_particle_system.h"

#include "engine/loop/time.h"

#include <algorithm>
#include <cmath>

namespace Dunmere {

using Engine::ParticleSystem;
using Engine::Vector2;

// Null means that the material has no main texture property; a property without a texture gives
// white.
static Engine::Ref<Engine::Texture> TextureOf(const Engine::Ref<Engine::Material>& material) {
    if (!material || !material->has("_MainTex")) return nullptr;
    const auto texture = material->mainTexture();
    return texture ? texture : Engine::Texture::white();
}

void MaskedParticleSystem::wake() {
    Graphic::wake();
    // The other methods use the particle system unchecked, so the component is disabled when there
    // is none.
    if (!Initialize()) setEnabled(false);
}

bool MaskedParticleSystem::Initialize() {
    if (m_particleSystem) return true;
    m_particleSystem = get<ParticleSystem>();
    if (!m_particleSystem) return false;
    m_particleSystem->maxParticles = std::min(m_particleSystem->maxParticles, _MAX_PARTICLES);
    m_particleSystem->scaling = ParticleSystem::Scaling::Hierarchy;
    // Otherwise the particles would be drawn twice, once outside the canvas.
    if (const auto renderer = get<Engine::ParticleRenderer>()) renderer->setEnabled(false);

    m_currentMaterial = material();
    m_currentTexture = TextureOf(m_currentMaterial);
    return true;
}

void MaskedParticleSystem::lateUpdate() {
    m_particleSystem->simulate(Engine::Time::unscaledDelta(), false, false);
    redraw();
    if (material() != m_currentMaterial || TextureOf(m_currentMaterial) != m_currentTexture) {
        // Initialize returns at once while this is set, so it is emptied to have the material and
        // texture read again.
        m_particleSystem = nullptr;
        Initialize();
    }
}

void MaskedParticleSystem::destroyed() {
    m_currentMaterial = nullptr;
    m_currentTexture = nullptr;
    Graphic::destroyed();
}

Engine::Rect MaskedParticleSystem::FrameOf(const Engine::Particle& particle) const {
    if (!m_particleSystem->sheet) return {{0, 0}, {1, 1}};
    const ParticleSystem::Sheet& sheet = *m_particleSystem->sheet;
    const Engine::ParticleNumber& film = sheet.frameOverTime;
    const float rest = particle.life / particle.startLife, age = 1 - rest;
    float progress = film.lowerCurve     ? film.lowerCurve.at(age)
                     : film.curve        ? film.curve.at(age)
                     : film.constant > 0 ? film.constant - rest
                                         : age;
    progress *= float(sheet.cycles);
    // Keeps the fraction, so that cycles repeat: 2 cycles at progress 0.75 give 1.5, which becomes
    // 0.5.
    progress -= std::floor(progress);

    const int across = std::max(sheet.across, 1), count = across * std::max(sheet.down, 1);
    int frame = sheet.rows == ParticleSystem::Sheet::Rows::Whole ? int(progress * float(count))
                                                                 : int(progress * float(across)) + sheet.row * across;
    // The remainder brings a row beyond the sheet back into it. On a sheet 4 across and 2 down,
    // progress 0.5 over the whole sheet gives frame 4, which is column 0 of row 1, at offset (0,
    // 0.5) with size (0.25, 0.5).
    frame = std::max(frame, 0) % count;
    const Vector2 size(1 / float(across), float(across) / float(count));
    return {Vector2(float(frame % across), float(frame / across)) * size, size};
}

void MaskedParticleSystem::fill(std::vector<Engine::Vertex>& quads) {
    const bool isLocal = m_particleSystem->space == ParticleSystem::Space::Local;
    const Engine::Pose toLocal = isLocal ? Engine::Pose() : transform()->toWorld().inverse();
    const float unit = m_particleSystem->scaling == ParticleSystem::Scaling::Shape ? canvas()->scaleFactor() : 1;

    for (const Engine::Particle& particle : m_particleSystem->particles()) {
        const Vector2 place = Vector2(isLocal ? particle.position : toLocal.point(particle.position)) / unit;
        const float half = particle.size / 2, angle = -particle.rotation * Engine::Degrees;
        // Half the edges of the turned square. With size 10 and rotation 90, right is (0, -5) and
        // up is (5, 0), a clockwise turn.
        const Vector2 right(half * std::cos(angle), half * std::sin(angle)), up(-right.y, right.x);
        const Engine::Rect frame = FrameOf(particle);
        for (const Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
            // Maps corner values 0 and 1 to -1 and 1, so the square is centred on the particle.
            const Vector2 position = place + right * (corner.x * 2 - 1) + up * (corner.y * 2 - 1);
            quads.push_back({position, frame.min + frame.size * corner, particle.colour, corner});
        }
    }
}

} // namespace Dunmere
