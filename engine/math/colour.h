#pragma once

namespace Engine {

struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Colour operator+(const Colour& c) const { return {r + c.r, g + c.g, b + c.b, a + c.a}; }
    constexpr Colour operator-(const Colour& c) const { return {r - c.r, g - c.g, b - c.b, a - c.a}; }
    constexpr Colour operator*(const Colour& c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
    constexpr Colour operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
    constexpr bool operator==(const Colour&) const = default;

    constexpr Colour withAlpha(float alpha) const { return {r, g, b, alpha}; }
};

} // namespace Engine
