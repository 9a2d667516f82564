/*
 * Walks through a table of states and shows the clip of the current one. A step first takes at
 * most one change, then moves the clip, applies its pose and tells its events last, so a new state
 * shows in the very step that chose it. Disabling forgets the state but keeps triggers and flags.
 */
#include "engine/motion/animator.h"

#include <algorithm>

namespace Engine {

bool Animator::play(std::string_view name) {
    const auto state =
        std::find_if(m_states.begin(), m_states.end(), [&](const State& one) { return one.name == name; });
    if (state == m_states.end() || !isActive()) return false;
    m_state = state->name;
    m_clip = state->clip ? std::make_shared<ClipState>(state->clip) : nullptr;
    m_speed = state->speed;
    if (m_clip) m_clip->begin(m_pose, *object());
    takePart();
    return true;
}

void Animator::setTrigger(std::string_view name) {
    if (std::find(m_triggers.begin(), m_triggers.end(), name) == m_triggers.end()) m_triggers.emplace_back(name);
}

void Animator::setFlag(std::string_view name, bool value) {
    std::erase(m_flags, name);
    if (value) m_flags.emplace_back(name);
}

void Animator::enable() {
    if (m_state.empty() && !m_states.empty()) play(m_states.front().name);
}

void Animator::disable() {
    m_state.clear();
    m_clip = nullptr;
}

// The state that follows now, or null.
const std::string* Animator::next(bool isAtEnd) {
    for (const Change& change : m_changes) {
        // Without a `from` the change fits every state but its own target, which would otherwise
        // begin again and again.
        if (change.from.empty() ? change.to == m_state : change.from != m_state) continue;
        if (!change.trigger.empty()) {
            // Reached only by changes that fit the current state, so a trigger that none of them
            // waits for stays set.
            if (std::erase(m_triggers, change.trigger) == 0) continue;
        } else if (!change.flag.empty() ? flag(change.flag) != change.is : !isAtEnd) {
            continue;
        }
        return &change.to;
    }
    return nullptr;
}

bool Animator::step(float seconds) {
    if (m_state.empty()) return false;
    // A state without a clip is at its end at once.
    const bool isAtEnd = !m_clip || m_clip->isOver();
    if (const std::string* state = next(isAtEnd)) play(*state);
    if (!m_clip) return true;

    const auto clip = m_clip; // events may play another
    clip->speed = speed * m_speed;
    clip->move(seconds);
    m_pose.add(clip->m_tracks, clip->time, 1);
    m_pose.apply();
    if (clip->isPlaying()) clip->tellEvents(object());
    return true;
}

} // namespace Engine
