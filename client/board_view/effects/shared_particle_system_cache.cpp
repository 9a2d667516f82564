/*
 * Lets many bursts of the same particle effect share one instance. The first Emit for a blueprint
 * makes the instance and lets it play; later ones only emit its bursts at the new position. Bursts
 * that start late wait in a list, which OnLateUpdate counts down.
 */
#include "client/board_view/effects/shared_particle_system_cache.h"

#include "client/framework/components/scene_object_pool.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/effects/destroy_on_particle_system_end.h"
#include "client/piece_visuals/effects/destroy_timer.h"

#include <cmath>

namespace Dunmere {

using Engine::ParticleSystem;

// Both bases have their own OnDestroy, and each is called by name.
void SharedParticleSystemCache::OnDestroy() {
    SingletonBehaviour::OnDestroy();
    Behaviour::OnDestroy();
}

void SharedParticleSystemCache::Emit(SceneObject blueprint, Vector3 position, Clock* clock) {
    const auto [entry, isNew] = m_blueprintToInstance.try_emplace(blueprint->id());
    if (isNew) {
        entry->second = MakeInstance(blueprint, position); // plays by itself
        return;
    }
    for (const System& system : entry->second) {
        if (!system) continue;
        // A system that simulates in local space needs the point in its own coordinates; others
        // take the world position as it is.
        const Vector3 place =
            system->space == ParticleSystem::Space::Local ? system->pose().inverse().point(position) : position;
        for (const ParticleSystem::Burst& burst : system->bursts) {
            // Rounds up, so 2.5 becomes 3 and a small fraction still gives one particle.
            const int count = int(std::ceil(burst.count.constant));
            if (burst.time > 0) {
                // The place is fixed now, even if the system moves before the burst is due. The
                // clock is kept as a bare pointer and has to live until then.
                m_scheduledEmissions.push_back({system, place, count, burst.time, clock});
            } else {
                system->emit(count, place);
            }
        }
    }
}

std::vector<SharedParticleSystemCache::System> SharedParticleSystemCache::MakeInstance(SceneObject blueprint,
                                                                                       Vector3 position) {
    const SceneObject instance = Kesmar::SceneObjectPool::New(blueprint);
    instance->transform()->setParent(transform());
    instance->transform()->setPosition(position);
    // These would remove the instance after its first run, but it has to stay for later calls.
    if (const auto remover = instance->get<DestroyOnParticleSystemEnd>()) Engine::destroyNow(remover);
    if (const auto remover = instance->get<DestroyTimer>()) Engine::destroyNow(remover);
    return instance->getAllInChildren<ParticleSystem>();
}

void SharedParticleSystemCache::OnLateUpdate() {
    // Backwards, so that erasing an entry does not skip another.
    for (std::size_t i = m_scheduledEmissions.size(); i-- > 0;) {
        ScheduledEmission& emission = m_scheduledEmissions[i];
        // If the system is gone, its entry is dropped without emitting.
        if (emission.particleSystem) {
            emission.timeLeft -= (emission.clock ? emission.clock : GameTimeManager::DefaultClock())->Dt();
            // A burst due in 0.5 s with steps of 0.2 s comes in the third update, when -0.1 is
            // left.
            if (emission.timeLeft > 0) continue;
            emission.particleSystem->emit(emission.count, emission.place);
        }
        m_scheduledEmissions.erase(m_scheduledEmissions.begin() + std::ptrdiff_t(i));
    }
}

} // namespace Dunmere
