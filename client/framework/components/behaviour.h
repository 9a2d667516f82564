#pragma once

#include "engine/objects/scene_object.h"

namespace Kesmar {

// Base of the client's components. Instead of a frame hook of the engine's each, they register for passes that the
// update manager makes: in the order of registration, and also while they are disabled or inactive.
class Behaviour : public Engine::Component {
public:
    virtual void OnAwake() {}
    virtual void OnStart() {}
    virtual void OnDestroy(); // unregisters
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    virtual void OnEnable() {}

    void RegisterUpdate();
    void RegisterHighPriorityUpdate(); // before all others
    void UnregisterUpdate();
    void RegisterLateUpdate();
    void RegisterHighPriorityLateUpdate();
    void UnregisterLateUpdate();

    // Destroys the object, or the whole object of the component, if it exists, and clears the reference.
    static void Destroy(Engine::Ref<Engine::SceneObject>& object);
    template<class T> static void DestroyObject(Engine::Ref<T>& component) {
        if (!component) return;
        Engine::destroy(component->object());
        component = nullptr;
    }

private:
    void wake() final { OnAwake(); }
    void start() final { OnStart(); }
    void destroyed() final { OnDestroy(); }
    void enable() final { OnEnable(); }

    bool m_updateRegistered = false;
    bool m_lateUpdateRegistered = false;

    BOOST_DESCRIBE_CLASS(Behaviour, (Engine::Component), (), (), ())
};

} // namespace Kesmar
