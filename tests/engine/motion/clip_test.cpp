/*
 * Plays clips on an object and checks what they set, which events they tell and when they stop.
 * The fixture's player has three clips, and its Listener is described to the engine so that clips
 * can reach its members by name. The first frame after play() shows a clip at time 0, so n frames
 * of 0.25 s take it to (n - 1) / 4 s: the third shows 0.5 s, the fifth the end of a clip of one
 * second. Some tests also restart clips or destroy the object from inside an event.
 */
#include "engine/content/assets.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/interface/image.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "support/test_app.h"

#include <functional>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

class Listener : public Component {
public:
    void Tell(const std::string& text) {
        told += text + " ";
        // Nothing may follow this call, since it may destroy the listener.
        if (onTold) onTold();
    }
    std::string told;
    std::function<void()> onTold;
    int m_number = 0;
    bool m_flag = false;
    BOOST_DESCRIBE_CLASS(Listener, (Component), (Tell), (), (m_number, m_flag))
};
const Types testTypes = {type<Listener>()};

struct Clips : testing::Test {
    // Comes first, so that the app and the listener's type are there before an object is made.
    TestApp app{{.types = {&testTypes}, .content = "tests/engine/motion/content"}};
    const Ref<SceneObject> object = make("object");
    const Ref<Transform> place = object->transform();
    const Ref<Listener> listener = object->add<Listener>();
    const Ref<ClipPlayer> player = object->add<ClipPlayer>();

    Clips() {
        for (const char* name : {"everything", "steps", "rest"})
            player->add(Assets::get<Clip>("/clips/" + std::string(name)));
    }
    void frames(int count, float seconds = 0.25f) {
        for (int i = 0; i < count; ++i) app.step(seconds);
    }
};

} // namespace

TEST_F(Clips, SetWhatTheyName) {
    const auto sprite = object->add<SpriteRenderer>();
    const auto child = make("Child", place);
    const auto rect = make<UiRect>("Rect", place);
    const auto image = rect->add<Image>();
    // Names are looked up here: the error for Nobody is logged before a frame has run, and play()
    // still succeeds. The children must therefore exist by now.
    ASSERT_TRUE(player->play("everything"));
    EXPECT_TRUE(app.log().has(Log::Error, "everything cannot set x of Nobody"));

    frames(3); // the first one shows the beginning
    EXPECT_FLOAT_EQ(place->localPosition().x, 2);
    EXPECT_FLOAT_EQ(place->localAngles().z, 45);
    EXPECT_EQ(place->localScale(), Vector3(2, 2, 2));
    EXPECT_EQ(sprite->colour, Colour(1, 1, 1, 0.5f));
    EXPECT_EQ(sprite->properties.number("_Radius"), 3);
    EXPECT_EQ(listener->m_number, 0); // jumps from key to key
    EXPECT_TRUE(listener->m_flag);
    EXPECT_TRUE(child->isActiveSelf());
    EXPECT_EQ(child->transform()->localPosition(), Vector3(1, 1, 5));
    const auto place2 = as<UiRect>(rect->transform());
    EXPECT_EQ(place2->anchoredPosition(), Vector2(4, 0));
    EXPECT_EQ(place2->sizeDelta(), Vector2(20, 30));
    EXPECT_EQ(image->colour(), Colour(0.5f, 0.5f, 0.5f, 1));

    frames(1);
    EXPECT_FALSE(child->isActiveSelf());
    EXPECT_TRUE(player->isPlaying());
    frames(1);
    EXPECT_FALSE(player->isPlaying());
    EXPECT_EQ(place->localPosition().x, 4);
    EXPECT_EQ(listener->m_number, 10);
    frames(1);
    EXPECT_EQ(place->localPosition().x, 4); // stays
}

TEST_F(Clips, TellEachEventOnceWhateverTheFrame) {
    const std::string once = "begin middle end ";
    for (const float seconds : {0.2f, 1 / 30.f, 1 / 120.f, 0.4f, 3.f}) {
        SCOPED_TRACE(seconds);
        const auto run = [&](float until) {
            listener->told.clear();
            player->play("steps");
            // Starts at -seconds because the first frame does not move the clip on; the 1e-3 keeps
            // rounding from adding a frame.
            for (float now = -seconds; now < until - 1e-3f && player->isPlaying(); now += seconds) app.step(seconds);
        };
        run(9);
        EXPECT_EQ(listener->told, once);
        EXPECT_FALSE(player->isPlaying());

        player->state("steps")->loops = true;
        run(3.1f);
        // Long frames go past 3.1 s, those of 3 s up to 6 s, so just the first three rounds are
        // compared.
        EXPECT_EQ(listener->told.substr(0, 3 * once.size()), once + once + once);
        player->state("steps")->loops = false;

        player->state("steps")->speed = -1;
        listener->told.clear();
        player->play("steps");
        // Set after play() and before the first frame, so that the clip runs backwards from its
        // end. 200 steps of 1/120 s make 1.67 s, enough for the one second, and the limit keeps a
        // clip that does not stop from hanging the test.
        player->state("steps")->time = 1;
        for (int i = 0; i < 200 && player->isPlaying(); ++i) app.step(seconds);
        EXPECT_EQ(listener->told, "end middle begin ");
        player->state("steps")->speed = 1;
    }
}

