/*
 * Checks MatchFinder on boards written as text, first with a table of shapes and their expected
 * matches, then with a limited range of rows. Matches are turned into short texts, so that type,
 * cells and order are compared in one go. The last test plays random boards and compares the quick
 * trial of a swap with really making the swap and searching everything. Each trial leaves the
 * board as it was, which the next one depends on.
 */
#include "base/fields.h"
#include "core/board/game_random.h"
#include "core/rules/match_finder.h"
#include "core/text_board.h"

#include <gtest/gtest.h>

using namespace Core::GameShared;

namespace {

// The type and the cells, column and row as one number: "Cross3: 00 01 02 10 20".
std::string Text(const MatchFinder::Match* match) {
    if (!match) return "none";
    // Drops the first five letters of the enum name, so only the shape and its size are left. One
    // digit per coordinate is enough because these boards have fewer than ten columns and rows.
    std::string text(Base::enumName(match->Type()).substr(5));
    text += ":";
    for (const Cell* cell : match->Cells()) text += " " + std::to_string(cell->X()) + std::to_string(cell->Y());
    return text;
}

std::vector<std::string> MatchesOf(MatchFinder& finder) {
    GenericList<std::shared_ptr<const MatchFinder::Match>> matches;
    finder.FindMatches(matches);
    std::vector<std::string> texts;
    for (const auto& match : matches) texts.push_back(Text(match.get()));
    return texts;
}

TEST(MatchFinder, ClassifiesShapes) {
    struct Case {
        const char* name;
        std::vector<std::string> board;
        std::vector<std::string> matches;
    };
    // The last text row is row 0. The cells of the main run come first and those of the branch
    // after them: in "Cross5Stub: 00 10 20 30 40 21" the last cell is the stub above the middle. A
    // stub counts only there; above the second of the five it is left out. The order of the
    // matches is part of the expectation too, such as the square before the line. A tile of every
    // colour can belong to two matches, as 20 does between two reds and two greens.
    const std::vector<Case> cases = {
        {"pairs are nothing", {"RR.GG", "BB.PP"}, {}},
        {"a row", {"RRRGG"}, {"Linear3: 00 10 20"}},
        {"the longest type", {"RRRRRRRR"}, {"Linear7: 00 10 20 30 40 50 60 70"}},
        {"five and three", {"..R..", "..R..", "RRRRR"}, {"Cross5: 00 10 20 30 40 21 22"}},
        {"five and a stub", {"..R..", "RRRRR"}, {"Cross5Stub: 00 10 20 30 40 21"}},
        {"a stub too near the end", {".R...", "RRRRR"}, {"Linear5: 00 10 20 30 40"}},
        {"a stub on four", {".R..", "RRRR"}, {"Linear4: 00 10 20 30"}},
        {"a corner", {"R..", "R..", "RRR"}, {"Cross3: 00 01 02 10 20"}},
        {"seven and three", {"...R...", "...R...", "RRRRRRR"}, {"Cross5: 00 10 20 30 40 50 60 31 32"}},
        {"a square takes a row", {"RR.", "RRR"}, {"Square4: 00 10 01 11 20"}},
        {"a row of four beats the square", {"R.", "R.", "RR", "RR"}, {"Linear4: 00 01 02 03"}},
        {"squares side by side", {"RRR", "RRR"}, {"Square4: 00 10 01 11 21 20"}},
        {"squares before lines", {"GGG..", "...RR", "...RR"}, {"Square4: 30 40 31 41", "Linear3: 02 12 22"}},
        {"two runs of a shape's third run are left",
         {"R......R", "R......R", "R......R", "RRRRRRRR", "R......R", "R......R", "R......R"},
         {"Cross5: 03 13 23 33 43 53 63 73 00 01 02 04 05 06", "Linear3: 70 71 72", "Linear3: 76 75 74"}},
        {"every colour goes with both sides", {"RRMGG"}, {"Linear3: 00 10 20", "Linear3: 20 30 40"}},
        {"every colour alone has none", {"MMM", "MMM"}, {}},
        {"what cannot match parts a row", {"RRxRR", "GG.GG", "BB#BB", "PPpPP"}, {}},
    };
    for (const Case& test : cases) {
        TextBoard board(test.board);
        MatchFinder finder(&board.grid);
        EXPECT_EQ(MatchesOf(finder), test.matches) << test.name;
    }
}

TEST(MatchFinder, LooksOnlyAtTheRowsInRange) {
    TextBoard board({"RG", "RG", "RR", "RR"});
    MatchFinder finder(&board.grid);
    // Both ends of the range belong to it. The column of R is four high, so rows 1 to 3 leave
    // three of it, and rows 1 to 2 leave only a pair, which is no match.
    finder.SetVerticalRange(1, 3);
    EXPECT_EQ(MatchesOf(finder), std::vector<std::string>{"Linear3: 01 02 03"});
    finder.SetVerticalRange(1, 2);
    EXPECT_EQ(MatchesOf(finder), std::vector<std::string>{});
}

// Trials search only where the swap can have made a match, and must find what a search of the whole board finds.
TEST(MatchFinder, TriesSwapsLikeASearchOfTheWholeBoard) {
    // A fixed seed gives the same boards on each run, so a failure can be repeated.
    GameRandom random(5);
    int32_t found = 0;
    for (int32_t round = 0; round < 300; ++round) {
        std::vector<std::string> rows(7, std::string(7, ' '));
        // Each letter is one of fourteen: three chances each for R, G and B, two for P, and one
        // each for M, an empty place and x. So few colours make swaps with a match frequent.
        for (std::string& row : rows)
            for (char& letter : row) letter = "RRRGGGBBBPPM.x"[random.Range(0, 14)];
        TextBoard board(rows);
        MatchFinder finder(&board.grid);
        const MatchBoard& places = finder.PrepareTrials();
        for (int32_t i = 0; i < 49; ++i) {
            const Point from = board.grid.ToPoint(i);
            // Odd places are tried with the neighbour to the right, even ones with the neighbour
            // above, so both directions are covered with one trial per place.
            const Point to = i % 2 ? from + Point(1, 0) : from + Point(0, 1);
            Cell* source = board.grid.Get(from);
            Cell* target = board.grid.Get(to);
            // Skips swaps over the edge, where there is no target cell, and places without a tile
            // to move. The target cell itself may be empty.
            if (!target || !source->Tile()) continue;
            // The trial has to come before the real swap below, because it starts from the board
            // as it stands.
            const auto tried = finder.TrySwap(places.IndexOf(from.x, from.y), places.IndexOf(to.x, to.y), 0);

            TileInstance* moved = source->Tile();
            source->SetTile(target->Tile());
            target->SetTile(moved);
            GenericList<std::shared_ptr<const MatchFinder::Match>> all;
            MatchFinder(&board.grid).FindMatches(all);
            // Swaps the tiles back. The source still holds the target's old tile, so that one has
            // to be returned before the source is overwritten.
            target->SetTile(source->Tile());
            source->SetTile(moved);
            // A trial answers only for the tile that was moved. A match made by the other tile, or
            // one that was on the board already, is therefore passed over here.
            const auto first = all.Find([&](const auto& match) { return match->Tiles().Contains(moved); });
            // The texts are compared because the two searches return separate objects. If neither
            // finds a match, both texts are "none".
            ASSERT_EQ(Text(tried.get()), Text(first.get())) << board.grid.ToString() << from.ToString();
            found += first != nullptr;
        }
    }
    // Makes sure that the comparison was not mostly between "none" and "none".
    EXPECT_GT(found, 1000);
}

} // namespace
