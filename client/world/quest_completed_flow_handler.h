#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/meta/rewards/rewards.h"

#include <memory>

namespace Core::GameShared {
struct Quest;
}
namespace Kesmar {
class Coroutine;
}

namespace Dunmere {

class IGameFlow;
class QuestLevelFlow;

// What the world does when a quest is completed.
class IQuestCompletedFlowHandler {
public:
    using Quest = Core::GameShared::Quest;
    using Rewards = Core::GameShared::GenericList<std::shared_ptr<Core::GameShared::ItemBundle>>;

    virtual ~IQuestCompletedFlowHandler() = default;
    virtual void Init(const Quest& quest, QuestLevelFlow& levelFlow, IGameFlow& gameFlow) = 0;
    // A task, or none. It claims the rewards.
    virtual std::shared_ptr<Kesmar::Coroutine> QuestCompleted(const Quest& quest, QuestLevelFlow& levelFlow,
                                                              IGameFlow& gameFlow) = 0;
    virtual void QuestClaimed(const Quest& quest, QuestLevelFlow& levelFlow, IGameFlow& gameFlow,
                              const Rewards& rewards) = 0;
};

} // namespace Dunmere
