/*
 * Checks blueprints from the test content after they have woken: placeholders that give way to
 * other objects, and arrows that show in which directions a list can still be scrolled. Both tests
 * instantiate a blueprint, let a frame pass and then read the resulting tree by child order or by
 * name.
 */
#include "client/framework/components/blueprint_placeholder.h"
#include "client/framework/widgets/scroll_view_arrows.h"
#include "client/type_table.h"
#include "engine/content/resources.h"
#include "engine/interface/image.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {
struct Placeholders : ::testing::Test {
    TestApp app{{.types = {&frameworkTypes}, .content = "tests/client/content"}};
};
} // namespace

TEST_F(Placeholders, ReplaceThemselvesWhileTheyWake) {
    const auto row = instantiate(Resources::blueprint("Places"))->transform();
    app.step();
    ASSERT_EQ(row->childCount(), 4);
    std::string names;
    // An exclamation mark follows the name of a child that has an Image, so one string covers both
    // order and content.
    for (int i = 0; i < 4; ++i) names += row->child(i)->name() + (row->child(i)->get<Image>() ? "! " : " ");
    EXPECT_EQ(names, "First Second! Third! Last ");
    const auto second = row->child(1)->get<UiRect>();
    EXPECT_EQ(second->anchoredPosition(), Vector2(30, 40));
    EXPECT_EQ(second->sizeDelta(), Vector2(50, 60));
}

TEST_F(Placeholders, ArrowsShowWhereThereIsMore) {
    const auto list = instantiate(Resources::blueprint("List"))->transform();
    app.step();
    const auto scroller = list->get<ScrollView>();
    const auto arrows = [&] {
        // The arrows are read after a frame, so that a position set just before can take effect.
        app.step();
        std::string shown;
        for (const char* name : {"Up", "Down", "Left", "Right"}) {
            if (list->child(name)->object()->isActive()) shown += std::string(name) + " ";
        }
        return shown;
    };
    EXPECT_EQ(arrows(), "");
    EXPECT_FALSE(scroller->enabled());
    make<UiRect>("Entry", scroller->content())->get<UiRect>()->setSizeDelta({300, 300});
    scroller->content()->setSizeDelta({300, 300}); // as a fitter would
    make<UiRect>("Another", scroller->content());
    // No frame has passed since the content grew, so the scroller must be enabled at once.
    EXPECT_TRUE(scroller->enabled());
    // Vertical 1 is the top and horizontal 0 the left end, which leaves more below and to the
    // right. At 0 and 0.5 there is more above and on both sides.
    scroller->setNormalisedPosition(Axis::Vertical, 1);
    scroller->setNormalisedPosition(Axis::Horizontal, 0);
    EXPECT_EQ(arrows(), "Down Right ");
    scroller->setNormalisedPosition(Axis::Vertical, 0);
    scroller->setNormalisedPosition(Axis::Horizontal, 0.5f);
    EXPECT_EQ(arrows(), "Up Left Right ");
}
