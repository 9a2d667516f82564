/*
 * Decides whether a location is open, from its unlock level and a set of locations opened by hand.
 * Unlocking checks the conditions, records the id in that set and then reports the change to the
 * host.
 */
#include "core/meta/managers/meta_game_location_manager.h"

#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/meta_game_logger.h"

namespace Core::GameShared {

MetaGameLocationManager::MetaGameLocationManager(MetaGame& metaGame)
    : m_metaGame(metaGame), m_state(metaGame.State()), m_logger(metaGame.Logger()) {}

const Location* MetaGameLocationManager::FindLocation(const std::string& locationId) const {
    return m_state.MasterConfig()->progressionConfig.FindLocation(locationId);
}

bool MetaGameLocationManager::IsLocationUnlocked(const std::string& locationId) const {
    const Location* location = FindLocation(locationId);
    // With an unlock level of 10 the location opens by itself at level 11; at level 10 it needs an
    // entry in the set. An unlock level of 0 or less is open from the start.
    if (location && (location->unlockLevel <= 0 || location->unlockLevel < m_metaGame.CurrentLevelNumber()))
        return true;
    return m_state.UnlockedLocations.contains(locationId);
}

void MetaGameLocationManager::UnlockLocation(const std::string& locationId) {
    const Location* location = FindLocation(locationId);
    if (!location) throw Exception("Missing location: " + locationId);
    // Such a location is open anyway, so nothing is recorded and repeated calls do not throw.
    if (location->unlockLevel <= 0) return;
    if (m_state.UnlockedLocations.contains(locationId)) throw Exception("Location already unlocked: " + locationId);
    if (m_metaGame.CurrentLevelNumber() < location->unlockLevel)
        throw Exception("Level progress too low to unlock location: " + locationId);
    m_state.UnlockedLocations.insert(locationId);
    m_logger.Log("Location unlocked: " + locationId);
    // Reported last, when the set already holds the new location.
    m_state.LocationsUpdated();
}

} // namespace Core::GameShared
