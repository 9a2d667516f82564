/*
 * Works the developer's cheats as a person would, by taps, typed text and hotkeys, and checks what
 * they do to the player, the story and the level. Developer opens the popup over the current
 * scene, finds controls by name in the topmost popup, scrolls them into view and taps them. The
 * apps from the support headers bring the game to the scene a test needs. Other tests show that
 * players get none of this, that cheats last through a sync and a new start, and that popups and
 * lessons do not outlive their level. The frame rate display is tested last, with chosen frame
 * lengths.
 */
#include "base/fields.h"
#include "base/pack/crypto.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/devtools/cheats/cheat.h"
#include "client/devtools/cheats/cheats_level_select_popup.h"
#include "client/devtools/cheats/cheats_popup.h"
#include "client/devtools/cheats/fps.h"
#include "client/devtools/cheats/google_debug_popup.h"
#include "client/devtools/cheats/input_runner.h"
#include "client/devtools/cheats/level_cheats_popup.h"
#include "client/devtools/logs/console.h"
#include "client/devtools/logs/log_collector.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/flows/level_flow.h"
#include "client/level/flows/radadedor_game_launcher.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level/level_state_manager.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/story_manager.h"
#include "client/support/pupil.h"
#include "client/support/story_reader.h"
#include "client/support/synced_app.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/world_scene.h"
#include "core/board/config/level_configuration.h"
#include "engine/content/files.h"
#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "engine/device/sign_in.h"
#include "engine/interface/layout_groups.h"
#include "engine/interface/scroll_view.h"

#include <functional>
#include <gtest/gtest.h>

namespace Dunmere {

namespace {

using Engine::Key;
using Kesmar::UI::PopupHost;

// Works the developer popups with a finger and the keys. Controls go by their names.
class Developer {
public:
    explicit Developer(Engine::TestApp& app) : m_app(app) {}

    // Waits for the scene before the tap, and a moment after it for the popup. Works from any
    // scene that has the cheats button.
    void open() {
        untilSceneStands(m_app);
        m_app.tapOn("Cheats/Safe/Button");
        m_app.run(0.1f);
    }
    void close() {
        press("Close");
        m_app.run(0.1f);
        untilSceneStands(m_app);
    }

    // Looks only in the topmost popup and takes the first match. A missing name throws, so a
    // renamed control fails the test at once instead of passing on a null.
    template<class T> static Ref<T> control(std::string_view name) {
        for (const auto& each : PopupHost::TopmostPopup()->getAllInChildren<T>()) {
            if (each->name() == name) return each;
        }
        throw std::runtime_error("No control is called " + std::string(name));
    }
    void press(std::string_view name) { touch(control<Engine::Button>(name)); }
    void enter(std::string_view name, const std::string& text) {
        touch(control<Engine::TextInput>(name));
        // Selects the old text first, so that the new one replaces it rather than being added to
        // it. Enter then hands it over.
        m_app.key(Key::SelectAll);
        m_app.type(text);
        m_app.key(Key::Enter);
        m_app.step();
    }
    void choose(std::string_view name, int index) {
        const auto list = control<Engine::Dropdown>(name);
        touch(list);
        // The entries are there only after the tap on the list has opened it, so they are looked
        // up afterwards. The index counts from 0, and one that is too high throws.
        touch(list->getAllInChildren<Engine::Toggle>().at(size_t(index)));
    }
    void touch(Ref<Engine::Component> target) {
        m_app.step();
        if (const auto view = target->getInParents<Engine::ScrollView>()) {
            const auto isInView = [&] {
                const Engine::Rect rect = view->viewport()->rect();
                // The middle of the target is brought into the viewport's own coordinates and must
                // lie at least 10 units inside its upper and lower edge, so that a tap does not
                // land on the border.
                const Vector2 place = *view->viewport()->fromScreen(middleOf(target));
                return place.y > rect.min.y + 10 && place.y < rect.max().y - 10;
            };
            // Goes from 1 down to 0 in steps of a tenth and stops as soon as the target is in
            // view. A control that is visible already is not moved, because the check comes before
            // each step.
            for (int tenth = 10; tenth >= 0 && !isInView(); --tenth) {
                view->setNormalisedPosition(Engine::Axis::Vertical, float(tenth) / 10);
            }
        }
        // The middle is worked out anew, since scrolling has moved the target.
        m_app.tap(middleOf(target));
        m_app.step();
    }

private:
    // From the control's own rectangle to the world and from there to the screen, through the
    // camera of the canvas it sits on, as canvases may have different ones.
    static Vector2 middleOf(Ref<Engine::Component> control) {
        const auto rect = control->get<Engine::UiRect>();
        const Vector3 place = rect->toWorld().point(rect->rect().centre());
        return Vector2(control->getInParents<Engine::Canvas>()->touchCamera()->worldToScreen(place));
    }

