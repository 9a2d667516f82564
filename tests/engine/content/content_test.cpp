/*
 * Loads templates, data assets and scenes from the tests' own content folder and checks the live
 * objects that come out, then checks the file functions beneath. The classes here describe their
 * members with Boost.Describe and are registered through one table, which the fixture hands to the
 * app, so that content can name them. Widgets write their waking and destruction into one shared
 * string, from which the scene tests read the order of events. That string outlives a test, so the
 * fixture clears it.
 */
#include "engine/content/assets.h"
#include "engine/content/files.h"
#include "engine/content/resources.h"
#include "engine/content/type_table.h"
#include "engine/drawing/assets/sprite.h"
#include "engine/loop/routine.h"
#include "support/test_app.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Engine;

class Settings : public DataAsset {
public:
    Colour tint;
    Curve curve;
    Ref<Settings> m_next;
    BOOST_DESCRIBE_CLASS(Settings, (DataAsset), (tint, curve, m_next), (), ())
};

class Counter : public Component {
public:
    void Add(int amount) { m_count += amount; }
    int m_count = 0;
    BOOST_DESCRIBE_CLASS(Counter, (Component), (Add, m_count), (), ())
};

class Widget : public Component {
public:
    // Shared by all widgets, so that one string shows the order of events across objects and
    // scenes. An empty title leaves a bare sign.
    static inline std::string told;
    void wake() override { told += "+" + m_title; }
    void destroyed() override { told += "-" + m_title; }
    void Add(float amount) { m_value += amount; }
    // The two factors differ so that the result tells which flag arrived.
    void Take(bool flag) { m_value *= flag ? 10 : 100; }

    std::string m_title;
    Ref<Widget> m_part;
    Ref<SceneObject> m_object;
    std::vector<Ref<Object>> m_parts;
    Ref<Widget> m_blueprint;
    Ref<Settings> m_settings;
    Event<bool> m_clicked;
    float m_value = 0;
    // Left out of the description below, so code that goes by the description does not see it.
    int notDescribed = 3;
    BOOST_DESCRIBE_CLASS(Widget, (Component),
                         (Add, Take, m_title, m_part, m_object, m_parts, m_blueprint, m_settings, m_clicked), (), ())
};

// The app is given a pointer to this table, so it has to outlive every fixture.
static const Types testTypes = {type<Settings>(), type<Counter>(), type<Widget>()};

namespace {
struct ContentFiles : ::testing::Test {
    // The app member is built before this body runs, so whatever its start wrote is wiped too.
    ContentFiles() { Widget::told.clear(); }
    TestApp app{{.types = {&testTypes}, .content = "tests/engine/content"}};
};
} // namespace

TEST_F(ContentFiles, ReferencesOfEachCopyStayInside) {
    const auto panel = Assets::get<SceneObject>("/templates/Panel");
    ASSERT_TRUE(panel);
    EXPECT_EQ(panel, Assets::get<SceneObject>("/templates/Panel"));
    EXPECT_FALSE(panel->isActive());

    const auto one = instantiate(panel), other = instantiate(panel);
    EXPECT_EQ(one->name(), "Panel(Clone)");
    EXPECT_EQ(one->layer(), 1);
    for (const auto& copy : {one, other}) {
        const auto widget = copy->get<Widget>();
        EXPECT_EQ(widget->m_title, "Panel");
        EXPECT_EQ(widget->m_object, copy);
        // A reference within the template must lead to the copy's own child, not to the template's
        // or the other copy's.
        EXPECT_EQ(widget->m_part->object(), copy->transform()->child("Close")->object());
        ASSERT_EQ(widget->m_parts.size(), 3);
        // An empty entry keeps its place in the list; dropping it would move the ribbon from index
        // 2 to 1.
        EXPECT_FALSE(widget->m_parts[1]);
        EXPECT_EQ(widget->m_parts[2], copy->transform()->child("Ribbon")->object());
        EXPECT_FALSE(copy->get<Counter>()->enabled());

        const auto close = copy->transform()->child("Close");
        EXPECT_EQ(close->localPosition(), Vector3(1, 2));
        EXPECT_EQ(close->localAngles(), Vector3(0, 0, 90));
        EXPECT_EQ(close->localScale(), Vector3(2, 2, 1));
        // The test adds no listener, so they come from the template, and their order matters. For
        // example, Add(2) and then Take(true) give (0 + 2) * 10 = 20, while the reverse gives 0 *
        // 10 + 2 = 2.
        close->get<Widget>()->m_clicked.fire(true);
        EXPECT_EQ(close->get<Widget>()->m_value, 20);
    }
}

