/*
 * Keeps one list of the components that are moving and steps them in the order in which they
 * joined. A component joins through `takePart` and stays until its step returns false or it is
 * gone. The second pass of a frame steps only new ones, by 0 seconds.
 */
#include "engine/motion/clip_component.h"

#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/loop/time.h"

namespace Engine {

static PerRun<std::vector<Ref<ClipComponent>>> playing;

void ClipComponent::takePart() {
    m_isNew = true;
    if (!std::exchange(m_takesPart, true)) playing->push_back(this);
}

void ClipComponent::stepAll(bool onlyNew) {
    std::vector<Ref<ClipComponent>>& all = *playing;
    bool hasEnded = false;
    // By index: what begins meanwhile still shows its first frame in this one.
    for (std::size_t i = 0; i < all.size(); ++i) {
        const KeepAlive<ClipComponent> component = all[i];
        if (onlyNew && component && !component->m_isNew) continue;
        bool goesOn = false;
        if (component) {
            guarded([&] { goesOn = component->step(onlyNew ? 0 : Time::delta()); }, all[i]);
            component->m_isNew = false;
        }
        if (goesOn) continue;
        if (component) component->m_takesPart = false;
        // Only emptied here, because erasing would shift the entries that the loop has yet to
        // reach.
        all[i] = nullptr;
        hasEnded = true;
    }
    if (hasEnded) std::erase_if(all, [](const Ref<ClipComponent>& one) { return !one; });
}

} // namespace Engine
