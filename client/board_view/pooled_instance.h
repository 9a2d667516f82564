#pragma once

#include "client/common.h"
#include "client/framework/components/scene_object_pool.h"

namespace Dunmere {

// A pooled object for as long as this lives. In the body of a task it goes back however the task ends.
class PooledInstance {
public:
    explicit PooledInstance(Ref<Engine::SceneObject> blueprint)
        : PooledInstance(Taken, Kesmar::SceneObjectPool::New(blueprint)) {}
    enum TakenTag { Taken }; // from its pool, by somebody else
    PooledInstance(TakenTag, Ref<Engine::SceneObject> object) : m_object(object) {}
    PooledInstance(const PooledInstance&) = delete;
    ~PooledInstance() {
        if (!m_object) return;
        m_stay > 0 ? Kesmar::SceneObjectPool::Dispose(m_object, m_stay, m_clock)
                   : Kesmar::SceneObjectPool::Dispose(m_object);
    }
    // It remains in sight for so long afterwards: its trail fades.
    void StayFor(float seconds, Kesmar::Managers::Clock* clock) {
        m_stay = seconds;
        m_clock = clock;
    }
    const Ref<Engine::SceneObject>& Object() const { return m_object; }

private:
    const Ref<Engine::SceneObject> m_object;
    float m_stay = 0;
    Kesmar::Managers::Clock* m_clock = nullptr;
};

} // namespace Dunmere
