#include "client/board_view/effects/post_processing_stack.h"
#include "client/common.h"
#include "client/type_table.h"
#include "engine/content/assets.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

namespace {

struct Screen {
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
            sizes += std::to_string(std::lround(one.Effect->MaxSize() * 10)) + " ";
        }
        return sizes;
    }
    Engine::TestApp app{{.types = clientTypes}};
};

} // namespace

TEST(PostProcessing, LeavesOutWhatWouldLieOverTooMuch) {
    Screen screen;
    EXPECT_EQ(screen.drawn({{0.4f, {}}, {0.3f, {}}, {0.2f, {}}, {0.1f, {}}}), "2 3 4 "); // the smallest is too much
    EXPECT_EQ(screen.drawn({{0.1f, {-0.8f, 0}}, {0.2f, {0, 0}}, {0.1f, {0.8f, 0}}}), "1 1 2 "); // all stand apart
    EXPECT_EQ(screen.drawn({{0.3f, {}}, {0.3f, {}}}), "3 ");                                    // the same twice
}
