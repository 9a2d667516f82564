#pragma once

#include "base/date.h"
#include "base/describe.h"
#include "base/function_ref.h"
#include "base/json.h"

#include <array>
#include <bit>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <typeinfo>
#include <vector>

// A type says its members once (`describe.h`); here they become one run-time table. Reading, writing, copying,
// comparing and walking go through the table and are compiled once for all types:
//
//   auto level = Base::fromJson<LevelConfiguration>(text);
//   std::string text = Base::toJson(level);
//   if (auto path = Base::difference(level, other)) ...
//
// Members may be flags, numbers, texts, dates, described enumerations and records, lists, sets, maps, optionals and
// owning pointers of these, and whatever has a `CustomField`.
namespace Base {

struct Type;
class Enumeration;
class Record;

// A record can have a second list of member names, for a peer that spells them in another way.
enum class Spelling : std::uint8_t { First, Second };

// How a record is written as JSON.
struct JsonStyle {
    bool indented = false;
    Spelling spelling = Spelling::First;
};

// Specialise it for a type that has a JSON form of its own:
//   static void read(T& value, JsonView json);   static void write(const T& value, JsonWriter& json);
// The type needs assignment and ==, or here static functions `copy(T& to, const T& from)` and `equal` in their place.
template<class T> struct CustomField;

template<> struct CustomField<Date> {
    static void read(Date& value, JsonView json);
    static void write(const Date& value, JsonWriter& json); // whole seconds
};

template<> struct CustomField<TimeSpan> {
    static void read(TimeSpan& value, JsonView json);
    static void write(const TimeSpan& value, JsonWriter& json); // its ticks
};

// Specialise it for a base class whose objects are one of a closed list of classes:
//   using Classes = std::tuple<Move, Tap>;   static int index(JsonView content);   // throws when none fits
template<class T> struct Choice;

// The table of one type.

enum class Kind : std::uint8_t { Flag, Integer, Real, Text, Enumeration, Record, List, Map, Holder, Custom };

// How a list or a set is filled and walked without knowing its type.
struct ListAccess {
    const Type* element;
    void (*clear)(void* list);
    void (*add)(void* list, FunctionRef<void(void* element)> fill); // a new element, filled, then added
    void (*each)(const void* list, FunctionRef<void(const void* element)> visit);
};

// How a map is filled and walked without knowing its type.
struct MapAccess {
    const Type* key; // text, integer or enumeration
    const Type* value;
    void (*clear)(void* map);
    void (*add)(void* map, FunctionRef<void(void* key)> name, FunctionRef<void(void* value)> fill);
    void (*each)(const void* map, FunctionRef<void(const void* key, const void* value)> visit);
};

// Optionals and owning pointers. What they hold is of one class, or one out of a closed list.
struct HolderAccess {
    const Type* const* classes;
    void (*clear)(void* holder);
    int (*held)(const void* holder); // index of the class of what it holds, -1 for nothing
    void* (*get)(const void* holder);
    void* (*make)(void* holder, int index);
    int (*index)(JsonView content);
};

// The functions of a type's `CustomField`.
struct CustomAccess {
    void (*read)(void* value, JsonView json);
    void (*write)(const void* value, JsonWriter& json);
    void (*copy)(void* to, const void* from);
    bool (*equal)(const void* one, const void* other);
};

struct Type {
    Kind kind;
    std::uint8_t bytes = 0; // of numbers and enumerations
    bool isSigned = false;
    const Enumeration& (*enumeration)() = nullptr;
    const Record& (*record)() = nullptr;
    const ListAccess* list = nullptr;
    const MapAccess* map = nullptr;
    const HolderAccess* holder = nullptr;
    const CustomAccess* custom = nullptr;
};

// The names and values of a described enumeration.
class Enumeration {
public:
    struct Entry {
        std::string_view name;
        std::int64_t value;
    };

    Enumeration(const Entry* entries, std::size_t count);

    const std::vector<Entry>& entries() const { return m_entries; } // as declared
    std::string_view name(std::int64_t value) const;                // empty for a value without a name
    std::optional<std::int64_t> value(std::string_view name) const;

private:
    std::vector<Entry> m_entries;
    std::vector<Entry> m_byName;
    std::vector<Entry> m_byValue;
};

// One member of a record: its names, its type and where it lies.
struct Field {
    std::string_view name;
    std::string_view secondName;
    const Type* type;
    std::size_t offset;
    bool leftOutAtDefault = false;
    bool emptyAsNull = false;
    void (*afterRead)(void* value) = nullptr;
    bool (*leftOut)(const void* value) = nullptr;
    bool (*itemLeftOut)(const void* item) = nullptr; // of a list

