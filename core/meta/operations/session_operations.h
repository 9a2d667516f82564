#pragma once

#include "core/meta/operations/meta_game_operation.h"

#include <cstdint>
#include <map>
#include <string>
#include <utility>

namespace Core::GameShared {

// Gives a new player what the economy lets them begin with.
struct GameInitOperation : MetaGameOperation {
    std::string clientVersion;

    GameInitOperation() = default;
    explicit GameInitOperation(std::string version)
        : MetaGameOperation(OperationType::GameInit), clientVersion(std::move(version)) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(GameInitOperation, (MetaGameOperation), (clientVersion))

// Brings the state to the operation's own version.
struct UpdateVersionOperation : MetaGameOperation {
    UpdateVersionOperation() : MetaGameOperation(OperationType::Version) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(UpdateVersionOperation, (MetaGameOperation), ())

// Notes a newer client, which may be rewarded.
struct UpdateClientVersionOperation : MetaGameOperation {
    std::string clientVersion;

    UpdateClientVersionOperation() = default;
    explicit UpdateClientVersionOperation(std::string version)
        : MetaGameOperation(OperationType::ClientVersion), clientVersion(std::move(version)) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(UpdateClientVersionOperation, (MetaGameOperation), (clientVersion))

// Tidies the state when a session begins.
struct StartSessionOperation : MetaGameOperation {
    int32_t maxSecret = 0; // the last secret report that the running event opens

    StartSessionOperation() = default;
    explicit StartSessionOperation(int32_t maxSecretReport)
        : MetaGameOperation(OperationType::StartSession), maxSecret(maxSecretReport) {}
    OperationResult Apply(const Context& context) override;

    // Releases the key quest that holds the player back once the event opens further secret reports. True when there
    // is one to release; a dry run leaves it.
    static bool CleanUpSecretsEventQuests(int32_t metaVersion, const MasterConfiguration& masterConfig,
                                          IMetaGameSyncedSaveData& saveData, int32_t maxSecret, MetaGameLogger& logger,
                                          bool dryRun);
    static bool CleanUpEventQuests(int32_t metaVersion, const MasterConfiguration& masterConfig,
                                   IMetaGameSyncedSaveData& saveData, int32_t maxSecret, MetaGameLogger& logger,
                                   bool dryRun) {
        return CleanUpSecretsEventQuests(metaVersion, masterConfig, saveData, maxSecret, logger, dryRun);
    }
};
BOOST_DESCRIBE_STRUCT(StartSessionOperation, (MetaGameOperation), (maxSecret))

// Stores texts of the client under their keys.
struct SetUserValueOperation : MetaGameOperation {
    std::map<std::string, std::string> data;

    SetUserValueOperation() = default;
    SetUserValueOperation(const std::string& key, const std::string& value)
        : MetaGameOperation(OperationType::SetUserValue), data{{key, value}} {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(SetUserValueOperation, (MetaGameOperation), (data))

// Changes nothing. The server answers every request with the player's state, and this one makes a request.
struct PlayerStateRequestOperation : MetaGameOperation {
    PlayerStateRequestOperation() : MetaGameOperation(OperationType::PlayerStateRequest) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(PlayerStateRequestOperation, (MetaGameOperation), ())

} // namespace Core::GameShared
