/*
 * Checks how boards come into play: the events reported while a level loads, moving on to the next
 * board, spawner groups, areas that appear later, and a board taller than its window. The tests
 * with several boards use a TestLevel as the source of rules, session and level data; Load builds
 * a second engine from these with a Recorder, and TilesOfBoard cuts one board out of the recorded
 * text. The other tests work on the TestLevel itself. Rows of letters have the top row first, but
 * y counts up from the bottom, so index y * width + x begins at the bottom left.
 */
#include "core/board/model/cell.h"
#include "core/board/model/tile_instance.h"
#include "core/support/game_rules.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>
#include <sstream>

namespace Core::GameShared {
namespace {

const std::map<char, CompositeGroupedTileType> RandomTile = {
    {'?', CompositeGroupedTileType(TileType::MatchableRandom)}};

// TestLevel leaves the loading out of its report.
std::unique_ptr<Gamelogic> Load(const TestLevel& level, Recorder& report) {
    return Gamelogic::Create(level.rules, GameEconomy(), GameRules().luckConfigs[0], nullptr, level.session,
                             level.level, &report, &report);
}

// The new tiles of one board, without their ids.
std::string TilesOfBoard(const std::string& report, const std::string& gridChanged) {
    // Starting one character after the match turns the heading into "ridChanged ...", so the loop
    // does not take it for the heading of the next board and stop at once. If the heading is
    // absent, npos + 1 is 0 and reading starts at the top of the report.
    std::istringstream lines(report.substr(report.find(gridChanged) + 1));
    std::string tiles;
    for (std::string line; std::getline(lines, line) && line.find("GridChanged") == std::string::npos;) {
        // Cutting at the bracket removes the id: "  TileCreated 2 (0, 0) MatchableGreen Green"
        // becomes "(0, 0) MatchableGreen Green". Ids go on counting from board to board, so with
        // them even equal boards would differ.
        if (line.find("TileCreated") != std::string::npos) tiles += line.substr(line.find('(')) + "\n";
    }
    return tiles;
}

// Appends a copy of the first board. Board numbers count from 1 and the list from 0, so the second
// board has number 2 at position 1.
void AddBoard(TestLevel& setup) {
    SubGrid board = setup.level.subGrids[0];
    board.number = setup.level.subGrids.Count() + 1;
    setup.level.subGrids.Add(board);
}

TEST(BoardLoading, ShowsEveryBoardAndEndsOnTheFirst) {
    const TestLevel level({.tiles = {"RG"}, .layers = {"d."}, .change = [](TestLevel& setup) {
                               AddBoard(setup);
                               // Exchanges the two tiles so that the report tells the boards
                               // apart. The first board keeps its own grid and still has red on
                               // the left.
                               setup.level.subGrids[1].grid->tiles = {1, 0};
                           }});
    Recorder report;
    const auto engine = Load(level, report);
    // Board 2 comes first, marked true, and board 1 ends the loading, marked false. Creation runs
    // cells, belts, layers, tiles; clearing goes cell by cell, which gives 2 and 1 at (0, 0) and
    // then 3. Ids 4 to 6 show that the second board reuses none.
    EXPECT_EQ(report.Take(), "Consumed Moves 0 0\n"
                             "Gained Moves 20 20\n"
                             "LevelStarted\n"
                             "GridChanged 2 true\n"
                             "  CellCreated (0, 0) true false -1\n"
                             "  CellCreated (1, 0) true false -1\n"
                             "  ConveyorBeltsCreated []\n"
                             "  LayerCreated 1 (0, 0) Dust\n"
                             "  TileCreated 2 (0, 0) MatchableGreen Green\n"
                             "  TileCreated 3 (1, 0) MatchableRed Red\n"
                             "GridChanged 1 false\n"
                             "  GridObjectDisposed 2\n"
                             "  GridObjectDisposed 1\n"
                             "  GridObjectDisposed 3\n"
                             "  CellCreated (0, 0) true false -1\n"
                             "  CellCreated (1, 0) true false -1\n"
                             "  ConveyorBeltsCreated []\n"
                             "  LayerCreated 4 (0, 0) Dust\n"
                             "  TileCreated 5 (0, 0) MatchableRed Red\n"
                             "  TileCreated 6 (1, 0) MatchableGreen Green\n"
                             "GroupActions\n");
}

TEST(BoardLoading, PlayReachesTheBoardsThatWereShown) {
    const TestLevel level({.tiles = {"????", "????", "????", "????"}, .tileLetters = RandomTile, .change = AddBoard});
    Recorder report;
    auto engine = Load(level, report);
    // Has to be read before LoadNextGrid, as this is the board shown during loading (true). In
    // play the same board is reported with false.
    const std::string shown = TilesOfBoard(report.Take(), "GridChanged 2 true");
    engine->GridControl().LoadNextGrid();
    EXPECT_EQ(TilesOfBoard(report.Take(), "GridChanged 2 false"), shown);
}

TEST(BoardLoading, EveryLoopBringsNewBoards) {
    const TestLevel level(
        {.tiles = {"????", "????", "????", "????"}, .tileLetters = RandomTile, .change = [](TestLevel& setup) {
             AddBoard(setup);
             // After board 2 the level returns to board 1, so it takes two loads to see board 1
             // again.
             setup.level.loopToGrid = 1;
         }});
    Recorder report;
    auto engine = Load(level, report);
    const std::string first = TilesOfBoard(report.Take(), "GridChanged 1 false");
    engine->GridControl().LoadNextGrid();
    engine->GridControl().LoadNextGrid();
    // Relies on Take having emptied the recorder; otherwise the search would find board 1 of the
    // first loading again.
    EXPECT_NE(TilesOfBoard(report.Take(), "GridChanged 1 false"), first);
}

// Spawner groups of the cells, `.` for none. S is a source with group 1, T stops falls, the columns have group 0.
TEST(BoardLoading, SpawnersFeedTheCellsBelowThem) {
    const TestLevel level({.tiles = {"#RSR", //
                                     "RR#T", "RRRR"},
                           .refill = "R",
                           .tileLetters = {{'S', CompositeGroupedTileType(TileType::CascadeSource, 1)},
                                           {'T', CompositeGroupedTileType(TileType::EmptyCascadeBlocker)}},
                           .change = [](TestLevel& setup) { setup.level.spawnerGroups->Add({}); }});
    std::string groups;
    for (int32_t y = 2; y >= 0; --y) {
        for (int32_t x = 0; x < 4; ++x) {
            const int32_t group = level.Board().Grid().Get(x, y)->SpawnerGroup();
            groups += group < 0 ? "." : std::to_string(group);
        }
        groups += "\n";
    }
    // Under the hole in the corner, (0, 1) starts a fresh fall with group 0. Below S, group 1
    // reaches the hole at (2, 1) and the open cell (2, 0). T cuts off (3, 0), which gets no group.
    EXPECT_EQ(groups, Rows({".0.0", //
                            "0.1.", "..1."}));
}

TEST(BoardLoading, AHiddenAreaAppearsOnceItsObjectiveIsMet) {
    TestLevel level({.tiles = {"GPRG", //
                               "RRGP", "BVBV"},
                     .layers = {"....", "....", "ddee"},
                     .layerLetters = {{'e', {LayerType::Detector}}}, // lies there also while the cell is hidden
                     .change = [](TestLevel& setup) {
                         // Indices 0 to 3 are the whole bottom row. They are listed backwards,
                         // which the check of the report at the end depends on.
                         setup.level.subGrids[0].expansionAreas.Add(
                             {.area = {3, 2, 1, 0}, .objectives = {{.type = ObjectiveType::Red, .target = 3}}});
                     }});
    EXPECT_EQ(level.Tiles(), Rows({"GPRG", "RRGP", "####"}));
    // The hidden row counts as cells below although it still shows as holes.
    EXPECT_TRUE(level.Board().HasCellBelow(*level.Board().Grid().Get(0, 1)));

    // The red from (2, 2) completes three reds in the middle row and meets the target. Nothing
    // refills, so the columns drop by one and leave gaps at the top.
    level.Swap({2, 2}, {2, 1});
    EXPECT_EQ(level.Tiles(), Rows({"...G", "GPGP", "BVBV"}));
    EXPECT_EQ(level.Layers(), Rows({"....", "....", "ddee"}));
    // Cells appear in the order of the area's list, so (0, 0) is the last one before the disposal,
    // which names the indices in ascending order.
    const std::string cellAndArea = "CellCreated (0, 0) true false -1\n    ExpansionAreaDisposed [0 1 2 3]\n";
    EXPECT_NE(level.Report().find(cellAndArea), std::string::npos);
}

// A tall board shows its top rows first and slides down in equal steps.
TEST(BoardLoading, ATallBoardSlidesToItsBottom) {
    std::vector<std::string> rows;
    for (int32_t i = 0; i < 9; ++i) rows.insert(rows.end(), {"RG", "GR"});
    TestLevel level({.tiles = rows, .change = [](TestLevel& setup) {
                         setup.level.visibleHeight = 9;
                         setup.level.slideSteps = 3;
                     }});
    EXPECT_EQ(level.Board().SlideOffset(), 9);
    // The distances 4 and 5 add up to the 9 rows below the window; the last flag is true for the
    // slide that arrives at the bottom.
    for (const char* report : {"GridSlide 4 false false", "GridSlide 5 false true"}) {
        level.Board().Slide();
        EXPECT_NE(level.Report().find(report), std::string::npos) << report;
    }
    EXPECT_EQ(level.Board().VisibleGridMaxY(), 8);
    level.Board().Slide();
    EXPECT_EQ(level.Report(), "");
}

TEST(BoardLoading, TheWindowStaysWhenAnAreaAppears) {
    TestLevel level({.tiles = {"kPRG", "RRGP", "BVBV", "GPGP", "BVBV", "GPGP"},
                     .tileLetters = {{'k', CompositeGroupedTileType(TileType::CaseFile)}}, // wanted, so nothing slides
                     .change = [](TestLevel& setup) {
                         setup.level.visibleHeight = 3;
                         setup.level.slideSteps = 2;
                         // Indices 12 and 13 are (0, 3) and (1, 3), inside the window of rows 3 to
                         // 5. The swap below puts the third red into row 4 and opens them.
                         setup.level.subGrids[0].expansionAreas.Add(
                             {.area = {12, 13}, .objectives = {{.type = ObjectiveType::Red, .target = 3}}});
                     }});
    level.Swap({2, 5}, {2, 4});
    EXPECT_EQ(level.Tile({0, 3})->Type(), TileType::MatchableBlue);
    // Still 6 rows less a window of 3, as before the area appeared.
    EXPECT_EQ(level.Board().SlideOffset(), 3);
    EXPECT_EQ(level.Board().VisibleGridMinY(), 3);
}

} // namespace
} // namespace Core::GameShared
