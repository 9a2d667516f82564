/*
 * Posts sound events and checks the notices their callbacks get, then the volumes and mixers, and
 * at last the recordings themselves. In the fixture play() writes notices into told as short
 * marks, post() acts on what is playing, and after() empties the record, steps the app and returns
 * what was added. Marks written during a post are therefore lost if told is not read before the
 * next after().
 */
#include "engine/content/assets.h"
#include "engine/content/files.h"
#include "engine/sound/sound_events.h"
#include "support/test_app.h"

#include <cmath>
#include <cstdio>
#include <functional>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct Sounds : testing::Test {
    TestApp app{{.content = "tests/engine/sound/content"}};
    const Ref<SoundEvents> events = instantiate(Assets::get<SceneObject>("/Sound"))->get<SoundEvents>();
    std::string told;
    std::function<void(SoundNotice)> onTold;

    void play(const char* event, const Ref<SceneObject>& target = {}) {
        events->post(
            {.event = event, .target = target, .callback = [this](SoundNotice notice, const std::string& name) {
                 told += name[0];
                 // The number of the notice picks the sign, so the four values have to run from 0
                 // to 3 in this order. The first notice of hit becomes "h+ ".
                 told += "+*-."[int(notice)];
                 told += ' ';
                 if (onTold) onTold(notice);
             }});
    }
    void post(const char* event, SoundAction action, float value = 1) {
        events->post({.event = event, .action = action, .value = value});
    }
    // What was told since the last time.
    std::string after(int frames, float seconds = 0.25f) {
        told.clear();
        for (int i = 0; i < frames; ++i) app.step(seconds);
        return told;
    }
};

} // namespace

TEST_F(Sounds, TellTheirTimes) {
    events->find("Master_Bell")->object()->setActive(false);
    play("hit");
    EXPECT_EQ(told, ""); // never inside the post
    EXPECT_EQ(after(1), "h+ ");
    EXPECT_EQ(after(1), "h* ");
    EXPECT_EQ(after(2), "");
    EXPECT_TRUE(events->isPlaying("hit"));
    EXPECT_EQ(after(1), "h* h- h. ");
    EXPECT_FALSE(events->isPlaying("hit"));

    // A pause moves the end.
    play("hit");
    // Three steps are played before the pause and two after it, as many as the five of the run
    // above. The twenty in between do not count.
    after(3);
    post("hit", SoundAction::Pause);
    EXPECT_EQ(after(20), "");
    post("hit", SoundAction::Unpause);
    EXPECT_EQ(after(1), "");
    EXPECT_EQ(after(1), "h* h- h. ");

    // What loops ends when it is stopped, inside that post.
    play("wind");
    EXPECT_EQ(after(2, 1), "w+ w* w* ");
    post("wind", SoundAction::Stop);
    EXPECT_EQ(told, "w+ w* w* w- w. ");
    post("wind", SoundAction::Stop);
    EXPECT_EQ(after(2), "");

    play("wind");
    after(1);
    post("wind", SoundAction::FadeOut, 0.5f);
    EXPECT_EQ(after(2), "w* w- w. ");

    play("unknown");
    // An unknown event still tells its end, though no start, so whoever waits for the end is not
    // left waiting.
    EXPECT_EQ(after(1), "u- u. ");
    EXPECT_TRUE(app.log().has(Log::Warning, "unknown"));
}

TEST_F(Sounds, BelongToObjects) {
    const auto one = make("one"), other = make("other");
    play("wind", one);
    play("wind", other);
    play("wind");
    after(1);
    const auto stop = [&](SoundAction action, const Ref<SceneObject>& target) {
        told.clear();
        events->post({.event = "wind", .action = action, .target = target});
        return told;
    };
    EXPECT_EQ(stop(SoundAction::Stop, one), "w- w. ");
    EXPECT_FALSE(events->isPlaying("wind", one));
    EXPECT_TRUE(events->isPlaying("wind", other));
    // Its sound ends with the object, while the one without a target plays on and gives the last
    // mark.
    destroy(other);
    EXPECT_EQ(after(1), "w- w. w* ");
    // The sound of one was stopped before, so StopAll goes beyond the target and ends the one that
    // belongs to no object.
    EXPECT_EQ(stop(SoundAction::StopAll, one), "w- w. ");
}

TEST_F(Sounds, WhoListensMayPost) {
    events->addEvent("unknown"); // by name alone: it has no sound
    int rounds = 0;
    onTold = [&](SoundNotice notice) {
        // The sound posted from inside this callback is told of in the next frame, not in this
        // one. Without the limit the event would post itself for ever.
        if (notice == SoundNotice::Finished && ++rounds < 4) play("unknown");
        if (notice == SoundNotice::Started) post("hit", SoundAction::StopAll);
    };
    play("unknown");
    EXPECT_EQ(after(2), "u- u. u- u. "); // one a frame
    play("hit");                         // with a bell
    onTold(SoundNotice::Started);
    EXPECT_EQ(after(4), "u- u. u- u. ");
    // The events disappear during their own notice, after which nothing more may be told.
    onTold = [&](SoundNotice) { destroyNow(events->object()); };
    play("hit");
    EXPECT_EQ(after(2), "h+ ");
    EXPECT_FALSE(SoundEvents::current());
}

