/*
 * Reports single mechanics to the action handler by hand and checks what the board's views make of
 * them, from belts and water to frames and boosters. A test takes its views once the level rests,
 * records actions that each end with EndAction, starts them with RunActions and steps the app
 * until the handler is no longer busy. Looks on the way check the timing, looks at rest check the
 * final cells. The booster test leaves the handler out and works on the board alone.
 */
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/level/game_scene.h"
#include "client/piece_visuals/sprites/consumer_visuals.h"
#include "client/playback/game_action_handler.h"
#include "client/support/level_app.h"
#include "core/board/config/tile_descriptor.h"

#include <gtest/gtest.h>

using namespace Core::GameShared;
using namespace Dunmere;

namespace {

// A level at rest, on which the board is told of things that the rules have not done.
class Mechanics : public testing::Test {
protected:
    void SetUp() override { open("saga/01"); }
    void open(const std::string& level) {
        app.open(level, 1);
        app.untilTurn();
        // Taken anew at each open, because a test that needs another level opens it after SetUp
        // has already opened the first one.
        board = GameScene::Instance()->GridView();
        handler = GameScene::Instance()->GameActionHandler();
    }
    void TearDown() override { handler->LogLeasedActions(); } // an error for each that is left

    Ref<TileView> tileAt(int x, int y) const { return board->GetGridObjectView<TileView>(x, y); }
    // It has no limit of frames: it returns only when the handler is done.
    void playUntilRest() {
        while (handler->IsBusy()) app.step();
    }
    // Goes inside an open ConveyorBeltUpdated, which the caller closes. With warpIn the object
    // comes in from that cell instead of from where it stood.
    void move(int id, Point to, std::optional<Point> warpIn = {}) {
        handler->ConveyorBeltGridObjectMoved(id, to, warpIn);
        handler->EndAction();
    }
    // How far it is from a cell, in cells.
    float distance(const Ref<TileView>& view, Point cell) const {
        return (view->transform()->localPosition() - board->PointToPosition(cell)).length();
    }

    LevelApp app;
    Ref<GridView> board;
    Ref<GameActionHandler> handler;
};

} // namespace

TEST_F(Mechanics, BeltsCarryObjectsAndBringThemBack) {
    const auto leaving = tileAt(2, 3), following = tileAt(1, 3);
    const int id = leaving->id;
    handler->ConveyorBeltUpdated(1);
    // The same id moves twice in one update: out from (2, 3) to (3, 3), and in from (0, 3) to (1,
    // 3). For a while it has to be seen in two places.
    move(id, {3, 3});
    move(following->id, {2, 3});
    move(id, {1, 3}, Point(0, 3));
    // Closes the update itself; each move has closed its own action.
    handler->EndAction();
    handler->RunActions();

    app.run(0.3f); // it stands still first
    EXPECT_LT(distance(following, {1, 3}), 0.01f);
    app.run(0.2f);
    EXPECT_NEAR(distance(following, {2, 3}), 0.5f, 0.2f);
    EXPECT_NEAR(distance(leaving, {1, 3}), 0.5f, 0.2f); // it comes in again
    // The real view already plays the way in, so the way out belongs to a second view, found under
    // the negative id.
    const auto copy = board->GetGridObjectView<TileView>(-id);
    ASSERT_TRUE(copy);
    EXPECT_NEAR(distance(copy, {3, 3}), 0.5f, 0.2f);
    EXPECT_EQ(copy->Group(), leaving->Group());

    playUntilRest();
    // The copy lives only as long as the move. The real view must be left in full size, with its
    // logical cell and its place on screen in agreement.
    EXPECT_FALSE(board->GridObjectExists(-id));
    EXPECT_EQ(distance(leaving, {1, 3}), 0);
    EXPECT_EQ(leaving->Position(), Point(1, 3));
    EXPECT_EQ(leaving->transform()->localScale(), Vector3(1, 1, 1));
    EXPECT_EQ(distance(following, {2, 3}), 0);
}