TEST_F(ContentFiles, ATemplateSaysWhatItChangesInAnother) {
    const auto hint = instantiate(Assets::get<Widget>("/templates/Hint"));
    EXPECT_EQ(hint->m_title, "Hint");
    // A reference that leads out of the template is not copied: it still names the shared Panel.
    EXPECT_EQ(hint->m_blueprint, Assets::get<Widget>("/templates/Panel"));
    EXPECT_EQ(hint->m_part->m_title, "Shut");
    EXPECT_EQ(hint->m_part->m_part, hint->m_part);
    EXPECT_EQ(hint->m_part->transform()->localPosition(), Vector3(3, 2));
    EXPECT_EQ(hint->get<Counter>()->m_count, 5);
    EXPECT_FALSE(hint->transform()->child("Ribbon"));
    // The ribbon is gone from this variant, so the inherited entry that named it has to be empty
    // rather than lead into Panel.
    EXPECT_FALSE(hint->m_parts[2]);
    const auto badge = hint->transform()->child("Badge");
    EXPECT_EQ(badge->get<Widget>()->m_object, badge->object());
}

TEST_F(ContentFiles, DataAssetsExistOnceAndKeepWhatIsWrittenIntoThem) {
    const auto settings = Assets::get<Settings>("/data/colours");
    EXPECT_EQ(settings->name(), "colours");
    EXPECT_EQ(settings->tint, (Colour{1, 0, 0, 128 / 255.f}));
    EXPECT_EQ(settings->curve.at(0.5f), 5);
    // The asset names itself, which must resolve to the same object and not to a second load.
    EXPECT_EQ(settings->m_next, settings);
    // The object is shared, so a change made here is seen through the reference that the Hint
    // template holds.
    settings->tint.g = 1;
    EXPECT_EQ(Assets::get<Widget>("/templates/Hint")->m_settings->tint.g, 1);
}

TEST_F(ContentFiles, ResourcesAreFoundByName) {
    EXPECT_EQ(Resources::text("config"), "{ \"cheats\": true }\n");
    EXPECT_FALSE(Resources::text("missing") || Resources::text("../project"));
    EXPECT_FALSE(Resources::blueprint("missing"));
    EXPECT_EQ(Resources::blueprint("Counter")->get<Counter>()->m_count, 7);
}

TEST_F(ContentFiles, WhatCodeHasMadeIsFreedWhenNobodyNamesIt) {
    // Keeps the number and not a Ref, which would itself name the sprite. The same number at the
    // end shows that it was not loaded anew.
    const int fromFile = Assets::get<Sprite>("/art/dot").id();
    Ref<Sprite> sprite = makeAsset<Sprite>("sprite", makeAsset<Texture>("of the sprite", 1, 1), Rect());
    const Ref<Texture> texture = makeAsset<Texture>("texture", 1, 1);
    // A Ref<Asset> watches without keeping: entry 2 is freed although the array holds it, while
    // the refs to Sprite and Texture above keep theirs. The sprite's texture lives through the
    // sprite alone.
    const Ref<Asset> uncounted[] = {sprite, sprite->texture(), makeAsset<Texture>("unused", 1, 1)};
    Resources::unloadUnused();
    EXPECT_TRUE(texture && uncounted[0] && uncounted[1] && !uncounted[2]);
    sprite = nullptr;
    Resources::unloadUnused();
    EXPECT_TRUE(texture && !uncounted[0] && !uncounted[1]);
    EXPECT_EQ(Assets::get<Sprite>("/art/dot").id(), fromFile);
}

