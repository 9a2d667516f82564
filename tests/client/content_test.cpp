/*
 * Holds the content files against the code that reads them: they must load, their clips and
 * effects must end, their names must match fields, and the texts and sounds they need must exist.
 * The tests share no state, and each makes the app it needs or reads plain files. Most failures
 * are noted with the file or key and the walk goes on, so one run can show many. Paths that begin
 * with content/ are relative, so those tests must start in the folder that holds it.
 */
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
#include <map>
#include <regex>
#include <set>
#include <vector>

using namespace Engine;

// The game waits for them.
static void expectClipsEnd(TestApp& app, const SceneObject& object, const std::string& path) {
    // A clip can destroy its own object or one below it while it plays. That is why the player is
    // tested again before each state and after each run.
    for (const Ref<ClipPlayer>& player : object.getAllInChildren<ClipPlayer>()) {
        if (!player) continue; // a clip above it has ended its object
        for (const auto& state : player->states()) {
            if (!player || state->loops || !player->play(state->name())) continue;
            // A clip of 1.5 is given 1.6, a small margin for the last frame. A player that has
            // gone by then counts as ended.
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
        // The name is the path without the folder and without the endings. With the folder /c, the
        // file /c/scenes/World.scene.json gives /scenes/World. The search for the dot starts
        // behind the folder, so a dot in the folder's own path does no harm. Subfolders come
        // through this loop too, and match none of the endings.
        const std::string name = path.substr(folder.size(), path.find('.', folder.size()) - folder.size());
        if (name == "/scenes/Splash" || name == "/scenes/World" || name == "/scenes/Game") {
            continue; // they lead on to one another, and have tests of their own
        } else if (name.starts_with("/resources/") && find(name.substr(name.rfind('/') + 1))) {
            continue; // a singleton that the login has made
        } else if (path.ends_with(".scene.json")) {
            app.load(name.substr(name.rfind('/') + 1));
        } else if (path.ends_with(".template.json")) {
            const auto blueprint = Assets::get<SceneObject>(name);
            // The test stops here, since there would be nothing to instantiate.
            ASSERT_TRUE(blueprint) << path;
            const Ref<SceneObject> instance = instantiate(blueprint);
            expectClipsEnd(app, *instance, path);
            // The clips may already have ended the whole instance.
            if (instance) destroy(instance);
        } else if (std::any_of(Assets::kinds.begin(), Assets::kinds.end(),
                               [&](const Assets::Kind& kind) { return path.ends_with(kind.ending); })) {
            EXPECT_TRUE(Assets::get<Object>(name)) << path;
        }
        app.step();
    }
}

namespace {
// Records pass over members that they do not know, since a newer version may have written the file. In ours such a name
// is misspelt.
struct Spelling {
    // A reference, so the path must live as long as the check does.
    const std::string& file;

    // Walks a type and its JSON side by side. A name is judged only where a record stands; lists,
    // maps and holders just lead on to what they contain. Null is allowed anywhere.
    void check(const Base::Type& type, Base::JsonView json) const {
        if (json.isNull()) return;
        switch (type.kind) {
        case Base::Kind::Record:
            for (const Base::JsonView member : json) {
                const Base::Field* field = type.record().find(member.key());
                EXPECT_TRUE(field) << file << ": no field has the name " << member.path();
                // Below an unknown name there is no type to compare with, so one misspelt name
                // gives one error and not one for each member under it.
                if (field) check(*field->type, member);
            }
            break;
        case Base::Kind::List:
            for (const Base::JsonView element : json) check(*type.list->element, element);
            break;
        case Base::Kind::Map:
            // The keys of a map are data and cannot be misspelt here, so only the values are
            // checked.
            for (const Base::JsonView member : json) check(*type.map->value, member);
            break;
        case Base::Kind::Holder:
            // The JSON itself tells which class it holds, and the same value is then checked again
            // as that class.
            check(*type.holder->classes[type.holder->index(json)], json);
            break;
        case Base::Kind::Custom: // the calls of an event
            for (const Base::JsonView element : json) {
                // Only objects in a list are taken for calls. A custom value of another shape
                // passes unchecked.
                if (json.isList() && element.isObject()) check(Base::typeOf<StoredCalls::Call>, element);
            }
            break;
        default:
            break;
        }
    }

    // Components and assets, wherever they stand. Loading them has found what is wrong in their own names.
    void checkAll(Base::JsonView json) const {
        // A text under "type" that names a known class makes this value a component or an asset.
        // Otherwise type is null, and the loop just looks deeper.
        const Base::JsonView name = json["type"];
        const Class* type = name && name.isText() ? findType(name.text()) : nullptr;
        for (const Base::JsonView member : json) {
            if (type && type->description) {
                const Base::Record& record = type->description->type.record();
                const std::string key(member.key());
                const Base::Field* field = record.find(key);
                // Files may leave out the prefix of a member: "speed" is found as speed, or else
                // as m_speed. A name found in neither form is passed over here.
                if (!field) field = record.find("m_" + key);
                if (field) check(*field->type, member);
            }
            // Goes into members that have just been checked as well, because a component may stand
            // inside them.
            checkAll(member);
        }
    }
};
} // namespace

TEST(Content, HasNoMisspeltNames) {
    // The client's types must be registered, or findType() would know none of its classes and the
    // test would pass without checking them.
    TestApp app({.types = clientTypes});
    const std::string folder = Folders::content();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        const std::string path = entry.path();
        const auto is = [&](const char* ending) { return path.ends_with(ending); };
        if (!is(".scene.json") && !is(".template.json") && !is(".asset.json")) continue;
        const Base::JsonDocument document(*Files::read(path));
        Spelling{path}.checkAll(document.root());
    }
}

