#pragma once

#include "engine/motion/clip_state.h"

namespace Engine {

// Base of what moves its object by clips. All of them do so in one step of the frame, behind the routines.
class ClipComponent : public Component {
public:
    // The frame does both. What a timeline or a `start` hook switches on begins behind the first step, and the second
    // shows its beginning.
    static void stepAll() { stepAll(false); }
    static void stepNew() { stepAll(true); }

protected:
    void takePart(); // in that step, as long as `step` says so
    virtual bool step(float seconds) = 0;

    ClipPose m_pose;

private:
    static void stepAll(bool onlyNew);

    bool m_takesPart = false, m_isNew = false;

    BOOST_DESCRIBE_CLASS(ClipComponent, (Component), (), (), ())
};

} // namespace Engine
