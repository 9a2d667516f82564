/*
 * Holds colours as four floats for calculation and as four bytes for storage, with implicit
 * conversion both ways. Float parts may leave the range from 0 to 1 during arithmetic; they are
 * limited only when they become bytes.
 */
#pragma once

#include <cstdint>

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

// The same in four bytes, as pixels and vertices have it.
struct Colour32 {
    std::uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr Colour32() = default;
    constexpr Colour32(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
    constexpr Colour32(const Colour& c) : r(toByte(c.r)), g(toByte(c.g)), b(toByte(c.b)), a(toByte(c.a)) {}
    constexpr operator Colour() const { return Colour{float(r), float(g), float(b), float(a)} * (1 / 255.f); }
    constexpr bool operator==(const Colour32&) const = default;

private:
    // Rounded; what is no number becomes 0.
    static constexpr std::uint8_t toByte(float part) {
        // 0.5 gives 127.5 + 0.5 = 128, which converts back to about 0.502. The range is tested
        // first because converting a float that does not fit the byte is undefined; NaN fails both
        // comparisons.
        return part >= 1 ? 255 : part > 0 ? std::uint8_t(part * 255 + 0.5f) : 0;
    }
};

} // namespace Engine
