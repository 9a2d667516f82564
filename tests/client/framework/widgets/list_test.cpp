/*
 * Drives scrolling lists and layout panels in a test app and checks where their children stand,
 * how large they grow and which of them are shown. The scenes come from named blueprints, loaded
 * from the test content that the fixture's app is given. Simulated presses, drags and wheel turns
 * move the snapping list, and the offset of its content tells which entry is centred. Where a
 * change needs a frame to take effect, the test steps the app before it checks.
 */
#include "client/framework/widgets/layout_panels.h"
#include "client/framework/widgets/scroll_view_culling.h"
#include "client/framework/widgets/snapping_scroll_rect.h"
#include "client/type_table.h"
#include "engine/content/resources.h"
#include "engine/device/screen.h"
#include "engine/input/event_system.h"
#include "support/test_app.h"

#include <array>
#include <gtest/gtest.h>

using namespace Kesmar;
using Engine::Ref;
using Engine::UiRect;
using Engine::Vector2;

namespace {
struct Lists : ::testing::Test {
    static Ref<Engine::SceneObject> make(std::string_view name, Ref<Engine::Transform> parent = {}) {
        return Engine::instantiate(Engine::Resources::blueprint(name), parent);
    }
    static Ref<UiRect> makeRect(Vector2 size) {
        const auto rect = Engine::make<UiRect>("Rect", nullptr)->get<UiRect>();
        // With anchors and pivot at (0, 1), anchoredPosition is the offset of the top left corner
        // from that of the parent, so positions further down are negative.
        rect->setAnchors({0, 1}, {0, 1});
        rect->setPivot({0, 1});
        rect->setSizeDelta(size);
        return rect;
    }
    Engine::TestApp app{{.types = {&frameworkTypes}, .content = "tests/client/content"}};
};
} // namespace

TEST_F(Lists, RestWithAnEntryInTheirCentreAndShowOnlyWhatIsInView) {
    Engine::make("Events")->add<Engine::EventSystem>();
    const auto shelf = make("Shelf")->transform();
    const auto view = shelf->child("View")->get<UI::SnappingScrollRect>();
    const Ref<UiRect> content = view->content();
    std::vector<Ref<Engine::Graphic>> books;
    for (int i = 0; i < 200; ++i) books.push_back(make("Book", content)->get<Engine::Graphic>());
    app.step();
    app.step();

    const auto inView = [&](int i) { // a book is 300 wide, and less beside the centre
        // With book 3 centred the content stands at -550 and book 1 has its middle at -100. At
        // half scale it ends at -25 and is out of view; at full scale it would still reach 50, so
        // the scale has to count.
        const float middle = content->anchoredPosition().x + 150 + 300 * float(i);
        const float half = 150 * books[std::size_t(i)]->transform()->localScale().x;
        return middle + half >= 0 && middle - half <= 1000;
    };
    const auto expectOnlyThoseInView = [&] {
        int shown = 0;
        for (int i = 0; i < 200; ++i) {
            EXPECT_EQ(books[std::size_t(i)]->enabled(), inView(i)) << i;
            shown += inView(i);
        }
        // The bounds keep the comparison from passing on a view that shows nothing or everything.
        EXPECT_TRUE(shown >= 3 && shown <= 5) << shown;
    };
    expectOnlyThoseInView();
    // The list starts on its first book, so there is nothing to go back to.
    EXPECT_FALSE(shelf->child("Left")->object()->isActive());
    EXPECT_TRUE(shelf->child("Right")->object()->isActive());

    const Vector2 middle = Engine::Screen::size() * 0.5f;
    const auto fling = [&](float way) {
        app.press(middle);
        app.step();
        for (int i = 1; i <= 10; ++i) {
            // Ten equal moves, one a frame, give the drag a steady speed that it still has on
            // release: 40 a frame for -400.
            app.move(middle + Vector2(way * float(i) / 10, 0));
            app.step();
        }
        app.release();
        app.step();
    };
    // Solves the position of a book for its index, with 500 as the middle of the view: an offset
    // of 350 gives 0, one of -550 gives 3.
    const auto centred = [&] { return (500 - 150 - content->anchoredPosition().x) / 300; };
    fling(-400);
    app.run(1);
    EXPECT_NEAR(centred(), 3, 0.001f); // the speed counted: 2 would have been nearer
    Engine::Input::mouse(middle, false, false);
    Engine::Input::turnWheel(-1);
    app.run(1);
    EXPECT_NEAR(centred(), 3, 0.001f);
    expectOnlyThoseInView();
    EXPECT_EQ(books[3]->transform()->localScale().x, 1);
    EXPECT_LT(books[4]->transform()->localScale().x, 0.7f);
    // Scales fall off with the distance from the centre, but not below a half.
    EXPECT_EQ(books[190]->transform()->localScale().x, 0.5f);
    EXPECT_TRUE(shelf->child("Left")->object()->isActive());

    // A finger that comes back while it glides has the content.
    fling(-400);
    app.press(middle);
    app.step();
    app.move(middle + Vector2(100, 0));
    app.step();
    const float held = content->anchoredPosition().x;
    app.run(0.5f);
    // While the finger is down the list neither glides on nor snaps, even over half a second.
    EXPECT_EQ(content->anchoredPosition().x, held);
    app.release();
    app.run(1);
    // Where the finger caught the list depends on the glide, so the entry is worked out from the
    // result; what counts is that the list rests on a whole one.
    const int nearest = int(std::lround(centred()));
    EXPECT_NEAR(centred(), nearest, 0.001f);

    books[std::size_t(nearest)]->object()->add<UI::SnappingScrollRectIgnore>();
    view->SnapToNearestChild();
    app.run(1);
    // The centred entry no longer counts as a place to rest, so the list moves to a neighbour,
    // here the one before.
    EXPECT_NEAR(centred(), nearest - 1, 0.001f);
    view->SetInputEnabled(false);
    fling(-100);
    app.run(0.1f);
    // The drag still moves the content by its 100, a third of an entry, but the list stays there
    // instead of snapping.
    EXPECT_NEAR(centred(), nearest - 1 + 100 / 300.f, 0.001f);

    // However often it is told of a change, it looks once, late in the frame.
    content->setAnchoredPosition({-30000, 0});
    for (int i = 0; i < 5; ++i) view->valueChanged.fire({});
    // Book 101 now has its middle at -30000 + 150 + 30300 = 450, well in view, yet it is still
    // disabled because no frame has passed.
    EXPECT_FALSE(books[101]->enabled());
    app.step();
    app.step();
    expectOnlyThoseInView();
    Engine::destroy(books[101]->object());
    app.step();
    view->get<ScrollViewCulling>()->Refresh();
    // The culling has to cope with an entry that was destroyed beneath it and still show the next
    // one.
    EXPECT_TRUE(books[102]->enabled());
}

