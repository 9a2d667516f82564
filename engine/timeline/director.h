#pragma once

#include "engine/objects/event.h"
#include "engine/timeline/timeline.h"

#include <memory>

namespace Engine {

class Performance;

// Plays a timeline on the objects of a scene, on the scaled frame time. What it poses depends on `time` alone. At the
// end it holds.
//
// Playing passes each marker once, in the order of time. During a marker's callback the scene is posed at the marker,
// and `time` is the marker's. If the callback pauses, the markers behind it wait, also those of the same time. It may
// stop, move or destroy the director too.
class Director final : public Component {
public:
    enum class State { Stopped, Playing, Paused };

    Ref<Timeline> timeline;
    Ref<SceneObject> root; // where the paths of the tracks begin; without one, at the director's object
    double initialTime = 0;
    Event<> played; // inside `play`, at each change to playing

    State state() const { return m_state; }
    double time() const { return m_time; }
    void setTime(double time); // passes no marker, and poses nothing yet

    void play();     // after a stop the markers at `time` are still to come, after a pause they are not
    void pause();    // poses nothing until it plays again
    void stop();     // back to the initial time; the scene stays as it is
    void evaluate(); // poses the scene at `time`

    static void stepAll(); // the frame does it

private:
    friend class Performance; // gives a nested director its time

    const std::shared_ptr<Performance>& performance();
    void step(float seconds);

    State m_state = State::Stopped;
    double m_time = 0;
    std::size_t m_nextCue = 0;
    unsigned m_jumps = 0;                       // counts stops and new times: a step ends when it finds one
    std::shared_ptr<Performance> m_performance; // from the first pose until a stop

    BOOST_DESCRIBE_CLASS(Director, (Component), (timeline, root, initialTime, played, play, pause, stop), (), ())
};

} // namespace Engine
