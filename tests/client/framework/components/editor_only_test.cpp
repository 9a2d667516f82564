/*
 * Checks that an object with the EditorOnly component is destroyed by the first step, after which
 * its reference reads as false.
 */
#include "client/framework/components/editor_only.h"
#include "client/type_table.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;

TEST(EditorOnly, IsNotInTheGame) {
    Engine::TestApp app{{.types = {&frameworkTypes}}};
    const auto object = Engine::make("Reference");
    object->add<Kesmar::EditorOnly>();
    app.step();
    EXPECT_FALSE(object);
}
