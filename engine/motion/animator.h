#pragma once

#include "engine/motion/clip_component.h"

#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Plays one clip after another as a table of states says. The first state begins when it is enabled.
//
//   "states": [{ "name": "normal", "clip": "/clips/button_rest" }, { "name": "pressed", "clip": "/clips/button_press"
//   }], "changes": [{ "from": "normal", "to": "pressed", "flag": "pressed" },
//                 { "from": "pressed", "to": "normal", "flag": "pressed", "is": false }]
class Animator final : public ClipComponent {
public:
    struct State {
        std::string name;
        Ref<Clip> clip;
        float speed = 1;
        bool operator==(const State&) const = default;
    };
    // Happens when the trigger has been set, when the flag is so, or, without both, at the end of the clip.
    struct Change {
        std::string from; // empty: from every other state
        std::string to;
        std::string trigger, flag;
        bool is = true;
        bool operator==(const Change&) const = default;
    };

    float speed = 1; // of all states

    bool play(std::string_view state);                   // from its beginning; false for an unknown one
    const std::string& state() const { return m_state; } // empty while it is not active
    void setTrigger(std::string_view name);              // used up by the first change that waits for it
    void setFlag(std::string_view name, bool value);
    bool flag(std::string_view name) const { return std::find(m_flags.begin(), m_flags.end(), name) != m_flags.end(); }

    void enable() override;
    void disable() override;

private:
    bool step(float seconds) override;
    const std::string* next(bool isAtEnd);

    std::vector<State> m_states;
    std::vector<Change> m_changes;

    std::vector<std::string> m_triggers, m_flags; // that are set
    std::string m_state;
    float m_speed = 1; // of that state
    std::shared_ptr<ClipState> m_clip;

    BOOST_DESCRIBE_CLASS(Animator, (ClipComponent), (speed), (), (m_states, m_changes))
};
BOOST_DESCRIBE_STRUCT(Animator::State, (), (name, clip, speed))
BOOST_DESCRIBE_STRUCT(Animator::Change, (), (from, to, trigger, flag, is))

} // namespace Engine
