#pragma once

#include "base/describe.h"

#include <cstdint>
#include <string>

namespace Base {
class Record;
}

namespace Core::GameShared {

class MetaGameLogger;
struct IMetaGameSyncedSaveData;
struct MasterConfiguration;
struct OperationClass;

enum class OperationResult : int32_t { Unknown = 0, Success = 1, Failure = 2 };
BOOST_DESCRIBE_ENUM(OperationResult, Unknown, Success, Failure)

enum class OperationType : int32_t {
    None = 0,
    GameInit = 1,
    ProgressQuestSync = 2,
    InventoryDeposit = 3,
    InventoryWithdraw = 4,
    SagaLevel = 5,
    EndGameLevel = 6,
    SecretsLevel = 7,
    WinStreakProgress = 8,
    GameEventLevelStart = 9,
    GameEventStateCleanUp = 10,
    QuestStart = 11,
    QuestComplete = 12,
    ClaimSubTask = 13,
    ClaimBundle = 14,
    SoftIAPPurchase = 15,
    SetUserValue = 16,
    Version = 17,
    JoinEvent = 18,
    ClaimEventReward = 19,
    Cheat = 20,
    ClientVersion = 21,
    StartSession = 22,
    GiftBox = 23,
    ActivateConsumables = 24,
    ClaimSecretsQuestProgress = 25,
    CutsceneWatched = 26,
    StoryProgress = 27,
    CheatStoryProgress = 28,
    SeamLevel = 29,
    FtueEndReward = 30,
    SinglePlayer = 31,
    SinglePlayerJoin = 32,
    SinglePlayerClaim = 33,
    SinglePlayerEnd = 34,
    PlayerStateRequest = 35,
};
BOOST_DESCRIBE_ENUM(OperationType, None, GameInit, ProgressQuestSync, InventoryDeposit, InventoryWithdraw, SagaLevel,
                    EndGameLevel, SecretsLevel, WinStreakProgress, GameEventLevelStart, GameEventStateCleanUp,
                    QuestStart, QuestComplete, ClaimSubTask, ClaimBundle, SoftIAPPurchase, SetUserValue, Version,
                    JoinEvent, ClaimEventReward, Cheat, ClientVersion, StartSession, GiftBox, ActivateConsumables,
                    ClaimSecretsQuestProgress, CutsceneWatched, StoryProgress, CheatStoryProgress, SeamLevel,
                    FtueEndReward, SinglePlayer, SinglePlayerJoin, SinglePlayerClaim, SinglePlayerEnd,
                    PlayerStateRequest)

// What the game server notes while it applies operations. Times are those of the operations.
class IMetaGameOperationCallbacks {
public:
    virtual ~IMetaGameOperationCallbacks() = default;

    virtual void ReportEventProgress(const std::string& eventId, int32_t amount, int64_t timestamp) = 0;
    virtual void ReportEventRewarding(const std::string& eventId, int64_t score, int32_t rewardIndex,
                                      int64_t timestamp) = 0;
    virtual void ReportEventEnd(const std::string& eventId, int64_t timestamp) = 0;
    virtual void ReportBundleClaimed(const std::string& bundleId, int64_t timestamp) = 0;
};

// One change of the player's synced state: applied at once on the device, queued, and applied again by the server.
//
// Every class has a constructor without arguments, which readers fill, and one with arguments, which stamps the new
// operation with its type, its version and the time.
struct MetaGameOperation {
    static constexpr int32_t VERSION = 9;
    // Of the operations that the present version has no class for. Their rules are those of version 8.
    static constexpr int32_t LAST_QUEST_VERSION = 8;

    int32_t id = 0;              // place in the client's queue, which gives it
    std::string type;            // name of an OperationType
    std::string configSignature; // of the configuration that it was made under; given by the queue
    int32_t metaVersion = 0;     // of the rules that it was made under
    int64_t timestamp = 0;       // of its creation, in milliseconds since 1970

    MetaGameOperation() = default;
    explicit MetaGameOperation(OperationType operationType, int32_t version = VERSION);
    virtual ~MetaGameOperation() = default;

    // What an operation is applied to.
    struct Context {
        const MasterConfiguration& masterConfig;
        IMetaGameSyncedSaveData& saveData;
        IMetaGameOperationCallbacks* callbacks; // none on the client
        MetaGameLogger& logger;
    };

    // Reads nothing but the operation and the context, except for the clock where it extends an unlimited period, and
    // draws chance from the timestamp, so that every machine comes to the same state. What it puts into the state are
    // copies. A failed operation may have changed something already.
    virtual OperationResult Apply(const Context& context) = 0;

    // Throws for a type that has no class in that version.
    static const OperationClass& GetOperationClassType(OperationType type, int32_t metaVersion);

    // In JSON a text that was never set is null.
    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(MetaGameOperation, (), (id, type, configSignature, metaVersion, timestamp))

} // namespace Core::GameShared
