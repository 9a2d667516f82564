#pragma once

#include <cstdint>
#include <string>

namespace Core::GameShared {

class MetaGameLogger;
struct IMetaGameSyncedSaveData;
struct MasterConfiguration;

// What the game server does before it applies the operations of a request. The client never calls it.
class GameServerLogic {
public:
    // `serverTime` in milliseconds since 1970. True when the state has changed.
    static bool OnBeforeOperationsApplied(const MasterConfiguration& masterConfig, IMetaGameSyncedSaveData& saveData,
                                          MetaGameLogger& logger, const std::string& clientVersion, int64_t serverTime);
};

} // namespace Core::GameShared
