/*
 * Draws small boards as text, sets off a booster by collecting, tapping or swapping it, and
 * compares what was hit, changed or reported with boards drawn the same way. MakeLevel fills a
 * drawing with colours and builds the level, Collect or a swap lets the booster fire, and HitMap
 * or Combine turns the event report back into text. Drawings start with the top row while points
 * count y from the bottom, so in seven rows the fifth row of text is y = 2.
 */
#include "core/board/model/tile_instance.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>
#include <set>
#include <sstream>

namespace Core::GameShared {
namespace {

using Board = std::vector<std::string>;

// The direction belongs to the single piece and not to the rules, so one board can hold balloons
// that clear to different sides.
GroupedTileType Balloon(EffectDirection direction) {
    GroupedTileType balloon(TileType::InflatingBalloon);
    balloon.effectDirection = direction;
    return balloon;
}

// Colours take the place of every dot, without a match.
Board Coloured(Board board) {
    for (size_t y = 0; y < board.size(); ++y) {
        for (size_t x = 0; x < board[y].size(); ++x) {
            // A step to the right moves one letter on and a step down two, modulo 5. Neighbours
            // therefore differ, and a colour returns in a row or column after five cells: row 0
            // begins RGBPVRG and row 1 BPVRGBP. Three alike in a line would match and clear cells
            // that the test did not ask for.
            if (board[y][x] == '.') board[y][x] = "RGBPV"[(x + 2 * y) % 5];
        }
    }
    return board;
}

// One override of the delivered rules. The value is text, as the configuration stores it, so
// numbers and words such as Diamond take the same path.
struct Setting {
    TileType type;
    const char* key;
    const char* value;
};

void Apply(StaticConfiguration& rules, const std::vector<Setting>& settings) {
    for (const Setting& setting : settings) {
        for (TileObjectConfig& tile : rules.tiles) {
            if (tile.type != setting.type) continue;
            // The search covers the first component of a tile alone, so a key held by a later one
            // stays as delivered, and so does everything else when the key is not found.
            for (KeyValue& entry : tile.components[0].config) {
                if (entry.key == setting.key) entry.value = setting.value;
            }
        }
    }
}

//     X a strong blocker of booster effects   o a weak one
//     T a blast   Q a blast of four cells, whose others are written as q   < > ^ v + lines to those sides
TestLevel MakeLevel(const Board& board, const std::vector<Setting>& settings = {}, bool useBoosterCombos = true,
                    const Board& layers = {}) {
    // Both blockers are of one tile type and differ in their hit points. With 1 the weak one is
    // gone after the first hit, and a later ring or a second firing gets past it; with 9 the
    // strong one still stands when the next ring comes.
    const GroupedTileType strong(TileType::Walnut, MatchGroup::None, 9);
    const GroupedTileType weak(TileType::Walnut, MatchGroup::None, 1);
    return TestLevel({.tiles = Coloured(board),
                      .layers = layers,
                      .tileLetters = {{'X', CompositeGroupedTileType(strong)},
                                      {'o', CompositeGroupedTileType(weak)},
                                      {'T', CompositeGroupedTileType(TileType::TNT)},
                                      {'Q', CompositeGroupedTileType(TileType::ColoredBlockerBomb2x2)},
                                      {'q', CompositeGroupedTileType(TileType::Empty)},
                                      {'<', CompositeGroupedTileType(Balloon(EffectDirection::Left))},
                                      {'>', CompositeGroupedTileType(Balloon(EffectDirection::Right))},
                                      {'H', CompositeGroupedTileType(Balloon(EffectDirection::Both))}},
                      .change = [&](TestLevel& level) {
                          // The lambda holds the arguments of MakeLevel by reference, so it has to
                          // run while the level is being built and must not be kept for later.
                          level.rules.useBoosterCombos = useBoosterCombos;
                          Apply(level.rules, settings);
                          for (TileObjectConfig& tile : level.rules.tiles) {
                              if (tile.type != TileType::Walnut) continue;
                              // The strong blocker is placed with 9 hit points, so its type has to
                              // allow as many.
                              tile.maxHitPoints = 9;
                              tile.components.Add({.type = ComponentType::BoosterBlocker, .config = {}});
                          }
                      }});
}

// Collects the tile of a cell and fires what that sets off.
void Collect(TestLevel& level, Point cell) {
    // The order matters: the tile is destroyed first, then the queue is worked off, and the
    // post-cascade boosters come last. A balloon that fires twice relies on that last call, which
    // one of the tests below repeats to get the second line.
    level.Board().DestroyTile(level.Tile(cell), false);
    level.Board().TriggerQueuedBoosters();
    level.Board().TriggerPostCascadeBoosters();
}

// The cells hit by the first booster that fired, each with the steps since its first hit.
std::string HitMap(TestLevel& level) {
    Board map(level.level.height, std::string(level.level.width, '.'));
    // A BoosterStep line holds an id and a step number, a BoosterHit line an id, a type and a
    // cell. The step last read is taken as the time of the hits that follow it.
    std::istringstream report(level.Report({"BoosterStep", "BoosterHit"}));
    int32_t actor = -1;
    int32_t step = 0;
    int32_t firstStep = -1;
    std::string node;
    for (int32_t id = 0; report >> node >> id;) {
        // The first id in the report decides whose hits are drawn. Lines of other boosters are
        // still read to their end, because skipping them earlier would leave the stream in the
        // middle of a line.
        if (actor < 0) actor = id;
        if (node == "BoosterStep") {
            report >> step;
            continue;
        }
        std::string type;
        char sign = 0;
        Point cell;
        // The sign takes up the brackets and the comma, so "(3, 4)" gives x = 3 and y = 4.
        report >> type >> sign >> cell.x >> sign >> cell.y >> sign;
        if (id != actor) continue;
        // Time counts from the first hit and not from the activation: hits at steps 4 and 6 are
        // drawn as 0 and 2. How long a booster waits before its first hit therefore does not show.
        if (firstStep < 0) firstStep = step;
        // Text starts with the top row. With a height of 7, the cell (3, 2) goes to map[4][3].
        char& mark = map[level.level.height - 1 - cell.y][cell.x];
        // A cell that is hit again keeps its earlier step. The step is a single character, so the
        // map can show up to 9 steps after the first hit.
        if (mark == '.') mark = static_cast<char>('0' + step - firstStep);
    }
    return Rows(map);
}

// The blasts count their steps in square rings, even with the shape Diamond: there (4, 4) is hit
// in step 0 and (5, 3) in step 1. Their own cell stays a dot, while a bomb hits its own. With a
// radius of 2000000000 the hits end at the edge of the board, after three rings.
TEST(Boosters, HitTheseCellsInTheseSteps) {
    struct Case {
        const char* name;
        Board board; // the piece in the middle is collected
        // A digit is the step of the first hit, a dot a cell that is not hit.
        Board hits;
        // A butterfly delay of 3 reads as a landing at 2, because the map counts from the hits of
        // the take-off. A delay of 0 leaves no such hits, and the landing itself becomes step 0.
        std::vector<Setting> settings = {};
    };
    // A strong blocker takes the hit itself and shields what lies behind it. Beside the bomb, X at
    // (4, 3) is hit in step 0 and (5, 2) to (5, 4) are left out. Two of them at (3, 4) and (4, 3)
    // also shield the cell (4, 4) between them. The cross is the exception: it hits the cells on
    // both sides of its blocker, in one step.
    const std::vector<Case> cases = {
        {"bomb",
         {".......", ".......", ".......", "...*...", ".......", ".......", "......."},
         {".......", "..111..", ".10001.", ".10001.", ".10001.", "..111..", "......."}},
        {"bomb beside a blocker",
         {".......", ".......", ".......", "...*X..", ".......", ".......", "......."},
         {".......", "..111..", ".1000..", ".1000..", ".1000..", "..111..", "......."}},
        {"bomb in a corner of blockers",
         {".......", ".......", "...X...", "...*X..", ".......", ".......", "......."},
         {".......", ".......", ".100...", ".1000..", ".1000..", "..111..", "......."}},
        {"bomb whose first ring opens the way for the second",
         {".......", ".......", ".......", "...*o..", ".......", ".......", "......."},
         {".......", "..111..", ".10001.", ".10001.", ".10001.", "..111..", "......."}},
        {"row with a blocker on the left",
         {".......", ".......", ".......", ".X.-...", ".......", ".......", "......."},
         {".......", ".......", ".......", ".210123", ".......", ".......", "......."}},
        {"column with a blocker above",
         {".......", "...X...", ".......", "...|...", ".......", ".......", "......."},
         {".......", "...2...", "...1...", "...0...", "...1...", "...2...", "...3..."}},
        {"cross",
         {".......", ".......", ".......", "..X+...", ".......", ".......", "......."},
         {"...0...", "...0...", "...0...", "0000000", "...0...", "...0...", "...0..."}},
        {"butterfly, which lands on the block",
         {"o......", ".......", ".......", "...%...", ".......", ".......", "......."},
         {"2......", ".......", "...0...", "..000..", "...0...", ".......", "......."},
         {{TileType::BoosterButterfly, "hitDelaySteps", "3"}}},
        {"butterfly without time to take off",
         {"o......", ".......", ".......", "...%...", ".......", ".......", "......."},
         {"0......", ".......", ".......", ".......", ".......", ".......", "......."},
         {{TileType::BoosterButterfly, "hitDelaySteps", "0"}}},
        {"blast",
         {".......", ".......", ".......", "...T...", ".......", ".......", "......."},
         {".......", ".11111.", ".10001.", ".10.01.", ".10001.", ".11111.", "......."}},
        {"blast of another shape",
         {".......", ".......", ".......", "...T...", ".......", ".......", "......."},
         {".......", "...1...", "..000..", ".10.01.", "..000..", "...1...", "......."},
         {{TileType::TNT, "shape", "Diamond"}}},
        {"blast without reach",
         {".......", ".......", ".......", "...T...", ".......", ".......", "......."},
         {".......", ".......", ".......", ".......", ".......", ".......", "......."},
         {{TileType::TNT, "radius", "0"}}},
        {"blast beside a blocker",
         {".......", ".......", ".......", "...TX..", ".......", ".......", "......."},
         {".......", ".11111.", ".1000..", ".10.0..", ".1000..", ".11111.", "......."}},
        {"blast with a blocker at its corner",
         {".......", ".......", "....X..", "...T...", ".......", ".......", "......."},
         {".......", ".1111..", ".10001.", ".10.01.", ".10001.", ".11111.", "......."}},
        {"blast that reaches far beyond the board",
         {".......", ".......", ".......", "...T...", ".......", ".......", "......."},
         {"2222222", "2111112", "2100012", "210.012", "2100012", "2111112", "2222222"},
         {{TileType::TNT, "radius", "2000000000"}}},
        {"large piece",
         {".......", ".......", ".......", "...Qq..", "...qq..", ".......", "......."},
         {".......", ".......", "..0000.", "..0..0.", "..0..0.", "..0000.", "......."},
         {{TileType::ColoredBlockerBomb2x2, "radius", "1"}}},
        {"line to the left",
         {".......", ".......", ".......", "...<...", ".......", ".......", "......."},
         {".......", ".......", ".......", "210....", ".......", ".......", "......."}},
        {"line to the right",
         {".......", ".......", ".......", "...>.X.", ".......", ".......", "......."},
         {".......", ".......", ".......", "...012.", ".......", ".......", "......."}},
        {"short lines to all sides",
         {".......", ".......", ".......", "...H...", ".......", ".......", "......."},
         {".......", "...2...", "...1...", ".21012.", "...1...", "...2...", "......."},
         {{TileType::InflatingBalloon, "effectRange", "2"}}},
    };
    for (const Case& test : cases) {
        TestLevel level = MakeLevel(test.board, test.settings);
        // This is the middle of seven rows from either end. For the large piece it is the cell
        // written Q, the upper left of four; a radius of 1 then hits the twelve cells around the
        // whole square, not around that one cell.
        Collect(level, {3, 3});
        EXPECT_EQ(HitMap(level), Rows(test.hits)) << test.name;
    }
}

// Carpet goes along with a booster from the cell where it is found to those hit afterwards. With
// carpet at x = 1 and a line from x = 3, the left half picks it up at 1 and lays it at 0. Cell 2
// was passed before that and stays bare, and so does the right half.
TEST(Boosters, CarryCarpetAlong) {
    struct Case {
        const char* name;
        Board tiles; // the piece in the middle is collected
        Board before;
        // From carpet at (4, 2) the first ring of the bomb covers (4, 1) and (4, 3), and the
        // second ring x = 5 as well as (4, 0) and (4, 4). The blast ends differently at the top
        // and bottom, where the carpet gets to the corners (5, 0) and (5, 4) instead.
        Board after;
    };
    for (const auto& [name, tiles, before, after] : {
             Case{"line on carpet", {"...-..."}, {"...c..."}, {"ccccccc"}},
             Case{"line that comes across carpet", {"...-..."}, {".c....."}, {"cc....."}},
             Case{"lines of a piece on carpet", {"...H..."}, {"...c..."}, {"ccccccc"}},
             Case{"bomb, also from ring to ring",
                  {".......", ".......", "...*...", ".......", "......."},
                  {".......", ".......", "....c..", ".......", "......."},
                  {"....c..", "....cc.", "....cc.", "....cc.", "....c.."}},
             Case{"blast",
                  {".......", ".......", "...T...", ".......", "......."},
                  {".......", ".......", "....c..", ".......", "......."},
                  {".....c.", "....cc.", "....cc.", "....cc.", ".....c."}},
         }) {
        TestLevel level = MakeLevel(tiles, {}, true, before);
        // Half the number of rows, rounded down, is the middle: 0 for one row and 2 for five. The
        // cast is there because braces do not accept an unsigned size where a smaller signed
        // number is wanted.
        Collect(level, {3, static_cast<int32_t>(tiles.size()) / 2});
        EXPECT_EQ(level.Layers(), Rows(after)) << name;
    }
}

// The moved booster goes from (3, 2) to (3, 3). The expected maps are centred on (3, 3), so a
// combination that started from the old cell would appear one row too low.
TEST(Boosters, CombinedBlastsAndLinesStartWhereTheMovedOneStands) {
    struct Case {
        char moved;
        char other;
        Board hits;
    };
    // A line and a bomb give this map whichever of them is moved. The centre and its four
    // neighbours are hit first, the corners between them in step 1, and then three rows and three
    // columns grow out to the edge.
    const Board wideLine = {"..333..", "..222..", "3210123", "3200023", "3210123", "..222..", "..333.."};
    const std::vector<Case> cases = {
        {'*', '*', {".22222.", "2111112", "2100012", "2100012", "2100012", "2111112", ".22222."}},
        {'-', '|', {"...3...", "...2...", "...1...", "3210123", "...1...", "...2...", "...3..."}},
        {'-', '*', wideLine},
        {'*', '|', wideLine},
    };
    for (const auto& [moved, other, hits] : cases) {
        Board board = {".......", ".......", ".......", "...o...", "...m...", ".......", "......."};
        // The letters o and m merely hold the two places. Row 3 of the text is y = 3 and row 4 is
        // y = 2.
        board[3][3] = other;
        board[4][3] = moved;
        TestLevel level = MakeLevel(board);
        level.Swap({3, 2}, {3, 3});
        EXPECT_EQ(HitMap(level), Rows(hits)) << moved << other;
    }
}

// What a swap of two boosters is reported as, and which of them fire; the others are absorbed.
std::string Combine(char moved, char other, bool useBoosterCombos) {
    Board board = {".......", ".......", ".......", "...o...", "...m...", ".......", "......."};
    board[3][3] = other;
    board[4][3] = moved;
    TestLevel level = MakeLevel(board, {}, useBoosterCombos);
    // The ids are taken before the swap, while it is still known which booster stands where.
    // Afterwards the two have changed places and may be gone.
    const std::string movedId = std::to_string(level.Tile({3, 2})->Id());
    const std::string otherId = std::to_string(level.Tile({3, 3})->Id());
    level.Swap({3, 2}, {3, 3});

    std::istringstream report(level.Report({"BoostersCombined", "BoosterQueued", "BoosterChain"}));
    std::string result;
    std::string node;
    std::string value;
    // Reading stops at the first chain, so boosters that are queued once the firing has begun are
    // not counted.
    for (std::string line; std::getline(report, line) && !line.starts_with("BoosterChain");) {
        // The last word is the kind of combination in a BoostersCombined line and the id of a
        // booster in a BoosterQueued line. In a line without a space, npos + 1 is 0 and the whole
        // line is taken.
        const std::string last = line.substr(line.rfind(' ') + 1);
        // The assignment drops whatever was noted before. The names are then added in the order of
        // the queue, which is why "moved other" and "other moved" would be different results.
        if (line.starts_with("BoostersCombined")) result = last + ":";
        if (last == movedId) result += " moved";
        if (last == otherId) result += " other";
    }
    return result;
}

// Both orders are tried because the booster that fires can depend on the piece or on the move. Of
// '-' and '*' it is '-' that fires either way, so the result changes from moved to other. Of two
// '*' it is the moved one in both orders.
TEST(Boosters, PairsCombine) {
    struct Case {
        char first;
        char second;
        const char* together; // when the first is moved
        const char* reversed; // when the second is
        // One text serves both orders. Two crossing lines still combine with the setting switched
        // off, while the other pairs of the table fall back to firing separately.
        const char* apart;    // without combinations
    };
    const char* const Nothing = "None: moved other";
    for (const auto& [first, second, together, reversed, apart] : {
             Case{'-', '|', "LineClearDouble: moved", "LineClearDouble: moved", "LineClearDouble: moved"},
             Case{'-', '*', "LineClearBomb: moved", "LineClearBomb: other", Nothing},
             Case{'-', '+', "None: other", "None: moved", Nothing},
             Case{'*', '*', "BombDouble: moved", "BombDouble: moved", Nothing},
             Case{'*', '+', "None: other", "None: moved", Nothing},
             Case{'+', '+', Nothing, Nothing, Nothing},
             Case{'@', '|', "LightningLineClear: moved", "LightningLineClear: other", Nothing},
             Case{'@', '*', "LightningBomb: moved", "LightningBomb: other", Nothing},
             Case{'@', '%', "LightningButterfly: moved", "LightningButterfly: other", Nothing},
             Case{'@', '+', Nothing, Nothing, Nothing},
             Case{'@', '@', "LightningDouble: moved", "LightningDouble: moved", Nothing},
             Case{'@', '&', "LightningDouble: other", "LightningDouble: moved", Nothing},
             Case{'&', '-', "LightningLineClear: moved", "LightningLineClear: other", Nothing},
             Case{'&', '*', "LightningBomb: moved", "LightningBomb: other", Nothing},
             Case{'&', '%', "LightningButterfly: moved other", "LightningButterfly: moved other", Nothing},
             Case{'&', '+', Nothing, Nothing, Nothing},
             Case{'&', '&', "None: moved", "None: moved", Nothing},
             Case{'%', '-', "ButterflyLineClear: moved", "ButterflyLineClear: other", Nothing},
             Case{'%', '*', "ButterflyBomb: moved", "ButterflyBomb: other", Nothing},
             Case{'%', '+', Nothing, Nothing, Nothing},
             Case{'%', '%', "ButterflyDouble: moved", "ButterflyDouble: moved", Nothing},
         }) {
        const std::string pair = {first, second};
        EXPECT_EQ(Combine(first, second, true), together) << pair;
        EXPECT_EQ(Combine(second, first, true), reversed) << pair << " reversed";
        EXPECT_EQ(Combine(first, second, false), apart) << pair << " without combinations";
        EXPECT_EQ(Combine(second, first, false), apart) << pair << " reversed, without combinations";
    }
}

TEST(Lightning, StrikesOneColourAndWhatStandsBesideIt) {
    // Blue occurs four times, green three times and red twice, so a tap picks blue. A swap picks
    // the colour it was made with: the lightning goes to (0, 1), the green tile to (1, 1), and
    // both cells are hit.
    const Board board = {"BRVGB", "G@BXO", "RGBoC"};
    struct Case {
        const char* name;
        Point swappedWith; // itself: tapped
        Board hits;
        // The blocker at (3, 1) starts with 9. Blue at (2, 1) or green at (3, 2) stands beside it
        // and costs it one point; no red tile does, so 9 remain. This damage does not appear in
        // the hit map.
        int32_t hitPointsOfBlocker;
    };
    for (const auto& [name, swappedWith, hits, hitPointsOfBlocker] : {
             Case{"tapped: what there is most of", {1, 1}, {"0...0", ".00..", "..0.."}, 8},
             Case{"swapped with green", {0, 1}, {"...0.", "00...", ".0..."}, 8},
             Case{"swapped with red", {1, 2}, {".0...", ".0...", "0...."}, 9},
         }) {
        TestLevel level = MakeLevel(board);
        if (swappedWith == Point(1, 1)) {
            level.Tap(swappedWith);
        } else {
            level.Swap({1, 1}, swappedWith);
        }
        EXPECT_EQ(HitMap(level), Rows(hits)) << name;
        EXPECT_EQ(level.Tile({3, 1})->HitPoints(), hitPointsOfBlocker) << name;
    }
}

// Blue and green both occur three times. Over 19 seeds both results have to turn up and no third
// one, yet the seed must be unchanged after each choice. The choice thus varies with the seed
// without taking a number from the generator, which would shift later draws.
TEST(Lightning, ChoosesBetweenEqualColoursWithoutADraw) {
    std::set<std::string> boards;
    for (int32_t seed = 1; seed < 20; ++seed) {
        TestLevel level = MakeLevel({"BRB", "G@B", "GPG"});
        level.Engine().Random().SetSeed(seed * 1000000);
        Collect(level, {1, 1});
        boards.insert(level.Tiles());
        EXPECT_EQ(level.Engine().Random().GetSeed(), seed * 1000000);
    }
    EXPECT_EQ(boards, std::set<std::string>({Rows({".R.", "G..", "GPG"}), Rows({"BRB", "..B", ".P."})}));
}

// Of the twelve blue tiles three become bombs, as the cap says, and the other nine are hit without
// becoming one.
TEST(Lightning, TurnsTilesIntoBoostersUpToALimit) {
    TestLevel level = MakeLevel({"BBRBBR", "GGPGGP", "BB@*BB", "RPRPRP", "BBGBBG"},
                                {{TileType::BoosterLightning, "bombLineCleanerSpawnCap", "3"}});
    level.Swap({2, 2}, {3, 2});
    std::istringstream report(level.Report({"BoosterChain", "BoosterHit", "TileCreated"}));
    int32_t bombs = 0;
    int32_t hits = 0;
    std::string line;
    std::getline(report, line);
    EXPECT_EQ(line, "BoosterChain Lightning LightningBomb");
    // The next BoosterChain line ends the count, so what later chains hit or create is left out.
    while (std::getline(report, line) && !line.starts_with("BoosterChain")) {
        bombs += line.ends_with("BoosterBomb");
        hits += line.starts_with("BoosterHit");
    }
    EXPECT_EQ(bombs, 3);
    EXPECT_EQ(hits, 14); // twelve blue tiles and its own cell, first alone and then among the others
}

// The rules would forget what stands there, and the screen would not.
TEST(Lightning, BuildsNothingWhereARewardHasLanded) {
    TestLevel level({.tiles = {"BBLBB", //
                               "GR@*R", //
                               "PGVPG"},
                     .tileLetters = {{'L', CompositeGroupedTileType(TileType::Locket)}},
                     .change = [](TestLevel& test) { test.LetLocketsFillTheBoard(); }});
    level.Swap({2, 1}, {3, 1}); // the report and the board are compared
    // This keeps the test meaningful: without a collected reward, the swap would pass although the
    // case never came up.
    EXPECT_NE(level.Report().find("GameplayRewardCollected"), std::string::npos);
}

TEST(Lollipop, TakesTheLayersFromUnderItsColour) {
    GroupedTileType green(TileType::BoosterLollipop, MatchGroup::Green);
    TestLevel level({.tiles = {"BRBG", "GLBB", "RGPR"},
                     .layers = {"dddd", "dddd", "dddd"},
                     .tileLetters = {{'L', CompositeGroupedTileType(green)}}});
    // A preview shows its own colour while no other is chosen, and does not bind it.
    AffectedObjects preview;
    // The preview counts the green tiles at (3, 2), (0, 1) and (1, 0).
    level.Tile({1, 1})->GetComponent<BoosterComponent>()->GetAffectedObjects(&level.Engine(), preview);
    EXPECT_EQ(preview.cells.Count(), 3);
    // Collected on its own, the piece goes for blue, with four tiles against three green ones. The
    // layers vanish from under those four and from its own cell (1, 1), while the blue tiles stay.
    Collect(level, {1, 1});
    EXPECT_EQ(level.Tiles(), Rows({"BRBG", "G.BB", "RGPR"}));
    EXPECT_EQ(level.Layers(), Rows({".d.d", "d...", "dddd"}));
}

TEST(ClearLineOnCollect, FiresOnceInEveryMoveUntilThePieceIsGone) {
    TestLevel level =
        MakeLevel({".....", "..>..", "....."}, {{TileType::InflatingBalloon, "activateOnDamage", "true"}});
    TileInstance* piece = level.Tile({2, 1});
    // Three hit points last for three rounds, with one lost in each. The piece must still be there
    // at the start of a round and gone after the last.
    piece->SetHitPoints(3);
    for (const char* const hits : {"..012", "..012", "..012"}) {
        // The event opens a new move and has to come before the damage, because the piece fires
        // once in a move.
        level.Engine().EventManager().Fire(GameEventType::PreGameplayMove);
        EXPECT_FALSE(level.Board().IsTileDisposed(piece));
        level.Board().DamageTile(piece, {.giveScore = false});
        level.Board().TriggerQueuedBoosters();
        level.Board().TriggerPostCascadeBoosters();
        EXPECT_EQ(HitMap(level), Rows({".....", hits, "....."}));
    }
    EXPECT_TRUE(level.Board().IsTileDisposed(piece));
}

TEST(ClearLineOnCollect, GetsFurtherWhenItFiresAgain) {
    TestLevel level = MakeLevel({".....", ">.o..", "....."});
    // An objective value of 2 gives the piece a second firing. The first line ends at the weak
    // blocker at (2, 1) and removes it. The second, which waits for another call for the
    // post-cascade boosters, runs on to the edge and gets there in step 4.
    level.Tile({0, 1})->SetObjectiveValue(2);
    Collect(level, {0, 1});
    EXPECT_EQ(HitMap(level), Rows({".....", "012..", "....."}));
    level.Board().TriggerPostCascadeBoosters();
    EXPECT_EQ(HitMap(level), Rows({".....", "01234", "....."}));
}

} // namespace
} // namespace Core::GameShared
