/*
 * Checks a cache that hands out shared copies of materials, particles drawn as part of a canvas,
 * and a sorting layer passed to a canvas. The cache finds its copies by source or by a given name,
 * scrolls their textures from frame to frame and destroys them when it ends. The particle test
 * freezes a single particle in a known state and reads the corners it fills.
 */
#include "client/framework/graphics/masked_particle_system.h"
#include "client/framework/graphics/shared_material_cache.h"
#include "client/support/small_components.h"
#include "client/type_table.h"
#include "engine/interface/canvas.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Engine::make;
using Engine::Vector2;

namespace {
struct Materials : testing::Test {
    Engine::TestApp app{{.types = clientTypes}};
};
} // namespace

TEST_F(Materials, ShareMaterials) {
    const auto cache = SharedMaterialCache::Instance();
    const auto source = Engine::makeAsset<Engine::Material>("belt"), other = Engine::makeAsset<Engine::Material>("sea");
    const auto belt = cache->Get(source, {}, {0.5f, -0.25f}, nullptr);
    const auto sea = cache->Get(other);
    EXPECT_NE(belt, source);
    EXPECT_EQ(cache->Get(source), belt);
    // The scroll speed counts on the first request alone; here the copy exists already and stays
    // still.
    EXPECT_EQ(cache->Get(other, {}, {1, 1}, nullptr), sea); // too late to scroll
    for (int i = 0; i < 12; ++i) app.step(0.25f);
    // Twelve steps of 0.25 make 3 seconds: 0.5 * 3 = 1.5 wraps to 0.5, while -0.25 * 3 = -0.75
    // keeps its sign.
    EXPECT_EQ(belt->textureOffset("_MainTex"), Vector2(0.5f, -0.75f));
    EXPECT_EQ(sea->textureOffset("_MainTex"), Vector2());

    const auto copy = cache->Get(source, "left");
    // With a name given, the name decides: another source still gets the copy made for "left".
    EXPECT_EQ(cache->Get(other, "left"), copy);
    copy->set("_Radius", 3);
    cache->Release(source, "unknown");
    // One Release is enough though "left" was asked for twice. The copy then serves "right" and
    // keeps its _Radius of 3, so a new user must set what it depends on.
    cache->Release(source, "left");
    EXPECT_EQ(cache->Get(source, "right"), copy);
    EXPECT_EQ(copy->number("_Radius"), 3);
    Engine::destroyNow(cache->object());
    app.step();
    EXPECT_FALSE(belt || sea || copy);
}

namespace {
// The using declaration makes fill callable from the test.
struct Particles : Dunmere::MaskedParticleSystem {
    using MaskedParticleSystem::fill;
    BOOST_DESCRIBE_CLASS(Particles, (Dunmere::MaskedParticleSystem), (), (), ())
};
} // namespace

TEST_F(Materials, ParticlesArePartsOfACanvas) {
    const auto canvas = make<Engine::UiRect>("Canvas");
    canvas->add<Engine::Canvas>();
    // Without a particle system beside it, the graphic switches itself off.
    EXPECT_FALSE(make<Engine::UiRect>("Bare", canvas->transform())->add<Particles>()->enabled());

    const auto object = make<Engine::UiRect>("Spark", canvas->transform());
    const auto system = object->add<Engine::ParticleSystem>();
    system->maxParticles = 8000;
    system->shape = Engine::ParticleSystem::Shape::Point;
    // No rate and no speed: the one particle emitted below stays alone and where it was put.
    system->rateOverTime = system->startSpeed = 0;
    system->startLife = 1;
    system->startSize = 10;
    system->startRotation = 90;
    system->sheet = {.across = 4, .down = 2};
    const auto graphic = object->add<Particles>();
    EXPECT_EQ(system->maxParticles, 5000);
    system->emit(1, {20, 30, 0});
    Engine::Time::setScale(0); // they go on
    // 30 steps of 0.02 make 0.6 seconds, within the particle's life of 1.
    for (int i = 0; i < 30; ++i) app.step(0.02f);
    std::vector<Engine::Vertex> quad;
    graphic->fill(quad);
    ASSERT_EQ(quad.size(), 4);
    EXPECT_NEAR(quad[0].position.x, 15, 1e-3f); // turned clockwise: the first corner is now where the second was
    // The square of 10 around {20, 30} reaches from {15, 25} to {25, 35}; a quarter turn clockwise
    // takes the first corner from {15, 25} to {15, 35}.
    EXPECT_NEAR(quad[0].position.y, 35, 1e-3f);
    EXPECT_EQ(quad[0].uv, Vector2(0, 0.5f));
    // A sheet of 4 by 2 has tiles 0.25 wide and 0.5 high, which is what lies between corners 0 and
    // 2.
    EXPECT_EQ(quad[2].uv, Vector2(0.25f, 1));
    Engine::Time::setScale(1);
}

TEST(Sortings, ReachTheCanvasBesideThem) {
    const SmallComponents small;
    EXPECT_EQ(small.at("List")->get<Engine::Canvas>()->sortingLayer(), "Popup");
}
