/*
 * Checks level configurations by starting from one small valid level, spoiling a single thing and
 * comparing the problem that is reported. Validate judges the content against the rules for tiles,
 * while CheckStructure needs only the level and guards indices, sizes and sums. Both return
 * nothing for a good level and otherwise a text, which the tests compare word for word. The rest
 * covers the JSON form and the tile descriptors, whose nested tiles get an id from their depth and
 * types.
 */
#include "base/fields.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/static_configuration.h"

#include <functional>
#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

using Composite = CompositeGroupedTileType;

// The first type is the outermost tile, and each further one lies inside the one before: {Chain,
// MatchableRed} is a red tile in a chain.
Composite Descriptor(std::initializer_list<TileType> types) {
    Composite descriptor;
    for (const TileType type : types) descriptor.tiles.Add(GroupedTileType(type));
    return descriptor;
}

AllowedNewTile NewTile(TileType type, int32_t probability) {
    AllowedNewTile tile;
    tile.tile = Composite(type);
    tile.probability = probability;
    return tile;
}

// Knows just three types, so a tile such as TNT is invalid under these rules. A maximum of 0 means
// no limit, which is why Pie may have 40 hit points, while Chain is refused with 3 of 2.
StaticConfiguration Rules() {
    StaticConfiguration rules;
    for (const auto& [type, maxHitPoints] :
         {std::pair(TileType::MatchableRed, 1), {TileType::Chain, 2}, {TileType::Pie, 0}}) {
        TileObjectConfig tile;
        tile.type = type;
        tile.maxHitPoints = maxHitPoints;
        rules.tiles.Add(tile);
    }
    return rules;
}

// Three columns, two rows, one colour; the bottom right cell is a gap.
LevelConfiguration SmallLevel() {
    // Cells refer to tileTypes and layerTypes by index. The layout lists the top row first, while
    // y counts from the bottom: cell (x, y) has index (height - 1 - y) * width + x, so the gap at
    // index 5 is (2, 0) and the single layer stack belongs to (0, 1).
    LevelConfiguration level;
    level.width = 3;
    level.height = 2;
    level.turns = 10;
    level.tileTypes = {Composite(TileType::None), Composite(TileType::MatchableRed)};
    level.layerTypes = {LayerType::Dust};
    // The weight of 100 here and the one in the spawner group are the base for the cases about
    // sums.
    level.tileGroups = {{RandomTileGroup{{NewTile(TileType::MatchableRed, 100)}, {}}}};
    level.spawnerGroups = {{TileSpawnerGroup{{{0, 100}}, {}}}};
    level.objectives = {{ObjectiveType::Red, 5}};
    SubGrid board;
    board.number = 1;
    board.grid = GridLayout{{0, 0, 0}, {1, 1, 1, 1, 1, 0}, {{0}}, {}, {}};
    level.subGrids = {board};
    return level;
}

// The problem is the expected text where a check must fail, and merely a label where the level
// must pass.
struct Broken {
    const char* problem;
    std::function<void(LevelConfiguration&)> breakIt;
};

