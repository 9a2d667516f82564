/*
 * Writes the numbers of clip curves into objects. `bind` looks up once what each curve sets and
 * gives the clip a list of tracks, which point into a shared table of values. In each step `add`
 * mixes the curves of the playing clips into that table, and `apply` then writes every value that
 * was given, once. Since clips that set the same thing share an entry, they blend instead of
 * overwriting each other.
 */
#include "engine/motion/clip_pose.h"

#include "engine/content/type_table.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/interface/graphic.h"
#include "engine/log/log.h"

#include <algorithm>
#include <stdexcept>

namespace Engine {

std::vector<ClipPose::Track> ClipPose::bind(const SceneObject& root, const Clip& clip) {
    std::vector<Track> tracks;
    for (const auto& [path, values] : clip.objects) {
        for (const auto& [name, curve] : values) {
            try {
                const auto place = path == "." ? root.transform() : root.transform()->child(path);
                if (!place) throw std::invalid_argument("there is no such object");
                const Value value = find(*place->object(), name, curve.parts.size());
                // Finds the entry that an earlier clip may have made for the same value.
                const auto known = std::find_if(m_values.begin(), m_values.end(),
                                                [&](const Value& other) { return other.isSame(value); });
                // The index has to be taken before the entry is added: for a new value it equals
                // the old size, which is where the entry then lands. The track keeps a pointer to
                // the curve, so the clip must outlive it.
                tracks.push_back({&curve, std::size_t(known - m_values.begin())});
                if (known == m_values.end()) m_values.push_back(value);
            } catch (const std::invalid_argument& reason) {
                // Only this one curve is left out; the others of the clip still play.
                Log::error("The clip " + clip.name() + " cannot set " + name + " of " + path + " on " + root.name() +
                               ": " + reason.what(),
                           root.transform());
            }
        }
    }
    return tracks;
}

bool ClipPose::isBound(const std::vector<Track>& tracks) const {
    return std::all_of(tracks.begin(), tracks.end(),
                       [this](const Track& track) { return bool(m_values[track.value].target); });
}

namespace {
// Names of the numbers that a transform has.
struct Spelling {
    std::string_view name;
    const Movable& movable;
    // The first component that is set and how many numbers may follow: "y" begins at 1 and takes
    // 1.
    std::size_t first, most;
};
const Spelling inWorld[] = {
    {"position", localPosition, 0, 3}, {"x", localPosition, 0, 1},    {"y", localPosition, 1, 1},
    {"z", localPosition, 2, 1},        {"angles", localAngles, 0, 3}, {"angle", localAngles, 2, 1},
    {"scale", localScale, 0, 3},       {"scaleX", localScale, 0, 1},  {"scaleY", localScale, 1, 1},
};
const Spelling inCanvas[] = {
    {"position", anchoredPosition, 0, 2}, {"x", anchoredPosition, 0, 1},
    {"y", anchoredPosition, 1, 1},        {"size", sizeDelta, 0, 2},
    {"width", sizeDelta, 0, 1},           {"height", sizeDelta, 1, 1},
};
} // namespace

ClipPose::Value ClipPose::find(SceneObject& object, std::string_view name, std::size_t numbers) {
    const auto expect = [&](std::size_t most) {
        // Fewer are fine: a position with two numbers leaves z as it is.
        if (numbers > most) throw std::invalid_argument("too many numbers");
    };
    const Ref<Transform> place = object.transform();
    const auto spelled = [&](auto& spellings) -> const Spelling* {
        for (const Spelling& one : spellings) {
            if (one.name == name) return &one;
        }
        return nullptr;
    };
    // The canvas names go first, so "x" means the anchored position there, while "angle" or
    // "scale" still fall through to the common table.
    const Spelling* spelling = as<UiRect>(place) ? spelled(inCanvas) : nullptr;
    if (!spelling) spelling = spelled(inWorld);
    if (spelling) {
        expect(spelling->most);
        // A single number scales all axes: the count becomes 3, and `ClipCurve::at` repeats its
        // last part for the missing ones.
        const bool isEven = name == "scale" && numbers == 1;
        return {.target = place,
                .movable = &spelling->movable,
                .first = spelling->first,
                .count = isEven ? spelling->most : numbers};
    }
    if (name == "active") {
        expect(1);
        // Neither movable, input nor field is set, by which `Value::set` knows that activity is
        // meant.
        return {.target = &object};
    }
    if (name == "colour" || name == "alpha") {
        // Alpha is the fourth number of a colour, so it begins at 3 and takes one number, while a
        // colour takes up to four.
        const std::size_t first = name == "alpha" ? 3 : 0;
        expect(4 - first);
        // A canvas group goes before sprite and graphic, but for alpha only.
        const auto group = first == 3 ? object.get<CanvasGroup>() : nullptr;
        if (group) return {.target = group, .movable = &groupAlpha};
        const auto sprite = object.get<SpriteRenderer>();
        if (sprite) return {.target = sprite, .movable = &spriteColour, .first = first, .count = numbers};
        const auto graphic = object.get<Graphic>();
        if (graphic) return {.target = graphic, .movable = &graphicColour, .first = first, .count = numbers};
        throw std::invalid_argument("it has no colour");
    }
    if (name.starts_with('_')) {
        const auto renderer = object.get<Renderer>();
        if (!renderer) throw std::invalid_argument("it has no renderer");
        return {.target = renderer, .input = Property(name), .count = numbers};
    }
    for (const Ref<Component>& component : object.getAll<Component>()) {
        const Description* description = component->type().description;
        if (!description) continue;
        const Base::Record& record = description->type.record();
        const Base::Field* field = record.find(name);
        // A field is also found without its prefix: "speed" finds `m_speed` in a component that
        // describes no `speed`.
        if (!field) field = record.find("m_" + std::string(name));
        if (!field) continue;
        expect(1);
        const Base::Type& type = *field->type;
        if (type.kind == Base::Kind::Flag || type.kind == Base::Kind::Real || type.kind == Base::Kind::Integer) {
            return {.target = component, .field = field};
        }
        // The first component with such a field decides; later ones are not tried even if theirs
        // is a number.
        throw std::invalid_argument("it is no number");
    }
    throw std::invalid_argument("nothing there has such a value");
}

void ClipPose::add(const std::vector<Track>& tracks, float time, float weight) {
    for (const auto& [curve, index] : tracks) {
        Value& value = m_values[index];
        for (std::size_t i = 0; i < value.count; ++i) {
            const float number = curve->at(i, time, value.jumps());
            // The first clip to give a value sets it in full, whatever its weight, and later ones
            // pull it towards theirs: 2, then 4 at weight 0.25, makes 2.5. The order of the calls
            // therefore matters.
            value.numbers[i] = value.isGiven ? mix(value.numbers[i], number, weight) : number;
        }
        value.isGiven = true;
    }
}

void ClipPose::apply() {
    for (std::size_t i = 0; i < m_values.size(); ++i) { // by index, because activity calls hooks
        // The mark is cleared even if the target is gone, so that the next step starts anew.
        if (!std::exchange(m_values[i].isGiven, false) || !m_values[i].target) continue;
        // A copy, because a hook called by `set` may bind another clip and so move the table.
        const Value value = m_values[i];
        value.set();
    }
}

static void setNumber(const Base::Type& type, void* place, float number) {
    // The argument only picks the type. Converting to an integer cuts off the fraction, so 2.9
    // becomes 2.
    const auto set = [&]<class T>(T) { *static_cast<T*>(place) = T(number); };
    if (type.kind == Base::Kind::Flag) return set(false);
    if (type.kind == Base::Kind::Real) return type.bytes == 4 ? set(0.f) : set(0.0);
    switch (type.bytes) {
    case 1:
        return set(std::int8_t());
    case 2:
        return set(std::int16_t());
    case 4:
        return set(std::int32_t());
    default:
        return set(std::int64_t());
    }
}

void ClipPose::Value::set() const {
    if (movable) return movable->setSome(*target, numbers, first, count);
    if (input)
        return as<Renderer>(target)->properties.set(*input, Colour{numbers[0], numbers[1], numbers[2], numbers[3]});
    if (!field) return as<SceneObject>(target)->setActive(numbers[0] > 0.5f);
    // The cast to void* gives the start of the whole object, whatever base the reference points
    // to, and the offset is added to that.
    setNumber(*field->type, static_cast<char*>(dynamic_cast<void*>(target.get())) + field->offset, numbers[0]);
    // The field was written directly, without any setter, so the graphic has to be told.
    if (const auto graphic = as<Graphic>(target)) graphic->redraw();
}

} // namespace Engine