TEST_F(Mechanics, AnObjectThatBeltsMoveOftenEndsWhereTheLastOnePutsIt) {
    const auto tile = tileAt(2, 3);
    handler->ConveyorBeltUpdated(1);
    // The last target is one column left of the start and at least two from the others, so
    // stopping at a wrong one cannot pass.
    for (const int x : {3, 4, 5, 1}) move(tile->id, {x, 3});
    handler->EndAction();
    handler->RunActions();
    playUntilRest();
    EXPECT_EQ(distance(tile, {1, 3}), 0);
    // A lock that outlived the moves would still list the tile here.
    EXPECT_FALSE(board->LockedTiles().contains(tile->id));
}

// When the third cell gets its water, after a pass that goes so far.
TEST_F(Mechanics, WaterFlowsFasterWhenItHasALongWay) {
    // From the first cell to the third are two steps. With 5 cells they take 4/6 s, a third of a
    // second each; with 6 they take 2/6 s, half as long.
    for (const auto& [farthest, seconds] : {std::pair(5, 4 / 6.f), {6, 2 / 6.f}}) {
        // Keeps the layers of both passes apart: 5001 to 5005, then 6001 to 6006.
        const int firstId = 1000 * farthest;
        handler->WaterSpreadStarted();
        for (int distance = 1; distance <= farthest; ++distance) {
            handler->WaterSpread({0, distance - 1}, {0, distance}, distance);
            // The layer is recorded inside its spread, so the first EndAction below closes the
            // layer and the second one the spread.
            handler->LayerCreated(firstId + distance, LayerType::Water, LayerType::None, 1, {0, distance}, 1, 0);
            handler->EndAction();
            handler->EndAction();
        }
        handler->EndAction();
        handler->RunActions();
        while (!board->GridObjectExists(firstId + 1)) app.step();
        // The clock starts when the first cell has its water, so any time before that does not
        // count. The tolerance is a little over two frames.
        float passed = 0;
        for (; !board->GridObjectExists(firstId + 3); passed += 1 / 60.f) app.step();
        EXPECT_NEAR(passed, seconds, 0.04f) << farthest;
        playUntilRest();
    }
}

TEST_F(Mechanics, TheEndOfAPathIsPulledIn) {
    const auto head = tileAt(2, 2), end = tileAt(4, 2);
    handler->TilePathShrunk(head->id, end->id, 3, 2);
    handler->EndAction();
    // No view has this id. The error must be logged, and the handler must still come to rest.
    handler->TilePathShrunk(head->id, 12345, 3, 2); // without its end only the rest plays
    handler->EndAction();
    handler->RunActions();
    playUntilRest();
    EXPECT_EQ(end->Position(), Point(3, 2));
    EXPECT_EQ(distance(end, {3, 2}), 0);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Missing shrinking tile view"));
}

TEST_F(Mechanics, ElevatorsRisePastWhatIsAboveThem) {
    open("mechanics/elevator");
    const auto elevator = tileAt(1, 1), passed = tileAt(1, 2), matched = tileAt(2, 1);
    // Two views now claim (1, 1). The one that is being collected must not disturb the rise of the
    // other.
    matched->SetPosition({1, 1}); // and still shrinks there
    RunGameGridCoroutine(matched->object(), matched->CoCollected());
    // Measures the visuals instead of the view, as a row: 1 is the height of row 1. This shows
    // where a piece is drawn, whatever cell it belongs to.
    const auto drawnAt = [this](const Ref<TileView>& view) {
        return board->GridParent()->toWorld().inverse().point(view->VisualsRoot()->position()).y / board->CellSize();
    };
    handler->GroupActions();
    handler->TilesSwapped(passed->id, {1, 1}, elevator->id, {1, 2}, false);
    handler->EndAction();
    handler->Elevate(elevator->id, {1, 1}, {1, 2}, 0);
    handler->EndAction();
    handler->ElevationSequence();
    handler->EndAction();
    // Closes the group around the swap, the elevation and the sequence.
    handler->EndAction();
    handler->RunActions();
    app.run(0.1f);
    EXPECT_TRUE(board->ElevationTweensRunning());
    EXPECT_NEAR(drawnAt(elevator), 1, 0.1f); // both still where they were
    EXPECT_NEAR(drawnAt(passed), 2, 0.1f);
    playUntilRest();
    EXPECT_FALSE(board->ElevationTweensRunning());
    EXPECT_NEAR(drawnAt(elevator), 2, 1e-4f);
    EXPECT_NEAR(drawnAt(passed), 1, 1e-4f);
}

