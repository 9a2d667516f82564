/*
 * Runs tasks on host objects and compares what they write into told with an expected string, in
 * which "." closes a frame and "]" marks the end of a count() body. A task runs up to its first
 * co_yield as soon as it is started; the runner then resumes it frame by frame on its clock. The
 * tests cover order, waits, clocks, stopping, failures, delayed calls, the printed state and
 * lifetime.
 */
#include "client/framework/platform/kesmar_config.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/coroutine_runner.h"
#include "client/framework/tasks/game_time_manager.h"
#include "engine/loop/at_end.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;

namespace {

// The app is declared before host because members are built in that order and Engine::make needs a
// running app.
struct Tasks : ::testing::Test {
    Engine::TestApp app;
    static inline std::string told;
    Engine::Ref<Engine::SceneObject> host = Engine::make("host");
    Tasks() { told.clear(); }

    std::string frames(int count, float seconds = 0.25f) {
        for (int i = 0; i < count; ++i) {
            app.step(seconds);
            told += '.';
        }
        return std::exchange(told, "");
    }

    // The name is taken by value since the body lives on after the call. The guard writes "]"
    // whether the body runs out or is dropped halfway.
    static Task count(std::string name, int steps) {
        const Engine::AtEnd end = [] { told += ']'; };
        for (int i = 0; i < steps; ++i) {
            told += name + std::to_string(i);
            co_yield nullptr;
        }
    }
    // Goes through the kinds of wait in turn; the letters between them show which ones cost a
    // frame.
    static Task waits(Host host) {
        const auto task = RunCoroutine(host, count("inner", 2));
        co_yield task;
        told += "A";
        co_yield task; // over already: no frame
        told += "B";
        co_yield Co::Wait(task); // one frame
        told += "C";
        co_yield Co::WaitOrContinue(task);
        told += "D";
        co_yield Co::Wait(0);
        told += "E";
        CoroutineList list{nullptr, task};
        co_yield Co::Wait(list);
        told += "F";
    }
    static Task seconds(float time) {
        co_yield Co::Wait(time);
        told += "done";
    }
    static Task until() {
        co_yield Co::WaitUntil([] { return false; }, 1.f);
        told += "out";
        co_yield Co::WaitUntil([] { return true; });
        told += "true";
    }
    static Task fails(int frames) {
        while (frames-- > 0) co_yield nullptr;
        throw std::runtime_error("broken");
    }
};

class Popup : public Behaviour {
public:
    Task CoClose() {
        // Runs when the body is let go, after the object is destroyed, so it needs the component's
        // memory to be there still.
        const Engine::AtEnd end = [this] { m_isClosing = false; };
        m_isClosing = true;
        Engine::destroyNow(object());
        Tasks::told += "after";
        co_yield nullptr;
        Tasks::told += "never";
    }
    Task CoStop() {
        // The task stops itself as well, but its code runs on to the next co_yield and is not
        // resumed after it.
        StopAllCoroutines(object());
        Tasks::told += "last";
        co_yield nullptr;
        Tasks::told += "never";
    }
    bool m_isClosing = false;
};

} // namespace

TEST_F(Tasks, StepOnceAFrameTheNewestFirst) {
    RunCoroutine(host, count("a", 2));
    RunCoroutine(host, count("b", 2));
    // Both write their 0 when started. In the frame b, the newer one, comes first; both bodies end
    // in the second.
    EXPECT_EQ(frames(2), "a0b0b1a1.]].");
}

TEST_F(Tasks, GoOnInTheFrameInWhichTheirWaitEnds) {
    RunCoroutine(host, waits(host));
    // Inner ends in the second frame and A follows in that same frame, since the newer inner runs
    // first. A finished task yielded directly costs nothing, so B follows at once; Co::Wait on it
    // costs a frame, WaitOrContinue none. Wait(0) and a list holding null and a finished task take
    // one frame each.
    EXPECT_EQ(frames(5), "inner0inner1.]AB.CD.E.F.");
}

TEST_F(Tasks, RunOnTheirClock) {
    auto* game = GameTimeManager::GameClock();
    RunGameGridCoroutine(host, seconds(0.5f));
    RunGameCoroutine(host, count("g", 9), "counter");
    game->SetIsPaused(true);
    EXPECT_EQ(frames(3), "g0...");
    game->SetIsPaused(false);
    game->SetTimeScale(2);
    // At scale 2 one frame of 0.25 s makes the 0.5 s full; the paused frames before it counted for
    // nothing.
    EXPECT_EQ(frames(1), "g1done.");
    EXPECT_TRUE(StopCoroutine(host, "counter"));
    EXPECT_FALSE(StopCoroutine(host, "counter"));
    EXPECT_EQ(frames(1), "].");
}

TEST_F(Tasks, CanWaitForAConditionWithATimeOut) {
    // The time-out must run out although the default clock stands still.
    GameTimeManager::DefaultClock()->SetTimeScale(0);
    RunCoroutine(host, until());
    EXPECT_EQ(frames(3), "...");
    app.passTime(1e6); // the date can be set
    EXPECT_EQ(frames(2), "out.true.");
}

