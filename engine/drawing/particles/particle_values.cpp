/*
 * Evaluates the numbers and colours of a particle system, and reads and writes them as JSON. The
 * caller hands in a time and a chance, both from 0 to 1: time picks the place on a curve or
 * gradient, chance the place between a lower and an upper value. The JSON has no field for the
 * kind of value. Reading tells it from the shape of the data, so each writer must produce a shape
 * that its reader maps back to the same kind.
 */
#include "engine/drawing/particles/particle_values.h"

#include "engine/math/random.h"

#include <algorithm>

namespace Engine {

// Constants count only without a curve, and a lower curve only beside an upper one. With constants
// 1 and 3, a chance of 0.25 gives 1.5. A single constant fills both ends, so chance then changes
// nothing.
float ParticleNumber::at(float time, float chance) const {
    if (!curve) return mix(lowerConstant, constant, chance);
    return lowerCurve ? mix(lowerCurve.at(time), curve.at(time), chance) : curve.at(time);
}

// The binary search relies on keys sorted by time. Before the first key and after the last, the
// colour of that key holds.
Colour Gradient::at(float time) const {
    if (keys.empty()) return {};
    // Finds the first key strictly later than the time, so the division below never has a zero
    // span, even where two keys share a time. At such a time the second of them wins, which makes
    // a hard jump. Between keys at 0.2 and 0.6, time 0.3 gives a share of 0.25.
    const auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                       [](float wanted, const Key& key) { return wanted < key.time; });
    if (next == keys.begin()) return next->colour;
    const Key& last = next[-1];
    if (next == keys.end()) return last.colour;
    return mix(last.colour, next->colour, (time - last.time) / (next->time - last.time));
}

Colour ParticleColour::at(float time, float chance) const {
    switch (mode) {
    case Mode::Colour:
        return colour;
    case Mode::TwoColours:
        return mix(lowerColour, colour, chance);
    case Mode::Gradient:
        return gradient.at(time);
    case Mode::TwoGradients:
        return mix(lowerGradient.at(time), gradient.at(time), chance);
    case Mode::Random:
        // Chance takes the place of time here, so the colour stays the same for as long as the
        // caller passes the same chance.
        return gradient.at(chance);
    }
    return {};
}

} // namespace Engine

namespace Base {

using namespace Engine;

void CustomField<ParticleNumber>::read(ParticleNumber& value, JsonView json) {
    // Starts from the defaults, so that no curve of the old value outlives a file that gives only
    // a number.
    value = {};
    if (json.isNumber()) {
        value = ParticleNumber(json.real32());
    } else if (json.isList()) {
        Vector2 pair;
        Base::read(pair, json);
        value = ParticleNumber(pair.x, pair.y);
    } else {
        if (const JsonView curve = json["curve"]) Base::read(value.curve, curve);
        if (const JsonView lower = json["lower"]) Base::read(value.lowerCurve, lower);
        // Also catches an object with nothing but "lower", since a lower curve has no meaning
        // alone.
        if (!value.curve) json.fail("expected a number, two numbers or a curve");
    }
}

void CustomField<ParticleNumber>::write(const ParticleNumber& value, JsonWriter& json) {
    const auto write = [&](const char* name, const Curve& curve) {
        if (!curve) return;
        json.key(name);
        CustomField<Curve>::write(curve, json);
    };
    if (!value.curve) {
        const float pair[] = {value.lowerConstant, value.constant};
        // Equal ends shrink to one number: 5 and 5 become 5, which reads back as the same pair.
        return pair[0] == pair[1] ? json.real(pair[0]) : Content::writeNumbers(json, pair, 2);
    }
    // The constants are left out here, as `at` ignores them once there is a curve.
    json.beginObject();
    write("curve", value.curve);
    write("lower", value.lowerCurve);
    json.endObject();
}

static Gradient readGradient(JsonView json) {
    Gradient gradient;
    for (const JsonView entry : json) {
        if (!entry.isList() || entry.size() != 2) entry.fail("expected [time, colour]");
        auto part = entry.begin();
        Gradient::Key key{(*part).real32(), {}};
        Base::read(key.colour, *++part);
        gradient.keys.push_back(key);
    }
    // `Gradient::at` needs this order. A stable sort keeps keys of equal time as the file lists
    // them, so a jump keeps its direction.
    std::stable_sort(gradient.keys.begin(), gradient.keys.end(),
                     [](const Gradient::Key& a, const Gradient::Key& b) { return a.time < b.time; });
    return gradient;
}

static void writeGradient(const char* name, const Gradient& gradient, JsonWriter& json) {
    json.key(name);
    json.beginList();
    for (const Gradient::Key& key : gradient.keys) {
        json.beginList(true);
        json.real(key.time);
        CustomField<Colour>::write(key.colour, json);
        json.endList();
    }
    json.endList();
}

void CustomField<ParticleColour>::read(ParticleColour& value, JsonView json) {
    using Mode = ParticleColour::Mode;
    value = {};
    if (json.isText()) {
        Base::read(value.colour, json);
    } else if (json.isList()) {
        if (json.size() != 2) json.fail("expected two colours");
        value.mode = Mode::TwoColours;
        auto colour = json.begin();
        Base::read(value.lowerColour, *colour);
        Base::read(value.colour, *++colour);
    } else if (const JsonView random = json["random"]) {
        value.mode = Mode::Random;
        value.gradient = readGradient(random);
    } else if (const JsonView gradient = json["gradient"]) {
        value.gradient = readGradient(gradient);
        const JsonView lower = json["lower"];
        value.mode = lower ? Mode::TwoGradients : Mode::Gradient;
        if (lower) value.lowerGradient = readGradient(lower);
    } else {
        json.fail("expected a colour, two colours or a gradient");
    }
}

void CustomField<ParticleColour>::write(const ParticleColour& value, JsonWriter& json) {
    using Mode = ParticleColour::Mode;
    if (value.mode == Mode::Colour) return CustomField<Colour>::write(value.colour, json);
    if (value.mode == Mode::TwoColours) {
        json.beginList(true);
        CustomField<Colour>::write(value.lowerColour, json);
        CustomField<Colour>::write(value.colour, json);
        return json.endList();
    }
    json.beginObject();
    // The key names carry the mode: "random", "gradient" alone, or "gradient" with "lower".
    writeGradient(value.mode == Mode::Random ? "random" : "gradient", value.gradient, json);
    if (value.mode == Mode::TwoGradients) writeGradient("lower", value.lowerGradient, json);
    json.endObject();
}

} // namespace Base
