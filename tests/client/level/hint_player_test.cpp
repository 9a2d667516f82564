/*
 * Plays whole levels to their end by following the engine's suggestions, with input, screen and
 * playback all running. Each turn waits for the board to rest, checks whether the level is over
 * and then carries out one suggested move by drag or by taps, sometimes with a second one into the
 * falling pieces. At the end the recorded inputs are replayed without a screen and must lead to
 * the same state hash. Level files become one parameterised test each, and for some of them the
 * inputs are also played back on a fresh board.
 */
#include "client/board_view/grid_view.h"
#include "client/common.h"
#include "client/data/configuration/game_data.h"
#include "client/data/player.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/level_ui/popups/out_of_moves_popup.h"
#include "client/playback/game_action_handler.h"
#include "client/support/pupil.h"
#include "client/support/world_app.h"
#include "client/world/level_tutorials/ftue.h"
#include "content.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/power_up_config.h"
#include "core/board/config/static_configuration.h"
#include "core/rules/bot/level_play.h"
#include "engine/content/files.h"
#include "engine/text/text.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>

using namespace Dunmere;

// Follows the hints of the rules, with a finger on the board and the whole playback between two moves. Now and then it
// does not wait until the board has settled. It reads the cards of the lessons, and buys moves once.
class HintPlayer {
public:
    // Keeps a reference only, so the app has to outlive the player.
    explicit HintPlayer(LevelApp& app) : m_app(app) {}

    void play() {
        // The check starts with the signal and runs beside the playback, because the banner
        // appears while the loop below is still waiting.
        Signals::Register<GameEvents::Ingame::LevelCompleted>(
            [](int) { RunGameUICoroutine(GameScene::Instance()->object(), CoExpectAllCountedAtTheBanner()); });
        // The limit turns a level that never ends into a failure. An earlier failure stops the
        // loop too, so that later turns do not bury the first message.
        for (int turn = 0; turn < 150 && !testing::Test::HasFailure(); ++turn) {
            rest();
            if (m_app.engine().IsLevelCompleted()) return expectSameWithoutScreen();
            if (m_app.engine().IsLevelFailed()) {
                if (!buysMoves()) return expectSameWithoutScreen();
                // Bought moves continue the same level; the next turn begins by resting again.
                continue;
            }
            follow(turn);
            // Every third turn, at 2, 5, 8 and so on.
            if (turn % 3 == 2) moveWhileItFalls();
        }
        if (!testing::Test::HasFailure()) FAIL() << "The level does not end";
    }

private:
    using Suggestion = MoveSuggestionFinder::Suggestion;
    // Settings are opened only after more than this many moves, thus from the fourth on.
    static constexpr int LastMoveWithALesson = 3;

    // Waits frame by frame for the banner and then looks once. Every objective must already show
    // as completed at that moment.
    static Task CoExpectAllCountedAtTheBanner() {
        const auto scene = GameScene::Instance();
        while (!scene->IsObjectivesBannerVisible()) co_yield nullptr;
        for (const auto& item : HudObjectiveList::Instance()->getAllInChildren<HudObjectiveItem>()) {
            EXPECT_TRUE(item->IsCompleted()) << "The level ends before its last piece has landed";
        }
    }

    void rest() {
        untilTurnByLessons(m_app);
        m_app.run(0.4f);                                 // what has flown to its objective shrinks away
        if (FTUE::Instance()->IsDimmerVisible()) return; // some pieces are lifted above it
        m_app.expectBoardShowsEngine();
        // Once the level is over there is no turn left whose counter could be compared.
        if (m_app.isOver()) return;
        const auto game = GameScene::Instance()->GameStateManager();
        if (m_app.engine().MovesMade() > LastMoveWithALesson && !m_hasOpenedSettings) openSettings();
        EXPECT_EQ(m_app.find("HUD/Safe/Left/Moves/Text")->get<Engine::SdfText>()->text(),
                  std::to_string(game->GetTurnsLeft()));
    }

    // The button is away while a level has lessons to come.
    void openSettings() {
        // Set before the tap, so that the tray is opened once in a level.
        m_hasOpenedSettings = true;
        const auto settings = m_app.find("HUD/Safe/Right/Settings")->transform();
        tapAt(m_app, settings, "Dial");
        m_app.run(0.4f);
        EXPECT_TRUE(below(settings, "Tray")->isActive());
    }

