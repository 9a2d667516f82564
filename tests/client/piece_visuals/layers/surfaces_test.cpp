/*
 * Checks the surface layers of the board: the rim that a carpet shows for its neighbours, the
 * flood that brings water into a cell, and the look of the board shaders. The flood tests start
 * Spread and then read the clip, the material, the renderer properties and SpreadDistance while it
 * runs, in a pause and after its end. The shader test works without a level and compares one drawn
 * picture with an accepted one.
 */
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/layers/alpha_mask_spreading_tiled_layer_visuals.h"
#include "client/support/staged_level.h"
#include "engine/content/assets.h"
#include "engine/drawing/scene/camera.h"
#include "support/accepted_picture.h"

#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

// The names keep the order in which the renderers are found, so the expected strings rely on that
// order too. Surface is skipped, which leaves an empty string for a carpet without a rim.
std::string shownRim(const Ref<LayerView>& carpet) {
    std::string names;
    for (const auto& piece : carpet->getAllInChildren<Engine::SpriteRenderer>()) {
        if (piece->name() != "Surface") names += (names.empty() ? "" : " ") + piece->name();
    }
    return names;
}

Ref<AlphaMaskSpreadingTiledLayerVisuals> addWater(StagedLevel& level, Point cell) {
    return level.addLayer(LayerType::Water, cell)->GetVisual<AlphaMaskSpreadingTiledLayerVisuals>();
}

} // namespace

TEST(Surfaces, HaveARimWhereTheyEnd) {
    // Offsets of the neighbours and the rim that is left. A side with a neighbour has no rim, and
    // a corner piece needs both its sides open. A cap appears where one side is open but the other
    // and the diagonal are taken: with {0, 1} and {-1, 1} taken and the left open it is
    // CapTopLeft.
    const struct {
        std::vector<Point> neighbours;
        const char* rim;
    } cases[] = {
        {{}, "Left Bottom Right Top TopLeft BottomLeft BottomRight TopRight"},
        {{{-1, 0}, {1, 0}}, "Bottom Top"},
        {{{0, 1}, {1, 0}}, "Left Bottom BottomLeft"},
        {{{0, 1}, {-1, 1}, {0, -1}}, "Left Right CapTopLeft"},
        {{{0, -1}, {1, -1}, {-1, 0}}, "Right Top TopRight CapBottomRight"},
        {{{0, 1}, {0, -1}, {1, 0}, {-1, 0}}, ""},
    };
    StagedLevel level("saga/01");
    const Point middle(3, 3);
    const auto carpet = level.addLayer(LayerType::DoubleCarpet1, middle);
    for (const auto& [neighbours, rim] : cases) {
        std::vector<Ref<LayerView>> others;
        // The neighbours are of another carpet type than the middle, and still close its rim.
        for (const Point way : neighbours) others.push_back(level.addLayer(LayerType::DoubleCarpet2, middle + way));
        level.step();
        EXPECT_EQ(shownRim(carpet), rim);
        // The next case has to start from a carpet without neighbours.
        for (const auto& other : others) level.board->DestroyGridObjectView(other->id);
    }
}

TEST(Surfaces, FloodFromEveryWetSideAndStandStillInAPause) {
    StagedLevel level("saga/01");
    // Water lies to the left, to the right and below {3, 3}. The piece above is kept apart,
    // because it floods in the same step as the middle one.
    for (const Point cell : {Point(2, 3), Point(4, 3), Point(3, 2)}) addWater(level, cell);
    const auto sameStep = addWater(level, {3, 4});
    // From the side, the water above does not count as a source yet and the alpha of the tint is
    // 0; from the diagonal {2, 2} the clip is AllCorners and the alpha is 1.
    const struct {
        Point from;
        const char* clip;
        float fromAbove;
    } steps[] = {{{2, 3}, "Side", 0}, {{2, 2}, "AllCorners", 1}};
    for (const auto& [from, clip, fromAbove] : steps) {
        sameStep->Spread({2, 4}, {3, 4}, 0, 1, 1);
        const auto water = addWater(level, {3, 3});
        const auto surface = water->getInChildren<Engine::SpriteRenderer>();
        const Running flood = water->Spread(from, {3, 3}, 0, 1, 1);
        EXPECT_TRUE(water->get<Engine::ClipPlayer>()->isPlaying(clip));
        EXPECT_EQ(surface->sharedMaterial()->colour("_CutoutTint"), (Engine::Colour{1, 1, 1, fromAbove})) << clip;

        level.step();
        const float cut = surface->properties.number("_AlphaCut");
        // Half a second in the pause must leave the cut exactly as it was, and the flood must
        // still finish once the clock goes on.
        GameTimeManager::GameClock()->SetIsPaused(true);
        level.run(0.5f);
        EXPECT_EQ(surface->properties.number("_AlphaCut"), cut);
        GameTimeManager::GameClock()->SetIsPaused(false);
        level.run(0.5f);
        EXPECT_TRUE(flood->IsFinished());
        EXPECT_EQ(water->SpreadDistance(), -1);
        // The material was there for the flood alone; afterwards the surface has none of its own.
        EXPECT_FALSE(surface->sharedMaterial());
        level.board->DestroyGridObjectView(level.layerAt({3, 3})->id);
    }
}

