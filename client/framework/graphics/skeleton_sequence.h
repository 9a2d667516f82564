#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/motion/skeleton_animation.h"

#include <string>
#include <vector>

namespace Kesmar {

// Plays animations of a skeleton one after the other.
class SkeletonSequence : public Behaviour {
public:
    struct SequenceItem {
        std::string clip;
        float delay = 0; // before each play, in seconds
        int repeats = 1; // plays in all
    };

    void OnStart() override;

private:
    void Animate(const SequenceItem& item, bool loop);
    void Animate(const std::string& clip, bool loop);
    void PlayNextAnimation(Engine::TrackEntry::Ptr entry);

    Engine::Ref<Engine::SkeletonAnimation> m_animator;
    std::vector<SequenceItem> m_items;
    bool m_loopLastItem = false;
    bool m_repeatSequence = false;
    std::size_t m_index = 0;
    int m_repeats = 0; // plays of the current item that are over

    BOOST_DESCRIBE_CLASS(SkeletonSequence, (Behaviour), (), (), (m_animator, m_items, m_loopLastItem, m_repeatSequence))
};
BOOST_DESCRIBE_STRUCT(SkeletonSequence::SequenceItem, (), (clip, delay, repeats))

} // namespace Kesmar
