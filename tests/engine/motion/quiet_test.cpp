/*
 * Counts allocations while ten objects are scaled, play a clip and move a skeleton, and expects
 * none once they are running.
 */
#include "engine/content/assets.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/skeleton_animation.h"
#include "engine/motion/tween.h"
#include "support/allocations.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Motion, TakesNoMemory) {
    TestApp app{{.content = "tests/engine/motion/content"}};
    const auto data = Assets::get<SkeletonData>("/lamp");
    for (int i = 0; i < 10; ++i) {
        const auto object = make("object");
        Tween::scale(object, {2, 2, 2}, 0.1f).pingPong();
        const auto player = object->add<ClipPlayer>();
        player->add(Assets::get<Clip>("/clips/rest"));
        player->play("rest");
        const auto figure = object->add<SkeletonAnimation>();
        figure->data = data;
        figure->state().setAnimation(0, "rest", true);
    }
    app.log().texts(Log::Error); // the skeleton has no pictures here
    app.run(0.5f);
    // Counted from here because starting up may take memory; by now the tween of 0.1 s has also
    // turned several times.
    const int before = allocationCount();
    app.run(0.5f);
    EXPECT_EQ(allocationCount(), before);
}
