#pragma once

#include "engine/objects/ref.h"

#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <vector>

namespace Engine {

class Component;
class Object;
struct Description;

// What the engine knows about a class of components or assets.
class Class {
public:
    const std::string_view name;      // "Kesmar.UI.Popup"
    const std::string_view shortName; // "Popup"
    const int index;                  // 0, 1, 2 ...: for tables by class
    const unsigned hooks;             // which of the hooks it overrides
    const bool framesFirst;           // its frame hooks run before all others
    const bool isFreedUnused;         // its Refs are counted
    Object* (*const make)();          // null for an abstract class

    // What content may set and call. A table of types brings it; null for a class that stands in none.
    const Description* description = nullptr;

    template<class T> static Class& of() {
        static Class made(Tag<T>{});
        return made;
    }
    bool operator==(const Class& other) const { return this == &other; }

    enum Hook : unsigned {
        Start = 1,
        Update = 2,
        LateUpdate = 4,
        AppPaused = 8,
        AppFocused = 16,
        AppQuits = 32,
        ChildrenChanged = 64,
        RectChanged = 128
    };

    // Where in the objects of each class something lies. It is looked for once a class.
    class Casts {
    public:
        void* find(Object* object, void* (*cast)(Object*));

    private:
        std::vector<std::ptrdiff_t> m_offsets;
    };

private:
    template<class T> struct Tag {};
    template<class T> explicit Class(Tag<T>)
        : name(Base::typeName<T>()), shortName(Base::shortTypeName<T>()), index(s_count++), hooks(hooksOf<T>()),
          framesFirst(requires { requires T::framesFirst; }), isFreedUnused(isCounted<T>), make(makerOf<T>()) {}

    template<class T> static constexpr unsigned hooksOf() {
        if constexpr (std::is_base_of_v<Component, T>) return T::template overridden<T>();
        return 0;
    }
    template<class T> static constexpr auto makerOf() -> Object* (*)() {
        if constexpr (std::is_default_constructible_v<T>) {
            return []() -> Object* { return new T; };
        } else {
            return nullptr;
        }
    }

    static inline int s_count = 0;
};

} // namespace Engine
