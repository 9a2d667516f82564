#pragma once

#include "base/date.h"
#include "client/common.h"
#include "client/data/player/engine_meta_game_logger.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/sync/server_request.h"
#include "core/meta/operations/meta_game_operation_manager.h"

#include <functional>
#include <memory>

namespace Dunmere {
struct MetaGameSyncedSaveData;
}

namespace Dunmere::Network::Data {
struct LoginResponse;
}

namespace Dunmere::Network::ClientOperations {

// Keeps the operations that the meta game has applied until the game server has accepted them. A flush sends them all,
// takes the server's state, and applies on top of it those that were made meanwhile. The queue is the list in the
// player's save record, so no save can hold the effect of an operation without the operation.
class ClientOperationManager : public Kesmar::SingletonBehaviour<ClientOperationManager, Kesmar::SingletonScopeGame>,
                               public Core::GameShared::MetaGameOperationManager::IOperationListener {
public:
    enum class SyncStatus : int { Success = 0, Pending = 1, Syncing = 2, Failure = 3 };
    enum class PlayerResponseStatus : int { None = 0, Success = 1, Failure = 2, PartialReject = 3, Invalid = 4 };
    // The optional ones fail without a word. The others tell the player of a broken connection, and try again.
    enum class RequestType : int { Optional = 0, Mandatory = 1, Wallet = 2, WalletOptional = 3 };
    BOOST_DESCRIBE_NESTED_ENUM(RequestType, Optional, Mandatory, Wallet, WalletOptional)

    using FlushCallback = std::function<void(ServerRequestStatus)>;

    // For meta games, which may outlive the instance: it tells the one that there is at the time.
    static IOperationListener& Listener();

    void Init();
    void Reset(); // the saved record stays
    void OperationApplied(const std::shared_ptr<Core::GameShared::MetaGameOperation>& operation) override;

    // One send runs at a time, and later flushes wait for it. They call back in a later frame, whatever came of it,
    // unless the session restarts.
    void Flush(std::function<void()> onComplete = {}); // an optional one
    Running Flush(FlushCallback onComplete, RequestType requestType);

    // A purchase may lie in the wallet. Flushes ask for it until one has been answered.
    void AddPendingWalletRequest() { ++m_pendingWalletRequests; }
    bool HasPendingWalletRequest() const { return m_pendingWalletRequests > 0; }

    int QueueSize() const; // 0 from a reset until the next `Init`
    float TimeSinceLastSync() const;
    SyncStatus LastSyncStatus() const { return m_lastSyncStatus; }
    SyncStatus CurrentSyncStatus() const { return m_currentSyncStatus; }
    PlayerResponseStatus LastPlayerResponse() const { return m_lastPlayerResponse; }

    // For developers: each operation is also applied to a copy of the state, which must then equal the player's.
    void SetCheatValidationEnabled(bool enabled);
    bool IsValidationCheatEnabled() const { return m_metaGameSaveValidationData != nullptr; }

private:
    using LoginResponse = Data::LoginResponse;
    struct Outcome;

    void appPaused(bool paused) override;
    void appFocused(bool focused) override;
    void FlushOnReturn();
    void ResetStatus();
    void ScheduleSave();
    void ValidateOperation(Core::GameShared::MetaGameOperation& operation);

    // client_operation_manager_send.cpp
    Task CoSend(FlushCallback onComplete, RequestType requestType);
    Running SendQueue(RequestType requestType, const std::shared_ptr<Outcome>& outcome);
    ServerRequestStatus CompleteSend(const Outcome& outcome);
    void Merge(const LoginResponse& answer);
    void Acknowledge(int lastOperationId);
    static void ApplyServerState(const LoginResponse& answer);
    void ReapplyOperations();
    void ReleaseDelayedSync() { m_isSyncDelayed = false; }

    bool m_isInitialized = false;
    bool m_shouldSave = false;
    bool m_isSending = false;
    bool m_isSyncDelayed = false; // by the developers' switch, until the world starts
    bool m_isReapplyingOperations = false;
    int m_sendingOperationIndex = -1; // the newest id when the running send began
    RequestType m_sendingRequestType = RequestType::Mandatory;
    SyncStatus m_lastSyncStatus = SyncStatus::Success;
    SyncStatus m_currentSyncStatus = SyncStatus::Pending;
    PlayerResponseStatus m_lastPlayerResponse = PlayerResponseStatus::None;
    double m_lastSuccessfulSyncTime = 0; // on the real clock
    int m_pendingWalletRequests = 0;
    Base::Date m_pausedTime;
    std::shared_ptr<MetaGameSyncedSaveData> m_metaGameSaveValidationData;
    EngineMetaGameLogger m_logger;

    BOOST_DESCRIBE_CLASS(ClientOperationManager, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere::Network::ClientOperations

namespace Dunmere {
using Network::ClientOperations::ClientOperationManager;
}
