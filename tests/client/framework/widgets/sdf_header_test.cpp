/*
 * Plays a clip that drives the fields of a header effect and reads the result from the vertices of
 * its text: the characters have to fade in from the first to the last, and the finished header has
 * to stand centred.
 */
#include "client/framework/widgets/sdf_header_in_out_fx.h"
#include "client/type_table.h"
#include "engine/interface/ui_rect.h"
#include "engine/motion/clip_player.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

// A clip moves the drivers, as on the screens of the game.
TEST(SdfHeaders, BringTheirCharactersInOneByOne) {
    TestApp app({.types = {&frameworkTypes}});
    const auto object = make<UiRect>("header");
    object->get<UiRect>()->setSizeDelta({600, 100});
    const auto text = object->add<SdfText>();
    text->setText("WON !");
    object->add<SdfHeaderInOutFx>();
    const auto clip = makeAsset<Clip>("in");
    // Both fields rise from 0 to 1 within one second, so the clip is half done after 0.5 s and
    // over after 1.1 s.
    const ClipCurve rising{{Curve{{0, 0}, {1, 1}}}};
    clip->objects["."] = {{"m_driver", rising}, {"m_fade", rising}};
    clip->changed();
    const auto player = object->add<ClipPlayer>();
    player->add(clip);
    player->play("in");

    const auto alphas = [&] {
        std::vector<int> alphas;
        for (const auto& character : text->characters()) {
            // The space has no visible quad, so the five characters of the text give four values.
            if (character.isVisible) alphas.push_back(text->vertices()[character.firstVertex].colour.a);
        }
        return alphas;
    };
    text->rebuild();
    EXPECT_EQ(alphas(), (std::vector<int>{0, 0, 0, 0})) << "before the first update";
    app.step(0);
    app.step(0);
    EXPECT_EQ(alphas(), (std::vector<int>{0, 0, 0, 0}));
    app.run(0.5f);
    EXPECT_TRUE(alphas().front() == 255 && alphas().back() == 0);
    app.run(0.6f);
    EXPECT_EQ(alphas(), (std::vector<int>{255, 255, 255, 255}));
    const auto& first = text->vertices()[text->characters().front().firstVertex];
    // The fourth vertex of the last character is set against the first vertex of the first one, so
    // the two should mirror each other around zero.
    const auto& last = text->vertices()[text->characters().back().firstVertex + 3];
    EXPECT_NEAR(first.position.x, -last.position.x, 10); // it stands around the middle of its arc
}
