/*
 * Checks that a landing loop, once its connector calls back, runs the sequences of its listed
 * items in turn and goes no further than a blocking one. The fake items append to one shared
 * string when they are initialised and when their sequence ends, so the order can be read as text.
 * The fake connector keeps the callback that the loop registers, and the test calls it by hand.
 */
#include "client/common.h"
#include "client/framework/components/landing_loop.h"
#include "client/support/set_field.h"
#include "client/type_table.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Engine::make;
using Engine::Ref;

namespace {
struct LandingLoops : testing::Test {
    Engine::TestApp app{{.types = clientTypes}};
};
} // namespace

namespace {

struct Offer : Engine::Component, ILandingItem {
    static inline std::string shown;
    bool hasNews = true, isLast = false;

    void Init() override { shown += "init "; }
    bool RequireSequence() const override { return hasNews; }
    Engine::Routine LandingSequence() override {
        co_yield Engine::Seconds(0.1);
        shown += name();
    }
    bool IsBlocking() const override { return isLast; }
    BOOST_DESCRIBE_CLASS(Offer, (Engine::Component), (), (), ())
};

struct Connector : LandingLoopConnectionBase {
    Callback callback;
    // Holds a single callback: a second Register would replace the first, and Unregister clears it
    // only when given the same one.
    void Register(Callback wanted) override { callback = wanted; }
    void Unregister(Callback wanted) override {
        if (callback == wanted) callback = {};
    }
    BOOST_DESCRIBE_CLASS(Connector, (LandingLoopConnectionBase), (), (), ())
};

} // namespace

TEST_F(LandingLoops, LandingItemsComeOneAfterAnother) {
    Offer::shown.clear();
    const auto a = make("a")->add<Offer>(), b = make("b")->add<Offer>(), c = make("c")->add<Offer>();
    const auto connector = make("Connector")->add<Connector>();
    const auto loop = make("Loop")->add<LandingLoop>();
    setField(loop, "m_connector", Ref<LandingLoopConnectionBase>(connector));
    // A null entry and an object without an item stand between the real ones; neither may keep the
    // loop from reaching what follows.
    setField(loop, "m_landingList", std::vector<Ref<Engine::Object>>{a, nullptr, b->object(), make("Lamp"), c});
    b->isLast = true;
    app.step();
    const auto land = [&] {
        Offer::shown.clear();
        connector->callback();
        // Half a second leaves room for several sequences of 0.1 seconds.
        app.run(0.5f);
        return Offer::shown;
    };
    EXPECT_EQ(Offer::shown, "init init init ");
    EXPECT_EQ(land(), "ab");
    // A b without news is passed over and cannot block, so c gets its turn: "ac" instead of "ab".
    b->hasNews = false;
    EXPECT_EQ(land(), "ac");
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "[LandingLoop] Lamp SceneObject is not ILandingItem"));
    Engine::destroyNow(loop->object());
    EXPECT_FALSE(connector->callback);
}