    std::string_view spelled(Spelling spelling) const { return spelling == Spelling::First ? name : secondName; }
};

// The table of a described type's members.
class Record {
public:
    const std::vector<Field>& fields() const { return m_fields; } // those of base classes first
    const Field* find(std::string_view name) const;
    const void* defaults() const { return m_defaults ? m_defaults() : nullptr; } // a record as constructed
    void check(JsonView json) const {
        if (m_check) m_check(json);
    }

    // What a format needs beyond names. A described type says it in `static void describe(Base::Record&)`,
    // which is called once, when the table is made.
    void leftOutAtDefault(std::initializer_list<std::string_view> names);
    template<auto Test> void leftOutWhen(std::string_view name) { // Test: bool (*)(const Value&)
        field(name).leftOut = leftOutTest<Test>(Test);
    }
    template<auto Test> void itemsLeftOutWhen(std::string_view name) { // Test: bool (*)(const Item&)
        field(name).itemLeftOut = leftOutTest<Test>(Test);
    }
    // Checks the JSON for what the value read cannot tell, such as an absent list. The check calls `fail`.
    void checkedBy(void (*check)(JsonView json)) { m_check = check; }
    template<class Value, void (*Tidy)(Value&)> void afterRead(std::string_view name) {
        field(name).afterRead = [](void* value) { Tidy(*static_cast<Value*>(value)); };
    }
    void emptyAsNull(); // every text and list that is empty is written as null
    void emptyAsNull(std::initializer_list<std::string_view> names);
    void secondNames(std::initializer_list<std::pair<std::string_view, std::string_view>> names);

private:
    template<class T> friend const Record& recordOf();

    template<auto Test, class Value> static auto leftOutTest(bool (*)(const Value&)) {
        return [](const void* value) { return Test(*static_cast<const Value*>(value)); };
    }

    Field& field(std::string_view name);
    void add(std::string_view name, const Type& type, std::size_t offset) {
        m_fields.push_back({.name = name, .secondName = name, .type = &type, .offset = offset});
    }
    void addBase(const Record& base, std::size_t offset);

