/*
 * Makes an object from a template, looks up three types by their names alone, and calls a method
 * by its name with each value of a bool.
 */
#include "client/common.h"
#include "client/type_table.h"
#include "engine/content/assets.h"
#include "engine/content/stored_calls.h"
#include "engine/interface/image.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

// Types that no code asks for. Files may name them, and ours do not.
TEST(OnlyNamed, CanBeMadeAndCalledByFiles) {
    Engine::TestApp app({.types = clientTypes, .content = "tests/client/content"});
    const auto all = Engine::instantiate(Engine::Assets::get<Engine::SceneObject>("/templates/OnlyNamed"));
    for (const char* type : {"Dunmere.ChapterData", "Dunmere.Data.LevelPoolData", "Dunmere.Data.LevelValidationRule"}) {
        EXPECT_TRUE(Engine::findType(type)) << type;
    }

    const auto toggle = all->transform()->child("Toggle")->object();
    for (const auto& [isOn, colour] : {std::pair(true, Engine::Colour{1, 0, 0, 1}), {false, {0, 0, 1, 1}}}) {
        // `true` has to give red and `false` blue on one object, so at least one of the calls must
        // change the picture.
        EXPECT_TRUE(Engine::call(toggle, "UpdateColor", isOn));
        EXPECT_EQ(toggle->get<Engine::Image>()->colour(), colour);
    }
}
