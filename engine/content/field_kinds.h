/*
 * Specialises `Base::CustomField` for the engine's value types, so that `Base` can read and write
 * them as fields, and for Refs and events also copy them. Vectors and rectangles are rows of
 * floats, a Ref is a name that `resolve` looks up, and an event stands for its stored calls. C++
 * wants a specialisation declared before its first use, so code that handles such fields has to
 * include this first.
 */
#pragma once

#include "base/fields.h"
#include "engine/math/colour.h"
#include "engine/math/curve.h"
#include "engine/math/rect.h"
#include "engine/objects/event.h"
#include "engine/objects/scene_object.h"

// How files spell the values that only the engine knows.

namespace Engine::Content {

// What a reference in the file being read leads to: "Panel/Close" an object of that file, "/art/ui/coin" an asset.
// `take` says whether a candidate is of the wanted kind. Throws JsonError when there is none.
void resolve(Base::JsonView json, Base::FunctionRef<bool(Object*)> take);

// `numbers` points to the first of `count` floats that lie side by side. A longer list is refused.
void readNumbers(Base::JsonView json, float* numbers, std::size_t count);
void writeNumbers(Base::JsonWriter& json, const float* numbers, std::size_t count);

} // namespace Engine::Content

template<class T> struct Base::CustomField<Engine::Ref<T>> {
    static void read(Engine::Ref<T>& value, JsonView json) {
        // Cleared first, so that JSON null means none and the old target is gone before the
        // search.
        value = nullptr;
        if (json.isNull()) return;
        Engine::Content::resolve(json, [&](Engine::Object* object) {
            // `as` gives none for an object of another kind. The false that follows tells
            // `resolve` that this candidate does not fit, and one that fits stays in `value`.
            value = Engine::as<T>(object);
            return bool(value);
        });
    }
    static void write(const Engine::Ref<T>& value, JsonWriter& json) {
        value ? json.text(Engine::as<Engine::Object>(value)->name()) : json.null();
    }
    static void copy(Engine::Ref<T>& to, const Engine::Ref<T>& from) {
        // What `copyOf` gives for the target decides whether both Refs lead to the same object.
        to = Engine::as<T>(Engine::copyOf(Engine::as<Engine::Object>(from).get()));
    }
};

// "position": [1, 2.5]
template<> struct Base::CustomField<Engine::Vector2> {
    static void read(Engine::Vector2& value, JsonView json) { Engine::Content::readNumbers(json, &value.x, 2); }
    static void write(const Engine::Vector2& value, JsonWriter& json) {
        Engine::Content::writeNumbers(json, &value.x, 2);
    }
};
template<> struct Base::CustomField<Engine::Vector3> {
    static void read(Engine::Vector3& value, JsonView json) { Engine::Content::readNumbers(json, &value.x, 3); }
    static void write(const Engine::Vector3& value, JsonWriter& json) {
        Engine::Content::writeNumbers(json, &value.x, 3);
    }
};
// x, y, width, height
template<> struct Base::CustomField<Engine::Rect> {
    // Four floats are filled from `min.x` on, so the members of Rect must keep the order x, y,
    // width, height without gaps.
    static void read(Engine::Rect& value, JsonView json) { Engine::Content::readNumbers(json, &value.min.x, 4); }
    static void write(const Engine::Rect& value, JsonWriter& json) {
        Engine::Content::writeNumbers(json, &value.min.x, 4);
    }
};
// "#rrggbb" or "#rrggbbaa"
template<> struct Base::CustomField<Engine::Colour> {
    static void read(Engine::Colour& value, JsonView json);
    static void write(const Engine::Colour& value, JsonWriter& json);
};
// [[time, value], ...]
template<> struct Base::CustomField<Engine::Curve> {
    static void read(Engine::Curve& value, JsonView json);
    static void write(const Engine::Curve& value, JsonWriter& json);
};
// Plain JSON values: null, true, 3, 2.5 or "Close".
template<> struct Base::CustomField<Engine::Argument> {
    static void read(Engine::Argument& value, JsonView json);
    static void write(const Engine::Argument& value, JsonWriter& json);
};

namespace Engine {
// The names listed here are the keys in the file, so renaming a member changes the format.
BOOST_DESCRIBE_STRUCT(StoredCalls::Call, (), (target, call, argument))
} // namespace Engine

// [{"target": ".", "call": "Close"}, ...]
template<class... Args> struct Base::CustomField<Engine::Event<Args...>> {
    using Event = Engine::Event<Args...>;
    // Reading, writing, copying and comparing touch `stored.calls` and nothing else of the event.
    static void read(Event& value, JsonView json) { Base::read(value.stored.calls, json); }
    static void write(const Event& value, JsonWriter& json) {
        Base::write(typeOf<decltype(value.stored.calls)>, &value.stored.calls, json);
    }
    static void copy(Event& to, const Event& from) { Base::copy(to.stored.calls, from.stored.calls); }
    static bool equal(const Event& one, const Event& other) {
        return !Base::difference(one.stored.calls, other.stored.calls);
    }
};
