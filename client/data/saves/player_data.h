#pragma once

#include "base/date.h"
#include "base/describe.h"
#include "client/data/saves/local_data.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Core::GameShared {
struct MetaGameOperation;
}

namespace Highfold::Events {
class SinglePlayerEvent;
}

namespace Dunmere::Network::Data {

// The player's profile.
struct Player {
    std::int64_t id = 0;
    std::string tag;
    std::string name;
    std::string avatar; // a number
    std::int32_t level = 0;
    std::int64_t livesTimestamp = 0;
};
BOOST_DESCRIBE_STRUCT(Player, (), (id, tag, name, avatar, level, livesTimestamp))

// What the game server has said of the player. That it is there tells that the player has been initialised.
struct SaveData {
    std::int64_t time = 0;
    std::string sharedCodeRevision;
    Player player;
    std::string config, configHash, sessionToken;

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(SaveData, (), (time, sharedCodeRevision, player, config, configHash, sessionToken))

} // namespace Dunmere::Network::Data

namespace Dunmere::Network::ClientOperations {

// The operations that the game server has not yet accepted.
struct ClientOperationSaveData {
    // The oldest first. One that cannot be read from a save is logged and left out.
    struct Operations : std::vector<std::shared_ptr<Core::GameShared::MetaGameOperation>> {};

    Operations operations;
    std::int32_t index = 0; // the id of the next one
};
BOOST_DESCRIBE_STRUCT(ClientOperationSaveData, (), (operations, index))

} // namespace Dunmere::Network::ClientOperations

namespace Dunmere {

class OfflineMetaGameState;

// The developers' switches.
struct DebugData {
    bool debugAnalytics = false;
    bool disableCaching = false;
    bool shortSessionRestartTimers = false;
    bool useMarketingAvatars = false;
    bool showCheats = true;
    bool disableLevelDownloads = false;
    bool disableChapterDownloads = false;
    bool disableDialogueDownloads = false;
    bool disableAllAssetDownloads = false;
    bool delaySync = false;
};
BOOST_DESCRIBE_STRUCT(DebugData, (),
                      (debugAnalytics, disableCaching, shortSessionRestartTimers, useMarketingAvatars, showCheats,
                       disableLevelDownloads, disableChapterDownloads, disableDialogueDownloads,
                       disableAllAssetDownloads, delaySync))

// What is known of the player until the next load, and never saved.
struct RuntimeData {
    std::set<std::int32_t> questIntrosShown;
    bool cheatCorruptSaveFile = false;
    bool cheatHideInLevelTutorials = false;
};

// All that the device remembers of one player: the content of a save file.
struct PlayerData {
    std::int64_t socialId = 0;
    std::string customerId;
    std::string facebookUserId, facebookAccessToken, facebookFirstName, facebookName;
    std::string appleIdentityToken;
    std::string googleIdentityToken;
    std::string version; // of the build that saved it
    Base::Date saveTime;
    DebugData debug;
    LocalData localData;
    std::optional<Network::Data::SaveData> player;
    std::shared_ptr<OfflineMetaGameState> metaGameState; // never none in the loaded record
    Network::ClientOperations::ClientOperationSaveData clientOperations;
    std::vector<std::shared_ptr<Highfold::Events::SinglePlayerEvent>> singlePlayerEvents;
    RuntimeData runtime;
};
BOOST_DESCRIBE_STRUCT(PlayerData, (),
                      (socialId, customerId, facebookUserId, facebookAccessToken, facebookFirstName, facebookName,
                       appleIdentityToken, googleIdentityToken, version, saveTime, debug, localData, player,
                       metaGameState, clientOperations, singlePlayerEvents))

} // namespace Dunmere

extern template const Base::Record& Base::recordOf<Dunmere::PlayerData>();
