#pragma once

#include "engine/motion/clip_pose.h"
#include "engine/timeline/tracks.h"

#include <memory>
#include <vector>

namespace Engine {

// A director's timeline and all that are nested in it, bound to the scene and laid along one axis of time.
// Only the engine includes this.
class Performance {
public:
    // What happens once when playing passes it: a marker or a sound.
    struct Cue {
        double time;
        Ref<Director> director;
        Ref<SceneObject> bound;
        Ref<Marker> marker;
        Ref<SoundClip> sound;

        void pass() const;
    };

    explicit Performance(Director& director); // what cannot be found is an error in the log and left out

    double length() const { return m_length; }
    const std::vector<Cue>& cues() const { return m_cues; } // in the order of time
    std::size_t firstCueFrom(double time) const;
    std::size_t firstCueAfter(double time) const;

    void pose(double time);

private:
    // The stretch in which a timeline plays.
    struct Span {
        double start, end;
    };
    struct Movement {
        Span span;
        Ref<Clip> clip;
        std::vector<ClipPose::Track> tracks;
    };
    struct BoundMixer {
        std::unique_ptr<Mixer> mixer;
        Ref<SceneObject> bound;
    };
    // One of the timelines.
    struct Act {
        Ref<Director> director;
        Span span;
        std::vector<BoundMixer> mixers;
        enum class Phase { Unposed, Ahead, Running, Over } phase = Phase::Unposed;
    };

    void add(Director& director, Span span, int depth);
    void add(const Ref<TimelineClip>& clip, Director& director, const Ref<SceneObject>& bound, Span span, int depth);
    void move(double time);
    static void mix(Act& act, double time);

    double m_length = 0;
    std::vector<Cue> m_cues;
    std::vector<Act> m_acts;           // the director's own, then the nested ones by their start
    std::vector<Movement> m_movements; // by their start
    ClipPose m_pose;
};

} // namespace Engine
