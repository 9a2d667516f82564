#pragma once

#include "client/common.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/rewards/rewards.h"

#include <memory>

namespace Dunmere {

class IGameFlow;
class QuestLevelFlow;

// What the world does when a quest is completed.
// TODO(first version): nothing implements it yet.
class IQuestCompletedFlowHandler {
public:
    using Rewards = GenericList<std::shared_ptr<ItemBundle>>;

    virtual ~IQuestCompletedFlowHandler() = default;
    virtual void Init(const Quest& quest, QuestLevelFlow& levelFlow, IGameFlow& gameFlow) = 0;
    // A task, or none. It claims the rewards.
    virtual Running QuestCompleted(const Quest& quest, QuestLevelFlow& levelFlow, IGameFlow& gameFlow) = 0;
    virtual void QuestClaimed(const Quest& quest, QuestLevelFlow& levelFlow, IGameFlow& gameFlow,
                              const Rewards& rewards) = 0;
};

} // namespace Dunmere
