/*
 * Gives the server one entry point ahead of a request's operations, logging the call before it
 * hands over to the daily login.
 */
#include "core/meta/game_server_logic.h"

#include "core/meta/events/daily_login.h"
#include "core/meta/meta_game_logger.h"

namespace Core::GameShared {

bool GameServerLogic::OnBeforeOperationsApplied(const MasterConfiguration& masterConfig,
                                                IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger,
                                                const std::string& clientVersion, int64_t serverTime) {
    logger.Log("GameServerLogic.OnBeforeOperationsApplied");
    // The daily login alone decides the result, so its answer is returned unchanged.
    return DailyLogin::OnBeforeOperationsApplied(masterConfig, saveData, logger, clientVersion, serverTime);
}

} // namespace Core::GameShared
