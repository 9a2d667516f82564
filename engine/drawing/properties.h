#pragma once

#include "engine/drawing/texture.h"
#include "engine/math/pose.h"

#include <string_view>
#include <variant>
#include <vector>

namespace Engine {

// The name of an input of a shader: "_Radius". Made once, it compares like a number.
class Property {
public:
    Property(std::string_view name);
    Property(const char* name) : Property(std::string_view(name)) {}
    std::string_view name() const;
    bool operator==(const Property&) const = default;

private:
    int m_id;
};

// Values for the inputs of a shader. What it does not read is kept all the same; what was never set reads as 0 or none.
class Properties {
public:
    float number(Property name) const { return colour(name).r; }
    Colour colour(Property name) const;
    Vector3 vector(Property name) const;
    Pose matrix(Property name) const;
    Ref<Texture> texture(Property name) const;
    Vector2 textureOffset(Property name) const; // 1 is the width or height of the texture

    void set(Property name, float value) { set(name, Colour{value, 0, 0, 0}); }
    void set(Property name, Vector3 value) { set(name, Colour{value.x, value.y, value.z, 0}); }
    void set(Property name, Colour value) { get<Colour>(name) = value; }
    void set(Property name, const Pose& value) { get<Pose>(name) = value; }
    void set(Property name, Ref<Texture> value) { get<Picture>(name).texture = value; }
    void setTextureOffset(Property name, Vector2 offset) { get<Picture>(name).offset = offset; }

    void clear() { m_values.clear(); }
    bool isEmpty() const { return m_values.empty(); }
    bool operator==(const Properties&) const = default;

private:
    friend class Batches;

    struct Picture {
        Ref<Texture> texture;
        Vector2 offset;
        bool operator==(const Picture&) const = default;
    };
    struct Value {
        Property name;
        std::variant<Colour, Pose, Picture> value; // numbers and vectors stand in a colour
        bool operator==(const Value&) const = default;
    };
    template<class T> const T* find(Property name) const; // null when there is none of that kind
    template<class T> T& get(Property name);              // made when there is none

    std::vector<Value> m_values;
};

template<class T> const T* Properties::find(Property name) const {
    for (const Value& value : m_values) {
        if (value.name == name) return std::get_if<T>(&value.value);
    }
    return nullptr;
}
template<class T> T& Properties::get(Property name) {
    for (Value& value : m_values) {
        if (value.name != name) continue;
        if (!std::holds_alternative<T>(value.value)) value.value = T();
        return std::get<T>(value.value);
    }
    return std::get<T>(m_values.emplace_back(Value{name, T()}).value);
}

} // namespace Engine
