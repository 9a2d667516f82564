/*
 * Instantiates one effect template and reads its children at set moments: a runner on its routes,
 * a shade that keeps to its x, a wheel, scrolling water and a spark that ends by itself. The
 * checks share one running time, so an expected value depends on the runs before it.
 */
#include "client/common.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/effects/route.h"
#include "client/type_table.h"
#include "engine/content/assets.h"
#include "engine/interface/image.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

TEST(EffectComponents, MoveTurnScrollAndGo) {
    Engine::TestApp app({.types = clientTypes, .content = "tests/client/content"});
    const auto effect = Engine::instantiate(Engine::Assets::get<Engine::SceneObject>("/templates/Effect"));
    const auto at = [&](const char* name) { return effect->transform()->child(name); };
    const auto spark = at("Spark")->object();
    at("Runner")->get<Follow>()->StartMovementSequence();

    app.run(0.25f); // half of the first route, which takes half a second
    EXPECT_NEAR(at("Runner")->position().x, 2, 0.3f);
    EXPECT_NEAR(at("Runner")->position().y, 3, 0.05f);
    EXPECT_NEAR(at("Shade")->position().x, at("Runner")->position().x, 0.3f);
    EXPECT_EQ(at("Shade")->position().y, 3);
    app.run(0.25f);
    EXPECT_NEAR(at("Wheel")->localAngles().z, 10 - 45, 2);
    // A paused grid clock must hold the wheel at exactly this angle, while the runner still goes
    // on to x = 4.
    GameTimeManager::GameGridClock()->SetIsPaused(true);
    const float angle = at("Wheel")->localAngles().z;
    // Counted from here the spark lives through 0.5 + 0.4 = 0.9 seconds and is gone at 1.1.
    spark->setActive(false); // its time begins again
    spark->setActive(true);

    app.run(0.5f);
    EXPECT_NEAR(at("Runner")->position().x, 4, 0.3f); // at the end of the second route
    EXPECT_EQ(at("Wheel")->localAngles().z, angle);
    EXPECT_NEAR(at("Water")->get<Engine::RawImage>()->part().min.x, -0.5f, 0.02f);
    app.run(0.4f);
    EXPECT_TRUE(spark);
    app.run(0.2f);
    EXPECT_FALSE(spark);
}
