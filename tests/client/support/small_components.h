#pragma once

#include "client/type_table.h"
#include "engine/content/assets.h"
#include "support/test_app.h"

// Components that nobody calls: they stand beside something in a file, and have done their work there by now.
struct SmallComponents {
    SmallComponents() { app.run(0.55f); }
    Engine::Ref<Engine::Transform> at(const char* name) const { return all->transform()->child(name); }

    Engine::TestApp app{{.types = {&frameworkTypes}, .content = "tests/client/content"}};
    Engine::Ref<Engine::SceneObject> all =
        Engine::instantiate(Engine::Assets::get<Engine::SceneObject>("/templates/Small"));
};
