/*
 * Checks what the audio wrappers post to the engine's SoundEvents and how loud the result is. The
 * Audio fixture starts an app, puts the sound template into it and turns new posts into text. Most
 * tests read as a timetable: ask for something, let time pass with postsAfter, compare the text.
 * Each call uses up the posts it returns, so a call whose result is dropped just passes time and
 * skips what was posted meanwhile.
 */
#include "client/framework/audio/audio_utils.h"
#include "client/framework/audio/middleware_audio_wrapper.h"
#include "client/framework/audio/middleware_event_automator.h"
#include "client/framework/audio/music_handler.h"
#include "client/type_table.h"
#include "engine/content/assets.h"
#include "engine/content/files.h"
#include "engine/interface/button.h"
#include "support/test_app.h"

#include <functional>
#include <gtest/gtest.h>

using namespace AudioWrappers::Core;
using Engine::SoundAction;

namespace {

// Members are built from top to bottom: the object needs a running app, and events is taken from
// the object.
struct Audio : testing::Test {
    Engine::TestApp app{{.types = clientTypes}};
    const Engine::Ref<Engine::SceneObject> object =
        Engine::instantiate(Engine::Assets::get<Engine::SceneObject>("/templates/sound/Audio"));
    const Engine::Ref<Engine::SoundEvents> events = object->get<Engine::SoundEvents>();
    IAudioWrapper& audio = *AudioWrapper::Instance();
    // Index of the first post that posts() has not looked at yet.
    std::size_t read = 0;

    // What was posted since the last time, without changes of volume.
    std::string posts() {
        // Indexed by the number of the action, so a new action needs its entry here. A plain start
        // has no mark: "a; " starts a and "stop a; " stops it.
        constexpr const char* marks[] = {"?", "", "pause ", "unpause ", "stop ", "end ", "", "fade ", "switch "};
        std::string text;
        for (; read < events->posts().size(); ++read) {
            const auto& post = events->posts()[read];
            if (post.action != SoundAction::Volume) text += marks[int(post.action)] + post.event + "; ";
        }
        return text;
    }
    std::string postsAfter(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.05f) app.step(0.05f);
        return posts();
    }
    float heard(const std::string& event) const {
        // Sounds of the same event add up, so a piece that plays twice is heard as too loud. It is
        // 0 when none plays.
        float volume = 0;
        for (const auto& sound : events->heard()) volume += sound.event == event ? sound.volume : 0;
        return volume;
    }
    // -1 stands for a bus without a volume, to tell it from a silent one at 0.
    float volume(const char* bus) const { return events->parameter(bus, "Volume").value_or(-1.f); }
};

} // namespace

