/*
 * Switches a bound object on and off by the clips of its track, and turns passed signal markers
 * into calls.
 */
#include "engine/timeline/tracks.h"

#include <algorithm>

namespace Engine {

namespace {
class ActivationMixer final : public Mixer {
public:
    explicit ActivationMixer(const Track& track) : m_clips(track.clips) {}

    void pose(double time, const Ref<SceneObject>& bound) override {
        // The end is exclusive: a clip at 1 lasting 2 is active at 1 and no longer at 3.
        bound->setActive(std::ranges::any_of(
            m_clips, [time](const Ref<TimelineClip>& clip) { return clip->start <= time && time < clip->end(); }));
    }

private:
    const std::vector<Inlaid<TimelineClip>> m_clips;
};
} // namespace

std::unique_ptr<Mixer> ActivationTrack::makeMixer() const { return std::make_unique<ActivationMixer>(*this); }

void SignalReceiver::markerPassed(Director&, Marker& marker) {
    const SignalEmitter* emitter = as<SignalEmitter>(&marker);
    if (!emitter) return;
    // If several reactions name the same signal, the first alone fires.
    const auto reaction = std::ranges::find(reactions, emitter->signal, &Reaction::signal);
    if (reaction != reactions.end()) reaction->calls.fire();
}

} // namespace Engine
