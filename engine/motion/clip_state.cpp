#include "engine/motion/clip_state.h"

#include "engine/content/type_table.h"
#include "engine/log/log.h"

namespace Engine {

void ClipState::begin(ClipPose& pose, const SceneObject& object) {
    static int last = 0;
    if (m_tracks.empty() || !pose.isBound(m_tracks)) m_tracks = pose.bind(object, *m_clip);
    m_play = ++last;
    m_hasMoved = false;
    Playhead::begin();
}

void ClipState::move(float seconds) {
    Playhead::move(seconds * speed, length(), loops);
    m_hasMoved = true;
}

void ClipState::tellEvents(const Ref<SceneObject>& object) {
    const std::vector<Clip::Event>& events = m_clip->events;
    const int play = m_play;
    m_hasMoved = false;
    const Playhead passed = *this;
    passed.tell(
        events.size(), [&](std::size_t i) { return events[i].time; },
        [&](std::size_t i) {
            const auto listeners = object->getAll<Component>();
            if (listeners.empty()) return false; // not even the player: the object goes at the end of this frame
            bool isHeard = false;
            for (const Ref<Component>& component : listeners) {
                guarded([&] { isHeard |= component && call(component, events[i].call, events[i].argument); },
                        component);
            }
            if (!isHeard)
                Log::error("The clip " + name() + " calls " + events[i].call + ", which nothing there has", object);
            return m_play == play && object; // an event may stop the clip, begin it anew or destroy the object
        });
}

} // namespace Engine
