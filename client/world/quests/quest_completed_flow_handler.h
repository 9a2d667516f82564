#pragma once

#include "client/common.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/rewards/rewards.h"

#include <memory>

namespace Dunmere {

class IGameFlow;
class QuestLevelFlow;

// What the world does when a quest is completed.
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

// Claims the rewards of a quest, ends its flow and brings the HUD back.
class QuestCompletedFlowHandler : public IQuestCompletedFlowHandler {
public:
    void Init(const Quest&, QuestLevelFlow&, IGameFlow&) override {}
    Running QuestCompleted(const Quest& quest, QuestLevelFlow& levelFlow, IGameFlow& gameFlow) override;
    void QuestClaimed(const Quest& quest, QuestLevelFlow& levelFlow, IGameFlow& gameFlow,
                      const Rewards& rewards) override;

private:
    static Task CoQuestCompleted(Quest quest, std::shared_ptr<QuestLevelFlow> levelFlow, IGameFlow* gameFlow);
    // The story is told in cutscenes, so a quest has nothing to show in these two steps.
    static Task CoPlayOutro() { co_return; }
    static Task CoCollectionFlow() { co_return; }
};

} // namespace Dunmere
