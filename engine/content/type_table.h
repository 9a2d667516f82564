#pragma once

#include "base/fields.h"
#include "engine/content/field_kinds.h"
#include "engine/content/stored_calls.h"

#include <initializer_list>
#include <stdexcept>
#include <string_view>
#include <vector>

namespace Engine {

// What content may set and call in a class. A class describes it once, in its own body, the classes that it derives
// from first:
//
//   class AudioToggle : public Kesmar::Behaviour {
//   public:
//       void Clicked();
//   private:
//       Engine::Ref<Engine::Graphic> m_enabledGraphic;
//       BOOST_DESCRIBE_CLASS(AudioToggle, (Kesmar::Behaviour), (Clicked), (), (m_enabledGraphic))
//   };
//
// Each room has one table of the classes that files may name, and the program lists these tables:
//
//   const Engine::Types frameworkTypes = {Engine::type<AudioToggle>(), ...};
struct Description {
    struct Function {
        std::string_view name;
        void (*call)(Object* object, const Argument& argument);
    };

    const Base::Type& type;          // its described fields
    std::vector<Function> functions; // those of base classes first

    const Function* find(std::string_view function) const; // the last of that name
};

struct TypeEntry {
    Class& type;
    const Description& (*description)();
};

struct Types {
    Types() = default;
    Types(std::initializer_list<TypeEntry> entries) : entries(entries) {}
    Types(std::initializer_list<const Types*> tables) : tables(tables) {}

    std::vector<TypeEntry> entries;
    std::vector<const Types*> tables; // a large room has one for each of its folders
};

template<class T> const Description& descriptionOf();
template<class T> TypeEntry type() { return {Class::of<T>(), descriptionOf<T>}; }

extern const Types engineTypes; // those of this room; the engine adds them itself

// From now on files may name these types.
void addTypes(const Types& types);
const Class* findType(std::string_view name); // by its full name; null when no table has it

// The value of an argument as a parameter of a function. Throws std::invalid_argument when it cannot be one.
bool toFlag(const Argument& argument);
double toNumber(const Argument& argument);
std::string toText(const Argument& argument);

namespace Functions {

template<class Parameter> Parameter convert(const Argument& argument) {
    using Value = std::remove_cvref_t<Parameter>;
    if constexpr (std::is_same_v<Value, bool>) {
        return toFlag(argument);
    } else if constexpr (std::is_arithmetic_v<Value> || std::is_enum_v<Value>) {
        return Value(toNumber(argument));
    } else {
        return toText(argument);
    }
}

template<auto function, class T, class Result, class Class> void call(T& object, const Argument&, Result (Class::*)()) {
    (object.*function)();
}
template<auto function, class T, class Result, class Class, class Parameter>
void call(T& object, const Argument& argument, Result (Class::*)(Parameter)) {
    (object.*function)(convert<std::remove_cvref_t<Parameter>>(argument));
}

template<class T> void addTo(std::vector<Description::Function>& functions) {
    using namespace boost::describe;
    [&]<template<class...> class List, class... D>(List<D...>) {
        (addTo<typename D::type>(functions), ...);
    }(describe_bases<T, mod_any_access>());
    [&]<template<class...> class List, class... D>(List<D...>) {
        (functions.push_back(
             {D::name, [](Object* object,
                          const Argument& argument) { call<D::pointer>(*as<T>(object), argument, D::pointer); }}),
         ...);
    }(describe_members<T, mod_any_access | mod_function>());
}

} // namespace Functions

template<class T> const Description& descriptionOf() {
    static const Description description{Base::typeOf<T>, [] {
                                             std::vector<Description::Function> functions;
                                             Functions::addTo<T>(functions);
                                             return functions;
                                         }()};
    return description;
}

} // namespace Engine
