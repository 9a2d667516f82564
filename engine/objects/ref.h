#pragma once

#include "base/type_name.h"

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>

namespace Engine {

class Object;

// Thrown by `->` on a Ref that is none, and by engine calls on a destroyed object whose memory somebody keeps.
class Gone : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

namespace Life {

// One entry for each object that exists; entries are used again, ids never are. A Ref exists as long as the entry that
// it remembers still has its id.
struct Entry {
    int id = 0;
    int refs = 0; // only of what `isCounted`
};
inline Entry nobody{-1, 0};
inline Entry* entries = &nobody;

struct Name {
    std::uint32_t entry = 0;
    int id = 0; // 0 for none

    bool exists() const { return entries[entry].id == id; }
};

struct CountedName : Name {
    CountedName() = default;
    CountedName(Name name) : Name(name) { count(1); }
    CountedName(const CountedName& other) : Name(other) { count(1); }
    CountedName& operator=(const CountedName& other) {
        const_cast<CountedName&>(other).count(1); // first, for the case that both are the same
        count(-1);
        Name::operator=(other);
        return *this;
    }
    ~CountedName() { count(-1); }

private:
    void count(int change) {
        if (exists()) entries[entry].refs += change;
    }
};

[[noreturn]] void throwGone(std::string_view type);

} // namespace Life

// What code makes and nobody owns. It lives as long as a Ref names it, so these Refs are counted.
class Material;
class Mesh;
class RenderTexture;
class Sprite;
class Texture;
template<class T>
concept isCounted = std::same_as<T, Material> || std::same_as<T, Mesh> || std::same_as<T, RenderTexture> ||
    std::same_as<T, Sprite> || std::same_as<T, Texture>;

// Names an object that the engine owns. It tests as none once the object is destroyed, and then `->` throws Gone.
// T may be a class that is only declared, or an interface that the object implements.
template<class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object);
    template<class Derived>
    requires(!std::same_as<Derived, T> && std::convertible_to<Derived*, T*>) Ref(const Ref<Derived>& other)
        : m_object(other.m_object), m_name(other.m_name) {}

    explicit operator bool() const { return m_name.exists(); }
    T* get() const { return m_name.exists() ? m_object : nullptr; } // null for none
    T* operator->() const {
        if (!m_name.exists()) Life::throwGone(Base::typeName<T>());
        return m_object;
    }
    T& operator*() const { return *operator->(); }

    int id() const { return m_name.id; } // also after the object's end; 0 when it was never set

    // Both name the same object, or both are none.
    friend bool operator==(const Ref& a, const Ref& b) {
        return a.id() == b.id() || ((a.id() == 0 || b.id() == 0) && !a && !b);
    }

private:
    template<class> friend class Ref;

    T* m_object = nullptr;
    std::conditional_t<isCounted<T>, Life::CountedName, Life::Name> m_name;
};

} // namespace Engine

template<class T> struct std::hash<Engine::Ref<T>> {
    std::size_t operator()(const Engine::Ref<T>& ref) const { return std::size_t(ref.id()); }
};
