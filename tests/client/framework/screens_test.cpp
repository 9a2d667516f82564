/*
 * Plays the game with simulated frames and taps, from the Splash scene into a level and back, and
 * checks that the long-lived objects exist once, that saved settings and the language take effect,
 * and that scenes have their music. untilPlayerCanMove() must have led into a level before its
 * buttons can be tapped. tap() finds an object by its path and touches the point where its canvas
 * camera shows it.
 */
#include "client/data/player.h"
#include "client/framework/audio/audio_utils.h"
#include "client/framework/audio/middleware_audio_wrapper.h"
#include "client/framework/components/update_manager.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/platform/json_processor.h"
#include "client/framework/tasks/coroutine_runner.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/widgets/basic_button.h"
#include "client/level/game_scene.h"
#include "client/online/startup/splash_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/support/world_app.h"
#include "client/type_table.h"
#include "engine/content/files.h"
#include "engine/device/device.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/sound/sound_events.h"
#include "engine/text/text.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Dunmere::GameScene;
using Dunmere::SceneManager;

namespace {

struct Screens : testing::Test {
    Dunmere::LevelApp app;

    // From the first scene into a level.
    void untilPlayerCanMove() {
        Dunmere::enterLevelFromWorld(app);
        // The order matters: GameScene is asked about its lock only when it is the current scene
        // and the change to it is over.
        const auto canMove = [] {
            return SceneManager::IsIn<GameScene>() && !SceneManager::Instance()->IsChangingScene() &&
                   !GameScene::Instance()->IsInputLocked();
        };
        // The limit turns a level that never starts into a failed test instead of an endless loop.
        // A failed ASSERT leaves just this function, and the calling test goes on.
        for (int frames = 0; frames < 3000 && !canMove(); ++frames) app.step();
        ASSERT_TRUE(canMove());
    }
    void tap(std::string_view path) {
        const auto object = app.find(path);
        ASSERT_TRUE(object) << path;
        // Taken from the canvas again at each tap, since the camera can be another one after a
        // change of scene.
        const auto camera = object->getInParents<Engine::Canvas>()->touchCamera();
        ASSERT_TRUE(camera); // also after the scene has changed
        app.tap(camera->worldToScreen(object->transform()->position()));
    }
};

template<class T> void expectOne() { EXPECT_EQ(Engine::findAll<T>().size(), 1) << Base::typeName<T>(); }
// Checks the types one by one, so a failure names the type that is missing or there twice.
template<class... Types> void expectOneOfEach() { (expectOne<Types>(), ...); }

} // namespace

// What lives as long as the game comes with the first scene, works on in every other one, and is there only once when
// a new session begins with the first scene again.
TEST_F(Screens, LeadFromTheFirstSceneToAPopupInTwoLanguages) {
    Engine::device().language = "de";
    // Saved before Splash is loaded, so that the game starts with the music switched off.
    Engine::Files::write(AudioUtils::SaveFile(), R"({"musicEnabled":false})");
    app.load("Splash");
    expectOneOfEach<MiddlewareAudioWrapper, AudioUtils, UI::Localizer, Managers::InputManager, UI::PopupHost>();
    const auto sounds = Engine::SoundEvents::current();
    // The first round starts with the music off, as saved, and switches it on in the level. The
    // second begins a new session and must find it on. The flag is compared with the volume as 0
    // or 1.
    for (const bool isMusicOn : {false, true}) {
        untilPlayerCanMove();
        EXPECT_EQ(sounds->parameter("SFX", "Volume"), 1);
        EXPECT_EQ(sounds->parameter("MUSIC", "Volume"), isMusicOn);

        if (!isMusicOn) {
            tap("HUD/Safe/Right/Settings/Dial");
            // Gives the tray time to open before its Music button is tapped.
            app.run(0.6f);
            tap("HUD/Safe/Right/Settings/Tray/Music");
        }
        EXPECT_EQ(sounds->parameter("MUSIC", "Volume"), 1);

        tap("HUD/Safe/Right/Pause");
        const std::string popup = "PopupHost/PausePopup(Clone)";
        ASSERT_TRUE(app.find(popup));

        // A button of the test's own inside the popup, so the language changes while the popup is
        // open. It needs the image to be hit by a touch.
        const auto button = Engine::make<Engine::UiRect>("Language", app.find(popup)->transform());
        button->add<Engine::Image>();
        button->add<Dunmere::BasicButton>()->click.add([] {
            const auto localizer = UI::Localizer::Instance();
            localizer->SetLocale(localizer->CurrentLocale() == "de-DE" ? "en-EN" : "de-DE");
        });
        app.step();
        // Fetched once and read after both changes, so the open popup has to renew its text in
        // place.
        const auto goOn = app.find(popup + "/Panel/GoOn/Text")->get<Engine::SdfText>();
        EXPECT_EQ(goOn->text(), "Weiter");
        tap(popup + "/Language");
        EXPECT_EQ(goOn->text(), "Go on");
        // Back to German, which the next round expects again.
        tap(popup + "/Language");
        EXPECT_EQ(goOn->text(), "Weiter");
        tap(popup + "/Panel/GoOn");
        EXPECT_TRUE(UI::PopupHost::Empty());

        // Makes sure there is a JsonProcessor to count below.
        JsonProcessor::PreWarm();
        expectOneOfEach<MiddlewareAudioWrapper, AudioUtils, UI::Localizer, Managers::InputManager, UI::PopupHost,
                        Managers::UpdateManager, Managers::TimeManager, GameTimeManager, CoroutineRunner, JsonProcessor,
                        Dunmere::BasicButtonMultiTouchManager, SceneManager, Dunmere::Player>();
        // Starts the next session from the first scene. Long-lived objects made a second time
        // there would be counted in the following round.
        SceneManager::LoadScene<Dunmere::SplashScene>();
        app.step();
    }
}

TEST_F(Screens, HaveTheirMusic) {
    app.load("Splash");
    const auto sounds = Engine::SoundEvents::current();
    app.step();
    EXPECT_TRUE(sounds->isPlaying("Music/Title"));
    untilPlayerCanMove();
    app.run(4);
    EXPECT_TRUE(sounds->isPlaying("Music/Ingame/Ingame1"));

    app.load("World");
    app.run(4);
    // Either of the two pieces will do, as the test does not fix which one is chosen.
    EXPECT_TRUE(sounds->isPlaying("Music/Transitions/General1") || sounds->isPlaying("Music/Transitions/General2"));
}
