/*
 * Checks which of several overlapping screen effects get drawn, and how long one effect over the
 * whole screen lasts. The first test passes sized and placed effects through the stack's filter
 * and compares the surviving sizes as one string. The second lets the app's time run past the end
 * of a full-screen effect and watches the layer go off with it.
 */
#include "client/board_view/effects/post_processing_stack.h"
#include "client/common.h"
#include "client/type_table.h"
#include "engine/content/assets.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

namespace {

struct Screen {
    // Members are built before this body runs, so `app` is there when the camera is made, although
    // it is declared last.
    Screen() {
        const auto camera = Engine::make("Camera");
        camera->setTag("MainCamera");
        camera->add<Engine::Camera>();
    }
    Ref<PostProcessingEffect> effect(float size, Vector2 place) {
        const auto made = Engine::instantiate(Engine::Assets::get<PostProcessingEffect>("/effects/boosters/Ripple"));
        made->SetMaxSize(size);
        made->SetPosition(place);
        return made;
    }
    // The sizes of those that are drawn, in their order.
    std::string drawn(const std::vector<std::pair<float, Vector2>>& effects) {
        PostProcessingStack::Effects all;
        for (const auto& [size, place] : effects) all.push_back({effect(size, place), nullptr});
        std::string sizes;
        for (const auto& one : PostProcessingStack::GetFilteredEffects(all, 2)) {
            // Whole tenths keep float noise out of the expected strings: 0.3f becomes "3 ". Finer
            // sizes would blur, as 0.25f reads 3 too.
            sizes += std::to_string(std::lround(one.Effect->MaxSize() * 10)) + " ";
        }
        return sizes;
    }
    Engine::TestApp app{{.types = clientTypes}};
};

} // namespace

TEST(PostProcessing, LeavesOutWhatWouldLieOverTooMuch) {
    Screen screen;
    // The result rises by size whatever the order given: 0.4 goes in first and comes out last.
    EXPECT_EQ(screen.drawn({{0.4f, {}}, {0.3f, {}}, {0.2f, {}}, {0.1f, {}}}), "2 3 4 "); // the smallest is too much
    EXPECT_EQ(screen.drawn({{0.1f, {-0.8f, 0}}, {0.2f, {0, 0}}, {0.1f, {0.8f, 0}}}), "1 1 2 "); // all stand apart
    EXPECT_EQ(screen.drawn({{0.3f, {}}, {0.3f, {}}}), "3 ");                                    // the same twice
}

TEST(PostProcessing, HasOneEffectOverTheWholeScreen) {
    Engine::TestApp app({.types = clientTypes, .content = "tests/client/content"});
    const auto stack = Engine::instantiate(Engine::Assets::get<PostProcessingStack>("/templates/Screen"));
    const auto layer = stack->get<PostProcessingLayer>();
    const auto shown = [&] { return stack->getAllInChildren<PostProcessingEffectFullScreen>(); };
    stack->SetFullScreenEffect("Haze", 1);
    app.run(0.8f);
    stack->SetFullScreenEffect("Haze", 0.5f); // in place of the first
    // Now 1.1 has passed since the first call, more than its 1, but only 0.3 since the second, so
    // one effect must be left.
    app.run(0.3f);
    ASSERT_EQ(shown().size(), 1u);
    EXPECT_EQ(shown()[0]->CurrentSize(), 1334.f / 750);
    EXPECT_TRUE(layer->enabled());
    // This makes 0.6 since the second call, past its 0.5.
    app.run(0.3f);
    EXPECT_TRUE(shown().empty());
    EXPECT_FALSE(layer->enabled());
    EXPECT_THROW(stack->SetFullScreenEffect("Fog", 1), std::invalid_argument);
}
