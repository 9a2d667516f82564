/*
 * Checks the order in which the update manager calls its parts, above all when the list changes
 * during a pass. Each part appends its name to a shared string, with a mark for the late update,
 * and may then run a scripted action. A test registers parts, runs a frame and compares the string
 * with the expected order.
 */
#include "client/framework/components/update_manager.h"
#include "client/type_table.h"
#include "support/test_app.h"

#include <functional>
#include <gtest/gtest.h>
#include <map>

using Kesmar::Behaviour;
using Kesmar::Managers::UpdateManager;
using Phase = UpdateManager::UpdatePhase;

namespace {

class Part : public Behaviour {
public:
    static inline std::string told;
    static inline std::map<std::string, std::function<void(Part&)>> script; // by what is told; once

    void OnUpdate() override { tell(name()); }
    void OnLateUpdate() override { tell(name() + "'"); }

private:
    void tell(const std::string& text) {
        told += text;
        // The action is taken out before it runs, so a part called a second time in the same pass
        // does not repeat it.
        const auto action = std::exchange(script[text], nullptr);
        if (action) action(*this);
    }
};

struct Updates : ::testing::Test {
    Engine::TestApp app;
    Updates() { Part::told.clear(); }

    static Engine::Ref<Part> part(const char* name, bool isRegistered = true) {
        const auto made = Engine::make(name)->add<Part>();
        if (isRegistered) made->RegisterUpdate();
        return made;
    }
    std::string frame() {
        app.step();
        // Emptying the string here makes each frame's result stand alone.
        return std::exchange(Part::told, "");
    }
};

} // namespace

TEST_F(Updates, ComeInTheOrderOfRegistrationAlsoToTheDisabled) {
    const auto a = part("a"), b = part("b"), c = part("c", false);
    a->RegisterUpdate();
    c->RegisterHighPriorityUpdate();
    a->RegisterLateUpdate();
    a->setEnabled(false);
    b->object()->setActive(false);
    // c has high priority and comes first. a was registered twice but is called once, and its late
    // update follows the others. Neither the disabled a nor the inactive b is left out.
    EXPECT_EQ(frame(), "caba'");
    a->UnregisterUpdate();
    Engine::destroyNow(b->object());
    EXPECT_EQ(frame(), "ca'");
}

TEST_F(Updates, MayChangeTheirListDuringThePass) {
    struct Case {
        const char* what;
        std::function<void(Part&)> action; // of b, between a and c
        const char* sameFrame;
        const char* nextFrame;
    };
    const auto named = [](const char* name) { return Engine::find(name)->get<Part>(); };
    // The manager goes through the list by place. With d put in front while b runs at place 1, b
    // moves to place 2 and is called again: "abbc". A part that leaves keeps its place until the
    // pass is over, or c would be skipped. One that unregisters later in the list is still called
    // in this frame; one that is destroyed is not.
    const Case cases[] = {
        {"a new one is called at once", [](Part&) { part("d"); }, "abcd", "abcd"},
        {"one at the front shifts the others", [](Part&) { part("d", false)->RegisterHighPriorityUpdate(); }, "abbc",
         "dabc"},
        {"it leaves", [](Part& self) { self.UnregisterUpdate(); }, "abc", "ac"},
        {"a later one leaves", [&](Part&) { named("c")->UnregisterUpdate(); }, "abc", "ab"},
        {"a later one ends", [&](Part&) { Engine::destroyNow(named("c")->object()); }, "ab", "ab"},
        {"it leaves and comes back",
         [](Part& self) {
             self.UnregisterUpdate();
             self.RegisterUpdate();
         },
         "abcb", "acb"},
        {"it fails", [](Part&) { throw std::runtime_error("broken"); }, "abc", "abc"},
        {"an earlier one ends, and another comes to the front",
         [&](Part&) {
             Engine::destroyNow(named("a")->object());
             part("d", false)->RegisterHighPriorityUpdate();
         },
         "abbc", "dbc"},
    };
    for (const Case& one : cases) {
        for (const char* name : {"a", "b", "c"}) part(name);
        Part::script["b"] = one.action;
        EXPECT_EQ(frame(), one.sameFrame) << one.what;
        EXPECT_EQ(frame(), one.nextFrame) << one.what;
        // Each case needs an empty list, so the parts are destroyed and one more frame lets the
        // manager drop their entries.
        for (const auto& made : Engine::findAll<Part>()) Engine::destroyNow(made->object());
        app.step();
    }
    EXPECT_TRUE(app.log().has(Engine::Log::Exception, "broken"));
}

// An entry that has ended is noted by its place; what comes to the front in the same pass moves that place.
TEST_F(Updates, KeepTheLivingWhenAPlaceIsFreedAndTheFrontGrows) {
    const auto a = part("a");
    for (const char* name : {"b", "c"}) part(name);
    Engine::destroyNow(a->object());
    // a's freed place is 0 until d comes to the front, then 1. Clearing place 0 after the pass
    // would lose d, which the second frame would show.
    Part::script["b"] = [](Part&) { part("d", false)->RegisterHighPriorityUpdate(); };
    EXPECT_EQ(frame(), "bbc");
    EXPECT_EQ(frame(), "dbc");
}
