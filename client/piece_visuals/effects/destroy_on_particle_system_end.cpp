/*
 * Looks up the particle systems once on waking, then checks after each update whether one is still
 * alive.
 */
#include "client/piece_visuals/effects/destroy_on_particle_system_end.h"

#include "client/framework/components/scene_object_pool.h"

#include <algorithm>

namespace Dunmere {

void DestroyOnParticleSystemEnd::OnAwake() {
    m_particleSystems = getAll<Engine::ParticleSystem>();
    RegisterLateUpdate();
}

void DestroyOnParticleSystemEnd::OnLateUpdate() {
    // An inactive object is left alone. With no systems at all, an active one goes at the first
    // check.
    const bool isOver = object()->isActive() && std::none_of(m_particleSystems.begin(), m_particleSystems.end(),
                                                             [](const auto& system) { return system->isAlive(); });
    if (!isOver) return;
    if (m_poolInsteadOfDestroy) {
        Kesmar::SceneObjectPool::Dispose(object());
    } else {
        Engine::destroy(object());
    }
}

} // namespace Dunmere
