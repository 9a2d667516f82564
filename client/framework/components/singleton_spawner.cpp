/*
 * Makes its own object a root that outlives scene loads, then instantiates the common blueprints
 * and those listed for the active device family. Its object is destroyed at the end if it has no
 * children.
 */
#include "client/framework/components/singleton_spawner.h"

#include "engine/objects/scenes.h"
#include "engine/objects/transform.h"

#include <algorithm>

namespace Kesmar::Managers {

void SingletonSpawner::OnAwake() {
    m_transform = transform();
    m_transform->setParent(nullptr);
    Engine::keep(object());
    for (const auto& blueprint : m_commonSingletons) Spawn(blueprint);
    SpawnPlatformSingletons();
    if (m_transform->childCount() == 0) Engine::destroy(object());
}

void SingletonSpawner::SpawnPlatformSingletons() {
    const auto family = Platform::DeviceInfo::ActiveDeviceFamily();
    for (const PlatformSingleton& entry : m_platformSingletons) {
        if (std::find(entry.platforms.begin(), entry.platforms.end(), family) != entry.platforms.end()) {
            Spawn(entry.singleton);
        }
    }
}

void SingletonSpawner::Spawn(Engine::Ref<Engine::SceneObject> blueprint) {
    // The name is the key: a blueprint is left out if an object of its name is found, so listing
    // one twice brings one instance.
    if (!blueprint || Engine::find(blueprint->name())) return;
    const auto object = Engine::instantiate(blueprint);
    object->setName(blueprint->name());
    object->setActive(true);
}

} // namespace Kesmar::Managers
