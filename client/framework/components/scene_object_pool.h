#pragma once

#include "client/framework/components/behaviour.h"
#include "client/framework/tasks/time_manager.h"

#include <cstdint>
#include <deque>
#include <memory>
#include <unordered_map>
#include <vector>

namespace Kesmar {

// On every object that a pool has made.
class PooledSceneObject : public Behaviour {
public:
    int PoolId() const { return m_poolId; } // the id of the template
    void SetPoolId(int id) { m_poolId = id; }
    bool IsPooled() const { return m_isPooled; }
    void SetPooled(bool pooled); // deactivates it while it is pooled

    // How often it has been handed out. A delayed return asks whether the object is still with the same user.
    int Uses() const { return m_uses; }
    void CountUse() { ++m_uses; }

private:
    int m_poolId = 0;
    bool m_isPooled = true;
    int m_uses = 0;

    BOOST_DESCRIBE_CLASS(PooledSceneObject, (Behaviour), (), (), ())
};

// Keeps objects that have been used for the next use: one queue for each template.
class SceneObjectPool : public Behaviour {
public:
    using SceneObject = Engine::Ref<Engine::SceneObject>;

    struct PreloadConfig {
        SceneObject blueprint;
        int instances = 0;
    };

    // How many objects `New` had to make in the last frame in which it had to.
    struct InstantiationStats {
        std::int64_t frame = 0;
        int count = 0;
    };

    class Pool {
    public:
        Pool(SceneObject blueprint, InstantiationStats& stats, Engine::Ref<Engine::Transform> parent)
            : m_blueprint(blueprint), m_stats(stats), m_parent(parent) {}
        SceneObject New();
        Engine::Ref<PooledSceneObject> CreateInstance();
        void Dispose(Engine::Ref<PooledSceneObject> marker);
        bool HasInstances() const { return !m_instances.empty(); }

    private:
        friend class SceneObjectPool;
        const SceneObject m_blueprint;
        std::deque<Engine::Ref<PooledSceneObject>> m_instances;
        InstantiationStats& m_stats;
        const Engine::Ref<Engine::Transform> m_parent;
    };

    static Engine::Ref<SceneObjectPool> Instance();

    // An active copy of the template, below the pool: give it another parent.
    static SceneObject New(SceneObject blueprint);
    static bool HasInstances(SceneObject blueprint);
    // Gives it back: at once, or switched off at once and free for others half a second later.
    static void Dispose(SceneObject instance, bool immediate = false);
    static void Dispose(SceneObject instance, float delay, Managers::Clock* clock = nullptr);
    static void PreLoad(const std::vector<PreloadConfig>& configs);

    Pool& CreatePool(SceneObject blueprint, int numInstances); // throws when the template has one
    Pool* GetPool(SceneObject blueprint) const;
    const InstantiationStats& Stats() const { return m_stats; }

    void OnAwake() override;
    void OnDestroy() override;

private:
    void DisposeLater(SceneObject instance, Engine::Ref<PooledSceneObject> marker, Pool& pool);

    std::vector<PreloadConfig> m_preloadConfigs;
    std::unordered_map<int, std::unique_ptr<Pool>> m_pools; // by the id of the template
    InstantiationStats m_stats;

    BOOST_DESCRIBE_CLASS(SceneObjectPool, (Behaviour), (), (), (m_preloadConfigs))
};
BOOST_DESCRIBE_STRUCT(SceneObjectPool::PreloadConfig, (), (blueprint, instances))

} // namespace Kesmar
