#pragma once

#include "core/meta/meta_game_state.h"
#include "core/meta/state/local_save_data.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

// The one object that a meta game runs on: the services of its host and both parts of the player's state.
class MetaGameHost : public IMetaGameState, public IMetaGameSyncedSaveData, public IMetaGameSaveData {};
BOOST_DESCRIBE_STRUCT(MetaGameHost, (IMetaGameSyncedSaveData, IMetaGameSaveData), ())

// Creates what is missing and leaves the rest alone. Every host's `Init` calls it.
void InitSaveData(IMetaGameSyncedSaveData& synced, IMetaGameSaveData& local);

} // namespace Core::GameShared
