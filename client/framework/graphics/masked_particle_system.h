#pragma once

#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/graphic.h"

namespace Dunmere {

// Draws the particles of its object as a part of a canvas, so that masks clip them and other graphics cover them. They
// run on real time, whatever the scale of the game's.
class MaskedParticleSystem : public Engine::Graphic {
public:
    bool Initialize(); // false without a particle system

    void wake() override;
    void lateUpdate() override;
    void destroyed() override;

protected:
    void fill(std::vector<Engine::Vertex>& quads) override;
    Engine::Ref<Engine::Texture> mainTexture() const override { return m_currentTexture; }

private:
    static constexpr int _MAX_PARTICLES = 5000;

    Engine::Rect FrameOf(const Engine::Particle& particle) const; // the part of the texture that it shows

    Engine::Ref<Engine::ParticleSystem> m_particleSystem;
    Engine::Ref<Engine::Material> m_currentMaterial;
    Engine::Ref<Engine::Texture> m_currentTexture;

    BOOST_DESCRIBE_CLASS(MaskedParticleSystem, (Engine::Graphic), (), (), ())
};

} // namespace Dunmere
