/*
 * Sends simulated touches and keys through a test app and checks what BasicButton and InputManager
 * make of them. The fixture puts an event system and a raycasting canvas in place, and button()
 * adds targets at known screen positions. A press, move, release or key takes effect in a frame,
 * so the tests let step() or run() pass before they look at the result. Handlers append words to
 * one string, which shows the order of the calls as well as their number.
 */
#include "client/framework/audio/audio_event_args.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/tasks/time_manager.h"
#include "client/type_table.h"
#include "engine/input/event_system.h"
#include "engine/interface/image.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Dunmere::BasicButton;
using Engine::TouchPhase;
using Managers::InputManager;

namespace {
struct Inputs : ::testing::Test {
    Engine::TestApp app{{.types = {&frameworkTypes}}};
    Engine::Ref<Engine::SceneObject> canvas = Engine::make<Engine::UiRect>("Canvas");

    Inputs() {
        Managers::TimeManager::Instance(); // the first in every game
        Engine::make("Events")->add<Engine::EventSystem>();
        canvas->add<Engine::Canvas>();
        canvas->add<Engine::Raycaster>();
    }
    // With both anchors at zero the anchored position counts from the canvas corner, so place can
    // be used unchanged as the point to press. A button at (200, 200) reaches from 150 to 250 on
    // both axes.
    Engine::Ref<BasicButton> button(std::string name, Engine::Vector2 place) { // 100 x 100 around the place
        const auto object = Engine::make<Engine::UiRect>(std::move(name), canvas->transform());
        object->get<Engine::UiRect>()->setAnchors({}, {});
        object->get<Engine::UiRect>()->setAnchoredPosition(place);
        object->add<Engine::Image>();
        return object->add<BasicButton>();
    }
};
} // namespace

TEST_F(Inputs, OneButtonIsPressedAtATimeAndKeepsItsSize) {
    const auto a = button("a", {200, 200}), b = button("b", {500, 200});
    std::string told;
    for (const auto& each : {a, b}) {
        each->onTouched.add([&told, each] { told += "touch " + each->name() + " "; });
        each->click.add([&told, each] { told += "click " + each->name() + " "; });
    }
    const auto size = [](const auto& each) { return each->transform()->localScale().x; };
    app.run(1);
    app.press({200, 200});
    app.step();
    // Finger 1 lands on b while finger 0 holds a. It gets neither a touch nor the pressed scale:
    // told stays at one word pair and b stays at 1.
    app.press({500, 200}, 1);
    app.run(0.2f);
    EXPECT_EQ(told, "touch a ");
    EXPECT_FLOAT_EQ(size(a), 0.9f);
    EXPECT_FLOAT_EQ(size(b), 1);
    // The hit box keeps scale 1 while its parent is at 0.9, so the area that takes touches does
    // not shrink under the finger.
    EXPECT_FLOAT_EQ(a->transform()->child("HitBox")->scale().x, 1);

    app.move({200, 300}); // off it, and back
    app.run(0.7f);
    EXPECT_FLOAT_EQ(size(a), 1);
    // Coming back with the same finger shrinks the button again but is no new touch: the text
    // after the release has one touch and one click.
    app.move({200, 200});
    app.run(0.2f);
    EXPECT_FLOAT_EQ(size(a), 0.9f);
    app.release();
    app.run(0.05f);
    EXPECT_EQ(told, "touch a click a ");

    // Switched off while it springs back, and in the middle of a press.
    a->object()->setActive(false);
    app.run(0.1f);
    a->object()->setActive(true);
    app.run(0.7f);
    // The way back to full size was cut 0.05 s after the release; a scale left somewhere between
    // 0.9 and 1 would show here.
    EXPECT_FLOAT_EQ(size(a), 1);
    // Finger 1 has been down since it landed on b. It goes up first, so that finger 0 alone
    // presses b next.
    app.release(1);
    app.press({500, 200});
    app.run(0.05f);
    b->setEnabled(false);
    app.release();
    app.run(0.1f);
    b->setEnabled(true);
    app.run(0.7f);
    EXPECT_FLOAT_EQ(size(b), 1);
    // b was disabled during its press and missed the release. If it still counted as the pressed
    // button, a could not be touched now.
    told.clear();
    app.tap({200, 200});
    EXPECT_EQ(told, "touch a click a ");
}

TEST_F(Inputs, FollowsFingers) {
    const auto input = InputManager::Instance();
    std::string told;
    const InputManager::TouchHandler handlers[] = {[&](auto) { told += "first "; }, [&](auto) { told += "last "; }};
    for (const auto& handler : handlers) input->AddTouchHandler(handler);
    // An empty handler was never added, so this warns and leaves both others in the list.
    input->RemoveTouchHandler({});
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "Attempted to remove non-existent touch handler!"));
    app.step();

    app.press({100, 100});
    app.step();
    // The handler added last is called first. The string is not cleared afterwards, so the same
    // check further down shows that neither the move nor the second finger called them again.
    EXPECT_EQ(told, "last first ");
    // The pointer is read again after later frames without another GetTouch, so it relies on the
    // entry being updated in place.
    const TouchEvent* touch = input->GetTouch(0);
    ASSERT_TRUE(touch && !input->GetTouch(1) && !input->GetTouch(-1));
    EXPECT_EQ(touch->phase, TouchPhase::Began);
    app.run(0.1f);
    EXPECT_EQ(touch->phase, TouchPhase::Stationary);
    EXPECT_NEAR(touch->stationaryTime, 0.1f, 0.001f);
    app.move({130, 100});
    app.step();
    EXPECT_EQ(touch->phase, TouchPhase::Moved);
    EXPECT_EQ(touch->deltaPosition, Engine::Vector3(30, 0));
    EXPECT_EQ(touch->startPosition, Engine::Vector3(100, 100));
    EXPECT_EQ(touch->stationaryTime, 0);

    app.press({300, 300}, 1);
    app.step();
    EXPECT_EQ(input->TouchCount(), 2);
    EXPECT_EQ(told, "last first ");
    app.release();
    app.step();
    // A lifted finger stays in the list for this frame with the phase Ended.
    EXPECT_EQ(input->GetTouch(0)->phase, TouchPhase::Ended);
    // Finger 1 is still down, yet the list is empty after the next frame.
    input->SetInputEnabled(false);
    app.step();
    EXPECT_EQ(input->TouchCount(), 0);
}

TEST_F(Inputs, TheBackKeyGoesToTheLastWhoTakesIt) {
    const auto input = InputManager::Instance();
    std::string told;
    const InputManager::BackButtonHandler c = [&] { return told += "c ", false; };
    // Declared before it is assigned, because the lambda captures d itself by reference in order
    // to remove it.
    InputManager::BackButtonHandler d;
    d = [&] {
        input->RemoveBackButtonHandler(d); // while the list is walked
        input->RemoveBackButtonHandler(c);
        return told += "d ", false;
    };
    input->AddBackButtonHandler([&] { return told += "a ", true; });
    input->AddBackButtonHandler([&] { return told += "b ", false; });
    input->AddBackButtonHandler(c);
    input->AddBackButtonHandler(d);
    const auto press = [&] {
        told.clear();
        app.key(Engine::Key::Back);
        app.step();
        return told;
    };
    app.step();
    // The walk goes from the last added to the first. d removes itself and c, which would be next
    // and must not be called any more; b returns false, so the key goes on to a. The second press
    // finds just b and a.
    EXPECT_EQ(press(), "d b a ");
    EXPECT_EQ(press(), "b a ");
    input->DisableBackButton = true;
    EXPECT_EQ(press(), "");
}