TEST_F(Audio, PassesOnWhatTheGameAsksFor) {
    for (const char* event : {"a", "b", "rain", "late", "drop"}) events->addEvent(event);
    const Engine::Ref<Engine::SceneObject> none;
    // The cases run in order and build on each other. The second PlayMusic("a") only resumes, as a
    // is already the music; "b" then stops a first; and the second StopMusic finds nothing left to
    // stop.
    const struct {
        std::function<void()> ask;
        const char* posts;
    } cases[] = {
        {[&] { audio.PostEvent(""); }, ""},
        {[&] { audio.PostEvent("a"); }, "a; "},
        {[&] { audio.PostEvent("a", EventAction::Pause); }, "pause a; "},
        {[&] { audio.PostEvent("a", EventAction(7)); }, "?a; "},
        {[&] { audio.ResumeEvent("a", 5); }, "unpause a; "},
        {[&] { audio.PlayMusic("a"); }, "a; "},
        {[&] { audio.PlayMusic("a"); }, "unpause a; "},
        {[&] { audio.PlayMusic("b"); }, "stop a; b; "},
        {[&] { audio.StopMusic(500); }, "stop b; "},
        {[&] { audio.StopMusic(); }, ""},
        {[&] { audio.PlayAmbience("rain"); }, "rain; "},
        {[&] { audio.PlayAmbience("rain"); }, ""},
        {[&] { audio.StopAmbience(); }, "stop rain; "},
        {[&] { audio.PlayAmbience("rain"); }, ""},
        {[&] { audio.SetSwitch("step", "wood", none); }, "switch step; "},
        {[&] { audio.StopEvent("a", "MUSIC", none, 500); }, "stop a; "},
        {[&] { EXPECT_THROW(audio.StopEvent("a", "nowhere", none, 500), std::invalid_argument); }, ""},
        {[&] { audio.PostEventArgs("ButtonAudioEvent", Kesmar::Value(3)); }, ""},
        {[&] { audio.PostEventArgs("ButtonAudioEvent", Kesmar::Value()); }, ""},
        {[&] { audio.PostEventArgs("Unknown", Kesmar::Value(3)); }, ""},
    };
    for (const auto& one : cases) {
        // Names the case by its index when a check fails.
        SCOPED_TRACE(&one - cases);
        one.ask();
        EXPECT_EQ(posts(), one.posts);
    }
    EXPECT_EQ(app.log().texts(Engine::Log::Exception).size(), 2); // neither 3 nor nothing is a button
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "No mapped method found for custom audio eventUnknown"));

    // Delays count real time, so that they end in a paused game.
    Engine::Time::setScale(0);
    // late is due at 0.2 seconds and is looked for at 0.1 and 0.3. dark lasts 0.4 seconds, so it
    // is still there at 0.3 and gone at 0.5.
    audio.PostEvent("late", 0.2f);
    audio.SetState("dark", 0.4f);
    EXPECT_EQ(postsAfter(0.1f), "");
    EXPECT_EQ(postsAfter(0.2f), "late; ");
    EXPECT_TRUE(events->presets.contains("dark"));
    postsAfter(0.2f);
    EXPECT_FALSE(events->presets.contains("dark"));
    Engine::Time::setScale(1);

    // Who asks for ends is told of everything that has no kind, too.
    std::string told;
    audio.PostEvent("SFX/UI/Select", AudioCallBackTypes::EndOfEvent,
                    [&](AudioCallBackTypes kind, const std::string&) { told += std::to_string(int(kind)); });
    postsAfter(1);
    EXPECT_EQ(told, "10");

    Engine::start(events, audio.PlayAmbienceOneShot("drop", 1, 1, true));
    // With a second between them, three drops fit into 2.5 seconds if the first comes at once: at
    // 0, 1 and 2.
    EXPECT_EQ(postsAfter(2.5f), "drop; drop; drop; ");
    Engine::start(events, audio.PlayAmbienceOneShot("drop", 1, 1, false)); // ends them all
    EXPECT_EQ(postsAfter(2), "");

    // events belongs to this object, so there are no posts to compare any more. The calls below
    // only have to return.
    Engine::destroyNow(object);
    audio.PostEvent("a");
    audio.PlayMusic("a");
    audio.SetParameter("SFX", "Volume", 1);
}

TEST_F(Audio, KeepsOneListenerAtTheCamera) {
    const auto camera = Engine::make("Camera");
    camera->setTag("MainCamera");
    camera->add<Engine::Camera>();
    camera->add<Engine::SoundListener>();
    camera->transform()->setPosition({3, 4, -10});
    audio.RefreshAudioListener();
    app.step();
    EXPECT_FALSE(camera->get<Engine::SoundListener>());
    // The listener keeps the camera's x and y and stands 15 behind it: -10 - 15 = -25.
    EXPECT_EQ(audio.GetActiveListener()->transform()->position(), (Engine::Vector3{3, 4, -25}));
}

TEST_F(Audio, MixersGlide) {
    const auto mixer = AudioMixerWrapper::Instance();
    const auto value = [&] { return mixer->GetParameter("MUSIC_volume"); };
    mixer->SetParameter("MUSIC_volume", -10, 1);
    app.step(0.5f);
    // Half of the way from 0 to -10.
    EXPECT_FLOAT_EQ(value(), -5);
    mixer->SetParameter("MUSIC_volume", 5, 2); // from here on
    app.step(1);
    // The glide starts at the -5 just reached, and halfway from there to 5 is 0. From the old goal
    // of -10 it would be -2.5.
    EXPECT_FLOAT_EQ(value(), 0);
    mixer->SetParameter("MUSIC_volume", -3, 0);
    app.step();
    EXPECT_FLOAT_EQ(value(), -3);
    // Lets go of the values set above, so that own is what the mixer has by itself.
    mixer->ClearAllParameters();
    const float own = value();

    mixer->TransitionToSnapshot("quiet music", "", 0, 0); // for no time at all
    postsAfter(0.1f);
    EXPECT_EQ(value(), own);
    mixer->TransitionToSnapshot("quiet music", "", 0, 1);
    postsAfter(0.5f);
    EXPECT_EQ(value(), -10);
    // The unknown snapshot gives a warning, and the known one still takes effect.
    mixer->TransitionToSnapshots({"normal", "missing"}, {1, 1}, 0);
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "Snapshot 'missing' could not be found in mixer 'mixer'"));
    postsAfter(1);
    EXPECT_EQ(value(), own);
    EXPECT_EQ(mixer->GetParameter("nothing"), 0);
    // 0 is also a proper value, so the warning alone tells that the parameter is missing.
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "Could not get mixer parameter value, will return 0."));
}

