#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/content/resources.h"
#include "engine/log/log.h"
#include "engine/loop/main_thread.h"
#include "engine/loop/per_run.h"
#include "engine/objects/scenes.h"

#include <stdexcept>
#include <string>

namespace Kesmar {

// Says how long a singleton lives.
class SingletonScope {
public:
    virtual ~SingletonScope() = default;
    virtual void OnAwake(Engine::Ref<Engine::Component> target) const = 0;
    virtual bool IsGameScope() const = 0;
};

// The instance survives scene loads. Once it is destroyed, there is none for the rest of the run.
class SingletonScopeGame final : public SingletonScope {
public:
    void OnAwake(Engine::Ref<Engine::Component> target) const override;
    bool IsGameScope() const override { return true; }
};

// The instance goes with its scene, and the next scene gets another one on demand.
class SingletonScopeScene final : public SingletonScope {
public:
    void OnAwake(Engine::Ref<Engine::Component>) const override {}
    bool IsGameScope() const override { return false; }
};

// A component of which there is one. Whoever asks for it first finds it in the scenes, or makes it from the template
// that is called like its class, or as an empty object of that name.
template<class T, class Scope> class SingletonBehaviour : public Behaviour {
public:
    static Engine::Ref<T> Instance();
    static bool IsInstantiated() { return bool(state->sm_instance); }
    static void PreWarm() {
        if (!Instance()) Engine::Log::error("PreWarm failed: " + std::string(Base::typeName<T>()));
    }
    static Engine::Ref<Engine::SceneObject> GetSingletonContainerObject() { return Engine::make(Name()); }

    // The next one who asks gets a new instance.
    void DestroySingleton() {
        if (!state->sm_instance) return;
        state->sm_isBeingManuallyDestroyed = true;
        Engine::destroy(state->sm_instance->object());
        state->sm_instance = nullptr;
    }

    void OnDestroy() override {
        HandleAppQuit();
        state->sm_isBeingManuallyDestroyed = false;
    }
    virtual void OnShutdown() {}

private:
    static std::string Name() { return std::string(Base::shortTypeName<T>()); }
    static Engine::Ref<T> Make();
    void HandleAppQuit();
    void appQuits() final { HandleAppQuit(); }

    struct State {
        Engine::Ref<T> sm_instance;
        bool sm_applicationIsQuitting = false;
        bool sm_isBeingManuallyDestroyed = false;
    };
    static inline Engine::PerRun<State> state;
};

template<class T, class Scope> Engine::Ref<T> SingletonBehaviour<T, Scope>::Instance() {
    Engine::mustBeMainThread();
    if (state->sm_instance) return state->sm_instance;
    if (state->sm_applicationIsQuitting) return nullptr;
    const auto found = Engine::findAll<T>();
    if (found.size() > 1) throw std::logic_error("Detected multiple instances of singleton type " + Name());
    if (found.empty()) {
        state->sm_instance = Make();
        Scope().OnAwake(state->sm_instance);
    } else {
        state->sm_instance = found.front();
    }
    return state->sm_instance;
}

template<class T, class Scope> Engine::Ref<T> SingletonBehaviour<T, Scope>::Make() {
    const auto blueprint = Engine::Resources::blueprint(Name());
    if (!blueprint) return GetSingletonContainerObject()->template add<T>();
    const auto object = Engine::instantiate(blueprint);
    object->setName(Name());
    const Engine::Ref<T> instance = object->template get<T>();
    if (!instance) {
        throw std::runtime_error("There doesn't seem to be a " + Name() + " component on the " + Name() +
                                 " blueprint.");
    }
    return instance;
}

template<class T, class Scope> void SingletonBehaviour<T, Scope>::HandleAppQuit() {
    if (state->sm_isBeingManuallyDestroyed || !Scope().IsGameScope()) return;
    state->sm_applicationIsQuitting = true;
    Engine::Log::info("Singleton destroyed: " + Name());
    OnShutdown();
}

} // namespace Kesmar
