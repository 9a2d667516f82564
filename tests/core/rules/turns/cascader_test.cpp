/*
 * Lets tiles fall on small boards and checks both where they end and how many steps that takes.
 * Each Fall in the table becomes one test: its board is built as a TestLevel, RunCascader runs it
 * to the end, and the steps are counted as lines in the level's report. Boards are drawn with the
 * top row first.
 */
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// The search goes on one character after each find, so overlapping finds count: "aa" is twice in
// "aaa".
int32_t Count(const std::string& text, const std::string& word) {
    int32_t count = 0;
    for (size_t at = text.find(word); at != std::string::npos; at = text.find(word, at + 1)) ++count;
    return count;
}

// The name is also used as the name of the test, so it must be unique and made of letters, digits
// and underscores.
struct Fall {
    const char* name;
    std::vector<std::string> before;
    std::vector<std::string> after;
    int32_t steps;
    // The letters of new tiles in the order they come in: "RGB" fills an empty column with R at
    // the bottom. If left out, cells at the top stay empty.
    std::string refill = {};
};

// GoogleTest finds this by the type's namespace; without it a failure would print the bytes of the
// struct.
void PrintTo(const Fall& value, std::ostream* out) { *out << value.name; }

class CascaderFall : public testing::TestWithParam<Fall> {};

// More letters: T stops every fall, S is where new tiles come in, and i neither falls nor stops others.
TEST_P(CascaderFall, EndsInPlace) {
    const Fall& fall = GetParam();
    TestLevel level({.tiles = fall.before,
                     .refill = fall.refill,
                     .tileLetters = {{'T', CompositeGroupedTileType(TileType::EmptyCascadeBlocker)},
                                     {'S', CompositeGroupedTileType(TileType::CascadeSource, 0)},
                                     {'i', CompositeGroupedTileType(TileType::Camera)}},
                     .change = [](TestLevel& setup) {
                         // Two separate flags: without canCascade the tile stays, and without
                         // blocksCascade others pass it, as R does in one step from row 2 to row
                         // 0.
                         for (TileObjectConfig& tile : setup.rules.tiles)
                             if (tile.type == TileType::Camera) tile.blocksCascade = tile.canCascade = false;
                     }});
    level.Board().RunCascader();
    std::vector<std::string> after = fall.after;
    for (std::string& row : after)
        for (char& letter : row)
            if (letter == 'T' || letter == 'S') letter = '#'; // no cell
    EXPECT_EQ(level.Tiles(), Rows(after));
    // Two ways of falling can end in the same place, so the number of steps is checked too.
    EXPECT_EQ(Count(level.Report(), "CascadeStep"), fall.steps);
}

// In HigherBeforeLower both the R in row 1 and the G in row 2 could reach the gap in column 1. G
// goes first: it slides to (1, 1) in step one and drops to (1, 0) in step two, while R stays.
INSTANTIATE_TEST_SUITE_P(
    , CascaderFall,
    testing::Values(Fall{"OneRowAStep", {"R", "G", ".", "."}, {".", ".", "R", "G"}, 2},
                    Fall{"NewTilesFollowOneAnother", {".", ".", "."}, {"B", "G", "R"}, 3, "RGB"},
                    Fall{"AcrossAGapAtOnce", {"R", "#", "#", "."}, {".", "#", "#", "R"}, 1},
                    Fall{"RescueItemsStayAboveAGap", {"!", "#", "."}, {"!", "#", "."}, 0},
                    Fall{"BlocksStay", {"R", "x", "."}, {"R", "x", "."}, 0},
                    Fall{"LeftBeforeRight", {"RxG", "B.V"}, {".xG", "BRV"}, 1},
                    Fall{"HigherBeforeLower", {".xG", "R.V", "B.P"}, {".x.", "R.V", "BGP"}, 2},
                    Fall{"OneSlideAStepIntoAStretch", {"RxG", "B.V", "P.O"}, {".x.", "BGV", "PRO"}, 2},
                    Fall{"ASlideWaitsForTheFallBesideIt", {"Rx", "G.", "..", "P."}, {".x", "..", "G.", "PR"}, 3},
                    Fall{"UnderAStopperOnlySlides", {"RT", "G.", "B."}, {".T", "G.", "BR"}, 2},
                    Fall{"PastATileThatStays", {"i", "R", "i", "."}, {"i", ".", "i", "R"}, 1},
                    Fall{"FromASourceInTheMiddle", {"x", "S", ".", "."}, {"x", "S", "G", "R"}, 2, "RG"},
                    Fall{"ATileWithoutTypeIsReplaced", {"."}, {"R"}, 2, "#R"}),
    [](const auto& info) { return info.param.name; });

} // namespace
} // namespace Core::GameShared
