/*
 * Puts blinders on staged boards and checks that a chain acts as one piece: damage to one rattles
 * them all, and collecting them folds them one by one, with a single count at the end. The other
 * tests take a view from the pool again as another kind, and collect part of a column that must
 * not keep the board waiting.
 */
#include "client/piece_visuals/layers/blinders_layer_view.h"
#include "client/piece_visuals/layers/blinders_visuals.h"
#include "client/support/staged_level.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

Ref<Engine::Transform> partOf(const Ref<BlindersLayerView>& blinder, const std::string& path) {
    return blinder->GetVisual<BlindersVisuals>()->transform()->child(path);
}

} // namespace

TEST(Blinders, RattleTogetherAndFoldFromTheFarEnd) {
    // A chain covers four cells from its root along step, so {8, 0} with {-1, 0} takes x = 8, 7, 6
    // and 5. The angle is the one its pivots must show.
    const struct {
        Point root, step;
        float angle;
    } chains[] = {{{0, 8}, {1, 0}, -90}, {{8, 0}, {-1, 0}, 90}, {{0, 0}, {0, 1}, 0}, {{8, 8}, {0, -1}, 180}};
    StagedLevel level("mechanics/blinders");
    for (const auto& [root, step, angle] : chains) {
        SCOPED_TRACE(root.ToString());
        std::vector<Ref<BlindersLayerView>> chain;
        for (Point cell = root; chain.size() < 4; cell = cell + step) {
            chain.push_back(Engine::as<BlindersLayerView>(level.layerAt(cell)));
        }
        // Just the third piece is damaged, yet the loop below expects the rattle in all four.
        level.start(chain[2]->CoDamaged(1, {}));
        for (const auto& blinder : chain) {
            // The remainder drops full turns, so that 270 matches -90.
            EXPECT_NEAR(std::remainder(partOf(blinder, "Pivot")->localAngles().z - angle, 360.f), 0, 0.01f);
            EXPECT_EQ(partOf(blinder, "Pivot/Body/Tail")->object()->isActive(), blinder == chain.back());
            EXPECT_TRUE(blinder->getInChildren<Engine::ClipPlayer>()->isPlaying("Rattle"));
        }

        const std::int64_t before = level.counted(ObjectiveType::Blinders);
        for (const auto& blinder : chain) level.start(blinder->CoCollected());
        std::vector<int> folded;
        // The checks come before the step, so until the last piece has folded nothing may be
        // counted and the board must stay busy. The limit of 180 frames ends the loop if a piece
        // never folds.
        for (int frame = 0; frame < 180 && folded.size() < 4; ++frame) {
            EXPECT_EQ(level.counted(ObjectiveType::Blinders), before);
            EXPECT_TRUE(level.board->IsTweeningObjectives());
            level.step();
            for (const auto& blinder : chain) {
                const int index = blinder->GetBlinderIndex();
                // An index is noted once, when first seen folded. Pieces that fold in the same
                // frame are noted from the root on, which would break the expected 3, 2, 1, 0.
                if (blinder->HasFolded() && !std::count(folded.begin(), folded.end(), index)) folded.push_back(index);
            }
        }
        EXPECT_EQ(folded, (std::vector{3, 2, 1, 0}));
        level.run(0.1f);
        EXPECT_EQ(level.counted(ObjectiveType::Blinders), before + 1);
    }
}

TEST(Blinders, LiveAgainAsAnotherKind) {
    StagedLevel level("saga/01");
    const auto first = Engine::as<BlindersLayerView>(level.addLayer(LayerType::BlindersHz, {3, 3}));
    level.start(first->CoCollected());
    level.run(0.1f); // half folded
    // Goes away in the middle of its fold, so the checks at the end would find a fold request or a
    // running tween that it kept.
    level.board->DestroyGridObjectView(first->id);
    level.run(1);

    bool isBack = false;
    for (int y = 0; y < 7; ++y) { // all that the pool has
        const auto next = Engine::as<BlindersLayerView>(level.addLayer(LayerType::BlindersVtInv, {3, y}));
        isBack = isBack || next == first;
    }
    level.run(0.5f);
    ASSERT_TRUE(isBack);
    EXPECT_EQ(first->Direction(), Core::GameShared::Blinders::Direction::Vertical);
    EXPECT_FALSE(first->FoldRequested());
    EXPECT_EQ(first->GetBlinderLength(), 7);
    EXPECT_FALSE(level.board->IsTweeningObjectives());
}

TEST(Blinders, ThatPointTheWrongWayHoldNothingUp) {
    StagedLevel level("saga/01");
    const auto root = level.addLayer(LayerType::BlindersVtRoot, {3, 5});
    std::vector<Ref<LayerView>> below;
    for (const int y : {4, 3, 2}) below.push_back(level.addLayer(LayerType::BlindersVt, {3, y}));
    std::vector<Running> folds;
    // The piece at {3, 3} is left out, so the column is never collected as a whole, and the other
    // three must finish all the same.
    for (const auto& blinder : {root, below[0], below[2]}) folds.push_back(level.start(blinder->CoCollected()));
    level.run(1.5f);
    for (const Running& fold : folds) EXPECT_TRUE(fold->IsFinished());
}
