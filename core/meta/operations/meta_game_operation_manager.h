#pragma once

#include <memory>
#include <utility>

namespace Core::GameShared {

class IMetaGameOperationCallbacks;
class MetaGameLogger;
struct IMetaGameSyncedSaveData;
struct MasterConfiguration;
struct MetaGameOperation;

// Applies operations to the synced state and tells the listener, the client's queue, about those that succeed.
class MetaGameOperationManager {
public:
    class IOperationListener {
    public:
        virtual ~IOperationListener() = default;
        // The listener may keep the operation.
        virtual void OperationApplied(const std::shared_ptr<MetaGameOperation>& operation) = 0;
    };

    // All but the configuration must outlive the manager. Listener and callbacks may be none.
    MetaGameOperationManager(std::shared_ptr<const MasterConfiguration> masterConfig, IMetaGameSyncedSaveData& saveData,
                             MetaGameLogger& logger, IOperationListener* listener,
                             IMetaGameOperationCallbacks* callbacks);

    void Apply(const std::shared_ptr<MetaGameOperation>& operation);
    // Apply<QuestStartOperation>(questId, maxSecret)
    template<class Operation, class... Arguments> void Apply(Arguments&&... arguments) {
        Apply(std::make_shared<Operation>(std::forward<Arguments>(arguments)...));
    }

private:
    std::shared_ptr<const MasterConfiguration> m_masterConfig;
    IMetaGameSyncedSaveData& m_saveData;
    MetaGameLogger& m_logger;
    IOperationListener* m_listener;
    IMetaGameOperationCallbacks* m_callbacks;
};

} // namespace Core::GameShared