TEST(LevelConfiguration, ValidateNamesTheFirstProblem) {
    ASSERT_EQ(SmallLevel().Validate(Rules()), std::nullopt);
    const Broken cases[] = {
        {"Empty tile types", [](auto& level) { level.tileTypes.Clear(); }},
        {"Empty composite tile", [](auto& level) { level.tileTypes[1].tiles.Clear(); }},
        {"Invalid tile type: TNT", [](auto& level) { level.tileTypes.Add(Descriptor({TileType::TNT})); }},
        {"Tile has negative hit points: Chain",
         [](auto& level) { level.tileTypes.Add(Composite(TileType::Chain, MatchGroup::None, -1)); }},
        {"Tile exceeds max hit points: Chain (3/2)",
         [](auto& level) { level.tileTypes.Add(Composite(TileType::Chain, MatchGroup::None, 3)); }},
        {"More than one None-type tile",
         [](auto& level) {
             // The outermost type decides: with None outside, this is a second None tile beside
             // the one at index 0, whatever lies within.
             level.tileTypes.Add(Descriptor({TileType::None, TileType::Chain}));
         }},
        {"More than one None-type layer",
         [](auto& level) {
             level.layerTypes = {LayerType::None, LayerType::None};
         }},
        {"Missing objectives", [](auto& level) { level.objectives.Clear(); }},
        {"None-type objective", [](auto& level) { level.objectives.Add({}); }},
        {"Missing tile groups", [](auto& level) { level.tileGroups.reset(); }},
        {"Tile group has None-type tile: 2",
         [](auto& level) {
             // The number in the message counts groups from 1, so the added group is the second.
             level.tileGroups->Add({{NewTile(TileType::None, 1)}, {}});
         }},
        {"Missing spawner groups", [](auto& level) { level.spawnerGroups.reset(); }},
        {"Spawner group has None-type tile: 1",
         [](auto& level) { (*level.spawnerGroups)[0].tiles.Add(NewTile(TileType::None, 1)); }},
        {"Missing sub-grids", [](auto& level) { level.subGrids.Clear(); }},
        {"Sub-grid has None-type tile as goal: 1",
         [](auto& level) { level.subGrids[0].multiGridTiles.Add(TileType::None); }},
        {"Sub-grid has None-type layer as conveyor feed layer: 1",
         [](auto& level) {
             ConveyorBelt belt;
             // A feed layer left at its defaults has the type None.
             belt.feedLayers = {{ConveyorBelt::AllowedFeedLayer{}}};
             level.subGrids[0].conveyorBelts.Add(belt);
         }},
        {"Sub-grid has None-type objective in an expansion area: 1",
         [](auto& level) {
             // The area needs a cell for this problem to be reported; with an empty area the same
             // objective is accepted.
             level.subGrids[0].expansionAreas.Add({{0}, {Objective{}}});
         }},
    };
    for (const Broken& broken : cases) {
        // A fresh level for each case, so that one fault cannot hide or cause another.
        LevelConfiguration level = SmallLevel();
        broken.breakIt(level);
        EXPECT_EQ(level.Validate(Rules()), broken.problem);
    }
}

TEST(LevelConfiguration, ValidateAccepts) {
    const Broken cases[] = {
        {"a None level inside",
         [](auto& level) {
             // None is refused as a second outermost type, but may lie inside a chain.
             level.tileTypes.Add(Descriptor({TileType::Chain, TileType::None}));
         }},
        {"hit points of a type without limit",
         [](auto& level) { level.tileTypes.Add(Composite(TileType::Pie, MatchGroup::None, 40)); }},
        {"no layer types", [](auto& level) { level.layerTypes.Clear(); }},
        {"groups without content", [](auto& level) { level.tileGroups->Clear(), level.spawnerGroups->Clear(); }},
        {"an empty area",
         [](auto& level) {
             // An area without cells is not asked for valid objectives.
             level.subGrids[0].expansionAreas.Add({{}, {Objective{}}});
         }},
    };
    for (const Broken& allowed : cases) {
        LevelConfiguration level = SmallLevel();
        allowed.breakIt(level);
        EXPECT_EQ(level.Validate(Rules()), std::nullopt) << allowed.problem;
    }
}

