/*
 * Works out mixer parameters from three sources: a value set by hand goes first, then the running
 * or finished transition, then the first snapshot. A transition stores where every parameter
 * starts and ends, and valueOf mixes the two by the audio clock whenever it is asked, so nothing
 * needs a step per frame.
 */
#include "engine/sound/sound_mixer.h"

#include "engine/loop/time.h"
#include "engine/math/vector.h"

#include <algorithm>

namespace Engine {

// The parameter must exist, or at() throws; the callers here check that or go through the
// parameters themselves.
float SoundMixer::valueOf(const std::string& parameter) const {
    const float own = parameters.at(parameter);
    const auto in = [&](const std::map<std::string, float>& values) {
        const auto found = values.find(parameter);
        return found == values.end() ? own : found->second;
    };
    // An end of 0 means that there was no transition yet.
    if (m_end == 0) return snapshots.empty() ? own : in(snapshots.front().parameters);
    const double passed = Time::audio() - m_begin, whole = m_end - m_begin;
    // From 0 to -12 over 2 s gives -3 after 0.5 s. Past the end it stays at the target.
    return mix(in(m_from), in(m_to), passed < whole ? float(passed / whole) : 1.f);
}

std::optional<float> SoundMixer::get(std::string_view parameter) const {
    const std::string name(parameter);
    if (parameters.count(name) == 0) return std::nullopt;
    const auto set = m_set.find(name);
    return set == m_set.end() ? valueOf(name) : set->second;
}

bool SoundMixer::set(std::string_view parameter, float value) {
    const std::string name(parameter);
    if (parameters.count(name) == 0) return false;
    m_set[name] = value;
    return true;
}

bool SoundMixer::clear(std::string_view parameter) {
    const std::string name(parameter);
    // A transition goes on beneath a set value, so clearing shows where it has got to by now.
    m_set.erase(name);
    return parameters.count(name) != 0;
}

const SoundMixer::Snapshot* SoundMixer::findSnapshot(std::string_view name) const {
    const auto found =
        std::find_if(snapshots.begin(), snapshots.end(), [&](const Snapshot& one) { return one.name == name; });
    return found == snapshots.end() ? nullptr : &*found;
}

void SoundMixer::transitionTo(const Snapshot& snapshot, float seconds) { transitionTo({&snapshot}, {1}, seconds); }

// Each target is the weighted mean of the snapshots: 0 with weight 1 and -12 with weight 3 give
// -9. The snapshots are read only during the call.
void SoundMixer::transitionTo(const std::vector<const Snapshot*>& wanted, const std::vector<float>& weights,
                              float seconds) {
    std::map<std::string, float> from, to;
    for (const auto& [name, own] : parameters) {
        float sum = 0, whole = 0;
        for (std::size_t i = 0; i < wanted.size() && i < weights.size(); ++i) {
            const auto value = wanted[i]->parameters.find(name);
            sum += weights[i] * (value == wanted[i]->parameters.end() ? own : value->second);
            whole += weights[i];
        }
        // Starting from the present value avoids a jump when another transition is still under
        // way.
        from[name] = valueOf(name);
        to[name] = whole > 0 ? sum / whole : from[name];
    }
    // Replaced only after the loop, because valueOf still reads the old transition there.
    m_from = std::move(from);
    m_to = std::move(to);
    m_begin = Time::audio();
    // Even a transition of 0 seconds needs a length above zero, for the division and so that the
    // end is not 0.
    m_end = m_begin + std::max(double(seconds), 1e-9);
}

} // namespace Engine
