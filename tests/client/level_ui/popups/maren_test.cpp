/*
 * Draws Maren in several animations and with her faces on one sheet, and compares the picture with
 * an accepted one. addMaren places a figure and stops it at a chosen second, so that the picture
 * does not depend on time. The canvas has to exist before the figures, which become its children,
 * and the picture is taken after one step.
 */
#include "client/support/level_app.h"
#include "engine/content/assets.h"
#include "engine/drawing/scene/camera.h"
#include "engine/interface/canvas.h"
#include "engine/interface/ui_rect.h"
#include "engine/motion/skeleton_graphic.h"
#include "support/accepted_picture.h"

#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

// Where it stands is measured from the lower left corner. It holds still at that second of its animation.
Ref<Engine::SkeletonGraphic> addMaren(Ref<Engine::Canvas> sheet, Vector2 feet, float scale, const char* animation,
                                      float seconds) {
    const auto maren =
        Engine::instantiate(Engine::Assets::get<Engine::SkeletonGraphic>("/templates/ui/Maren"), sheet->transform());
    const auto rect = maren->get<Engine::UiRect>();
    rect->setAnchors({0, 0}, {0, 0});
    rect->setAnchoredPosition(feet);
    rect->setLocalScale({scale, scale, 1});
    // The time is set on the entry that setAnimation returns, and the scale of 0 keeps later steps
    // from moving on from there.
    maren->state().setAnimation(0, animation, true)->time = seconds;
    maren->timeScale = 0;
    return maren;
}

} // namespace

TEST(Maren, HasHerAnimationsAndFaces) {
    LevelApp app(Engine::Drawing::InMemory, {2400, 1400});
    Engine::make("Camera")->add<Engine::Camera>()->background = {0.43f, 0.48f, 0.36f, 1};
    const auto sheet = Engine::make<Engine::UiRect>("Sheet")->add<Engine::Canvas>();

    const std::pair<const char*, float> moments[] = {{"Idle 1a", 0}, {"Idle 1 b", 1}, {"Idle 3", 0.35f},
                                                     {"Idle 3", 2},  {"Idle 5 b", 2}, {"Idle 5 d", 0.6f}};
    Vector2 feet{190, 450};
    for (const auto& [animation, seconds] : moments) {
        addMaren(sheet, feet, 1, animation, seconds);
        feet.x += 390;
    }

    feet = {140, -760}; // only head and shoulders are on the sheet
    for (const char* skin :
         {"Natural_1", "Natural_2", "Determined", "Nervous", "Surprised", "Sad", "Angry", "Excited", "Curious"}) {
        // setSkin tells whether the skin was accepted, so a missing face is named here and not
        // just seen as a difference in the picture.
        EXPECT_TRUE(addMaren(sheet, feet, 1.25f, "Idle 1a", 0)->skeleton().setSkin(skin));
        feet.x += 265;
    }

    app.step();
    expectAccepted(*app.picture(), "maren");
}
