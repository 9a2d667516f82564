/*
 * Loads a template whose children carry small components, lets the app run for a while and checks
 * what they did to their neighbours: camera, canvas, text, position and image material. The run
 * has to come before the checks, since the components act by themselves.
 */
#include "client/framework/type_table.h"
#include "client/framework/views/ui_view.h"
#include "engine/content/assets.h"
#include "engine/drawing/scene/camera.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/text/text.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;

// Nobody calls these: they stand beside something in a file, and do their work there.
TEST(SmallComponents, ServeWhatStandsBesideThem) {
    Engine::TestApp app({.types = {&frameworkTypes}, .content = "tests/client/content"});
    const auto all = Engine::instantiate(Engine::Assets::get<Engine::SceneObject>("/templates/Small"));
    const auto at = [&](const char* name) { return all->transform()->child(name); };
    // Long enough for the clip on Prompt to end, which the check of its position relies on.
    app.run(0.55f);

    EXPECT_EQ(at("Effects")->position(), Engine::Vector3(3, 4, -10));
    EXPECT_EQ(at("Effects")->angles().z, 0);
    EXPECT_EQ(at("Effects")->get<Engine::Camera>()->orthographicSize, 7);

    EXPECT_EQ(at("List")->get<Engine::Canvas>()->sortingLayer(), "Popup");
    EXPECT_EQ(at("Log")->get<Engine::Text>()->style().font, Engine::Font::ofSystem());
    EXPECT_FLOAT_EQ(at("Prompt")->localPosition().y, 10); // its clip is over

    // The shared asset is kept to compare with: the content sets 3 on the image's material while
    // the asset stays at 0.
    const auto original = Engine::Assets::get<Engine::Material>("/templates/shine");
    at("Shine")->get<UI::UIView>()->SetContent(ContentTable{{"shine", 3}});
    EXPECT_EQ(at("Shine")->get<Engine::Image>()->material()->number("_Shine"), 3);
    EXPECT_EQ(original->number("_Shine"), 0); // others wear it too
}
