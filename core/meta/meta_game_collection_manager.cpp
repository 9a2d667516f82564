/*
 * Ties the collection manager to its meta game; m_state has to be initialized before
 * m_masterConfig, which is read through it.
 */
#include "core/meta/meta_game_collection_manager.h"

#include "core/meta/meta_game.h"
#include "core/meta/meta_game_host.h"

namespace Core::GameShared {

MetaGameCollectionManager::MetaGameCollectionManager(MetaGame& metaGame)
    : m_metaGame(metaGame), m_state(metaGame.State()), m_masterConfig(m_state.MasterConfig()) {}

} // namespace Core::GameShared
