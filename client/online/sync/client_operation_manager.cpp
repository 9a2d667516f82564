/*
 * Takes in each operation the meta game has applied, gives it the next id, appends it to the queue
 * in the player's save record and schedules a save. Several operations in one frame share that
 * save. Every new operation sets the sync status to pending, which a later return to the app reads
 * to decide whether a flush is owed. `Init` may be called at any time and works once until the
 * next `Reset`.
 */
#include "client/online/sync/client_operation_manager.h"

#include "base/clock.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/data/saves/meta_game_synced_save_data.h"
#include "client/devtools/cheats/debug_popup.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/world_scene_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/online/sync/game_server.h"
#include "client/scenes/scene_manager.h"
#include "client/world/world_scene.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/operations/meta_game_operation.h"

namespace Dunmere::Network::ClientOperations {

using Core::GameShared::MetaGameOperation;
using GameEvents::WorldScene::WorldSceneOnStart;

static constexpr Base::TimeSpan LongestPauseWithoutFlush = 5 * Base::Second;

// The instance is looked up on each call, so a meta game may keep this reference after the manager
// is gone. An operation that arrives then isn't queued.
ClientOperationManager::IOperationListener& ClientOperationManager::Listener() {
    static struct : IOperationListener {
        void OperationApplied(const std::shared_ptr<MetaGameOperation>& operation) override {
            if (const auto queue = Instance()) queue->OperationApplied(operation);
        }
    } listener;
    return listener;
}

// Both `OperationApplied` and `Flush` call this each time. The exchange lets just the first call
// through, so the signal is registered once per reset.
void ClientOperationManager::Init() {
    if (std::exchange(m_isInitialized, true)) return;
    ResetStatus();
    m_lastSuccessfulSyncTime = 0;
    Signals::Register<WorldSceneOnStart, &ClientOperationManager::ReleaseDelayedSync>(this);
}

// The stopped `CoSend` can't clear `m_isSending` any more, so it is cleared here, or each later
// flush would wait for a send that never ends. The count of wallet requests stays, as those
// purchases are still owed.
void ClientOperationManager::Reset() {
    Kesmar::StopAllCoroutines(object());
    m_isInitialized = m_shouldSave = m_isSending = m_isSyncDelayed = false;
    ResetStatus();
    Signals::Unregister<WorldSceneOnStart, &ClientOperationManager::ReleaseDelayedSync>(this);
}

void ClientOperationManager::ResetStatus() {
    m_lastSyncStatus = SyncStatus::Success;
    m_currentSyncStatus = SyncStatus::Pending;
    m_lastPlayerResponse = PlayerResponseStatus::None;
}

int ClientOperationManager::QueueSize() const {
    return m_isInitialized ? int(Player::Instance()->Data().clientOperations.operations.size()) : 0;
}

float ClientOperationManager::TimeSinceLastSync() const {
    return float(Engine::Time::real() - m_lastSuccessfulSyncTime);
}

// Operations

void ClientOperationManager::OperationApplied(const std::shared_ptr<MetaGameOperation>& operation) {
    const auto player = Player::Instance();
    if (!player) return; // the app quits, and the last save is written
    Init();
    if (operation->configSignature.empty()) operation->configSignature = player->MasterConfig()->signature;
    ClientOperationSaveData& queue = player->Data().clientOperations;
    // The index is the next free id: at 7 the operation gets 7 and the index becomes 8.
    // `Acknowledge` relies on ids rising along the queue.
    operation->id = queue.index;
    queue.index = Core::GameShared::BoundedSum(queue.index, 1);
    queue.operations.push_back(operation);
    ScheduleSave();
    m_currentSyncStatus = SyncStatus::Pending;
    Signals::Fire<GameEvents::MetaGameOperationApplied>(*operation, m_isReapplyingOperations);

    // The operation is only a part of what its caller changes, so the views hear of it a frame later.
    if (const auto inventory = InventorySystem::Instance()) {
        const auto notify = [inventory] { inventory->NotifyConsumablesUpdated(); };
        Kesmar::Invoke(inventory->object(), notify, 0);
    }
    // A replayed operation is left out, since the copy has it from the first time.
    if (m_metaGameSaveValidationData && !m_isReapplyingOperations) ValidateOperation(*operation);
}

void ClientOperationManager::ScheduleSave() {
    // The save waits until the caller has made the rest of its changes. The flag drops before
    // `Save`, so a change made during the save can schedule another.
    if (std::exchange(m_shouldSave, true)) return;
    const auto save = [this] {
        m_shouldSave = false;
        Player::Instance()->Save();
    };
    Kesmar::Invoke(object(), save, 0);
}

void ClientOperationManager::SetCheatValidationEnabled(bool enabled) {
    // Switching it on again starts from a fresh copy of the current state.
    m_metaGameSaveValidationData = enabled && BuildInfo::HasCheats("Operation validation")
                                       ? std::make_shared<MetaGameSyncedSaveData>(Player::Instance()->State())
                                       : nullptr;
}

// Needs the copy to exist, which `OperationApplied` checks. A mismatch is shown and both states
// are logged for comparison, while the game goes on.
void ClientOperationManager::ValidateOperation(MetaGameOperation& operation) {
    const auto player = Player::Instance();
    MetaGameSyncedSaveData& copy = *m_metaGameSaveValidationData;
    try {
        copy.ApplyAndValidate(operation);
    } catch (const std::runtime_error& error) {
        DebugPopup::Show("Operation Validation", error.what());
        Engine::Log::info("Validation save data: " + copy.ToJson());
        Engine::Log::info("Actual save data: " + MetaGameSyncedSaveData(player->State()).ToJson());
    }
}

// Back in the game

void ClientOperationManager::appPaused(bool paused) {
    if (paused) {
        m_pausedTime = Base::now();
    } else {
        FlushOnReturn();
    }
}

void ClientOperationManager::appFocused(bool focused) {
    if (focused) FlushOnReturn();
}

// Status pending, syncing or failure all count as owed. With nothing owed, a pause of 3 seconds
// sends nothing, but one of 6 seconds flushes even an empty queue, which fetches news from the
// server.
void ClientOperationManager::FlushOnReturn() {
    if (!GameServer::IsLoggedIn() || !SceneManager::IsIn<WorldScene>()) return;
    const bool isOwed = m_pendingWalletRequests > 0 || m_currentSyncStatus != SyncStatus::Success;
    if (isOwed || Base::now() - m_pausedTime > LongestPauseWithoutFlush) Flush();
}

} // namespace Dunmere::Network::ClientOperations
