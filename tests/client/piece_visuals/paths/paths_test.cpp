/*
 * Checks the pieces that are laid along the path of a tile: hoses that bend, shine and shrink,
 * lines that fade in two halves, and signs whose cells light up. Pieces are found by their place
 * on the board and read through their renderers, materials and angles. The tests also let pieces
 * go back to the pool in between, collect the tiles of a sign in different orders, and build a
 * path with no board to place it.
 */
#include "client/framework/components/scene_object_pool.h"
#include "client/piece_visuals/paths/area_tile_path_visuals.h"
#include "client/piece_visuals/paths/shrinking_tile_path_view.h"
#include "client/piece_visuals/paths/shrinking_tile_path_visuals.h"
#include "client/support/set_field.h"
#include "client/support/staged_level.h"
#include "core/board/config/tile_descriptor.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"

#include <cmath>
#include <gtest/gtest.h>
#include <map>

using namespace Dunmere;

namespace {

// Finds a piece by comparing its place with that of the cell, with a small tolerance for rounding.
// It gives null when nothing lies there, which the tests use to see that a piece has gone.
template<class Piece> Ref<Piece> pathPieceAt(const StagedLevel& level, Point cell) {
    for (const auto& piece : level.board->GridParent()->getAllInChildren<Piece>()) {
        const Vector2 off = piece->transform()->localPosition() - level.board->PointToPosition(cell);
        if (off.length() < 0.01f) return piece;
    }
    return nullptr;
}

} // namespace

TEST(Hoses, BendWithTheirPath) {
    const struct {
        Point cell;
        const char* shape;
        float angle;
    } pieces[] = {{{2, 6}, "Straight", -90},
                  {{4, 6}, "Clockwise", -90},
                  {{4, 5}, "Straight", 180},
                  {{4, 4}, "CounterClockwise", 180},
                  {{6, 3}, "Clockwise", 180}};
    StagedLevel level("mechanics/fire_hose");
    for (const auto& [cell, shape, angle] : pieces) {
        SCOPED_TRACE(cell.ToString());
        const auto piece = pathPieceAt<ShrinkingTilePathView>(level, cell);
        const auto part = piece->transform()->child(shape);
        // A piece has a child for each shape, and a single renderer means that the others are
        // switched off.
        EXPECT_EQ(piece->getAllInChildren<Engine::Renderer>().size(), 1u);
        EXPECT_TRUE(part->object()->isActive());
        // A straight piece needs no properties of its own, while a bent one must have some.
        EXPECT_EQ(piece->getInChildren<Engine::Renderer>()->properties.isEmpty(), part->name() == "Straight");
        // Whole turns do not matter: 180 and -180 are 360 apart, and the remainder is 0.
        EXPECT_NEAR(std::remainder(part->localAngles().z - angle, 360.f), 0, 0.01f);
    }
}

TEST(Hoses, ShineWhileChargedAndAreTakenInFromTheEnd) {
    StagedLevel level("mechanics/fire_hose");
    const auto hose = level.tileAt({1, 6})->GetVisual<ShrinkingTilePathVisuals>();
    const auto materialAt = [&](Point cell) {
        return pathPieceAt<ShrinkingTilePathView>(level, cell)->getInChildren<Engine::Renderer>()->sharedMaterial();
    };
    // The glow is a renderer of its own, so a glowing nozzle has two of them.
    const auto nozzleGlows = [&] { return level.tileAt({5, 3})->getAllInChildren<Engine::Renderer>().size() == 2; };
    for (const int charge : {1, 0, 2}) { // the last one while the glow still fades
        hose->ChargeChanged(charge);
        level.run(0.1f);
    }
    level.run(0.4f);
    EXPECT_EQ(materialAt({3, 6})->number("_Shine"), 1);
    EXPECT_TRUE(nozzleGlows());

    hose->ShrinkingStarted(0.3f);
    level.run(0.15f);
    // Halfway through the 0.3 seconds the last piece is partly folded. It must have a material
    // apart from that of its neighbour, or the whole hose would fold with it.
    EXPECT_NEAR(materialAt({6, 3})->number("_Folding"), 0.55f, 0.1f);
    EXPECT_NE(materialAt({6, 3}), materialAt({6, 4}));
    // The charge is lost while the hose is being taken in: the end must still disappear, and the
    // pieces that remain must lose their shine and their waves.
    hose->ChargeChanged(0);
    level.run(0.8f);
    EXPECT_FALSE(pathPieceAt<ShrinkingTilePathView>(level, {6, 3}));
    EXPECT_EQ(materialAt({3, 6})->number("_Shine"), 0);
    EXPECT_EQ(materialAt({3, 6})->number("_Amplitude"), 0);
    EXPECT_FALSE(nozzleGlows());
}

