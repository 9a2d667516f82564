/*
 * Runs a particle system in a test app and compares the number of live particles with a count
 * worked out by hand. The fixture turns off the steady rate and looping and gives particles half a
 * second to live, so what a test sees comes from the bursts, rates or calls that it sets up
 * itself. App time drives the system until a test simulates by hand.
 */
#include "engine/drawing/particles/particle_system.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {
struct Particles : ::testing::Test {
    Particles() : system(make("sparks")->add<ParticleSystem>()) {
        system->rateOverTime = 0;
        system->shape = ParticleSystem::Shape::Point;
        system->loops = false;
        system->duration = 1;
        system->startLife = 0.5f;
    }
    int count() const { return int(system->particles().size()); }
    TestApp app;
    Ref<ParticleSystem> system;
};
} // namespace

TEST_F(Particles, LiveAsLongAsTheyAreToldTo) {
    // Three particles live from 0 to 0.5. The second burst comes at 0.25 and again at 0.5, two
    // particles a time, which are gone at 0.75 and 1. At 0.55 the first three are dead and 2 + 2 =
    // 4 are left.
    system->bursts = {{.time = 0, .count = 3}, {.time = 0.25f, .count = 2, .cycles = 2, .interval = 0.25f}};
    const struct {
        float until;
        int count;
    } cases[] = {{0.05f, 3}, {0.3f, 5}, {0.45f, 5}, {0.55f, 4}, {0.7f, 4}, {0.8f, 2}, {0.95f, 2}, {1.05f, 0}};
    float time = 0;
    for (const auto& [until, expected] : cases) {
        // The cases hold absolute times but run takes a duration, hence the difference.
        app.run(until - time);
        time = until;
        EXPECT_EQ(count(), expected) << until;
        EXPECT_EQ(system->isAlive(), until < 1) << until;
    }
}

TEST_F(Particles, RatesAndTheirLimit) {
    system->rateOverTime = 100;
    system->startLife = 10;
    system->maxParticles = 40;
    app.run(0.3f);
    EXPECT_NEAR(count(), 30, 1);
    app.run(0.3f);
    EXPECT_EQ(count(), 40);
    system->stop();
    EXPECT_EQ(count(), 40);
    EXPECT_TRUE(system->isAlive());
    system->clear();
    EXPECT_FALSE(system->isAlive());

    system->rateOverTime = 0;
    system->rateOverDistance = 2;
    system->play();
    app.step();
    system->transform()->setLocalPosition({5, 0});
    app.step();
    // Five units at two particles a unit make 10.
    EXPECT_EQ(count(), 10);
}

TEST_F(Particles, AreEmittedAtAPlaceAndMove) {
    system->startSpeed = 2;
    system->startLife = 5;
    system->space = ParticleSystem::Space::World;
    system->transform()->setLocalAngles({0, 0, 90}); // up is to the left now
    system->emit(1, {10, 0});
    app.run(0.5f);
    ASSERT_EQ(count(), 1);
    // Speed 2 for half a second is one unit to the left, from 10 to 9.
    EXPECT_NEAR(system->particles()[0].position.x, 9, 1e-4f);
    EXPECT_NEAR(system->particles()[0].position.y, 0, 1e-4f);
}

TEST_F(Particles, ByHandTimePassesOnlyWhenTold) {
    system->bursts = {{.time = 0, .count = 1}};
    system->simulate(0.2f);
    app.run(1);
    ASSERT_EQ(count(), 1);
    EXPECT_NEAR(system->particles()[0].life, 0.3f, 0.03f);
    // Another 0.4 seconds outlast the 0.3 that the particle has left.
    system->simulate(0.4f, true, false);
    EXPECT_EQ(count(), 0);
}

TEST_F(Particles, ASystemIsAliveWithItsChildren) {
    const auto child = make("child", system->transform())->add<ParticleSystem>();
    app.run(1.1f);
    EXPECT_TRUE(system->isAlive());
    EXPECT_FALSE(system->isAlive(false));
    child->object()->setActive(false);
    EXPECT_FALSE(system->isAlive());
}
