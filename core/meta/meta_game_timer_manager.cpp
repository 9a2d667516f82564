/*
 * Ties the timer manager to the host state and the logger of its meta game.
 */
#include "core/meta/meta_game_timer_manager.h"

#include "core/meta/meta_game.h"
#include "core/meta/meta_game_host.h"

namespace Core::GameShared {

MetaGameTimerManager::MetaGameTimerManager(MetaGame& metaGame)
    : m_state(metaGame.State()), m_logger(metaGame.Logger()) {}

} // namespace Core::GameShared
