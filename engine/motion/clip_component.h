#pragma once

#include "engine/motion/clip_state.h"

namespace Engine {

// Base of what moves its object by clips. All of them do so in one step of the frame, behind the routines.
class ClipComponent : public Component {
public:
    static void stepAll(); // the frame does it

protected:
    void takePart(); // in that step, as long as `step` says so
    virtual bool step(float seconds) = 0;

    ClipPose m_pose;

private:
    bool m_takesPart = false;

    BOOST_DESCRIBE_CLASS(ClipComponent, (Component), (), (), ())
};

} // namespace Engine
