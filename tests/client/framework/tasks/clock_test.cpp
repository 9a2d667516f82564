/*
 * Changes scales and pauses of nested clocks and checks the time they pass on and the messages
 * they send. The grid and interface clocks run under the game clock, so its scale multiplies
 * theirs and its pause stops the grid. Listeners write the effective scale times ten into told.
 */
#include "client/framework/tasks/game_time_manager.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

TEST(Clocks, MultiplyTheirScalesAndStopTogether) {
    Engine::TestApp app;
    auto *game = GameTimeManager::GameClock(), *grid = GameTimeManager::GameGridClock(),
         *interface = GameTimeManager::GameUIClock();
    EXPECT_EQ(GameTimeManager::GetClock(GameTimeManager::Group::None), GameTimeManager::DefaultClock());
    std::string told;
    for (auto* clock : {game, grid}) {
        clock->OnTimeScaleChanged.add([&told, clock](float scale, bool isPaused) {
            told += clock->Name() + (isPaused ? " paused " : " runs ") + std::to_string(int(scale * 10)) + ", ";
        });
    }
    game->SetTimeScale(2);
    grid->SetTimeScale(0.5f);
    // As a float this is 0.5 again, so nobody is told.
    grid->SetTimeScale(0.50000001f);
    EXPECT_EQ(std::exchange(told, ""), "GameGrid runs 20, Game runs 20, GameGrid runs 10, ");
    app.step(0.25f);
    // 0.25 s times 2 times 0.5 is 0.25 s; the interface has no scale of its own and gets 0.5 s.
    EXPECT_EQ(grid->Dt(), 0.25f);
    EXPECT_EQ(interface->Dt(), 0.5f);

    game->SetIsPaused(true);
    game->SetIsPaused(true);
    EXPECT_EQ(std::exchange(told, ""), "GameGrid paused 0, Game paused 0, ");
    // IsPaused tells the clock's own flag, though the grid stands still with its parent.
    EXPECT_FALSE(grid->IsPaused());
    app.step(0.25f);
    EXPECT_EQ(grid->Dt(), 0);
    EXPECT_EQ(grid->Time(), 0.25f);

    Kesmar::Managers::TimeManager::Instance()->PrintState();
    EXPECT_TRUE(app.log().has(Engine::Log::Info, "Clock Default - Paused: False - Time scale: 1\n"
                                                 "Clock Game - Paused: True - Time scale: 2\n"
                                                 "Clock GameGrid - Paused: False - Time scale: 0.5\n"));

    GameTimeManager::Reset();
    // The steps of the reset can be read here: the game goes on (grid 2 × 0.5), its scale returns
    // to 1 (grid 0.5), then the grid's own does.
    EXPECT_EQ(std::exchange(told, ""),
              "GameGrid runs 10, Game runs 20, GameGrid runs 5, Game runs 10, GameGrid runs 10, ");
    // Told is destroyed before app, and the listeners refer to it, so the app quits while told
    // still lives.
    app.quit();
}
