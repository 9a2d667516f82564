/*
 * Sends bars in and out and checks where they are and whom they tell. Bars are instantiated from
 * blueprints in the test content; ShowBar or ShowBarMovement starts a motion, and app.run carries
 * it on, so that a test can look in halfway. Much of it is about calls that come at a bad time:
 * during a motion, on an inactive bar, or from within a completion callback.
 */
#include "client/framework/widgets/ingame_bar.h"
#include "client/framework/widgets/ui_bar.h"
#include "client/type_table.h"
#include "engine/content/resources.h"
#include "engine/interface/canvas.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using Engine::Ref;

namespace {
struct Bars : ::testing::Test {
    Engine::TestApp app{{.types = {&frameworkTypes}, .content = "tests/client/content"}};
};
} // namespace

TEST_F(Bars, OfTheHudComeAndGo) {
    const Ref<UIBar> bars[] = {Engine::instantiate(Engine::Resources::blueprint("Bar"))->get<UIBar>(),
                               Engine::instantiate(Engine::Resources::blueprint("Bar"))->get<UIBar>()};
    std::string told;
    bars[0]->RaiseBarState.add([&](UIBar::BarState state) { told += std::to_string(int(state)); });
    // The name is captured by value, since bar changes with each round.
    for (const auto& bar : bars) bar->InitBar([&told, name = bar == bars[0] ? "a" : "b"] { told += name; });
    const auto press = [](const auto& bar) {
        bar->transform()->child("Button")->template get<Engine::Button>()->submit();
    };

    int completed = 0;
    for (const auto& bar : bars) bar->ShowBar(true, [&] { ++completed; });
    app.run(0.2f);
    EXPECT_EQ(completed, 0);
    app.run(0.5f);
    EXPECT_EQ(completed, 2);
    EXPECT_TRUE(bars[0]->IsOnScreen() && bars[1]->IsOnScreen());
    // Only the first bar has a listener; it has heard state 3 and then 1.
    EXPECT_EQ(told, "31");
    bars[0]->ShowBar(true, [&] { ++completed; }); // it is there already
    // The callback still runs, and within the call, as there is no way to go.
    EXPECT_EQ(completed, 3);

    told.clear();
    press(bars[0]);
    press(bars[1]);
    bars[1]->SetBar(true, [&] { told += "raised"; });
    press(bars[1]);
    // SetBar replaces the callback from InitBar: the last press says raised and not b.
    EXPECT_EQ(told, "abraised");
    EXPECT_EQ(bars[1]->get<Engine::Canvas>()->sortingLayer(), "Popup");
    EXPECT_FALSE(bars[1]->transform()->child("Plus")->object()->isActive());
    EXPECT_TRUE(bars[0]->transform()->child("Plus")->object()->isActive());
    bars[1]->Reset();
    EXPECT_FALSE(bars[1]->get<Engine::Canvas>()->hasOwnSorting());

    bars[0]->object()->setActive(false);
    bars[0]->ShowBar(false, [&] { ++completed; });
    // An inactive bar completes at once and stays inactive. With true as the third argument,
    // ShowBar switches it on.
    EXPECT_EQ(completed, 4);
    EXPECT_FALSE(bars[0]->object()->isActive());
    bars[0]->ShowBar(false, nullptr, true);
    EXPECT_TRUE(bars[0]->object()->isActive());
}

TEST_F(Bars, OneThatWasSentAwayOnItsWayInCanBeCalledBackAtAnyMoment) {
    const auto bar = Engine::instantiate(Engine::Resources::blueprint("Bar"))->get<UIBar>();
    // The second call breaks off the way in. The first callback must still run, or nothing would
    // bring the bar back.
    bar->ShowBar(true, [&] { bar->ShowBar(true); });
    bar->ShowBar(false);
    app.run(2);
    EXPECT_TRUE(bar->IsOnScreen());
}

TEST_F(Bars, OneThatTurnsRoundGoesOnFromWhereItIs) {
    const auto hud = Engine::make<Engine::UiRect>("HUD");
    hud->add<Engine::Canvas>();
    const auto bar = Engine::instantiate(Engine::Resources::blueprint("Bar"), hud->transform())->get<UIBar>();
    const auto height = [&] { return bar->get<Engine::UiRect>()->anchoredPosition().y; };
    bar->ShowBar(true);
    app.run(0.2f);
    // Being sent away twice must not start the way anew. The small tolerance catches a jump to
    // either end.
    for (const bool show : {false, false, true}) {
        const float before = height();
        bar->ShowBar(show);
        app.run(0.05f);
        EXPECT_NEAR(height(), before, 1.1f);
    }
    EXPECT_TRUE(height() > 1 && height() < 9);
}

TEST_F(Bars, OfALevelSlide) {
    const auto bar = Engine::instantiate(Engine::Resources::blueprint("SideBar"))->get<IngameBar>();
    const auto place = [&] { return bar->get<Engine::UiRect>()->anchoredPosition(); };
    EXPECT_EQ(place(), Engine::Vector2(-200, 7));
    bar->ShowBarMovement(true);
    app.run(0.1f);
    EXPECT_TRUE(place().x > -200 && place().x < 10);
    // A call during a motion is ignored: after 0.4 s the bar stands at 10. y keeps its 7.
    bar->ShowBarMovement(false); // too early
    app.run(0.3f);
    EXPECT_EQ(place(), Engine::Vector2(10, 7));

    bar->ShowBarMovement(false);
    app.step();
    // Switching the bar off breaks its motion. It must not count as moving afterwards, or the next
    // call would be ignored too.
    bar->object()->setActive(false);
    app.step();
    bar->object()->setActive(true);
    bar->ShowBarMovement(false);
    app.run(0.4f);
    EXPECT_EQ(place().x, -200);
}
