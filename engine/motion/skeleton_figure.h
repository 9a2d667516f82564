#pragma once

#include "engine/motion/skeleton_state.h"

#include <memory>

namespace Engine {

// What the components that show a skeleton have in common.
class SkeletonFigure {
public:
    Ref<SkeletonData> data;
    std::string initialSkin, initialAnimation; // none: the plain one; stands still
    bool loops = true;                         // the initial animation
    float timeScale = 1;

    // Made when they are needed first.
    Skeleton& skeleton();
    SkeletonState& state();

    void clearState();           // no animation, and in its set-up pose
    void advance(float seconds); // the animations, and with them the bones; 0 only brings the bones to their places

protected:
    // Makes them anew, or only if there are none yet.
    void make(bool anew);

private:
    std::shared_ptr<Skeleton> m_skeleton;
    std::shared_ptr<SkeletonState> m_state;

    BOOST_DESCRIBE_CLASS(SkeletonFigure, (), (data, initialSkin, initialAnimation, loops, timeScale), (), ())
};

} // namespace Engine
