/*
 * Checks which hooks a component gets, and in what order, while objects are made, switched,
 * copied, replaced and destroyed. An Actor appends its hook calls to one static record and can run
 * an action at a chosen call; the tests set such actions with when(), step the app and compare the
 * text that told() returns and empties. Record and script are static because they have to outlast
 * the actors, and SetUp() clears them for the next test.
 */
#include "engine/content/type_table.h"
#include "engine/loop/routine.h"
#include "support/test_app.h"

#include <functional>
#include <gtest/gtest.h>
#include <map>

using namespace Engine;

namespace {

// Writes down every hook call as "name.hook", and does what the test has set for it.
class Actor : public Component {
public:
    static inline std::string told;
    static inline std::map<std::string, std::function<void(Actor&)>> script;

    void wake() override { tell("wake"); }
    void start() override { tell("start"); }
    void enable() override { tell("enable"); }
    void disable() override { tell("disable"); }
    void destroyed() override { tell("destroyed"); }
    void update() override { tell("update"); }
    void lateUpdate() override { tell("late"); }
    void appQuits() override { tell("quits"); }

private:
    void tell(const std::string& hook) {
        const std::string call = m_name.empty() ? name() + "." + hook : m_name + "." + hook;
        // Cuts at the first dot, so the name of an object must not contain one.
        m_name = call.substr(0, call.find('.'));
        told += (told.empty() ? "" : " ") + call;
        const auto found = script.find(call);
        if (found == script.end()) return;
        // The action is taken out of the script before it runs, since it may cause the same call
        // again: switching the object off and on in a.enable would otherwise repeat without end.
        // Nothing of this actor is used afterwards, because the action may have destroyed it.
        const auto action = found->second;
        script.erase(found); // once
        action(*this);
    }
    std::string m_name; // of the first call; for hooks after the object's end
    BOOST_DESCRIBE_CLASS(Actor, (Component), (), (), ())
};

const Types testTypes = {type<Actor>()};

// Under an active parent, or none, wake and enable have run before this returns, so an action for
// them has to be set with when() first.
Ref<SceneObject> actor(const std::string& name, Ref<Transform> parent = {}) {
    const auto object = make(name, parent);
    object->add<Actor>();
    return object;
}

class ObjectLife : public ::testing::Test {
protected:
    void SetUp() override {
        Actor::told.clear();
        Actor::script.clear();
    }
    // Runs before app is destroyed, whose last hooks must not meet actions that refer to variables
    // of a finished test.
    void TearDown() override { Actor::script.clear(); }

    // What was told since the last time.
    static std::string told() { return std::exchange(Actor::told, ""); }
    static void when(const std::string& call, std::function<void(Actor&)> action) {
        Actor::script[call] = std::move(action);
    }

    TestApp app{{.types = {&testTypes}}};
};

} // namespace

TEST_F(ObjectLife, OfOneObject) {
    const auto a = actor("a");
    EXPECT_EQ(told(), "a.wake a.enable");
    app.step();
    EXPECT_EQ(told(), "a.start a.update a.late");
    // A disabled component gets no update, and enabling it in an inactive object tells nothing
    // until the object is active as well. start does not come a second time.
    a->get<Actor>()->setEnabled(false);
    app.step();
    EXPECT_EQ(told(), "a.disable");
    a->setActive(false);
    a->get<Actor>()->setEnabled(true);
    EXPECT_EQ(told(), "");
    a->setActive(true);
    app.step();
    EXPECT_EQ(told(), "a.enable a.update a.late");
    // destroy() only marks: the reference stays true until the next step, which ends the object
    // without updating it again.
    destroy(a);
    EXPECT_TRUE(a);
    app.step();
    EXPECT_FALSE(a);
    EXPECT_EQ(told(), "a.disable a.destroyed");
}

TEST_F(ObjectLife, OfATreeThatIsMadeInactive) {
    const auto a = make("a");
    a->setActive(false);
    a->add<Actor>();
    actor("b", a->transform());
    const auto c = actor("c", a->transform());
    c->setActive(false);
    EXPECT_EQ(told(), "");
    // Both wakes come before the first enable, the parent before the child. c is left out because
    // it is itself inactive.
    a->setActive(true);
    EXPECT_EQ(told(), "a.wake b.wake a.enable b.enable");
    app.step();
    EXPECT_EQ(told(), "a.start b.start a.update b.update a.late b.late");
    c->setActive(true);
    // c leaves the tree, so switching a off does not reach it. When a and b are destroyed later,
    // they get no second disable.
    c->transform()->setParent(nullptr);
    a->setActive(false);
    EXPECT_EQ(told(), "c.wake c.enable a.disable b.disable");
    destroyNow(a);
    EXPECT_EQ(told(), "a.destroyed b.destroyed");
}

