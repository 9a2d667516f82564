/*
 * Checks that frames allocate nothing once everything has settled. Fifty objects, each with two
 * update methods, an engine routine and a task, run for half a second so that lists can grow; the
 * count of allocations must then stay the same for another half second.
 */
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "engine/loop/routine.h"
#include "support/allocations.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;

namespace {

class Mover : public Behaviour {
public:
    void OnAwake() override { RegisterUpdate(); }
    void OnUpdate() override { transform()->setLocalPosition({GameTimeManager::GameClock()->Time(), 0}); }
    void update() override { transform()->setLocalAngles({0, 0, float(Engine::Time::now())}); }

    // Endless, so that the waits are made anew again and again; creating one must not take memory
    // either.
    Engine::Routine beat() {
        for (;;) {
            co_yield Engine::NextFrame();
            co_yield Engine::Seconds(0.05);
        }
    }
    // The same for tasks, with a wait for a frame, for time and for a condition.
    Task CoBeat() {
        for (;;) {
            co_yield nullptr;
            co_yield Co::Wait(0.05f);
            co_yield Co::WaitUntil([this] { return isActive(); });
        }
    }
};

} // namespace

TEST(QuietFrames, TakeNoMemory) {
#ifndef CHECKED
    // Leaves the test here; without the counter the comparison would mean nothing.
    GTEST_SKIP() << "Only the checkers count allocations";
#endif
    Engine::TestApp app;
    const auto parent = Engine::make("parent")->transform();
    for (int i = 0; i < 50; ++i) {
        const auto mover = Engine::make("mover", parent)->add<Mover>();
        Engine::start(mover, mover->beat());
        RunCoroutine(mover->object(), mover->CoBeat());
    }
    const int first = allocationCount();
    app.run(0.5f);
    // Half a second is ten times the 0.05 s wait, so the waits have come round before the count is
    // taken.
    const int before = allocationCount();
    EXPECT_GT(before, first); // while lists grow
    app.run(0.5f);
    EXPECT_EQ(allocationCount(), before);
}
