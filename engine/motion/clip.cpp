/*
 * Turns the key lists of clip files into curves and back, and reads values from them at a given
 * time. A file holds one list of keys with several numbers each, while memory holds one curve per
 * number, so reading splits the keys and writing joins them again. The length of a clip is
 * derived, and is worked out after loading.
 */
#include "engine/motion/clip.h"

#include "engine/content/tree_reader.h"
#include "engine/motion/files.h"

#include <algorithm>

namespace Engine {

float ClipCurve::at(std::size_t part, float time, bool jumps) const {
    if (parts.empty()) return 0;
    const Curve& curve = parts[std::min(part, parts.size() - 1)];
    if (!jumps) return curve.at(time);
    const std::vector<Curve::Key>& keys = curve.keys();
    // The first key behind the time; the one before it holds. With keys 0: 1 and 0.5: 2, a time of
    // 0.3 gives 1 and 0.5 already gives 2. Before the first key its own value counts. There must
    // be at least one key, which reading ensures.
    const auto next = std::find_if(keys.begin(), keys.end(), [=](const Curve::Key& key) { return key.time > time; });
    return next == keys.begin() ? next->value : next[-1].value;
}

void Clip::changed() {
    // Stable, so events at the same time keep their order from the file.
    std::stable_sort(events.begin(), events.end(), [](const Event& a, const Event& b) { return a.time < b.time; });
    m_length = events.empty() ? 0 : events.back().time;
    for (const auto& [path, values] : objects) {
        for (const auto& [name, curve] : values) m_length = std::max(m_length, curve.length());
    }
}

Ref<Object> readClip(const Assets::File& file) {
    const auto clip = as<Clip>(readAsset(file, Class::of<Clip>()));
    clip->changed();
    return clip;
}

} // namespace Engine

namespace Base {

using namespace Engine;

void CustomField<ClipCurve>::read(ClipCurve& value, JsonView json) {
    std::vector<std::vector<Curve::Key>> parts;
    for (const JsonView entry : json) {
        if (!entry.isList() || entry.size() != 2) entry.fail("expected [time, value]");
        auto pair = entry.begin();
        const float time = (*pair).real32();
        const JsonView now = *++pair;

        Colour numbers;
        std::size_t count = 1;
        if (now.isText()) {
            Base::read(numbers, now);
            count = 4;
        } else if (now.isList()) {
            count = now.size();
            Content::readNumbers(now, &numbers.r, 4);
        } else {
            numbers.r = now.real32();
        }
        // The first key decides how many curves there are.
        if (parts.empty()) parts.resize(count);
        if (count == 0 || count != parts.size()) now.fail("each key needs as many numbers as the first one");
        const float all[] = {numbers.r, numbers.g, numbers.b, numbers.a};
        // [[0, [1, 2]], [0.5, [3, 4]]] becomes the curves 0: 1, 0.5: 3 and 0: 2, 0.5: 4.
        for (std::size_t i = 0; i < count; ++i) parts[i].push_back({time, all[i]});
    }
    if (parts.empty()) json.fail("expected a list of [time, value]");
    value.parts.clear();
    for (std::vector<Curve::Key>& keys : parts) value.parts.emplace_back(std::move(keys));
}

void CustomField<ClipCurve>::write(const ClipCurve& value, JsonWriter& json) {
    json.beginList();
    // Times come from the first part alone, so all parts need the same number of keys.
    for (std::size_t i = 0; !value.parts.empty() && i < value.parts[0].keys().size(); ++i) {
        json.beginList(true);
        json.real(value.parts[0].keys()[i].time);
        if (value.parts.size() > 1) json.beginList(true);
        for (const Curve& part : value.parts) json.real(part.keys()[i].value);
        if (value.parts.size() > 1) json.endList();
        json.endList();
    }
    json.endList();
}

} // namespace Base
