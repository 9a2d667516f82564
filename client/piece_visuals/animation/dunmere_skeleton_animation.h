#pragma once

#include "client/common.h"
#include "client/framework/tasks/time_manager.h"
#include "engine/motion/skeleton_animation.h"
#include "engine/motion/skeleton_graphic.h"

#include <string>
#include <vector>

// A skeleton that moves with a clock of the game.
class SkeletonAnimationWithClock : public Engine::SkeletonAnimation {
public:
    void SetClock(Kesmar::Managers::Clock* clock) { m_clock = clock; } // none: the time of the engine
    void update() override;

private:
    Kesmar::Managers::Clock* m_clock = nullptr;

    BOOST_DESCRIBE_CLASS(SkeletonAnimationWithClock, (Engine::SkeletonAnimation), (), (), ())
};

namespace Dunmere {

// It keeps its skin when the skeleton is made anew.
class DunmereSkeletonAnimation : public SkeletonAnimationWithClock {
public:
    void wake() override;
    void initialise(bool anew) override;
    void SetSkin(const std::string& skinName);
    void ResetSkin(); // that of the template
    const std::vector<Ref<Engine::MeshRenderer>>& Renderers() const { return m_meshRenderers; }
    bool HasInvalidMaterials() const;

private:
    std::vector<Ref<Engine::MeshRenderer>> m_meshRenderers;
    std::string m_skinName;

    BOOST_DESCRIBE_CLASS(DunmereSkeletonAnimation, (SkeletonAnimationWithClock), (), (), ())
};

} // namespace Dunmere

// Begin an animation, and show it in the same frame.
inline namespace ArmatureExtensions {
Engine::TrackEntry::Ptr ResetAnimation(Engine::SkeletonAnimation& skeleton, const std::string& animationName,
                                       bool loop);
Engine::TrackEntry::Ptr ResetAnimation(Engine::SkeletonGraphic& skeleton, const std::string& animationName, bool loop);
} // namespace ArmatureExtensions
