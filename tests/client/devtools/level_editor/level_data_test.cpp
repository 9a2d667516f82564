/*
 * Checks that levels survive the way from file to editor data and back, and that the written form
 * is compact. Load turns the file's numbered tile and layer types into cells, ApplyToLevelConfig
 * writes them back, and the tests compare both sides by place and content, because the numbering
 * may differ. Further tests resize levels, provoke the faults that Validate reports, and compare a
 * board captured from play with its file.
 */
#include "client/data/configuration/game_data.h"
#include "client/devtools/level_editor/board_painter.h"
#include "client/devtools/level_editor/editor_app.h"
#include "client/devtools/level_editor/level_files.h"
#include "client/devtools/level_editor/names.h"
#include "core/board/control/grid_control.h"
#include "core/rules/gamelogic.h"

#include <gtest/gtest.h>
#include <set>

namespace Dunmere::LevelEditor {
namespace {

// What a level holds, by place, without the registries. Written apart from the conversions that it checks.
std::set<std::string> contentsOf(LevelConfiguration level) {
    std::set<std::string> contents;
    const auto at = [](int x, int y) { return " at " + Point(x, y).ToString() + " "; };
    for (auto& board : level.subGrids) {
        const std::string prefix = std::to_string(board.number);
        const auto add = [&](int entry, const std::string& what) {
            // Tiles and layers are stored from the top row down. In a level of eight by eight,
            // entry 10 is column 2 of the second row, so y is 8 - 1 - 1 = 6.
            contents.insert(prefix + at(entry % level.width, level.height - 1 - entry / level.width) + what);
        };
        for (int i = 0; i < board.grid->tiles.Count(); ++i) {
            const auto& tile = level.tileTypes[board.grid->tiles[i]];
            if (OuterType(tile) != TileType::None) add(i, Base::toJson(tile));
        }
        for (int i = 0; i < board.grid->layerStacks.Count(); ++i) {
            // Layers go into the set one by one, so their order within a stack is not compared.
            for (const int entry : board.grid->layerStacks[i]) add(i, LayerName(level.layerTypes[entry]));
        }
        for (int i = 0; i < board.cascade.Count(); ++i) {
            // The position is part of the text, so a refill in another order counts as different.
            contents.insert(prefix + " refill " + std::to_string(i) + Base::toJson(level.tileTypes[board.cascade[i]]));
        }
        // Builds the flow on this function's own copy of the level, so both sides are compared in
        // the same form.
        for (ConveyorBelt& belt : board.conveyorBelts) belt.BuildFlow();
        contents.insert(prefix + Base::toJson(board.conveyorBelts) + Base::toJson(board.grid->tileOverrides) +
                        Base::toJson(board.grid->componentOverrides) + Base::toJson(board.forcedMoves) +
                        Base::toJson(board.multiGridTiles) + Base::toJson(board.multiGridLayers));
        for (const auto& area : board.expansionAreas) {
            for (const int cell : area.area) {
                // Areas and placements count from the bottom row, unlike the tiles: cell 10 in a
                // level eight wide is 2, 1.
                contents.insert(prefix + at(cell % level.width, cell / level.width) + Base::toJson(area.objectives));
            }
        }
    }
    for (const auto& placement : level.preGameBoosterPlacement) {
        for (const int cell : placement.points)
            contents.insert(placement.id + at(cell % level.width, cell / level.width));
    }
    return contents;
}

// Empties the boards and the type lists, whose numbering may change, and leaves the settings to be
// compared as text.
std::string settingsOf(LevelConfiguration level) {
    level.tileTypes = {};
    level.layerTypes = {};
    level.subGrids = {};
    return Base::toJson(level);
}

TEST(LevelEditorData, EveryLevelGoesThereAndBack) {
    EditorApp app;
    LevelEditorLevelData& data = app.level();
    // An empty or short list would let the loop below pass without checking much.
    ASSERT_GT(LevelFiles::List().size(), 90u);
    for (const std::string& path : LevelFiles::List()) {
        SCOPED_TRACE(path);
        const LevelConfiguration original = LevelFiles::Read(path);
        data.Load(original, path);
        EXPECT_NO_THROW(data.Validate({}));
        app.find<EditorBoard>()->Show(data, data.subGrids.Count() - 1); // an error fails the test
        app.step();
        data.ApplyToLevelConfig();
        const std::string once = Base::toJson(data.CleanLevelConfig(false));
        EXPECT_EQ(contentsOf(data.levelConfig), contentsOf(original));
        EXPECT_EQ(settingsOf(data.levelConfig), settingsOf(original));
        EXPECT_FALSE(data.levelConfig.layerTypes.Contains(LayerType::Reference));

        // A second round has to give the very same text, so saving an unchanged level causes no
        // differences in its file.
        data.Load(Base::fromJson<LevelConfiguration>(once), path);
        data.ApplyToLevelConfig();
        EXPECT_EQ(Base::toJson(data.CleanLevelConfig(false)), once);

        // Two more columns and one more row renumber the cells, yet each piece must keep its
        // place. The new cells have to be empty, or they would show up as contents.
        data.ResizeGrid(original.width, original.height, original.width + 2, original.height + 1);
        EXPECT_EQ(contentsOf(data.levelConfig), contentsOf(original));
    }
}

TEST(LevelEditorData, TheFormOfTheFilesIsTidy) {
    using enum TileType;
    EditorApp app;
    LevelEditorLevelData& data = app.level();
    data.grid = {2, 2};
    // Cells are listed from the bottom left. The red with its own group named and the plain red
    // share one entry in the file, and the brick loses its group.
    app.board().grid = {
        .tiles = {{MatchableRed, MatchGroup::Red, 1},
                  {Chain, MatchGroup::Blue, 1},
                  {Brick, MatchGroup::Blue, 1},
                  CompositeGroupedTileType(MatchableRed)},
        .layers = {
            {LayerType::Net1HP, LayerType::Mud, LayerType::Dust, LayerType::Carpet}, {LayerType::Reference}, {}, {}}};
    app.board().conveyorBeltConfigs = {
        {.flowTiles = {{0, 0, -1, 0, 1, 0}, {1, 0, 0, 0, 1, 1}, {1, 1, 1, 0, 1, 2}}, .warpOut = WarpDirection::Above},
        {}};
    data.ApplyToLevelConfig();

    const auto& stored = data.levelConfig.subGrids[0];
    EXPECT_EQ(Base::toJson(data.levelConfig.tileTypes),
              R"([{"tiles":[{"type":"None"}]},{"tiles":[{"type":"MatchableRed"}]},)"
              R"({"tiles":[{"type":"Chain","group":"Blue"}]},{"tiles":[{"type":"Brick"}]}])");
    // The top row comes first: brick 3 and red 1, then red 1 and chain 2 below them.
    EXPECT_EQ(Base::toJson(stored.grid->tiles), "[3,1,1,2]");
    EXPECT_EQ(Base::toJson(data.levelConfig.layerTypes), R"(["None","Net1HP","Mud","Dust","Carpet"])");
    // The numbers follow the list of types, but the stack is sorted: Carpet 4, Mud 2, Dust 3,
    // Net1HP 1. A cell with nothing but a Reference is written as empty.
    EXPECT_EQ(Base::toJson(stored.grid->layerStacks), "[[],[],[4,2,3,1],[]]");
    // The second belt has no tiles and is dropped, and values at their defaults are left out. The
    // warp above the last tile, 1, 1, becomes the point 1, 2.
    EXPECT_EQ(Base::toJson(stored.conveyorBelts),
              R"([{"id":0,"flowTiles":[{"x":0,"y":0,"inY":0},{"x":1,"y":0},{"x":1,"y":1,"outX":1,"outY":2}],)"
              R"("warpOut":{"enabled":true,"point":{"x":1,"y":2}}}])");

    // Only the Reference is left now, so the whole list of stacks is written as empty instead of
    // four empty ones.
    app.board().grid->layers[0] = {};
    data.config.spawnerGroups.Add({.tileGroups = {{.group = 1}}});
    data.ApplyToLevelConfig();
    EXPECT_TRUE(data.levelConfig.subGrids[0].grid->layerStacks.IsEmpty());
    // Passes only if Validate throws a std::runtime_error with exactly this text; no throw at all
    // is a failure too.
    const auto expectFault = [&](const char* fault) {
        try {
            data.Validate({});
            ADD_FAILURE() << fault;
        } catch (const std::runtime_error& error) {
            EXPECT_STREQ(error.what(), fault);
        }
    };
    expectFault("Invalid tile group in spawner group #2");
    app.board().grid->tiles[3] = CompositeGroupedTileType(CascadeSource);
    // The faulty spawner group is still there, so this fault has to be reported ahead of it.
    app.board().grid->tiles[3].tiles[0].tileGroup = 2;
    expectFault("Cascade source of a missing spawner group in grid 1 at 1, 1");
}

TEST(LevelEditorData, ShrinkingDropsOnlyWhatFallsOutside) {
    EditorApp app;
    LevelEditorLevelData& data = app.level();
    app.board().grid->tileOverrides = {{1, 1, {}}, {7, 0, {}}};
    app.board().expansionAreas = {{.area = {{2, 3}, {7, 3}, {2, 7}}}};
    data.config.preGameBoosterPlacement = {{"Bomb", {7, 9}}};
    // ResizeGrid works on the stored level, so the edits are applied before it and loaded again
    // after it.
    data.ApplyToLevelConfig();
    data.ResizeGrid(8, 8, 5, 6);
    data.LoadFromLevelConfig();
    EXPECT_EQ(Base::toJson(app.board().grid->tileOverrides), R"([{"x":1,"y":1,"fields":[]}])");
    EXPECT_EQ(app.board().expansionAreas[0].area, (GenericList<Point>{{2, 3}}));
    // Cell 7 was column 7 and falls outside. Cell 9 was 1, 1 at eight to a row, which at five to a
    // row is 1 * 5 + 1 = 6.
    EXPECT_EQ(data.config.preGameBoosterPlacement[0].points, GenericList<int>{6});
}

TEST(LevelEditorData, ACapturedBoardKeepsEveryPiece) {
    EditorApp app;
    for (const std::string name : {"fire_hose", "blinders", "large_objects", "consumer", "reveals", "explosives"}) {
        SCOPED_TRACE(name);
        app.open("mechanics/" + name, 1);
        app.run(1.5f);
        const auto captured = LevelEditorLevelData::GetLayout(app.engine().GridControl().Grid(), nullptr, {});
        const auto file = Engine::make("File")->add<LevelEditorLevelData>();
        file->Load(LevelFiles::Read("levels/mechanics/" + name + ".json"), "");
        const auto& drawn = *file->subGrids[0].grid;
        for (int i = 0; i < drawn.tiles.Count(); ++i) {
            // The References that mark covered cells are left out of the captured side, as the
            // loaded layers do not list them.
            EXPECT_EQ(captured.layers[i].FindAll([](LayerType type) { return type != LayerType::Reference; }),
                      drawn.layers[i]);
            const GroupedTileType &before = drawn.tiles[i].tiles[0], &after = captured.tiles[i].tiles[0];
            // Play has turned random tiles into real ones, so there is nothing to compare.
            if (before.type == TileType::MatchableRandom) continue;
            EXPECT_EQ(std::tie(after.type, after.hp, after.consumes, after.path, after.itemGroups),
                      std::tie(before.type, before.hp, before.consumes, before.path, before.itemGroups));
        }
    }
}

// A layer that was hit is captured as the type that has its hit points.
TEST(LevelEditorData, EveryLayerHasAVariantForEachHit) {
    EditorApp app;
    for (const auto& rules : Data::GameData::Get()->GetStaticConfiguration()->layers) {
        const auto layer = Data::GameData::Get()->staticConfig->GetLayerData(rules.type);
        // A layer with three hit points is checked for 2 and 1, while one with a single hit point
        // needs no variant.
        for (int hp = 1; hp < rules.hitPoints; ++hp) {
            EXPECT_TRUE(layer->GetHitPointVariant(hp)) << Base::enumName(rules.type) << " " << hp;
        }
    }
}

} // namespace
} // namespace Dunmere::LevelEditor
