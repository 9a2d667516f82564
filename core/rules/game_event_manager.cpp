/*
 * Keeps a list of listeners for each event type and calls them one after another on the stack of
 * whoever fires. The lists are copied on write: a fire shares ownership of the list it walks, and
 * Changeable makes a new one when it sees a second owner. Outside listeners stand in these lists
 * as relays, which fall silent when their subscription ends. The copying relies on use_count, so
 * one bus belongs to one thread.
 */
#include "core/rules/game_event_manager.h"

#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/enum_text.h"

#include <algorithm>

namespace Core::GameShared {

// Stands on the bus for an outside listener. The bus keeps it to its end, so that a running fire always finds it.
struct GameEventManager::Subscription::Relay final : IEventListener {
    void OnEvent(const Event& event) override {
        // A fire that began before Cancel still reaches this relay, when the outside listener may
        // already be destroyed.
        if (listener) listener->OnEvent(event);
    }

    GameEventManager* bus = nullptr; // none once the bus is gone
    EventType type{};
    IEventListener* listener = nullptr; // none once it has left
};

GameEventManager::Subscription& GameEventManager::Subscription::operator=(Subscription&& other) {
    if (this != &other) {
        // The bus shares ownership of the old relay, so overwriting m_relay alone would leave its
        // listener registered.
        Cancel();
        m_relay = std::move(other.m_relay);
    }
    return *this;
}

void GameEventManager::Subscription::Cancel() {
    if (!m_relay) return;
    // Silences a fire already under way, which walks the old list; unregistering affects later
    // fires.
    m_relay->listener = nullptr;
    if (m_relay->bus) m_relay->bus->UnregisterEventCallback(m_relay->type, m_relay.get());
    m_relay.reset();
}

GameEventManager::Subscription GameEventManager::Subscribe(EventType type, IEventListener* listener) {
    auto relay = std::make_shared<Subscription::Relay>();
    relay->bus = this;
    relay->type = type;
    relay->listener = listener;
    // Each call has its own relay, so a listener subscribed twice is called twice.
    RegisterEventCallback(type, relay.get());
    m_relays.push_back(relay);
    return Subscription(std::move(relay));
}

GameEventManager::~GameEventManager() {
    // Subscriptions may outlive the bus, and their Cancel must not call into it then.
    for (const auto& relay : m_relays) relay->bus = nullptr;
}

std::shared_ptr<GameEventManager::Listeners>& GameEventManager::ListenersOf(EventType type) {
    const auto number = static_cast<size_t>(type);
    // A negative value becomes a huge size_t and fails here too; with 41 lists, 40 is the last
    // number accepted.
    if (number >= m_listeners.size()) throw Exception("Missing game event listener list for: " + EnumText(type));
    return m_listeners[number];
}

GameEventManager::Listeners& GameEventManager::Changeable(EventType type) {
    std::shared_ptr<Listeners>& listeners = ListenersOf(type);
    if (!listeners) listeners = std::make_shared<Listeners>();
    // The array is one owner, a running fire the second. Further changes during that fire find the
    // new list unshared and edit it in place.
    if (listeners.use_count() > 1) listeners = std::make_shared<Listeners>(*listeners);
    return *listeners;
}

void GameEventManager::RegisterEventCallback(EventType type, IEventListener* listener) {
    Listeners& listeners = Changeable(type);
    if (std::find(listeners.begin(), listeners.end(), listener) != listeners.end()) {
        DebugUtil::Print("Trying to add same listener twice for event:" + EnumText(type));
        return;
    }
    listeners.push_back(listener);
}

void GameEventManager::UnregisterEventCallback(EventType type, IEventListener* listener) {
    Listeners& listeners = Changeable(type);
    const auto place = std::find(listeners.begin(), listeners.end(), listener);
    // An unknown listener is ignored; erase keeps the order of the rest.
    if (place != listeners.end()) listeners.erase(place);
}

void GameEventManager::FireWithParameter(EventType type, Parameter parameter) {
    const std::shared_ptr<Listeners>& current = ListenersOf(type);
    if (!current || current->empty()) return;
    // Held, so that a change meanwhile makes a new list and leaves this one as it is.
    const std::shared_ptr<const Listeners> listeners = current;
    const Event event = {type, parameter};
    for (IEventListener* listener : *listeners) listener->OnEvent(event);
}

void GameEventManager::Dispose() {
    for (size_t i = 0; i < m_listeners.size(); ++i) {
        if (!m_listeners[i] || m_listeners[i]->empty()) continue;
        DebugUtil::Print("WARNING: Unregistered event listeners for event type '" +
                         EnumText(static_cast<EventType>(i)) + "'. count: " + std::to_string(m_listeners[i]->size()));
    }
}

} // namespace Core::GameShared
