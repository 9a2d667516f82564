#pragma once

#include "base/describe.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <typeinfo>

namespace Core::GameShared {

class MetaGame;
struct GameEventState;
struct ItemBundle;

// Which events are wanted. A filter for a class of events also does for the classes that derive from it.
template<class Event> using EventFilter = std::function<bool(const Event&)>;

// A time-limited activity beside the saga: what was delivered about it, together with the player's part in it. Changes
// go through operations.
//
// The meta game owns its events; a caller that keeps an event must keep the meta game too.
class MetaGameEvent {
public:
    // What is delivered about an event.
    struct Event {
        std::string id;
        std::string type; // the `TYPE_STR` of its class

        virtual ~Event() = default;
        virtual bool Validate() const { return !id.empty(); }
        virtual std::string Serialize() const = 0; // as JSON
    };

    struct Reward {
        std::string type;
        int32_t amount = 0;
    };

    struct Filters {
        static EventFilter<MetaGameEvent> IsRunning(bool expected = true);
        static EventFilter<MetaGameEvent> IsJoined(bool expected = true);
        static EventFilter<MetaGameEvent> HasPendingReward(bool expected = true);
        static EventFilter<MetaGameEvent> EventId(std::string id);
        // Exactly that class. Look-ups by class also find those that derive from it.
        template<class T> static EventFilter<MetaGameEvent> EventType() {
            return [](const MetaGameEvent& event) { return typeid(event) == typeid(T); };
        }
        template<class T> static EventFilter<T> Generic(EventFilter<T> predicate) {
            return [predicate = std::move(predicate)](const T& event) { return !predicate || predicate(event); };
        }

        // Of no filters, All and None accept every event and Any accepts none.
        template<class T> static EventFilter<T> All(GenericList<EventFilter<T>> filters) {
            return [filters = std::move(filters)](const T& event) {
                for (const EventFilter<T>& filter : filters)
                    if (!filter(event)) return false;
                return true;
            };
        }
        template<class T> static EventFilter<T> Any(GenericList<EventFilter<T>> filters) {
            return [filters = std::move(filters)](const T& event) {
                for (const EventFilter<T>& filter : filters)
                    if (filter(event)) return true;
                return false;
            };
        }
        template<class T> static EventFilter<T> None(GenericList<EventFilter<T>> filters) {
            return [any = Any<T>(std::move(filters))](const T& event) { return !any(event); };
        }
    };

    explicit MetaGameEvent(MetaGame& metaGame) : m_metaGame(metaGame) {}
    virtual ~MetaGameEvent() = default;

    // None once the event is destroyed; the look-ups pass over it then.
    virtual const Event* Config() const = 0;
    // Takes only the record of the event's own class; anything else leaves it without.
    virtual void SetConfig(std::shared_ptr<const Event> config) = 0;
    virtual bool IsAlive() const { return Config() != nullptr; }
    virtual bool IsRunning() const = 0;
    virtual bool IsJoined() const { return State() != nullptr; }
    virtual void TryJoinEvent();
    virtual std::shared_ptr<ItemBundle> GetPendingReward() const;
    virtual void TryClaimReward(const std::string& bundleId);
    virtual void Destroy() { SetConfig(nullptr); }

    // These two need a configuration.
    const std::string& Id() const;
    const std::string& Type() const;
    std::shared_ptr<GameEventState> State() const;
    bool HasPendingReward() const { return GetPendingReward() != nullptr; }
    std::string Serialize() const; // empty without a configuration

protected:
    // The entry of the list that belongs to this event.
    std::shared_ptr<ItemBundle> FindReward(const GenericList<std::shared_ptr<ItemBundle>>& bundles) const;

    MetaGame& m_metaGame;
};
BOOST_DESCRIBE_STRUCT(MetaGameEvent::Event, (), (id, type))
BOOST_DESCRIBE_STRUCT(MetaGameEvent::Reward, (), (type, amount))

} // namespace Core::GameShared