TEST_F(ObjectLife, WhatNeverWokeGetsNoHook) {
    const auto a = make("a");
    a->setActive(false);
    a->add<Actor>();
    destroyNow(a);
    EXPECT_EQ(told(), "");
}

TEST_F(ObjectLife, CopiesWakeParentsFirstWhenTheWholeTreeStands) {
    const auto original = make("t");
    original->setActive(false);
    original->add<Actor>();
    actor("child", original->transform());
    when("t(Clone).wake", [](Actor& self) {
        // The child already hangs in its place, although its own wake comes later.
        EXPECT_EQ(self.transform()->childCount(), 1);
        EXPECT_TRUE(self.getInChildren<Actor>(See::All));
    });
    const auto sleeping = instantiate(original);
    EXPECT_FALSE(sleeping->isActive());
    EXPECT_EQ(told(), "");
    sleeping->setActive(true);
    EXPECT_EQ(told(), "t(Clone).wake child.wake t(Clone).enable child.enable");
}

TEST_F(ObjectLife, StartsComeInTheOrderOfTheWakeUps) {
    // The level's root makes the board in its wake-up, and still starts first.
    when("root.wake", [](Actor&) { actor("board"); });
    when("board.start", [](Actor&) { actor("piece"); });
    actor("root");
    // board has its wake and enable inside root's wake-up. The starts follow the order in which
    // the wakes began; by the order of the enables board would be first.
    EXPECT_EQ(told(), "root.wake board.wake board.enable root.enable");
    app.step();
    EXPECT_EQ(told(), "root.start board.start piece.wake piece.enable piece.start "
                      "root.update board.update piece.update root.late board.late piece.late");
}

TEST_F(ObjectLife, WhatAnUpdateMakesStartsBeforeItIsDrawn) {
    when("a.update", [](Actor&) { actor("b"); });
    actor("a");
    told();
    app.step();
    EXPECT_EQ(told(), "a.start a.update b.wake b.enable b.start a.late b.late");
    app.step();
    EXPECT_EQ(told(), "a.update b.update a.late b.late");
}

TEST_F(ObjectLife, ObjectsThatEndOrSwitchThemselvesOffInAnyHook) {
    struct Case {
        const char* hook;
        std::function<void(Actor&)> action;
        const char* expected;
    };
    const auto off = [](Actor& self) { self.object()->setActive(false); };
    const auto flicker = [](Actor& self) {
        self.object()->setActive(false);
        self.object()->setActive(true);
    };
    const auto end = [](Actor& self) { destroy(self.object()); };
    const auto endNow = [](Actor& self) { destroyNow(self.object()); };
    const auto endPart = [](Actor& self) { destroyNow(&self); };
    // destroy() and destroyNow() leave the same record here, since a marked object gets no further
    // hook but disable and destroyed. disable comes only after an enable, so an end in a.wake
    // leads straight to a.destroyed. For the same reason flicker in a.wake leaves no trace, while
    // in a.enable it adds a disable and a second enable.
    const Case cases[] = {
        {"a.wake", off, "a.wake"},
        {"a.enable", off, "a.wake a.enable a.disable"},
        {"a.start", off, "a.wake a.enable a.start a.disable"},
        {"a.update", off, "a.wake a.enable a.start a.update a.disable"},
        {"a.late", off, "a.wake a.enable a.start a.update a.late a.disable"},
        {"a.wake", flicker, "a.wake a.enable a.start a.update a.late"},
        {"a.enable", flicker, "a.wake a.enable a.disable a.enable a.start a.update a.late"},
        {"a.wake", end, "a.wake a.destroyed"},
        {"a.enable", end, "a.wake a.enable a.disable a.destroyed"},
        {"a.start", end, "a.wake a.enable a.start a.disable a.destroyed"},
        {"a.update", end, "a.wake a.enable a.start a.update a.disable a.destroyed"},
        {"a.late", end, "a.wake a.enable a.start a.update a.late a.disable a.destroyed"},
        {"a.wake", endNow, "a.wake a.destroyed"},
        {"a.enable", endNow, "a.wake a.enable a.disable a.destroyed"},
        {"a.start", endNow, "a.wake a.enable a.start a.disable a.destroyed"},
        {"a.update", endNow, "a.wake a.enable a.start a.update a.disable a.destroyed"},
        {"a.late", endNow, "a.wake a.enable a.start a.update a.late a.disable a.destroyed"},
        {"a.wake", endPart, "a.wake a.destroyed"},
        {"a.enable", endPart, "a.wake a.enable a.disable a.destroyed"},
        {"a.update", endPart, "a.wake a.enable a.start a.update a.disable a.destroyed"},
    };
    for (const Case& one : cases) {
        when(one.hook, one.action);
        const auto a = make("a");
        a->add<Actor>();
        app.step();
        EXPECT_EQ(told(), one.expected) << one.hook;
        // Some of the actions leave the object standing. What its end tells is thrown away, so
        // that the next case begins with an empty record.
        destroyNow(a);
        told();
    }
}

