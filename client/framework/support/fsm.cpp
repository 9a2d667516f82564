/*
 * Runs a state machine whose states are found by name and whose changes all go through
 * `SetCurrentState`. `Update` runs the current state's hook and then tests conditions, while
 * `ProcessEvent` tests only the event side of the same transitions. Both ask the any-state first
 * and take one transition at most in a call. States should be added before a transition to them is
 * taken, because its target is looked up by name only then.
 */
#include "client/framework/support/fsm.h"

#include "engine/log/log.h"
#include "engine/objects/scene_object.h"

#include <algorithm>
#include <stdexcept>

namespace Kesmar::AI {

static std::unique_ptr<FSM::State> Placeholder(std::string name) {
    auto state = std::make_unique<FSM::State>();
    state->name = std::move(name);
    return state;
}

FSM::State& FSM::State::AddTransition(Transition transition) {
    transitions.push_back(std::move(transition));
    return *this;
}

// The null state is current from the start, so hooks and transitions have a state to work on
// before `Start`. It is not in `m_states`, so `GetState("Null")` does not find it.
FSM::FSM() : m_nullState(Placeholder("Null")), m_anyState(Placeholder("AnyState")), m_currentState(m_nullState.get()) {}

FSM::State& FSM::CreateState(std::string name, State::Hook onEnter, State::Hook onExit, State::Hook onUpdate) {
    auto state = Placeholder(std::move(name));
    state->onEnter = std::move(onEnter);
    state->onExit = std::move(onExit);
    state->onUpdate = std::move(onUpdate);
    state->fsm = this;
    return AddState(std::move(state));
}

// Each state is held by its own pointer, so references handed out earlier stay valid when the
// vector grows.
FSM::State& FSM::AddState(std::unique_ptr<State> state) {
    if (GetState(state->name)) throw std::invalid_argument("The state machine already has a state " + state->name);
    return *m_states.emplace_back(std::move(state));
}

FSM::State* FSM::GetState(std::string_view name) const {
    for (const auto& state : m_states) {
        if (state->name == name) return state.get();
    }
    return nullptr;
}

// Looks only at the names from `SetStates` and `AddStates`; a state made by `CreateState` is not
// found unless its name was listed there too.
bool FSM::HasState(std::string_view name) const {
    return std::find(m_stateNames.begin(), m_stateNames.end(), name) != m_stateNames.end();
}

std::string FSM::OwnerName() const { return m_owner ? m_owner->name() : std::string(); }

// The owner is set first, so that the log lines and enter hook of the first state already see it.
void FSM::Start(State* startState, Engine::Ref<Engine::SceneObject> owner) {
    m_owner = owner;
    SetCurrentState(startState);
}

// The exit hook runs while the old state is still current, the enter hook once the new one is.
// Null leaves the machine without a current state: an error is logged and `Update` returns at once
// until another state is set.
void FSM::SetCurrentState(State* newState) {
    if (State* left = m_currentState) {
        if (logExitEnabled) Engine::Log::info("[FSM] Exit " + left->name + " on " + OwnerName());
        if (left->onExit) left->onExit(*left);
    }
    m_currentState = newState;
    if (trackStateHistory && newState) stateHistory.push_back(newState->name);
    if (logEnterEnabled && newState) Engine::Log::info("[FSM] Enter " + newState->name + " on " + OwnerName());
    if (!newState) {
        Engine::Log::error("Your are setting null as current state! " + OwnerName(), m_owner);
    } else if (newState->onEnter) {
        newState->onEnter(*newState);
    }
}

void FSM::Update() {
    if (!m_currentState) return;
    if (m_currentState->onUpdate) m_currentState->onUpdate(*m_currentState);

    const auto takeFirst = [this](const State* state) {
        if (!state) return false;
        for (const Transition& transition : state->transitions) {
            State* target = GetState(transition.toStateName);
            // A transition without a condition is left to events. The condition also gets the
            // target, which is null for an unknown name.
            if (!transition.condition || !transition.condition(m_currentState, target)) continue;
            SetCurrentState(target);
            return true;
        }
        return false;
    };
    // The current state is read only now, so if `onUpdate` has changed it, the new state's
    // transitions are tested.
    takeFirst(m_anyState.get()) || takeFirst(m_currentState);
    curStateName = CurrentStateName();
}

void FSM::ProcessEvent(Events event) {
    const auto takeFirst = [&](const State* state) {
        if (!state) return false;
        for (const Transition& transition : state->transitions) {
            if (!transition.processEvent || !transition.processEvent(event)) continue;
            SetCurrentState(GetState(transition.toStateName));
            return true;
        }
        return false;
    };
    // `curStateName` is not touched here and keeps the old name until the next `Update`.
    takeFirst(m_anyState.get()) || takeFirst(m_currentState);
}

void FSM::SendMessage(Events event) {
    if (m_anyState && m_anyState->handleMessage) m_anyState->handleMessage(event);
    // Read after the any-state's handler has run, so a state which that handler switched to gets
    // the message.
    if (m_currentState && m_currentState->handleMessage) m_currentState->handleMessage(event);
}

} // namespace Kesmar::AI
