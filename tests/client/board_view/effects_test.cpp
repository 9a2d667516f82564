/*
 * Checks the effects that play on and above the board: permission for lightnings, particles that
 * share one system, moving streaks and the hand that replays a move. Tests that need a real board
 * open a small text level with LevelApp, the others run a bare TestApp. Time passes only through
 * the app's run and step calls, while the clocks of GameTimeManager can be paused on their own.
 * Several tests use this: they let the app run on with a clock paused and expect the effect to be
 * where it was.
 */
#include "client/board_view/effects/move.h"
#include "client/board_view/effects/shared_particle_system_cache.h"
#include "client/board_view/grid_view.h"
#include "client/common.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/level/game_scene.h"
#include "client/support/level_app.h"
#include "client/support/text_level.h"
#include "client/type_table.h"
#include "client/world/level_tutorials/tutorial_finger.h"
#include "core/rules/command_input.h"
#include "engine/content/assets.h"
#include "engine/motion/clip_player.h"

#include <gtest/gtest.h>

using namespace Dunmere;

TEST(BoardEffects, OfLightningsDoNotCrowdTheBoard) {
    LevelApp app;
    app.open(textLevel({"RGBPORGB", "GBPORGBP", "BPORGPBO", "POGRBORG", "ORGPBORG", "RGBPORGB", "GBPORGBP"}), 1);
    app.untilTurn();
    // One digit for each asked cell, in the order of asking: 1 is allowed, 0 refused.
    const struct {
        std::vector<Point> asked;
        const char* allowed;
    } cases[] = {
        {{{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}}, "11111"}, // five are few
        {{{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}, {5, 0}}, "101010"},
        {{{1, 1}, {3, 1}, {1, 3}, {0, 0}, {6, 5}, {-1, 0}}, "111010"}, // beside others, alone, off the board
    };
    // All permissions are requested, and held, before the first is asked for its answer, because
    // the answer depends on the whole crowd. (1, 0) is allowed among five cells and refused among
    // six. In the last case (0, 0) gives way to its diagonal neighbour (1, 1), (6, 5) stands alone
    // and stays, and (-1, 0) is no cell of the board.
    for (const auto& [asked, allowed] : cases) {
        std::vector<std::shared_ptr<GridView::IEffectPermission>> permissions;
        for (const Point cell : asked) {
            permissions.push_back(GameScene::Instance()->GridView()->RequestLightningEffectPermission(cell));
        }
        std::string answers;
        for (const auto& permission : permissions) answers += permission->IsAllowed() ? '1' : '0';
        EXPECT_EQ(answers, allowed);
    }
}

TEST(BoardEffects, ShareOneObjectForATemplate) {
    Engine::TestApp app({.types = clientTypes});
    const auto blueprint = Engine::make("Burst")->add<Engine::ParticleSystem>();
    blueprint->playsWhenEnabled = false;
    blueprint->space = Engine::ParticleSystem::Space::World;
    blueprint->shape = Engine::ParticleSystem::Shape::Point;
    // Without speed the particles stay where they were emitted, so a position can be compared
    // exactly.
    blueprint->startSpeed = 0;
    // The first burst comes out as three particles here, the second adds four after 0.3 s: 3 + 4 =
    // 7 in the end.
    blueprint->bursts = {{.time = 0, .count = 2.2f}, {.time = 0.3f, .count = 4}};

    const auto cache = SharedParticleSystemCache::Instance();
    auto* const clock = GameTimeManager::GameGridClock();
    cache->Emit(blueprint->object(), {1, 2, 0}, clock);
    const auto systems = cache->getAllInChildren<Engine::ParticleSystem>();
    ASSERT_EQ(systems.size(), 1u);
    const auto& particles = systems[0]->particles();
    EXPECT_EQ(particles.size(), 0u); // it plays by itself, or not
    cache->Emit(blueprint->object(), {3, 2, 0}, clock);
    ASSERT_EQ(particles.size(), 3u);
    // The particles stand at the place of the second call, although the system was made for the
    // first.
    EXPECT_EQ(particles[0].position, Vector3(3, 2, 0));

    // Half a second is longer than the 0.3 s to the second burst, so a system that ignored its
    // clock would show seven particles already.
    clock->SetIsPaused(true);
    app.run(0.5f);
    EXPECT_EQ(particles.size(), 3u);
    clock->SetIsPaused(false);
    app.run(0.4f);
    EXPECT_EQ(particles.size(), 7u);
    // Two calls with one blueprint have still made only one system.
    EXPECT_EQ(cache->getAllInChildren<Engine::ParticleSystem>().size(), 1u);
}

