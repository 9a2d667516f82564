/*
 * Sends the whole queue in one request at a time and folds the answer into the player's state. A
 * flush waits for the running send, starts its own request, and lets the transport fill in an
 * `Outcome`; only afterwards, and only if the same save is still loaded, is the answer merged.
 * Merging drops the operations the server has dealt with, takes its state and applies the
 * remaining ones on top. `m_sendingOperationIndex`, fixed when the request starts, separates what
 * was sent from what came later.
 */
#include "base/text.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/data/saves/meta_game_synced_save_data.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/online/sync/game_server.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/operations/meta_game_operation.h"
#include "core/wire/game_server.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace Dunmere::Network::ClientOperations {

static void LogSync(const std::string& text) { Engine::Log::info("[ClientOperationManager] " + text); }
// Look this up anew after a wait rather than keep the reference, as another save may have been
// loaded meanwhile.
static ClientOperationSaveData& SavedQueue() { return Player::Instance()->Data().clientOperations; }

// What has come of a send. The transport's callback only fills it in, so an answer after a reset touches nothing.
struct ClientOperationManager::Outcome {
    // Taken when the outcome is made, before the request starts, so it stands for the save whose
    // operations are sent. If no answer is ever noted, the status stays `Error`.
    std::function<bool()> isSameSave = GameServer::WatchLoadedSave();
    bool settlesWalletRequest = false;
    ServerRequestStatus status = ServerRequestStatus::Error;
    GameServer::Answer answer;
};

void ClientOperationManager::Flush(std::function<void()> onComplete) {
    const auto report = [onComplete = std::move(onComplete)](ServerRequestStatus status) {
        LogSync("Flush status: " + std::string(Base::enumName(status)));
        if (onComplete) onComplete();
    };
    Flush(report, RequestType::Optional);
}

Running ClientOperationManager::Flush(FlushCallback onComplete, RequestType requestType) {
    LogSync("Triggering flush");
    Init();
    // `CoSend` calls back without a test, so an empty callback is replaced here.
    if (!onComplete) onComplete = [](ServerRequestStatus) {};
    return Kesmar::RunCoroutine(object(), CoSend(std::move(onComplete), requestType));
}

Task ClientOperationManager::CoSend(FlushCallback onComplete, RequestType requestType) {
    // Must be read before the wait, while the running send is still the one this flush follows. If
    // that send empties the queue, this flush reports success without a request. An operation made
    // meanwhile sets the status to pending, and then it sends after all.
    const bool followsItsLike = m_isSending && m_sendingOperationIndex > 0 && m_sendingRequestType == requestType;
    // Keep the steps from here to `m_isSending = true` free of yields, or a second waiting flush
    // could start its own send in the gap.
    co_yield Co::WaitUntil([this] { return !m_isSending; });

    const auto player = Player::Instance();
    // The session may have restarted during the wait. The flush then ends without calling back.
    if (player->IsRestartingSession() || !player->HasData()) co_return;
    if (followsItsLike && m_currentSyncStatus == SyncStatus::Success && m_pendingWalletRequests == 0) {
        onComplete(ServerRequestStatus::Success); // that send has left nothing to do
        co_return;
    }

    const auto outcome = std::make_shared<Outcome>();
    const Running request = SendQueue(requestType, outcome);
    m_isSending = true;
    co_yield Co::Wait(request);

    // The answer is already in, but its merge is held until the world starts. `m_isSending` stays
    // set, so later flushes are held too.
    m_isSyncDelayed = BuildInfo::Get()->cheats && player->HasData() && player->Data().debug.delaySync;
    while (m_isSyncDelayed) co_yield nullptr;
    const ServerRequestStatus status = CompleteSend(*outcome);
    // Cleared before the callback, so a flush started from there sends anew instead of being
    // answered by the send that has just ended.
    m_isSending = false;
    onComplete(status);
}

