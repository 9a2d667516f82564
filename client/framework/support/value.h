#pragma once

#include "base/date.h"
#include "base/fields.h"
#include "engine/math/colour.h"
#include "engine/math/vector.h"
#include "engine/objects/object.h"

#include <concepts>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <typeinfo>
#include <utility>
#include <variant>
#include <vector>

namespace Kesmar {

// Thrown when a value is asked for as something that it is not.
class InvalidCast : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// What views are filled with: a text, a flag, a number, an enumerator, a colour, a vector, a length of time, an object
// or an asset, a shared record, an action, or nothing.
class Value {
public:
    // With up to two arguments.
    using Action = std::function<void(const Value& first, const Value& second)>;

    Value() = default;
    Value(std::nullptr_t) {}
    Value(const char* text) : m_held(std::string(text)) {}
    Value(std::string_view text) : m_held(std::string(text)) {}
    Value(std::string text) : m_held(std::move(text)) {}
    Value(bool flag) : m_held(flag) {}
    Value(std::int32_t number) : m_held(number) {}
    Value(std::int64_t number) : m_held(number) {}
    Value(float number) : m_held(number) {}
    Value(double number) : m_held(float(number)) {}
    Value(Engine::Colour colour) : m_held(colour) {}
    Value(Engine::Vector2 vector) : m_held(vector) {}
    Value(Engine::Vector3 vector) : m_held(vector) {}
    Value(Base::TimeSpan span) : m_held(span) {}
    template<class T> Value(const Engine::Ref<T>& object) {
        if (object) m_held = Engine::as<Engine::Object>(object);
    }
    template<class T> Value(std::shared_ptr<T> record) {
        if (record) m_held = Record{&typeid(T), std::move(record)};
    }
    template<class T>
    requires(!std::is_function_v<T>) Value(T*)
    = delete; // it would become a flag
    template<class E>
    requires std::is_enum_v<E> Value(E value)
        : m_held(Enumerator{&typeid(E), std::int64_t(value), Base::enumerationOf<E>}) {}
    // A function or a lambda without, with one, or with two arguments. What an engine object does is best given as its
    // `Base::Callback`, which does nothing once the object is gone.
    template<class Function>
    requires(!std::same_as<std::remove_cvref_t<Function>, Value> &&
             requires { std::function(std::declval<Function>()); }) Value(Function function) {
        if (std::function action = std::move(function)) m_held = ToAction(std::move(action));
    }

    bool IsNone() const { return m_held.index() == 0; }
    // Exactly a T; throws InvalidCast otherwise. Nothing is a text, a reference or a record that is none.
    template<class T> T As() const;

    // Any kind of number; throws InvalidCast for the rest.
    float ToNumber() const;
    // A flag, a number that is not 0, a text that names true or false; nothing is false.
    bool ToFlag() const;
    // The object or the asset; none for every other kind of value.
    Engine::Ref<Engine::Object> ToObject() const;
    // "True", "0.5", the name of an enumerator or of an object.
    std::string ToText() const;

    // Runs an action; nothing happens for nothing.
    void Run(const Value& first = {}, const Value& second = {}) const;

private:
    struct Enumerator {
        const std::type_info* type;
        std::int64_t value;
        const Base::Enumeration& (*names)();
    };
    struct Record {
        const std::type_info* type;
        std::shared_ptr<void> record;
    };

    template<class Result, class... Args> static Action ToAction(std::function<Result(Args...)> function);
    [[noreturn]] void Refuse(std::string_view wanted) const;

    std::variant<std::monostate, std::string, bool, std::int32_t, std::int64_t, float, Enumerator, Engine::Colour,
                 Engine::Vector2, Engine::Vector3, Base::TimeSpan, Engine::Ref<Engine::Object>, Record, Action>
        m_held;
};

template<class T> T Value::As() const {
    const auto refuse = [this]() -> T { Refuse(Base::typeName<T>()); };
    if constexpr (std::is_same_v<T, Value>) {
        return *this;
    } else if constexpr (std::is_enum_v<T>) {
        const auto* held = std::get_if<Enumerator>(&m_held);
        return held && *held->type == typeid(T) ? T(held->value) : refuse();
    } else if constexpr (requires { typename T::element_type; }) { // a shared pointer
        if (IsNone()) return nullptr;
        const auto* held = std::get_if<Record>(&m_held);
        if (!held || *held->type != typeid(typename T::element_type)) return refuse();
        return std::static_pointer_cast<typename T::element_type>(held->record);
    } else if constexpr (requires(T reference) { Engine::as<Engine::Object>(reference); }) {
        if (IsNone()) return nullptr;
        const auto* held = std::get_if<Engine::Ref<Engine::Object>>(&m_held);
        if (!held) return refuse();
        const T found = Engine::as<std::remove_reference_t<decltype(*T())>>(*held);
        return found || !*held ? found : refuse();
    } else {
        if (std::is_same_v<T, std::string> && IsNone()) return T();
        const auto* held = std::get_if<T>(&m_held);
        return held ? *held : refuse();
    }
}

template<class Result, class... Args> Value::Action Value::ToAction(std::function<Result(Args...)> function) {
    static_assert(sizeof...(Args) <= 2, "an action has up to two arguments");
    return [function = std::move(function)](const Value& first, const Value& second) {
        const Value* next[] = {&first, &second};
        int index = 0;
        [[maybe_unused]] const auto take = [&]<class T>() -> T { return next[index++]->As<T>(); };
        // In braces the arguments are taken in their order.
        std::tuple<std::remove_cvref_t<Args>...> arguments{take.template operator()<std::remove_cvref_t<Args>>()...};
        std::apply(function, arguments);
    };
}

// Values by name, in the order in which they were added.
class ContentTable {
public:
    using Entry = std::pair<std::string, Value>;

    ContentTable() = default;
    ContentTable(std::initializer_list<Entry> entries) {
        for (const Entry& entry : entries) (*this)[entry.first] = entry.second;
    }

    Value& operator[](std::string_view name);       // adds it when there is none
    const Value* Find(std::string_view name) const; // null when there is none
    const std::vector<Entry>& Entries() const { return m_entries; }

private:
    std::vector<Entry> m_entries;
};

} // namespace Kesmar
