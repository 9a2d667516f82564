#pragma once

#include "client/framework/scene_object_pool.h"

namespace Dunmere {

// A pooled object for as long as this lives. In the body of a task it goes back however the task ends.
class PooledInstance {
public:
    explicit PooledInstance(Engine::Ref<Engine::SceneObject> blueprint)
        : m_object(Kesmar::SceneObjectPool::New(blueprint)) {}
    PooledInstance(const PooledInstance&) = delete;
    ~PooledInstance() {
        if (m_object) Kesmar::SceneObjectPool::Dispose(m_object);
    }
    const Engine::Ref<Engine::SceneObject>& Object() const { return m_object; }

private:
    const Engine::Ref<Engine::SceneObject> m_object;
};

} // namespace Dunmere
