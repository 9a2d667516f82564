/*
 * Plays a level with suggested moves up to a chosen turn and saves a series of moments after it as
 * one PNG sheet. Settings come from environment variables. It checks nothing itself; the picture
 * is for looking at.
 */
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/level/game_scene.h"
#include "client/level/level_app.h"
#include "engine/content/files.h"
#include "engine/drawing/camera.h"

#include <cstdlib>
#include <gtest/gtest.h>

using namespace Dunmere;
using namespace Engine;

// LEVEL=saga/04 SEED=1 TURN=3 FRAMES=12 EVERY=0.08 SKIP=0 OUT=/tmp/x.png
static std::string env(const char* name, const char* otherwise) {
    // The default stands in only for an unset variable. One that is set but empty is returned as
    // it is, and std::stoi or std::stof then throws.
    const char* value = std::getenv(name);
    return value ? value : otherwise;
}

TEST(Scratch, Moments) {
    LevelApp app(Drawing::InMemory);
    app.open(env("LEVEL", "saga/01"), std::stoi(env("SEED", "1")));
    app.untilTurn();
    const auto on = [](Core::GameShared::Point cell) {
        const auto board = GameScene::Instance()->GridView();
        return Camera::main()->worldToScreen(board->transform()->toWorld().point(board->PointToPosition(cell)));
    };
    const int turns = std::stoi(env("TURN", "1"));
    for (int turn = 1; turn <= turns; ++turn) {
        if (turn < turns && app.isOver()) break;
        const auto move = app.engine().GetSuggestedMove(true);
        if (!move) break;
        // HINT=1 leaves the last move unplayed, so the frames show the board waiting.
        if (env("HINT", "") == "1" && turn == turns) break;
        app.press(on(move->source));
        app.step();
        app.move(on(move->target));
        app.step();
        app.release();
        // Not after the last move, whose effects are what the frames should catch.
        if (turn < turns) app.untilTurn();
    }
    app.run(std::stof(env("SKIP", "0")));
    const int frames = std::stoi(env("FRAMES", "12")), columns = 4;
    const float x0 = std::stof(env("X", "390")), y0 = std::stof(env("Y", "60")), w = std::stof(env("W", "560")), h = std::stof(env("H", "640"));
    // Two pixels become one on both axes, so 560 by 640 gives 280 by 320. Rows round up: 13 frames
    // need 4.
    const int fw = int(w) / 2, fh = int(h) / 2, rows = (frames + columns - 1) / columns;
    std::vector<Colour32> sheet(std::size_t(fw * columns * fh * rows));
    for (int i = 0; i < frames; ++i) {
        app.run(std::stof(env("EVERY", "0.08")));
        const auto picture = app.picture();
        for (int y = 0; y < fh; ++y)
            for (int x = 0; x < fw; ++x) {
                const int px = int(x0) + 2 * x, py = int(y0) + 2 * y;
                const Colour32* from = &picture->pixels()[std::size_t(py * picture->width() + px)];
                // Frames fill the array from its last row block down: with 3 rows, frame 5 goes to
                // block 1, column 1.
                sheet[std::size_t((rows - 1 - i / columns) * fh + y) * std::size_t(fw * columns) + std::size_t(i % columns * fw + x)] =
                    (Colour(from[0]) + from[1] + from[picture->width()] + from[picture->width() + 1]) * 0.25f;
            }
    }
    const auto made = makeAsset<Texture>("sheet", fw * columns, fh * rows, TextureFormat::Rgb24);
    made->setPixels(std::move(sheet));
    Files::write(env("OUT", "/tmp/moments.png"), made->png());
    destroy(made);
}
