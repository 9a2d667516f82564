/*
 * Tests how scenes replace each other, what the loading screen shows meanwhile, and how OSManager
 * reacts to the device. LoadScene returns a running change, which the tests drive frame by frame
 * with untilChanged, while signals, the list of drawn objects and the log tell what has happened.
 * That list is ordered from back to front, so its end is what the player sees on top. Scene tests
 * also check that input and popups work again afterwards, since a change switches the event system
 * off.
 */
#include "base/text.h"
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/message_popup.h"
#include "client/level/game_scene.h"
#include "client/online/startup/os_manager.h"
#include "client/online/startup/splash_scene.h"
#include "client/scenes/scene_load_spinner_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/support/career_app.h"
#include "client/world/world_scene.h"
#include "engine/device/screen.h"
#include "engine/input/event_system.h"
#include "engine/loop/time.h"
#include "support/accepted_picture.h"

#include <gtest/gtest.h>
#include <map>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

using Lines = std::vector<std::string>;

// Gives up after 600 frames, so a change that hangs fails the test instead of blocking it. The
// assertion leaves only this helper and the caller goes on. The change must not be null, which is
// what LoadScene returns for a scene it refuses.
void untilChanged(Engine::TestApp& app, const Running& change) {
    for (int frame = 0; frame < 600 && !change->IsFinished(); ++frame) app.step();
    ASSERT_TRUE(change->IsFinished());
}

bool isOfLoadingScreen(const Engine::Drawn& drawn) { return bool(drawn.object->getInParents<SceneLoadSpinnerPopup>()); }

} // namespace

TEST(SceneChanges, ArriveInTheOrderOfTheirRequestsEachWithItsData) {
    WorldApp app;
    Lines told;
    Signals::Register<GameEvents::SceneWillChange>([&](const Engine::Class&) { told.push_back("leaves"); });
    std::map<std::shared_ptr<WorldScene::Data>, std::string> names;
    // The data is looked up by its pointer, so a scene that got a copy or none would add an empty
    // name to the list.
    Signals::Register<GameEvents::SceneChanged>(
        [&] { told.push_back(names[SceneManager::Instance()->CurrentSceneView()->GetSceneData<WorldScene::Data>()]); });
    Signals::Register<GameEvents::SceneStarted>([&] { told.push_back("starts"); });
    Running last;
    for (const char* name : {"first", "second", "third"}) {
        const auto data = std::make_shared<WorldScene::Data>();
        names[data] = name;
        last = SceneManager::LoadScene<WorldScene>(data);
    }
    // All three were requested in one frame. Waiting for the last is enough, because they are
    // carried out in order.
    untilChanged(app, last);
    EXPECT_EQ(told, (Lines{"leaves", "first", "starts", "leaves", "second", "starts", "leaves", "third", "starts"}));

    EXPECT_FALSE(app.find<SceneLoadSpinnerPopup>());
    // The world must take input again once the last change is over.
    pressPlayInWorld(app);
    app.run(0.5f);
    EXPECT_TRUE(PopupHost::IsOpen<LevelStartPopup>());
}

TEST(SceneChanges, TheLoadingScreenHidesAllButCriticalPopupsUntilTheSceneStands) {
    WorldApp app;
    const auto ordinary = PopupHost::Show<MessagePopup>();
    const Running change = SceneManager::LoadScene<WorldScene>({}, {.minDuration = 2});
    const double start = Engine::Time::unscaledNow();
    const auto spinner = app.find<SceneLoadSpinnerPopup>();
    EXPECT_FALSE(Engine::EventSystem::current()->isActive());
    bool hasPassedEmpty = false;
    // The first quarter of a second is left to the fade; from then until one second after the
    // start the topmost object in each frame must belong to the loading screen.
    for (app.run(0.25f); Engine::Time::unscaledNow() < start + 1; app.step()) {
        // The empty scene is loaded only in passing, so a single look could miss it; the flag
        // remembers it.
        hasPassedEmpty |= SceneManager::IsSceneLoaded({"Empty"});
        ASSERT_TRUE(isOfLoadingScreen(app.drawn().back())) << app.drawn().back().object->name();
    }
    EXPECT_TRUE(hasPassedEmpty);

    const auto critical = PopupHost::Show<MessagePopup>({{"overrideSortingLayer", "CriticalPopup"}});
    app.run(0.3f);
    const std::vector<Engine::Drawn> drawn = app.drawn();
    // Searching from the end finds the topmost part of the loading screen; whatever was drawn
    // after it has to belong to the critical popup.
    const auto above = std::find_if(drawn.rbegin(), drawn.rend(), isOfLoadingScreen);
    // Without this the loop below would pass with nothing to look at if the critical popup were
    // hidden.
    ASSERT_NE(above, drawn.rbegin());
    for (auto one = drawn.rbegin(); one != above; ++one) EXPECT_EQ(one->object->getInParents<MessagePopup>(), critical);
    app.tapOn("PopupHost/" + ordinary->name() + "/Panel/Close"); // both have it in one place
    // The tap was aimed at the ordinary popup's button but has closed the critical one above it.
    EXPECT_TRUE(ordinary && !critical);

    untilChanged(app, change);
    // The minimum of 2 seconds plus the fades, so anything from 2.5 to 2.8 passes.
    EXPECT_NEAR(Engine::Time::unscaledNow() - start, 2.65, 0.15); // with both fades
    EXPECT_FALSE(spinner);
    EXPECT_TRUE(PopupHost::Instance()->Camera());
}

