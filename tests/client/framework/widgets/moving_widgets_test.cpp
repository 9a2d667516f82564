/*
 * Checks small widgets that change with time: a reward that flies and returns, a frame rate
 * counter with its label, turning wheels and an image sequence. Each test builds its objects in
 * code, sets fields that a scene would fill, and then steps the app by chosen amounts of time, so
 * that the expected values can be worked out by hand.
 */
#include "client/framework/widgets/animated_reward.h"
#include "client/framework/widgets/fps_counter.h"
#include "client/framework/widgets/image_animation.h"
#include "client/framework/widgets/wheel_control.h"
#include "client/support/set_field.h"
#include "client/support/small_components.h"
#include "client/type_table.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Engine::make;
using Engine::Ref;
using Engine::Vector3;

namespace {
struct MovingWidgets : testing::Test {
    Engine::TestApp app{{.types = clientTypes}};
};
} // namespace

TEST_F(MovingWidgets, RewardsFlyToTheirPlace) {
    const auto panel = make("Panel"), reward = make("Reward", panel->transform());
    const auto animated = panel->add<AnimatedReward>();
    setField(animated, "m_reward", reward);
    reward->transform()->setPosition({1, 2, 0});
    const auto fly = Engine::start(animated, animated->AnimateRewardSequence({5, 6, 0}));
    app.run(0.8f);
    EXPECT_FALSE(fly.isRunning());
    EXPECT_EQ(reward->transform()->position(), Vector3(5, 6, 0));
    EXPECT_GE(reward->transform()->localScale().x, 5);
    // The first sequence leaves the reward enlarged at its target. The second one hides the panel
    // and puts place and scale back, so the same reward can be shown again.
    const auto shrink = Engine::start(animated, animated->RemoveRewardSequence());
    app.run(0.3f);
    EXPECT_FALSE(panel->isActive());
    EXPECT_EQ(reward->transform()->position(), Vector3(1, 2, 0));
    EXPECT_EQ(reward->transform()->localScale(), Vector3(1, 1, 1));
}

TEST_F(MovingWidgets, FrameRatesAreSampled) {
    const auto object = make<Engine::UiRect>("Label");
    const auto text = object->add<Engine::SdfText>();
    const auto counter = object->add<FPSCounter>();
    const auto label = object->add<UI::FPSCounterLabel>();
    setField(counter, "m_limitSamples", 5);
    setField(label, "m_showAverage", true);
    app.step();
    EXPECT_EQ(text->text(), ""); // it listens after the first notice
    // Sampling by hand needs the counter's own updates stopped. The call that follows closes the
    // interval begun so far, and whatever it records is pushed out by the six rates below.
    counter->Stop();
    counter->UpdateFPS();
    // Each rate is one second of frames. The limit of 5 samples drops the 100, and 75 counts as
    // 60, which leaves 30, 60, 50, 40 and 20: their sum is 200, their average 40 and their median
    // 40.
    for (const int rate : {100, 30, 75, 50, 40, 20}) {
        for (int i = 0; i < rate; ++i) app.step(1 / float(rate));
        counter->UpdateFPS();
    }
    EXPECT_EQ(text->text(), "<size=60%>FPS: </size>20.0\n<size=60%>5s AVG: </size>40.0");
    float average, median, minimum, maximum;
    counter->GetValues(average, median, minimum, maximum);
    EXPECT_NEAR(average, 40, 0.01f);
    EXPECT_NEAR(median, 40, 0.01f);
    EXPECT_NEAR(minimum, 20, 0.01f);
    EXPECT_NEAR(maximum, 60, 0.01f);
}

TEST_F(MovingWidgets, WheelsTurnAndPicturesMove) {
    const auto wheel = make("Wheel")->add<WheelControl>();
    const auto angle = [&] { return wheel->transform()->angles().z; };
    wheel->speed = 90;
    wheel->controller = 1;
    for (int i = 0; i < 5; ++i) app.step(1);
    // Five seconds at 90 degrees make 450, which is 90 past a full turn. Adding 360 before the
    // remainder also brings a negative angle into range.
    EXPECT_NEAR(std::fmod(angle() + 360, 360.f), 90, 1e-3f);
    wheel->toZeroAngle = 0.5f;
    // Half of the way to zero is taken off, by the shorter side: 350 lacks 10 and goes up to 355,
    // while 100 goes down to 50.
    for (const auto& [from, shown] : {std::pair(350.f, 355.f), {100.f, 50.f}}) {
        wheel->angle = from;
        app.step();
        EXPECT_NEAR(std::fmod(angle() + 360, 360.f), shown, 1e-3f);
    }

    const auto part = make("Part", wheel->transform())->add<WheelRotation>();
    const auto lamp = make("Lamp")->add<Highfold::ZRotator>();
    part->mainRotator = wheel->transform();
    part->magnitude = lamp->magnitude = 20;
    part->offset = lamp->offset = 1;
    part->frequency = 0;
    lamp->frequency = 0;
    app.step();
    // At frequency 0 time has no part in the swing and only the offset remains: 20 * cos(1), about
    // 10.8 degrees.
    const float swung = 20 * std::cos(1.f);
    EXPECT_NEAR(part->transform()->angles().z, swung, 1e-3f); // against the wheel: not turned with it
    EXPECT_NEAR(lamp->transform()->angles().z, swung, 1e-3f);

    const auto picture = make<Engine::UiRect>("Picture");
    // The object stays inactive until its sprites are set, because activating it already shows the
    // first of them, before any frame.
    picture->setActive(false);
    const auto image = picture->add<Engine::Image>();
    const auto film = picture->add<ImageAnimation>();
    std::vector<Ref<Engine::Sprite>> sprites;
    for (int i = 0; i < 4; ++i) {
        sprites.push_back(
            Engine::makeAsset<Engine::Sprite>("frame", Engine::Texture::white(), Engine::Rect{{}, {1, 1}}));
    }
    setField(film, "m_sprites", sprites);
    picture->setActive(true);
    EXPECT_EQ(image->sprite(), sprites[0]);
    app.step(0.3f);
    app.step(0.3f);
    // Two steps of 0.3 s lead to the third of four sprites, so the sequence has not yet begun
    // again.
    EXPECT_EQ(image->sprite(), sprites[2]);
}

TEST(AnimationsOnStart, PlayToTheirEnd) {
    const SmallComponents small;
    EXPECT_FLOAT_EQ(small.at("Prompt")->localPosition().y, 10); // its clip is over
}