    void follow(int turn) {
        const auto game = GameScene::Instance()->GameStateManager();
        // The flag tells the engine whether a lesson forces a certain move at the moment.
        const auto move = m_app.engine().GetSuggestedMove(game->ForcedMove().has_value());
        ASSERT_TRUE(move) << "There is no move";
        const int inputsBefore = game->Inputs().inputs.Count();
        for (const auto& powerUp : game->StaticConfiguration().powerUps) {
            // During a lesson the power-up is not activated from here.
            if (powerUp.type == move->powerUp && !FTUE::IsRunning()) game->SetActivePowerUp(&powerUp);
        }
        // A negative target id means that there is no tile to tap at the target; such moves and
        // those of the glove have to be dragged.
        const bool takesNoTaps = move->targetId < 0 || move->powerUp == PowerUpType::Glove;
        // Swaps alternate between both ways of input: turn 4 drags, and turn 5 taps unless taps
        // are ruled out. A move with equal source and target is always tapped, as there is nowhere
        // to drag.
        if (move->source != move->target && (turn % 2 == 0 || takesNoTaps)) {
            drag(move->source, move->target);
        } else {
            m_app.tap(m_app.on(move->source));
            m_app.run(0.1f);
            // A power-up needs only its one target. Without one, the second tap goes to the
            // target, which may be the same cell again.
            if (move->powerUp == PowerUpType::None) m_app.tap(m_app.on(move->target));
            m_app.run(0.4f);
        }
        // Exactly one input for each suggestion: none means that the gesture was lost, two that it
        // was taken twice.
        EXPECT_EQ(game->Inputs().inputs.Count(), inputsBefore + 1)
            << "in turn " << turn << ", from " << move->source.ToString() << " to " << move->target.ToString();
    }

    // Whether the move is taken depends on what has happened until it comes to it.
    void moveWhileItFalls() {
        const auto scene = GameScene::Instance();
        // Tries for at most 60 frames and makes one drag at most. If the board settles first, the
        // turn simply has no second move.
        for (int frame = 0; frame < 60 && scene->GameActionHandler()->IsBusy(); ++frame, m_app.step()) {
            if (scene->IsInputLocked()) continue;
            if (const auto move = findMove()) return drag(move->first, move->second);
        }
    }
    std::optional<std::pair<Point, Point>> findMove() const {
        const auto board = GameScene::Instance()->GridView();
        const auto game = GameScene::Instance()->GameStateManager();
        for (int cell = 0; cell < board->GridWidth() * board->GridHeight(); ++cell) {
            const Point from = board->CellIndexToPoint(cell);
            for (const Point to : {from + Point(1, 0), from + Point(0, 1)}) {
                // Tiles that the playback holds would not follow the finger, so pairs with a
                // locked tile are passed over.
                const bool isLocked = board->LockedTiles().contains(game->GetTileId(from)) ||
                                      board->LockedTiles().contains(game->GetTileId(to));
                if (!isLocked && game->CanMove(from, to) && game->IsValidMove(from, to)) return {{from, to}};
            }
        }
        return {};
    }

    // Returns whether the level goes on. The first offer is bought and the second given up, so a
    // level can be failed for good.
    bool buysMoves() {
        const auto offer = Kesmar::UI::PopupHost::Get<OutOfMovesPopup>();
        if (!offer) {
            ADD_FAILURE() << "Nobody offers moves";
            return false;
        }
        m_app.run(0.5f); // it springs open
        // The exchange yields the old value: false at the first offer, which leads on to the
        // purchase, and true from then on.
        if (std::exchange(m_hasBoughtMoves, true)) {
            tapAt(m_app, offer, "Panel/GiveUp");
            return false;
        }
        // Gives exactly the price, so that the purchase does not depend on what the player owned
        // before.
        Player::Instance()->GetMetaGame()->GainConsumables("Coins", offer->Product()->price->amount,
                                                           Core::GameShared::ConsumableGainType::Free);
        tapAt(m_app, offer, "Panel/Buy");
        m_app.run(2.5f); // Maren cheers, then they are counted up
        return true;
    }

    // The hash covers what the screen might have disturbed: inputs recorded in another order or at
    // another state than the engine saw would end differently here.
    void expectSameWithoutScreen() const {
        Core::GameShared::LevelPlay play(GameScene::Instance()->GameStateManager()->Inputs());
        play.Replay();
        EXPECT_EQ(play.Engine().GetCurrentStateHash(), m_app.engine().GetCurrentStateHash());
    }

    void drag(Point from, Point to) {
        m_app.press(m_app.on(from));
        m_app.step();
        m_app.move(m_app.on(to));
        m_app.step();
        m_app.release();
        // Waits longer than one step, so that the command is recorded before the caller counts the
        // inputs.
        m_app.run(0.4f);
    }

    LevelApp& m_app;
    bool m_hasBoughtMoves = false, m_hasOpenedSettings = false;
};

// The first eighteen levels and those beside the order, with one seed; a few are then played back on the board.
// HINT_PLAYS=5 plays all levels with so many seeds, and plays back each of them.
static const char* const plays = std::getenv("HINT_PLAYS");

