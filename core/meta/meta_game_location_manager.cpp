/*
 * Ties the location manager to its meta game and to that game's host state and logger.
 */
#include "core/meta/meta_game_location_manager.h"

#include "core/meta/meta_game.h"
#include "core/meta/meta_game_host.h"

namespace Core::GameShared {

MetaGameLocationManager::MetaGameLocationManager(MetaGame& metaGame)
    : m_metaGame(metaGame), m_state(metaGame.State()), m_logger(metaGame.Logger()) {}

} // namespace Core::GameShared
