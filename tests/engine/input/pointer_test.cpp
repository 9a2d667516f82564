/*
 * Plays presses, moves and releases through the test app and checks which objects hear of them and
 * in what order. Handlers append "name.event" to one shared static string, and a test takes that
 * string and empties it in one go, so a check covers what came since the last one. A press, move
 * or release needs a step of the app before its events can be read, while a tap needs none after
 * it.
 */
#include "engine/content/type_table.h"
#include "engine/device/screen.h"
#include "engine/drawing/scene/camera.h"
#include "engine/input/box_collider.h"
#include "engine/input/event_system.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/scroll_view.h"
#include "support/test_app.h"

#include <functional>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Writes down the pointer events that it gets.
class Probe : public Component, public PressHandler, public ClickHandler, public HoverHandler, public SubmitHandler {
public:
    static inline std::string told;
    // Runs inside the next pointerDown of whichever probe is pressed first, so that a test can
    // change the scene in the middle of an event.
    static inline std::function<void()> onDown;

    void pointerDown(const PointerEvent&) override {
        tell("down");
        // The function is taken out before it is called, so it runs once, and a probe that it
        // destroys is not touched afterwards.
        if (onDown) std::exchange(onDown, nullptr)();
    }
    void pointerUp(const PointerEvent&) override { tell("up"); }
    void pointerClick(const PointerEvent&) override { tell("click"); }
    void pointerEnter(const PointerEvent&) override { tell("enter"); }
    void pointerExit(const PointerEvent&) override { tell("exit"); }
    void submit() override { tell("submit"); }

protected:
    void tell(const char* event) { told += (told.empty() ? "" : " ") + name() + "." + event; }
};

class Dragged : public Component, public DragHandler {
public:
    void prepareDrag(const PointerEvent&) override { tell("touched"); }
    void beginDrag(const PointerEvent&) override { tell("begin"); }
    void drag(const PointerEvent&) override { tell("drag"); }
    void endDrag(const PointerEvent&) override { tell("end"); }

private:
    void tell(const char* event) { Probe::told += (Probe::told.empty() ? "" : " ") + name() + "." + event; }
};

class Pointers : public ::testing::Test {
protected:
    void SetUp() override {
        // Both are static and outlive a test, so what an earlier one left must go.
        Probe::told.clear();
        Probe::onDown = nullptr;
        make("Events")->add<EventSystem>();
        canvas = make<UiRect>("Canvas");
        canvas->add<Canvas>();
        canvas->add<Raycaster>();
    }

    // An image with its lower left corner at a point of the screen.
    Ref<SceneObject> box(const std::string& name, Rect place, Ref<Transform> parent = {}) {
        const auto object = make<UiRect>(name, parent ? parent : canvas->transform());
        const auto rect = as<UiRect>(object->transform());
        rect->setSizeDelta(place.size);
        // The place is given by its centre, which fits a pivot in the middle of the rectangle.
        rect->setPosition(place.centre());
        object->add<Image>();
        return object;
    }
    // Reading also empties the record. A bare call just drops what has been told so far.
    static std::string told() { return std::exchange(Probe::told, ""); }

    TestApp app;
    Ref<SceneObject> canvas;
};

} // namespace

TEST_F(Pointers, ClickOnlyWhereTheyWerePressed) {
    box("a", {{100, 100}, {100, 100}})->add<Probe>();
    const auto b = box("b", {{150, 100}, {100, 100}});
    b->add<Probe>();
    app.tap({120, 150});
    EXPECT_EQ(told(), "a.enter a.down a.up a.click a.exit");
    app.tap({180, 150}); // covered by the later one
    EXPECT_EQ(told(), "b.enter b.down b.up b.click b.exit");

    app.press({120, 150});
    app.step();
    // At 230 the finger is over b alone, which spans 150 to 250. The up still goes to a, where the
    // press began, and neither gets a click because press and release hit different objects.
    app.move({230, 150});
    app.step();
    app.release();
    app.step();
    EXPECT_EQ(told(), "a.enter a.down a.exit b.enter a.up b.exit");

    // An image that is no touch target lets the finger through to a, which lies below it at 180.
    b->get<Image>()->setTouchTarget(false);
    app.tap({180, 150});
    EXPECT_EQ(told(), "a.enter a.down a.up a.click a.exit");
    canvas->get<Raycaster>()->setEnabled(false);
    app.tap({180, 150});
    EXPECT_EQ(told(), "");
}

TEST_F(Pointers, AReleaseReachesWhoIsGoneFromTheScreen) {
    const auto a = box("a", {{100, 100}, {100, 100}});
    a->add<Probe>();
    // Inactive objects still get the up that belongs to their down, but no click and no exit.
    Probe::onDown = [&] { a->setActive(false); };
    app.tap({150, 150});
    EXPECT_EQ(told(), "a.enter a.down a.up");

    a->setActive(true);
    // Once destroyed, the object can get nothing more, and the tap has to end without it.
    Probe::onDown = [&] { destroyNow(a); };
    app.tap({150, 150});
    EXPECT_EQ(told(), "a.enter a.down");
}

