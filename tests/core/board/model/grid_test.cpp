/*
 * Checks the grid as a geometric structure and the questions the game asks of it: looking up
 * cells, flooding, tracing lines, finding breakable neighbours and objective cells, walls between
 * cells, and copying. Purely geometric tests use a TextBoard without an engine; those that need
 * rules or an engine use a TestLevel. Cell lists are compared as text, so the order of the cells
 * is checked as well as their choice.
 */
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/enum_text.h"
#include "core/support/test_level.h"
#include "core/support/text_board.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// "xy xy xy"
std::string Text(const GenericList<Cell*>& cells) {
    // One digit for each coordinate, so it is clear only on boards of at most ten by ten.
    std::string text;
    for (const Cell* cell : cells) {
        text += (text.empty() ? "" : " ") + std::to_string(cell->X()) + std::to_string(cell->Y());
    }
    return text;
}

// Accepts everything, so what stops a flood is the edge, a hole or a cell already visited.
struct AnyCell final : IFilter<Cell*> {
    bool Filter(Cell*) const override { return true; }
};

TEST(Grid, CellsAreFoundByPlaceAndIndexAndNowhereElse) {
    TextBoard board({"#R", //
                     ".B"});
    const Grid& grid = board.grid;
    // An empty cell prints as "-" here, while the input writes it as ".".
    EXPECT_EQ(grid.ToString(), "#R\n-B\n");
    EXPECT_EQ(grid.Get(3), grid.Get(1, 1));
    EXPECT_EQ(grid.ToPoint(2), Point(0, 1));
    // x needs its own check: in a grid two wide, (2, 0) would work out as index 2, which is the
    // cell (0, 1).
    for (const Point& outside : {Point(-1, 0), Point(2, 0), Point(0, 2)}) EXPECT_EQ(grid.Get(outside), nullptr);
    EXPECT_EQ(grid.Get(4), nullptr);
    EXPECT_THROW(board.grid.Set(2, 0, nullptr), Exception);
    EXPECT_THROW(Grid(0, 3), Exception);
}

TEST(Grid, AFloodGoesDownLeftUpAndRight) {
    // The flood follows one path as deep as it can: from 11 down to 10, left to 00, then up the
    // left side, across the top and down the right.
    EXPECT_EQ(Text(TextBoard({"...", "...", "..."}).grid.GetFloodFillArea({1, 1}, AnyCell())),
              "11 10 00 01 02 12 22 21 20");
    // The holes at (1, 1) and (1, 2) are left out although the filter accepts them, and the flood
    // goes round through the bottom row.
    EXPECT_EQ(Text(TextBoard({".#.", ".#.", "..."}).grid.GetFloodFillArea({0, 2}, AnyCell())), "02 01 00 10 20 21 22");
}

TEST(Grid, ALineTouchesEveryCellItPasses) {
    // A true diagonal passes exactly through corners, and the overlapping variant includes both
    // cells beside each corner, such as 01 and 10. The plain variant takes one cell for each step
    // along the longer axis. Both start at the given end, so a line from right to left lists its
    // cells in that direction.
    const struct {
        Point from;
        Point to;
        const char* overlapped;
        const char* plain;
    } cases[] = {
        {{0, 0}, {3, 3}, "00 01 10 11 12 21 22 23 32 33", "00 11 22 33"},
        {{0, 0}, {2, 1}, "00 10 11 21", "00 10 21"},
        {{3, 0}, {0, 0}, "30 20 10 00", "30 20 10 00"},
        {{1, 3}, {1, 3}, "13", "13"},
        {{2, 0}, {5, 0}, "20 30", "20 30"}, // the rest lies outside
    };
    const TextBoard board({"....", "....", "....", "...."});
    for (const auto& line : cases) {
        GenericList<Cell*> overlapped;
        board.grid.GetCellsOverlappedByLine(line.from.x, line.from.y, line.to.x, line.to.y, overlapped);
        EXPECT_EQ(Text(overlapped), line.overlapped);
        GenericList<Cell*> plain;
        board.grid.GetBresenhamLine(line.from.x, line.from.y, line.to.x, line.to.y, plain);
        EXPECT_EQ(Text(plain), line.plain);
    }
}

TEST(Grid, ALargeObjectBesideAMatchIsHitOnce) {
    const TestLevel level({.tiles = {"DD", //
                                     "RG", "Rx"},
                           .tileLetters = {{'D', CompositeGroupedTileType(TileType::DonutBox)}}});
    const Grid& grid = level.Board().Grid();
    for (const bool once : {true, false}) {
        GenericList<TileInstance*> neighbors;
        // Lives across both calls, which is how the second matched cell learns that the box above
        // it was already hit. Without it the box is found from (0, 1) and again from (1, 1).
        GenericList<TileInstance*> hitTiles;
        for (const Point& matched : {Point(0, 1), Point(1, 1)}) {
            grid.FindBreakableNeighbors(*grid.Get(matched), neighbors, MatchGroup::Red, false, 0, 2,
                                        once ? &hitTiles : nullptr);
        }
        EXPECT_EQ(neighbors.Count(), once ? 2 : 3); // with the block
    }
}

