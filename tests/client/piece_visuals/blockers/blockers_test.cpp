/*
 * Hits, activates and collects blockers on staged levels, and checks what their views show and
 * what the objectives count. The tests start the coroutines of a view by hand, pass in the hit
 * points that are left, and run the level to a moment inside or after an animation. The helpers at
 * the top find a tile and read its skeletons.
 */
#include "client/board_view/effects/move.h"
#include "client/piece_visuals/blockers/box_of_stuff_visuals.h"
#include "client/piece_visuals/blockers/framed_pieces.h"
#include "client/piece_visuals/sprites/consumer_visuals.h"
#include "client/piece_visuals/sprites/skinned_object.h"
#include "client/support/staged_level.h"
#include "core/board/config/tile_descriptor.h"

#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

using Names = std::vector<std::string>;

Ref<TileView> firstTile(const StagedLevel& level, TileType type) {
    Ref<TileView> first;
    // Takes the lowest id, so the choice does not hang on the order in which the board lists its
    // views. Gives null if there is no such tile.
    for (const auto& tile : level.board->GetGridObjectViews<TileView>()) {
        if (tile->GroupedTile()->type == type && (!first || tile->id < first->id)) first = tile;
    }
    return first;
}

std::string animationOf(const Ref<TileView>& tile) {
    return tile->getInChildren<DunmereSkeletonAnimation>()->state().current(0)->name();
}

Names lampsOf(const Ref<TileView>& bomb) {
    Names colours;
    for (const auto& lamp : bomb->getAllInChildren<DunmereSkeletonAnimation>()) {
        // A lamp that is fading can still be a child of the bomb, but its alpha is below 1.
        if (lamp->skeleton().colour.a == 1) colours.push_back(lamp->skeleton().skin());
    }
    return colours;
}

} // namespace

// The view of the box goes while its last donut is on its way.
TEST(Boxes, HandOutAnItemForEachHitAndDoNotCountThemselves) {
    StagedLevel level("mechanics/large_objects");
    const auto box = firstTile(level, TileType::DonutBox);
    for (int left = 3; left >= 0; --left) {
        level.start(box->CoDamaged(left, MatchGroup::Red));
        // The item leaves the box as the hit starts, before a frame has passed.
        EXPECT_EQ(box->getAllInChildren<SkinnedObject>().size(), std::size_t(left));
    }
    level.start(box->CoCollected());
    level.step();
    level.board->DestroyGridObjectView(box->id);
    level.run(0.1f);
    EXPECT_EQ(level.counted(ObjectiveType::DonutBox), 0);
    EXPECT_TRUE(level.board->IsTweeningObjectives());

    // Counts the skinned objects of the whole board, others included, so only the difference of 4
    // tells that the items are gone.
    const auto shown = level.board->getAllInChildren<SkinnedObject>().size();
    level.run(2);
    EXPECT_EQ(level.counted(ObjectiveType::DonutBox), 4);
    EXPECT_FALSE(level.board->IsTweeningObjectives());
    EXPECT_EQ(level.board->getAllInChildren<SkinnedObject>().size(), shown - 4);
}

TEST(Boxes, LoseTheLastLampOfTheColourThatHits) {
    StagedLevel level("mechanics/explosives");
    const auto bomb = firstTile(level, TileType::ColorCountBomb);
    // Each row holds the lamps left after its hit. From Red, Blue, Red, Blue a red hit takes the
    // third, and a hit without a colour takes the last one, whatever it is.
    const std::pair<MatchGroup, Names> hits[] = {{MatchGroup::Green, {"Red", "Blue", "Red", "Blue"}},
                                                 {MatchGroup::Red, {"Red", "Blue", "Blue"}},
                                                 {MatchGroup::None, {"Red", "Blue"}}};
    for (const auto& [group, left] : hits) {
        level.start(bomb->CoDamaged(int(left.size()), group));
        EXPECT_EQ(lampsOf(bomb), left);
    }
    level.run(2);

    // More than the pool holds, so the faded ones are among them. A colour without a lamp leaves its place empty.
    const auto described = bomb->GroupedTile();
    bomb->SetHitPoints(40);
    bomb->GetVisual<ColoredBoxOfStuffVisuals>()->SetItemGroups({MatchGroup::Green, MatchGroup::MultiColor});
    EXPECT_TRUE(level.log().has(Engine::Log::Error, "Missing item blueprint for group: MultiColor"));
    // The groups were given to the view alone; the description of the tile keeps its own.
    EXPECT_EQ(described->itemGroups[0], MatchGroup::Red);
    level.start(bomb->CoDamaged(39, MatchGroup::None));
    // Two groups in turn over 40 places give 20 green lamps. The hit puts out one of them, though
    // the last place is empty.
    EXPECT_EQ(lampsOf(bomb), Names(19, "Green"));
}

