#pragma once

#include "engine/motion/clip_pose.h"
#include "engine/motion/playhead.h"

#include <vector>

namespace Engine {

// A clip that somebody plays, or could play. It may be changed at any time.
class ClipState : public Playhead {
public:
    float speed = 1;  // 0 stands still, less runs backwards
    float weight = 1; // against those that have begun before
    bool loops;       // as the clip says, unless changed here

    explicit ClipState(Ref<Clip> clip) : loops(clip->loops), m_clip(clip) {}
    const Ref<Clip>& clip() const { return m_clip; }
    const std::string& name() const { return m_clip->name(); }
    float length() const { return m_clip->length(); }
    float normalisedTime() const { return length() > 0 ? time / length() : 0; }
    void setNormalisedTime(float share) { time = share * length(); }

private:
    friend class Animator;
    friend class ClipPlayer;

    void begin(ClipPose& pose, const SceneObject& object);
    void stop() { m_play = 0; }
    bool isPlaying() const { return m_play != 0; }
    bool isOver() const { return !loops && (speed > 0 ? time >= length() : speed < 0 && time <= 0); }

    void move(float seconds);
    bool hasMoved() const { return m_hasMoved; } // and not told its events yet
    void tellEvents(const Ref<SceneObject>& object);

    const Ref<Clip> m_clip;
    std::vector<ClipPose::Track> m_tracks;
    int m_play = 0; // a new number each time it begins; 0 while it does not play
    bool m_hasMoved = false;
};

} // namespace Engine
