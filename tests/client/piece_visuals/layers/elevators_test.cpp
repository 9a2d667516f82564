/*
 * Follows the balloons and clouds of the elevator board by the names of the animations that their
 * skeletons play after given times. Balloons are hit, raised and collected, clouds rumble or
 * strike, and the board is asked for locked tiles, running tweens and leftover objects. The times
 * add up within a test, so a changed run shifts the checks after it.
 */
#include "client/piece_visuals/layers/elevator_thunder_target_visuals.h"
#include "client/piece_visuals/layers/elevator_visuals.h"
#include "client/support/staged_level.h"
#include "core/board/config/tile_descriptor.h"

#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

// Reads the entry on track 0, so the view needs a skeleton that is playing something there.
std::string skeletonPlays(const Ref<GridObjectView>& view) {
    return view->getInChildren<DunmereSkeletonAnimation>()->state().current(0)->name();
}

// The id is fixed, so a level can hold one such balloon at a time; a test below looks for 7777 to
// see that it has gone.
Ref<TileView> addBalloon(StagedLevel& level, Point cell) {
    const auto type = TileType::ElevatingBalloon;
    return level.board->CreateTileView(7777, std::make_shared<GroupedTileType>(type), type, {}, cell, {});
}

} // namespace

TEST(Elevators, FinishEachAnimationThatMustNotBeCutShort) {
    StagedLevel level("mechanics/elevator");
    const auto balloon = addBalloon(level, {0, 0});
    const Running hit = level.start(balloon->CoDamaged(1, {})), again = level.start(balloon->CoDamaged(1, {}));
    EXPECT_TRUE(level.board->LockedTiles().contains(balloon->id));
    // Checked at 0.3, 0.6 and 1.3 seconds: the hits came at the very start, but inflate is still
    // shown first and hit follows it.
    for (const auto& [seconds, animation] : {std::pair(0.3f, "inflate"), {0.3f, "hit"}, {0.7f, "strain"}}) {
        level.run(seconds);
        EXPECT_EQ(skeletonPlays(balloon), animation);
    }
    EXPECT_TRUE(hit->IsFinished() && again->IsFinished());
}

TEST(Elevators, ThatGoOnTheirWayHoldNothingUp) {
    StagedLevel level("mechanics/elevator");
    const auto balloon = level.tileAt({1, 1});
    balloon->GetVisual<ElevatorVisuals>()->Elevate({1, 0}, {1, 1}, 0);
    level.run(0.3f);
    EXPECT_TRUE(level.board->ElevationTweensRunning());
    // Destroyed while it rises; one step later its tween must no longer count as running, or the
    // board would go on waiting for it.
    level.board->DestroyGridObjectView(balloon->id);
    level.step();
    EXPECT_FALSE(level.board->ElevationTweensRunning());
}

TEST(Elevators, MakeTheCloudsRumbleWhenTheyArrive) {
    StagedLevel level("mechanics/elevator");
    // One cloud is in the balloon's column and the other two columns away, so the rumble reaches
    // them in turn: near at 0.1 seconds, far by 0.3.
    const auto near = level.layerAt({2, 6}), far = level.layerAt({4, 6});
    EXPECT_NE(skeletonPlays(near), skeletonPlays(level.layerAt({3, 6})));
    const auto balloon = addBalloon(level, {2, 6});
    level.run(1);

    level.start(balloon->CoCollected());
    level.run(0.1f);
    EXPECT_EQ(skeletonPlays(near), "rumble");
    EXPECT_EQ(skeletonPlays(far), "drift");
    level.run(0.2f);
    EXPECT_EQ(skeletonPlays(far), "rumble");
    EXPECT_EQ(skeletonPlays(balloon), "floatAway");
    level.run(2);
    EXPECT_EQ(skeletonPlays(far), "drift");
    EXPECT_FALSE(level.board->GridObjectExists(7777));
}

TEST(Elevators, CloudsStrikeInPlaceOfARumble) {
    StagedLevel level("mechanics/elevator");
    const auto view = level.layerAt({2, 6});
    const auto cloud = view->GetVisual<ElevatorThunderTargetVisuals>();
    level.start(view->CoActivated({}, false));
    EXPECT_TRUE(level.log().has(Engine::Log::Error, "Strike effect/animation failed to sync properly"));
    level.run(3);

    const auto bolt = [&] { return Engine::find("Thunderbolt(Clone)"); };
    // Both are asked for with no step between them, and the strike is what plays.
    cloud->TestRumble();
    cloud->TestStrike();
    level.run(0.3f);
    EXPECT_EQ(skeletonPlays(view), "strike");
    // The bolt comes later than the animation: not there at 0.3 seconds, there at 1.3 and gone
    // again at 3.3.
    EXPECT_FALSE(bolt());
    level.run(1);
    EXPECT_EQ(skeletonPlays(view), "drift");
    ASSERT_TRUE(bolt());
    EXPECT_EQ(bolt()->transform()->localPosition(), level.board->PointToPosition(2, -9));
    level.run(2);
    EXPECT_FALSE(bolt());
}

TEST(Elevators, HooksMakeRoomForAGenerator) {
    StagedLevel level("mechanics/elevator");
    const auto shown = [&](int x) {
        return level.layerAt({x, 6})->getInChildren<Engine::SpriteRenderer>()->sprite->name();
    };
    EXPECT_EQ(shown(1), "ElevatorTarget");
    EXPECT_EQ(shown(5), "ElevatorTargetBesideGenerator");
}
