/*
 * Tries small effect components by running a bare app and reading what they leave behind. In the
 * first test one alpha on the root has to reach a sprite and a particle system on its child
 * through their helpers. In the second a follower takes its place from the camera, its child
 * wiggles around it, and the child's position is read back from a material.
 */
#include "client/board_view/effects/alpha_control.h"
#include "client/board_view/effects/position_effects.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

// Effects that templates may use, and that none of ours does.

TEST(SmallEffects, OneAlphaFadesSpritesAndNewParticlesBelowIt) {
    Engine::TestApp app;
    const auto root = Engine::make("Root"), child = Engine::make("Child", root->transform());
    const auto sprite = child->add<Engine::SpriteRenderer>();
    const auto particles = child->add<Engine::ParticleSystem>();
    child->add<Highfold::AlphaControlHelperSprite>();
    child->add<Highfold::AlphaControlHelperParticles>();
    const auto control = root->add<Highfold::AlphaControl>();
    // 0.25 must arrive unchanged, while 3 is out of range and must arrive as 1. The first element
    // names the pair type, so that the second can be bare braces.
    for (const auto& [alpha, shown] : {std::pair(0.25f, 0.25f), {3.f, 1.f}}) {
        control->alpha = alpha;
        app.run(0.1f);
        EXPECT_EQ(sprite->colour.a, shown);
        EXPECT_EQ(particles->startColour.colour.a, shown);
    }
}

TEST(SmallEffects, AWiggleMovesWithinItsReachAroundWhatFollowsTheCamera) {
    Engine::TestApp app;
    const auto eye = Engine::make("Camera"), follower = Engine::make("Follower");
    const auto leaf = Engine::make("Leaf", follower->transform());
    eye->transform()->setPosition({30, 40, -10});
    follower->add<AlignToCamera>()->cam = eye->add<Engine::Camera>();
    const auto wiggle = follower->add<Highfold::PositionWiggle>();
    // The wiggle moves the child, which leaves the follower's own place to AlignToCamera.
    wiggle->animatedObject = leaf->transform();
    wiggle->magnitude = wiggle->speed = 2;
    const auto material = Engine::makeAsset<Engine::Material>("Leaf");
    leaf->add<PosSender>()->mat = material;

    // Both start outside the expected 28 to 32, on the far side, so the first frame replaces them.
    float least = 100, most = 0;
    for (int frame = 0; frame < 300; ++frame) {
        app.step();
        least = std::min(least, material->number("_WorldPosX"));
        most = std::max(most, material->number("_WorldPosX"));
    }
    EXPECT_GE(least, 28);
    EXPECT_LE(most, 32);
    // A leaf standing still at 30 would pass both bounds above, so it must also have moved.
    EXPECT_GT(most - least, 1);
    // The follower takes the camera's x but not its depth of -10.
    EXPECT_EQ(follower->transform()->position().z, 0);
}
