/*
 * Checks how matches are found on small boards drawn as text, how the moves that would make them
 * are listed, and which move is given as a hint. Boards are drawn with the top row first, so row 0
 * is the last string. A test builds a TextBoard, puts a MatchFinder on its grid and, for moves, a
 * MoveFinder or MoveSuggestionFinder on both. Results are turned into short strings, so the
 * expected order counts too, except for hints, which are gathered in a set.
 */
#include "base/fields.h"
#include "core/board/runtime/game_random.h"
#include "core/rules/matching/match_finder.h"
#include "core/rules/matching/move_suggestion_finder.h"
#include "core/support/text_board.h"
#include "support/allocations.h"

#include <gtest/gtest.h>
#include <set>

using namespace Core::GameShared;

namespace {

// The type and the cells, column and row as one number: "Cross3: 00 01 02 10 20".
std::string Text(const MatchFinder::Match* match) {
    if (!match) return "none";
    // The enum names begin with "Match", and these five letters are dropped: MatchLinear4 becomes
    // Linear4.
    std::string text(Base::enumName(match->Type()).substr(5));
    text += ":";
    // Column and row are joined without a separator, which is clear only while both are below 10.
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
    // The order of the cells is part of what is expected. A run longer than five still counts as
    // five in a cross: seven and three give Cross5. In the board of 8 by 7, row 3 takes column 0
    // into its Cross5, and since 73 is then used up, column 7 falls apart into 70 71 72 and 76 75
    // 74. Only M may be in two matches, as cell 20 is in RRMGG.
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
    // Both ends belong to the range: 1 to 3 leaves three of the four R in column 0, and 1 to 2
    // leaves two, too few for a match.
    finder.SetVerticalRange(1, 3);
    EXPECT_EQ(MatchesOf(finder), std::vector<std::string>{"Linear3: 01 02 03"});
    finder.SetVerticalRange(1, 2);
    EXPECT_EQ(MatchesOf(finder), std::vector<std::string>{});
}

// Trials search only where the swap can have made a match, and must find what a search of the whole board finds.
TEST(MatchFinder, TriesSwapsLikeASearchOfTheWholeBoard) {
    GameRandom random(5);
    int32_t found = 0;
    for (int32_t round = 0; round < 300; ++round) {
        std::vector<std::string> rows(7, std::string(7, ' '));
        // The fourteen letters have the indexes 0 to 13, so the upper bound 14 must be exclusive.
        // Few colours and repeated letters make matches frequent.
        for (std::string& row : rows)
            for (char& letter : row) letter = "RRRGGGBBBPPM.x"[random.Range(0, 14)];
        TextBoard board(rows);
        MatchFinder finder(&board.grid);
        // Prepared once for all swaps of the round, so each swap made by hand below has to be
        // undone before the next trial.
        const MatchBoard& places = finder.PrepareTrials();
        for (int32_t i = 0; i < 49; ++i) {
            const Point from = board.grid.ToPoint(i);
            // Odd cells try the neighbour to the right, even ones the neighbour above. At the edge
            // there is no such cell and target is null.
            const Point to = i % 2 ? from + Point(1, 0) : from + Point(0, 1);
            Cell* source = board.grid.Get(from);
            Cell* target = board.grid.Get(to);
            // Only the source needs a tile; a swap into an empty cell is tried as well.
            if (!target || !source->Tile()) continue;
            const auto tried = finder.TrySwap(places.IndexOf(from.x, from.y), places.IndexOf(to.x, to.y), 0);

            // Makes the swap for real. The pointer is kept because the next line overwrites the
            // source.
            TileInstance* moved = source->Tile();
            source->SetTile(target->Tile());
            target->SetTile(moved);
            GenericList<std::shared_ptr<const MatchFinder::Match>> all;
            // A new finder searches the whole board, apart from the one that was prepared for
            // trials.
            MatchFinder(&board.grid).FindMatches(all);
            target->SetTile(source->Tile());
            source->SetTile(moved);
            // The trial is compared with the match of the tile that left the source; a match of
            // the other tile alone does not count.
            const auto first = all.Find([&](const auto& match) { return match->Tiles().Contains(moved); });
            // Two nulls both read "none" and agree. The swap is undone by now, so a failure prints
            // the board as it was before it.
            ASSERT_EQ(Text(tried.get()), Text(first.get())) << board.grid.ToString() << from.ToString();
            found += first != nullptr;
        }
    }
    // Without this the test would also pass if neither search found anything. At most 49 swaps in
    // each of 300 rounds are tried.
    EXPECT_GT(found, 1000);
}

using MoveList = GenericList<std::shared_ptr<const MoveFinder::Move>>;

// Column and row of both cells and the number of matched tiles: "10>11 3"; a tap is "10".
std::string Text(const MoveFinder::Move& move) {
    const auto text = [](const Cell* cell) { return std::to_string(cell->X()) + std::to_string(cell->Y()); };
    if (move.source == move.target) return text(move.source);
    const std::string swap = text(move.source) + ">" + text(move.target);
    // The match is read only for swaps without a booster, so a booster move needs none.
    return move.isBoosterMove ? swap : swap + " " + std::to_string(move.match->Tiles().Count());
}

// A maximum of 0 sets no limit. The moves are turned into text here because they point to cells of
// the local board.
std::vector<std::string> MovesOn(const std::vector<std::string>& rows, int32_t maximum = 0) {
    TextBoard board(rows);
    MatchFinder matchFinder(&board.grid);
    MoveList moves;
    MoveFinder(&board.grid, &matchFinder).FindAvailableMoves(moves, maximum);
    std::vector<std::string> texts;
    for (const auto& move : moves) texts.push_back(Text(*move));
    return texts;
}

TEST(MoveFinder, ListsMovesInTheirOrder) {
    struct Case {
        const char* name;
        std::vector<std::string> board;
        std::vector<std::string> moves;
    };
    // Swaps that match come first, then booster pairs, taps and booster swaps, and one move can be
    // listed more than once. In "the best of two sources" the R from 31 completes three in row 1
    // and three in column 2, five tiles in all, while the one from 20 makes a row of four.
    const std::vector<Case> cases = {
        {"none", {"RGRG", "BPBP"}, {}},
        {"a third beside a pair, from the left first", {"R.GR", "GRRB"}, {"01>00 3", "31>30 3"}},
        {"a third into a gap", {"GRG", "RBR"}, {"11>10 3"}},
        {"the best of two sources", {"..R.", "RR.R", "..R."}, {"31>21 5", "20>21 4", "31>21 5"}},
        {"a square", {"RG", "RR", "BR"}, {"02>12 3", "10>00 3"}},
        {"nets and blocks hold tiles", {"GrG", "RBR"}, {}},
        {"a net over the place to fill", {"GRG", "RbR"}, {}},
        {"boosters: pair, taps, swaps", {"**x"}, {"00>10", "00", "10", "00>10", "10>00"}},
        {"a booster into an empty cell", {"#.#", "x*#"}, {"10", "10>11"}},
    };
    for (const Case& test : cases) EXPECT_EQ(MovesOn(test.board), test.moves) << test.name;
}

TEST(MoveFinder, LimitsOnlySwaps) {
    // The board from "the best of two sources" with a booster at 30: one matching swap is left of
    // three, but the tap and both booster swaps stay.
    EXPECT_EQ(MovesOn({"..R.", "RR.R", "..R*"}, 1), (std::vector<std::string>{"31>21 5", "30", "30>20", "30>31"}));
}

TEST(MoveFinder, KeepsToTheRowsInRange) {
    TextBoard board({"GRG", "RBR", "GRG"});
    MatchFinder matchFinder(&board.grid);
    MoveFinder moveFinder(&board.grid, &matchFinder);
    EXPECT_EQ(moveFinder.CountAvailableMoves(), 2);
    // Each finder has its own range, and both get row 0 alone.
    matchFinder.SetVerticalRange(0, 0);
    moveFinder.SetVerticalRange(0, 0);
    EXPECT_FALSE(moveFinder.HasAvailableMoves());
}

// Searches run after every phase and for every swap that is tried.
TEST(MoveFinder, TakesMemoryForMovesOnly) {
    TextBoard board({"RRGG", "BBPP", "RRGG"}); // pairs, but nothing to complete them
    MatchFinder matchFinder(&board.grid);
    MoveFinder moveFinder(&board.grid, &matchFinder);
    GenericList<std::shared_ptr<const MatchFinder::Match>> matches;
    const auto search = [&] {
        matchFinder.FindMatches(matches);
        return moveFinder.CountAvailableMoves();
    };
    EXPECT_EQ(search(), 0);
    // The first search may allocate while its buffers grow. The second must manage with what is
    // there, so matches lives outside the lambda.
    const int before = allocationCount();
    search();
    EXPECT_EQ(allocationCount(), before);
}

TEST(MoveSuggestionFinder, PrefersWhatMakesABooster) {
    struct Case {
        std::vector<std::string> board;
        std::set<std::string> hints; // each of them must come, and no other
    };
    // The boards show the ranking: a match of four, a match of three, a swap of two boosters, then
    // a single booster by tap or swap. In the first, 01>11 would make three, but only the four
    // from 12 may be hinted.
    const std::vector<Case> cases = {
        {{"GRGB", "RBRR", "*B*B"}, {"12>11 4"}},
        {{"GRG*", "RBR*"}, {"11>10 3"}},
        {{"R**G", "G*BR"}, {"10>11", "11>10", "11>21", "21>11"}},
        {{"B*G"}, {"10", "10>00", "10>20"}},
        {{"RGR"}, {}},
    };
    for (const Case& test : cases) {
        TextBoard board(test.board);
        MatchFinder matchFinder(&board.grid);
        std::set<std::string> hints;
        // Equal moves are chosen at random, so many seeds are needed for each to turn up. The
        // largest, 199 * 1'000'003 = 199'000'597, still fits in 32 bits.
        for (int32_t seed = 0; seed < 200; ++seed) {
            const auto move =
                MoveSuggestionFinder(&board.grid, &matchFinder, GameRandom(seed * 1'000'003)).GetSuggestedMove();
            if (move) hints.insert(Text(*move));
        }
        EXPECT_EQ(hints, test.hints) << board.grid.ToString();
    }
}

} // namespace
