#pragma once

#include "engine/drawing/assets/properties.h"
#include "engine/motion/clip.h"
#include "engine/motion/movable.h"
#include "engine/objects/scene_object.h"

#include <optional>
#include <vector>

namespace Engine {

// What clips set on an object and below it. Where several set the same at once, each counts by its weight against those
// before it.
// Only the engine includes this.
class ClipPose {
public:
    struct Track {
        const ClipCurve* curve;
        std::size_t value;
    };
    // What cannot be found is an error in the log and left out.
    std::vector<Track> bind(const SceneObject& root, const Clip& clip);
    bool isBound(const std::vector<Track>& tracks) const; // nothing of it has gone

    void add(const std::vector<Track>& tracks, float time, float weight);
    void apply();

private:
    // One of these, or else whether an object is active.
    struct Value {
        Ref<Object> target;
        const Movable* movable = nullptr;
        std::optional<Property> input;      // of the material of a renderer
        const Base::Field* field = nullptr; // of a component
        std::size_t first = 0, count = 1;   // which numbers of it

        Numbers numbers{}; // to be set
        bool isGiven = false;

        bool jumps() const { return !movable && !input && !(field && field->type->kind == Base::Kind::Real); }
        void set() const;
        bool isSame(const Value& other) const {
            return target == other.target && movable == other.movable && first == other.first && count == other.count &&
                   input == other.input && field == other.field;
        }
    };
    static Value find(SceneObject& object, std::string_view name, std::size_t numbers);

    std::vector<Value> m_values;
};

} // namespace Engine
