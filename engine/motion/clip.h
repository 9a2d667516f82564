#pragma once

#include "engine/content/asset.h"
#include "engine/content/field_kinds.h"

#include <map>
#include <string>
#include <vector>

namespace Engine {

// One to four numbers over time. In files: [[0, 1], [0.5, 2]], [[0, [1, 2]], ...] or [[0, "#ff8800"], ...]
struct ClipCurve {
    std::vector<Curve> parts;

    explicit operator bool() const { return !parts.empty(); }
    float length() const { return parts.empty() ? 0 : parts[0].keys().back().time; }
    // A part that it has not got is like its last one. What jumps stays the same from key to key.
    float at(std::size_t part, float time, bool jumps = false) const;
    bool operator==(const ClipCurve&) const = default;
};

// A movement of an object and of what lies below it, in a file "hit.clip.json":
//
//   { "loops": false,
//     "objects": {
//       ".": { "scale": [[0, 1], [0.2, 1.5], [0.4, 1]], "angle": [[0, 0], [0.4, 360]] },
//       "Lamp/Glow": { "active": [[0, 0], [0.1, 1]], "alpha": [[0.1, 0], [0.4, 1]], "brightness": [[0, 0], [0.4, 2]]
//       } },
//     "events": [{ "time": 0.2, "call": "AnimationHit" }] }
//
// It sets
// - position, x, y, z: as told to the parent; in a canvas position, x and y are the anchored ones
// - size, width, height in a canvas; scale, scaleX, scaleY; angles, and angle for that about z
// - colour and alpha of a sprite or graphic; alpha first of a canvas group
// - active, and any described number or flag of a component by its name
// - inputs of a renderer's material: "_Radius"
class Clip final : public Asset {
public:
    struct Event {
        float time = 0;
        std::string call; // a described function on the object that plays the clip
        Argument argument;
        bool operator==(const Event&) const = default;
    };

    std::map<std::string, std::map<std::string, ClipCurve>> objects; // by their paths, "." being the one that plays it
    std::vector<Event> events;
    bool loops = false;

    float length() const { return m_length; } // up to the last key or event
    void changed();                           // after changes by code

private:
    float m_length = 0;

    BOOST_DESCRIBE_CLASS(Clip, (Asset), (objects, events, loops), (), ())
};
BOOST_DESCRIBE_STRUCT(Clip::Event, (), (time, call, argument))

} // namespace Engine

template<> struct Base::CustomField<Engine::ClipCurve> {
    static void read(Engine::ClipCurve& value, JsonView json);
    static void write(const Engine::ClipCurve& value, JsonWriter& json);
};
