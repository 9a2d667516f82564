/*
 * Makes a match in the bottom rows and watches for 90 frames how new tiles enter at the top: they
 * may unfold, but must not stick out above the frame.
 */
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/level/game_scene.h"
#include "client/support/level_app.h"
#include "client/support/text_level.h"

#include <gtest/gtest.h>

using namespace Dunmere;

TEST(Refill, NewTilesComeFromBehindTheFrame) {
    LevelApp app;
    app.open(textLevel({"GBPOG", "BPOGB", "POGBP", "RGROG", "GRPBO"}), 1);
    app.untilTurn();
    const auto board = GameScene::Instance()->GridView();
    // Cells are one unit high, so the upper edge of row 4, the top row, is half a unit above its
    // middle.
    const float frame = board->PointToPosition(Point(0, 4)).y + 0.5f;

    app.tap(app.on({1, 0}));
    app.run(0.1f);
    app.tap(app.on({1, 1}));
    int seenUnfolding = 0;
    for (int step = 0; step < 90; ++step, app.step()) {
        for (const auto& tile : board->GetGridObjectViews<TileView>()) {
            const float middle = tile->transform()->localPosition().y, height = tile->transform()->localScale().y;
            // A tile at rest in the top row has its middle at frame - 0.5 and is skipped, as are
            // tiles still folded to height 0. One at frame - 0.25 may be at most 0.52 high.
            if (height == 0 || middle < frame - 0.4f) continue;
            ++seenUnfolding;
            EXPECT_LE(middle + height / 2, frame + 0.01f);
        }
    }
    // Without this the test would also pass if no tile was ever caught unfolding.
    EXPECT_GT(seenUnfolding, 0);
    app.untilTurn();
    app.run(0.4f);
    app.expectBoardShowsEngine();
}