TEST(Surfaces, ThatGoInAFloodComeBackWhole) {
    StagedLevel level("saga/01");
    const auto water = addWater(level, {3, 3});
    const std::size_t shown = water->getAllInChildren<Engine::SpriteRenderer>().size();
    const auto view = level.layerAt({3, 3});
    const Running flood = water->Spread({2, 3}, {3, 3}, 0, 1, 1);
    level.run(0.05f);
    // The same visuals are disposed of and set up again 0.05 seconds into the flood. The old flood
    // must end without leaving a faded part, a changed property or a different number of
    // renderers.
    water->Dispose(true);
    water->Init(view, view->VisualsRoot(), false);
    water->PostInit({});
    level.run(0.5f);
    EXPECT_TRUE(flood->IsFinished());
    EXPECT_EQ(water->SpreadDistance(), 0);
    EXPECT_EQ(water->getAllInChildren<Engine::SpriteRenderer>().size(), shown);
    for (const auto& part : water->getAllInChildren<Engine::SpriteRenderer>()) {
        EXPECT_GT(part->colour.a, 0) << part->name();
        EXPECT_TRUE(part->properties.isEmpty()) << part->name();
    }
}

// A row for each effect, from its beginning to its end.
TEST(Surfaces, ShadersLookAsAccepted) {
    Engine::TestApp app({.types = clientTypes, .drawing = Engine::Drawing::InMemory});
    const auto camera = Engine::make("Camera")->add<Engine::Camera>();
    camera->background = {0.13f, 0.22f, 0.24f, 1};
    camera->orthographicSize = 2;
    // The middle of the grid: six columns 1.1 apart reach from 0 to 5.5, and three rows 1.2 apart
    // from 0 down to -2.4.
    camera->transform()->setPosition({2.75f, -1.2f, -10});
    const auto add = [](float x, int row, const std::string& sprite, const char* shader) {
        const auto renderer = Engine::make(sprite)->add<Engine::SpriteRenderer>();
        renderer->transform()->setPosition({x * 1.1f, -1.2f * float(row), 0});
        renderer->sprite = Engine::Assets::get<Engine::Sprite>("/art/pieces/water_and_paths/" + sprite);
        renderer->material()->setShader(Engine::Shader::find(shader));
        return renderer->material();
    };
    for (int column = 0; column < 6; ++column) {
        // Share runs 0, 0.5, 1 in the first three columns and again in the last three, where
        // isSecond is 1.
        const float x = float(column), share = float(column % 3) / 2, isSecond = column < 3 ? 0 : 1;
        const auto water = add(x, 0, "Water", "Board/Spread");
        water->set("_AlphaCut", share);
        water->set("_CutoutTint", Engine::Colour{isSecond, 1, 0, 0});
        const auto sign = add(x, 1, "SignCap", "Board/Neon");
        // The first half raises _NeonInt from 1 to 2 and the second half _NeonSpotInt from 1 to 3,
        // while the other one stays at 1.
        sign->set("_NeonInt", 1 + share * (1 - isSecond));
        sign->set("_NeonSpotInt", 1 + 2 * share * isSecond);
        const auto hose = add(x, 2, "Hose", "Board/Path");
        hose->set("_Bend", isSecond);
        hose->set("_Shine", share);
        hose->set("_Folding", 1.1f - share);
    }
    app.step();
    expectAccepted(*app.picture(), "board_shaders");
}