TEST_F(Clips, PlayAloneTogetherAndAfterEachOther) {
    player->play("rest");
    frames(2);
    EXPECT_EQ(place->localPosition().y, 5);
    player->blend("steps", 0.5f);
    frames(3);
    // blend() leaves rest playing, and both count the same here: (5 + 0.5) / 2.
    EXPECT_EQ(place->localPosition().y, 2.75f); // half way from 5 to 0.5
    player->play("steps");
    EXPECT_FALSE(player->isPlaying("rest"));
    player->queue("rest");
    frames(5);
    EXPECT_FALSE(player->isPlaying("steps"));
    // play() started steps anew, so the fifth frame reaches its end, at 1. The queued clip is
    // playing by then but does not show until the next frame.
    EXPECT_EQ(place->localPosition().y, 1);
    EXPECT_TRUE(player->isPlaying("rest"));
    frames(1);
    EXPECT_EQ(place->localPosition().y, 5);

    // A time that is set is posed at once by `sample`, and what lies before it is skipped.
    listener->told.clear();
    player->play("steps");
    player->state("steps")->time = 0.5f;
    player->sample();
    EXPECT_EQ(place->localPosition().y, 0.5f);
    EXPECT_EQ(listener->told, "");
    player->state("steps")->speed = 0;
    frames(5);
    EXPECT_TRUE(player->isPlaying());
    player->state("steps")->setNormalisedTime(1);
    player->state("steps")->speed = 1;
    frames(1);
    EXPECT_FALSE(player->isPlaying());
    EXPECT_EQ(listener->told, "end ");

    EXPECT_FALSE(player->play("nothing"));
    player->play("rest");
    object->setActive(false);
    EXPECT_FALSE(player->isPlaying());
    EXPECT_FALSE(player->play("rest"));
    player->defaultClip = player->state("steps")->clip();
    // Switching the object on plays the default clip by itself.
    object->setActive(true);
    EXPECT_TRUE(player->isPlaying("steps"));
}

TEST_F(Clips, EventsMayDoAnything) {
    int count = 0;
    listener->onTold = [&] {
        if (++count < 3) player->play("steps"); // "begin" is told again each time
    };
    player->play("steps");
    frames(4);
    EXPECT_EQ(listener->told, "begin begin begin ");
    listener->onTold = [&] { destroyNow(object); };
    // The next event destroys the player in the middle of its own work; the two frames after that
    // must get by without it.
    frames(1);
    EXPECT_FALSE(player);
    frames(2);
}

TEST_F(Clips, AnObjectThatIsAboutToGoMissesItsEventsWithoutAnError) {
    listener->onTold = [&] {
        // Checked at each event, as the listener is gone afterwards: a second event would find
        // more than begin and fail here.
        EXPECT_EQ(listener->told, "begin ");
        destroy(object);
    };
    player->play("steps");
    frames(2, 5); // all its events fall into one frame
    EXPECT_FALSE(player);
}

TEST_F(Clips, AnimatorsFollowTheirTable) {
    const auto thing = instantiate(Assets::get<SceneObject>("/Button"));
    const auto animator = thing->get<Animator>();
    const auto y = [&] { return thing->transform()->localPosition().y; };
    frames(1);
    EXPECT_EQ(animator->state(), "normal");
    EXPECT_EQ(y(), 5);
    animator->setFlag("pressed", true);
    frames(3);
    EXPECT_EQ(animator->state(), "pressed");
    // Three frames are 0.5 s of play, which makes 1 s of the clip.
    EXPECT_EQ(y(), 1); // at twice the speed
    animator->setFlag("pressed", false);
    frames(1);
    EXPECT_EQ(animator->state(), "normal");
    animator->setTrigger("jump");
    frames(4);
    EXPECT_EQ(animator->state(), "jump");
    frames(2);
    EXPECT_EQ(animator->state(), "normal"); // at the end of the clip
    EXPECT_TRUE(animator->play("pressed"));
    EXPECT_EQ(animator->state(), "pressed");
    EXPECT_FALSE(animator->play("nothing"));
    thing->setActive(false);
    EXPECT_EQ(animator->state(), "");
}
