#include "base/json.h"
#include "client/support/level_app.h"
#include "client/type_table.h"
#include "engine/content/assets.h"
#include "engine/content/bundle.h"
#include "engine/content/files.h"
#include "engine/content/project.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/motion/clip_player.h"
#include "engine/sound/sound_events.h"
#include "support/test_app.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <regex>

using namespace Engine;

// The game waits for them.
static void expectClipsEnd(TestApp& app, const SceneObject& object, const std::string& path) {
    for (const Ref<ClipPlayer>& player : object.getAllInChildren<ClipPlayer>()) {
        if (!player) continue; // a clip above it has ended its object
        for (const auto& state : player->states()) {
            if (!player || state->loops || !player->play(state->name())) continue;
            app.run(state->length() + 0.1f);
            EXPECT_FALSE(player && player->isPlaying(state->name()))
                << path << " plays " << state->name() << " for ever";
        }
    }
}

// Every file of the content can be read, and every template and scene can be made. What is wrong in one is an error in
// the log that names the file, and fails the test.
TEST(Content, IsComplete) {
    Dunmere::LevelApp app;
    EXPECT_GT(Project::get().sortingLayer("Popup"), Project::get().sortingLayer("Dimming"));

    namespace fs = std::filesystem;
    const std::string folder = Folders::content(); // as the build has made it
    const std::string bundles = Folders::streaming() + "/Bundles/";
    for (const std::string& name : Files::list(bundles)) EXPECT_TRUE(Bundle::load(bundles + name)) << name;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        const std::string path = entry.path();
        const std::string name = path.substr(folder.size(), path.find('.', folder.size()) - folder.size());
        if (name == "/scenes/Splash" || name == "/scenes/World" || name == "/scenes/Game") {
            continue; // they lead on to one another, and have tests of their own
        } else if (name.starts_with("/resources/") && find(name.substr(name.rfind('/') + 1))) {
            continue; // a singleton that the login has made
        } else if (path.ends_with(".scene.json")) {
            app.load(name.substr(name.rfind('/') + 1));
        } else if (path.ends_with(".template.json")) {
            const auto blueprint = Assets::get<SceneObject>(name);
            ASSERT_TRUE(blueprint) << path;
            const Ref<SceneObject> instance = instantiate(blueprint);
            expectClipsEnd(app, *instance, path);
            if (instance) destroy(instance);
        } else if (std::any_of(Assets::kinds.begin(), Assets::kinds.end(),
                               [&](const Assets::Kind& kind) { return path.ends_with(kind.ending); })) {
            EXPECT_TRUE(Assets::get<Object>(name)) << path;
        }
        app.step();
    }
}

// The board waits for its effects.
TEST(Content, EffectsEnd) {
    TestApp app({.types = clientTypes});
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/effects")) {
        const std::string name = file.path().lexically_relative("content");
        if (!name.ends_with(".template.json")) continue;
        const auto effect = instantiate(Assets::get<SceneObject>("/" + name.substr(0, name.find('.'))));
        const auto particles = effect->getAllInChildren<ParticleSystem>();
        for (const auto& system : particles) system->play();
        app.step();
        for (const auto& system : particles) EXPECT_TRUE(system->isAlive()) << name;
        app.run(3);
        for (const auto& system : particles) EXPECT_FALSE(system && system->isAlive()) << name;
        if (effect) destroy(effect); // some do so themselves
    }
}

TEST(Content, SoundsThatItNamesAreThere) {
    TestApp app({.types = clientTypes});
    instantiate(Assets::get<SceneObject>("/sounds/Sounds"));
    const std::regex sound("\"(SFX/[^\"]+)\"");
    for (const auto& file : std::filesystem::recursive_directory_iterator("content")) {
        if (file.path().extension() != ".json") continue;
        const std::string text = *Files::read(file.path());
        for (std::sregex_iterator found(text.begin(), text.end(), sound), end; found != end; ++found) {
            EXPECT_TRUE(SoundEvents::current()->hasEvent((*found)[1].str())) << (*found)[1] << " in " << file.path();
        }
    }
}

// Springs, slides and scores divide by what stands here.
TEST(Content, MeasuresOfTheBoardAreAboveZero) {
    const auto expectAboveZero = [](Base::JsonView value) { EXPECT_GT(value.real64(), 0) << value.path(); };
    const Base::JsonDocument board(*Files::read("content/templates/level/Board.template.json"));
    for (const Base::JsonView component : board.root()["components"]) {
        for (const Base::JsonView field : component) {
            if (field.isNumber()) expectAboveZero(field);
            if (!field.isObject()) continue;
            for (const Base::JsonView measure : field) {
                if (measure.isNumber()) expectAboveZero(measure);
            }
        }
    }
}
