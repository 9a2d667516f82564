#pragma once

#include "engine/content/field_kinds.h"
#include "engine/math/curve.h"

#include <vector>

namespace Engine {

// A number of a particle system: always the same, one between two, one that follows a curve, or one between two curves.
// In files: 3, [1, 3], {"curve": [[0, 1], [1, 0]]}, {"lower": [[0, 0]], "curve": [[0, 1]]}
struct ParticleNumber {
    float constant = 0, lowerConstant = 0;
    Curve curve, lowerCurve; // over the life of the system or of the particle, from 0 to 1

    ParticleNumber() = default;
    ParticleNumber(float constant) : constant(constant), lowerConstant(constant) {}
    ParticleNumber(float lower, float upper) : constant(upper), lowerConstant(lower) {}

    float at(float time, float chance) const; // both from 0 to 1
    bool operator==(const ParticleNumber&) const = default;
};

// A colour over time, from 0 to 1.
struct Gradient {
    struct Key {
        float time = 0;
        Colour colour;
        bool operator==(const Key&) const = default;
    };
    std::vector<Key> keys; // sorted by time

    Colour at(float time) const; // white without keys
    bool operator==(const Gradient&) const = default;
};

// A colour of a particle system. In files: "#ff8800", ["#ff8800", "#ffff00"], {"gradient": [[0, "#ff8800"], [1,
// "#ff880000"]]}, {"lower": [...], "gradient": [...]}, {"random": [...]}
struct ParticleColour {
    enum class Mode { Colour, TwoColours, Gradient, TwoGradients, Random };

    Mode mode = Mode::Colour;
    Colour colour, lowerColour; // one between them in mode `TwoColours`
    Gradient gradient, lowerGradient;

    Colour at(float time, float chance) const;
    bool operator==(const ParticleColour&) const = default;
};

} // namespace Engine

template<> struct Base::CustomField<Engine::ParticleNumber> {
    static void read(Engine::ParticleNumber& value, JsonView json);
    static void write(const Engine::ParticleNumber& value, JsonWriter& json);
};
template<> struct Base::CustomField<Engine::ParticleColour> {
    static void read(Engine::ParticleColour& value, JsonView json);
    static void write(const Engine::ParticleColour& value, JsonWriter& json);
};