TEST_F(ContentFiles, ASingleSceneTakesThePlaceOfAllOthers) {
    app.load("First");
    EXPECT_EQ(Widget::told, "+first+Panel+Close+");
    EXPECT_EQ(findTagged("MainCamera")->get<Widget>()->m_part->name(), "inner");
    app.load("Second", LoadMode::Additive);
    EXPECT_EQ(Scenes::names(), (std::vector<std::string>{"First", "Second"}));
    // Two objects made by code: the coming load takes the loose one away and leaves the copy of
    // Counter.
    make("loose");
    instantiate(Resources::blueprint("Counter"));
    Widget::told.clear();

    const auto load = Scenes::load("Second");
    // While this is false the load waits at 0.9 and the old scenes stay; once it is true, a single
    // step completes the change.
    load->mayTakeOver = false;
    app.run(0.1f);
    EXPECT_FALSE(load->isDone());
    EXPECT_EQ(load->progress(), 0.9f);
    load->mayTakeOver = true;
    app.step();
    EXPECT_TRUE(load->isDone());
    // All old widgets go first, those of both scenes and the one with the empty title, and only
    // then does the new one wake.
    EXPECT_EQ(Widget::told, "-first-Panel-Close--second+second");
    EXPECT_FALSE(find("loose") || find("a"));
    EXPECT_TRUE(find("kept") && find("Counter(Clone)"));
    EXPECT_EQ(Time::sinceSceneLoad(), 0);

    EXPECT_FALSE(Scenes::load("Third"));
    EXPECT_TRUE(app.log().has(Log::Error, "There is no scene Third"));
}

TEST_F(ContentFiles, NothingOfASceneIsLeft) {
    // One round through both scenes comes before the count, or things made on first use would look
    // like leftovers.
    app.load("Second"); // and whatever is made once
    app.load("First");
    app.load("Second");
    const int before = Object::count();
    app.load("First");
    // The widget is a parameter, which the coroutine keeps in its frame. The routine therefore
    // still names the widget when the scene goes, and that must keep neither of them alive.
    start(find<Widget>(), [](Ref<Widget> widget) -> Routine {
        while (widget) co_yield NextFrame();
    }(find<Widget>()));
    app.run(0.1f);
    EXPECT_GT(Object::count(), before);
    app.load("Second");
    EXPECT_EQ(Object::count(), before + 3); // the kept object with its transform and its counter
}

TEST_F(ContentFiles, ADamagedSceneStandsAsFarAsItCan) {
    app.load("Damaged");
    // The reference to b is set although other members of the same widget are faulty.
    EXPECT_EQ(app.find("a")->get<Widget>()->m_object, app.find("b"));
    const std::string file = "tests/engine/content/scenes/Damaged.scene.json: objects/";
    for (const char* reason : {"0/colour", "0/components/0/m_title", "0/components/0/m_part", "0/components/0/m_size",
                               "0/components/1/type", "1/base"}) {
        EXPECT_TRUE(app.log().has(Log::Error, file + reason)) << reason;
    }
    // Six faults give six messages: none is reported twice or causes another.
    EXPECT_EQ(app.log().texts(Log::Error).size(), 6);
}

TEST_F(ContentFiles, FilesAreWrittenWholeAndOnlyInTheirFolders) {
    const std::string folder = Folders::persistent(), file = folder + "/a.json";
    EXPECT_TRUE(Files::write(file, "one") && Files::write(file, "two"));
    EXPECT_EQ(Files::read(file), "two");
    // Nothing else may be left beside the file, such as a half-written copy.
    EXPECT_EQ(Files::list(folder), std::vector<std::string>{"a.json"});
    // Writing does not create a missing folder, and reading a folder gives nothing.
    EXPECT_FALSE(Files::write(folder + "/none/a", "x") || Files::read(folder + "/none") || Files::read(folder));

    EXPECT_EQ(Files::below(folder, "a-b_1.json"), folder + "/a-b_1.json");
    for (const char* name : {"", ".", "..", ".hidden", "a/b", "a\\b", "a b", "\xc3\xa4"}) {
        EXPECT_FALSE(Files::below(folder, name)) << name;
    }

    namespace fs = std::filesystem;
    fs::create_directories(folder + "/sub/deep");
    // Its path begins with the whole path of the folder, so comparing beginnings alone would take
    // it for something inside.
    fs::create_directories(folder + "-beside");
    // Removing sub meets this link, and has to remove the link without following it to the folder
    // beside.
    fs::create_directory_symlink(folder + "-beside", folder + "/sub/link");
    // In turn: no path, the folder itself, the same folder by a detour, its neighbour, and the
    // neighbour by a detour.
    for (const std::string& path :
         {std::string(), folder, folder + "/sub/..", folder + "-beside", folder + "/../persistent-beside"}) {
        EXPECT_FALSE(Files::removeFolder(path)) << path;
    }
    EXPECT_TRUE(Files::removeFolder(folder + "/sub"));
    EXPECT_TRUE(Files::exists(folder + "-beside") && !Files::exists(folder + "/sub"));
}