TEST(LevelConfiguration, CheckStructureRefusesWhatCannotBeLoaded) {
    ASSERT_EQ(SmallLevel().CheckStructure(), std::nullopt);
    // These faults would make later code read outside a list, overflow or take far too much room,
    // so they are looked for apart from the rules of the game.
    const Broken cases[] = {
        {"board too large", [](auto& level) { level.width = 65; }},
        {"more visible rows than rows", [](auto& level) { level.visibleHeight = 3; }},
        {"too many turns", [](auto& level) { level.turns = 10000; }},
        {"too many objectives",
         [](auto& level) {
             level.objectives = GenericList<Objective>::Filled(21, {ObjectiveType::Red, 5});
         }},
        {"no sub-grid", [](auto& level) { level.subGrids.Clear(); }},
        {"sub-grid without layout", [](auto& level) { level.subGrids[0].grid.reset(); }},
        {"tile of the layout out of range: 2", [](auto& level) { level.subGrids[0].grid->tiles[3] = 2; }},
        {"layer of the layout out of range: -1", [](auto& level) { level.subGrids[0].grid->layerStacks[0] = {-1}; }},
        {"too many layers in a cell",
         [](auto& level) { level.subGrids[0].grid->layerStacks[0] = GenericList<int32_t>::Filled(65, 0); }},
        {"forced move far from the board: (0, -2147483648)",
         [](auto& level) { level.subGrids[0].forcedMoves.Add({.moves = {ForcedMove{.fromY = INT32_MIN}}}); }},
        {"tile of the cascade out of range: 7",
         [](auto& level) {
             // There are two tile types, so index 0 passes and 7 is the one that is named.
             level.subGrids[0].cascade = {0, 7};
         }},
        {"no tile for the cell (2, 0)", [](auto& level) { level.subGrids[0].grid->tiles.RemoveAt(5); }},
        {"cell twice in an expansion area: 1",
         [](auto& level) {
             // The repeated cell is found although another stands between its two entries.
             level.subGrids[0].expansionAreas.Add({{1, 0, 1}, {}});
         }},
        {"expansion area outside the board: 6",
         [](auto& level) {
             // Three columns by two rows give the cells 0 to 5, so 6 is the first one outside.
             level.subGrids[0].expansionAreas.Add({{6}, {}});
         }},
        {"pre-game booster outside the board: -1",
         [](auto& level) {
             level.preGameBoosterPlacement.Add({"any", {-1}});
         }},
        {"path point outside the board: (3, 0)",
         [](auto& level) {
             // The path belongs to a tile type and not to a cell, yet its points are held against
             // the board, whose columns are 0 to 2.
             level.tileTypes[1].tiles[0].path = {{3, 0}};
         }},
        {"balloons appear where they are collected: (0, 1)",
         [](auto& level) { level.layerTypes = {LayerType::ElevatorSpawner}; }},
        {"balloons appear where they are collected: (0, 0)",
         [](auto& level) {
             level.layerTypes = {LayerType::ElevatorSpawner, LayerType::ElevatorTarget};
             // The fourth stack belongs to the first cell of the bottom row, (0, 0), and holds
             // both the spawner and the target.
             level.subGrids[0].grid->layerStacks = {{0}, {}, {}, {0, 1}};
         }},
        {"conveyor belt outside the board: (0, 2)",
         [](auto& level) {
             ConveyorBelt belt;
             // The belt begins on the board and leaves it with its second point, as the rows are 0
             // and 1. It is the point outside that gets reported.
             belt.flowTiles = {{0, 1}, {0, 2}};
             level.subGrids[0].conveyorBelts.Add(belt);
         }},
        {"negative weight: -1", [](auto& level) { (*level.spawnerGroups)[0].tileGroups[0].weight = -1; }},
        {"weights add up to more than 30000",
         [](auto& level) {
             // The sum runs over separate groups: 100 in the first and 29901 in the new one make
             // 30001.
             level.tileGroups->Add({{NewTile(TileType::MatchableRed, 29901)}, {}});
         }},
        {"weights add up to more than 30000",
         [](auto& level) {
             // The boost applies because the objective is the very tile that the group can drop.
             // Adding INT32_MAX to its weight of 100 would not fit into 32 bits, and still the
             // limit has to be reported.
             level.objectives = {{Objective::ObjectiveFromTile(TileType::MatchableRed), 5}};
             level.objectiveBoost = LevelObjectiveBoost{1, INT32_MAX};
         }},
        {"weights add up to more than 30000",
         [](auto& level) { (*level.spawnerGroups)[0].tiles.Add(NewTile(TileType::MatchableRed, 29901)); }},
        {"tile descriptor too deep",
         [](auto& level) {
             level.tileTypes[1].tiles = GenericList<GroupedTileType>::Filled(17, GroupedTileType(TileType::Chain));
         }},
        {"hit points out of range: MatchableRed-2147483648hp",
         [](auto& level) { level.tileTypes[1].tiles[0].hp = INT32_MIN; }},
        {"too many hit points: 200000000",
         [](auto& level) {
             // Overrides carry their values as text, so a range can be checked only once the text
             // has been read as a number.
             level.subGrids[0].grid->tileOverrides.Add({0, 0, {{{}, "hitPoints", "200000000"}}});
         }},
        {"objective value out of range: 2147483647",
         [](auto& level) {
             level.subGrids[0].grid->tileOverrides.Add({0, 0, {{{}, "objectiveValue", "2147483647"}}});
         }},
        {"override is no number: hitPoints",
         [](auto& level) {
             level.subGrids[0].grid->tileOverrides.Add({0, 0, {{{}, "hitPoints", ""}}});
         }},
        {"expansion area without a sub-grid of number 1",
         [](auto& level) {
             // The area has cells and an objective, but the only sub-grid is now number 2.
             level.subGrids[0].number = 2;
             level.subGrids[0].expansionAreas = {{{1, 2}, {{ObjectiveType::Dust, 1}}}};
         }},
    };
    for (const Broken& broken : cases) {
        LevelConfiguration level = SmallLevel();
        broken.breakIt(level);
        // The prefix is the same for each case, and the rest names the fault.
        EXPECT_EQ(level.CheckStructure(), std::string("Invalid level structure: ") + broken.problem);
    }
}

