/*
 * Hands out copies of materials, so that changes to a copy leave its source alone. Copies by
 * source are made once and kept; copies by id come from a queue of returned ones, or from the
 * source when that queue is empty. OnUpdate scrolls those copies by source that were first asked
 * for with a speed. Clear destroys what the maps and queues hold, and OnDestroy calls it.
 */
#include "client/framework/graphics/shared_material_cache.h"

#include <cmath>

namespace Kesmar {

SharedMaterialCache::Material SharedMaterialCache::Get(const Material& source, Engine::Vector2 offset,
                                                       Engine::Vector2 offsetSpeed, Clock* clock) {
    Material& shared = m_sharedMaterialToInstance[source];
    if (!shared) {
        shared = source->copy();
        if (offsetSpeed != Engine::Vector2()) m_materialsToUpdate.push_back({shared, offset, offsetSpeed, clock});
    }
    return shared;
}

SharedMaterialCache::Material SharedMaterialCache::Get(const Material& source, const std::string& id) {
    Material& copy = m_sharedMaterialsById[id];
    if (!copy) copy = NewFromPool(source);
    return copy;
}

// An id that is not held is ignored. The source chooses the queue, so it must be the one the copy
// was made from.
void SharedMaterialCache::Release(const Material& source, const std::string& id) {
    const auto found = m_sharedMaterialsById.find(id);
    if (found == m_sharedMaterialsById.end()) return;
    DisposeToPool(source, found->second);
    m_sharedMaterialsById.erase(found);
}

// The copy leaves the queue, so the caller has to keep track of it, as Get does under an id.
SharedMaterialCache::Material SharedMaterialCache::NewFromPool(const Material& source) {
    auto& pool = m_sharedMaterialPoolById[source];
    if (pool.empty()) return source->copy();
    const Material oldest = pool.front();
    pool.pop_front();
    return oldest;
}

void SharedMaterialCache::DisposeToPool(const Material& source, const Material& copy) {
    m_sharedMaterialPoolById[source].push_back(copy);
}

void SharedMaterialCache::Clear() {
    for (const auto& [source, copy] : m_sharedMaterialToInstance) Engine::destroy(copy);
    for (const auto& [id, copy] : m_sharedMaterialsById) Engine::destroy(copy);
    for (const auto& [source, pool] : m_sharedMaterialPoolById) {
        for (const Material& copy : pool) Engine::destroy(copy);
    }
    m_sharedMaterialToInstance.clear();
    m_sharedMaterialsById.clear();
    m_sharedMaterialPoolById.clear();
    m_materialsToUpdate.clear();
}

void SharedMaterialCache::OnAwake() {
    SingletonBehaviour::OnAwake();
    RegisterUpdate();
}

void SharedMaterialCache::OnDestroy() {
    Clear();
    SingletonBehaviour::OnDestroy();
}

void SharedMaterialCache::OnUpdate() {
    for (SharedMaterial& shared : m_materialsToUpdate) {
        const Engine::Vector2 way =
            shared.m_offsetSpeed * (shared.m_clock ? shared.m_clock->Dt() : Engine::Time::delta());
        // fmod keeps each offset between -1 and 1 however long it runs, with its sign: 0.9 and a
        // way of 0.3 give 0.2.
        shared.m_offset = {std::fmod(shared.m_offset.x + way.x, 1.f), std::fmod(shared.m_offset.y + way.y, 1.f)};
        shared.material->setTextureOffset("_MainTex", shared.m_offset);
    }
}

} // namespace Kesmar