TEST(Paths, OfLinesFadeHalfByHalfAndComeBackWhole) {
    StagedLevel level("mechanics/fire_hose");
    const auto config = level.tileAt({1, 6})->get<TilePathViewConfig>();
    const auto blueprint = Engine::make("Lines")->add<ShrinkingTilePathView>();
    // The same name serves for the field and for the child, so that the lines can be found again
    // in the copy that the pool makes.
    for (const char* name : {"m_inLine", "m_outLine"}) {
        setField(blueprint, name,
                 Engine::make(name, blueprint->transform())->add<Engine::SpriteRenderer>()->transform());
    }
    const auto piece = Kesmar::SceneObjectPool::New(blueprint->object())->get<ShrinkingTilePathView>();
    const auto in = piece->transform()->child("m_inLine")->get<Engine::SpriteRenderer>();
    const auto out = piece->transform()->child("m_outLine")->get<Engine::SpriteRenderer>();
    // The second life uses the object that the first gave back, so it has to start with both lines
    // opaque and at the same angles.
    for (int life = 0; life < 2; ++life) {
        // The way in lies to the left and the way out upwards, which gives the angles 180 and 90.
        piece->Init(1, {0, 0}, {-1, 0}, {0, 1}, *config);
        EXPECT_NEAR(in->transform()->localAngles().z, 180, 0.01f);
        EXPECT_NEAR(out->transform()->localAngles().z, 90, 0.01f);
        EXPECT_TRUE(out->isActive() && out->colour.a == 1 && in->colour.a == 1);
        piece->StartGlow(0.1f); // it has nothing that could
        piece->DisappearIn(0.3f);
        level.run(0.2f);
        // DisappearIn takes the out line first and leaves the in line whole; DisappearOut then
        // takes the rest.
        EXPECT_EQ(std::pair(in->colour.a, out->colour.a), std::pair(1.f, 0.f));
        piece->DisappearOut(0.3f);
        level.run(1);
        // The pool hands out the same object again, which shows that the piece went back when its
        // second half had faded.
        ASSERT_EQ(Kesmar::SceneObjectPool::New(blueprint->object()), piece->object());
    }
}

// Whatever the neighbourhood, the turned piece is open to just those sides.
TEST(Signs, JoinTheirNeighbours) {
    const Point up(0, 1), down(0, -1), left(-1, 0), right(1, 0), sides[] = {up, down, left, right};
    // The sides to which a piece is open before it is turned.
    const std::map<std::string, std::vector<Point>> openings = {
        {"One", {}},
        {"Cap", {up}},
        {"Straight", {up, down}},
        {"Clockwise", {down, right}},
        {"CounterClockwise", {down, left}},
        {"StraightCrossLeft", {up, down, left}},
        {"StraightCrossRight", {up, down, right}},
        {"Center", {up, down, left, right}},
    };
    StagedLevel level("mechanics/custom_shape");
    const auto head = level.tileAt({3, 5})->GetVisual<AreaTilePathVisuals>();
    // One bit for each side in the order of sides: 5 is 0101 in binary and stands for up and left.
    for (int neighbours = 0; neighbours < 16; ++neighbours) {
        GenericList<Point> shape;
        for (int side = 0; side < 4; ++side) {
            if (neighbours & 1 << side) shape.Add(sides[side]);
        }
        const auto [piece, angle] = head->GetBlueprint({0, 0}, shape);
        // Equal numbers here and the check of each turned side below together mean that the
        // openings and the neighbours are the same set.
        EXPECT_EQ(int(openings.at(piece->name()).size()), shape.Count()) << neighbours;
        for (Point side : openings.at(piece->name())) {
            // One pass is a quarter turn to the left. Adding 360 keeps the number of turns
            // positive: -90 gives 270 / 90 = 3, which takes up over left and down to right, and 0
            // gives four turns, back to the start.
            for (int turns = (int(angle) + 360) / 90; turns > 0; --turns) side = Point(-side.y, side.x);
            EXPECT_TRUE(shape.Contains(side)) << neighbours;
        }
    }
}

