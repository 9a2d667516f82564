/*
 * Draws canvases into a painter that keeps notes instead of making a picture, and compares the
 * notes with the hierarchy. Names are written in the order of painting and brackets show where
 * masks begin and end, so a string such as "a(b)c" describes order and nesting at once. Other
 * tests look at alpha, allocations, text layouts and the picture left behind by a canvas that is
 * destroyed.
 */
#include "engine/device/screen.h"
#include "engine/input/event_system.h"
#include "engine/interface/afterimage.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/text/text.h"
#include "support/allocations.h"
#include "support/test_app.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Writes down what is painted: names of graphics, "(" and ")" for masks.
class Notes final : public Painter {
public:
    void quads(const Paint&, std::span<const Vertex> vertices) override {
        // Keeps the alpha of the first corner, from 0 to 255, and the last quads painted win. A
        // test of fading therefore needs its graphic to be painted last.
        if (!vertices.empty()) lastAlpha = vertices.front().colour.a;
    }
    void triangles(const Paint&, std::span<const Vertex>, std::span<const std::uint16_t>) override {}
    void beginMask() override { told += "("; }
    void useMask() override {}
    void endMask() override { told += ")"; }
    void beginPart(const Component& part) override { told += part.name(); }

    std::string told;
    int lastAlpha = 0;
};

class Canvases : public ::testing::Test {
protected:
    Ref<SceneObject> image(const char* name, const Ref<SceneObject>& parent) {
        const auto object = make<UiRect>(name, parent->transform());
        object->add<Image>();
        return object;
    }
    std::string painted() {
        // Starts afresh, so that the result holds a single drawing.
        notes.told.clear();
        canvas->draw(notes);
        return notes.told;
    }

    TestApp app;
    Ref<SceneObject> root = make<UiRect>("canvas");
    Ref<Canvas> canvas = root->add<Canvas>();
    Notes notes;
};

} // namespace

TEST_F(Canvases, ShowTheirGraphicsInTheOrderOfTheHierarchy) {
    const auto a = image("a", root), b = image("b", a), c = image("c", root);
    a->add<Mask>();
    EXPECT_EQ(painted(), "a(b)c");
    c->transform()->moveFirst();
    // Brothers are painted from first to last, and the mask takes its child b along when c moves
    // to the front.
    EXPECT_EQ(painted(), "ca(b)");
    b->transform()->setParent(root->transform());
    a->get<Mask>()->setEnabled(false);
    EXPECT_EQ(painted(), "cab");
    const auto plain = make("plain", root->transform());
    plain->transform()->moveFirst();
    // The plain object paints nothing itself but passes its place on: b now comes before a, and c
    // is silent because its image is disabled.
    b->transform()->setParent(plain->transform());
    c->get<Image>()->setEnabled(false);
    EXPECT_EQ(painted(), "ba");
    plain->setActive(false);
    destroy(a);
    app.step();
    EXPECT_EQ(painted(), "");
}

TEST_F(Canvases, InnerOnesCanHaveASortingOfTheirOwn) {
    const auto popup = make<UiRect>("popup", root->transform());
    const auto inner = popup->add<Canvas>();
    image("a", popup);
    EXPECT_EQ(inner->root(), canvas);
    EXPECT_EQ(painted(), "a");
    EXPECT_FALSE(inner->isSeenBy(nullptr));
    inner->setOwnSorting(true);
    // With a sorting of its own the inner canvas is no longer painted by the outer one, whose
    // drawing is now empty.
    EXPECT_EQ(painted(), "");
    EXPECT_TRUE(inner->isSeenBy(nullptr));
}

TEST_F(Canvases, GroupsFadeWhatLiesBelow) {
    const auto outer = make<UiRect>("outer", root->transform()), inner = image("inner", outer);
    outer->add<CanvasGroup>()->alpha = 0.5f;
    inner->add<CanvasGroup>()->alpha = 0.5f;
    painted();
    // Groups multiply: 255 x 0.5 x 0.5 is 63.75, rounded to 64. Below, the colour of the image
    // takes the place of the outer group with the same result.
    EXPECT_EQ(notes.lastAlpha, 64);
    inner->get<Image>()->setColour({1, 1, 1, 0.5f});
    outer->get<CanvasGroup>()->alpha = 1;
    painted();
    EXPECT_EQ(notes.lastAlpha, 64);
}

TEST_F(Canvases, AQuietFrameTakesNoMemoryAndLaysOutNothing) {
    const auto panel = image("panel", root);
    panel->add<Mask>();
    const auto text = make<UiRect>("text", panel->transform())->add<SdfText>();
    text->setText("A few words");
    // The first frames may allocate and lay out the text. Counting starts after them.
    for (int i = 0; i < 3; ++i) {
        app.step();
        painted();
    }
    int layouts = 0;
    // Added before the allocations are read, since adding a listener may itself allocate.
    TextGraphic::laidOut().add([&](Ref<TextGraphic>) { ++layouts; });
    const int before = allocationCount();
    for (int i = 0; i < 3; ++i) {
        app.step();
        painted();
    }
    EXPECT_EQ(allocationCount(), before);
    root->transform()->setLocalPosition({0, 5}); // only its place is new
    painted();
    EXPECT_EQ(layouts, 0);
}

TEST_F(Canvases, LeaveAPictureThatFadesAndTakesNoTouches) {
    const auto eye = make("eye")->add<Camera>();
    canvas->setCamera(eye);
    canvas->setKind(Canvas::Kind::Camera);
    root->add<Raycaster>();
    image("a", root)->get<UiRect>()->setSizeDelta({400, 400});
    const auto shows = [&] {
        return std::ranges::any_of(app.drawn(), [](const Drawn& one) { return one.object->name() == "Afterimage"; });
    };
    app.step();
    // Must come before the canvas is destroyed, as it needs the canvas to take the picture from.
    Afterimage::leave(*canvas);
    destroy(root);
    app.step();
    EXPECT_TRUE(shows());
    // The image covered the middle of the screen and took touches there. The picture that replaces
    // it must not.
    EXPECT_TRUE(EventSystem::cast(Screen::size() * 0.5f).empty());
    app.run(Afterimage::Seconds);
    EXPECT_FALSE(shows());
}
