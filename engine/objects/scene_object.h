#pragma once

#include "base/describe.h"
#include "base/function_ref.h"
#include "engine/objects/object.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class SceneObject;
class Transform;

// Whether a look-up or a search sees what is not active in the hierarchy.
enum class See : bool { Active, All };

// A part of a scene object. The engine calls its hooks; a subclass overrides those that it needs.
class Component : public Object {
public:
    virtual void wake() {}       // once, when the object is active in the hierarchy for the first time
    virtual void start() {}      // once, before the first `update`, never inside the call that made the component
    virtual void enable() {}     // whenever it begins to be enabled on an active object
    virtual void disable() {}    // whenever that ends, also before its destruction
    virtual void destroyed() {}  // once, when it is destroyed, if it has ever woken
    virtual void update() {}     // each frame while enabled and active
    virtual void lateUpdate() {} // the same, after all animation
    virtual void appPaused(bool) {}
    virtual void appFocused(bool) {}
    virtual void appQuits() {}
    virtual void childrenChanged() {} // children of its object were added, removed or put in another order
    virtual void rectChanged() {}     // its object's rectangle in a canvas has another size

    Ref<SceneObject> object() const;
    Ref<Transform> transform() const;
    const std::string& name() const override;
    void setName(std::string name) override;

    bool enabled() const { return m_state & Enabled; }
    void setEnabled(bool enabled);
    bool isActive() const; // enabled, and its object active in the hierarchy

    // The same look-ups as on its object.
    template<class T> Ref<T> get() const;
    template<class T> std::vector<Ref<T>> getAll() const;
    template<class T> Ref<T> getInChildren(See see = See::Active) const;
    template<class T> std::vector<Ref<T>> getAllInChildren(See see = See::Active) const;
    template<class T> Ref<T> getInParents(See see = See::Active) const;

private:
    friend class Class;
    friend class Routine;
    friend class SceneObject;
    friend class TreeReader;
    friend class World;

    // A hook that T does not override still has the type of the one above; one that we may not name counts as
    // overridden.
    template<class T> static constexpr unsigned overridden();

    enum State : std::uint8_t {
        Enabled = 1,
        Woken = 2,     // its wake-up has begun
        Waking = 4,    // and has not returned yet
        On = 8,        // it is enabled on an active object, and its enable hook has been called
        Started = 16,  // its start hook has been called
        Routines = 32, // it has run routines
        Doomed = 64,   // marked for destruction, alone
        Ended = 128    // its destroy hook has been called
    };

    SceneObject* m_object = nullptr;
    std::uint32_t m_order = 0; // in which the wake-ups began
    std::uint8_t m_state = Enabled;

    BOOST_DESCRIBE_CLASS(Component, (), (), (), ())
};

// A thing in a scene, or in a template: a name, a place in the hierarchy, and components.
class SceneObject final : public Object {
public:
    const std::string& name() const override { return m_name; }
    void setName(std::string name) override { m_name = std::move(name); }

    Ref<Transform> transform() const;

    void setActive(bool active);
    bool isActiveSelf() const { return m_isActiveSelf; }
    bool isActive() const { return m_isActive; } // in the hierarchy: itself and all its parents; never in a template

    int layer() const { return m_layer; }
    void setLayer(int layer) { m_layer = layer; }
    const std::string& tag() const { return m_tag; }
    void setTag(std::string tag) { m_tag = std::move(tag); }

    // The component has woken when this returns, if the object is active.
    template<class T> Ref<T> add() { return static_cast<T*>(addNew(Class::of<T>())); }
    Ref<Component> add(const Class& type) { return addNew(type); }

    // Components by class or by interface, in their order. Nothing wakes by being asked for.
    template<class T> Ref<T> get() const {
        for (Component* component : m_components) {
            if (T* found = as<T>(component); found && !isDoomed(component)) return found;
        }
        return nullptr;
    }
    template<class T> std::vector<Ref<T>> getAll() const {
        std::vector<Ref<T>> all;
        for (Component* component : m_components) {
            if (T* found = as<T>(component); found && !isDoomed(component)) all.push_back(found);
        }
        return all;
    }
    // These count the object itself. Children come depth first, parents from the inside out.
    template<class T> Ref<T> getInChildren(See see = See::Active) const {
        Ref<T> found;
        visitChildren(see, [&](const SceneObject& object) { return bool(found = object.get<T>()); });
        return found;
    }
    template<class T> std::vector<Ref<T>> getAllInChildren(See see = See::Active) const {
        std::vector<Ref<T>> all;
        visitChildren(see, [&](const SceneObject& object) {
            for (const Ref<T>& found : object.getAll<T>()) all.push_back(found);
            return false;
        });
        return all;
    }
    template<class T> Ref<T> getInParents(See see = See::Active) const {
        Ref<T> found;
        visitParents(see, [&](const SceneObject& object) { return bool(found = object.get<T>()); });
        return found;
    }