static std::vector<std::string> levelsToPlay() {
    const std::filesystem::path folder = "content/levels";
    const std::vector<std::string> order = Content::LevelOrder();
    std::vector<std::string> levels;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (!file.is_regular_file() || file.path().filename() == "order.json") continue;
        const std::string level = file.path().lexically_relative(folder).replace_extension();
        // Compares in the form of the order, so "saga/01" becomes "levels/saga/01.json". Files
        // that the order does not name are never late. The order must hold at least eighteen
        // entries for the offset to be valid.
        const bool isLate = std::find(order.begin() + 18, order.end(), "levels/" + level + ".json") != order.end();
        if (plays || !isLate) levels.push_back(level);
    }
    // A directory is listed in no particular order; sorting keeps the tests in the same sequence
    // everywhere.
    std::sort(levels.begin(), levels.end());
    return levels;
}

// Their scripted moves need the pieces that their own seed lets fall.
static bool isScripted(const std::string& level) { return level == "saga/01" || level.starts_with("lessons/"); }

static bool isReplayed(const std::string& level) { return plays || level.starts_with("mechanics/b"); }

// The number of cards that the lessons of the open level should show, summed over all its
// tutorials.
static int stepsOfLessons(LevelApp& app) {
    int steps = 0;
    for (const auto& [id, trigger, tutorial, asset] : Data::GameData::Get()->ftueData->AllConfigs()) {
        const bool isInLevel = trigger.placement == FTUE::FTUETrigger::Placement::Level;
        if (isInLevel && trigger.levelPath == app.engine().LevelConfiguration().name) {
            steps += tutorial->TutorialItems().Count();
        }
    }
    return steps;
}

// GoogleTest allows no slash in a test name, so "saga/01" becomes "saga_01".
static std::string testName(const testing::TestParamInfo<std::string>& level) {
    std::string name = level.param;
    std::replace(name.begin(), name.end(), '/', '_');
    return name;
}

class HintPlayerTest : public testing::TestWithParam<std::string> {};
INSTANTIATE_TEST_SUITE_P(Level, HintPlayerTest, testing::ValuesIn(levelsToPlay()), testName);

TEST_P(HintPlayerTest, PlaysToTheEnd) {
    // Without the variable there is just seed 1; with 5 it runs seeds 1 to 5 and stops after the
    // first that fails.
    for (int seed = 1; seed <= (plays ? std::atoi(plays) : 1) && !HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        // Inputs and hash live outside the block, because the first app is destroyed at its end,
        // before the second one opens.
        std::string inputs;
        int hash = 0;
        {
            LevelApp app;
            app.teachLessons();
            app.open(GetParam(), isScripted(GetParam()) ? 1 : seed);
            HintPlayer(app).play();
            EXPECT_EQ(std::ranges::count(app.signals(), "Tutorial.TutorialItemShown"), stepsOfLessons(app));
            // Goes through JSON on purpose of the second half: the playback then depends only on
            // what the text preserves.
            inputs = GameScene::Instance()->GameStateManager()->Inputs().ToJson();
            hash = app.engine().GetCurrentStateHash();
        }
        if (HasFailure() || !isReplayed(GetParam())) continue;
        const auto log = std::make_shared<InputLog>(InputLog::FromJson(inputs));
        LevelApp app;
        app.open(log->levelConfig, seed, log);
        // All recorded inputs must have been played before the hashes can be compared.
        app.untilReplayed(log->inputs.Count());
        EXPECT_EQ(app.engine().GetCurrentStateHash(), hash) << "played back on the board";
    }
}

// A doubled piece goes into a strongbox as two, and the second may arrive when the box wants another colour.
TEST(HintPlayer, FillsStrongboxesWithPiecesWorthTwoAndThree) {
    const auto level = std::make_shared<LevelConfiguration>(
        Base::fromJson<LevelConfiguration>(*Engine::Files::read("content/levels/mechanics/consumer.json")));
    level->layerTypes = {LayerType::Doubler};
    auto& layout = *level->subGrids[0].grid;
    // Cells run row by row from the top, while y counts from the bottom. With a width and height
    // of 9, cell 20 is x = 2 and y = 9 - 1 - 2 = 6.
    for (int cell = 0; cell < layout.tiles.Count(); ++cell) {
        const bool isColour = layout.tiles[cell] == 0;
        // Every cell gets a stack, even an empty one, so that the list stays in step with the
        // cells. Odd colour cells get layer type 0, the Doubler set above.
        layout.layerStacks.Add(isColour && cell % 2 ? Core::GameShared::LayerStack{0} : Core::GameShared::LayerStack());
        // The even colour cells that remain are worth three instead, so both kinds of piece are
        // spread over the board.
        if (!isColour || cell % 2) continue;
        layout.tileOverrides.Add({.x = cell % level->width,
                                  .y = level->height - 1 - cell / level->width,
                                  .fields = {{.name = "objectiveValue", .value = "3"}}});
    }
    for (const int seed : {1, 2}) {
        LevelApp app;
        app.open(level, seed);
        HintPlayer(app).play();
    }
}
