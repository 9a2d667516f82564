/*
 * Opens the same level twice, once resized during play and once begun on the final screen, and
 * compares the background's size and the screen positions of two cells.
 */
#include "client/board_view/grid_view.h"
#include "client/framework/views/ui_view.h"
#include "client/level/game_scene.h"
#include "client/support/level_app.h"
#include "engine/device/screen.h"
#include "engine/interface/ui_rect.h"

#include <gtest/gtest.h>

using namespace Dunmere;

TEST(Resizing, ALevelLooksAsIfItHadBegunOnTheNewScreen) {
    const auto look = [](Vector2 first, Vector2 then) {
        LevelApp app(Engine::Drawing::Off, first);
        app.open("saga/38", 1); // a tall one: its camera has slid
        app.untilTurn();
        Engine::Screen::set(then);
        app.run(0.1f);
        const auto background = Engine::as<Engine::UiRect>(GameScene::Instance()->LevelBackgroundView()->transform());
        return std::vector<Vector2>{background->size(), app.on({0, 0}), app.on({5, 9})};
    };
    // The first screen is 1334 by 750, about 1.78 to 1. These two lie on either side of it, with
    // 1.33 and 2.63.
    for (const Vector2 screen : {Vector2(1024, 768), Vector2(2100, 800)}) {
        const auto resized = look({1334, 750}, screen), begun = look(screen, screen);
        // Half a unit of difference is allowed for rounding.
        for (std::size_t i = 0; i < begun.size(); ++i) EXPECT_LT((resized[i] - begun[i]).length(), 0.5f) << i;
    }
}
