#pragma once

#include "engine/motion/clip.h"
#include "engine/objects/event.h"
#include "engine/timeline/timeline.h"

namespace Engine {

class Director;

// A component that wants to know when a playing director passes a marker of a track that is bound to its object.
class MarkerListener {
public:
    virtual void markerPassed(Director& origin, Marker& marker) = 0;

protected:
    ~MarkerListener() = default;
};

// Plays the timeline of another director for as long as it lasts.
class ControlClip final : public TimelineClip {
public:
    std::string director; // its object, as a path from the track's

private:
    BOOST_DESCRIBE_CLASS(ControlClip, (TimelineClip), (director), (), ())
};

// A track of `ControlClip`s.
class ControlTrack final : public Track {
    BOOST_DESCRIBE_CLASS(ControlTrack, (Track), (), (), ())
};

// Moves the track's object and what lies below it. The events of the clip are not told: a timeline has markers.
class AnimationClip final : public TimelineClip {
public:
    Ref<Clip> clip;    // from a file of its own,
    Inlaid<Clip> keys; // or written out here

private:
    BOOST_DESCRIBE_CLASS(AnimationClip, (TimelineClip), (clip, keys), (), ())
};

// A track of `AnimationClip`s. Each value follows the clip that has begun last among all that set it, on any track and
// in any nested timeline, and stays where that one leaves it. Before the first it is as that one begins.
// So all clips must spell a value alike: not one "position" and another "x".
class AnimationTrack final : public Track {
    BOOST_DESCRIBE_CLASS(AnimationTrack, (Track), (), (), ())
};

// Its object is active during its clips, and only then.
class ActivationTrack final : public Track {
public:
    std::unique_ptr<Mixer> makeMixer() const override;

private:
    BOOST_DESCRIBE_CLASS(ActivationTrack, (Track), (), (), ())
};

// Posts an event when playing passes its start.
class SoundClip final : public TimelineClip {
public:
    std::string event;

private:
    BOOST_DESCRIBE_CLASS(SoundClip, (TimelineClip), (event), (), ())
};

// A track of `SoundClip`s.
class SoundTrack final : public Track {
    BOOST_DESCRIBE_CLASS(SoundTrack, (Track), (), (), ())
};

// What emitters send and receivers tell apart. It is nothing but itself.
class SignalAsset final : public DataAsset {
    BOOST_DESCRIBE_CLASS(SignalAsset, (DataAsset), (), (), ())
};

// A marker that sends a signal.
class SignalEmitter : public Marker {
public:
    Ref<SignalAsset> signal;

private:
    BOOST_DESCRIBE_CLASS(SignalEmitter, (Marker), (signal), (), ())
};

// A track of `SignalEmitter`s.
class SignalTrack : public Track {
    BOOST_DESCRIBE_CLASS(SignalTrack, (Track), (), (), ())
};

// Turns signals into calls:  "reactions": [{ "signal": "/signals/End", "calls": [{ "target": ".", "call": "Stop" }] }]
class SignalReceiver final : public Component, public MarkerListener {
public:
    struct Reaction {
        Ref<SignalAsset> signal;
        Event<> calls;
    };
    std::vector<Reaction> reactions;

    void markerPassed(Director& origin, Marker& marker) override;

private:
    BOOST_DESCRIBE_CLASS(SignalReceiver, (Component), (reactions), (), ())
};
BOOST_DESCRIBE_STRUCT(SignalReceiver::Reaction, (), (signal, calls))

} // namespace Engine
