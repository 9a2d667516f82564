#pragma once

#include "engine/content/field_kinds.h"
#include "engine/drawing/assets/texture.h"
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

struct PropertyValue {
    struct Picture {
        Ref<Texture> texture;
        Vector2 offset;
        bool operator==(const Picture&) const = default;
    };
    Property name;
    std::variant<Colour, Pose, Picture> value; // numbers and vectors stand in a colour
    bool operator==(const PropertyValue&) const = default;
};

// Values for the inputs of a shader. What it does not read is kept all the same; what was never set reads as 0 or none.
// In files: "values": {"_Radius": 3, "_Direction": [0, 1], "_Tint": "#ff8800", "_MainTex": "/art/belt"}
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
    void set(Property name, Ref<Texture> value) { get<PropertyValue::Picture>(name).texture = value; }
    void setTextureOffset(Property name, Vector2 offset) { get<PropertyValue::Picture>(name).offset = offset; }

    void clear() { m_values.clear(); }
    bool isEmpty() const { return m_values.empty(); }

    template<class T> const T* find(Property name) const; // null when there is none of that kind

private:
    friend struct Base::CustomField<std::vector<PropertyValue>>;

    template<class T> T& get(Property name); // made when there is none

    std::vector<PropertyValue> m_values;

    BOOST_DESCRIBE_CLASS(Properties, (), (), (), (m_values))
};

template<class T> const T* Properties::find(Property name) const {
    for (const PropertyValue& value : m_values) {
        if (value.name == name) return std::get_if<T>(&value.value);
    }
    return nullptr;
}
template<class T> T& Properties::get(Property name) {
    for (PropertyValue& value : m_values) {
        if (value.name != name) continue;
        if (!std::holds_alternative<T>(value.value)) value.value = T();
        return std::get<T>(value.value);
    }
    return std::get<T>(m_values.emplace_back(PropertyValue{name, T()}).value);
}

} // namespace Engine

template<> struct Base::CustomField<std::vector<Engine::PropertyValue>> {
    static void read(std::vector<Engine::PropertyValue>& values, JsonView json);
    static void write(const std::vector<Engine::PropertyValue>& values, JsonWriter& json);
};
