#include "client/board_view/grid_view.h"
#include "client/level/game_scene.h"
#include "client/level/level_app.h"
#include "engine/drawing/camera.h"

#include <cstdlib>
#include <gtest/gtest.h>

using namespace Dunmere;
using Core::GameShared::Point;

// Follows the hints of the rules, with a finger on the board and the whole playback between two moves.
class HintPlayer {
public:
    explicit HintPlayer(LevelApp& app) : m_app(app) {}

    void play() {
        rest();
        for (int turn = 0; turn < 60 && !m_app.isOver() && !testing::Test::HasFailure(); ++turn) {
            const auto move = m_app.engine().GetSuggestedMove(true);
            ASSERT_TRUE(move) << "There is no move";
            const int movesBefore = m_app.engine().GamePlayMovesMade;
            const bool isIntoGap = move->targetId < 0; // which takes no taps
            turn % 2 && !isIntoGap ? tap(*move) : drag(*move);
            EXPECT_EQ(m_app.engine().GamePlayMovesMade, movesBefore + 1)
                << "in turn " << turn << ", from " << move->source.ToString() << " to " << move->target.ToString();
            rest();
        }
        EXPECT_TRUE(m_app.isOver());
    }

private:
    using Suggestion = Core::GameShared::MoveSuggestionFinder::Suggestion;

    void rest() {
        m_app.untilTurn();
        m_app.run(0.4f); // what has flown to its objective shrinks away
        m_app.expectBoardShowsEngine();
    }
    Engine::Vector2 on(Point cell) const {
        const auto board = GameScene::Instance()->GridView();
        return Engine::Camera::main()->worldToScreen(board->transform()->toWorld().point(board->PointToPosition(cell)));
    }
    void drag(const Suggestion& move) {
        if (move.source == move.target) return tap(move);
        m_app.press(on(move.source));
        m_app.step();
        m_app.move(on(move.target));
        m_app.step();
        m_app.release();
        m_app.run(0.4f);
    }
    void tap(const Suggestion& move) {
        m_app.tap(on(move.source));
        m_app.run(0.1f);
        m_app.tap(on(move.target));
        m_app.run(0.4f);
    }

    LevelApp& m_app;
};

// HINT_PLAYS=5 plays each level with so many seeds.
TEST(HintPlayer, PlaysThePlainLevels) {
    const char* plays = std::getenv("HINT_PLAYS");
    for (const char* level : {"saga/01", "saga/02", "saga/03", "saga/04", "saga/05", "saga/06", "saga/07", "saga/08",
                              "saga/09", "saga/10"}) {
        for (int seed = 1; seed <= (plays ? std::atoi(plays) : 1); ++seed) {
            SCOPED_TRACE(std::string(level) + ", seed " + std::to_string(seed));
            LevelApp app;
            app.open(level, seed);
            HintPlayer(app).play();
            if (testing::Test::HasFailure()) return;
        }
    }
}
