/*
 * Hands out copies of templates and takes them back for reuse, with one queue for each template
 * id. `New` finds or creates the pool, takes an idle object or makes one, and activates it.
 * `Dispose` reads the template id from the object's marker to find the way back to the queue.
 * Returns may be delayed, so the marker's use count tells a pending return whether the object has
 * meanwhile gone to another user.
 */
#include "client/framework/components/scene_object_pool.h"

#include "client/framework/support/scene_object_extensions.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/loop/time.h"
#include "engine/objects/scenes.h"
#include "engine/objects/transform.h"

#include <stdexcept>

namespace Kesmar {

static Engine::PerRun<Engine::Ref<SceneObjectPool>> s_instance;

void PooledSceneObject::SetPooled(bool pooled) {
    m_isPooled = pooled;
    object()->setActive(!pooled);
}

// Looks for a pool in the scene before it makes one, so that a pool with preload settings is
// preferred to an empty new one.
Engine::Ref<SceneObjectPool> SceneObjectPool::Instance() {
    if (*s_instance) return *s_instance;
    if (const auto found = Engine::find<SceneObjectPool>()) return *s_instance = found;
    return *s_instance = Engine::make("SceneObjectPool")->add<SceneObjectPool>();
}

void SceneObjectPool::OnAwake() {
    *s_instance = this;
    for (const PreloadConfig& config : m_preloadConfigs) CreatePool(config.blueprint, config.instances);
}

void SceneObjectPool::OnDestroy() {
    // Only the current pool clears the reference; another one that goes away leaves it alone.
    if (*s_instance == this) *s_instance = nullptr;
    Behaviour::OnDestroy();
}

SceneObjectPool::Pool& SceneObjectPool::CreatePool(SceneObject blueprint, int numInstances) {
    const auto [place, isNew] = m_pools.try_emplace(blueprint.id());
    if (!isNew) throw std::invalid_argument("There is already a pool of " + blueprint->name());
    // The pools share one `m_stats`, so the count covers all templates together. Entries are never
    // erased, so a reference to a pool holds as long as this component.
    Pool& pool = *(place->second = std::make_unique<Pool>(blueprint, m_stats, transform()));
    for (int i = 0; i < numInstances; ++i) {
        const auto marker = pool.CreateInstance();
        marker->SetPooled(true);
        // Filled directly rather than through `New`, so these objects count neither as uses nor in
        // the statistics.
        pool.m_instances.push_back(marker);
    }
    return pool;
}

SceneObjectPool::Pool* SceneObjectPool::GetPool(SceneObject blueprint) const {
    const auto found = m_pools.find(blueprint.id());
    return found == m_pools.end() ? nullptr : found->second.get();
}

SceneObjectPool::SceneObject SceneObjectPool::New(SceneObject blueprint) {
    const auto instance = Instance();
    Pool* pool = instance->GetPool(blueprint);
    return (pool ? *pool : instance->CreatePool(blueprint, 0)).New();
}

bool SceneObjectPool::HasInstances(SceneObject blueprint) {
    const Pool* pool = Instance()->GetPool(blueprint);
    return pool && pool->HasInstances();
}

void SceneObjectPool::PreLoad(const std::vector<PreloadConfig>& configs) {
    for (const PreloadConfig& config : configs) {
        std::vector<SceneObject> taken;
        for (int i = 0; i < config.instances; ++i) taken.push_back(New(config.blueprint));
        // Given back only after all have been taken; otherwise each `New` could return the same
        // object again. Idle objects are used too: with two idle and three asked for, only one is
        // made.
        for (const SceneObject& instance : taken) Dispose(instance, true);
    }
}

// Giving back

void SceneObjectPool::Dispose(SceneObject instance, bool immediate) {
    if (!instance) return;
    // Reads the reference instead of calling `Instance`, so that giving something back does not
    // create a pool. Without one the object is destroyed.
    const auto owner = *s_instance;
    if (!owner) return Engine::destroy(instance);
    const auto marker = instance->get<PooledSceneObject>();
    if (!marker) {
        Engine::Log::warning("Trying to dispose a non-pooled object: " + instance->name());
        return Engine::destroy(instance);
    }
    const auto found = owner->m_pools.find(marker->PoolId());
    // The marker can name a template for which this pool has no queue, for instance when another
    // pool made the object.
    if (found == owner->m_pools.end()) return Engine::destroy(instance);
    Pool& pool = *found->second;
    if (immediate) {
        pool.Dispose(marker);
    } else {
        owner->DisposeLater(instance, marker, pool);
    }
}

void SceneObjectPool::DisposeLater(SceneObject instance, Engine::Ref<PooledSceneObject> marker, Pool& pool) {
    instance->setActive(false);
    const auto giveBack = [&pool, marker, uses = marker->Uses()] {
        // An immediate return within the half second can free the object for a new user. Its count
        // then goes from 1 to 2, and this late return leaves it alone.
        if (marker && marker->Uses() == uses) pool.Dispose(marker);
    };
    Invoke(object(), giveBack, 0.5f);
}

// The delay comes on top of the half second in `DisposeLater`: with a delay of 2 the object is
// switched off after 2 seconds and free after about 2.5.
void SceneObjectPool::Dispose(SceneObject instance, float delay, Managers::Clock* clock) {
    const auto owner = *s_instance;
    if (!owner || !instance) return;
    const auto marker = instance->get<PooledSceneObject>();
    const auto dispose = [instance, marker, uses = marker ? marker->Uses() : 0] {
        // An object without a marker is passed on as well, and `Dispose` then warns and destroys
        // it.
        if (instance && (!marker || marker->Uses() == uses)) Dispose(instance, false);
    };
    Invoke(owner->object(), dispose, delay, clock);
}

// One template

SceneObjectPool::SceneObject SceneObjectPool::Pool::New() {
    Engine::Ref<PooledSceneObject> marker;
    // Queued objects may have been destroyed in the meantime, so empty references are dropped
    // until a live one turns up. The one idle longest goes first.
    while (!marker && !m_instances.empty()) {
        marker = m_instances.front();
        m_instances.pop_front();
    }
    if (!marker) {
        marker = CreateInstance();
        const std::int64_t frame = Engine::Time::frame();
        // Two objects made in frame 120 give {120, 2}; the next one, in frame 125, starts again
        // with {125, 1}.
        m_stats = {frame, frame == m_stats.frame ? m_stats.count + 1 : 1};
    }
    // Counted before activation, so that returns pending from the former use are already out of
    // date when the object becomes active.
    marker->CountUse();
    marker->SetPooled(false);
    return marker->object();
}

Engine::Ref<PooledSceneObject> SceneObjectPool::Pool::CreateInstance() {
    const auto instance = Engine::instantiate(m_blueprint, m_parent);
    // The template may carry a marker already, and a second one is not wanted.
    const auto marker = GetOrAddComponent<PooledSceneObject>(instance);
    marker->SetPoolId(m_blueprint.id());
    return marker;
}

void SceneObjectPool::Pool::Dispose(Engine::Ref<PooledSceneObject> marker) {
    // A second return is ignored. Otherwise the object would stand in the queue twice and go to
    // two users.
    if (marker->IsPooled()) return;
    marker->SetPooled(true);
    marker->transform()->setParent(m_parent, Engine::Keep::Local);
    m_instances.push_back(marker);
}

} // namespace Kesmar