TEST_F(Tasks, EndWithTheirHost) {
    RunCoroutine(host, waits(host));
    const auto other = Engine::make("other");
    const auto task = RunCoroutine(other, count("x", 9));
    Engine::destroyNow(host);
    // The "]" comes after x1: the task of the destroyed host is let go during the next frame and
    // not inside destroyNow.
    EXPECT_EQ(frames(1), "inner0x0x1].");
    EXPECT_EQ(CoroutineRunner::Instance()->Coroutines().size(), 1);

    // A task that outlives its own component finds its memory, and what it left is put in order.
    const Engine::KeepAlive<Popup> popup = Engine::make("popup")->add<Popup>();
    const auto closing = RunCoroutine(popup->object(), popup->CoClose());
    EXPECT_FALSE(popup->exists());
    EXPECT_EQ(frames(1), "afterx2.");
    EXPECT_TRUE(closing->IsFinished());
    EXPECT_FALSE(popup->m_isClosing);
    const auto second = Engine::make("popup")->add<Popup>();
    RunCoroutine(second->object(), second->CoStop());
    EXPECT_EQ(frames(1), "lastx3.");
}

TEST_F(Tasks, FailAloneAndSayWhere) {
    *KesmarConfig::cheats = true;
    // A task that throws before its first co_yield is finished when RunCoroutine returns, and the
    // exception does not reach the caller.
    EXPECT_TRUE(RunCoroutine(host, fails(0), "at once")->IsFinished());
    const auto popup = Engine::make("popup")->add<Popup>();
    RunCoroutine(host, fails(1));
    RunCoroutine(host, count("a", 3));
    // Without a name of its own, a task is called after its class and method.
    EXPECT_EQ(RunCoroutine(popup->object(), popup->CoStop())->Id(), "Popup.CoStop");
    EXPECT_EQ(RunCoroutine(host, count("", 0))->Id(), "Tasks.count");
    // Takes away the "]" of count("", 0), which ended as soon as it was started.
    told.pop_back();
    *KesmarConfig::cheats = false;
    // The failure of fails(1) falls in this frame, and a still takes its step.
    EXPECT_EQ(frames(1), "a0lasta1.");
    const auto errors = app.log().texts(Engine::Log::Error);
    ASSERT_EQ(errors.size(), 2);
    EXPECT_EQ(errors[0], "Coroutine exception: broken\n\nat once\nTasks.fails\n\nCoroutine trace:\n  host: at once\n");
    EXPECT_EQ(errors[1],
              "Coroutine exception: broken\n\nTasks.fails\nTasks.fails\n\nCoroutine trace:\n  host: Tasks.fails\n");
}

TEST_F(Tasks, CallBackLaterAndNeverAtOnce) {
    const auto tell = [] { told += "!"; };
    Invoke(host, tell, 0);
    InvokeRepeating(host, tell, 0.5f, 0.25f);
    // A delay of 0 still waits for the next frame. The repeating call follows after 0.5 s, in the
    // second frame, and then in each frame of 0.25 s.
    EXPECT_EQ(frames(4), "!.!.!.!.");
    StopAllCoroutines(host);
    InvokeRealtime(host, tell, 0.5f);
    Engine::Time::setScale(0);
    // Real time goes on at scale 0, so two frames of 0.25 s suffice.
    EXPECT_EQ(frames(3), ".!..");
    host->setActive(false);
    // An inactive host or none at all gives no task.
    EXPECT_FALSE(Invoke(host, tell, 0) || Invoke(nullptr, tell, 0));
}

TEST_F(Tasks, CanBeListed) {
    RunGameCoroutine(host, count("a", 9), "first");
    const auto parent = [](Host object) -> Task {
        // Started from inside the parent's body, so the child's printed stack names the parent
        // too.
        RunCoroutine(object, count("b", 9), "child");
        co_yield nullptr;
    };
    RunCoroutine(host, parent(host), "parent");
    CoroutineRunner::Instance()->PrintState();
    EXPECT_TRUE(app.log().has(Engine::Log::Info, "Coroutine runner state:\n"
                                                 "INDEX: 0\nfirst\n\n\nSTACK\nYield #1\nfirst\n"
                                                 "CLOCK Game - Paused: False - Time scale: 1\n\n"
                                                 "INDEX: 1\nparent\n\n\nSTACK\nYield #1\nparent\n"
                                                 "CLOCK Default - Paused: False - Time scale: 1\n\n"
                                                 "INDEX: 2\nchild\n\n\nSTACK\nYield #1\nchild\nparent\n"));
}

TEST_F(Tasks, StartNoMoreWhenTheAppQuits) {
    RunCoroutine(host, count("a", 9));
    app.quit();
    // Quitting drops the suspended body, which runs its guard, and a1 is not reached.
    EXPECT_EQ(told, "a0]");
}

// Each link starts the next and ends, which makes a long chain of starters.
static Task relay(Host host, int left) {
    co_yield nullptr;
    if (left > 0) RunCoroutine(host, relay(host, left - 1));
}

TEST_F(Tasks, DoNotKeepAllWhoCameBeforeThem) {
    const std::weak_ptr<Coroutine> first = RunCoroutine(host, relay(host, 100));
    frames(10);
    // A later task may remember who started it, but must not own it, or memory would grow with the
    // chain.
    EXPECT_TRUE(first.expired());
}

TEST_F(Tasks, WaitsStayFinished) {
    bool isThere = true;
    auto wait = Co::WaitUntil([&] { return isThere; });
    wait.Update(*GameTimeManager::GameClock());
    isThere = false;
    // The condition is false by now, but a wait that has ended does not open again.
    wait.Update(*GameTimeManager::GameClock());
    EXPECT_TRUE(wait.IsFinished());
}