TEST(LevelConfiguration, OnlyObjectiveTilesWeighMoreByTheBoost) {
    LevelConfiguration level = SmallLevel();
    // Dust is no tile that the groups drop, so the boost is added to no weight and even INT32_MAX
    // or -1 does no harm. With the red tile as objective, the large boost is refused.
    level.objectives = {{ObjectiveType::Dust, 1}};
    for (const int32_t amount : {INT32_MAX, -1}) {
        level.objectiveBoost = LevelObjectiveBoost{1, amount};
        EXPECT_EQ(level.CheckStructure(), std::nullopt) << amount;
    }
}

TEST(LevelConfiguration, ListsThatChecksWalkMustBeInTheFile) {
    const auto read = [](const char* text) { return Base::fromJson<LevelConfiguration>(text); };
    // A group without "tiles", an area without "area" and objectives that are null all have to
    // fail on reading, because the checks walk these lists without asking whether they exist. An
    // empty list is fine, and so is an area that leaves its objectives out.
    for (const char* text : {R"({"tileGroups":[{}]})", R"({"subGrids":[{"expansionAreas":[{"objectives":[]}]}]})",
                             R"({"subGrids":[{"expansionAreas":[{"area":[1],"objectives":null}]}]})"})
        EXPECT_ANY_THROW(read(text)) << text;
    EXPECT_NO_THROW(read(R"({"tileGroups":[{"tiles":[]}],"subGrids":[{"expansionAreas":[{"area":[]}]}]})"));
}

TEST(LevelConfiguration, CellsOfAnAreaMayLieBeyondTheLayout) {
    LevelConfiguration level = SmallLevel();
    level.subGrids[0].number = 1;
    // Four tiles cover the top row and (0, 0), so (1, 0) and (2, 0) have none. Area cells count
    // from the bottom row, unlike the layout: 1 and 2 are just these two cells. The area hides
    // them, so the layout may leave them out.
    level.subGrids[0].grid->tiles = {1, 1, 1, 1};
    level.subGrids[0].expansionAreas = {{{1, 2}, {{ObjectiveType::Dust, 1}}}}; // the end of the bottom row
    EXPECT_EQ(level.CheckStructure(), std::nullopt);
    level.subGrids[0].expansionAreas[0].objectives.Clear(); // such an area hides nothing
    EXPECT_NE(level.CheckStructure(), std::nullopt);
}

