/*
 * Checks that waits on tweens, skeleton tracks and clips end when the motion has reached its last
 * value. The bodies look at the position right after each co_yield, so a wait that ends a frame
 * early fails there. The first test does so for many lengths and two clock scales, where rounding
 * could set the wait and the tween apart.
 */
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;

// A wait of the same length, started beside a tween, must not go on before the tween has reached its end.
TEST(TweenWaits, EndWithTheirTween) {
    Engine::TestApp app;
    const auto object = Engine::make("object");
    // The object and the length are copied into the body; done is a reference and has to outlive
    // the task.
    const auto body = [](Engine::Ref<Engine::SceneObject> object, float seconds, int& done) -> Task {
        Managers::Clock* clock = GameTimeManager::GameGridClock();
        const auto place = object->transform();
        place->setLocalPosition({});
        // The tween and the wait after it must run on the same clock, or their ends could not be
        // compared.
        Engine::Tween::moveLocal(object, {1, 0}, seconds).on(clock);
        co_yield Co::Wait(seconds);
        EXPECT_EQ(place->localPosition().x, 1) << "after " << seconds << " s";

        co_yield Co::Wait(Engine::Tween::moveLocal(object, {2, 0}, seconds).on(clock));
        EXPECT_EQ(place->localPosition().x, 2);
        // The empty tween must not hold up the list.
        std::vector<Engine::Tween> both = {Engine::Tween::moveLocal(object, {3, 0}, seconds).on(clock), {}};
        co_yield Co::Wait(both);
        EXPECT_EQ(place->localPosition().x, 3);
        ++done;
    };
    int done = 0;
    // 50 lengths from 0 to 0.49 s, each also at scale 0.7, so that ends fall on frames as well as
    // between them.
    for (const float scale : {1.f, 0.7f}) {
        GameTimeManager::GameClock()->SetTimeScale(scale);
        for (int i = 0; i < 50; ++i) {
            RunGameGridCoroutine(object, body(object, 0.01f * float(i), done));
            // The limit of 200 frames keeps a wait that does not end from hanging the test; the
            // count after it then fails.
            for (int frame = 0; frame < 200 && done <= i; ++frame) app.step();
            EXPECT_EQ(done, i + 1);
        }
        done = 0;
    }

    // Even a tween of no length needs its clock to run: x stays 3 while the game is paused and
    // becomes 9 in the first step after.
    Engine::Tween::moveLocal(object, {9, 0}, 0).on(GameTimeManager::GameGridClock());
    GameTimeManager::GameClock()->SetIsPaused(true);
    app.run(0.1f);
    EXPECT_EQ(object->transform()->localPosition().x, 3);
    GameTimeManager::GameClock()->SetIsPaused(false);
    app.step();
    EXPECT_EQ(object->transform()->localPosition().x, 9);
}

TEST(AnimationWaits, KnowEachRoundOfASkeleton) {
    Engine::TestApp app;
    const auto data = Engine::makeAsset<Engine::SkeletonData>("figure");
    data->animations["turn"].length = 0.5f;
    Engine::SkeletonState state(data);
    const auto body = [](Engine::TrackEntry::Ptr turn) -> Task {
        // Waiting twice on the same looping entry must take two rounds, so a round that is already
        // over must not satisfy the second wait.
        co_yield Co::Wait(turn);
        co_yield Co::Wait(turn);
    };
    const auto task = RunCoroutine(Engine::make("object"), body(state.setAnimation(0, "turn", true)));
    // Two rounds of 0.5 s are eight moves of 0.125 s. The task still waits after the eighth and is
    // finished after the ninth.
    for (int frames = 0; frames < 9; ++frames) {
        EXPECT_FALSE(task->IsFinished());
        state.move(0.125f);
        app.step();
    }
    EXPECT_TRUE(task->IsFinished());

    // This wait is not given to a runner, so nothing updates it.
    const auto wait = Co::Wait(state.setAnimation(0, "turn", false));
    while (!state.current(0)->isComplete()) state.move(0.125f);
    EXPECT_TRUE(wait.IsFinished()) << "with the event, not with the next update";
    EXPECT_TRUE(Co::Wait(state.current(1)).IsFinished()) << "an empty track";
}

TEST(AnimationWaits, EndWithTheLastFrame) {
    Engine::TestApp app;
    const auto object = Engine::make("object");
    const auto clip = Engine::makeAsset<Engine::Clip>("hop");
    // y goes from 1 at the start to 2 at 0.5 s.
    clip->objects["."]["y"].parts = {{{0, 1}, {0.5f, 2}}};
    clip->changed();
    const auto player = object->add<Engine::ClipPlayer>();
    player->add(clip);

    const auto body = [](Engine::Ref<Engine::ClipPlayer> player) -> Task {
        // Passes, because a player that is not playing has nothing to wait for.
        co_yield Co::Wait(player); // does not play
        co_yield Co::HideLoadingFreeze(player, "hop");
        EXPECT_EQ(player->transform()->localPosition().y, 1);
        co_yield Co::Wait(player);
        EXPECT_EQ(player->transform()->localPosition().y, 2);
    };
    const auto task = RunCoroutine(object, body(player));
    // The two frames together are longer than the clip, yet y is still 1: such long frames must
    // not eat up its beginning.
    app.step(0.3f);
    app.step(0.3f);
    EXPECT_EQ(object->transform()->localPosition().y, 1);
    app.run(1);
    EXPECT_TRUE(task->IsFinished());
}