TEST_F(Audio, ObjectsBringSoundsOfTheirOwn) {
    const auto group = Engine::make("Street");
    group->add<Engine::SoundGroup>();
    const auto publish = group->add<MiddlewareEventAutomator>();
    // Gives the group the identifier that the bell asks for below.
    Base::read(Base::typeOf<MiddlewareEventAutomator>, publish.get(),
               Base::JsonDocument(R"({"m_staticGroupIdentifier": "street"})").root());
    app.step();

    // An event is named after the parent and the object, without "(Clone)": this one becomes
    // Lamp/Hum.
    const auto hum = Engine::make("Hum(Clone)", Engine::make("Lamp(Clone)")->transform());
    // It loops, so that it still plays when it is looked at after a step.
    hum->add<Engine::Sound>()->sound.loops = true;
    hum->add<MiddlewareEventAutomator>();
    const auto bell = Engine::make("Bell");
    bell->add<Engine::Sound>()->sound.loops = true;
    Base::read(Base::typeOf<MiddlewareEventAutomator>, bell->add<MiddlewareEventAutomator>().get(),
               Base::JsonDocument(R"({"m_targetGroupIdentifier": "street"})").root());
    app.step();
    // The bell was made without a parent. The identifier has moved it below the group, and so its
    // event is Street/Bell.
    EXPECT_EQ(bell->transform()->parent(), group->transform());
    for (const char* name : {"Lamp/Hum", "Street/Bell"}) {
        audio.PostEvent(name);
        app.step();
        EXPECT_TRUE(events->isPlaying(name)) << name;
    }
}

// From the first picture through the first evening.
TEST_F(Audio, MusicFollowsTheGame) {
    MusicHandler::ContextStart("Music/Title");
    EXPECT_TRUE(posts().ends_with("Music/Title; "));
    MusicHandler::ContextStart("Music/Title");
    // Asking again for the music that already plays posts nothing.
    EXPECT_EQ(postsAfter(30), "");

    MusicHandler::ContextStart("Music/IntroCutscene");
    EXPECT_EQ(postsAfter(1.5f), "Music/Intro; SFX/Characters/Maren/Intro/Intro01; ");
    // The old piece ends only 1.5 to 2.5 seconds after the new one was asked for, so the two
    // overlap.
    EXPECT_EQ(postsAfter(1), "end Music/Title; ");
    MusicHandler::ContextStart("Music/IntroCutscene");
    MusicHandler::ContextStart("Music/Metagame/Metagame"); // waits for the last voice
    std::string voices;
    // Intro02 to Intro09, as the first voice was posted above. Asking for the film again has not
    // started it anew.
    for (int i = 2; i <= 9; ++i) voices += "SFX/Characters/Maren/Intro/Intro0" + std::to_string(i) + "; ";
    EXPECT_EQ(postsAfter(33.5f), voices);
    while (events->isPlaying("SFX/Characters/Maren/Intro/Intro09")) app.step();
    // The two waits enclose the change: it comes between 2.8 and 3.2 seconds after the last voice.
    EXPECT_EQ(postsAfter(2.8f), "");
    EXPECT_EQ(postsAfter(0.4f), "fade SFX/Characters/Maren/Intro/Intro09; Music/Metagame/New; ");
    EXPECT_EQ(postsAfter(4), "end Music/Intro; ");

    // The mood of a story is heard in the next piece, 3 to 6 seconds after the last one.
    MusicHandler::CutSceneAction(Highfold::CutsceneActionType::Use, 2);
    while (events->isPlaying("Music/Metagame/New")) app.step(0.05f);
    // Together the waits reach 6.1 seconds and so cover the whole range.
    EXPECT_EQ(postsAfter(2.9f), "");
    EXPECT_EQ(postsAfter(3.2f), "Music/Metagame/Mystic; ");

    // A level begins with the piece from the map, and then has its own.
    MusicHandler::ContextStart("Music/Ingame/Ingame");
    while (events->isPlaying("Music/Metagame/Mystic")) app.step(0.05f);
    EXPECT_EQ(postsAfter(3.2f), "Music/Ingame/Ingame2; ");
    // No post in 200 seconds: the piece of the level goes on without being started again.
    EXPECT_EQ(postsAfter(200), "");
    MusicHandler::ContextStart("Music/Metagame/Metagame");
    // Only the beginning of the name is compared, as the rest is left open.
    EXPECT_TRUE(postsAfter(3.2f).starts_with("Music/Transitions/General"));
    EXPECT_EQ(postsAfter(4), "end Music/Ingame/Ingame2; ");
}

TEST_F(Audio, MusicOfALevelStaysThereWhenThePlayerLeavesEarly) {
    MusicHandler::ContextStart("Music/Metagame/Metagame");
    EXPECT_EQ(postsAfter(5), "Music/Metagame/New; ");
    MusicHandler::ContextStart("Music/Ingame/Ingame");
    postsAfter(2);
    MusicHandler::ContextStart("Music/Metagame/Metagame");
    // The level's own piece does not turn up here: the one from the map ends and is started again.
    EXPECT_EQ(postsAfter(15), "end Music/Metagame/New; Music/Metagame/New; ");
}

