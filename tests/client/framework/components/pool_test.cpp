/*
 * Checks the pools that hand out used objects again, for scene objects and for plain items, and a
 * queue ordered by priority. A scene object goes through New, Dispose and New again; in between it
 * is switched off and, depending on how it was disposed, free at once or after a delay.
 */
#include "client/framework/components/object_pool.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/support/priority_queue.h"
#include "client/framework/tasks/coroutine_runner.h"
#include "client/type_table.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;

namespace {
struct Pools : ::testing::Test {
    Engine::TestApp app{{.types = {&frameworkTypes}}};
    // Members are built in the order of declaration, so the app exists before the blueprint is
    // made and outlives this reference.
    Engine::Ref<Engine::SceneObject> blueprint = Engine::make("tile");
};
} // namespace

TEST_F(Pools, HandOutWhatWasGivenBack) {
    const auto first = SceneObjectPool::New(blueprint);
    EXPECT_TRUE(first->isActive());
    EXPECT_EQ(first->name(), "tile(Clone)");
    first->transform()->setParent(nullptr);
    first->transform()->setLocalPosition({1, 2});
    SceneObjectPool::Dispose(first, true);
    // Giving back twice must count once; otherwise the pool would still have an instance after the
    // next New.
    SceneObjectPool::Dispose(first, true);
    EXPECT_FALSE(first->isActive());
    EXPECT_EQ(first->transform()->parent()->object(), SceneObjectPool::Instance()->object());
    EXPECT_EQ(first->transform()->localPosition(), Engine::Vector3(1, 2));
    EXPECT_EQ(SceneObjectPool::New(blueprint), first);
    EXPECT_FALSE(SceneObjectPool::HasInstances(blueprint));

    SceneObjectPool::Dispose(first, true);
    // An idle object may be destroyed behind the pool's back. New then makes another, and the
    // count is 2: first and its replacement.
    Engine::destroyNow(first);
    EXPECT_TRUE(SceneObjectPool::New(blueprint));
    EXPECT_EQ(SceneObjectPool::Instance()->Stats().count, 2);

    const auto stranger = Engine::make("stranger");
    SceneObjectPool::Dispose(stranger);
    app.step();
    EXPECT_FALSE(stranger);
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "Trying to dispose a non-pooled object: stranger"));
}

TEST_F(Pools, LeaveWhatHasANewUserAlone) {
    const auto object = SceneObjectPool::New(blueprint);
    SceneObjectPool::Dispose(object, 0.2f);
    // Switches the object off at once but does not free it yet, so the next New makes a different
    // one.
    SceneObjectPool::Dispose(object); // free for others half a second later
    EXPECT_FALSE(object->isActive());
    EXPECT_NE(SceneObjectPool::New(blueprint), object);
    SceneObjectPool::Dispose(object, true);
    EXPECT_EQ(SceneObjectPool::New(blueprint), object); // before both delays have passed
    // Lets both earlier delays run out. They belong to the former use and must not switch off the
    // object its new user holds.
    app.run(2);
    EXPECT_TRUE(object->isActive());

    SceneObjectPool::Dispose(object, 0.2f);
    // Switched off after 0.2 seconds and free 0.5 later, at 0.7: the checks at 0.4 and 0.9 lie on
    // either side.
    app.run(0.4f);
    EXPECT_FALSE(object->isActive() || SceneObjectPool::HasInstances(blueprint));
    app.run(0.5f);
    EXPECT_TRUE(SceneObjectPool::HasInstances(blueprint));
}

TEST_F(Pools, AreFilledBeforeTheyAreNeeded) {
    auto& pool = SceneObjectPool::Instance()->CreatePool(blueprint, 3);
    EXPECT_FALSE(SceneObjectPool::Instance()->transform()->child(0)->object()->isActive());
    EXPECT_THROW(SceneObjectPool::Instance()->CreatePool(blueprint, 1), std::invalid_argument);
    // The blueprint already has 3 idle copies, so asking for 2 adds none; the layer adds 2, which
    // makes 5 children.
    SceneObjectPool::PreLoad({{blueprint, 2}, {Engine::make("layer"), 2}});
    EXPECT_EQ(SceneObjectPool::Instance()->transform()->childCount(), 5);
    EXPECT_TRUE(pool.HasInstances());
}

TEST(PlainPools, KnowWhatIsIdle) {
    struct Action : ObjectPool<>::Item {};
    ObjectPool<Action> pool(10, 1);
    Action& first = pool.New();
    Action& second = pool.New();
    EXPECT_EQ(pool.Instances(), 2);
    first.Dispose();
    // Unlike scene objects, a plain item throws when it is given back twice, as does one that came
    // from no pool.
    EXPECT_THROW(first.Dispose(), std::logic_error);
    EXPECT_EQ(&pool.New(), &first);
    second.Dispose();
    EXPECT_THROW(Action().Dispose(), std::logic_error);
}

TEST(PriorityQueues, GiveTheLowestFirst) {
    PriorityQueue<std::string> queue;
    const auto takeAll = [&] {
        std::string all;
        while (queue.Count() > 0) all += queue.Remove();
        // The extra Remove on the empty queue must yield an empty string, or the result would have
        // a tail.
        return all + queue.Remove();
    };
    queue.Add("three", 3);
    queue.Add("one", 1);
    // Equal priorities come out in the order they were added, so "one" stays ahead of "another".
    queue.Add("another", 1);
    EXPECT_EQ(queue.Get("three"), "three");
    EXPECT_TRUE(queue.Remove("three") && !queue.Contains("three") && !queue.Remove("three"));
    EXPECT_EQ(takeAll(), "oneanother");
    for (const char* name : {"a", "b", "c"}) queue.Add(name, 0);
    EXPECT_EQ(takeAll(), "abc");
}
