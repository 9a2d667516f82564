/*
 * Declares a component that polls its particle systems in the late update and then pools or
 * destroys its object.
 */
#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "engine/drawing/particles/particle_system.h"

namespace Dunmere {

// Removes its object when its particles are gone.
class DestroyOnParticleSystemEnd : public Kesmar::Behaviour {
public:
    void OnAwake() override;
    void OnLateUpdate() override;

private:
    bool m_poolInsteadOfDestroy = false;
    // Filled in OnAwake; systems added later are not watched.
    std::vector<Ref<Engine::ParticleSystem>> m_particleSystems;

    BOOST_DESCRIBE_CLASS(DestroyOnParticleSystemEnd, (Kesmar::Behaviour), (), (), (m_poolInsteadOfDestroy))
};

} // namespace Dunmere