TEST_F(Lists, LineUpTheirChildren) {
    using Alignment = UI::LayoutFlowPanel::AlignmentType;
    const auto panel = make("Panel")->get<UI::LayoutFlowPanel>();
    const auto rect = panel->get<UiRect>();
    const Ref<UiRect> children[] = {makeRect({100, 50}), makeRect({200, 50})};
    for (const auto& child : children) panel->Add(child);
    const Vector2 before = children[0]->anchoredPosition();
    panel->SetAlignment(Alignment::HorizontalCenter); // as it was
    EXPECT_EQ(children[0]->anchoredPosition(), before);
    panel->LayoutChildren();
    // The row is 100 + 200 wide and starts at 100, so the second child follows at 200. The panel
    // then shrinks to the 300 of the row and keeps its height.
    EXPECT_EQ(children[0]->anchoredPosition(), Vector2(100, 0));
    EXPECT_EQ(children[1]->anchoredPosition(), Vector2(200, 0));
    EXPECT_EQ(rect->size(), Vector2(300, 400));
    panel->SetAlignment(Alignment::VerticalBottom);
    // The column is 50 + 50 high and ends at the bottom of the 400 that the panel had, so it
    // starts at -300. Only then does the panel shrink to 100.
    EXPECT_EQ(children[0]->anchoredPosition(), Vector2(0, -300));
    EXPECT_EQ(children[1]->anchoredPosition(), Vector2(0, -350));
    EXPECT_EQ(rect->size(), Vector2(300, 100));
    panel->Clear();
    app.step();
    EXPECT_EQ(rect->childCount(), 0);
}

TEST_F(Lists, GrowDownwardsToTheirNewestElement) {
    const auto diary = make("Diary")->get<UI::VerticalScrollList>();
    const Ref<UiRect> pages = diary->content();
    EXPECT_EQ(pages->size().y, 0);
    diary->object()->add<ScrollViewCulling>();
    const auto expectShown = [&](std::array<bool, 4> shown) {
        for (int i = 0; i < 4; ++i) EXPECT_EQ(pages->child(i)->object()->isActive(), shown[std::size_t(i)]) << i;
    };
    for (int i = 0; i < 4; ++i) diary->Add(make("Page")->get<UiRect>());
    EXPECT_EQ(pages->size().y, 240);
    // Each page is 60 high and is placed by its middle: -30, -90, -150, -210.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(pages->child(i)->localPosition().y, -30 - 60 * i);
    app.step();
    // Adding pages has left the list at its lower end, and the view has room for two.
    expectShown({false, false, true, true});
    diary->setNormalisedPosition(Engine::Axis::Vertical, 1);
    app.step();
    app.step();
    expectShown({true, true, false, false});
}

TEST_F(Lists, PreferNoMoreThanTheirLimit) {
    const auto note = make("Note")->get<UiRect>();
    const auto words = note->child("Words")->get<Engine::LayoutElement>();
    app.step();
    EXPECT_EQ(note->size(), Vector2(300, 30));
    words->setLayoutSize(Engine::Axis::Horizontal, {.preferred = 250});
    app.step();
    // The width follows what the words prefer once that is below 300, so 300 is a ceiling and not
    // a fixed size.
    EXPECT_EQ(note->size(), Vector2(250, 30));
}
