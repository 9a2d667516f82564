/*
 * Looks at the HUD from outside: where its bars lie beside the board, how the badge of the world
 * sorts against popups, and whether a level at rest allocates memory. Each test builds its own
 * app, in the first one anew for each screen width.
 */
#include "client/board_view/grid_view.h"
#include "client/framework/views/message_popup.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/hud/hud_app.h"
#include "client/level_ui/hud/level_number_badge.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/support/world_app.h"
#include "engine/interface/ui_rect.h"
#include "support/allocations.h"

#include <gtest/gtest.h>

using namespace Dunmere;

TEST(Hud, CoversNoCellOfTheWidestBoard) {
    for (const Vector2 screen : {Vector2(1000, 750), Vector2(1334, 750), Vector2(1666, 750)}) {
        SCOPED_TRACE(screen.x);
        HudApp app(Engine::Drawing::Off, screen);
        // Nine columns, so the outermost cells have x 0 and 8.
        app.enter(textLevel({"RGBPORGBP", "GBPORGBPO", "BPORGPBOR", "PORGBORGB", "ORGPBPRGP", "RBGPORGBO"}));
        // The bars live in their own coordinates, so an edge goes through the world to the screen,
        // where cells are measured. A side of 0 gives the left edge, 1 the right one.
        const auto edge = [&app](const char* bar, float side) {
            const auto rect = app.hud(bar)->get<Engine::UiRect>();
            const float x = rect->rect().min.x + rect->size().x * side;
            return Engine::Camera::main()->worldToScreen(rect->toWorld().point(Vector3(x, 0))).x;
        };
        // The points of cells are their centres; half a cell more reaches the border of the board.
        const float halfCell = (app.on({1, 0}).x - app.on({0, 0}).x) / 2;
        EXPECT_GE(edge("Left", 0), 0);
        EXPECT_LT(edge("Left", 1), app.on({0, 0}).x - halfCell);
        EXPECT_GT(edge("Right", 0), app.on({8, 0}).x + halfCell);
        EXPECT_LE(edge("Right", 1), screen.x);
    }
}

TEST(Hud, TheWorldsBadgeRisesOnlyAboveThePopupThatStartsALevel) {
    WorldApp app;
    const auto badge = app.find<ScreenTopLevelNumberBadge>();
    const auto canvas = badge->get<Engine::Canvas>();
    EXPECT_EQ(textAt(badge, "Text"), "1");
    EXPECT_FALSE(canvas->hasOwnSorting());
    Kesmar::UI::PopupHost::Show<LevelStartPopup>();
    app.run(1);
    EXPECT_TRUE(canvas->hasOwnSorting());

    // With a message on top the start popup is no longer the topmost, and the badge must step back
    // until the message closes.
    const auto message = Kesmar::UI::PopupHost::Show<MessagePopup>("LEVEL/broken");
    app.run(1);
    EXPECT_FALSE(canvas->hasOwnSorting());
    message->Close();
    app.run(1);
    EXPECT_TRUE(canvas->hasOwnSorting());
}

TEST(Hud, TakesNoMemoryInAQuietFrame) {
#ifndef CHECKED
    GTEST_SKIP() << "Only the checkers count allocations";
#endif
    HudApp app;
    app.enter(HudApp::plainLevel());
    // A suggested move would animate the board and spoil the quiet. The second before the count
    // lets the entry die down.
    GameScene::Instance()->GameStateManager()->StopSuggest();
    app.run(1);
    const int before = allocationCount();
    app.run(0.5f);
    EXPECT_EQ(allocationCount(), before);
}
