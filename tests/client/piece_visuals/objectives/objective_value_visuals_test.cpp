/*
 * Checks tiles that are worth more than one objective: the duplicate and the number they show, and
 * what they add to the count when they are collected. Most tests create a tile with a chosen
 * value, let it settle for a moment, and then compare its visuals or the board's counter. One
 * reads pixels from the drawn picture instead, and one changes the value that the configuration
 * gives to a tile type.
 */
#include "client/piece_visuals/boosters/booster_animation_visuals.h"
#include "client/piece_visuals/objectives/objective_value_visuals.h"
#include "client/support/career_app.h"
#include "client/support/staged_level.h"
#include "core/board/config/static_configuration.h"
#include "core/board/config/tile_descriptor.h"
#include "core/meta/config/master_configuration.h"
#include "engine/drawing/scene/camera.h"

#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

// The tile always gets the id 5000 and the cell {0, 0}, so the one before must be gone before the
// next is made.
Ref<TileView> addTileWorth(StagedLevel& level, TileType type, MatchGroup group, int value) {
    const auto tile = std::make_shared<GroupedTileType>(type, group, 1);
    return level.board->CreateTileView(5000, tile, type, group, {0, 0}, {.objectiveValue = value});
}

// Gives null when the piece has no duplicate, which the tests use as their check; the tile must
// have an ObjectiveValueVisuals.
Ref<Visuals> duplicateOf(const Ref<TileView>& tile) {
    return tile->GetVisual<ObjectiveValueVisuals>()->getInChildren<AnimationVisuals>();
}

} // namespace

// Each piece is made of what the one before has left in the pools.
TEST(DoubledPieces, ShowAndCountTheirWholeValue) {
    StagedLevel level("mechanics/doubler");
    EXPECT_EQ(level.tileAt({3, 1})->ObjectiveValue(), 3);
    const std::size_t views = level.board->GetGridObjectViews<TileView>().size();
    // The values go up and down on purpose for the pools: a 1 follows a 2 and later a 7, and must
    // show neither their duplicate nor their number.
    for (const int value : {2, 1, 3, 7, 1}) {
        SCOPED_TRACE(value);
        const auto tile = addTileWorth(level, TileType::MatchableRed, MatchGroup::Red, value);
        level.run(0.5f);
        EXPECT_EQ(bool(duplicateOf(tile)), value > 1);
        EXPECT_EQ(tile->GetVisual<AnimationVisuals>()->transform()->localScale() == Vector3(1, 1, 1), value == 1);
        const auto label = tile->getInChildren<Engine::SdfText>();
        // Two is shown by the duplicate alone; the number starts at three.
        EXPECT_EQ(label ? label->text() : "", value > 2 ? std::to_string(value) : "");

        const std::int64_t before = level.counted(ObjectiveType::Red);
        level.start(tile->CoMatched(30)); // the first lands before the second takes off
        level.run(0.3f);
        level.start(tile->CoCollected());
        level.run(2);
        // The value arrives in two parts. A tile worth 7 has added 1 by now, with the board still
        // busy, and the other 6 are there two seconds later.
        EXPECT_EQ(level.counted(ObjectiveType::Red), before + 1);
        EXPECT_EQ(level.board->IsTweeningObjectives(), value > 1);
        level.run(2);
        EXPECT_EQ(level.counted(ObjectiveType::Red), before + value);
        EXPECT_FALSE(level.board->IsTweeningObjectives());
        // Back to the number from before the loop, so neither the tile nor anything sent after it
        // remains as a view.
        EXPECT_EQ(level.board->GetGridObjectViews<TileView>().size(), views);
    }
}

// As the boosters do that merge.
TEST(DoubledPieces, HideWithTheirNumber) {
    StagedLevel level("mechanics/doubler", Engine::Drawing::InMemory);
    const auto tile = level.tileAt({3, 1});
    // Kept from before the tile is hidden, so that all three samples are taken at the same spot.
    const Vector3 number = tile->getInChildren<Engine::SdfText>()->transform()->position();
    const auto colourThere = [&] {
        level.step();
        const auto picture = level.picture();
        const Vector2 place = Engine::Camera::main()->worldToScreen(number + Vector3(0.12f, 0.12f)); // beside its digit
        // The sample is taken in shares of the picture, hence the division of the pixel position
        // by its size.
        return picture->sample({place.x / float(picture->width()), place.y / float(picture->height())});
    };
    const Engine::Colour shown = colourThere();
    tile->SetVisible(false);
    const Engine::Colour hidden = colourThere();
    level.board->DestroyGridObjectView(tile->id);
    // With the tile destroyed the spot shows what lies behind it, and a hidden tile must look just
    // the same there.
    EXPECT_EQ(hidden, colourThere());
    EXPECT_NE(hidden, shown);
}

TEST(DoubledPieces, CountInTheirFrameByTheirTypeToo) {
    StagedLevel level("mechanics/doubler");
    // Set before the frame is made, as its label has to include the value of the type.
    for (auto& tile : CareerApp::config().staticConfig.tiles) {
        if (tile.type == TileType::MatchableGreen) tile.objectiveValue = 3;
    }
    const auto chain = std::make_shared<GroupedTileType>(TileType::Chain, MatchGroup::None, 1);
    chain->child = std::make_shared<GroupedTileType>(TileType::MatchableGreen, MatchGroup::None, 1);
    const auto frame = level.board->CreateTileView(5000, chain, TileType::Chain, MatchGroup::Green, {0, 0},
                                                   {.childObjectiveValue = 2});
    const auto label = frame->getInChildren<Engine::SdfText>();
    ASSERT_TRUE(label);
    // The two values multiply: 3 from the type of the child times 2 from the frame gives 6, and 3
    // times 4 gives 12 below.
    EXPECT_EQ(label->text(), "6");
    frame->SetChildObjectiveValue(4);
    EXPECT_EQ(label->text(), "12");
}

TEST(DoubledPieces, SendNoSecondPieceThatNobodyWants) {
    StagedLevel level("mechanics/doubler");
    const auto tile = addTileWorth(level, TileType::MatchableGreen, MatchGroup::Green, 2);
    level.start(tile->CoCollected());
    // A second piece is looked for under the negated id of the tile.
    EXPECT_FALSE(level.board->GridObjectExists(-5000));
    level.run(1);
    EXPECT_FALSE(level.board->GridObjectExists(5000));
}

TEST(DoubledPieces, TurnWithTheirPenAndLoseTheDuplicateWithTheValue) {
    StagedLevel level("mechanics/doubler");
    const auto pen = addTileWorth(level, TileType::BoosterLineCleanerHorizontal, MatchGroup::None, 2);
    const std::string before = duplicateOf(pen)->name();
    pen->GetVisual<BoosterAnimationVisuals>()->Rotate();
    level.run(0.5f);
    // Fetched after the turn, so that the duplicate is compared with the look the pen has now and
    // not with the one from before.
    const auto look = pen->GetVisual<BoosterAnimationVisuals>();
    EXPECT_NE(duplicateOf(pen)->name(), before);
    EXPECT_EQ(duplicateOf(pen)->name(), look->name());
    // With a duplicate the look stands off its centre; once the value falls to 1 it must be back
    // at zero.
    EXPECT_NE(look->transform()->localPosition(), Vector3());

    pen->SetObjectiveValue(1);
    level.run(0.5f);
    EXPECT_FALSE(duplicateOf(pen));
    EXPECT_EQ(look->transform()->localPosition(), Vector3());
}
