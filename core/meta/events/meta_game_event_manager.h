#pragma once

#include "base/describe.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/events/end_game_event.h"
#include "core/meta/events/meta_game_event.h"
#include "core/meta/events/secrets_event.h"
#include "core/meta/events/win_streak_event.h"

#include <cstdint>
#include <memory>
#include <string>

namespace Core::GameShared {

// Makes the events of a delivery, and finds them.
class MetaGameEventManager {
public:
    // One delivery.
    struct Configuration {
        std::string playerTag;  // in leaderboards
        int64_t serverTime = 0; // in milliseconds since 1970
        GenericList<EndGameEvent::Data> endGameEvents;
        GenericList<SecretsEvent::Data> secretsEvents;
        GenericList<WinStreakEvent::Data> winStreakEvents;
    };

    explicit MetaGameEventManager(MetaGame& metaGame) : m_metaGame(metaGame) {}

    // Events that are delivered again stay the same objects. Without a configuration there are none.
    void Setup(const Configuration* configuration, bool isCached);

    // The first live event of the class, or of one that derives from it, that the filter accepts.
    template<class T> std::shared_ptr<T> GetEvent(const EventFilter<T>& filter = {}) const {
        for (const std::shared_ptr<MetaGameEvent>& event : m_metaGameEvents)
            if (auto found = Accept(event, filter)) return found;
        return nullptr;
    }
    template<class T> std::shared_ptr<T> GetEvent(const std::string& id) const {
        return GetEvent<T>([&id](const T& event) { return event.Id() == id; });
    }
    template<class T> GenericList<std::shared_ptr<T>> GetEvents(const EventFilter<T>& filter = {}) const {
        GenericList<std::shared_ptr<T>> events;
        for (const std::shared_ptr<MetaGameEvent>& event : m_metaGameEvents)
            if (auto found = Accept(event, filter)) events.Add(std::move(found));
        return events;
    }

private:
    using Events = GenericList<std::shared_ptr<MetaGameEvent>>;

    template<class T, class... Arguments> void AddEvents(Events& events, const GenericList<typename T::Data>& delivered,
                                                         const char* invalid, const TimeProvider& serverTime,
                                                         const Arguments&... arguments) const;

    template<class T>
    static std::shared_ptr<T> Accept(const std::shared_ptr<MetaGameEvent>& event, const EventFilter<T>& filter) {
        auto cast = event->IsAlive() ? std::dynamic_pointer_cast<T>(event) : nullptr;
        return cast && (!filter || filter(*cast)) ? cast : nullptr;
    }

    MetaGame& m_metaGame;
    Events m_metaGameEvents;
    bool m_shouldExecuteStateCleanUp = true;
};
BOOST_DESCRIBE_STRUCT(MetaGameEventManager::Configuration, (),
                      (playerTag, serverTime, endGameEvents, secretsEvents, winStreakEvents))

} // namespace Core::GameShared
