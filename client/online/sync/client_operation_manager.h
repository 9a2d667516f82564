#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "core/meta/operations/meta_game_operation_manager.h"

#include <functional>
#include <memory>

namespace Dunmere::Network::ClientOperations {

// Keeps the operations that the meta game has applied until the game server has accepted them. The queue is the list in
// the player's save record, so no save can hold the effect of an operation without the operation.
// TODO(first version): it sends nothing, and a flush reports Error.
class ClientOperationManager : public Kesmar::SingletonBehaviour<ClientOperationManager, Kesmar::SingletonScopeGame>,
                               public Core::GameShared::MetaGameOperationManager::IOperationListener {
public:
    // For meta games, which may outlive the instance: it tells the one that there is at the time.
    static IOperationListener& Listener();

    void Init();
    void OperationApplied(const std::shared_ptr<Core::GameShared::MetaGameOperation>& operation) override;
    void Flush(std::function<void()> onComplete = {}); // which is called in a later frame, whatever came of it
    void Reset();                                      // the saved record stays

    int QueueSize() const; // 0 from a reset until the next `Init`

private:
    void ScheduleSave();

    bool m_isInitialized = false;
    bool m_shouldSave = false;

    BOOST_DESCRIBE_CLASS(ClientOperationManager, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere::Network::ClientOperations

namespace Dunmere {
using Network::ClientOperations::ClientOperationManager;
}
