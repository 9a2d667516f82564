#include "client/types.h"
#include "engine/content/assets.h"
#include "engine/content/files.h"
#include "engine/content/project.h"
#include "support/test_app.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Engine;

// Every file of the content can be read, and every template and scene can be made. What is wrong in one is an error in
// the log that names the file, and fails the test.
TEST(Content, IsComplete) {
    TestApp app({.types = clientTypes});
    EXPECT_GT(Project::get().sortingLayer("Popup"), Project::get().sortingLayer("Dimming"));

    namespace fs = std::filesystem;
    const std::string folder = Folders::content(); // as the build has made it
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        const std::string path = entry.path();
        const std::string name = path.substr(folder.size(), path.find('.', folder.size()) - folder.size());
        if (name == "/scenes/Splash" || name == "/scenes/World" || name == "/scenes/Game") {
            continue; // they lead on to one another, and have tests of their own
        } else if (path.ends_with(".scene.json")) {
            app.load(name.substr(name.rfind('/') + 1));
        } else if (path.ends_with(".template.json")) {
            const auto blueprint = Assets::get<SceneObject>(name);
            ASSERT_TRUE(blueprint) << path;
            destroy(instantiate(blueprint));
        } else if (std::any_of(Assets::kinds.begin(), Assets::kinds.end(),
                               [&](const Assets::Kind& kind) { return path.ends_with(kind.ending); })) {
            EXPECT_TRUE(Assets::get<Object>(name)) << path;
        }
        app.step();
    }
}
