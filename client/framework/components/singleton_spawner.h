/*
 * Declares the component that instantiates singleton blueprints on waking, first a common list and
 * then a list filtered by device family.
 */
#pragma once

#include "client/framework/components/behaviour.h"
#include "client/framework/platform/device_info.h"

#include <vector>

namespace Kesmar::Managers {

// Stands in the first scene and brings the singletons that have templates.
class SingletonSpawner : public Behaviour {
public:
    // Spawned if the active family is among the platforms, so an entry with an empty list is not
    // spawned on any device.
    struct PlatformSingleton {
        std::vector<Platform::DeviceInfo::DeviceFamily> platforms;
        Engine::Ref<Engine::SceneObject> singleton;
    };

    void OnAwake() override;

private:
    void SpawnPlatformSingletons();
    static void Spawn(Engine::Ref<Engine::SceneObject> blueprint);

    std::vector<Engine::Ref<Engine::SceneObject>> m_commonSingletons;
    std::vector<PlatformSingleton> m_platformSingletons;
    // Set on waking and left out of the described members below.
    Engine::Ref<Engine::Transform> m_transform;

    BOOST_DESCRIBE_CLASS(SingletonSpawner, (Behaviour), (), (), (m_commonSingletons, m_platformSingletons))
};
BOOST_DESCRIBE_STRUCT(SingletonSpawner::PlatformSingleton, (), (platforms, singleton))

} // namespace Kesmar::Managers
