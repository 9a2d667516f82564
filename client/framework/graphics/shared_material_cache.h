#pragma once

#include "client/framework/tasks/time_manager.h"
#include "engine/drawing/assets/material.h"

#include <deque>
#include <string>
#include <unordered_map>
#include <vector>

namespace Kesmar {

// Copies of materials for the pieces of a scene: one for all who ask for the same material, which may scroll its
// texture, and others by id, which are used again when they are given back. All of them end with the scene.
class SharedMaterialCache : public SingletonBehaviour<SharedMaterialCache, SingletonScopeScene> {
public:
    using Material = Engine::Ref<Engine::Material>;
    using Clock = Managers::Clock;

    Material Get(const Material& source) { return Get(source, {}, {}, nullptr); }
    // Who asks first decides about the scrolling: lengths of the texture a second. Without a clock it runs on the time
    // of the engine.
    Material Get(const Material& source, Engine::Vector2 offset, Engine::Vector2 offsetSpeed, Clock* clock);
    Material Get(const Material& source, const std::string& id);
    void Release(const Material& source, const std::string& id);

    Material NewFromPool(const Material& source); // as it was given back
    void DisposeToPool(const Material& source, const Material& copy);

    void Clear();

    void OnAwake() override;
    void OnDestroy() override;
    void OnUpdate() override;

private:
    struct SharedMaterial {
        Material material;
        Engine::Vector2 m_offset, m_offsetSpeed;
        Clock* m_clock = nullptr;
    };

    std::unordered_map<Material, Material> m_sharedMaterialToInstance;
    std::unordered_map<Material, std::deque<Material>> m_sharedMaterialPoolById; // by the source
    std::unordered_map<std::string, Material> m_sharedMaterialsById;
    std::vector<SharedMaterial> m_materialsToUpdate;

    BOOST_DESCRIBE_CLASS(SharedMaterialCache, (Behaviour), (), (), ())
};

} // namespace Kesmar