Running ClientOperationManager::SendQueue(RequestType requestType, const std::shared_ptr<Outcome>& outcome) {
    const ClientOperationSaveData& queue = SavedQueue();
    m_currentSyncStatus = SyncStatus::Syncing;
    // With an empty queue and the index at 8 this gives 7, the last id handed out.
    m_sendingRequestType = requestType;
    // The counter may have been set forward since the newest was made.
    m_sendingOperationIndex = queue.operations.empty() ? queue.index - 1 : queue.operations.back()->id;
    LogSync("Sending OperationQueue to server, op index: " + Base::toText(m_sendingOperationIndex) + ", ops in queue:" +
            Base::toText(QueueSize()) + ", request type" + std::string(Base::enumName(requestType)));

    const bool isQuiet = requestType == RequestType::Optional || requestType == RequestType::WalletOptional;
    const bool isForWallet = requestType == RequestType::Wallet || requestType == RequestType::WalletOptional;
    const auto note = [outcome](ServerRequestStatus status, GameServer::Answer answer) {
        outcome->status = status;
        outcome->answer = std::move(answer);
    };
    const auto server = GameServer::Instance();
    // The login carries the queue itself. It doesn't ask for the wallet, so a pending wallet
    // request stays counted for a later flush.
    if (!GameServer::IsLoggedIn()) return server->Login(note, queue.operations, isQuiet);
    // A purchase that is counted while this is under way may have reached the wallet behind it.
    outcome->settlesWalletRequest = m_pendingWalletRequests > 0;
    // A pending purchase turns even an optional flush into a wallet request. A wallet request with
    // none pending settles nothing, so the count can't fall below zero.
    if (isForWallet || outcome->settlesWalletRequest) return server->Wallet(note, queue.operations, isQuiet);
    return server->ApplyOperations(note, queue.operations, isQuiet);
}

// `isMerged` is set last, so a merge that breaks off counts as a failure. An answer that couldn't
// be used gives `Error`, whatever status the transport reported. Without an answer the queue is
// untouched and goes out again with the next flush.
ServerRequestStatus ClientOperationManager::CompleteSend(const Outcome& outcome) {
    bool isMerged = false;
    if (outcome.answer && outcome.isSameSave()) {
        Engine::guarded([&] {
            Merge(*outcome.answer);
            isMerged = true;
        });
    }
    if (!isMerged) {
        m_lastSyncStatus = m_currentSyncStatus = SyncStatus::Failure;
        m_lastPlayerResponse = PlayerResponseStatus::Failure;
        return outcome.answer ? ServerRequestStatus::Error : outcome.status;
    }
    m_lastSyncStatus = SyncStatus::Success;
    // If 7 was the newest sent and 8 was made meanwhile, 8 is still queued and the status is
    // pending.
    m_currentSyncStatus = QueueSize() > 0 ? SyncStatus::Pending : SyncStatus::Success;
    if (outcome.settlesWalletRequest) --m_pendingWalletRequests;
    return ServerRequestStatus::Success;
}

// Merging an answer

namespace {

// Energy and unlimited periods are the device's: no answer takes away what a queued operation has added to them, so
// applying that operation again must not add it again.
class DeviceBoundGoods {
public:
    // May be called repeatedly: a later note replaces the values of the types it finds and keeps
    // those it doesn't. A timestamp of 0 is no period and is passed over.
    void Note(const Player::SyncedSaveData& state) {
        if (!state.Consumables) return;
        for (const auto& held : *state.Consumables) {
            if (held->timestamp > 0) m_periodEnds[held->type] = held->timestamp;
            if (held->type == ConsumableType::Energy) m_energy = {held->amountFree, held->amountPaid};
        }
    }

    // Changes only items the state holds and adds none. If 5 free energy were noted and a replay
    // made them 7, this puts back 5.
    void Restore(Player::SyncedSaveData& state) const {
        if (!state.Consumables) return;
        for (const auto& held : *state.Consumables) {
            if (const auto end = m_periodEnds.find(held->type); end != m_periodEnds.end())
                held->timestamp = end->second;
            if (held->type == ConsumableType::Energy) std::tie(held->amountFree, held->amountPaid) = m_energy;
        }
    }

private:
    std::map<std::string, std::int64_t> m_periodEnds;
    std::pair<std::int64_t, std::int64_t> m_energy; // free and paid
};

} // namespace