TEST(BlockerBombs, TrembleGoWithTheirLastBlastAndCountOnce) {
    StagedLevel level("mechanics/explosives");
    const auto bomb = firstTile(level, TileType::TNT);
    const auto player = bomb->getInChildren<Engine::ClipPlayer>();
    for (const int left : {1, 0}) {
        level.start(bomb->CoDamaged(left, MatchGroup::Red));
        EXPECT_EQ(player->isPlaying(), left == 0);
    }
    for (const bool willActivateAgain : {true, false}) {
        level.start(bomb->CoActivated({}, willActivateAgain));
        level.run(0.2f);
        EXPECT_EQ(bomb->getInChildren<Engine::SpriteRenderer>()->enabled(), willActivateAgain);
    }
    level.start(bomb->CoCollected());
    level.run(2);
    // Two blasts and a collection still count as one.
    EXPECT_EQ(level.counted(ObjectiveType::TNT), 1);
}

TEST(BlockerBombs, SendShredsFourWaysUpToWhatStopsBoosters) {
    StagedLevel level("mechanics/explosives");
    const auto add = [&](int id, TileType type, Point cell, int hitPoints) {
        return level.board->CreateTileView(id, std::make_shared<GroupedTileType>(type), type, {}, cell,
                                           {.hitPoints = hitPoints, .isBoosterBlocker = type == TileType::Brick});
    };
    add(7777, TileType::Brick, {6, 4}, 1);
    const auto balloon = add(7778, TileType::InflatingBalloon, {4, 4}, 9);
    EXPECT_EQ(animationOf(balloon), "slack"); // the nearest to so many hit points

    const Running burst = level.start(balloon->CoActivated({}, false));
    level.run(0.4f);
    EXPECT_TRUE(burst->IsFinished());
    std::vector<Vector2> ways;
    for (const auto& shred : level.board->getAllInChildren<Move>()) {
        // The ways are measured from the balloon and come in the order +x, -x, +y, -y. The brick
        // at x 6 is two cells from the balloon at x 4, so the first shred ends at exactly 2, while
        // the others fly on past 7.
        ways.push_back(Vector2(shred->transform()->localPosition() - balloon->transform()->localPosition()));
    }
    ASSERT_EQ(ways.size(), 4u);
    EXPECT_EQ(ways[0], Vector2(2, 0));
    EXPECT_LT(ways[1].x, -7);
    EXPECT_GT(ways[2].y, 7);
    EXPECT_LT(ways[3].y, -7);
    level.run(1);
    EXPECT_TRUE(level.board->getAllInChildren<Move>().empty());
}

TEST(Covers, FlyWhileTheyAreWantedAndElseOpen) {
    StagedLevel level("mechanics/frames");
    for (const int wanted : {2, 1, 0}) {
        // A cover that has flown is off the board, so each pass finds a new one.
        const auto cover = firstTile(level, TileType::CascadingBoxReskin);
        const int id = cover->id;
        const Running collected = level.start(cover->CoCollected());
        level.run(0.1f);
        EXPECT_EQ(level.board->IsTweeningObjectives(), wanted > 0);
        EXPECT_EQ(animationOf(cover) == "pop", wanted == 0);
        level.run(2);
        EXPECT_TRUE(collected->IsFinished());
        // Two are wanted in all, so the passes give 1, 2 and again 2.
        EXPECT_EQ(level.counted(ObjectiveType::CascadingBoxReskin), std::min(3 - wanted, 2));
        EXPECT_EQ(level.board->GridObjectExists(id), wanted == 0); // that one is left to the playback
    }
}

TEST(Jellies, RestOnlyAfterTheirLastHit) {
    StagedLevel level("mechanics/frames");
    const auto wrap = firstTile(level, TileType::BubbleWrap);
    // A wobble takes between 0.3 and 0.6 s. That of the first hit would be over by the second
    // check, and must not lay the wrap to rest while the second hit still shakes it.
    for (const int left : {2, 1}) {
        level.start(wrap->CoDamaged(left, MatchGroup::Red));
        level.run(0.3f);
        EXPECT_EQ(animationOf(wrap), "wobble");
    }
    level.run(0.3f);
    EXPECT_EQ(animationOf(wrap), "rest");
}

TEST(Strongboxes, TurnTheirDialOpenWhenFullAndThenWantTheNextColour) {
    StagedLevel level("mechanics/consumer");
    const auto box = firstTile(level, TileType::BlockConsumer2x2);
    const auto visuals = box->GetVisual<ConsumerBoosterVisuals>();
    const auto shown = [&] {
        return box->getInChildren<Engine::Animator>()->state() + " " + box->getInChildren<Engine::SdfText>()->text();
    };
    // Set early, the next target has to wait until the present one is full.
    const Running next = visuals->SetTarget(ObjectiveType::Blue, 15);
    level.start(box->CoConsumedObject(19));
    level.run(0.1f);
    EXPECT_EQ(shown(), "turning 1");
    level.run(0.5f);
    EXPECT_EQ(shown(), "shut 1");
    EXPECT_FALSE(next->IsFinished());

    // Only 1 was left to go. The surplus is not taken from the next target, which begins with its
    // full 15.
    level.start(box->CoConsumedObject(2));
    EXPECT_EQ(shown(), "shut ");
    level.run(0.1f);
    EXPECT_EQ(shown(), "open 15");
    level.run(2);
    EXPECT_EQ(shown(), "shut 15");
}
