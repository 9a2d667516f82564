/*
 * Checks what happens when two boosters are swapped, with the rules for combinations on and off.
 * Each case builds a fresh board, makes one swap and reads the outcome from the text report, so
 * the tests depend on the wording of its lines. The result is one short text: the name of the
 * combination, then the symbols of the boosters that fired.
 */
#include "core/test_level.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// The combination that a swap of two boosters reports, and which of the two fire.
std::string Combine(char moved, char other, bool useBoosterCombos) {
    // Four tiles stand before the pair, which puts it at columns 4 and 5 of row 3, the cells
    // swapped below.
    const std::string row = std::string("GPBG") + moved + other + "GPB";
    TestLevel level({.tiles = {"PGVPBVPGV", "GPBVPGBPG", "PGVPBVPGV", row, "PGVPBVPGV", "GPBVPGBPG", "PGVPBVPGV"},
                     .change = [&](TestLevel& setup) { setup.rules.useBoosterCombos = useBoosterCombos; }});
    // The ids are read before the swap, while both boosters are still in their places. The closing
    // space keeps id 1 from matching 12.
    const std::string movedStep = "BoosterStep " + std::to_string(level.Tile({4, 3})->Id()) + " ";
    const std::string otherStep = "BoosterStep " + std::to_string(level.Tile({5, 3})->Id()) + " ";
    level.Swap({4, 3}, {5, 3});

    const std::string report = level.Report();
    // The report has this line even where nothing combines; it then ends with None. Only the last
    // word of the line is kept.
    const size_t combined = report.find("BoostersCombined");
    const std::string line = report.substr(combined, report.find('\n', combined) - combined);
    std::string fired;
    if (report.find(movedStep) != std::string::npos) fired += moved;
    if (report.find(otherStep) != std::string::npos) fired += other;
    // Sorted by character code, the text no longer depends on which booster was moved: '*' comes
    // before '-' either way.
    std::sort(fired.begin(), fired.end());
    return line.substr(line.rfind(' ') + 1) + " " + fired;
}

TEST(BoosterPairs, CombineAlikeInBothDirections) {
    struct Pair {
        char first;
        char second;
        const char* combined;
        const char* apart; // where the rules know no combinations
    };
    const std::vector<Pair> pairs = {
        {'-', '*', "LineClearBomb -", "None *-"},
        {'*', '*', "BombDouble *", "None **"},
        {'@', '-', "LightningLineClear @", "None -@"},
        {'@', '*', "LightningBomb @", "None *@"},
        {'@', '%', "LightningButterfly @", "None %@"},
        {'@', '+', "None +@", "None +@"},
        {'@', '@', "LightningDouble @", "None @@"},
        {'&', '@', "LightningDouble &", "None &@"},
        {'&', '-', "LightningLineClear &", "None &-"},
        {'&', '*', "LightningBomb &", "None &*"},
        {'&', '%', "LightningButterfly %&", "None %&"},
        {'&', '+', "None &+", "None &+"},
        {'&', '&', "None &", "None &&"},
        {'%', '-', "ButterflyLineClear %", "None %-"},
        {'%', '*', "ButterflyBomb %", "None %*"},
        {'%', '+', "None %+", "None %+"},
        {'%', '%', "ButterflyDouble %", "None %%"},
        {'+', '-', "None +", "None +-"},
        {'+', '*', "None +", "None *+"},
        {'+', '+', "None ++", "None ++"},
    };
    for (const Pair& pair : pairs) {
        SCOPED_TRACE(std::string(1, pair.first) + pair.second);
        EXPECT_EQ(Combine(pair.first, pair.second, true), pair.combined);
        // Swapping the roles must change nothing, so one entry in the table covers both
        // directions.
        EXPECT_EQ(Combine(pair.second, pair.first, true), pair.combined);
        EXPECT_EQ(Combine(pair.first, pair.second, false), pair.apart);
        EXPECT_EQ(Combine(pair.second, pair.first, false), pair.apart);
    }
}

// Lines are the exception to that symmetry: only the moved one fires, and the setting makes no
// difference.
TEST(BoosterPairs, OfTwoLinesTheMovedOneClearsBothWays) {
    for (const bool useBoosterCombos : {true, false}) {
        EXPECT_EQ(Combine('-', '|', useBoosterCombos), "LineClearDouble -");
        EXPECT_EQ(Combine('|', '-', useBoosterCombos), "LineClearDouble |");
    }
}

} // namespace
} // namespace Core::GameShared