TEST_F(Pointers, ADragTakesTheFingerFromAButton) {
    const auto list = box("list", {{100, 100}, {300, 100}});
    list->add<Dragged>();
    box("item", {{100, 100}, {100, 100}}, list->transform())->add<Probe>();
    app.press({150, 150});
    app.step();
    // The item under the finger has no drag handler, so its parent, the list, is told of the
    // touch. Five pixels do not start a drag yet.
    app.move({155, 150}); // less than the threshold
    app.step();
    EXPECT_EQ(told(), "item.enter item.down list.touched");
    app.move({165, 150});
    app.release(); // within one frame
    app.step();
    // The move to 165 is 15 pixels from the press and starts the drag. The item gets its up before
    // the list begins, and no click, although the finger was let go over it.
    EXPECT_EQ(told(), "item.up list.begin list.drag list.end item.exit");
}

TEST_F(Pointers, WhatCodeSends) {
    const auto a = box("a", {{100, 100}, {100, 100}});
    a->add<Probe>();
    const auto events = EventSystem::current();
    app.press({150, 150});
    app.step();
    told();
    // Code ends the press here, so the real release that follows brings just the exit.
    events->release(a);
    app.release();
    app.step();
    EXPECT_EQ(told(), "a.up a.exit"); // no click follows
    EXPECT_TRUE(EventSystem::submit(a));
    EXPECT_FALSE(EventSystem::submit(canvas));
    EXPECT_EQ(told(), "a.submit");

    app.press({150, 150});
    app.step();
    // Switching the event system off ends the press at once, without a step: the probe gets up and
    // exit. It remains the current one but passes on no more taps.
    events->object()->setActive(false);
    EXPECT_EQ(told(), "a.enter a.down a.up a.exit"); // and nobody waits for ever
    EXPECT_EQ(EventSystem::current(), events);
    app.release();
    app.tap({150, 150});
    EXPECT_EQ(told(), "");
}

TEST_F(Pointers, CollidersLieBehindTheInterface) {
    const auto camera = make("Camera");
    camera->add<Camera>()->orthographicSize = Screen::size().y / 2; // a unit is a pixel
    // With half the screen height as orthographic size and the camera above the centre of the
    // screen, world x and y equal screen pixels, so colliders can be placed like boxes.
    camera->transform()->setPosition({Screen::size() * 0.5f, -10});
    const auto collider = [&](const char* name, Vector3 place) {
        const auto object = make(name);
        object->transform()->setPosition(place);
        object->add<BoxCollider>()->size = {100, 100};
        object->add<Probe>();
        return object;
    };
    const auto board = collider("board", {300, 300, 5});
    // The camera looks from z = -10, so the tile at 1 is nearer than the board at 5 and comes
    // first in the cast.
    const auto tile = collider("tile", {300, 300, 1});
    app.tap({320, 320});
    EXPECT_EQ(told(), "tile.enter tile.down tile.up tile.click tile.exit");
    EXPECT_EQ(EventSystem::cast({320, 320}), (std::vector{tile, board}));

    box("hud", {{310, 310}, {20, 20}})->add<Probe>();
    app.tap({320, 320});
    EXPECT_EQ(told(), "hud.enter hud.down hud.up hud.click hud.exit");
    tile->get<BoxCollider>()->setEnabled(false);
    // The point 280 is outside the hud, which spans 310 to 330, but inside the board, which spans
    // 250 to 350.
    app.tap({280, 280});
    EXPECT_EQ(told(), "board.enter board.down board.up board.click board.exit");
}

TEST_F(Pointers, ButtonsTellOfClicksWhileTheyMay) {
    int clicks = 0;
    const auto panel = box("panel", {{0, 0}, {500, 500}});
    const auto button = box("button", {{100, 100}, {100, 100}}, panel->transform())->add<Button>();
    button->click.add([&] { ++clicks; });
    app.tap({150, 150});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(EventSystem::current()->selected(), button->object());
    button->setInteractable(false);
    app.tap({150, 150});
    button->setInteractable(true);
    const auto group = panel->add<CanvasGroup>();
    group->isInteractable = false;
    app.tap({150, 150});
    EXPECT_EQ(clicks, 1);
    group->isInteractable = true;
    group->blocksTouches = false;
    app.tap({150, 150});
    EXPECT_EQ(clicks, 1);
    // Submitting does not go through the touch test, so it counts even while the group lets no
    // touches in.
    button->submit();
    EXPECT_EQ(clicks, 2);
}