TEST(Grid, FindsWhatObjectivesWant) {
    // Cells come in index order, bottom row first, so Dust at (0, 1) and (1, 0) reads "10 01". A
    // thread wall on the left edge of (2, 0) counts for the cells on both of its sides.
    const struct {
        ObjectiveType objective;
        std::vector<std::string> tiles;
        std::vector<std::string> layers;
        const char* cells;
    } cases[] = {
        {ObjectiveType::Red, {"GR", "RB"}, {}, "00 11"},
        {ObjectiveType::Chain, {"GR", "RC"}, {}, "10"},
        {ObjectiveType::Dust, {"GR", "RB"}, {"d.", ".D"}, "10 01"},
        // Something hidden counts only while something else lies with it.
        {ObjectiveType::Reveal, {"GR", "RB"}, {"r.", ".."}, ""},
        {ObjectiveType::Reveal, {"GR", "RB"}, {"h.", ".."}, "01"},
        // Carpet wants the open cells that it does not lie in yet.
        {ObjectiveType::Carpet, {"GR", "RB"}, {"c.", "d."}, "10 11"},
        // Where nothing can take it, all that can be opened.
        {ObjectiveType::Carpet, {"GR", "RB"}, {"cd", "dd"}, "00 10 11"},
        {ObjectiveType::ThreadWall, {"GRB"}, {"..l"}, "10 20"},
    };
    for (const auto& example : cases) {
        const TestLevel level({.tiles = example.tiles,
                               .layers = example.layers,
                               .tileLetters = {{'C', CompositeGroupedTileType(TileType::Chain)}},
                               .layerLetters = {{'r', {LayerType::Reveal1x2}},
                                                {'h', {LayerType::Reveal1x2, LayerType::Dust}},
                                                {'l', {LayerType::ThreadWallVtLeft}}}});
        GenericList<Cell*> cells;
        level.Board().Grid().FindCellsWithObjectives({{example.objective, 5}}, {}, cells);
        EXPECT_EQ(Text(cells), example.cells) << EnumText(example.objective);
    }
}

TEST(Cell, ALayerRefusesInputFromTheSidesItNames) {
    LevelHeap heap;
    TextBoard board({"...", "...", "..."});
    Cell& cell = *board.grid.Get(1, 1);
    LayerObjectConfig config;
    // The wall lies in the middle cell alone and names its upper side.
    config.preventsTileInput.up = true;
    auto* layer = heap.Make<LayerInstance>();
    layer->SetLayer(nullptr, heap.Make<Layer>(LayerType::ThreadWallHzBottom, config));
    layer->SetId(1);
    layer->MoveTo(&cell);

    EXPECT_FALSE(cell.LayerAllowsTileInputFrom(*board.grid.Get(1, 2)));
    // The same wall also stops the opposite direction, from the middle into the cell above,
    // although that cell has no layer.
    EXPECT_FALSE(board.grid.Get(1, 2)->LayerAllowsTileInputFrom(cell));
    // The other three sides stay open, and so does the cell towards itself, which is no direction
    // at all.
    for (const Point& from : {Point(1, 0), Point(0, 1), Point(2, 1), Point(1, 1)}) {
        EXPECT_TRUE(cell.LayerAllowsTileInputFrom(*board.grid.Get(from))) << from.ToString();
    }
}

TEST(Cell, ACopyOfTheBoardLeavesTheGameAlone) {
    const TestLevel level({.tiles = {"R*", //
                                     "!B"},
                           .layers = {"d.", ".."}});
    const int32_t random = level.Engine().Random().GetSeed();
    const std::unique_ptr<Grid> copy = level.Engine().GetGridCopy();
    // Making the copy must not draw a random number, or looking ahead would change what the real
    // game does next.
    EXPECT_EQ(level.Engine().Random().GetSeed(), random);
    EXPECT_EQ(ShadowBoard::TextOf(*copy), ShadowBoard::TextOf(level.Board().Grid()));

    const TileInstance* bomb = copy->Get(1, 1)->Tile();
    EXPECT_NE(bomb, level.Tile({1, 1}));
    // The copied tile points to its cell in the copy, so moving it there cannot touch the real
    // board.
    EXPECT_EQ(bomb->Cell(), copy->Get(1, 1));
    EXPECT_TRUE(bomb->IsBooster());
    // Copied tiles carry no components, so being a booster or rescuable has to be known without
    // them.
    EXPECT_TRUE(bomb->Components().IsEmpty());
    EXPECT_TRUE(copy->Get(0, 0)->Tile()->IsRescuable());
}

} // namespace
} // namespace Core::GameShared
