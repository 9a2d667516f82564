#pragma once

#include "engine/content/asset.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Named values that rule groups of sounds, such as volumes in decibels, and snapshots that set several at once:
//
//   { "type": "Engine.SoundMixer", "parameters": { "MUSIC_volume": 0 },
//     "snapshots": [{ "name": "normal" }, { "name": "quiet", "parameters": { "MUSIC_volume": -12 } }] }
class SoundMixer final : public Asset {
public:
    struct Snapshot {
        std::string name;
        std::map<std::string, float> parameters; // the others are as the mixer has them by itself
        bool operator==(const Snapshot&) const = default;
    };

    std::map<std::string, float> parameters;
    std::vector<Snapshot> snapshots; // the first one counts at the beginning

    // A parameter that was set keeps its value until it is cleared; then the snapshots rule it again. All three tell
    // whether there is such a parameter.
    std::optional<float> get(std::string_view parameter) const;
    bool set(std::string_view parameter, float value);
    bool clear(std::string_view parameter);

    const Snapshot* findSnapshot(std::string_view name) const; // null when there is none
    void transitionTo(const Snapshot& snapshot, float seconds);
    void transitionTo(const std::vector<const Snapshot*>& snapshots, const std::vector<float>& weights, float seconds);

private:
    float valueOf(const std::string& parameter) const; // by the snapshots

    std::map<std::string, float, std::less<>> m_set;
    std::map<std::string, float> m_from, m_to; // of the transition
    double m_begin = 0, m_end = 0;             // on the audio clock

    BOOST_DESCRIBE_CLASS(SoundMixer, (Asset), (parameters, snapshots), (), ())
};
BOOST_DESCRIBE_STRUCT(SoundMixer::Snapshot, (), (name, parameters))

} // namespace Engine
