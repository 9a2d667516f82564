/*
 * Drives the level editor through its interface and checks the level data, the files on disk and
 * the play that follows. A test opens an EditorApp, clicks, types and paints by object path or
 * tool name, then reads the result from the level, a label or a file. Tests that play go from the
 * editor into the game scene and wait for a dialog, where false starts another try and true
 * returns to the editor. A seeded random run works the same panels in no fixed order and checks
 * that the editor comes back with its work kept.
 */
#include "client/data/configuration/game_data.h"
#include "client/data/player.h"
#include "client/devtools/level_editor/editor_app.h"
#include "client/devtools/level_editor/file_panel.h"
#include "client/devtools/level_editor/level_files.h"
#include "client/devtools/level_editor/markers.h"
#include "client/devtools/level_editor/names.h"
#include "client/devtools/level_editor/play_mode.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/support/pupil.h"
#include "client/support/wild_player.h"
#include "client/support/world_app.h"
#include "client/world/level_tutorials/ftue.h"
#include "core/board/config/grid_object_editor.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/meta/config/master_configuration.h"
#include "core/rules/bot/level_play.h"
#include "core/rules/bot/tessik.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/end_condition.h"
#include "engine/content/files.h"
#include "engine/device/screen.h"
#include "engine/interface/text_input.h"

#include <gtest/gtest.h>
#include <set>