    std::vector<Field> m_fields;
    const void* (*m_defaults)() = nullptr;
    void (*m_check)(JsonView json) = nullptr;
};

template<class E> const Enumeration& enumerationOf();

// What works on every table.

void read(const Type& type, void* value, JsonView json, Spelling spelling = Spelling::First);
void write(const Type& type, const void* value, JsonWriter& json, Spelling spelling = Spelling::First);
void copy(const Type& type, void* to, const void* from);
std::optional<std::string> difference(const Type& type, const void* one, const void* other);
// Visits a value and everything inside it, outer before inner.
void walk(const Type& type, void* value, FunctionRef<void(const Type&, void*)> visit);

namespace Fields {

template<class T>
concept Custom = requires(T& value, JsonView json) {
    CustomField<T>::read(value, json);
};
template<class T>
concept Map = requires {
    typename T::key_type;
    typename T::mapped_type;
};
template<class T>
concept Set = !Map<T> && requires {
    typename T::key_type;
};
template<class T>
concept List = !Set<T> && !Map<T> && !std::is_same_v<T, std::string> && requires(T & list) {
    typename T::value_type;
    list.push_back({});
    list.clear();
};
template<class T>
concept Pointer = requires(T& pointer) {
    typename T::element_type;
    pointer.reset();
    pointer.get();
};
template<class T>
concept HasChoice = requires {
    typename Choice<T>::Classes;
};

template<class T> struct IsOptional : std::false_type {};
template<class T> struct IsOptional<std::optional<T>> : std::true_type {};

template<class T> constexpr Type typeFor();

} // namespace Fields

template<class T> inline constexpr Type typeOf = Fields::typeFor<T>();

namespace Fields {

// The access functions of one list type; the templates below do the same for the other kinds.
template<class T> struct ListOf {
    using Element = typename T::value_type;
    static constexpr ListAccess access{
        .element = &typeOf<Element>,
        .clear = [](void* list) { static_cast<T*>(list)->clear(); },
        .add =
            [](void* list, FunctionRef<void(void*)> fill) {
                Element element{};
                fill(&element);
                if constexpr (Set<T>) {
                    static_cast<T*>(list)->insert(std::move(element));
                } else {
                    static_cast<T*>(list)->push_back(std::move(element));
                }
            },
        .each =
            [](const void* list, FunctionRef<void(const void*)> visit) {
                for (const Element& element : *static_cast<const T*>(list)) visit(&element);
            },
    };
};

template<class T> struct MapOf {
    using Key = typename T::key_type;
    using Value = typename T::mapped_type;
    static constexpr MapAccess access{
        .key = &typeOf<Key>,
        .value = &typeOf<Value>,
        .clear = [](void* map) { static_cast<T*>(map)->clear(); },
        .add =
            [](void* map, FunctionRef<void(void*)> name, FunctionRef<void(void*)> fill) {
                Key key{};
                name(&key);
                Value value{};
                fill(&value);
                (*static_cast<T*>(map))[key] = std::move(value);
            },
        .each =
            [](const void* map, FunctionRef<void(const void*, const void*)> visit) {
                for (const auto& [key, value] : *static_cast<const T*>(map)) visit(&key, &value);
            },
    };
};

template<class T> struct OptionalOf {
    using Value = typename T::value_type;
    static constexpr const Type* classes[] = {&typeOf<Value>};
    static constexpr HolderAccess access{
        .classes = classes,
        .clear = [](void* holder) { static_cast<T*>(holder)->reset(); },
        .held = [](const void* holder) { return static_cast<const T*>(holder)->has_value() ? 0 : -1; },
        .get = [](const void* holder) -> void* { return const_cast<Value*>(&**static_cast<const T*>(holder)); },
        .make = [](void* holder, int) -> void* { return &static_cast<T*>(holder)->emplace(Value{}); },
        .index = [](JsonView) { return 0; },
    };
};

// Casting const away is safe here: the object has just been made and is not shared yet.
template<class T, class... Classes> struct PointerOf {
    using Object = std::remove_const_t<typename T::element_type>;
    static constexpr const Type* classes[] = {&typeOf<Classes>...};

    template<class Class> static void* make(void* holder) {
        auto made = std::make_unique<Class>();
        void* object = made.get();
        *static_cast<T*>(holder) = std::move(made);
        return object;
    }

    static int held(const void* holder) {
        const auto* object = static_cast<const T*>(holder)->get();
        if (!object) return -1;
        if constexpr (sizeof...(Classes) == 1) return 0;
        const std::type_info* types[] = {&typeid(Classes)...};
        for (int index = 0; index < int(sizeof...(Classes)); ++index) {
            if (typeid(*object) == *types[index]) return index;
        }
        throw JsonError(std::string("Class is not in its closed list: ") + typeid(*object).name());
    }

    static constexpr HolderAccess access{
        .classes = classes,
        .clear = [](void* holder) { static_cast<T*>(holder)->reset(); },
        .held = held,
        .get = [](const void* holder) -> void* {
            auto* object = const_cast<Object*>(static_cast<const T*>(holder)->get());
            if constexpr (std::is_polymorphic_v<Object>) return dynamic_cast<void*>(object);
            return object;
        },
        .make = [](void* holder, int index) -> void* {
            static constexpr void* (*makers[])(void*) = {make<Classes>...};
            return makers[index](holder);
        },
        .index =
            [](JsonView content) {
                if constexpr (HasChoice<Object>) return Choice<Object>::index(content);
                return (void)content, 0;
            },
    };
};

template<class T, class Classes> struct ChosenPointerOf;
template<class T, class... Classes> struct ChosenPointerOf<T, std::tuple<Classes...>> : PointerOf<T, Classes...> {};

template<class T> struct CustomOf {
    static constexpr CustomAccess access{
        .read = [](void* value, JsonView json) { CustomField<T>::read(*static_cast<T*>(value), json); },
        .write = [](const void* value,
                    JsonWriter& json) { CustomField<T>::write(*static_cast<const T*>(value), json); },
        .copy =
            [](void* to, const void* from) {
                T& target = *static_cast<T*>(to);
                const T& source = *static_cast<const T*>(from);
                if constexpr (requires { CustomField<T>::copy(target, source); }) {
                    CustomField<T>::copy(target, source);
                } else {
                    target = source;
                }
            },
        .equal = [](const void* one, const void* other) -> bool {
            const T& first = *static_cast<const T*>(one);
            const T& second = *static_cast<const T*>(other);
            if constexpr (requires { CustomField<T>::equal(first, second); }) {
                return CustomField<T>::equal(first, second);
            } else {
                return first == second;
            }
        },
    };
};

template<class T> constexpr Type typeFor() {
    if constexpr (Custom<T>) {
        return {.kind = Kind::Custom, .custom = &CustomOf<T>::access};
    } else if constexpr (std::is_same_v<T, bool>) {
        return {.kind = Kind::Flag};
    } else if constexpr (std::is_integral_v<T>) {
        return {.kind = Kind::Integer, .bytes = sizeof(T), .isSigned = std::is_signed_v<T>};
    } else if constexpr (std::is_floating_point_v<T>) {
        return {.kind = Kind::Real, .bytes = sizeof(T)};
    } else if constexpr (std::is_same_v<T, std::string>) {
        return {.kind = Kind::Text};
    } else if constexpr (std::is_enum_v<T>) {
        return {.kind = Kind::Enumeration,
                .bytes = sizeof(T),
                .isSigned = std::is_signed_v<std::underlying_type_t<T>>,
                .enumeration = enumerationOf<T>};
    } else if constexpr (Map<T>) {
        return {.kind = Kind::Map, .map = &MapOf<T>::access};
    } else if constexpr (IsOptional<T>::value) {
        return {.kind = Kind::Holder, .holder = &OptionalOf<T>::access};
    } else if constexpr (Pointer<T>) {
        using Object = std::remove_const_t<typename T::element_type>;
        if constexpr (HasChoice<Object>) {
            return {.kind = Kind::Holder, .holder = &ChosenPointerOf<T, typename Choice<Object>::Classes>::access};
        } else {
            return {.kind = Kind::Holder, .holder = &PointerOf<T, Object>::access};
        }
    } else if constexpr (Set<T> || List<T>) {
        return {.kind = Kind::List, .list = &ListOf<T>::access};
    } else {
        static_assert(boost::describe::has_describe_members<T>::value, "describe the members of this type");
        return {.kind = Kind::Record, .record = recordOf<T>};
    }
}

// The offset of a member, as every compiler that we build with keeps it in the pointer.
template<class Class, class Member> std::size_t offsetOf(Member Class::*pointer) {
    static_assert(sizeof pointer == sizeof(std::ptrdiff_t));
    return std::size_t(std::bit_cast<std::ptrdiff_t>(pointer));
}

template<class T, class Base> std::size_t offsetOfBase() {
    T* const anywhere = reinterpret_cast<T*>(std::uintptr_t(4096));
    return std::uintptr_t(static_cast<Base*>(anywhere)) - 4096;
}

template<class Class, class Member> Member memberOf(Member Class::*);

} // namespace Fields

template<class E> const Enumeration& enumerationOf() {
    static const Enumeration enumeration = []<template<class...> class List, class... D>(List<D...>) {
        static constexpr Enumeration::Entry entries[] = {{D::name, std::int64_t(D::value)}...};
        return Enumeration(entries, sizeof...(D));
    }(boost::describe::describe_enumerators<E>());
    return enumeration;
}

template<class T> const Record& recordOf() {
    static const Record record = [] {
        Record made;
        [&]<template<class...> class List, class... D>(List<D...>) {
            (made.addBase(recordOf<typename D::type>(), Fields::offsetOfBase<T, typename D::type>()), ...);
        }(boost::describe::describe_bases<T, boost::describe::mod_any_access>());
        [&]<template<class...> class List, class... D>(List<D...>) {
            (made.add(D::name, typeOf<decltype(Fields::memberOf(D::pointer))>, Fields::offsetOf(D::pointer)), ...);
        }(boost::describe::describe_members<T, boost::describe::mod_any_access>());
        if constexpr (std::is_default_constructible_v<T>) {
            made.m_defaults = []() -> const void* {
                static const T value{};
                return &value;
            };
        }
        if constexpr (requires { T::describe(made); }) T::describe(made);
        return made;
    }();
    return record;
}

// The same for a value whose type is known.

template<class T> void read(T& value, JsonView json, Spelling spelling = Spelling::First) {
    read(typeOf<T>, &value, json, spelling);
}

// Throws JsonError, with the path, for text that is no JSON or does not fit the type.
template<class T> T fromJson(std::string_view text, Spelling spelling = Spelling::First) {
    const JsonDocument document(text);
    T value{};
    read(typeOf<T>, &value, document.root(), spelling);
    return value;
}

template<class T> std::string toJson(const T& value, JsonStyle style = {}) {
    std::string text;
    JsonWriter json(text, style.indented);
    write(typeOf<T>, &value, json, style.spelling);
    return text;
}

// Copies deeply: what shared pointers hold is copied too.
template<class T> void copy(T& to, const T& from) { copy(typeOf<T>, &to, &from); }

// The path of the first difference, none when both are equal. What shared pointers hold counts as a value.
template<class T> std::optional<std::string> difference(const T& one, const T& other) {
    return difference(typeOf<T>, &one, &other);
}

template<class T> void walk(T& value, FunctionRef<void(const Type&, void*)> visit) { walk(typeOf<T>, &value, visit); }

template<class E> std::string_view enumName(E value) { return enumerationOf<E>().name(std::int64_t(value)); }
template<class E> std::optional<E> enumValue(std::string_view name) {
    const auto value = enumerationOf<E>().value(name);
    return value ? std::optional<E>(E(*value)) : std::nullopt;
}

} // namespace Base
