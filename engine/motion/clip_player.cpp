/*
 * Plays any number of clips at once on one object, and keeps others waiting until those are over.
 * Each clip has one state, which carries its time and weight. A step moves all playing states,
 * applies their common pose and only then tells events, since these may change the lists or
 * destroy the player. A waiting clip begins when nothing plays any more.
 */
#include "engine/motion/clip_player.h"

#include <algorithm>

namespace Engine {

void ClipPlayer::add(Ref<Clip> clip) { m_clips.push_back(clip); }

void ClipPlayer::removeAll() {
    stop();
    m_clips.clear();
    m_states.clear();
}

const std::vector<std::shared_ptr<ClipState>>& ClipPlayer::states() const {
    // States and clips match by index, so only the clips added since the last call get a state;
    // this is why `removeAll` has to clear both lists.
    for (std::size_t i = m_states.size(); i < m_clips.size(); ++i) {
        m_states.push_back(std::make_shared<ClipState>(m_clips[i]));
    }
    return m_states;
}

std::shared_ptr<ClipState> ClipPlayer::state(std::string_view name) const {
    const auto& all = states();
    const auto found = std::find_if(all.begin(), all.end(), [&](const auto& state) { return state->name() == name; });
    return found == all.end() ? nullptr : *found;
}

bool ClipPlayer::begin(const std::shared_ptr<ClipState>& state) {
    if (!state || !isActive()) return false;
    // A state that already plays moves to the end instead of being listed twice, and so is mixed
    // over the others.
    std::erase(m_playing, state);
    m_playing.push_back(state);
    state->begin(m_pose, *object());
    takePart();
    return true;
}

bool ClipPlayer::play() {
    if (defaultClip && !has(defaultClip->name())) add(defaultClip);
    return defaultClip && play(defaultClip->name());
}

bool ClipPlayer::play(std::string_view name) {
    const auto next = state(name);
    // Checked before stopping, so that an unknown name leaves the current clips alone.
    if (!next || !isActive()) return false;
    stop();
    return begin(next);
}

bool ClipPlayer::blend(std::string_view name, float weight) {
    const auto next = state(name);
    if (next) next->weight = weight;
    return begin(next);
}

bool ClipPlayer::queue(std::string_view name) {
    if (!isPlaying()) return play(name);
    const auto next = state(name);
    if (next) m_waiting.push_back(next);
    return next != nullptr;
}

void ClipPlayer::stop() {
    for (const auto& state : m_playing) state->stop();
    m_playing.clear();
    m_waiting.clear();
}

bool ClipPlayer::isPlaying() const { return isActive() && !m_playing.empty(); }
bool ClipPlayer::isPlaying(std::string_view name) const {
    return isPlaying() &&
           std::any_of(m_playing.begin(), m_playing.end(), [&](const auto& state) { return state->name() == name; });
}

void ClipPlayer::sample() {
    for (const auto& state : m_playing) m_pose.add(state->m_tracks, state->time, state->weight);
    m_pose.apply();
}

void ClipPlayer::enable() {
    if (playsWhenEnabled && m_playing.empty()) play();
}

bool ClipPlayer::step(float seconds) {
    for (const auto& state : m_playing) state->move(seconds);
    sample();
    // Events may play and stop clips, and destroy the player.
    const auto hasMoved = [](const auto& state) { return state->hasMoved(); };
    for (;;) {
        // Searched afresh each time, because an event may have changed the list.
        const auto next = std::find_if(m_playing.begin(), m_playing.end(), hasMoved);
        if (next == m_playing.end()) break;
        // A copy, which keeps the state alive when an event takes it off the list.
        const auto state = *next;
        state->tellEvents(object());
        // Must come before any further use of a member.
        if (!exists()) return false;
        if (!state->isPlaying() || !state->isOver()) continue;
        state->stop();
        std::erase(m_playing, state);
    }
    if (m_playing.empty() && !m_waiting.empty()) {
        const auto next = m_waiting.front();
        m_waiting.erase(m_waiting.begin());
        begin(next);
    }
    return !m_playing.empty();
}

} // namespace Engine
