#pragma once

#include "engine/objects/class.h"
#include "engine/objects/ref.h"

#include <string>
#include <utility>

namespace Engine {

// Base of scene objects, components and assets: of all that a Ref can name.
// The engine makes and deletes them (`make`, `SceneObject::add`, `instantiate`, `destroy`).
class Object {
public:
    Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    int id() const { return m_life.id; } // never used twice
    bool exists() const { return m_life.exists(); }
    const Class& type() const { return *m_class; }

    virtual const std::string& name() const = 0; // a component has the name of its object
    virtual void setName(std::string name) = 0;

    // How many have memory now, in all runs of the engine.
    static int count() { return s_count; }

protected:
    // For engine calls on an object that may be gone while its memory is kept.
    void mustExist() const {
        if (!exists()) Life::throwGone(m_class->shortName);
    }

private:
    friend class World;
    template<class T> friend class KeepAlive;
    friend Life::Name nameOf(const Object* object) { return object->m_life; }
    friend Object* copyOf(Object* original);

    void end();     // from now on every Ref to it is none
    void release(); // frees the memory unless somebody keeps it
    bool isUnused() const { return m_class->isFreedUnused && Life::entries[m_life.entry].refs == 0; }

    const Life::Name m_life;
    std::uint32_t m_keepers = 1; // the engine itself, and every KeepAlive
    const Class* m_class;
    Object* m_copy = nullptr; // while it is being copied

    static inline int s_count = 0;
};

template<class T> Ref<T>::Ref(T* object) : m_object(object) {
    if (!object) return;
    if constexpr (std::derived_from<T, Object>) {
        m_name = nameOf(object);
    } else {
        m_name = nameOf(dynamic_cast<const Object*>(object));
    }
}

// While a template is being copied, the copy of one of its objects. Otherwise the object itself.
Object* copyOf(Object* original);

// Keeps the memory of an object that may be destroyed meanwhile: its own fields and plain functions go on working,
// while engine calls on it throw Gone. The engine holds one around every hook, event and routine step that it runs.
template<class T> class KeepAlive {
public:
    KeepAlive() = default;
    KeepAlive(T* object) : m_object(object) {
        if (m_object) ++asObject()->m_keepers;
    }
    KeepAlive(const Ref<T>& ref) : KeepAlive(ref.get()) {}
    KeepAlive(const KeepAlive& other) : KeepAlive(other.m_object) {}
    KeepAlive(KeepAlive&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    KeepAlive& operator=(KeepAlive other) noexcept {
        std::swap(m_object, other.m_object);
        return *this;
    }
    ~KeepAlive() {
        if (m_object) asObject()->release();
    }

    explicit operator bool() const { return m_object != nullptr; } // also true for a destroyed object
    T* get() const { return m_object; }
    T* operator->() const { return m_object; }
    T& operator*() const { return *m_object; }

private:
    Object* asObject() const {
        if constexpr (std::derived_from<T, Object>) {
            return m_object;
        } else {
            return dynamic_cast<Object*>(m_object);
        }
    }

    T* m_object = nullptr;
};

// Lets `Base::Callback` know whether its object still exists, and keep its memory during a call.
struct ObjectHandle {
    Ref<Object> object;
    KeepAlive<Object> lock() const { return object; }
    bool operator==(const ObjectHandle&) const = default;
};
template<std::derived_from<Object> T> ObjectHandle callbackHandle(const T* object) {
    return {const_cast<Object*>(static_cast<const Object*>(object))};
}

// The object as a T, a class or an interface; none when it is nothing of the kind.
template<class T> T* as(Object* object) {
    static Class::Casts casts;
    return static_cast<T*>(casts.find(object, [](Object* whole) -> void* { return dynamic_cast<T*>(whole); }));
}
template<class T, class From> Ref<T> as(const Ref<From>& ref) {
    if constexpr (std::derived_from<From, Object>) {
        return as<T>(static_cast<Object*>(ref.get()));
    } else {
        return as<T>(dynamic_cast<Object*>(ref.get()));
    }
}

} // namespace Engine
