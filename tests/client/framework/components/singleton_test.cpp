/*
 * Checks how singletons are found, made, replaced and ended, for one that lives as long as the
 * game and one that lives as long as its scene. Instance finds or makes the object; loading a
 * scene, destroying the object or quitting then shows which of them remain. The manager counts its
 * shutdowns in a static, which the fixture sets back before each test.
 */
#include "client/framework/components/singleton_behaviour.h"
#include "client/type_table.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;

class Manager : public SingletonBehaviour<Manager, SingletonScopeGame> {
public:
    void OnAwake() override { EXPECT_EQ(Instance().get(), this); } // while it wakes, it counts already
    void OnShutdown() override { ++shutdowns; }
    static inline int shutdowns = 0;
    // The default of 1 differs from the 5 in the template, so the value tells whether the template
    // was used.
    int m_value = 1;
    BOOST_DESCRIBE_CLASS(Manager, (Behaviour), (m_value), (), ())
};

class Helper : public SingletonBehaviour<Helper, SingletonScopeScene> {
    BOOST_DESCRIBE_CLASS(Helper, (Behaviour), (), (), ())
};

static const Engine::Types testTypes = {Engine::type<Manager>(), Engine::type<Helper>()};

namespace {
struct Singletons : ::testing::Test {
    Engine::TestApp app{{.types = {&frameworkTypes, &testTypes}, .content = "tests/client/content"}};
    Singletons() { Manager::shutdowns = 0; }
};
} // namespace

TEST_F(Singletons, AreFoundOrMadeFromTheirTemplate) {
    EXPECT_FALSE(Manager::IsInstantiated());
    EXPECT_EQ(Manager::Instance()->m_value, 5);
    EXPECT_EQ(Manager::Instance()->name(), "Manager");
    EXPECT_TRUE(app.log().has(Engine::Log::Info, "Game scope singleton: Manager"));
    const auto helper = Helper::Instance();
    EXPECT_EQ(helper->name(), "Helper");
    // Changing the scene keeps the game's singleton and ends the scene's, which can then be made
    // anew.
    app.load("World");
    EXPECT_TRUE(Manager::IsInstantiated());
    EXPECT_FALSE(Helper::IsInstantiated());
    EXPECT_TRUE(Helper::Instance());
}

TEST_F(Singletons, EndForTheRunUnlessTheyAreReplaced) {
    const auto first = Manager::Instance();
    first->DestroySingleton();
    // Asking again before the frame ends already gives a new instance. The old one's end must
    // neither displace it nor count as a shutdown.
    const auto second = Manager::Instance();
    EXPECT_NE(first, second);
    app.step();
    EXPECT_EQ(Manager::Instance(), second);
    EXPECT_EQ(Manager::shutdowns, 0);

    Engine::destroyNow(second->object());
    // Destroying the current object without DestroySingleton is final: Instance stays null and
    // PreWarm reports a failure.
    EXPECT_FALSE(Manager::Instance());
    EXPECT_EQ(Manager::shutdowns, 1);
    Manager::PreWarm();
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "PreWarm failed: Manager"));
    EXPECT_TRUE(app.log().has(Engine::Log::Info, "Singleton destroyed: Manager"));
}

TEST_F(Singletons, MustNotStandTwiceInTheScenes) {
    Engine::make("a")->add<Helper>();
    Engine::make("b")->add<Helper>();
    EXPECT_THROW(Helper::Instance(), std::logic_error);
}

TEST_F(Singletons, ShutDownTwiceWhenTheAppQuits) {
    Manager::Instance();
    app.quit();
    // OnShutdown runs twice for the one instance, so what it does must bear repetition.
    EXPECT_EQ(Manager::shutdowns, 2);
}

TEST_F(Singletons, TheSpawnerBringsEachOnceAndEnds) {
    // In the second round the manager of the first is still alive, and the spawner must not add
    // another beside it.
    for (int round = 0; round < 2; ++round) {
        app.load("Splash");
        app.step();
        EXPECT_EQ(Engine::findAll<Manager>().size(), 1);
        EXPECT_TRUE(Engine::find("Manager") && Engine::find("Helper"));
        EXPECT_FALSE(Engine::find("Pc") || Engine::find("Spawner"));
        app.load("World");
        EXPECT_EQ(Manager::Instance()->m_value, 5);
    }
}
