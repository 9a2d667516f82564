/*
 * Moves the playing directors through their timelines, once per `stepAll`. A step goes from cue to
 * cue, posing the scene at each before passing it, and then poses the goal. Posing and callbacks
 * may change the director, so the step checks its state and jump count after each. `play` enters a
 * director in the shared list, and `stepAll` drops it once it no longer plays.
 */
#include "engine/timeline/director.h"

#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/loop/time.h"
#include "engine/timeline/performance.h"

#include <algorithm>

namespace Engine {

static PerRun<std::vector<Ref<Director>>> playingDirectors;

const std::shared_ptr<Performance>& Director::performance() {
    if (!m_performance) m_performance = std::make_shared<Performance>(*this);
    return m_performance;
}

void Director::setTime(double time) {
    m_time = time;
    ++m_jumps;
    if (m_state != State::Stopped) m_nextCue = performance()->firstCueAfter(time);
}

void Director::play() {
    if (m_state == State::Playing) return;
    if (m_state == State::Stopped) m_nextCue = performance()->firstCueFrom(m_time);
    m_state = State::Playing;
    const Ref<Director> self = this;
    // A director that pauses and resumes within a frame is still listed, and must not be stepped
    // twice.
    if (std::ranges::find(*playingDirectors, self) == playingDirectors->end()) playingDirectors->push_back(self);
    played.fire();
}

void Director::pause() {
    if (m_state == State::Playing) m_state = State::Paused;
}

void Director::stop() {
    m_state = State::Stopped;
    m_performance.reset();
    setTime(initialTime);
}

void Director::evaluate() {
    const std::shared_ptr<Performance> kept = performance();
    kept->pose(m_time);
}

void Director::step(float seconds) {
    // A callback may call `stop`, which drops the performance while its cues are still in use.
    const std::shared_ptr<Performance> kept = m_performance;
    // Halts at the length but never runs backwards: at 9.9 of 10 a step of 0.2 ends at 10, while a
    // time set to 12 stays 12.
    const double goal = std::min(m_time + seconds, std::max(kept->length(), m_time));
    const auto goesOn = [this, jumps = m_jumps] { return exists() && m_state == State::Playing && m_jumps == jumps; };

    while (m_nextCue < kept->cues().size() && kept->cues()[m_nextCue].time <= goal) {
        const Performance::Cue& cue = kept->cues()[m_nextCue];
        m_time = cue.time;
        kept->pose(m_time);
        if (!goesOn()) return; // what a pose activates may pause as well
        // Counted before the callback, so that a pause in it does not pass the cue again on
        // resuming.
        ++m_nextCue;
        cue.pass();
        if (!goesOn()) return;
    }
    m_time = goal;
    kept->pose(m_time);
}

void Director::stepAll() {
    std::vector<Ref<Director>>& all = *playingDirectors;
    for (std::size_t i = 0; i < all.size(); ++i) { // by index, because a marker may start another one
        const KeepAlive<Director> director = all[i];
        if (!director || director->m_state != State::Playing || !director->isActive()) continue;
        guarded([&] { director->step(Time::delta()); }, director.get());
    }
    std::erase_if(all, [](const Ref<Director>& one) { return !one || one->m_state != State::Playing; });
}

} // namespace Engine
