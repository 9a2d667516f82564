#pragma once

#include "engine/content/inlaid.h"

#include <limits>
#include <memory>
#include <string>
#include <vector>

namespace Engine {

// A moment of a timeline. Playing past it tells the `MarkerListener`s on the object of its track.
class Marker : public DataAsset {
public:
    double time = 0;

private:
    BOOST_DESCRIBE_CLASS(Marker, (DataAsset), (time), (), ())
};

// A stretch of a track. What happens in it, a subclass says.
class TimelineClip : public DataAsset {
public:
    std::string displayName;
    double start = 0;
    double duration = std::numeric_limits<double>::infinity(); // without one it lasts, however long the timeline is

    double end() const { return start + duration; }

private:
    BOOST_DESCRIBE_CLASS(TimelineClip, (DataAsset), (displayName, start, duration), (), ())
};

// Poses the object of a track. It lives from a director's first pose until its next stop.
class Mixer {
public:
    virtual ~Mixer() = default;
    virtual void pose(double time, const Ref<SceneObject>& bound) = 0; // the time of the track's own director
};

// A row of clips and markers that concern one object.
class Track : public DataAsset {
public:
    std::string object = "."; // a path from the director's root
    std::vector<Inlaid<TimelineClip>> clips;
    std::vector<Inlaid<Marker>> markers;

    virtual std::unique_ptr<Mixer> makeMixer() const { return nullptr; }

private:
    BOOST_DESCRIBE_CLASS(Track, (DataAsset), (object, clips, markers), (), ())
};

// What a `Director` plays, in a file "arrival.timeline.json":
//
//   { "markers": [{ "type": "Engine.Marker", "time": 0 }],
//     "tracks": [
//       { "type": "Engine.ActivationTrack", "object": "Room/Lamp",
//         "clips": [{ "type": "Engine.TimelineClip", "start": 1, "duration": 2 }] },
//       { "type": "Engine.SignalTrack",
//         "markers": [{ "type": "Engine.SignalEmitter", "time": 3, "signal": "/signals/End" }] }] }
//
// The engine's kinds of tracks are in tracks.h.
class Timeline final : public DataAsset {
public:
    double frameRate = 60;
    std::vector<Inlaid<Marker>> markers; // the marker track, whose object is the director's own
    std::vector<Inlaid<Track>> tracks;

    double length() const; // up to the last marker, or beginning or end of a clip

private:
    BOOST_DESCRIBE_CLASS(Timeline, (DataAsset), (frameRate, markers, tracks), (), ())
};

} // namespace Engine
