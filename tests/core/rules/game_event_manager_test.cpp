/*
 * Pins down the order in which the event manager calls its listeners when they fire, register,
 * unregister or cancel from inside a call. Listeners append to a string or raise a counter, so
 * each expectation spells out the exact sequence of calls. It also covers the type of a parameter
 * and subscriptions that outlive their manager.
 */
#include "core/board/runtime/debug_util.h"
#include "core/rules/game_event_manager.h"

#include <functional>
#include <gtest/gtest.h>
#include <string>

namespace Core::GameShared {
namespace {

using EventType = GameEventType;

// Turns a lambda into a listener. Tests register its address, so it has to stay in place while
// events are fired.
struct Listener final : GameEventManager::IEventListener {
    explicit Listener(std::function<void(const GameEventManager::Event&)> react) : react(std::move(react)) {}
    void OnEvent(const GameEventManager::Event& event) override { react(event); }
    std::function<void(const GameEventManager::Event&)> react;
};

TEST(GameEventManager, AFireInsideAFireEndsFirst) {
    GameEventManager bus;
    std::string calls;
    Listener first([&](const auto& event) {
        calls += "a";
        // The inner fire runs to its end before the outer one goes on to the second listener: "a",
        // then "a" and "won " from inside, then "b ".
        if (event.Type == EventType::MoveStarted) bus.FireWithParameter(EventType::LevelEnded, true);
    });
    Listener second([&](const auto& event) { calls += event.Type == EventType::LevelEnded ? "won " : "b "; });
    for (const EventType type : {EventType::MoveStarted, EventType::LevelEnded}) {
        bus.RegisterEventCallback(type, &first);
        bus.RegisterEventCallback(type, &first); // changes nothing
        bus.RegisterEventCallback(type, &second);
    }
    bus.Fire(EventType::MoveStarted);
    EXPECT_EQ(calls, "aawon b ");
}

TEST(GameEventManager, ARunningFireCallsWhoWasThereWhenItBegan) {
    GameEventManager bus;
    std::string calls;
    Listener newcomer([&](const auto&) { calls += "new "; });
    Listener leaving([&](const auto&) { calls += "leaving "; });
    Listener first([&](const auto&) {
        calls += "first ";
        // Changes made during a fire count from the next one. The leaving listener is still called
        // this time and the newcomer is not; the second fire reaches the newcomer alone.
        bus.UnregisterEventCallback(EventType::GridFilled, &first);
        bus.UnregisterEventCallback(EventType::GridFilled, &leaving);
        bus.RegisterEventCallback(EventType::GridFilled, &newcomer);
    });
    bus.RegisterEventCallback(EventType::GridFilled, &first);
    bus.RegisterEventCallback(EventType::GridFilled, &leaving);

    bus.Fire(EventType::GridFilled);
    EXPECT_EQ(calls, "first leaving ");
    calls.clear();
    bus.Fire(EventType::GridFilled);
    EXPECT_EQ(calls, "new ");
}

TEST(GameEventManager, ParametersAreOfTheKindTheyWereFiredWith) {
    GameEventManager bus;
    int32_t refills = 0;
    Listener listener([&](const auto& event) { refills = event.template Get<int32_t>(); });
    bus.RegisterEventCallback(EventType::MoveRefillPurchased, &listener);
    bus.FireWithParameter(EventType::MoveRefillPurchased, int32_t{3});
    EXPECT_EQ(refills, 3);
    // The listener asks for an int32_t but the event carries a bool, and the exception passes
    // through the fire to the caller.
    EXPECT_THROW(bus.FireWithParameter(EventType::MoveRefillPurchased, true), std::bad_variant_access);
    EXPECT_THROW(bus.Fire(EventType(41)), Exception);
}

TEST(GameEventManager, SubscriptionsEndWithWhicheverGoesFirst) {
    int32_t calls = 0;
    auto bus = std::make_unique<GameEventManager>();
    GameEventManager::Subscription own;
    GameEventManager::Subscription other;
    Listener listener([&](const auto&) {
        ++calls;
        // Unlike unregistering, cancelling works at once: the late listener is skipped in the same
        // fire, so calls stays 1 after both.
        own.Cancel(); // in the middle of the fire
        other.Cancel();
    });
    Listener late([&](const auto&) { ++calls; });
    own = bus->Subscribe(EventType::Update, &listener);
    other = bus->Subscribe(EventType::Update, &late);
    bus->Fire(EventType::Update);
    bus->Fire(EventType::Update);
    EXPECT_EQ(calls, 1);

    GameEventManager::Subscription survivor = bus->Subscribe(EventType::Update, &listener);
    // The manager goes first. Cancelling afterwards must do no harm, nor may the destructors of
    // the three subscriptions.
    bus.reset();
    survivor.Cancel();
}

} // namespace
} // namespace Core::GameShared