TEST(LevelConfiguration, JsonLeavesOutWhatIsAtItsDefault) {
    LevelConfiguration level = SmallLevel();
    level.name = "small";
    // This boost, the placement without cells and the empty conditions must all be missing from
    // the text, although they have been set. A difficulty of 0 and the null lists of the sub-grid
    // are written all the same.
    level.objectiveBoost = LevelObjectiveBoost{0, 20};
    level.preGameBoosterPlacement = {{"any", {}}};
    (*level.tileGroups)[0].conditions.emplace();
    const std::string text =
        R"({"name":"small","difficulty":0,"width":3,"height":2,"tileTypes":[{"tiles":[{"type":"None"}]},)"
        R"({"tiles":[{"type":"MatchableRed"}]}],"layerTypes":["Dust"],"tileGroups":[{"tiles":[{"tile":{"tiles":)"
        R"([{"type":"MatchableRed"}]},"probability":100}]}],"spawnerGroups":[{"tileGroups":[{"group":0,"weight":100}]}],)"
        R"("subGrids":[{"number":1,"grid":{"spawners":[0,0,0],"tiles":[1,1,1,1,1,0],"layerStacks":[[0]]},)"
        R"("cascade":null,"forcedMoves":null,"multiGridTiles":null,"multiGridLayers":null}],"turns":10,)"
        R"("objectives":[{"type":"Red","target":5}]})";
    EXPECT_EQ(Base::toJson(level), text);
    // Compares texts and not levels, because values that were left out do not come back on
    // reading.
    EXPECT_EQ(Base::toJson(Base::fromJson<LevelConfiguration>(text)), text);
}

TEST(TileDescriptor, IdDependsOnDepthAndSumOfTypes) {
    using enum TileType;
    // The ids fit 200 * (2^depth - 1) plus the sum of the types' numbers. With None as 0, four
    // levels give 200 * 15 = 3000 and five give 200 * 31 = 6200. An id is not unique: two
    // different pairs share 700, as their types have the same sum.
    const std::pair<Composite, int32_t> cases[] = {
        {Descriptor({MatchableRed}), 201},
        {Descriptor({Chain, MatchableRed}), 700},
        {Descriptor({Empty, MatchableGreen}), 700},
        {Descriptor({Chain, MatchableRed, Empty}), 1598},
        {Descriptor({None, None, None, None}), 3000},
        {Descriptor({None, None, None, None, None}), 6200},
    };
    for (const auto& [descriptor, id] : cases) EXPECT_EQ(descriptor.GetCompositeTileTypeId(), id);
}

TEST(TileDescriptor, ChainIsADeepCopyThatCarriesItsId) {
    const Composite stored = Descriptor({TileType::Chain, TileType::MatchableRed});
    const auto chain = stored.BuildHierarchy();
    // The tile inside remembers the id of the whole chain as its id on spawn. With false as the
    // argument its current id stays at -1, and a descriptor without tiles builds no chain at all.
    EXPECT_EQ(chain->CompositeTileTypeId(), 700);
    EXPECT_EQ(chain->child->CompositeTileTypeIdOnSpawn(), 700);
    EXPECT_EQ(stored.BuildHierarchy(false)->child->CompositeTileTypeId(), -1);
    EXPECT_EQ(Composite().BuildHierarchy(), nullptr);
    EXPECT_EQ(Composite(*chain), stored);

    // Copying must duplicate the child too: were it shared, the new hit points would show up in
    // the original. The comparison has to go down to the children to notice the difference.
    GroupedTileType copy = *chain;
    copy.child->hp = 5;
    EXPECT_EQ(chain->child->hp, 1);
    EXPECT_NE(copy, *chain);

    GroupedTileType content = *copy.child; // the frame is gone
    // Recomputing changes only the current id, from the tile as it now stands alone: 201 for red.
    // The id on spawn still tells of the chain it came from.
    content.RecomputeCompositeTileTypeId();
    EXPECT_EQ(content.CompositeTileTypeId(), 201);
    EXPECT_EQ(content.CompositeTileTypeIdOnSpawn(), 700);
}

TEST(TileDescriptor, TheFirstListThatBothHaveDecidesEquality) {
    GroupedTileType a(TileType::BlockConsumer), b = a;
    a.consumes = b.consumes = {{ObjectiveType::Red, 3}};
    a.path = {{1, 1}};
    // The consumed objectives agree, and that settles it: the path that only one of the two has is
    // not looked at.
    EXPECT_EQ(a, b);
    // Now only one side consumes anything, which makes the two unequal.
    b.consumes.Clear();
    EXPECT_NE(a, b);
    a.consumes.Clear();
    EXPECT_NE(a, b); // now the paths count
}

} // namespace
} // namespace Core::GameShared
