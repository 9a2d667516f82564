/*
 * Plays levels with a simulated finger that does not wait for the board to settle, and checks that
 * a swipe on free tiles starts exactly one swap. The engine can be ahead of what the board shows,
 * so before a swipe counts, the finger asks both the engine and the playback whether the two cells
 * are free. After 100 actions the board is left to come to rest and is compared with the engine.
 * The seed decides the choices of the finger, and the level is opened with it too.
 */
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/signals/ingame_events.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/playback/game_action_handler.h"
#include "client/support/level_app.h"
#include "core/board/config/level_configuration.h"
#include "core/rules/goals/economy.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <optional>
#include <random>

using namespace Dunmere;

namespace {

// Swipes every 0.1 to 0.4 s, whatever the board does.
class FastFinger {
public:
    FastFinger(LevelApp& app, unsigned seed) : m_app(app), m_random(seed) {
        Signals::Register<GameEvents::Ingame::SwapStarted>([this] { ++m_swapsShown; });
    }

    void play(int actions) {
        // As many extra moves as the longest run has actions, so that running out of moves does
        // not cut it short.
        m_app.engine().Economy().GainItem("Moves", 100, Core::GameShared::ConsumableGainType::Free);
        for (int i = 0; i < actions && !m_app.isOver(); ++i) {
            SCOPED_TRACE("action " + std::to_string(i));
            // One action in four looks for a booster; if the board has none, it becomes a swipe.
            if (const auto booster = below(4) ? std::nullopt : anyBooster()) {
                tapTwice(*booster);
            } else if (const auto swap = anySwap()) {
                swipe(swap->first, swap->second);
            }
            // 6 to 24 frames, which is 0.1 to 0.4 s at 60 frames a second.
            wait(6 + below(19));
        }
    }

private:
    using Swap = std::pair<Point, Point>;

    int below(int limit) { return int(m_random() % unsigned(limit)); }
    void wait(int frames) {
        for (; frames > 0; --frames) m_app.step();
    }
    static Ref<GameStateManager> game() { return GameScene::Instance()->GameStateManager(); }

    static bool isFree(Point cell) {
        const auto board = GameScene::Instance()->GridView();
        const auto view = board->GetGridObjectView<TileView>(game()->GetTileId(cell));
        // A tile that is still falling belongs to the cell in the engine, but its view is
        // elsewhere and a finger would miss it.
        return view && view->Position() == cell && !board->LockedTiles().contains(view->id);
    }
    // More than six cascade steps still to be shown, or a booster or power-up about to act, rule
    // the swipe out even if the engine would allow it.
    static bool isFree(Point from, Point to) {
        const auto playback = GameScene::Instance()->GameActionHandler();
        return !playback->HasUpcomingBoosterHits() && !playback->HasUpcomingPowerUpActivations() &&
               playback->UpcomingCascadeSteps() <= 6 && isFree(from) && isFree(to) &&
               game()->CanStartMove(from.x, from.y) && game()->CanMove(from, to);
    }

    // Mostly one that makes a match.
    std::optional<Swap> anySwap() {
        const auto board = GameScene::Instance()->GridView();
        const Point steps[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
        const bool makesMatch = below(4) > 0;
        // The tries are limited because a busy board may have no free pair; the action then
        // consists of waiting alone.
        for (int tries = 0; tries < 300 && !GameScene::Instance()->IsInputLocked(); ++tries) {
            const Point from(below(board->GridWidth()), below(board->LevelConfig().height));
            const Point to = from + steps[below(4)];
            if (isFree(from, to) && (!makesMatch || game()->IsValidMove(from, to))) return Swap(from, to);
        }
        return {};
    }
    std::optional<Point> anyBooster() {
        for (const auto& view : GameScene::Instance()->GridView()->GetGridObjectViews<TileView>()) {
            if (game()->CanTriggerTile(view->Position())) return view->Position();
        }
        return {};
    }

    void swipe(Point from, Point to) {
        m_app.press(m_app.on(from));
        wait(1 + below(7));
        const bool isStillFree = isFree(from, to); // the playback may have taken a tile from under the finger
        // Read after the finger has rested and right before it moves, so a swap shown earlier is
        // not counted.
        const int shown = m_swapsShown;
        m_app.move(m_app.on(to));
        wait(2);
        m_app.release();
        wait(1);
        if (isStillFree) EXPECT_EQ(m_swapsShown, shown + 1) << from.ToString() << " to " << to.ToString();
    }
    void tapTwice(Point cell) {
        for (int taps = 0; taps < 2; ++taps) {
            m_app.press(m_app.on(cell));
            wait(1 + below(3));
            m_app.release();
            wait(1 + below(6));
        }
    }

    LevelApp& m_app;
    std::mt19937 m_random;
    int m_swapsShown = 0;
};

} // namespace

// LONG_TESTS=1 plays twenty times as much.
TEST(FastFinger, LosesNoSwipe) {
    const int seeds = std::getenv("LONG_TESTS") ? 20 : 1;
    for (const char* level : {"saga/01", "saga/15", "saga/21", "saga/26", "saga/38"}) {
        for (int seed = 1; seed <= seeds && !HasFailure(); ++seed) {
            // The parentheses make a std::string first; two plain character pointers cannot be
            // added.
            SCOPED_TRACE(level + (", seed " + std::to_string(seed)));
            LevelApp app;
            app.open(level, seed);
            app.untilTurn();
            FastFinger(app, unsigned(seed)).play(100);
            // A finished level gives no further turn to wait for.
            if (app.isOver()) continue;
            app.run(0.6f);
            app.untilTurn();
            app.run(0.6f);
            app.expectBoardShowsEngine();
        }
    }
}
