#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/framework/tasks/time_manager.h"
#include "engine/drawing/particles/particle_system.h"

#include <unordered_map>
#include <vector>

namespace Dunmere {

// Plays effects of particles without an object for each: every template has one instance for the whole level, into
// which later plays throw their bursts.
class SharedParticleSystemCache
    : public Kesmar::SingletonBehaviour<SharedParticleSystemCache, Kesmar::SingletonScopeScene> {
public:
    using Clock = Kesmar::Managers::Clock;
    using SceneObject = Ref<Engine::SceneObject>;

    void OnAwake() override { RegisterLateUpdate(); }
    void OnLateUpdate() override;
    void OnDestroy() override;

    // Bursts that come later count on the clock; none: the default one.
    void Emit(SceneObject blueprint, Vector3 position, Clock* clock);

private:
    using System = Ref<Engine::ParticleSystem>;
    struct ScheduledEmission {
        System particleSystem;
        Vector3 place; // as the system has it
        int count;
        float timeLeft;
        Clock* clock;
    };

    std::vector<System> MakeInstance(SceneObject blueprint, Vector3 position);

    std::unordered_map<int, std::vector<System>> m_blueprintToInstance; // by the id of the template
    std::vector<ScheduledEmission> m_scheduledEmissions;

    BOOST_DESCRIBE_CLASS(SharedParticleSystemCache, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