TEST(Signs, LightUpAndCountOnceWhenTheyAreComplete) {
    StagedLevel level("mechanics/custom_shape");
    const auto head = level.tileAt({0, 2}), tile = level.tileAt({0, 1});
    const auto lamp = [&](Point cell) { return pathPieceAt<BlockCustomShapeTileView>(level, cell); };
    level.start(tile->CoDamaged(1, {}));
    // The damage has reached this lamp already, so a further hit reports false.
    EXPECT_FALSE(lamp({0, 1})->OnHit());
    level.run(0.6f);
    EXPECT_TRUE(lamp({0, 1})->IsLighted());
    EXPECT_FALSE(lamp({0, 0})->IsLighted());

    // Collected before its head, this tile has to wait: it is still unfinished 0.8 seconds later,
    // and ends once the sign is complete.
    const Running early = level.start(tile->CoCollected());
    level.run(0.5f);
    level.start(head->CoCollected());
    level.run(0.3f);
    EXPECT_TRUE(lamp({0, 0})->IsLighted());
    EXPECT_FALSE(early->IsFinished());
    EXPECT_TRUE(level.board->IsTweeningObjectives());
    // Nothing is counted while the sign is still being completed, and in the end it counts as 1,
    // although two of its tiles were collected.
    EXPECT_EQ(level.counted(ObjectiveType::CustomShapeBlocker), 0);
    level.run(0.8f);
    EXPECT_TRUE(early->IsFinished());
    EXPECT_EQ(level.counted(ObjectiveType::CustomShapeBlocker), 1);

    const auto oneCell = std::make_shared<GroupedTileType>(TileType::CustomShapeBlocker);
    const auto small = level.board->CreateTileView(5000, oneCell, oneCell->type, {}, {7, 7}, {.objectiveValue = 2});
    level.start(small->CoCollected());
    // A sign of a single cell has nothing to wait for, so its value of 2 is added at once: 1 + 2 =
    // 3.
    EXPECT_EQ(level.counted(ObjectiveType::CustomShapeBlocker), 3);
    level.board->DestroyGridObjectView(small->id);

    const Running alone = level.start(level.tileAt({5, 5})->CoCollected()); // its sign stays
    level.run(1.1f);
    EXPECT_TRUE(alone->IsFinished());
    // Here the head is destroyed while the tile waits for it. The wait must end soon after, and
    // the lamp must go as well.
    const Running orphan = level.start(level.tileAt({4, 5})->CoCollected());
    level.board->DestroyGridObjectView(level.tileAt({3, 5})->id);
    level.run(0.2f);
    EXPECT_TRUE(orphan->IsFinished());
    EXPECT_FALSE(lamp({4, 5}));
}

TEST(Paths, CanBeShownWithoutTheBoard) {
    // The level just supplies the tile, its configuration and a copy of the grid; where the pieces
    // go is up to the function passed in.
    StagedLevel level("mechanics/fire_hose");
    const auto view = level.tileAt({1, 6});
    const auto grid = level.engine().GetGridCopy();
    const auto parent = Engine::make("Preview")->transform();
    const auto end = Engine::make("End");
    std::vector<Ref<Engine::SceneObject>> made;
    view->GetVisual<ShrinkingTilePathVisuals>()->CreateEditorVisuals(
        *grid->Get(1, 6)->Tile(), {{2, 6}, {2, 5}}, *view->get<TilePathViewConfig>(), end, parent, made,
        [](Point cell) { return Vector3(float(cell.x * 10), float(cell.y)); });
    ASSERT_EQ(made.size(), 2u);
    // The factor of 10 shows that the given function was used: {2, 6} becomes 20 and 6. The path
    // comes from {1, 6} and goes down to {2, 5}, so that piece is a clockwise bend and the end
    // points down.
    EXPECT_EQ(made[1]->transform()->position(), Vector3(20, 6));
    EXPECT_EQ(made[1]->getInChildren<Engine::Renderer>()->name(), "Clockwise");
    EXPECT_NEAR(end->transform()->localAngles().z, -180, 0.01f);
}