void ClientOperationManager::Merge(const LoginResponse& answer) {
    OfflineMetaGameState& state = Player::Instance()->State();
    // Has to come before the replay, which walks what is left in the queue; an accepted operation
    // still in it would be applied twice.
    Acknowledge(answer.lastOperationId);

    DeviceBoundGoods goods;
    goods.Note(state); // the server's inventory may lack an item that only a queued operation has brought
    ApplyServerState(answer);
    if (answer.state) { // else the player's state still holds what the queue has done
        goods.Note(state);
        ReapplyOperations();
        goods.Restore(state);
    }
    if (BuildInfo::Get()->cheats) {
        Engine::Log::info("State after operation re-apply:\n" + MetaGameSyncedSaveData(state).ToJson());
    }
    Signals::Fire<GameEvents::ConsumableUpdated>();
    m_isReapplyingOperations = false;

    // The shortened queue and the merged state go into the same save. The last signal comes when
    // both are in place.
    ScheduleSave();
    m_lastSuccessfulSyncTime = Engine::Time::real();
    Signals::Fire<GameEvents::StateUpdatedFromServer>();
}

// Say 7 was the newest sent and the queue holds 5 to 8. If the server answers 7, then 5 to 7 go
// and 8 stays. If it answers 6, all four go, and the server's state takes their place.
void ClientOperationManager::Acknowledge(int lastOperationId) {
    ClientOperationSaveData& queue = SavedQueue();
    const std::string sent = Base::toText(m_sendingOperationIndex);
    const auto isSent = [&](const auto& operation) { return operation->id <= m_sendingOperationIndex; };
    // Who has sent none may be told the last one of another device.
    if (lastOperationId == m_sendingOperationIndex || std::ranges::none_of(queue.operations, isSent)) {
        LogSync("Server accepted sent operations, removing up to index " + sent);
        m_lastPlayerResponse = PlayerResponseStatus::Success;
        std::erase_if(queue.operations, isSent);
    } else {
        LogSync("Server rejected part of sent operations - sent up to " + sent + ", server accepted up to " +
                Base::toText(lastOperationId));
        m_lastPlayerResponse = PlayerResponseStatus::PartialReject;
        queue.operations.clear(); // the newer ones build on what was rejected
    }
    // Keeps new ids above those the server knows: with the index at 8, an answer of 12 moves it to
    // 13. It is never moved back.
    if (lastOperationId > queue.index) queue.index = lastOperationId + 1;
}

// Each part of the answer is optional, and what is absent stays as it is on the device.
void ClientOperationManager::ApplyServerState(const LoginResponse& answer) {
    const auto player = Player::Instance();
    player->InitExistingPlayer();
    if (answer.playerProfile) player->SetProfile(*answer.playerProfile);
    if (answer.state) player->UpdateFromServerState(*answer.state);
    if (answer.singlePlayerEvents) player->UpdateSinglePlayerEvents(*answer.singlePlayerEvents);
}

// Runs in the order in which the operations were made, since later ones build on earlier ones.
// Each is guarded by itself, so one that fails doesn't keep the next from being applied, and it
// stays queued. The loop walks the live queue, so `Apply` must not append to it.
void ClientOperationManager::ReapplyOperations() {
    const auto player = Player::Instance();
    m_isReapplyingOperations = true;
    for (const auto& operation : SavedQueue().operations) {
        LogSync("Re-applying operation " + operation->type + ", id: " + Base::toText(operation->id));
        Engine::guarded([&] { operation->Apply({*player->MasterConfig(), player->State(), nullptr, m_logger}); });
    }
}

} // namespace Dunmere::Network::ClientOperations