TEST_F(ObjectLife, ObjectsThatReplaceThemselves) {
    // Whatever takes the place of the object has its whole life, and nothing is called on the old one twice.
    const auto replace = [](Actor& self) {
        actor("b", self.transform()->parent());
        destroyNow(self.object());
    };
    // Replaced in its update, a leaves b with a start and a late in that frame but no update. The
    // last two hooks come only when a ends, after the step, so b is not started there.
    const std::pair<const char*, const char*> cases[] = {
        {"a.wake", "a.wake b.wake b.enable a.destroyed b.start b.update b.late"},
        {"a.enable", "a.wake a.enable b.wake b.enable a.disable a.destroyed b.start b.update b.late"},
        {"a.start", "a.wake a.enable a.start b.wake b.enable a.disable a.destroyed b.start b.update b.late"},
        {"a.update", "a.wake a.enable a.start a.update b.wake b.enable a.disable a.destroyed b.start b.late"},
        {"a.disable", "a.wake a.enable a.start a.update a.late a.disable b.wake b.enable a.destroyed"},
        {"a.destroyed", "a.wake a.enable a.start a.update a.late a.disable a.destroyed b.wake b.enable"},
    };
    for (const auto& [hook, expected] : cases) {
        const auto parent = make("parent");
        when(hook, replace);
        const auto a = actor("a", parent->transform());
        app.step();
        if (a) destroyNow(a);
        EXPECT_EQ(told(), expected) << hook;
        EXPECT_EQ(parent->transform()->childCount(), 1) << hook;
        EXPECT_EQ(parent->transform()->child(0)->name(), "b") << hook;
        destroyNow(parent);
        told();
    }
}

TEST_F(ObjectLife, ObjectsThatEndEachOther) {
    const auto a = actor("a"), b = actor("b"), c = actor("c");
    when("a.update", [&](Actor&) { destroyNow(b); });
    when("c.update", [&](Actor&) { destroy(a); });
    // b is gone at once and misses its update. a is only marked: it misses its late and ends after
    // c has had its own.
    app.step();
    EXPECT_EQ(told(), "a.wake a.enable b.wake b.enable c.wake c.enable a.start b.start c.start "
                      "a.update b.disable b.destroyed c.update c.late a.disable a.destroyed");
    // Destroying an object again from its own last hooks changes nothing; they are told once.
    when("c.disable", [&](Actor& self) { destroyNow(self.object()); });
    when("c.destroyed", [&](Actor& self) { destroyNow(self.object()); });
    destroyNow(c);
    EXPECT_EQ(told(), "c.disable c.destroyed");
    EXPECT_THROW(destroy(make("d")->transform()), std::invalid_argument);

    const auto parent = actor("p"), child = actor("q", parent->transform());
    // The parent ends while its child is still being destroyed, and the child does not get its
    // hooks again.
    when("q.destroyed", [&](Actor&) { destroyNow(parent); });
    told();
    destroyNow(child);
    EXPECT_EQ(told(), "q.disable q.destroyed p.disable p.destroyed");
    EXPECT_FALSE(parent || child);
}