TEST(SceneChanges, OneThatIsStoppedOrRefusedBlocksNoOther) {
    WorldApp app;
    // SceneView itself names no scene, so the load is refused with an error and an empty handle.
    EXPECT_FALSE(SceneManager::LoadScene<SceneView>());
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Scene name missing: SceneView"));

    const Running stopped = SceneManager::LoadScene<SplashScene>();
    app.run(0.1f);
    // Stopped from outside, the change cannot run to its end, yet the spinner must go and input
    // must come back.
    Kesmar::StopCoroutine(SceneManager::Instance()->object(), stopped);
    app.run(0.1f);
    EXPECT_FALSE(SceneManager::Instance()->IsChangingScene() || app.find<SceneLoadSpinnerPopup>());
    EXPECT_TRUE(Engine::EventSystem::current()->isActive());

    const Running slow = SceneManager::LoadScene<WorldScene>({}, {.showSpinner = false});
    // One frame of 6 seconds passes the limit of 5 at once. The frames after it must not repeat
    // the warning.
    app.step(6);
    untilChanged(app, slow);
    EXPECT_EQ(std::ranges::count(app.log().texts(Engine::Log::Warning), "Scene load has taken over 5 seconds"), 1);
}

TEST(SceneChanges, TwentyAndARestartLeaveAsMuchAsOne) {
    CareerApp app;
    const auto visitLevel = [&] {
        app.open("saga/01", 1);
        untilChanged(app, SceneManager::LoadScene<WorldScene>());
        app.run(2);
    };
    // Both counts are taken at the same point, after a restart and with the world at rest, so that
    // they can be compared exactly. An object left behind by a visit would make the second count
    // larger.
    const auto leftAfterRestart = [&] {
        Player::Instance()->RestartSession(AccountAction::None);
        app.run(1);
        untilWorldShowsPlayButton(app);
        app.run(2);
        return Engine::Object::count();
    };
    visitLevel();
    const int first = leftAfterRestart();
    // Two further visits by default, ten if LONG_TESTS is set in the environment.
    for (int i = 0; i < (std::getenv("LONG_TESTS") ? 10 : 2); ++i) visitLevel();
    EXPECT_EQ(leftAfterRestart(), first);
}

// Faded, her layers would show through each other.
TEST(LoadingScreen, MarenComesAndGoesWhole) {
    LevelApp app;
    const auto spinner = SceneLoadSpinnerPopup::ShowBefore("Game");
    const auto maren = below(spinner, "Maren");
    // The first round watches her arrive, the second watches her leave after the popup was told to
    // close.
    for (const bool leaves : {false, true}) {
        if (leaves) spinner->Close();
        int frames = 0;
        for (int i = 0; i < 30; ++i, app.step()) {
            for (const Engine::Drawn& drawn : app.drawn()) {
                if (drawn.object != maren) continue;
                EXPECT_EQ(drawn.opacity, 1);
                ++frames;
            }
        }
        // Guards against a pass in which she was hardly drawn, for then the opacity would not have
        // been checked.
        EXPECT_GT(frames, 5);
    }
    EXPECT_FALSE(spinner);
}

TEST(LoadingScreen, ShowsMarenAndAHintOnlyBeforeALevel) {
    LevelApp app(Engine::Drawing::InMemory);
    for (const char* scene : {"World", "Game"}) {
        const auto spinner = SceneLoadSpinnerPopup::ShowBefore(scene);
        for (int i = 0; i < 4; ++i) app.step(0.2f);
        Engine::expectAccepted(*app.picture(), "loading_" + Base::lower(scene));
        // Destroyed at once instead of closed, so that the first screen cannot show in the second
        // picture.
        Engine::destroy(spinner->object());
    }
    // This setting takes both her and the hint away, even before a level.
    CareerApp::config().economyConfig.showMarenExpression = false;
    const auto plain = SceneLoadSpinnerPopup::ShowBefore("Game");
    EXPECT_FALSE(below(plain, "Maren")->isActive() || below(plain, "Scenery/Paper/Hint")->isActive());
}

TEST(OSManager, SetsTheDeviceUpAgainAfterAPauseAndAnswersLowMemoryOnce) {
    LevelApp app;
    OSManager::PreWarm();
    for (int pause = 0; pause < 2; ++pause) {
        app.pause();
        // Spoiled during each pause, so that the right values at the end can only have been set on
        // the way back.
        Engine::Screen::frameRate = 5;
        Engine::Screen::sleepTimeout = 0;
        app.pause(false);
    }
    EXPECT_EQ(Engine::Screen::frameRate, 60);
    EXPECT_EQ(Engine::Screen::sleepTimeout, 180);

    // Nothing refers to this texture, which gives the low-memory answer something to release; it
    // has to exist before the objects are counted.
    Engine::makeAsset<Engine::Texture>("unused", 4, 4, Engine::TextureFormat::Rgb24);
    const int objects = Engine::Object::count();
    app.lowMemory();
    EXPECT_LT(Engine::Object::count(), objects);
    app.quit();
    // Exactly one line each, so an answer given twice, after two pauses for instance, would be
    // noticed.
    EXPECT_EQ(std::ranges::count(app.log().texts(Engine::Log::Warning), "Low memory!"), 1);
    EXPECT_EQ(std::ranges::count(app.log().texts(Engine::Log::Info), "OnApplicationQuit"), 1);
}

TEST(OSManager, LetsOnlyErrorsIntoThePlayersLog) {
    LevelApp app;
    setCheats(false);
    OSManager::PreWarm();
    app.pause();
    Engine::Log::error("Still there");
    // With cheats off the pause leaves no info line, while the error still gets through.
    EXPECT_FALSE(app.log().has(Engine::Log::Info, "OnApplicationPause"));
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Still there"));
}
