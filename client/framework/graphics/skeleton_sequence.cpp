/*
 * Plays the items in order on track 0. OnStart begins the first one, and from then on the end of
 * each play calls PlayNextAnimation, which starts the same item again or the next. A looped play
 * gets no such callback, so the chain stops there.
 */
#include "client/framework/graphics/skeleton_sequence.h"

#include "client/framework/tasks/coroutine_extensions.h"

namespace Kesmar {

void SkeletonSequence::OnStart() {
    Behaviour::OnStart();
    if (!m_items.empty()) Animate(m_items[0], m_items.size() == 1 && m_loopLastItem);
}

void SkeletonSequence::Animate(const SequenceItem& item, bool loop) {
    if (item.delay <= 0) return Animate(item.clip, loop);
    // The component may be gone when the delay is over, hence the test of self.
    const auto play = [self = Engine::Ref(this), clip = item.clip, loop] {
        if (self) self->Animate(clip, loop);
    };
    Invoke(object(), play, item.delay);
}

void SkeletonSequence::Animate(const std::string& clip, bool loop) {
    using Completed = Base::Callback<void(Engine::TrackEntry::Ptr)>;
    const auto entry = m_animator->state().setAnimation(0, clip, loop);
    if (!loop) entry->completed.add(Completed::of<&SkeletonSequence::PlayNextAnimation>(this));
}

void SkeletonSequence::PlayNextAnimation(Engine::TrackEntry::Ptr) {
    // With 2 repeats the first end replays the item and the second moves on.
    if (++m_repeats >= m_items[m_index].repeats) {
        m_repeats = 0;
        ++m_index;
        if (m_index + 1 == m_items.size() && m_loopLastItem) return Animate(m_items[m_index], true);
        if (m_index == m_items.size()) {
            if (!m_repeatSequence) return;
            m_index = 0;
        }
    }
    Animate(m_items[m_index], false);
}

} // namespace Kesmar
