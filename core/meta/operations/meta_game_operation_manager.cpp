/*
 * Runs an operation against the configuration and save that the manager was built with, and
 * reports it to the listener if it succeeded.
 */
#include "core/meta/operations/meta_game_operation_manager.h"

#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/meta_game_operation.h"

namespace Core::GameShared {

MetaGameOperationManager::MetaGameOperationManager(std::shared_ptr<const MasterConfiguration> masterConfig,
                                                   IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger,
                                                   IOperationListener* listener, IMetaGameOperationCallbacks* callbacks)
    : m_masterConfig(std::move(masterConfig)), m_saveData(saveData), m_logger(logger), m_listener(listener),
      m_callbacks(callbacks) {}

void MetaGameOperationManager::Apply(const std::shared_ptr<MetaGameOperation>& operation) {
    // Catches operations from the empty constructor that were never filled, before they can touch
    // the save.
    if (operation->type.empty() || operation->type == "None") {
        m_logger.LogError("Invalid operation type: " + operation->type);
        return;
    }
    const OperationResult result = operation->Apply({*m_masterConfig, m_saveData, m_callbacks, m_logger});
    // Comes after the change, so the listener meets a save that already contains it.
    if (result == OperationResult::Success && m_listener) m_listener->OperationApplied(operation);
}

} // namespace Core::GameShared