// As for developers, who may begin with any level.
TEST_F(Audio, ALevelSilencesTheFilmThatItHasReplaced) {
    MusicHandler::ContextStart("Music/IntroCutscene");
    postsAfter(1.5f);
    MusicHandler::ContextStart("Music/Ingame/Ingame");
    // Intro02 does not follow within a minute, so the voices still to come are dropped along with
    // the one that fades.
    EXPECT_EQ(postsAfter(60), "fade SFX/Characters/Maren/Intro/Intro01; Music/Ingame/Ingame1; end Music/Intro; ");
}

// The music of the last one still fades, or the stinger has ended it.
TEST_F(Audio, ALevelThatFollowsAtOnceHasItsMusic) {
    MusicHandler::ContextStart("Music/Ingame/Ingame");
    postsAfter(3.2f);
    // The loudness of undisturbed music, which both rounds have to reach again.
    const float music = heard("Music/Ingame/Ingame1");
    for (const bool isGivenUp : {false, true}) {
        if (isGivenUp) MusicHandler::PlayStinger("Music/Stingers/LevelFail");
        EXPECT_LT(heard("Music/Stingers/LevelFail"), music);
        postsAfter(1.2f);
        // The stinger has silenced the music in the second round; in the first it still plays.
        EXPECT_EQ(heard("Music/Ingame/Ingame1") == 0, isGivenUp);
        MusicHandler::ContextStart("Music/Metagame/Metagame");
        postsAfter(1);
        MusicHandler::ContextStart("Music/Ingame/Ingame");
        postsAfter(8);
        // The music is neither left half faded nor playing twice, which heard would add up.
        EXPECT_NEAR(heard("Music/Ingame/Ingame1"), music, 0.05f) << isGivenUp;
    }
}

TEST_F(Audio, FadesInStepsThatCanBeHeard) {
    MusicHandler::PlayMusic("Music/Title", "", -1);
    app.step();
    const std::size_t before = events->posts().size();
    MusicHandler::FadeOut("Music/Title", 2);
    // 1000 steps of 0.003 seconds are 3 seconds, more than the fade of 2.
    for (int i = 0; i < 1000; ++i) app.step(0.003f);
    float last = 1;
    // The last post is left out, as it is the stop and has no volume to compare.
    for (std::size_t i = before; i + 1 < events->posts().size(); ++i) {
        // Each post lowers the volume by at least 0.02, with a little room for rounding. That
        // makes some 50 posts at most, not one for each of the 1000 steps.
        EXPECT_GE(last - events->posts()[i].value, 0.0199f);
        last = events->posts()[i].value;
    }
    // The stop comes when next to nothing is heard, not as a cut.
    EXPECT_LT(last, 0.03f);
    EXPECT_EQ(events->posts().back().action, SoundAction::StopAll);
}

TEST_F(Audio, SwitchesAreKeptOnTheDevice) {
    const std::string file = AudioUtils::SaveFile();
    Engine::Files::write(file, R"({"musicEnabled":false})");
    const auto settings = AudioUtils::Instance();
    // The file does not mention the sound, and a missing switch counts as on.
    EXPECT_TRUE(settings->IsSoundEnabled());
    EXPECT_FALSE(settings->IsMusicEnabled());
    app.step(); // here all buses are opened
    settings->UpdateVolumes();
    EXPECT_EQ(volume("MUSIC"), 0);
    EXPECT_EQ(volume("SFX"), 1);

    const auto toggle =
        Engine::instantiate(Engine::Assets::get<Engine::SceneObject>("/templates/ui/SoundToggle"))->get<AudioToggle>();
    app.step();
    toggle->get<Engine::Button>()->click.fire();
    // The click reaches the bus without another step.
    EXPECT_EQ(volume("SFX"), 0);
    app.focus(false);
    // The file begins with the byte order mark of UTF-8, and both switches are written, whatever
    // was in it before.
    EXPECT_EQ(Engine::Files::read(file), "\xEF\xBB\xBF{\"soundEnabled\":false,\"musicEnabled\":false}");

    for (const char* damaged : {"null", "", "[1", "{\"soundEnabled\":\"x\"}"}) {
        Engine::Files::write(file, damaged);
        // Both switches are off when the first damaged file is loaded, so Load has to turn them on
        // and may not just leave them as they are.
        settings->Load();
        EXPECT_TRUE(settings->IsSoundEnabled() && settings->IsMusicEnabled()) << damaged;
    }
}
