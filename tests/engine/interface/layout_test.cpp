/*
 * Lays out children in rows, columns and grids and compares their places with numbers worked out
 * by hand. Groups get their settings from JSON, as fields of a scene would be read, and children
 * are plain rectangles of a given size. The layout happens in a step of the app, so a test changes
 * something, steps and then reads the places.
 */
#include "base/fields.h"
#include "engine/interface/image.h"
#include "engine/interface/layout_groups.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class Layouts : public ::testing::Test {
protected:
    // The object is switched off before the group is added and on again after its fields are read,
    // so the group first becomes active with its final settings.
    template<class T> Ref<T> group(const char* fields, Vector2 size) {
        const auto object = make<UiRect>("group", {});
        as<UiRect>(object->transform())->setSizeDelta(size);
        object->setActive(false); // so that it begins with these fields
        const Ref<T> group = object->add<T>();
        Base::read(Base::typeOf<T>, group.get(), Base::JsonDocument(fields).root());
        object->setActive(true);
        return group;
    }
    static Ref<UiRect> child(const Ref<Component>& group, Vector2 size) {
        const auto rect = as<UiRect>(make<UiRect>("child", group->transform())->transform());
        rect->setSizeDelta(size);
        return rect;
    }
    // Distance from the left and from the top, width and height.
    static std::vector<float> placeOf(const Ref<UiRect>& rect) {
        const Vector2 outer = as<UiRect>(rect->parent())->rect().min;
        const Vector2 min = Vector2(rect->localPosition()) + rect->rect().min - outer, size = rect->size();
        // Rectangles count upwards from below, so the distance from the top is the height of the
        // parent less the lower edge and the height of the child. For a in the row that is 100 -
        // 30 - 40 = 30.
        return {min.x, as<UiRect>(rect->parent())->size().y - min.y - size.y, size.x, size.y};
    }
    using Place = std::vector<float>;

    TestApp app;
};

} // namespace

TEST_F(Layouts, ARowOfGivenSizes) {
    const auto row = group<Row>(
        R"({"m_spacing": 10, "m_padding": {"left": 5, "right": 15}, "m_alignment": [0.5, 0.5]})", {400, 100});
    const auto a = child(row, {100, 40}), b = child(row, {50, 100}), hidden = child(row, {70, 70});
    hidden->object()->setActive(false);
    app.step();
    // Padding leaves 400 - 5 - 15 = 380 and the children need 100 + 10 + 50 = 160. Half of the
    // remaining 220 and the left padding give 115. The hidden child takes neither room nor
    // spacing.
    EXPECT_EQ(placeOf(a), Place({115, 30, 100, 40}));
    EXPECT_EQ(placeOf(b), Place({225, 0, 50, 100}));
    EXPECT_EQ(Layout::sizeOf(*row->object(), Axis::Horizontal).preferred, 180);

    a->setAnchoredPosition({0, 0}); // by a tween: nothing has changed for the group
    app.step();
    // The pivot in the middle now lies on the left edge of the group, so half of the width of 100
    // sticks out.
    EXPECT_EQ(placeOf(a)[0], -50);
    destroy(b->object());
    app.step();
    app.step();
    // Alone, a has 280 left over: half of it and the padding make 145.
    EXPECT_EQ(placeOf(a), Place({145, 30, 100, 40}));
}

TEST_F(Layouts, AColumnSharesWhatIsLeftOver) {
    const auto column = group<Column>(R"({"m_setsWidth": true, "m_setsHeight": true})", {200, 300});
    const auto element = [&](LayoutSize width, LayoutSize height) {
        const auto rect = child(column, {});
        const auto element = rect->object()->add<LayoutElement>();
        element->setLayoutSize(Axis::Horizontal, width);
        element->setLayoutSize(Axis::Vertical, height);
        return rect;
    };
    // The three numbers are the least size, the preferred one and the share of what is left over.
    // The preferred heights add up to 150 of 300, and the other 150 is shared 1 to 3: b gets 40 +
    // 37.5, c gets 50 + 112.5.
    const auto a = element({0, 80}, {20, 60}), b = element({0, 0, 1}, {0, 40, 1}), c = element({}, {0, 50, 3});
    app.step();
    EXPECT_EQ(placeOf(a), Place({0, 0, 80, 60}));
    EXPECT_EQ(placeOf(b), Place({0, 60, 200, 77.5f}));
    EXPECT_EQ(placeOf(c), Place({0, 137.5f, 0, 162.5f}));
    as<UiRect>(column->transform())->setSize(Axis::Vertical, 85); // half way between the least and the preferred height
    app.step();
    EXPECT_EQ(placeOf(a)[3], 40);
    EXPECT_EQ(placeOf(b)[3], 20);
    c->get<LayoutElement>()->setIgnoresLayout(true);
    app.step();
    // Without c the least height is 20 and the preferred one 100. 85 is 65/80 of the way, and so b
    // gets 0.8125 x 40 = 32.5.
    EXPECT_EQ(placeOf(b)[3], 32.5f);
}

TEST_F(Layouts, AGridInAFittedRectangle) {
    const auto grid = group<Grid>(R"({"m_cell": [90, 50], "m_spacing": 10})", {300, 10});
    grid->object()->add<SizeFitter>();
    Base::read(Base::typeOf<SizeFitter>, grid->get<SizeFitter>().get(),
               Base::JsonDocument(R"({"m_fitsHeight": true})").root());
    std::vector<Ref<UiRect>> cells;
    for (int i = 0; i < 4; ++i) cells.push_back(child(grid, {}));
    app.step();
    // Three cells need 3 x 90 + 2 x 10 = 290 and fit into 300, so four cells make two rows: 50 +
    // 10 + 50 = 110.
    EXPECT_EQ(as<UiRect>(grid->transform())->size(), Vector2(300, 110));
    EXPECT_EQ(placeOf(cells[2]), Place({200, 0, 90, 50}));
    EXPECT_EQ(placeOf(cells[3]), Place({0, 60, 90, 50}));
}

TEST_F(Layouts, AnIncompleteRowOfAGridIsAlignedToo) {
    const auto grid = group<Grid>(R"({"m_cell": [90, 50], "m_spacing": 10, "m_alignment": [0.5, 1]})", {310, 110});
    std::vector<Ref<UiRect>> cells;
    for (int i = 0; i < 4; ++i) cells.push_back(child(grid, {}));
    app.step();
    EXPECT_EQ(placeOf(cells[0])[0], 10);
    // The single cell of the second row is centred by itself: (310 - 90) / 2 = 110. The full row
    // has just 20 to spare and begins at 10.
    EXPECT_EQ(placeOf(cells[3])[0], 110);
}

TEST_F(Layouts, TheHighestPriorityCounts) {
    const auto object = make<UiRect>("image");
    object->add<Image>();
    const auto element = object->add<LayoutElement>();
    element->setLayoutSize(Axis::Horizontal, {.preferred = 30});
    EXPECT_EQ(Layout::sizeOf(*object, Axis::Horizontal).preferred, 30);
    const auto second = object->add<LayoutElement>();
    second->setLayoutSize(Axis::Horizontal, {.min = 35, .preferred = 20});
    // The preferred size is never below the minimum, so 35 wins over both 30 and 20.
    EXPECT_EQ(Layout::sizeOf(*object, Axis::Horizontal).preferred, 35);
    // The element given last is left out, and the 30 of the first one counts again.
    EXPECT_EQ(Layout::sizeOf(*object, Axis::Horizontal, second.get()).preferred, 30);
}
