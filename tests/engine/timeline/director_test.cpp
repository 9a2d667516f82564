/*
 * Plays the timeline of the content object /Play and compares its poses and passed markers with
 * fixed texts. The Audience component hands the label of a passed NamedMarker to the fixture,
 * which stores it in told with the pose of that moment and then calls afterMarker, so a test can
 * pause, stop, move or destroy the director in the middle of a step. Tests place the timeline with
 * seek() and then play it by app steps or set the time and evaluate.
 */
#include "engine/content/assets.h"
#include "engine/content/type_table.h"
#include "engine/sound/sound_events.h"
#include "engine/timeline/director.h"
#include "engine/timeline/tracks.h"
#include "support/test_app.h"

#include <functional>
#include <gtest/gtest.h>

using namespace Engine;

class NamedMarker : public Marker {
public:
    std::string label;
    BOOST_DESCRIBE_CLASS(NamedMarker, (Marker), (label), (), ())
};

class Audience : public Component, public MarkerListener {
public:
    void markerPassed(Director&, Marker& marker) override {
        // Markers of other types are passed over. onMarker must be set before a NamedMarker comes,
        // since calling an empty std::function throws.
        if (const NamedMarker* named = as<NamedMarker>(&marker)) onMarker(named->label);
    }
    std::function<void(const std::string&)> onMarker;
    BOOST_DESCRIBE_CLASS(Audience, (Component), (), (), ())
};

namespace {

const Types playTypes = {type<NamedMarker>(), type<Audience>()};

struct Directors : testing::Test {
    // Stands first, because the members below load content while they are initialised.
    TestApp app{{.types = {&playTypes}, .content = "tests/engine/timeline/content"}};
    const Ref<SceneObject> play = instantiate(Assets::get<SceneObject>("/Play"));
    const Ref<Director> director = play->get<Director>();
    std::vector<std::string> told;
    std::function<void()> afterMarker = [] {};

    Directors() {
        play->get<Audience>()->onMarker = [this](const std::string& label) {
            told.push_back(label + " " + pose());
            afterMarker();
        };
    }
    std::string pose() const {
        const auto child = [this](const char* name) { return play->transform()->child(name); };
        const Vector3 actor = child("Actor")->localPosition();
        // The stream prints six significant digits, so longer coordinates stand rounded in the
        // expected texts.
        std::ostringstream text;
        text << director->time() << ": " << actor.x << "," << actor.y
             << (child("Lamp")->object()->isActive() ? " lamp" : "")
             << (child("Prop")->object()->isActive() ? " prop" : "");
        return text.str();
    }
    void seek(double time) {
        director->initialTime = time;
        director->stop();
        director->evaluate();
    }
};

} // namespace

TEST_F(Directors, PassTheSameMarkersInTheSamePosesAtAnyFrameRate) {
    afterMarker = [&] { director->pause(); };
    for (const int rate : {5, 30, 120}) {
        told.clear();
        seek(0);
        // Nine seconds for a timeline of six, because a pause at a marker cuts its frame short: at
        // 5 frames a second by up to 0.2 s for each of the five markers. The frames left over call
        // play() at the end, which must not begin anew.
        for (int frame = 0; frame < 9 * rate; ++frame) {
            const std::size_t before = told.size();
            director->play();
            app.step(1.f / float(rate));
            // Two markers lie at 1, yet the pause after the first holds the second back until the
            // next play().
            ASSERT_LE(told.size(), before + 1);
        }
        EXPECT_EQ(told, (std::vector<std::string>{"begin 0: 10,7", "first 1: 15,7 lamp", "second 1: 15,7 lamp",
                                                  "inner 2.5: 30.8594,7 lamp", "end 6: 60,9 prop"}))
            << rate;
        EXPECT_EQ(director->time(), 6);
    }
}

TEST_F(Directors, PoseByTheTimeAloneHoweverItWasReached) {
    // Curves ease from key to key.
    const std::pair<double, std::string> poses[] = {
        {0.25, "0.25: 10,7"},         {1.75, "1.75: 20,7 lamp"}, {2.25, "2.25: 30.2246,7 lamp"},
        {3.5, "3.5: 36.3281,7 prop"}, {4.75, "4.75: 40,7 prop"}, {5.25, "5.25: 51.5625,7.3125 prop"}};
    for (const auto& [time, expected] : poses) {
        for (const double from : {0.0, 3.75, 6.0}) {
            seek(from);
            director->setTime(time);
            director->evaluate();
            EXPECT_EQ(pose(), expected) << "from " << from;
        }
    }
    EXPECT_TRUE(told.empty());

    seek(0);
    // The times rise and are multiples of 0.25, which floating point holds exactly, so the steps
    // land on them.
    director->play();
    for (const auto& [time, expected] : poses) {
        while (director->time() < time) app.step(0.25f);
        EXPECT_EQ(pose(), expected);
    }
}

TEST_F(Directors, PauseAtASignalAndThenPoseNothing) {
    int played = 0;
    director->played.add([&] { ++played; });
    seek(5);
    director->play();
    director->play();
    // This would lead to 5.8, but the signal at 5.5 pauses the director there.
    app.step(0.8f);
    EXPECT_EQ(director->state(), Director::State::Paused);
    EXPECT_EQ(pose(), "5.5: 55,8 prop");

    // Switched off by hand, because a paused director that still posed would switch it on again.
    app.find("Play(Clone)/Prop")->setActive(false);
    app.step(0.8f);
    EXPECT_EQ(pose(), "5.5: 55,8");
    director->play();
    EXPECT_EQ(played, 2);
}

TEST_F(Directors, EndTheStepWhenAMarkerStopsMovesOrDestroysThem) {
    // Destroying comes last, since no later round could use play and director after it.
    const std::function<void()> reactions[] = {[&] { director->stop(); }, [&] { director->setTime(3); },
                                               [&] { destroyNow(play); }};
    for (const auto& reaction : reactions) {
        told.clear();
        afterMarker = reaction;
        // Both markers at 1 and the inner one at 2.5 lie within the step of 2, so one entry in
        // told shows that the step ended at once.
        seek(1);
        director->play();
        app.step(2);
        EXPECT_EQ(told, std::vector<std::string>{"first 1: 15,7 lamp"});
    }
}

TEST_F(Directors, PostASoundOnlyByPlayingPastIt) {
    const auto events = make("Sound")->add<SoundEvents>();
    events->addEvent("bell");
    seek(4.5);
    seek(5);
    EXPECT_TRUE(events->posts().empty());
    seek(4);
    director->play();
    app.run(1);
    ASSERT_EQ(events->posts().size(), 1u);
    EXPECT_EQ(events->posts()[0].event, "bell");
}