TEST_F(ObjectLife, MarkedObjectsAreLeftOutButStillHold) {
    const auto parent = make("parent");
    const auto child = actor("child", parent->transform());
    const Ref<Actor> part = child->get<Actor>();
    told();
    destroy(part);
    EXPECT_FALSE(child->get<Actor>());
    // The marked component is no longer found, so get() returns the new one although the object
    // still holds both. The two ends in the record below are those of part and successor.
    const Ref<Actor> successor = child->add<Actor>();
    EXPECT_EQ(child->get<Actor>(), successor);
    destroy(child);
    EXPECT_TRUE(part && child);
    EXPECT_EQ(child->name(), "child");
    EXPECT_EQ(parent->transform()->childCount(), 1);
    EXPECT_FALSE(parent->getInChildren<Actor>() || find<Actor>() || find("child"));
    app.step();
    EXPECT_EQ(told(), "child.wake child.enable child.disable child.destroyed child.disable child.destroyed");
    EXPECT_EQ(parent->transform()->childCount(), 0);
}

TEST_F(ObjectLife, WhatIsTakenOutFromBelowAMarkedObjectStays) {
    const auto parent = make("parent");
    const auto child = actor("child", parent->transform());
    destroy(parent);
    // The mark is on the parent. The child does not share its end, because it no longer hangs
    // below it when the step comes.
    child->transform()->setParent(nullptr);
    told();
    app.step();
    EXPECT_TRUE(child && !parent);
    EXPECT_EQ(told(), "child.start child.update child.late");
}

TEST_F(ObjectLife, AThrowingHookStopsNothing) {
    const auto fail = [](Actor&) { throw std::runtime_error("broken"); };
    // Seven hooks give seven logged exceptions. A failed hook does not keep a from its next one,
    // nor b from its turn.
    for (const char* hook : {"a.wake", "a.enable", "a.start", "a.update", "a.late", "a.disable", "a.destroyed"}) {
        when(hook, fail);
    }
    const auto a = actor("a");
    actor("b");
    app.step();
    EXPECT_EQ(told(), "a.wake a.enable b.wake b.enable a.start b.start a.update b.update a.late b.late");
    destroyNow(a);
    EXPECT_EQ(told(), "a.disable a.destroyed");
    EXPECT_EQ(app.log().texts(Log::Exception).size(), 7);
}

TEST_F(ObjectLife, SearchesFindAWakeUpThatStillRunsAndWakeWhatIsNext) {
    const auto root = make("root");
    root->setActive(false);
    root->add<Actor>();
    actor("other", root->transform());
    when("root.wake", [](Actor& self) {
        EXPECT_EQ(find<Actor>().get(), &self);
        EXPECT_EQ(findAll<Actor>().size(), 2);
        // Reads the record directly, as told() would empty it. The search has woken other while
        // root's wake-up still runs, and other is not woken again afterwards.
        EXPECT_EQ(Actor::told, "root.wake other.wake");
    });
    root->setActive(true);
    EXPECT_EQ(told(), "root.wake other.wake root.enable other.enable");
}

TEST_F(ObjectLife, MemoryCanBeKeptButNotTheObject) {
    const auto a = actor("a");
    // Holds the memory, not the life: after destroyNow() the Ref is false and the calls below
    // throw Gone, while name() can still be read.
    const KeepAlive<SceneObject> whole = a;
    const KeepAlive<Actor> kept = a->get<Actor>();
    const Ref<Actor> ref = kept.get();
    destroyNow(a);
    EXPECT_FALSE(ref || kept->exists());
    EXPECT_THROW(ref->wake(), Gone);
    EXPECT_THROW(kept->object(), Gone);
    EXPECT_THROW(kept->setEnabled(false), Gone);
    EXPECT_THROW(whole->getInChildren<Actor>(See::All), Gone);
    EXPECT_THROW(whole->transform(), Gone);
    EXPECT_EQ(whole->name(), "a");
}

TEST_F(ObjectLife, TheQuitHooksComeBeforeTheEnd) {
    actor("a");
    const auto b = actor("b");
    // b has been awake, so it still hears of the quitting while inactive, but it gets no second
    // disable.
    b->setActive(false);
    keep(actor("kept"));
    // Made after the quit hooks, late gets none of them, yet it is ended in the same run. The kept
    // object goes last.
    when("a.destroyed", [](Actor&) { actor("late"); });
    told();
    app.quit();
    EXPECT_EQ(told(), "a.quits b.quits kept.quits a.disable a.destroyed late.wake late.enable b.destroyed late.disable "
                      "late.destroyed kept.disable kept.destroyed");
}
