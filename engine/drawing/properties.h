#pragma once

#include "engine/drawing/texture.h"
#include "engine/math/pose.h"

#include <string_view>
#include <variant>
#include <vector>

namespace Engine {

// The name of an input of a shader: "_Radius". Looked up once, it compares like a number.
class Property {
public:
    Property(std::string_view name);
    Property(const char* name) : Property(std::string_view(name)) {}
    std::string_view name() const;
    bool operator==(const Property&) const = default;

private:
    int m_id;
};

// Values for the inputs of a shader. What the shader does not read is kept all the same; what was never set reads as 0.
class Properties {
public:
    float number(Property name) const;
    Colour colour(Property name) const;
    Vector3 vector(Property name) const;
    Pose matrix(Property name) const;
    Ref<Texture> texture(Property name) const;
    Vector2 textureOffset(Property name) const; // 1 is the width or height of the texture

    void set(Property name, float value) { put(name, value); }
    void set(Property name, Colour value) { put(name, value); }
    void set(Property name, Vector3 value) { put(name, Colour{value.x, value.y, value.z, 0}); }
    void set(Property name, const Pose& value) { put(name, value); }
    void set(Property name, Ref<Texture> value);
    void setTextureOffset(Property name, Vector2 offset);

    void clear() { m_values.clear(); }
    bool isEmpty() const { return m_values.empty(); }
    bool operator==(const Properties&) const = default;

private:
    friend class Gpu;

    struct Picture {
        Ref<Texture> texture;
        Vector2 offset;
        bool operator==(const Picture&) const = default;
    };
    struct Value {
        Property name;
        std::variant<float, Colour, Pose, Picture> value;
        bool operator==(const Value&) const = default;
    };
    template<class T> const T* find(Property name) const;
    template<class T> T& put(Property name, T value);

    std::vector<Value> m_values;
};

} // namespace Engine