TEST_F(Mechanics, ConsumersWantTheNextThingsWhenTheyHaveTheFirst) {
    open("mechanics/consumer");
    const auto consumer = tileAt(0, 0); // of twenty
    const auto text = consumer->getInChildren<Engine::SdfText>();
    EXPECT_EQ(text->text(), "20");
    handler->ConsumerTargetChanged(consumer->id, ObjectiveType::Red, 3);
    handler->EndAction();
    handler->RunActions();
    app.run(0.1f);
    // Of 20 things 19 come, which leaves 1. The next counts 2, more than is left, and the text
    // goes empty instead of below zero.
    for (const auto& [value, left] : {std::pair(19, "1"), {2, ""}}) { // one counts double
        RunGameGridCoroutine(consumer->object(), consumer->CoConsumedObject(value));
        // No frame passes in between, so the text must change as soon as the coroutine starts.
        EXPECT_EQ(text->text(), left);
    }
    playUntilRest();
    // The surplus of the first target is not taken off the new one.
    EXPECT_EQ(text->text(), "3");
}

// Pieces come from pools: the next frame must not show what this one held.
TEST_F(Mechanics, FramesShowWhatTheyHoldUntilTheyBreak) {
    open("mechanics/frames");
    const auto frame = tileAt(0, 0);
    // The view itself is in the list too, so a frame with something in it gives two types and an
    // empty one gives one.
    const auto shown = [](const Ref<TileView>& view) {
        std::vector<TileType> types;
        for (const auto& tile : view->getAllInChildren<TileView>()) types.push_back(tile->GroupedTile()->type);
        return types;
    };
    EXPECT_EQ(shown(frame), (std::vector{TileType::BubbleWrap, TileType::LightBulb}));
    handler->TileCollected(frame->id, 0, 0);
    handler->EndAction();
    handler->RunActions();
    playUntilRest();
    // Gives the broken frame time to go back to its pool before the next one is made.
    app.run(1);
    // The same type as the frame, but with nothing inside: a leftover would show as a second
    // entry.
    const auto empty = std::make_shared<GroupedTileType>(TileType::BubbleWrap);
    const auto next = board->CreateTileView(7777, empty, TileType::None, MatchGroup::None, {0, 0}, {});
    EXPECT_EQ(shown(next), (std::vector{TileType::BubbleWrap}));
}

// The next piece from the same pool lets them through.
TEST_F(Mechanics, BoostersStopOnlyAtWhatStopsThem) {
    const auto parcel = std::make_shared<GroupedTileType>(TileType::CascadingBox);
    // The blocker comes first, so that the second piece could inherit its mark if the pool did not
    // clear it.
    for (const bool stops : {true, false}) {
        board->CreateTileView(7777, parcel, TileType::None, MatchGroup::None, {0, 0}, {.isBoosterBlocker = stops});
        EXPECT_EQ(board->BoosterBlockerViews().size(), stops ? 1u : 0u);
        board->DestroyGridObjectView(7777);
        app.run(1);
        EXPECT_TRUE(board->BoosterBlockerViews().empty());
    }
}