// Else the board would go on after the pause with hits whose blast is long over.
TEST(BoardEffects, StandStillInAPause) {
    Engine::TestApp app({.types = clientTypes});
    for (const char* name : {"Blast", "BigBlast", "Born", "NibStopped"}) {
        const auto blueprint = Engine::Assets::get<Engine::SceneObject>(std::string("/effects/boosters/") + name);
        const auto effect = Kesmar::SceneObjectPool::New(blueprint);
        const auto clips = effect->get<Engine::ClipPlayer>();
        const auto sparks = effect->getInChildren<Engine::ParticleSystem>();
        app.run(0.05f);
        GameTimeManager::GameClock()->SetIsPaused(true);
        // Two seconds are more than these effects live: the same time without the pause, below, is
        // enough to bring them back to their pool.
        app.run(2);
        EXPECT_TRUE(clips->isPlaying()) << name;
        EXPECT_FALSE(sparks->particles().empty()) << name;
        GameTimeManager::GameClock()->SetIsPaused(false);
        app.run(2);
        // An effect that had lost its end in the pause would never be back in the pool.
        EXPECT_TRUE(Kesmar::SceneObjectPool::HasInstances(blueprint)) << name;
    }
}

TEST(BoardEffects, OfAMatchKeepTheirRingsInAPause) {
    Engine::TestApp app({.types = clientTypes});
    const auto burst = Engine::instantiate(Engine::Assets::get<Engine::SceneObject>("/effects/debris/Red"));
    app.run(0.05f);
    GameTimeManager::GameClock()->SetIsPaused(true);
    app.run(2);
    for (const auto& system : burst->getAllInChildren<Engine::ParticleSystem>()) {
        EXPECT_FALSE(system->particles().empty()) << system->name();
    }
}

TEST(BoardEffects, FlyUntilSomethingStopsThem) {
    Engine::TestApp app({.types = clientTypes});
    const auto streak = Engine::make("Streak");
    const auto move = streak->add<Move>();
    move->SetSpeed({2, 0, 0});
    move->SetClock(GameTimeManager::Group::GameGrid);
    // The stopper holds the streak at x = 1. At speed 2 it would reach 2.5 after the 1.25 s of
    // both runs, hence the exact comparison below.
    streak->add<MoveStopper>()->SetBounds({{-9, -9}, {1, 9}});
    app.run(0.25f);
    EXPECT_NEAR(streak->transform()->localPosition().x, 0.5f, 0.1f);
    app.run(1);
    EXPECT_EQ(streak->transform()->localPosition().x, 1);

    // A stopped streak must fly again when it is switched on anew, else a pooled one would hang
    // still in its second life.
    streak->setActive(false); // back to its pool, and out again
    streak->transform()->setLocalPosition({});
    streak->setActive(true);
    app.run(0.25f);
    EXPECT_NEAR(streak->transform()->localPosition().x, 0.5f, 0.1f);
}

// A hand makes the recorded moves. It calls back once for each and goes.
TEST(BoardEffects, AHandShowsRecordedMoves) {
    using namespace Core::GameShared;
    LevelApp app;
    app.open(textLevel({"RGBPORGB", "GBPORGBP", "BPORGPBO", "POGRBORG", "ORGPBORG", "RGBPORGB", "GBPORGBP"}), 1);
    app.untilTurn();
    const auto board = GameScene::Instance()->GridView();
    int made = 0;
    const auto count = [&made] { ++made; };
    // Buying moves touches no cell, so there is no hand to show. The callback must come all the
    // same, and at once, or whoever waits for it would wait forever.
    EXPECT_FALSE(board->ShowPlaybackFinger(MovesPurchasedCommand(), count));
    EXPECT_EQ(made, 1);
    for (const std::shared_ptr<CommandInput>& command : std::initializer_list<std::shared_ptr<CommandInput>>{
             std::make_shared<MoveCommand>(1, 1, 2, 1), std::make_shared<TriggerTileCommand>(3, 3)}) {
        made = 0;
        const auto hand = board->ShowPlaybackFinger(*command, count);
        EXPECT_TRUE(hand);
        app.run(2);
        EXPECT_EQ(made, 1);
        // The same reference that held a hand above is empty now, because the hand has removed
        // itself.
        EXPECT_FALSE(hand);
    }
}
