/*
 * Starts the game for a test, opens levels in it and checks that the board shows what the engine
 * holds. The constructor prepares cheats, server, preferences, clock, lessons and story before the
 * login begins, since the login and the first scenes already depend on them. open() loads a level
 * scene, untilTurn() steps until the player may act, and engine() and on() then give the rules and
 * the screen places to work with. expectBoardShowsEngine() compares the two sides object by object
 * and hands each view to expectInPlace(); it expects a board at rest, so it belongs after
 * untilTurn().
 */
#include "client/support/level_app.h"

#include "base/fields.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/data/player.h"
#include "client/devtools/cheats/cheat.h"
#include "client/framework/platform/kesmar_config.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/signals/world_scene_events.h"
#include "client/level/flows/developer_level_flows.h"
#include "client/level/game_scene.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/startup/start_without_splash.h"
#include "client/piece_visuals/blockers/box_of_stuff_visuals.h"
#include "client/piece_visuals/boosters/booster_animation_visuals.h"
#include "client/piece_visuals/objectives/objective_value_visuals.h"
#include "client/piece_visuals/sprites/consumer_visuals.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"
#include "client/playback/game_action_handler.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/story_manager.h"
#include "client/support/test_server.h"
#include "client/world/level_tutorials/ftue.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/power_up_config.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/pieces/consumer.h"
#include "engine/content/assets.h"
#include "engine/content/files.h"
#include "engine/device/dialogs.h"
#include "engine/device/preferences.h"
#include "engine/device/screen.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/interface/canvas.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <map>
#include <set>
#include <stdexcept>