// The board waits for its effects.
TEST(Content, EffectsEnd) {
    TestApp app({.types = clientTypes});
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/effects")) {
        const std::string name = file.path().lexically_relative("content");
        if (!name.ends_with(".template.json")) continue;
        // The file effects/Glow.template.json would become /effects/Glow, the form in which assets
        // are asked for.
        const auto effect = instantiate(Assets::get<SceneObject>("/" + name.substr(0, name.find('.'))));
        const auto particles = effect->getAllInChildren<ParticleSystem>();
        for (const auto& system : particles) system->play();
        app.step();
        // An effect that never starts would pass the check for its end, so it must be alive after
        // the first step.
        for (const auto& system : particles) EXPECT_TRUE(system->isAlive()) << name;
        app.run(3);
        // A system that has been destroyed counts as ended. One that loops is still alive here and
        // fails.
        for (const auto& system : particles) EXPECT_FALSE(system && system->isAlive()) << name;
        if (effect) destroy(effect); // some do so themselves
    }
}

// By their keys, each with the names that values replace: "{all}{count}".
static void listTexts(Base::JsonView group, const std::string& path, std::map<std::string, std::string>& texts) {
    // Nested groups join their keys with a slash: title inside SHOP becomes SHOP/title.
    for (const Base::JsonView text : group) {
        const std::string key = path + std::string(text.key());
        if (text.isObject()) {
            listTexts(text, key + "/", texts);
            continue;
        }
        const std::regex name("\\{\\w+\\}");
        const std::string words(text.text());
        // The set sorts the names and drops repeats, so languages may place them in any order.
        // "{count} of {all}" and "{all}: {count}" both give "{all}{count}".
        const std::set<std::string> names(std::sregex_token_iterator(words.begin(), words.end(), name), {});
        for (const std::string& each : names) texts[key] += each;
        // A text without names still needs its key in the map, or it would not be missed in
        // another language.
        texts.try_emplace(key);
    }
}