TEST_F(Sounds, HaveVolumesAndMixers) {
    events->setParameter("MUSIC", "Volume", -80);
    EXPECT_EQ(events->parameter("MUSIC", "Volume"), 0);
    events->setParameter("MUSIC", "Volume", 3);
    EXPECT_EQ(events->parameter("MUSIC", "Volume"), 1);
    EXPECT_FALSE(events->parameter("SFX", "Volume"));

    EXPECT_FALSE(events->find("Bell"));
    const auto mixer = events->find("Master")->mixer;
    const auto values = [&] { return std::pair(*mixer->get("music"), *mixer->get("effects")); };
    using Pair = std::pair<float, float>;
    EXPECT_EQ(values(), Pair(0, -3));
    mixer->transitionTo(*mixer->findSnapshot("quiet"), 1);
    // Half of the transition's second has passed, so music is halfway from 0 to -20.
    after(2);
    EXPECT_EQ(values(), Pair(-10, -3));
    EXPECT_TRUE(mixer->set("music", -1));
    EXPECT_FALSE(mixer->set("missing", -1));
    // The transition runs to its end behind the value that was set, and clear() then uncovers its
    // -20.
    after(4);
    EXPECT_EQ(values(), Pair(-1, -3));
    mixer->clear("music");
    EXPECT_EQ(values(), Pair(-20, -3));
    mixer->transitionTo({mixer->findSnapshot("normal"), mixer->findSnapshot("deaf")}, {3, 1}, 0);
    after(1);
    EXPECT_EQ(values(), Pair(-20, -22.25f));
    EXPECT_FALSE(mixer->findSnapshot("loud"));
}

// Of a tune in content/, in seconds.
static double barOf(const std::string& tune) {
    const std::string text = Files::read("content/sounds/music/" + tune + ".abc").value();
    // The lines M: and Q: must both be written with fractions. M:3/4 and Q:1/4=90 give 0.75 / 0.25
    // = 3 beats of 60 / 90 seconds, a bar of 2 seconds.
    double bar = 0, barUnit = 0, beat = 0, beatUnit = 0, tempo = 0;
    std::sscanf(text.c_str() + text.find("\nM:"), "\nM:%lf/%lf", &bar, &barUnit);
    std::sscanf(text.c_str() + text.find("\nQ:"), "\nQ:%lf/%lf=%lf", &beat, &beatUnit, &tempo);
    return bar / barUnit / (beat / beatUnit) * 60 / tempo;
}

// What the build has made can be decoded, and is as long as the file says. The device plays to nobody.
TEST(Recordings, AreThereForEveryEvent) {
    ::setenv("SDL_AUDIODRIVER", "dummy", 1);
    // SDL reads the variable when audio is opened, so it has to be set before the app is made.
    TestApp app{{.hasSound = true}};
    const auto events = instantiate(Assets::get<SceneObject>("/sounds/Sounds"))->get<SoundEvents>();
    for (const auto& [name, entry] : Assets::get<SoundTable>("/sounds/events")->events) {
        SCOPED_TRACE(name);
        EXPECT_TRUE(entry.bus == "MUSIC" || entry.bus == "SFX");
        ASSERT_EQ(entry.files.size(), 1u);
        EXPECT_GT(entry.files[0]->length(), 0.04f);
        EXPECT_LT(entry.files[0]->length(), 70);
        if (!entry.loops) continue;
        // A loop has to last whole bars: at 2 seconds a bar, 16 seconds are 8 bars, but 17 would
        // be 8.5 and fail.
        const double bars = double(entry.files[0]->length()) / barOf(entry.files[0]->name());
        EXPECT_NEAR(bars, std::round(bars), 0.001) << "It repeats beside the beat";
    }
    int notices = 0;
    for (const char* name : {"SFX/UI/Select", "SFX/UI/CoinGain", "Music/Stingers/LevelFail"}) {
        events->post({.event = name, .callback = [&](SoundNotice, const std::string&) { ++notices; }});
    }
    app.run(0.2f);
    EXPECT_EQ(notices, 5); // the first is over
    events->post({.event = "SFX/UI/CoinGain", .action = SoundAction::Stop});
    app.pause();
    app.pause(false);
    app.run(8);
    // This comes to three for each event: neither the stop nor the pause may lose a notice.
    EXPECT_EQ(notices, 9);
}
