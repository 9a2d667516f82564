/*
 * Tests water on whole boards and the path search on a bare grid. In the water tests a swap makes
 * the turn, after which the layers, the report and the chosen way are read. The search test hands
 * GridPathFinder a CostMap, which tells it what a step costs, which cells are closed and how far
 * off the target is. The finder then gives back the cost and fills a list of cells.
 */
#include "core/mechanics/terrain/grid_path_finder.h"
#include "core/mechanics/terrain/water.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>
#include <sstream>

namespace Core::GameShared {
namespace {

const std::map<char, CompositeGroupedTileType> SourceAndDrain = {{'S', CompositeGroupedTileType(TileType::WaterSource)},
                                                                 {'T', CompositeGroupedTileType(TileType::WaterDrain)}};

// Keeps the matching lines in their order, without their indent. part needs a character other than
// a space, or a blank line could match, and substr would throw on npos.
std::string LinesWith(const std::string& text, const std::string& part) {
    std::istringstream lines(text);
    std::string found;
    for (std::string line; std::getline(lines, line);) {
        if (line.find(part) != std::string::npos) found += line.substr(line.find_first_not_of(' ')) + "\n";
    }
    return found;
}

TEST(Water, FloodsAtOnceAllThatTheClearedMudHeldBack) {
    TestLevel level(
        {.tiles = {"#RGR#", //
                   "SGRGT"},
         .layers = {".....", //
                    ".mmm."},
         .tileLetters = SourceAndDrain,
         .change = [](TestLevel& test) { test.level.objectives = {{.type = ObjectiveType::Water, .target = 1}}; }});
    EXPECT_EQ(level.Layers(), Rows({".....", //
                                    "wmmm."}));
    // Lines up three G on the mud and three R above it, so both rows open in the same turn.
    level.Swap({2, 0}, {2, 1});
    EXPECT_EQ(level.Layers(), Rows({".www.", //
                                    "wwwww"}));
    // The last number counts the steps from the source: (1, 0) has 1 and the drain at (4, 0) has
    // 4. The space after WaterSpread keeps longer names out.
    EXPECT_EQ(LinesWith(level.Report(), "WaterSpread "), Rows({
                                                             "WaterSpread (0, 0) (1, 0) 1",
                                                             "WaterSpread (1, 0) (2, 0) 2",
                                                             "WaterSpread (1, 0) (1, 1) 2",
                                                             "WaterSpread (1, 0) (2, 1) 2", // round an open corner
                                                             "WaterSpread (2, 0) (3, 0) 3",
                                                             "WaterSpread (2, 1) (3, 1) 3",
                                                             "WaterSpread (3, 0) (4, 0) 4",
                                                         }));
    EXPECT_TRUE(level.Engine().IsLevelCompleted());
}

TEST(Water, PrefersTheWayWithTheLeastMud) {
    TestLevel level({.tiles = {"xGPGx", //
                               "S###T", //
                               "GPGPG", //
                               "#BRB#", //
                               "#RBR#"},
                     .layers = {".MMM.", //
                                ".....", //
                                ".mmm.", //
                                ".....", //
                                "....."},
                     .tileLetters = SourceAndDrain});
    // The ways above and below ### are equally long, so it is the mud on them that decides.
    level.Swap({2, 0}, {2, 1});
    const auto isOnWay = [&](int32_t x, int32_t y) {
        return level.Board().WaterControl().IsOnOptimalPath(*level.Board().Grid().Get(x, y));
    };
    EXPECT_TRUE(isOnWay(2, 2));
    EXPECT_FALSE(isOnWay(2, 4));
}

// The digits of a map are what a step onto the cell costs; no way leads over '#'.
class CostMap : public GridPathFinder::IHeuristic {
public:
    explicit CostMap(const std::vector<std::string>& rows) : m_rows(rows) {}

    void SetTarget(const Cell& target) override { m_target = target.Position(); }
    // This does not overrate the rest of the way as long as a step goes to a side neighbour and
    // costs at least 1.
    int32_t GetScoreEstimate(const Cell& cell) const override {
        return Point::ManhattanDistance(cell.Position(), m_target);
    }
    // The price depends on the cell that is entered, so the start costs nothing.
    int32_t GetStepScore(const Cell&, const Cell& to) const override { return At(to) - '0'; }
    bool IsValid(const Cell& cell) const override { return At(cell) != '#'; }

private:
    char At(const Cell& cell) const { return m_rows[m_rows.size() - 1 - cell.Y()][cell.X()]; }

    std::vector<std::string> m_rows;
    Point m_target;
};

TEST(GridPathFinder, FindsTheCheapestWay) {
    // Declared first and so destroyed last, after the grid that refers to its cells.
    LevelHeap heap;
    Grid grid(4, 3);
    for (int32_t i = 0; i < 12; ++i) grid.Set(grid.ToPoint(i), heap.Make<Cell>(grid.ToPoint(i), true, false, false));
    // One finder serves all the cases, so a search must leave nothing behind that changes the
    // next.
    GridPathFinder finder(grid);

    struct Case {
        std::vector<std::string> costs;
        int32_t maximum;
        int32_t cost;
        std::string path;
    };
    // A maximum of 0 sets no limit. In the first case the direct way costs 9 + 1 + 1 = 11 and the
    // detour seven steps of 1. In the last, two steps of -1 and one of 1 would add up to -1; the
    // cost of 1 shows that a negative step counts as 0. Where no way is found, the cost is -1 and
    // the list stays empty.
    for (const Case& c : {
             Case{{"1111", "1991", "1911"}, 0, 7, "0 4 8 9 10 11 7 3 "},
             Case{{"9999", "9999", "1111"}, 0, 3, "0 1 2 3 "},
             Case{{"1111", "1##1", "1#11"}, 7, 7, "0 4 8 9 10 11 7 3 "},
             Case{{"1111", "1##1", "1#11"}, 6, -1, ""}, // it never leaves the last cell but one
             Case{{"1#11", "1##1", "1#11"}, 0, -1, ""},
             Case{{"9999", "9999", "1//1"}, 0, 1, "0 1 2 3 "}, // '/' is one below '0'
         }) {
        CostMap costs(c.costs);
        GenericList<Cell*> cells;
        EXPECT_EQ(finder.FindPath(grid.Get(0, 0), grid.Get(3, 0), costs, &cells, c.maximum), c.cost);
        std::string path;
        // The index is x + 4 * y, so 11 is (3, 2).
        for (const Cell* cell : cells) path += std::to_string(grid.ToIndex(cell->X(), cell->Y())) + " ";
        EXPECT_EQ(path, c.path);
    }
}

} // namespace
} // namespace Core::GameShared