// Those whose keys the code puts together from names in other files.
static std::vector<std::string> composedKeys() {
    // These keys stand in no file as a whole, so a text missing from all languages would go
    // unnoticed without this list. Repeats, as from two events with one theme, do no harm, since
    // the caller adds a key once.
    std::vector<std::string> keys;
    for (const auto& file : std::filesystem::directory_iterator("content/consumables")) {
        const std::string name = file.path().filename();
        for (const char* text : {"/name", "/description"}) {
            keys.push_back("CONSUMABLES/" + name.substr(0, name.find('.')) + text);
        }
    }
    const Base::JsonDocument shop(*Files::read("content/server/catalogue.json"));
    for (const Base::JsonView product : shop.root()["products"]) {
        keys.push_back("SHOP/HardIAPs/" + std::string(product["name"].text()));
    }
    const Base::JsonDocument events(*Files::read("content/server/events.json"));
    for (const Base::JsonView event : events.root()["events"]) {
        for (const char* text : {"/tip", "/toastInfo", "/lossText"}) {
            keys.push_back("EVENTS/" + std::string(event["theme"].text()) + text);
        }
    }
    return keys;
}

TEST(Content, EveryTextIsThereInEveryLanguage) {
    std::map<std::string, std::map<std::string, std::string>> languages;
    std::map<std::string, std::string> all;
    for (const auto& file : std::filesystem::directory_iterator("content/resources/Localization")) {
        auto& texts = languages[file.path().filename()];
        const Base::JsonDocument document(*Files::read(file.path()));
        listTexts(document.root()["strings"], "", texts);
        // insert() keeps what is there, so the names of a key come from the first language read
        // that has it. The order of the folder is not fixed, so when two languages differ, either
        // may be the one reported.
        all.insert(texts.begin(), texts.end());
    }
    EXPECT_GE(languages.size(), 2u);
    // Adds a composed key with no names only if no language has it. The search below then fails
    // for it.
    for (const std::string& key : composedKeys()) all.try_emplace(key);
    for (const auto& [language, texts] : languages) {
        for (const auto& [key, names] : all) {
            const auto text = texts.find(key);
            // This must stop the test, because the next line reads through the iterator.
            ASSERT_NE(text, texts.end()) << language << " lacks " << key;
            EXPECT_EQ(text->second, names) << language << " has other values in " << key;
        }
    }
}

TEST(Content, SoundsThatItNamesAreThere) {
    TestApp app({.types = clientTypes});
    // The sounds have to be loaded before current() can be asked about them.
    instantiate(Assets::get<SceneObject>("/sounds/Sounds"));
    // Searches the raw text for any quoted string that begins with SFX/ or sfx/, whichever field
    // it stands in. The group leaves out the quotes.
    const std::regex sound("\"((?:SFX|sfx)/[^\"]+)\"");
    for (const auto& file : std::filesystem::recursive_directory_iterator("content")) {
        if (file.path().extension() != ".json") continue;
        // The matches point into this string, so it needs a name and must outlive the loop.
        const std::string text = *Files::read(file.path());
        for (std::sregex_iterator found(text.begin(), text.end(), sound), end; found != end; ++found) {
            EXPECT_TRUE(SoundEvents::current()->hasEvent((*found)[1].str())) << (*found)[1] << " in " << file.path();
        }
    }
}

// Springs, slides and scores divide by what stands here.
TEST(Content, MeasuresOfTheBoardAreAboveZero) {
    // The path in the message tells which measure is wrong.
    const auto expectAboveZero = [](Base::JsonView value) { EXPECT_GT(value.real64(), 0) << value.path(); };
    const Base::JsonDocument board(*Files::read("content/templates/level/Board.template.json"));
    for (const Base::JsonView component : board.root()["components"]) {
        for (const Base::JsonView field : component) {
            // Takes every number of a component, and below those that stand directly in its
            // objects. Lists and deeper objects are not looked at. A new field for which 0 or less
            // is a fair value would fail here and need an exception.
            if (field.isNumber()) expectAboveZero(field);
            if (!field.isObject()) continue;
            for (const Base::JsonView measure : field) {
                if (measure.isNumber()) expectAboveZero(measure);
            }
        }
    }
}
