#pragma once

#include "engine/objects/ref.h"

#include <any>
#include <functional>
#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class SceneObject;
}

namespace Kesmar::AI {

enum class Events : int {
    Unknown = 0,
    BUTTON_PRESSED = 1,
    BUTTON_RELEASED = 2,
    MOVE_TO_POSITION = 3,
    MOVE_TO_POSITION_COMPLETE = 4,
    OPEN_LOCK = 5,
    OPEN_LOCK_IMMEDIATE = 6,
    MAKE_VISIBLE = 7,
    INITIALIZED = 8,
    START_ANIMATION = 9,
    LEVEL_UP_START = 10,
    LEVEL_UP_COMPLETED = 11,
    MEMORIES_CARD_SHOWN = 12,
    FTUE_SHOWN = 13,
    PIGGY_BANK_SHOWN = 14,
    ENABLE = 15,
    DISABLE = 16,
    HIDE = 17,
    UN_HIDE = 18,
    PLAY_ANIMATION = 19,
    ANIMATION_ENDED = 20,
    SERVER_CALL_SUCCESS = 21,
    SERVER_CALL_FAILURE = 22,
    FINISHED = 100,
};

// Named states with hooks, and transitions between them that are taken on a condition, tested by each `Update`, or on
// an event. Those of `AnyState` hold whatever the current state is, and come first.
class FSM {
public:
    struct State;

    struct Transition {
        std::string toStateName;
        std::function<bool(State* from, State* to)> condition;
        std::function<bool(Events)> processEvent;
    };

    struct State {
        using Hook = std::function<void(State&)>;

        std::string name;
        Hook onEnter, onExit, onUpdate;
        std::function<void(Events)> handleMessage;
        std::list<Transition> transitions; // a hook may add to them
        std::any data;
        FSM* fsm = nullptr;

        State& AddTransition(Transition transition);
    };

    FSM();
    FSM(const FSM&) = delete;

    bool logEnterEnabled = false;
    bool logExitEnabled = false;
    bool trackStateHistory = false;
    std::string curStateName; // as the last `Update` left it
    std::vector<std::string> stateHistory;

    // States stay as long as the machine. A second one of the same name throws.
    State& CreateState(std::string name, State::Hook onEnter = {}, State::Hook onExit = {}, State::Hook onUpdate = {});
    State& AddState(std::unique_ptr<State> state);
    State* GetState(std::string_view name) const;

    // A list of names beside the states.
    void SetStates(std::vector<std::string> names) { m_stateNames = std::move(names); }
    void AddStates(std::string name) { m_stateNames.push_back(std::move(name)); }
    bool HasState(std::string_view name) const;

    State& AnyState() { return *m_anyState; }
    void SetAnyState(std::unique_ptr<State> state) { m_anyState = std::move(state); }
    std::string CurrentStateName() const { return m_currentState ? m_currentState->name : std::string(); }
    bool IsCurrent(const State* state) const { return state == m_currentState; }

    void Start(State* startState, Engine::Ref<Engine::SceneObject> owner);
    void SetCurrentState(State* newState); // also to the current one: it is left and entered again
    void Update();
    void ProcessEvent(Events event);
    void SendMessage(Events event); // tells the hooks and takes no transition

private:
    std::string OwnerName() const;

    std::vector<std::string> m_stateNames;
    std::vector<std::unique_ptr<State>> m_states;
    std::unique_ptr<State> m_nullState, m_anyState;
    State* m_currentState;
    Engine::Ref<Engine::SceneObject> m_owner;
};

} // namespace Kesmar::AI
