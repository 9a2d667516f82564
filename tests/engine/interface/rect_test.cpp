/*
 * Checks where rectangles end up, from anchors, pivot, offsets and the size of the parent, and how
 * a canvas fits itself to the screen or to a camera. A child stores its place relative to its
 * anchors, so its size and local position follow when the parent changes while the anchored
 * position stays. Canvas places are mostly read after a step, in which the canvas adapts.
 */
#include "engine/device/screen.h"
#include "engine/drawing/scene/camera.h"
#include "engine/interface/canvas.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

static Ref<UiRect> rect(const char* name, Ref<Transform> parent = {}) {
    return as<UiRect>(make<UiRect>(name, parent)->transform());
}

TEST(UiRects, FollowTheirParentsByAnchors) {
    TestApp app;
    const auto panel = rect("panel");
    panel->setSizeDelta({400, 200});
    const auto child = rect("child", panel);

    // In the first case the anchors meet in the centre of the panel, (200, 100). Moved by 10 and
    // less half the size, that gives (160, 75). In the second they span the whole panel, so the
    // size is added to it: 400 - 20 = 380 wide.
    const struct {
        Vector2 anchorMin, anchorMax, pivot, position, size;
        Vector2 min, max; // from the lower left of the panel
    } cases[] = {
        {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {10, 0}, {100, 50}, {160, 75}, {260, 125}},
        {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {-20, -40}, {10, 20}, {390, 180}},
        {{0, 1}, {0, 1}, {0, 1}, {20, -20}, {64, 64}, {20, 116}, {84, 180}},
        {{0, 0.5f}, {1, 0.5f}, {0.25f, 0}, {5, 0}, {0, 30}, {5, 100}, {405, 130}},
    };
    for (const auto& one : cases) {
        child->setAnchors(one.anchorMin, one.anchorMax);
        child->setPivot(one.pivot);
        child->setSizeDelta(one.size);
        child->setAnchoredPosition(one.position);
        // Local positions count from the pivot of the panel, which is its centre. Half the panel
        // makes them count from its lower left corner.
        const Vector2 min = Vector2(child->localPosition()) + child->rect().min + panel->size() * 0.5f;
        EXPECT_EQ(min, one.min);
        EXPECT_EQ(min + child->size(), one.max);
        EXPECT_EQ(child->anchoredPosition(), one.position);
    }

    child->setOffsets({30, 10}, {-10, 40}); // corners move, anchors stay
    EXPECT_EQ(child->sizeDelta(), Vector2(-40, 30));
    child->setPivot({1, 1});
    EXPECT_EQ(child->offsetMin(), Vector2(30, 10));
    panel->setSize(Axis::Horizontal, 600);
    // The anchors span the width, so it is 600 - 40 = 560. The height does not depend on the
    // panel.
    EXPECT_EQ(child->size(), Vector2(560, 30));
    child->setLocalPosition({0, 0, 3}); // by whom it may be
    const Vector2 position = child->anchoredPosition();
    panel->setSize(Axis::Horizontal, 400);
    EXPECT_EQ(child->anchoredPosition(), position);
    child->setSize(Axis::Horizontal, 70);
    EXPECT_EQ(child->size().x, 70);
}

TEST(UiRects, CopiesKeepTheirPlace) {
    TestApp app;
    const auto panel = rect("panel"), other = rect("other");
    panel->setSizeDelta({400, 200});
    other->setSizeDelta({800, 200});
    const auto child = rect("child", panel);
    child->setAnchors({1, 0}, {1, 1});
    child->setLocalPosition({150, 0});
    const auto copy = instantiate(child, other);
    EXPECT_EQ(copy->anchoredPosition(), child->anchoredPosition());
    // The right edge of the panel is 200 from its centre, so 150 means 50 to the left of the
    // anchor. In the wider parent that is 400 - 50 = 350.
    EXPECT_EQ(copy->localPosition(), Vector3(350, 0));
}

TEST(CanvasPlaces, FillTheScreenOrWhatACameraSees) {
    TestApp app;
    const auto canvas = rect("canvas")->object()->add<Canvas>();
    const auto place = as<UiRect>(canvas->transform());
    const auto scaler = canvas->object()->add<CanvasScaler>();
    app.step();
    EXPECT_EQ(place->size(), Vector2(1334, 750));

    Screen::set({1500, 1500}); // twice as high as wide, compared with the reference
    app.step();
    EXPECT_FLOAT_EQ(canvas->scaleFactor(), 1500 / 1334.f);
    EXPECT_FLOAT_EQ(place->size().x, 1334);
    // The screen is 1500 / 1334 pixels a unit in both directions, so its height of 1500 is 1334
    // units too.
    EXPECT_FLOAT_EQ(place->size().y, 1334);
    EXPECT_EQ(place->position(), Vector3(750, 750));

    const auto camera = make("camera")->add<Camera>();
    camera->orthographicSize = 4;
    camera->transform()->setPosition({20, 0, 0});
    canvas->setKind(Canvas::Kind::Camera);
    canvas->setCamera(camera);
    // The orthographic size is half the height that the camera sees, hence 2 x 4 = 8.
    EXPECT_FLOAT_EQ(place->scale().y * place->size().y, 8);
    EXPECT_FLOAT_EQ(place->position().x, 20);
    camera->transform()->setPosition({30, 0, 0});
    app.step();
    EXPECT_FLOAT_EQ(place->position().x, 30);
    const auto corner = place->fromScreen({0, 1500}, camera);
    ASSERT_TRUE(corner);
    // The upper left corner of the screen, from the centre of a canvas 1334 units wide and high.
    EXPECT_NEAR(corner->x, -667, 0.01f);
    EXPECT_NEAR(corner->y, 667, 0.01f);
    scaler->setEnabled(false);
    app.step();
    // Without the scaler a unit is a pixel again.
    EXPECT_FLOAT_EQ(place->size().x, 1500);
    Screen::set({1334, 750});
}