namespace Dunmere {

namespace {

// One view shows the whole of a large object. The pieces of a blinder refer to each other too, but each has a view.
bool isCoveredPart(const Core::GameShared::GridObjectInstance& object, const Core::GameShared::GridObject& type) {
    // For these only the cell without a reference is expected to have a view; the cells that refer
    // to it are covered by that view. Objects of one cell are expected one by one, whether they
    // refer to another or not.
    return object.Reference() >= 0 && (type.Width() > 1 || type.Height() > 1);
}

} // namespace

// The guide stays away, unless a test removes the preferences.
static void markWorldTutorialsAsSeen() {
    for (const std::string name : {"FirstAction", "FirstPlay", "SecondAction", "NextLevel", "BackToWorld", "Gift"}) {
        Engine::Preferences::set("FTUE" + name, 1);
    }
}

// The flag lives in two places, and the chain sets both, BuildInfo first and then the
// configuration, so that they agree. The constructor sets it for each app, on or off, so a value
// from an earlier test does not linger.
void setCheats(bool hasCheats) {
    *Kesmar::KesmarConfig::cheats = const_cast<BuildInfo*>(BuildInfo::Get())->cheats = hasCheats;
}

// Gives up after 3600 frames, a minute at 60 frames a second. It throws because it also runs in
// the constructor, where a mere test failure would let the test go on with a half-started game.
void untilLoggedIn(Engine::TestApp& app) {
    for (int frame = 0; frame < 60 * 60 && !PlayerLoginSystem::HasFinished(); ++frame) app.step();
    if (!PlayerLoginSystem::HasFinished()) throw std::runtime_error("The player login does not finish");
}

LevelApp::LevelApp(Engine::Drawing drawing, Vector2 screen)
    : LevelApp(GameOptions{.drawing = drawing, .screen = screen}) {}

LevelApp::LevelApp(const GameOptions& options)
    : TestApp({.types = clientTypes, .data = options.data, .drawing = options.drawing}), m_hasStory(options.hasStory) {
    setCheats(options.hasCheats);
    if (options.hasCheats && !options.showsCheats) Cheat::LeaveOutObjects();
    Engine::Screen::set(options.screen);
    if (options.server) options.server->connect(options.getsMail);
    if (!options.isTaught) markWorldTutorialsAsSeen();
    passTime(options.secondsLater);
    if (!options.isTaught) leaveOutLessons();
    leaveOutStory();
    if (options.server && options.acceptsTerms) {
        // Answers only the dialogs whose confirm button has one of these two texts. For the others
        // it gives no answer. A further language needs its own text here.
        Engine::Dialogs::setScript([](const Engine::Dialog& dialog) {
            const bool areTerms = dialog.confirm == "Accept" || dialog.confirm == "Einverstanden";
            return areTerms ? std::optional(Engine::Dialog::Answer::Confirm) : std::nullopt;
        });
    }
    // Without the wait the app is prepared but not started, and the test has to start it and bring
    // it to the login itself.
    if (!options.waitsForLogin) return;
    StartWithoutSplash();
    untilLoggedIn(*this);
}

// Each login loads it, and the world is the first to play it.
void LevelApp::leaveOutStory() {
    // The flag is read whenever a world scene starts, not when the handler is registered. The
    // handler holds this app, so it must not be called after the app is gone.
    Signals::Register<GameEvents::WorldScene::WorldSceneOnStart>([this] {
        if (!m_hasStory) Player::Instance()->StoryManager().Reset();
    });
}

static Ref<FTUEData> lessonData() { return Engine::Assets::get<FTUEData>("/lessons/FTUEData"); }

// Marking them as seen would not do: some are shown at every try.
void LevelApp::leaveOutLessons() {
    // The lessons are put aside before the list is emptied, as teachLessons() gives them back from
    // here.
    m_lessonsLeftOut = lessonData()->AllConfigs();
    lessonData()->SetConfigs({});
    Signals::Register<GameEvents::Ingame::GamelogicInitialized>([this](Ref<GameStateManager> game) {
        // The list alone is not enough: the level may have forced moves of its own. They are
        // reported as shown as soon as the game logic exists, though no lesson has run.
        if (isLeftOut(game->LevelConfiguration())) FTUE::ForcedMovesShown(game->LevelConfiguration().name);
    });
}

// Once teachLessons() has given the lessons back the list is empty, so this is false for every
// level and open() leaves the forced moves in.
bool LevelApp::isLeftOut(const LevelConfiguration& level) const {
    return std::ranges::any_of(m_lessonsLeftOut, [&](const auto& one) { return one.trigger.levelPath == level.name; });
}

// Call it once, and only for an app that left the lessons out. The exchange empties the store, so
// a second call would give the game an empty list and take the lessons away again.
void LevelApp::teachLessons() {
    lessonData()->SetConfigs(std::exchange(m_lessonsLeftOut, {}));
    if (FTUE::IsInstantiated()) FTUE::Instance()->DestroySingleton(); // it has copied the empty list
}

// Reads the file from the content folder below the working directory. If the level's lesson is
// left out, its first grid loses the forced moves, which would otherwise hold the player to the
// steps of a lesson that is not shown.
void LevelApp::open(const std::string& level, int seed) {
    const auto config = std::make_shared<LevelConfiguration>(
        Base::fromJson<LevelConfiguration>(*Engine::Files::read("content/levels/" + level + ".json")));
    if (isLeftOut(*config)) config->subGrids[0].forcedMoves.Clear();
    open(config, seed);
}

// Fills in by hand what entering a level gives the scene: the configuration, the seed and, for a
// replay, the log of inputs. The scene may not be there yet when this returns; untilTurn() and
// untilReplayed() allow for that.
void LevelApp::open(std::shared_ptr<const LevelConfiguration> level, int seed,
                    std::shared_ptr<InputLog> inputLogToRun) {
    const auto data = std::make_shared<GameScene::Data>();
    data->levelType = LevelType::Normal;
    data->levelData = std::make_shared<LevelEntryData>();
    data->levelData->entryResponse.levelConfig = std::move(level);
    data->levelData->entryResponse.sessionConfig.randomSeed = seed;
    data->levelData->inputLogToRun = std::move(inputLogToRun);
    // With a flow the scene stays when the level is over.
    const auto flow = std::make_shared<CheatLevelFlow>(LevelId::Make(1, 0), std::nullopt);
    // The meta game enters the level with the same flow that the scene gets, and does so before
    // the scene loads.
    Player::Instance()->GetMetaGame()->EnterLevel(*flow, {});
    data->levelData->levelFlow = flow;
    SceneManager::LoadScene<GameScene>(data, {.showSpinner = false});
}

// Steps until the log holds at least this many inputs and the turn has ended. The count is looked
// at first because turns also end between the commands. It gives up after 36000 frames, ten
// minutes at 60 a second.
void LevelApp::untilReplayed(int commands) {
    for (int frame = 0; frame < 60 * 600; ++frame) {
        step();
        const auto scene = GameScene::Instance();
        if (!scene || scene->GameStateManager()->Inputs().inputs.Count() < commands) continue;
        if (scene->GameStateManager()->IsTurnEnded()) return;
    }
    FAIL() << "The replay does not end";
}

bool LevelApp::isOver() { return engine().IsLevelCompleted() || engine().IsLevelFailed(); }

// Counts game time in frames of a sixtieth, so 10 seconds are about 600 steps however long they
// really take. If the time runs out, the test fails and names what still held the board up.
void LevelApp::untilTurn(float seconds) {
    for (float time = 0; time < seconds; time += 1 / 60.f) {
        step();
        // Fetched anew after each step, as a step may load or leave the scene.
        const auto scene = GameScene::Instance();
        if (!scene || !scene->GameStateManager()->Gamelogic() || scene->GameActionHandler()->IsBusy() ||
            scene->GridView()->IsTweeningObjectives()) {
            continue;
        }
        // After the end of a level the input may stay locked, so an engine at rest is enough then.
        // During play only an unlocked input counts.
        if (!scene->IsInputLocked() || (isOver() && engine().State() == Core::GameShared::GamelogicState::Idle)) return;
    }
    const auto scene = GameScene::Instance();
    std::string reason = !scene ? "there is no level" : scene->GameActionHandler()->IsBusy() ? "actions play" : "";
    if (scene && scene->GridView()->IsTweeningObjectives()) reason += " something flies";
    if (scene) {
        // Each lock has a tag, and the tags tell which part of the game still holds the input.
        for (const std::string& tag : scene->InputLocks()) reason += " " + tag;
    }
    FAIL() << "The player's turn does not come: " << reason;
}

// Needs a level whose game logic exists, which untilTurn() has waited for. The logic belongs to
// the scene, so ask again after another level has been opened and do not keep the reference.
Gamelogic& LevelApp::engine() { return *GameScene::Instance()->GameStateManager()->Gamelogic(); }

// Goes from the cell to a place on the board, from there to the world, and through the main camera
// to the screen, so a tap there hits the cell wherever the board stands.
Vector2 LevelApp::on(Point cell) {
    const auto board = GameScene::Instance()->GridView();
    return Engine::Camera::main()->worldToScreen(board->transform()->toWorld().point(board->PointToPosition(cell)));
}

// Reads the signals back from the log in the order they were written, and cuts off the common
// beginning, so that "Ingame." or "WorldScene." comes first. It relies on the exact wording of
// those log lines.
std::vector<std::string> LevelApp::signals() {
    const std::string begin = "[EventManager] Dunmere.GameEvents.";
    std::vector<std::string> signals;
    for (const std::string& line : log().texts(Engine::Log::Info)) {
        if (line.starts_with(begin)) signals.push_back(line.substr(begin.size()));
    }
    return signals;
}

// What a consumer still wants, and what a box still holds.
static void expectContentsShown(const GridObjectView& view, const Core::GameShared::TileInstance& tile) {
    if (const auto consumer = view.getInChildren<IConsumerVisuals>()) {
        EXPECT_EQ(consumer->HitPoints(), tile.GetComponent<Core::GameShared::ConsumerComponent>()->Counter());
    }
    if (const auto box = view.GetVisual<BoxOfStuffVisualsBase>()) {
        // One renderer is the box itself, and each hit point left adds one for a thing inside:
        // with 3 left there must be 4.
        EXPECT_EQ(int(box->getAllInChildren<Engine::Renderer>().size()), 1 + tile.HitPoints()) << box->name();
    }
}

void LevelApp::expectBoardShowsEngine() {
    if (isOver()) return; // the board leaves at once
    const auto board = GameScene::Instance()->GridView();
    std::map<int, std::string> expected; // id to place
    const auto grid = engine().GetGridCopy();
    for (int y = 0; y < grid->Height(); ++y) {
        for (int x = 0; x < grid->Width(); ++x) {
            const auto* cell = grid->Get(x, y);
            // A place without a cell is a hole in the board and holds nothing.
            if (!cell) continue;
            const std::string place = std::to_string(x) + ", " + std::to_string(y);
            if (const auto* tile = cell->Tile(); tile && !isCoveredPart(*tile, *tile->Tile()))
                expected[tile->Id()] = place;
            for (const auto* layer : cell->Layers()) {
                if (!isCoveredPart(*layer, *layer->Layer())) expected[layer->Id()] = place;
            }
        }
    }
    // Each view crosses its object off the list. What remains at the end exists in the engine but
    // is not shown.
    for (const auto& view : board->GetGridObjectViews<GridObjectView>()) {
        const Point cell = view->Position();
        const std::string place = std::to_string(cell.x) + ", " + std::to_string(cell.y);
        const auto found = expected.find(view->id);
        if (found == expected.end()) {
            const auto tile = Engine::as<TileView>(view); // generators stand in no cell
            // These have a view but no tile in the grid, so they are missing from the list without
            // being wrong.
            if (tile && tile->GroupedTile()->type == TileType::SpawnGroupGenerator) continue;
            ADD_FAILURE() << view->name() << " shows nothing that exists, at " << place;
            continue;
        }
        EXPECT_EQ(place, found->second) << view->name();
        // Once crossed off, the id is unknown, so a second view of the same object is reported as
        // showing nothing that exists.
        expected.erase(found);
        expectInPlace(*view);
        if (Engine::as<TileView>(view)) { // the copy of the grid has no components
            expectContentsShown(*view, *engine().GridControl().Grid().Get(cell.x, cell.y)->Tile());
        }
    }
    for (const auto& [id, place] : expected) ADD_FAILURE() << "Nothing shows object " << id << " at " << place;

    const auto playback = GameScene::Instance()->GameActionHandler();
    playback->LogLeasedActions(); // an error fails the test
    // From here on nothing may be left over from playing the actions: no waiting damage, no locked
    // tile, and nothing still moving.
    EXPECT_FALSE(playback->HasDamageWaiting());
    EXPECT_TRUE(board->LockedTiles().empty());
    EXPECT_FALSE(board->IsTweeningObjectives());
    EXPECT_FALSE(board->ElevationTweensRunning());
    for (const auto& status : engine().GetObjectiveStatus()) {
        const auto item = HudObjectiveList::Instance()->GetObjectiveItem(status.type);
        const std::string name(Base::enumName(status.type));
        if (!item) {
            ADD_FAILURE() << "No counter for " << name;
            continue;
        }
        // Both sides are cut off at the target, since either may count past it: 23 in the engine
        // and 20 on the counter agree for a target of 20.
        EXPECT_EQ(std::min(item->Status().current, status.target), std::min(status.current, status.target)) << name;
    }
}

// Surfaces, paths and detectors choose their orders themselves, but nothing stays lifted. A twin stands behind its
// piece, and their number before both.
static void expectRestingLayers(const GridObjectView& view) {
    // A renderer on any other layer was lifted for an animation and not put back.
    const std::set<std::string> resting = {"GridLayers", "GridMatchables", "GridGenerators"};
    for (const auto& renderer : view.getAllInChildren<Engine::Renderer>()) {
        const auto picture = Engine::as<Engine::SpriteRenderer>(renderer);
        // Particles choose their own layers, and a renderer without a sprite shows nothing that
        // could be in the wrong place.
        if (Engine::as<Engine::ParticleRenderer>(renderer) || (picture && !picture->sprite)) continue;
        EXPECT_TRUE(resting.contains(renderer->sortingLayer()))
            << view.name() << ", " << renderer->name() << " is on " << renderer->sortingLayer();
    }
    const auto value = view.GetVisual<ObjectiveValueVisuals>();
    const auto twin = value ? value->getInChildren<Engine::Renderer>() : nullptr;
    if (!twin) return;
    // The first visual of the view is taken as the piece itself, and the twin and the number are
    // measured against it.
    const auto piece = view.AllVisuals().front()->getInChildren<Engine::Renderer>();
    EXPECT_EQ(twin->sortingLayer(), piece->sortingLayer()) << view.name();
    EXPECT_LT(twin->sortingOrder(), piece->sortingOrder()) << view.name();
    if (const auto number = value->getInChildren<Engine::Canvas>()) {
        EXPECT_GT(number->sortingOrder(), piece->sortingOrder()) << view.name();
    }
}

// Finds what an animation has left behind: a shift from the cell, a changed scale, a wrong layer
// or a wrong order. The place may be off by less than a thousandth, but the scale must be exactly
// 1.
void LevelApp::expectInPlace(const GridObjectView& view) {
    const auto board = GameScene::Instance()->GridView();
    const Vector3 off = view.transform()->localPosition() - board->PointToPosition(view.Position());
    EXPECT_LT(off.length(), 1e-3f) << view.name() << " is not in its place";
    EXPECT_EQ(view.transform()->localScale(), Vector3(1, 1, 1)) << view.name();

    expectRestingLayers(view);

    int order = view.Sorting().order + GridView::GetSortingOrder(view);
    // Each layer in a cell has a span of ten orders: the one with index 2 starts 20 above the one
    // with index 0.
    if (const auto* layer = dynamic_cast<const LayerView*>(&view)) order += 10 * layer->IndexInCell();
    for (const auto& look : view.AllVisuals()) {
        // Every visual uses up a number, also one that is skipped below. From a start of 5, the
        // third visual is expected at 7 even if the second is not checked.
        const int expected = order++;
        const bool isAnimated = bool(Engine::as<AnimationVisuals>(look));
        // Only sprites, boxes and animations are held to this order; other visuals may choose
        // their own.
        if (!Engine::as<SpriteVisuals>(look) && !Engine::as<BoxOfStuffVisualsBase>(look) && !isAnimated) continue;
        const auto renderer = look->getInChildren<Engine::Renderer>();
        EXPECT_EQ(renderer->sortingLayer(), view.Sorting().layer) << view.name() << ", " << look->name();
        // A renderer may carry an offset of its own, which is taken off before the order is
        // compared.
        const int actual = renderer->sortingOrder() - Kesmar::SortingOrderOffset::Of(*renderer);
        EXPECT_TRUE(actual == expected || actual == expected + 1) // it was hinted
            << view.name() << ", " << look->name() << " has the order " << actual << " for " << expected;
    }
}

} // namespace Dunmere
