/*
 * Drives a state machine by events and updates and reads the path it took from told, where
 * entering a state writes "+" and its name and leaving one writes "-". Transitions name their
 * target by text and carry a condition, an event test, or both.
 */
#include "client/framework/support/fsm.h"

#include <gtest/gtest.h>

using Kesmar::AI::Events;
using Kesmar::AI::FSM;

namespace {

struct Machine : FSM {
    std::string told;

    State& add(const std::string& name) {
        return CreateState(
            name, [this](State& state) { told += "+" + state.name; },
            [this](State& state) { told += "-" + state.name; });
    }
    static std::function<bool(Events)> on(Events wanted) {
        return [wanted](Events event) { return event == wanted; };
    }
};

} // namespace

TEST(StateMachine, TakesTheFirstTransitionThatFitsAndThoseOfAnyStateFirst) {
    Machine machine;
    machine.trackStateHistory = true;
    bool isOpen = false;
    auto& a = machine.add("A");
    machine.add("B");
    machine.add("C");
    // With isOpen false neither of these can be taken on an update. Once it is true both fit, and
    // B wins because it was added first.
    a.AddTransition({"B", [&](auto*, auto*) { return isOpen; }, Machine::on(Events::BUTTON_PRESSED)})
        .AddTransition({"C", [&](auto*, auto*) { return isOpen; }, {}});
    machine.AnyState().AddTransition({"C", {}, Machine::on(Events::BUTTON_PRESSED)});

    machine.Start(&a, nullptr);
    machine.ProcessEvent(Events::BUTTON_RELEASED);
    machine.Update();
    EXPECT_EQ(machine.told, "+A");
    // A's own transition to B also waits for this event, but the one of any state goes first and
    // leads to C.
    machine.ProcessEvent(Events::BUTTON_PRESSED);
    machine.SetCurrentState(&a);
    isOpen = true;
    // An update goes by the conditions: B is reached although no event came with it, and the
    // any-state transition, which has no condition, is not taken.
    machine.Update();
    EXPECT_EQ(machine.told, "+A-A+C-C+A-A+B");
    EXPECT_EQ(machine.curStateName, "B");
    EXPECT_EQ(machine.stateHistory, (std::vector<std::string>{"A", "C", "A", "B"}));
    EXPECT_THROW(machine.add("A"), std::invalid_argument);
}

TEST(StateMachine, WithoutTheTargetOnlyAnyStateLeadsOn) {
    Machine machine;
    auto& a = machine.add("A");
    // A is left although the target does not exist, so the current name becomes empty. Updates and
    // HIDE then change nothing, until UN_HIDE leads back through any state.
    a.AddTransition({"Missing", {}, Machine::on(Events::HIDE)});
    machine.AnyState().AddTransition({"A", {}, Machine::on(Events::UN_HIDE)});
    machine.Start(&a, nullptr);
    machine.ProcessEvent(Events::HIDE);
    EXPECT_EQ(machine.CurrentStateName(), "");
    machine.Update();
    machine.ProcessEvent(Events::HIDE);
    machine.ProcessEvent(Events::UN_HIDE);
    EXPECT_EQ(machine.told, "+A-A+A");
}