namespace Dunmere::LevelEditor {
namespace {

// Swipes the move that the engine suggests, so the board has to offer one. The press and the drag
// fall in different frames, and half a second passes after the release before the wait for the
// next turn begins.
void makeAMove(EditorApp& app) {
    const auto hint = app.engine().GetSuggestedMove(false);
    app.press(app.on(hint->source));
    app.step();
    app.move(app.on(hint->target));
    app.run(0.1f);
    app.release();
    app.run(0.5f);
    app.untilTurn();
}

// Gives the dialog 3600 frames to open, so that a missing one fails the test instead of hanging
// it. The ASSERT returns from this helper alone; the calling test goes on.
void untilAsked(EditorApp& app, const std::string& title) {
    for (int frame = 0; frame < 60 * 60 && !Engine::Dialogs::isOpen(); ++frame) app.step();
    ASSERT_TRUE(Engine::Dialogs::isOpen());
    EXPECT_EQ(Engine::Dialogs::asked().back().title, title);
}

TEST(LevelEditor, ADesignerMakesPlaysAndSavesALevel) {
    EditorApp app("saga/07");
    EXPECT_EQ(app.text("Bar/Title"), "levels/saga/07.json");
    app.click("Bar/New");
    app.set("width", "9");
    // Column 8 is the last of nine. The stroke has two mouse positions, so the random tile found
    // at 8, 4 shows that the editor fills in the cells between them.
    app.paint("Random of tile group 1", {{8, 0}, {8, 7}});
    app.paint("Booster bomb", {{1, 6}});
    app.paint("Chain 2 hp", {{1, 6}});
    // The pie takes two by two cells, to the right and down from 4, 6, so its far corner at 5, 5
    // holds a Reference.
    app.paint("Pie 4 hp", {{4, 6}});
    // The net is painted before the dust, yet the stack reads Dust, Net1HP: layers stand in an
    // order of their own, not in that of painting.
    app.paint("Net 1HP", {{0, 0}});
    app.paint("Dust", {{0, 0}, {3, 0}});
    // A closed loop around four by two cells, which gives the eight conveyors counted below.
    app.paint("Belt (drag)", {{2, 2}, {5, 2}, {5, 3}, {2, 3}, {2, 2}});
    EXPECT_EQ(TileName(app.tile({8, 4})), "Matchable random");
    EXPECT_EQ(TileName(app.tile({1, 6})), "Chain 2 hp + Booster bomb");
    EXPECT_EQ(TileName(app.tile({5, 5})), "Reference");
    EXPECT_EQ(app.layers({0, 0}), (GenericList<LayerType>{LayerType::Dust, LayerType::Net1HP}));
    EXPECT_EQ(Engine::findAll<LevelEditorConveyor>().size(), 8u);

    app.click("Boards/Add");
    app.paint("Mud", {{3, 3}});
    app.click("Boards/Tabs/1");
    app.set("moves", "1");
    app.clickRow("objectives/Add");
    app.choose("objectives.1.type", "Dust");
    app.set("objectives.1.target", "4");
    // Text that is no number leaves the target at 4.
    app.set("objectives.1.target", "many");
    // The added objective was row 1; once row 0 is gone it is the sole one left.
    app.clickRow("objectives.0/Remove");
    app.clickRow("PreGameBoosterLightning/Value");
    app.click("Settings/Tabs/Board");
    app.clickRow("goalLayers/Add");
    app.choose("goalLayers.0", "Dust");
    EXPECT_EQ(app.level().config.objectives, (GenericList<Objective>{{ObjectiveType::Dust, 4}}));

    // Both texts are taken before the play, to show afterwards that it changed neither the level
    // nor the player's save.
    const std::string made = Base::toJson(app.level().levelConfig);
    const std::string save = Base::toJson(Player::Instance()->Data());
    app.click("Bar/Play");
    app.untilTurn();
    EXPECT_TRUE(GameScene::Instance()->GameStateManager()->IsLevelEditor());
    EXPECT_EQ(app.engine().SessionConfiguration().preGameBoosters[0].id, "PreGameBoosterLightning");
    // With moves set to 1, this move ends the try. The answer false starts another with one move
    // again, and true after that one leaves for the editor.
    makeAMove(app);
    untilAsked(app, "Out of moves");
    app.answer(false);
    app.run(2);
    app.untilTurn();
    EXPECT_EQ(app.engine().MovesLeft(), 1);
    makeAMove(app);
    untilAsked(app, "Out of moves");
    app.answer(true);
    app.untilEditor();
    EXPECT_EQ(Base::toJson(app.level().levelConfig), made);
    EXPECT_EQ(Base::toJson(Player::Instance()->Data()), save);
    EXPECT_EQ(app.text("Bar/Title"), "New level *");

    app.set("moves", "30");
    app.saveAs("saga/new");
    EXPECT_EQ(app.text("Bar/Title"), "levels/saga/new.json");
    const auto file = std::make_shared<LevelConfiguration>(LevelFiles::Read("levels/saga/new.json"));
    EXPECT_EQ(std::tie(file->name, file->revision), std::tuple("levels/saga/new.json", 1));
    // The saved file is played by a bot without the editor, under a fixed random seed, and its
    // first objective has to gain some progress.
    Core::GameShared::LevelPlay play(
        {.sessionConfig = {.randomSeed = 3}, .levelConfig = file, .masterConfig = Player::Instance()->MasterConfig()});
    const auto& behaviour = Data::GameData::Get()->GetTessikConfiguration(0);
    Core::GameShared::Tessik bot(behaviour.configuration, behaviour, 1);
    bot.Init(&play.Engine());
    while (!bot.IsDone()) bot.Step(true);
    EXPECT_GT(play.Engine().GetObjectiveStatus()[0].current, 0);

    const auto written = Engine::Files::read(app.project() + "/levels/saga/new.json");
    // The bulb lacks its bubble wrap, so the save is refused and the file keeps its old text. With
    // the wrap the next save gives revision 2, not 3, as the refused one did not count.
    app.paint("Light bulb", {{7, 1}});
    app.click("Bar/Save");
    EXPECT_EQ(app.text("Status/Message"), "Light bulb not in bubble wrap in grid 1 at 7, 1");
    EXPECT_EQ(Engine::Files::read(app.project() + "/levels/saga/new.json"), written);
    app.paint("Bubble wrap", {{7, 1}});
    app.click("Bar/Save");
    EXPECT_EQ(LevelFiles::Read("levels/saga/new.json").revision, 2);
}

TEST(LevelEditor, OneBoardIsPlayedAndTakenAsItStood) {
    EditorApp app("mechanics/three_boards");
    // Tabs count from 1, so this is board(1) below.
    app.click("Boards/Tabs/2");
    app.click("Bar/PlayBoard");
    app.untilTurn();
    EXPECT_FALSE(app.engine().IsMultiGrid());
    EXPECT_EQ(app.engine().MovesLeft(), 2);
    makeAMove(app);
    GameScene::Instance()->GameStateManager()->CheatWin();
    untilAsked(app, "Won");
    // Read before the answer, because the answer ends the play that this grid belongs to.
    const TileType played = app.engine().GetGridCopy()->Get(3, 3)->Tile()->Type();
    app.answer(true);
    app.untilEditor();

    // One board was played alone, but the level must still hold its other two.
    ASSERT_EQ(app.level().subGrids.Count(), 3);
    app.click("Bar/Take");
    app.answer(true);
    EXPECT_EQ(OuterType(app.board(1).grid->tiles[app.level().grid.ToIndex({3, 3})]), played);
    app.click("Bar/Save");
    EXPECT_EQ(app.text("Status/Message"), "Saved as revision 1");
}

TEST(LevelEditor, PiecesOfSeveralCellsComeAndGoWhole) {
    EditorApp app;
    // The stroke overshoots to 3, 7 and turns back, which takes that cell out of the hose again.
    // The path lists the cells after the start, from 1, 7 to the end at 2, 5.
    app.paint("Fire hose (drag)", {{0, 7}, {3, 7}, {2, 7}, {2, 5}});
    EXPECT_EQ(app.tile({0, 7}).tiles[0].path, (GenericList<Point>{{1, 7}, {2, 7}, {2, 6}, {2, 5}}));
    EXPECT_EQ(OuterType(app.tile({2, 5})), TileType::FireHoseEnd);
    EXPECT_EQ(OuterType(app.tile({3, 7})), TileType::MatchableRandom);
    // The stroke runs on to 7, 6 and lays pies two cells wide at columns 2, 4 and 6. The first
    // covers two cells of the hose, and the hose's start at 0, 7 goes with them.
    app.paint("Pie 4 hp", {{2, 6}, {7, 6}}); // over the hose
    EXPECT_EQ(OuterType(app.tile({0, 7})), TileType::MatchableRandom);
    EXPECT_EQ(OuterType(app.tile({4, 6})), TileType::Pie);
    // Shift erases. 5, 5 is the far corner of the pie at 4, 6, and the whole piece goes.
    app.stroke({{5, 5}}, true);
    EXPECT_EQ(OuterType(app.tile({4, 6})), TileType::MatchableRandom);

    app.paint("Blinders hz root", {{4, 3}});
    // Drawn to the left of the root, the blinders take the inverted type.
    app.paint("Blinders hz", {{3, 3}, {2, 3}});
    EXPECT_EQ(app.layers({2, 3}), GenericList<LayerType>{LayerType::BlindersHzInv});
    app.paint("Reveal 3x2", {{5, 1}});
    // The stroke ends one cell past column 7, the last one, so the belt warps out to the right.
    app.paint("Belt (drag)", {{5, 2}, {8, 2}});
    EXPECT_EQ(app.board().conveyorBeltConfigs[0].warpOut, WarpDirection::Right);

    // Seven columns cut off column 7. The pie at 2, 6 stays, while the pie at 6, 6, the reveal
    // over columns 5 to 7 and the belt reach into the lost column and go whole.
    app.set("width", "7");
    app.answer(true);
    EXPECT_EQ(OuterType(app.tile({2, 6})), TileType::Pie);
    EXPECT_EQ(OuterType(app.tile({6, 6})), TileType::MatchableRandom);
    EXPECT_TRUE(app.layers({5, 1}).IsEmpty());
    EXPECT_TRUE(app.board().conveyorBeltConfigs.IsEmpty());
}

TEST(LevelEditor, ShrinkingLeavesNoPartOfAPieceWhoseFirstCellGoes) {
    EditorApp app;
    app.paint("Pie 4 hp", {{0, 7}});
    app.paint("Fire hose (drag)", {{4, 7}, {4, 4}});
    // Cuts off row 7, where both pieces begin. Their cells in the rows below, such as 0, 6 and 4,
    // 4, must turn back into random tiles.
    app.set("height", "7");
    app.answer(true);
    ASSERT_EQ(app.level().grid.height, 7);
    for (const auto& tile : app.board().grid->tiles) EXPECT_EQ(TileName(tile), "Matchable random");
}

TEST(LevelEditor, ABoardThatTheRulesRefuseIsNeitherSavedNorPlayed) {
    EditorApp app("mechanics/three_boards");
    app.click("Boards/Tabs/2");
    // A hose of a single cell has no path, which is what the rules refuse.
    app.paint("Fire hose (drag)", {{3, 3}});
    for (const char* button : {"Bar/Save", "Bar/Play"}) {
        app.click(button);
        EXPECT_EQ(app.text("Status/Message"), "Board 2: Shrinking tile path is missing a path");
    }
    EXPECT_EQ(LevelFiles::Read("levels/mechanics/three_boards.json").revision, 0);
    EXPECT_FALSE(SceneManager::Instance()->IsChangingScene());
}

TEST(LevelEditor, EachTryTeachesAnewAndLeavesTheSaveAlone) {
    EditorApp app("saga/01", {.isTaught = true});
    const std::string save = Base::toJson(Player::Instance()->Data());
    app.click("Bar/Play");
    // The first try is answered with false and starts again, the second with true and leaves. The
    // lessons must run in both, so the first try may not count as having taught them.
    for (const bool isLast : {false, true}) {
        for (int frame = 0; frame < 60 * 20 && !FTUE::IsRunning(); ++frame) app.step();
        ASSERT_TRUE(FTUE::IsRunning());
        untilTurnByLessons(app);
        const auto level = GameScene::Instance()->GameStateManager();
        ASSERT_TRUE(level->HasForcedMoves());
        const auto move = *level->ForcedMove();
        WildPlayer(app, 1).swipe({move.source, move.target});
        level->CheatWin();
        untilAsked(app, "Won");
        app.answer(isLast);
    }
    app.untilEditor();
    EXPECT_EQ(Base::toJson(Player::Instance()->Data()), save);
}

TEST(LevelEditor, ASecondFingerDoesNothingAndTheBackKeyClosesTheFiles) {
    EditorApp app("mechanics/three_boards");
    app.take("Walnut");
    // A copy, since tile() returns a reference and the check below would otherwise compare the
    // cell with itself.
    const auto before = app.tile({4, 4});
    app.press(app.onCell({2, 2}), 0);
    app.step();
    // Finger 1 lands while finger 0 is still down, and the cell under it must stay as it was.
    app.press(app.onCell({4, 4}), 1);
    app.step();
    for (const int finger : {0, 1}) app.release(finger);
    app.step();
    EXPECT_EQ(OuterType(app.tile({2, 2})), TileType::Walnut);
    EXPECT_EQ(app.tile({4, 4}), before);

    app.click("Bar/Open");
    app.key(Engine::Key::Back);
    app.step();
    EXPECT_FALSE(app.find("Screen/Files")->isActive());
}

TEST(LevelEditor, TheWindowMayCloseWhileANumberIsTyped) {
    EditorApp app;
    app.clickRow("moves/Value");
    // No Enter follows, so the text is still being edited when the app quits.
    app.type("5");
    app.step();
    app.quit(); // the level goes before the input, which then hands in its text
}

// The parameter seeds the random player and also picks the level to start from.
class WildDesigner : public testing::TestWithParam<int> {};
// One seed runs by default. LONG_TESTS, whatever its value, makes it thirty, which goes through
// the five levels six times.
INSTANTIATE_TEST_SUITE_P(Seed, WildDesigner, testing::Range(0, std::getenv("LONG_TESTS") ? 30 : 1));

// Whatever was done, the editor comes back, and "Restore" would find the last work.
TEST_P(WildDesigner, MeetsNoDeadEndAndLosesNothing) {
    const char* const levels[] = {"mechanics/three_boards", "saga/44", "", "saga/18", "mechanics/tall_board"};
    EditorApp app(levels[GetParam() % 5]);
    WildPlayer wild(app, unsigned(GetParam()));
    const auto anywhere = [&] {
        // Drawn in a statement of its own, because the order in which arguments are evaluated is
        // unspecified and a seed has to give the same places with any compiler.
        const int x = wild.below(Engine::Screen::width());
        return Vector2(float(x), float(wild.below(Engine::Screen::height())));
    };
    // Taps a random widget of one type below a panel, or does nothing if the panel or such widgets
    // are missing. The unnamed pointer is passed as null and serves to deduce the type.
    const auto anyOf = [&]<class Widget>(const std::string& path, Widget*) {
        const auto panel = app.find("Screen/" + path);
        const auto widgets = panel ? panel->template getAllInChildren<Widget>() : std::vector<Ref<Widget>>();
        if (widgets.empty()) return;
        const auto widget = widgets[std::size_t(wild.below(int(widgets.size())))];
        app.scrollTo(widget->object());
        // scrollTo may run a frame, in which the widget can disappear, hence the second look at
        // it.
        if (widget) wild.tap(onScreen(widget->object()), 0);
    };
    const auto anyButtonOf = [&](const std::string& path) { anyOf(path, static_cast<Engine::Button*>(nullptr)); };
    const auto stroke = [&] {
        // One stroke in five erases. The key is set anew for each stroke, so it does not stay down
        // by accident.
        Engine::Input::holdShift(wild.below(5) == 0);
        // Keeps strokes near the middle. On a screen 1000 wide they start from 250 to 650 and go
        // at most 150 either way, so they end between 100 and 800.
        const Vector2 from = anywhere() * 0.4f + Engine::Screen::size() * 0.25f;
        wild.drag(from, from + (anywhere() - Engine::Screen::size() / 2) * 0.3f, 0);
    };
    wild.addAntic(25, stroke);
    // The stroke follows the palette tap at once, so that a newly chosen tool gets used.
    wild.addAntic(25, [&] { anyButtonOf("Palettes"), stroke(); });
    wild.addAntic(25, [&] { anyButtonOf("Settings"); });
    wild.addAntic(4, [&] { anyButtonOf("Bar"); });
    wild.addAntic(4, [&] { anyButtonOf("Boards"); });
    wild.addAntic(4, [&] { wild.hurry(); });
    wild.addAntic(10, [&] { // and does not end it
        const char* const texts[] = {"0", "1", "3", "7", "9", "-2", "99999", "x", ""};
        anyOf("Settings", static_cast<Engine::TextInput*>(nullptr));
        app.key(Engine::Key::SelectAll);
        app.type(texts[wild.below(int(std::size(texts)))]);
    });
    for (int antic = 0; antic < 400 && !HasFailure(); ++antic) {
        // An open dialog is answered about half the time; otherwise the next antic meets it still
        // open.
        if (Engine::Dialogs::isOpen() && wild.below(2)) {
            wild.liftFingers();
            // The number turns into a bool: 0 picks the other button, 1 and 2 confirm, so two
            // answers in three confirm.
            app.answer(wild.below(3));
        }
        if (wild.below(3) == 0 && app.find<FilePanel>()) anyButtonOf("Files");
        wild.act();
        app.log().has(Engine::Log::Exception, "Invalid forced move"); // a play says so, rightly
        app.log().has(Engine::Log::Error, "Invalid forced move");
    }

    wild.liftFingers();
    // Leads out of any play or dialog by confirming and by tapping buttons. The bound of 200 tries
    // turns a dead end into a failure of untilEditor below.
    for (int tries = 0; tries < 200 && (PlayMode::Get().isOn || Engine::Dialogs::isOpen()); ++tries) {
        Engine::Dialogs::isOpen() ? app.answer(true) : wild.tapAnyButton();
        app.run(0.3f);
    }
    app.untilEditor();
    if (!app.text("Bar/Title").ends_with("*")) return;
    // Read before the level is applied once more. If applying changed the file, the last edit had
    // not been kept there yet.
    const auto kept = Engine::Files::read(app.project() + "/../Temp/level.tmp.json");
    app.level().ApplyToLevelConfig();
    EXPECT_EQ(Engine::Files::read(app.project() + "/../Temp/level.tmp.json"), kept);
}

TEST(LevelEditor, CellsAreasAndTheRefillAreSet) {
    EditorApp app;
    app.paint("New hidden area", {{0, 0}, {1, 0}});
    // Stored as 10: cells are counted along the rows from the bottom left, eight to a row, and 1 *
    // 8 + 2 = 10.
    app.paint("Place of Lightning", {{2, 1}});
    app.paint("Select", {{3, 4}});
    // Groups are shown from 1 and stored from 0, so the typed 2 is read back as 1.
    app.set("tile.0.tileGroup", "2");
    app.clickRow("tileOverrides/Add");
    app.set("tileOverrides.0.name", "hitPoints");
    // From here the strokes edit the refill instead of the board. Erasing the red in the first
    // cell lets the blue move up to the front.
    app.click("Boards/Refill");
    app.paint("Matchable red", {{0, 0}});
    app.paint("Matchable blue", {{1, 0}});
    app.stroke({{0, 0}}, true);

    const LevelConfiguration& level = app.level().levelConfig;
    EXPECT_EQ(level.subGrids[0].expansionAreas[0].area, (GenericList<int>{0, 1}));
    EXPECT_EQ(Base::toJson(level.preGameBoosterPlacement), R"([{"id":"PreGameBoosterLightning","points":[10]}])");
    EXPECT_EQ(app.tile({3, 4}).tiles[0].tileGroup, 1);
    EXPECT_EQ(Base::toJson(level.subGrids[0].grid->tileOverrides),
              R"([{"x":3,"y":4,"fields":[{"componentType":"None","name":"hitPoints","value":""}]}])");
    EXPECT_EQ(app.board().cascade,
              GenericList<CompositeGroupedTileType>{CompositeGroupedTileType(TileType::MatchableBlue)});
}

TEST(LevelEditor, WorkIsNotLost) {
    EditorApp app("levels/saga/07.json");
    app.paint("Walnut", {{3, 3}});
    app.click("Bar/New");
    app.answer(false);
    // The single tile points to entry 5 of a list of tile types that the file does not have, so
    // loading it must fail.
    Engine::Files::write(app.project() + "/levels/broken.json",
                         R"({"width":1,"height":1,"subGrids":[{"grid":{"tiles":[5]}}]})");
    app.click("Bar/Open");
    EXPECT_FALSE(app.find("Screen/Files/Window/Scroll/View/Content/order"));
    app.click("Files/Window/Scroll/View/Content/broken");
    app.answer(true);
    EXPECT_NE(app.text("Status/Message"), "");
    // The first is a name that the file list leaves out too, the second would lead out of the
    // levels folder.
    for (const std::string name : {"order", "../outside"}) {
        app.saveAs(name);
        EXPECT_EQ(app.text("Status/Message"), "Not a name for a level: " + name);
    }
    // This level exists already, so the editor asks first, and false leaves both the file and the
    // unsaved work as they were.
    app.saveAs("saga/08");
    app.answer(false);
    EXPECT_EQ(LevelFiles::Read("levels/saga/08.json").revision, 0);
    EXPECT_EQ(app.text("Bar/Title"), "levels/saga/07.json *");

    app.click("Bar/Open");
    // The list names its entries with a dot for the slash, since a slash separates objects in a
    // path.
    app.click("Files/Window/Scroll/View/Content/saga.09");
    app.answer(true);
    EXPECT_EQ(app.text("Bar/Title"), "levels/saga/09.json");
    app.click("Bar/Restore");
    EXPECT_EQ(app.text("Bar/Title"), "levels/saga/07.json *");
    EXPECT_EQ(OuterType(app.tile({3, 3})), TileType::Walnut);
}

TEST(LevelEditor, TheWheelZoomsAndTheRightButtonMoves) {
    EditorApp app("mechanics/tall_board");
    // The distance to the next cell is the width of a cell on the screen, which measures the zoom.
    // The cell under the pointer has to stay there while the wheel turns.
    const Vector2 place = app.onCell({2, 3});
    const float before = app.onCell({3, 3}).x - place.x;
    Engine::Input::mouse(place, false, false);
    Engine::Input::turnWheel(4);
    app.step();
    EXPECT_GT(app.onCell({3, 3}).x - place.x, before * 1.5f);
    EXPECT_TRUE(app.text("Status/PointedAt").starts_with("(2, 3)"));
    // The right button goes down at the first place and is held to the second. The board must
    // follow by 40, 90 within half a pixel, and the title gains no asterisk, as moving the view is
    // no edit.
    for (const Vector2 mouse : {place, place + Vector2(40, 90)}) {
        Engine::Input::mouse(mouse, false, true);
        app.step();
    }
    EXPECT_LT((app.onCell({2, 3}) - place - Vector2(40, 90)).length(), 0.5f);
    EXPECT_EQ(app.text("Bar/Title"), "levels/mechanics/tall_board.json");
}

TEST(LevelEditor, EveryPieceHasAToolThatPaintsIt) {
    EditorApp app;
    std::set<TileType> tiles;
    std::set<LayerType> layers;
    const auto tools = app.find("Screen/Palettes/Scroll/View/Content")->getAllInChildren<Engine::Button>();
    std::vector<std::string> names;
    for (const auto& tool : tools) names.push_back(tool->name());
    // The tools paint the same cell one after another, so each piece has to replace or join what
    // the previous one left.
    for (const std::string& name : names) {
        if (name == "New hidden area") continue; // changes the tools
        app.paint(name, {{3, 4}});
        tiles.insert(OuterType(app.tile({3, 4})));
        layers.insert(app.layers({3, 4}).begin(), app.layers({3, 4}).end());
    }
    for (const auto& group : Core::GameShared::GridObjectEditor::EDITOR_TILE_GROUPS) {
        for (const TileType type : group.tileTypes) EXPECT_TRUE(tiles.contains(type)) << Base::enumName(type);
    }
    EXPECT_EQ(layers.size(), Base::enumerationOf<LayerType>().entries().size() - 1); // all but None
}

TEST(LevelEditor, IsNotForPlayers) {
    EditorApp app("", {.hasCheats = false});
    // The constructor does not wait for the editor without cheats, so this gives the launch time
    // to show that nothing comes of it. Loading the scene by name must not draw anything either.
    app.run(1);
    EXPECT_FALSE(app.find<LevelEditorScene>());
    app.load("LevelEditor");
    app.run(0.1f);
    EXPECT_TRUE(app.drawn().empty());
}

} // namespace
} // namespace Dunmere::LevelEditor