    // Calls the described function of that name on every component that has it. There may be none.
    void send(std::string_view function);

private:
    friend class Component;
    friend class Transform;
    friend class TreeReader;
    friend class World;

    explicit SceneObject(std::string name) : m_name(std::move(name)) {}

    // Until `visit` says true.
    using Visit = Base::FunctionRef<bool(const SceneObject&)>;
    bool visitChildren(See see, Visit visit) const;
    void visitParents(See see, Visit visit) const;
    bool isDoomed(const Component* component) const { return m_isDoomed || (component->m_state & Component::Doomed); }
    Component* addNew(const Class& type);
    Transform& place() const; // the first component

    std::string m_name, m_tag;
    std::vector<Component*> m_components;
    int m_layer = 0;
    bool m_isActiveSelf = true;
    bool m_isKept = false; // survives the loading of other scenes
    bool m_isActive = false;
    bool m_isMarked = false; // for destruction, itself
    bool m_isDoomed = false; // it or a parent is marked
    bool m_isEnding = false; // its last hooks run
};

template<class T> Ref<T> Component::get() const { return object()->get<T>(); }
template<class T> std::vector<Ref<T>> Component::getAll() const { return object()->getAll<T>(); }
template<class T> Ref<T> Component::getInChildren(See see) const { return object()->getInChildren<T>(see); }
template<class T> std::vector<Ref<T>> Component::getAllInChildren(See see) const {
    return object()->getAllInChildren<T>(see);
}
template<class T> Ref<T> Component::getInParents(See see) const { return object()->getInParents<T>(see); }

inline Ref<SceneObject> Component::object() const {
    mustExist();
    return m_object;
}
inline bool Component::isActive() const {
    mustExist();
    return enabled() && m_object->isActive();
}

template<class T> constexpr unsigned Component::overridden() {
    using Plain = void (Component::*)();
    using Flag = void (Component::*)(bool);
    unsigned hooks = 0;
    if (!requires { requires std::is_same_v<decltype(&T::start), Plain>; }) hooks |= Class::Start;
    if (!requires { requires std::is_same_v<decltype(&T::update), Plain>; }) hooks |= Class::Update;
    if (!requires { requires std::is_same_v<decltype(&T::lateUpdate), Plain>; }) hooks |= Class::LateUpdate;
    if (!requires { requires std::is_same_v<decltype(&T::appPaused), Flag>; }) hooks |= Class::AppPaused;
    if (!requires { requires std::is_same_v<decltype(&T::appFocused), Flag>; }) hooks |= Class::AppFocused;
    if (!requires { requires std::is_same_v<decltype(&T::appQuits), Plain>; }) hooks |= Class::AppQuits;
    if (!requires { requires std::is_same_v<decltype(&T::childrenChanged), Plain>; }) hooks |= Class::ChildrenChanged;
    if (!requires { requires std::is_same_v<decltype(&T::rectChanged), Plain>; }) hooks |= Class::RectChanged;
    return hooks;
}

// Makes an empty object, active and at the root of the current scene or below a parent. T is the kind of its transform.
template<class T = Transform> Ref<SceneObject> make(std::string name, Ref<Transform> parent = {});

// Copies a template, or an object in a scene, with everything below it; given a component, its object. References into
// the original point into the copy, described fields are copied, all other members are as constructed. The copy is
// called like the original with "(Clone)" behind, and is as active as the original itself. With a parent it keeps its
// local pose.
Ref<Object> instantiate(Object& original, Ref<Transform> parent);
template<class T> Ref<T> instantiate(const Ref<T>& original, Ref<Transform> parent = {}) {
    return as<T>(instantiate(*original, parent));
}

// Marks an object with everything below it, a single component or an asset. It ends in the destruction step of the
// frame: until then references hold and running code goes on, but no look-up finds it, and no start, enable or frame
// hook runs.
void destroy(Ref<Object> object);
void destroy(Ref<Object> object, float seconds); // after that much scaled time
void destroyNow(Ref<Object> object);             // inside this call

// The object, which has no parent, survives the loading of other scenes.
void keep(Ref<SceneObject> object);

} // namespace Engine