    Engine::TestApp& m_app;
};

const Highfold::StoryManager& cheatedStory() { return Player::Instance()->StoryManager(); }

// Any one of the three is enough to give the developer's tools away.
bool showsDeveloperObject() {
    return Engine::find<Kesmar::UI::CheatsVisibilityTag>() || Engine::find<Cheat>() || Console::Instance();
}

} // namespace

TEST(Cheats, APlayerGetsNoButtonNoHotkeyAndNoLogFile) {
    SplashApp app({.hasCheats = false});
    Engine::device().isDevelopment = false;
    // Called after the device was declared no development device, so the collector decides as it
    // would for a player.
    LogCollector::RuntimeInitialize();
    // Used in each scene in turn: no developer object may be there, and the three hotkeys must
    // change neither the scene nor the speed.
    const auto expectPlayersScene = [&] {
        untilSceneStands(app);
        EXPECT_FALSE(showsDeveloperObject());
        const auto scene = SceneManager::Instance()->CurrentSceneView();
        for (const Key key : {Key::P, Key::Backspace, Key::KeypadMultiply}) {
            app.key(key);
            app.run(0.1f);
        }
        EXPECT_FALSE(SceneManager::Instance()->IsChangingScene());
        EXPECT_EQ(SceneManager::Instance()->CurrentSceneView(), scene);
        EXPECT_EQ(GameTimeManager::GameClock()->TimeScale(), 1);
    };
    runUntil(app, splashOffersPlay);
    expectPlayersScene();
    untilWorldShowsPlayButton(app);
    expectPlayersScene();
    // Not even a direct call from code may open the cheats or start a level without them.
    PopupHost::Show<CheatsPopup>();
    CheatsLevelSelectPopup::StartLevel(LevelId::Make(1, 3));
    app.step();
    EXPECT_FALSE(PopupHost::IsOpen<CheatsPopup>());
    expectPlayersScene();
    enterLevelFromWorld(app);
    app.untilTurn();
    expectPlayersScene();

    Engine::Log::error("Nobody writes this down");
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Nobody writes this down"));
    // The error above did reach the log in memory, so a missing file is not due to a missing
    // message.
    for (const std::string& name : Engine::Files::list(Engine::Folders::persistent())) {
        EXPECT_EQ(name.find("log"), std::string::npos) << name;
    }
}

TEST(Cheats, BeforeTheLoginOnlyResetAndLogsWork) {
    TestServer server;
    // A server that never answers keeps the login from finishing, which is why the player has no
    // meta game below.
    server.fail("", TestServer::silent());
    SplashApp app({.server = &server, .showsCheats = true});
    app.run(1);
    ASSERT_FALSE(Player::Instance()->HasMetaGame());
    // Tapped directly, without the wait for the scene that Developer::open begins with.
    app.tapOn("Cheats/Safe/Button");
    app.run(0.1f);
    EXPECT_FALSE(Developer::control<Engine::TextInput>("Coins")->isInteractable());
    EXPECT_FALSE(Developer::control<Engine::Button>("PlayLevel")->isInteractable());
    EXPECT_TRUE(Developer::control<Engine::Button>("SendLogs")->isInteractable());
    EXPECT_TRUE(Developer::control<Engine::Button>("ResetAllProgress")->isInteractable());
}

TEST(Cheats, LookingChangesNothing) {
    SplashApp app({.hasStory = true, .showsCheats = true});
    runUntil(app, splashOffersPlay);
    const auto look = [&] {
        app.run(1); // the flush that is due
        // The whole of the player's data is compared as JSON, so that a change in any saved field
        // shows up.
        const auto state = [] { return Base::toJson(Player::Instance()->Data()); };
        const std::string before = state();
        Developer(app).open();
        ASSERT_TRUE(PopupHost::IsOpen<CheatsPopup>());
        EXPECT_EQ(state(), before);
        PopupHost::CloseAll();
    };
    look();
    // The action with the alternatives is marked as watched before the loop ends, so the next look
    // happens inside the fork.
    for (const auto& action : cheatedStory().AllActions()) { // up to the first fork, and into it
        Player::Instance()->State().SaveWatchedCutscene(action->Id());
        if (!action->AlternativeActions().empty()) break;
    }
    // The actions were written straight into the state, so the story manager has to be told to
    // catch up.
    Player::Instance()->StoryManager().RefreshCompletedActions(Player::Instance()->State());
    look();
    // One past the last level there is none left to show, and the popup has to open all the same.
    CareerApp::standBefore(CareerApp::config().clientConfig.endOfContentLevelLimit + 1);
    look();
}

TEST(Cheats, TheyHoldAfterASyncAndANewStart) {
    TestServer server(true);
    const TestFolder folder;
    const GameOptions options{.hasStory = true, .data = folder.path(), .server = &server, .showsCheats = true};
    // Kept outside the first app, to be compared with what the second one loads from the same
    // folder and server.
    int level = 0, action = 0;
    {
        SplashApp app(options);
        pressPlayOnSplash(app);
        runUntil(app, StoryReader::isPlaying);
        Developer developer(app);
        developer.open();
        developer.enter("Coins", "123456");
        // Text that is no number is reported and changes nothing; the 123456 from before is still
        // there after the restart.
        developer.enter("Coins", "plenty");
        EXPECT_TRUE(app.log().has(Engine::Log::Exception, "\"plenty\" is no number"));
        developer.choose("Chapters", 1);
        developer.choose("Levels", 2);
        developer.press("NextLevel");
        // Entry 2 of the list is the chapter's first level plus 2, and NextLevel adds one more.
        level = Player::Instance()->CurrentChapterFirstLevelNumber() + 3;
        EXPECT_EQ(Player::Instance()->ChapterProgress(), 2);

        developer.choose("StoryChapters", 2);
        developer.choose("StoryActions", 2);
        const auto chapter = cheatedStory().AllChapters().at(2);
        action = chapter->Actions().at(2)->Id();
        // A jump into chapter 2 counts the chapter before it as lived through, its notebook entry
        // included.
        EXPECT_TRUE(cheatedStory().IsItemCollected(cheatedStory().AllChapters().at(1)->NotebookEntry()->Id()));
        developer.enter("Cycle", "0");
        developer.enter("Day", "4");
        developer.press("DailyLoginModsApply");
        developer.close();
        runUntil(app, [] { return !StoryReader::offeredActions().empty(); });
        // The app may close only when no operation is waiting any more; otherwise the second start
        // would not prove that the server has taken them all.
        ASSERT_TRUE(runUntil(app, [] { return Player::Instance()->Data().clientOperations.operations.empty(); }));
        EXPECT_EQ(server.log(), std::vector<std::string>());
        EXPECT_EQ(StoryReader::offeredActions(), std::vector{action});
    }
    SplashApp app(options);
    runUntil(app, splashOffersPlay);
    EXPECT_EQ(WorldApp::held("Coins"), 123456);
    EXPECT_EQ(Player::Instance()->CurrentLevelNumber(), level);
    // The action that was chosen is the next to be watched, so it has to follow the last one
    // watched.
    EXPECT_EQ(cheatedStory().GetLastWatchedCutsceneAction()->NextAction()->Id(), action);
    EXPECT_EQ(Player::Instance()->State().DailyLoginBonusState->currentCycleStreak, 4);
}

TEST(Cheats, TheStoryJumpsToTheStartOfEveryChapterAndBeginsAgain) {
    SplashApp app({.hasStory = true, .showsCheats = true});
    runUntil(app, splashOffersPlay);
    Developer developer(app);
    developer.open();
    // The order jumps forwards and backwards, as going back has to take watched actions away
    // again.
    for (const int index : {3, 5, 1, 2, 4, 0}) {
        developer.choose("StoryChapters", index);
        developer.choose("StoryActions", 0);
        developer.press("CutsceneActionChanged");
        EXPECT_EQ(cheatedStory().GetNextCutsceneAction(),
                  cheatedStory().AllChapters().at(size_t(index))->FirstAction());
    }
    developer.choose("StoryChapters", 4);
    developer.choose("StoryActions", 3);
    // Progress in the old form must not bring the story back after the restart.
    Player::Instance()->State().StoryProgress = {1, 4, 2}; // as an old save has it
    developer.press("RestartStory");
    EXPECT_TRUE(Player::Instance()->State().WatchedCutscenes.IsEmpty());
    EXPECT_EQ(cheatedStory().GetNextCutsceneAction(), cheatedStory().AllChapters().front()->FirstAction());
}

TEST(Cheats, AnyLevelIsPlayedForFreeAndDealtAnewAndWon) {
    CareerApp app({.showsCheats = true});
    Developer developer(app);
    const auto energy = Player::GetEnergy();
    developer.open();
    developer.press("PlayLevel");
    app.run(0.1f);
    const auto inTable = [](size_t table) {
        return below(PopupHost::TopmostPopup(), "Panel/View/Tables")->getAllInChildren<Engine::Grid>().at(table);
    };
    // The first button of a table is its header. Touching that of the second table opens it and
    // folds up the first.
    developer.touch(inTable(1)->getInChildren<Engine::Button>());
    EXPECT_EQ(inTable(0)->getAllInChildren<Engine::Button>().size(), 1u); // only its header is left
    // The header is button 0, so button 3 is the third level.
    const auto third = inTable(1)->getAllInChildren<Engine::Button>().at(3);
    const int number = std::stoi(textAt(third, "Number"));
    // If the first chapter ended at level 10, say, the third of the second chapter would be 13.
    // Level ids count from 0, so 12 is the one that has to be running.
    EXPECT_EQ(number, CareerApp::config().progressionConfig.chapterEndProgress[0] + 3);
    developer.touch(third);
    app.untilLevel();
    app.untilTurn();
    EXPECT_EQ(GameScene::Instance()->SceneData().levelData->levelFlow->LevelId(), LevelId::Make(1, number - 1));

    developer.open();
    EXPECT_TRUE(GameTimeManager::GameClock()->IsPaused());
    developer.enter("SeedInput", "4711");
    developer.press("SetSeed");
    EXPECT_EQ(textAt(PopupHost::TopmostPopup(), "Panel/Seed"), "Current seed: 4711");
    // The level is dealt anew with the seed, so the board is compared with the engine once it is
    // the player's turn again.
    developer.close();
    app.untilTurn();
    app.expectBoardShowsEngine();
    developer.open();
    developer.press("Win");
    app.waitFor<LevelCompletedPopup>();
    // The energy is the same as before and the player still stands at level 1: a level started by
    // cheat costs nothing and brings no progress.
    EXPECT_EQ(Player::GetEnergy(), energy);
    EXPECT_EQ(Player::Instance()->CurrentLevelNumber(), 1);
}

TEST(Cheats, ALevelIsLostByCheatAndTheLastOneIsReplayed) {
    CareerApp app({.showsCheats = true});
    Developer developer(app);
    app.untilLevel();
    app.makeMove();
    app.makeMove();
    app.untilTurn();
    // Taken when the board is at rest, because the replay is compared at rest as well.
    const auto hash = app.engine().GetGameplayStateHash();
    app.leave();
    untilWorldShowsPlayButton(app);
    developer.open();
    developer.press("ReplayLastLevel");
    // The replay is over when as many inputs have been played as the log holds. The same hash then
    // means the same state of the game.
    app.untilReplayed(Player::Instance()->LastLevelInputLog->inputs.Count());
    EXPECT_EQ(app.engine().GetGameplayStateHash(), hash);

    CheatsLevelSelectPopup::StartLevel(LevelId::Make(1, 0));
    app.step();
    untilSceneStands(app);
    app.untilTurn();
    developer.open();
    developer.press("Lose");
    app.waitFor<OutOfMovesPopup>();
}

TEST(Cheats, AnotherLevelStartsWithoutTheQuestionsOfTheLast) {
    CareerApp app({.showsCheats = true});
    app.untilLevel();
    // Each entry leaves the level with a different popup on top: the pause, the question after
    // leaving, the offer of moves, and the start popup after giving up.
    const std::function<void()> questions[] = {[&] { app.pressPause(); },
                                               [&] {
                                                   app.pressPause();
                                                   app.answer("Panel/Leave");
                                               },
                                               [&] { app.useUpMoves(); },
                                               [&] {
                                                   app.useUpMoves();
                                                   app.answer("Panel/GiveUp");
                                                   app.waitFor<LevelStartPopup>();
                                               }};
    for (const auto& ask : questions) {
        ask();
        SCOPED_TRACE(PopupHost::TopmostPopup()->name());
        CheatsLevelSelectPopup::StartLevel(LevelId::Make(1, 0));
        app.step();
        untilSceneStands(app);
        EXPECT_TRUE(PopupHost::Empty());
        // What a popup had hidden must be back, even though the popup was not closed by an answer.
        EXPECT_FALSE(FTUE::IsHidden());
        app.untilTurn();
        // A move shows that the new board takes input, and leaves a level under way for the next
        // question.
        app.makeMove();
        app.untilTurn();
    }
}

TEST(Cheats, AWinBehindTheOfferOfMovesDoesNotFollowThePlayerOut) {
    CareerApp app;
    app.untilLevel();
    app.useUpMoves();
    // The win comes while the offer of moves is still waiting for its answer, so the level has two
    // endings at once.
    GameScene::Instance()->CheatWin();
    app.answer("Panel/GiveUp");
    app.waitFor<LevelStartPopup>();
    app.answer("Panel/Close");
    untilWorldShowsPlayButton(app);
    // By now the popup of the win would have appeared over the world, had it followed.
    EXPECT_TRUE(PopupHost::Empty());
}

TEST(Cheats, ALevelThatWasWonCanBeReloadedAndWonAgain) {
    CareerApp app({.showsCheats = true});
    app.untilLevel();
    app.win();
    // Backspace reloads the level, even after it has been won.
    app.key(Key::Backspace);
    app.step();
    untilSceneStands(app);
    app.untilTurn();
    app.win();
    // Two wins of the same level move the player on by one only, from 1 to 2.
    EXPECT_EQ(Player::Instance()->CurrentLevelNumber(), 2);
}

TEST(Cheats, AReloadEndsALessonThatAPopupHides) {
    CareerApp app({.showsCheats = true});
    app.teachLessons();
    app.standBefore("lessons/hammer");
    tapAt(app, app.openStartPopup(), "Panel/Play");
    untilTurnByLessons(app);
    // The pause covers a lesson that is still running, so the reload finds it hidden and has to
    // end it nonetheless.
    app.pressPause();
    app.key(Key::Backspace);
    app.step();
    untilSceneStands(app);
    // The lessons have to come through once more, which they could not if the old one still held
    // on.
    untilTurnByLessons(app);
}

TEST(Cheats, ThoseOfALevelSpareARefusedOneAndEndWithIt) {
    LevelApp app({.showsCheats = true});
    // The empty configuration is refused by the rules, so there is a scene but no level that the
    // cheats could work on.
    const auto level = std::make_shared<LevelConfiguration>();
    app.open(level, 1);
    untilSceneStands(app);
    ASSERT_TRUE(app.log().has(Engine::Log::Error, "The rules have failed"));
    app.run(1);
    Developer developer(app);
    for (const char* cheat : {"Win", "Lose", "SetSeed"}) {
        // Opened anew for each cheat, so that each one meets the refused level from a fresh popup.
        GameScene::Instance()->OpenCheats();
        developer.press(cheat);
        app.run(0.1f);
    }
    SceneManager::LoadScene<WorldScene>();
    untilSceneStands(app);
    EXPECT_FALSE(PopupHost::IsOpen<LevelCheatsPopup>());
}

TEST(Cheats, ALogFromTheCommandLinePlaysInBase64Too) {
    InputLog log;
    int hash = 0;
    {
        CareerApp app;
        app.untilLevel();
        app.makeMove();
        app.untilTurn();
        hash = app.engine().GetGameplayStateHash();
        app.leave();
        untilWorldShowsPlayButton(app);
        // A copy, since the player and his log are gone with the app at the end of this block.
        log = *Player::Instance()->LastLevelInputLog;
    }
    // Without its configuration the log no longer says how the level is built, so the launch has
    // to find that by itself.
    log.levelConfig = nullptr;
    EXPECT_ANY_THROW(InputRunner::Read("neither this nor that!"));
    SplashApp app;
    // Space before the JSON and a line break after the Base64 must do no harm.
    RadadedorGameLauncher::Launch(1, Base::Pack::base64(" \n" + log.ToJson()) + "\n");
    app.untilReplayed(log.inputs.Count());
    EXPECT_EQ(app.engine().GetGameplayStateHash(), hash);
    EXPECT_TRUE(app.engine().FreePowerUps().contains(PowerUpType::Hammer));
}

TEST(Cheats, HotkeysSteerALevelButNotWhileTyping) {
    CareerApp app({.showsCheats = true});
    app.untilLevel();
    const auto hit = [&](Key key, int times = 1) {
        for (int i = 0; i < times; ++i) {
            app.key(key);
            app.step();
        }
    };
    // Eleven presses have to end at exactly 0, and four in the other direction at exactly 1.
    hit(Key::KeypadMinus, 11);
    EXPECT_EQ(GameTimeManager::GameClock()->TimeScale(), 0);
    hit(Key::KeypadPlus, 4);
    EXPECT_EQ(GameTimeManager::GameClock()->TimeScale(), 1);
    hit(Key::O);
    EXPECT_TRUE(GameTimeManager::GameGridClock()->IsPaused());
    // The second press lets the grid's clock run again for what follows.
    hit(Key::O);

    hit(Key::P);
    const auto frame = Engine::Time::frame();
    hit(Key::O, 5);
    // While P holds the game, the frame count stands still, whatever other keys are hit.
    EXPECT_EQ(Engine::Time::frame(), frame);
    hit(Key::P);

    const auto scene = GameScene::Instance();
    Developer(app).open();
    Developer(app).touch(Developer::control<Engine::TextInput>("SeedInput"));
    // The field has the focus, so Backspace edits its text and the level stays. After Enter the
    // same key reloads it, even from under the open popup.
    hit(Key::Backspace);
    EXPECT_TRUE(PopupHost::IsOpen<LevelCheatsPopup>());
    hit(Key::Enter);
    hit(Key::Backspace);
    app.step();
    untilSceneStands(app);
    // The reference was taken before the reload and is empty once the old scene has been
    // destroyed.
    EXPECT_FALSE(scene);
    app.untilTurn();
}

TEST(Cheats, TheSignInPageTellsTheOutcome) {
    CareerApp app({.showsCheats = true});
    // Set before Init and SignIn, so that both meet an answer from the script and no real sign-in.
    Engine::SignIn::setScript([](const std::string&) { return Engine::SignIn::Answer(); });
    Developer developer(app);
    developer.open();
    developer.press("DebugGoogle");
    app.run(0.1f);
    developer.press("Init");
    developer.press("SignIn");
    app.run(0.1f);
    const std::string info = textAt(PopupHost::TopmostPopup(), "Panel/Info");
    EXPECT_TRUE(info.ends_with("IsAuthenticated: True\nInitialized: True True\nStatus: Success (done)")) << info;
}

TEST(FrameRate, AverageAndMedianFollowAfterElevenPeriods) {
    Engine::TestApp app({.types = clientTypes});
    const auto fps = FPS::Instance();
    const auto period = [&](int rate) { // powers of two, so that the sum is exactly one second before the last frame
        // One frame more than the rate: at 64, the first 64 frames add up to a second and the 65th
        // goes beyond it.
        for (int i = 0; i <= rate; ++i) app.step(1.f / float(rate));
    };
    period(64);
    EXPECT_EQ(fps->Average(), 64);
    for (const int rate : {16, 16, 16, 16, 16, 16, 8, 8, 8, 128}) period(rate);
    // Eleven periods have passed, but the first one set the median to 64 and the ten since then
    // are not yet enough to change it.
    EXPECT_EQ(fps->Median(), 64);
    period(8);
    EXPECT_EQ(std::tuple(fps->CurrentFps(), fps->Min(), fps->Max(), fps->Average(), fps->Median()),
              std::tuple(8, 8, 128, (64 + 256 / 11) / 2, (64 + 16) / 2));
}

} // namespace Dunmere
