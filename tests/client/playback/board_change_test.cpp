#include "client/board_view/grid_view.h"
#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/level/game_scene.h"
#include "client/level_ui/hud/praiser.h"
#include "client/playback/game_action_handler.h"
#include "client/support/level_app.h"
#include "engine/drawing/scene/camera.h"

#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

// A level at rest, on which the board is told of changes that the rules have not made.
class BoardChange : public testing::Test {
protected:
    void open(const std::string& level) {
        app.open(level, 1);
        app.untilTurn();
        board = GameScene::Instance()->GridView();
        handler = GameScene::Instance()->GameActionHandler();
    }
    void TearDown() override { handler->LogLeasedActions(); } // an error for each that is left
    void playUntilRest() {
        while (handler->IsBusy()) app.step();
    }
    Vector2 onScreen(float x, float y) const { // from 0 to 1
        return Engine::Camera::main()->worldToViewport(board->transform()->toWorld().point({x, y}));
    }

    LevelApp app;
    Ref<GridView> board;
    Ref<GameActionHandler> handler;
};

} // namespace

// It opens with its lower end, moves to the upper one, and slides down as it is cleared.
TEST_F(BoardChange, TallBoardsSlide) {
    open("mechanics/tall_board"); // 9 of 18 rows
    const auto expectRows = [this](int low) {
        for (int y = 0; y < 18; ++y) EXPECT_EQ(board->IsOffScreen(3, y), y < low || y >= low + 9) << y;
        const Vector2 center = onScreen(3, float(low + 4));
        EXPECT_NEAR(center.x, 0.5f, 1e-3f);
        EXPECT_NEAR(center.y, 0.5f, 1e-3f);
    };
    expectRows(9);

    handler->GridSlide(3, false, false);
    handler->EndAction();
    handler->RunActions();
    playUntilRest();
    expectRows(6);
}

// Views come from pools: what stood in a cell of the old board must not be found there on the new one.
TEST_F(BoardChange, AnotherBoardHasOnlyItsOwnCells) {
    open("mechanics/three_boards");
    handler->GridChanged(2, false);
    for (const int x : {4, 2, 3}) {
        handler->CellCreated({x, 1}, true, false, -1);
        handler->EndAction();
    }
    handler->EndAction();
    handler->RunActions();
    app.run(0.9f);
    EXPECT_LT(onScreen(6, 0).x, 0); // the old one leaves to the left
    app.run(0.3f);
    EXPECT_GT(onScreen(2, 0).x, 1); // and the new one comes from the right
    playUntilRest();
    EXPECT_NEAR(onScreen(3, 3).x, 0.5f, 1e-3f);

    for (int x = 0; x < 7; ++x) {
        for (int y = 0; y < 7; ++y) {
            const auto cells = board->GetGridObjectViews<CellView>(x, y);
            EXPECT_EQ(cells.size(), y == 1 && x >= 2 && x <= 4 ? 1u : 0u) << x << ", " << y;
        }
    }
}

TEST_F(BoardChange, ReshuffledTilesMeetInTheMiddle) {
    open("saga/01");
    const auto one = board->GetGridObjectView<TileView>(1, 1), other = board->GetGridObjectView<TileView>(4, 3);
    handler->Reshuffle();
    for (const auto& [tile, to] : {std::pair(one, Point(4, 3)), {other, Point(1, 1)}}) {
        handler->TileCascaded(tile->id, to);
        handler->EndAction();
    }
    handler->EndAction();
    handler->RunActions();

    app.run(0.5f);
    EXPECT_EQ(Praiser::Instance()->CurrentPraiseType(), Praiser::PraiseType::Reshuffle);
    EXPECT_EQ(one->transform()->localPosition(), board->PointToPosition(1, 1)); // they wait for the word
    float nearest = 100;
    while (handler->IsBusy()) {
        app.step();
        const auto apart = one->transform()->localPosition() - other->transform()->localPosition();
        nearest = std::min(nearest, apart.length());
    }
    EXPECT_LT(nearest, 0.5f);
    EXPECT_EQ(one->transform()->localPosition(), board->PointToPosition(4, 3));
    EXPECT_EQ(board->GetGridObjectView<TileView>(1, 1), other);
}

TEST_F(BoardChange, PraisesTakeTurns) {
    open("saga/01");
    const auto praiser = Praiser::Instance();
    const auto show = [&](Praiser::PraiseType type) {
        return RunGameUICoroutine(praiser->object(), praiser->CoShow(type, 0.5f)); // 1.3 s in all
    };
    const auto first = show(Praiser::PraiseType::GridCleared), second = show(Praiser::PraiseType::Reshuffle);
    EXPECT_TRUE(show(Praiser::PraiseType::RankUp)); // has no template
    app.run(1.2f);
    EXPECT_EQ(praiser->CurrentPraiseType(), Praiser::PraiseType::GridCleared);
    app.run(1.2f);
    EXPECT_TRUE(first->IsFinished());
    EXPECT_EQ(praiser->CurrentPraiseType(), Praiser::PraiseType::Reshuffle);
    app.run(0.5f);
    EXPECT_TRUE(second->IsFinished());
    EXPECT_FALSE(praiser->IsPraising());
}
