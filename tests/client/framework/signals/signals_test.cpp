/*
 * Registers listeners on typed signals, fires them and reads who was called, and in what order,
 * from the shared string told. The fixture empties told before a test, and fire() hands back its
 * text and empties it, so each expectation sees one firing alone. Listeners come either from a
 * component's method or from plain(), which notes a text and then runs an optional action.
 */
#include "client/framework/signals/cutscene_events.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/signals/notification_events.h"
#include "client/framework/signals/tutorial_events.h"
#include "client/framework/signals/world_scene_events.h"
#include "client/framework/tasks/coroutine.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using Dunmere::GameEvents::Ingame::MovesUpdated;
using Kesmar::Signals;

namespace {

std::string told;

class Listener : public Kesmar::Behaviour {
public:
    void Tell(int moves) { told += name() + std::to_string(moves); }
};

MovesUpdated::Listener plain(const char* text, std::function<void()> action = {}) {
    return [=](int) {
        told += text;
        if (action) action();
    };
}

struct SignalBus : ::testing::Test {
    Engine::TestApp app;
    SignalBus() { told.clear(); }
    // The moves reach the listeners as the signal's argument; whatever they wrote is taken out of
    // told in the same breath.
    static std::string fire(int moves = 1) {
        Signals::Fire<MovesUpdated>(moves);
        return std::exchange(told, "");
    }
};

} // namespace

TEST_F(SignalBus, CallsEachListenerOnceInOrder) {
    const auto a = Engine::make("a")->add<Listener>(), b = Engine::make("b")->add<Listener>();
    const auto listener = [](const auto& object) { return MovesUpdated::Listener::of<&Listener::Tell>(object); };
    Signals::Register<MovesUpdated>(listener(b));
    Signals::Register<MovesUpdated>(listener(a));
    // A second registration of b adds nothing: 7 gives "b7a7", not "b7a7b7". The listener is built
    // anew each time, so it is matched by its object and method.
    Signals::Register<MovesUpdated>(listener(b));
    EXPECT_EQ(fire(7), "b7a7");
    Signals::Unregister<MovesUpdated>(listener(b));
    EXPECT_EQ(fire(7), "a7");
    // The bus has to pass over a listener whose object is gone, even if nobody unregistered it.
    Engine::destroyNow(a->object()); // without leaving
    EXPECT_EQ(fire(7), "");
    EXPECT_THROW(Signals::Register<MovesUpdated>({}), std::invalid_argument);
    EXPECT_TRUE(app.log().has(Engine::Log::Info, "[EventManager] Dunmere.GameEvents.Ingame.MovesUpdated"));
}

TEST_F(SignalBus, KeepsToThoseWhoListenedWhenItBegan) {
    // Static, so that the action can name self without capturing it, before self has its value.
    // Both are emptied at the end because they outlive the test.
    static MovesUpdated::Listener self, later = plain("L");
    self = plain("S", [] {
        Signals::Unregister<MovesUpdated>(self);
        Signals::Unregister<MovesUpdated>(later);
        Signals::Register<MovesUpdated>(plain("N"));
    });
    Signals::Register<MovesUpdated>(self);
    Signals::Register<MovesUpdated>(later);
    // S removes itself and L and adds N during the firing, yet L is still called and N has to wait
    // for the next one.
    EXPECT_EQ(fire(), "SL");
    EXPECT_EQ(fire(), "N");
    self = later = {};
}

TEST_F(SignalBus, MayBeFiredFromAListenerAndSurvivesItsFailure) {
    // The flag stops the recursion after one level. The outer a fires again, the inner round
    // writes "abc", then come "|" and the outer "bc": "aabc|bc". b throws once in each round,
    // hence two logged exceptions.
    Signals::Register<MovesUpdated>(plain("a", [isInside = std::make_shared<bool>()] {
        if (std::exchange(*isInside, true)) return;
        Signals::Fire<MovesUpdated>(2);
        told += "|";
    }));
    Signals::Register<MovesUpdated>(plain("b", [] { throw std::runtime_error("broken"); }));
    Signals::Register<MovesUpdated>(plain("c"));
    EXPECT_EQ(fire(), "aabc|bc");
    EXPECT_EQ(app.log().texts(Engine::Log::Exception).size(), 2);
}

TEST_F(SignalBus, ListenersCanAddToWhatItCarries) {
    using Dunmere::GameEvents::Ingame::TransitionIn;
    // The list is taken by reference, so the sender finds the added entry, even a null one, after
    // firing.
    Signals::Register<TransitionIn>([](Engine::Ref<Dunmere::GridView>, auto& tasks) { tasks.push_back(nullptr); });
    Dunmere::GameEvents::Ingame::Tasks tasks;
    Signals::Fire<TransitionIn>(nullptr, tasks);
    EXPECT_EQ(tasks.size(), 1);
}
