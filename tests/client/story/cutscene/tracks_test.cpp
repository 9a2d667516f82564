/*
 * Checks the custom tracks, clips and markers of the cutscene timeline, and the anchor that moves
 * a camera and layers. The fixture gives the track tests a director with an empty timeline, to
 * which they add objects, tracks and clips in code. Most checks place the play head by hand and
 * look at the object it controls, which shows that the result depends on the time and not on how
 * it was reached.
 */
#include "client/framework/widgets/wheel_control.h"
#include "client/story/cutscene/armature_track.h"
#include "client/story/cutscene/text_tracks.h"
#include "client/story/cutscene/transform_anchor.h"
#include "client/support/level_app.h"
#include "client/support/timelines.h"
#include "engine/motion/animator.h"
#include "engine/timeline/director.h"

#include <gtest/gtest.h>

using namespace Highfold;

namespace {

// A director with an empty timeline.
class CutsceneTracks : public testing::Test {
protected:
    CutsceneTracks() { director->timeline = timeline; }

    // Places a copy of the asset below the director. The name matters, because the tracks address
    // their object by a path such as "Nell/Body" that starts with it.
    Ref<Engine::SceneObject> bring(const std::string& asset, const std::string& name) {
        const auto object = Engine::instantiate(Engine::Assets::get<Engine::SceneObject>(asset), director->transform());
        object->setName(name);
        return object;
    }
    template<class T> Ref<T> addTrack(const std::string& object) {
        const auto track = inlay<T>(timeline->tracks);
        track->object = object;
        return track;
    }
    // Takes the end of the clip, whereas the clip itself stores a duration: 2 to 4 becomes start
    // 2, duration 2.
    template<class T> static Ref<T> addClip(Engine::Track& track, double start, double end) {
        const auto clip = inlay<T>(track.clips);
        clip->start = start;
        clip->duration = end - start;
        return clip;
    }
    // Setting the time alone is not relied on to change the objects. `evaluate` applies the
    // timeline at that time without playing it.
    void seek(double time) {
        director->setTime(time);
        director->evaluate();
    }

    // Declared first, so the app exists before the timeline and the director are made and outlives
    // them both.
    Dunmere::LevelApp app;
    const Ref<Engine::Timeline> timeline = Engine::makeAsset<Engine::Timeline>("Timeline");
    const Ref<Engine::Director> director = Engine::make("Director")->add<Engine::Director>();
};

TEST_F(CutsceneTracks, ASkeletonFollowsThePlayHeadWhereverItJumps) {
    const auto skeleton = bring("/story/people/Nell/Figure", "Nell")->getInChildren<Engine::SkeletonAnimation>();
    const auto clip = addClip<ArmatureClip>(*addTrack<ArmatureTrack>("Nell/Body"), 1, 2);
    clip->animationName = "talk";
    clip->offset = 0.25f;

    const struct {
        double time;
        float inAnimation; // below 0: it runs by itself
    } steps[] = {{0.5, -1}, {1.5, 0.75f}, {1.75, 1}, {5, -1}, {1.25, 0.5f}, {1.99995, -1}};
    // The clip runs from 1 to 2 with an offset of 0.25, so time 1.5 gives 0.5 + 0.25 = 0.75 in the
    // animation. The last steps jump back to 1.25 and then to just before the end, where 1.99995
    // already counts as outside.
    for (const auto& [time, inAnimation] : steps) {
        SCOPED_TRACE(time);
        seek(time);
        app.run(0.1f);
        // Inside the clip the skeleton's own update is off, so the tenth of a second that has just
        // passed must not move the animation on. Outside it runs by itself again.
        ASSERT_EQ(skeleton->enabled(), inAnimation < 0);
        if (inAnimation < 0) continue;
        EXPECT_EQ(skeleton->state().current(0)->name(), "talk");
        EXPECT_NEAR(skeleton->state().current(0)->time, inAnimation, 1e-4);
    }
}

TEST_F(CutsceneTracks, ABubbleShowsTheFirstClipAroundThePlayHead) {
    const auto bubble = bring("/story/scene/Bubble", "Bubble")->get<SpeechBubble>();
    const auto track = addTrack<SpeechBubbleTrack>("Bubble");
    addClip<SpeechBubbleClip>(*track, 2, 4)->Text = "prologue_1";
    addClip<SpeechBubbleClip>(*track, 3, 5)->Text = "prologue_2";

    const std::pair<double, std::string> steps[] = {
        {2, ""}, {2.5, "A letter, then."}, {3.5, "A letter, then."}, {4, "No sender. No stamp."}, {5, ""}};
    for (const auto& [time, words] : steps) {
        seek(time);
        EXPECT_EQ(bubble->isActive() ? bubble->Text()->text() : "", words) << time;
    }
}

TEST_F(CutsceneTracks, MarkersReachAnAnimatorAndAWheel) {
    const auto animator = bring("/story/people/Ounce/Figure", "Ounce")->getInChildren<Engine::Animator>();
    const auto wheel = Engine::make("Wheel", director->transform())->add<WheelControl>();
    wheel->object()->add<TriggerAnimation>();
    inlay<TriggerAnimationMarker>(addTrack<Engine::Track>("Ounce/Body")->markers)->trigger = "bark";
    inlay<SetAngleMarker>(addTrack<Engine::Track>("Wheel")->markers)->newAngle = 40;

    // Plays instead of seeking, so the markers are passed by a running play head.
    director->play();
    app.run(0.1f);
    EXPECT_EQ(animator->state(), "bark");
    EXPECT_EQ(wheel->angle, 40);
}

TEST_F(CutsceneTracks, AnAnchorTakesItsCameraAndAShareOfItsLayersAlong) {
    const auto camera = Engine::make("Camera")->add<Engine::Camera>();
    const auto layer = Engine::make("Layer")->transform();
    const auto anchor = Engine::make("Anchor")->add<TransformAnchor>();
    // The size is half the height of the view. At 1334 by 750 half the width is then 5 units,
    // which is the distance expected below between the anchor and the middle of the camera.
    camera->orthographicSize = 5 * 750 / 1334.f; // it sees 10 units
    setField(anchor, "m_targetCamera", camera);
    setField(anchor, "m_targets", std::vector<TransformAnchor::Target>{{layer, {0.5f, 0, 0}}});

    for (const float x : {1.f, -3.f}) {
        anchor->transform()->setPosition({x, 2, 0});
        app.run(0.1f);
        // The layer takes half of the anchor's x and nothing of its y: with the anchor at -3 and 2
        // it lies at -1.5 and 0. The camera goes to x = -3 + 5 = 2 and takes the full y.
        EXPECT_EQ(layer->position(), Vector3(x / 2, 0, 0));
        EXPECT_NEAR(camera->transform()->position().x, x + 5, 1e-4);
        EXPECT_EQ(camera->transform()->position().y, 2);
    }
}

} // namespace
