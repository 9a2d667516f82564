#include "client/online/sync/client_operation_manager.h"

#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "core/meta/bounded_math.h"
#include "core/meta/operations/meta_game_operation.h"

namespace Dunmere::Network::ClientOperations {

using Core::GameShared::MetaGameOperation;

ClientOperationManager::IOperationListener& ClientOperationManager::Listener() {
    static struct : IOperationListener {
        void OperationApplied(const std::shared_ptr<MetaGameOperation>& operation) override {
            if (const auto queue = Instance()) queue->OperationApplied(operation);
        }
    } listener;
    return listener;
}

void ClientOperationManager::Init() { m_isInitialized = true; }

void ClientOperationManager::OperationApplied(const std::shared_ptr<MetaGameOperation>& operation) {
    const auto player = Player::Instance();
    if (!player) return; // the app quits, and the last save is written
    Init();
    if (operation->configSignature.empty()) operation->configSignature = player->MasterConfig()->signature;
    ClientOperationSaveData& queue = player->Data().clientOperations;
    operation->id = queue.index;
    queue.index = Core::GameShared::BoundedSum(queue.index, 1);
    queue.operations.push_back(operation);
    ScheduleSave();
    Signals::Fire<GameEvents::MetaGameOperationApplied>(*operation, false);

    // The operation is only a part of what its caller changes, so the views hear of it a frame later.
    if (const auto inventory = InventorySystem::Instance()) {
        const auto notify = [inventory] { inventory->NotifyConsumablesUpdated(); };
        Kesmar::Invoke(inventory->object(), notify, 0);
    }
}

void ClientOperationManager::ScheduleSave() {
    if (std::exchange(m_shouldSave, true)) return;
    const auto save = [this] {
        m_shouldSave = false;
        Player::Instance()->Save();
    };
    Kesmar::Invoke(object(), save, 0);
}

void ClientOperationManager::Flush(std::function<void()> onComplete) {
    Engine::Log::info("[ClientOperationManager] Triggering flush");
    Init();
    const auto report = [onComplete = std::move(onComplete)] {
        Engine::Log::info("[ClientOperationManager] Flush status: Error");
        if (onComplete) onComplete();
    };
    Kesmar::Invoke(object(), report, 0);
}

void ClientOperationManager::Reset() {
    Kesmar::StopAllCoroutines(object());
    m_isInitialized = false;
    m_shouldSave = false; // its task has just been stopped
}

int ClientOperationManager::QueueSize() const {
    return m_isInitialized ? int(Player::Instance()->Data().clientOperations.operations.size()) : 0;
}

} // namespace Dunmere::Network::ClientOperations
