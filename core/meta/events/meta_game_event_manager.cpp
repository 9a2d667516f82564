/*
 * Turns a delivery into the list of live event objects that the look-ups search. Setup picks the
 * clock, then has AddEvents validate the records of one kind after another, reuse or make their
 * objects, and hand them clock and configuration. The finished list replaces the old one, and the
 * first delivery that is not cached also starts a clean-up of saved event states.
 */
#include "core/meta/events/meta_game_event_manager.h"

#include "core/board/runtime/portable_compatibility.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/operations/event_operations.h"

namespace Core::GameShared {

template<class T, class... Arguments>
void MetaGameEventManager::AddEvents(Events& events, const GenericList<typename T::Data>& delivered,
                                     const char* invalid, const TimeProvider& serverTime,
                                     const Arguments&... arguments) const {
    for (const typename T::Data& data : delivered) {
        // A bad record is logged and passed over, so the rest of the delivery still arrives.
        if (!data.Validate()) {
            DebugUtil::Error(invalid);
            continue;
        }
        // This searches the previous list, not the one being filled. A reused object keeps its own
        // fields, such as a forced level threshold.
        auto event = GetEvent<T>(data.id);
        if (!event) event = std::make_shared<T>(m_metaGame, arguments...);
        event->SetServerTime(serverTime);
        event->SetConfig(std::make_shared<const typename T::Data>(data));
        events.Add(event);
    }
}

void MetaGameEventManager::Setup(const Configuration* configuration, bool isCached) {
    Events events;
    if (configuration) {
        const auto& [playerTag, deliveryTime, endGameEvents, secretsEvents, winStreakEvents] = *configuration;
        // The time inside a cached delivery is not used; the device's time plus the saved offset
        // takes its place.
        const TimeProvider serverTime(isCached ? Base::now() + m_metaGame.State().ServerTimeOffset()
                                               : PortableCompatibility::DateTimeFromTimeStamp(deliveryTime));
        AddEvents<EndGameEvent>(events, endGameEvents, "Invalid end game event data!", serverTime, playerTag);
        if (m_metaGame.State().MasterConfig()->clientConfig.secretsEnabled)
            AddEvents<SecretsEvent>(events, secretsEvents, "Invalid secrets event data!", serverTime, playerTag);
        AddEvents<WinStreakEvent>(events, winStreakEvents, "Invalid win streak event data!", serverTime);
    }
    // Swapped in only now because GetEvent needs the old list until the last record is handled.
    m_metaGameEvents = std::move(events);

    // Cached set-ups leave the flag alone, so the clean-up waits for a delivery that is not cached
    // and then runs once for this manager.
    if (isCached || !m_shouldExecuteStateCleanUp) return;
    m_shouldExecuteStateCleanUp = false;
    GenericList<std::string> ids;
    for (const auto& event : m_metaGameEvents) ids.Add(event->Id());
    m_metaGame.OperationManager().Apply<GameEventStateCleanUpOperation>(WinStreakEvent::TYPE_STR, ids);
}

} // namespace Core::GameShared
