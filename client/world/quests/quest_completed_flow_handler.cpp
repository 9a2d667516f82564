/*
 * Carries a completed quest through its closing steps in a coroutine on the game flow's host. The
 * rewards are claimed first, then the HUD returns and pending rewards are given, and the outro and
 * collection steps follow. Each step waits for the one before.
 */
#include "client/world/quests/quest_completed_flow_handler.h"

#include "client/data/player.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/flows/game_flow.h"
#include "client/level/flows/quest_level_flow.h"
#include "client/world/hud_controller.h"

namespace Dunmere {

Running QuestCompletedFlowHandler::QuestCompleted(const Quest& quest, QuestLevelFlow& levelFlow, IGameFlow& gameFlow) {
    gameFlow.SetCompletedQuest(&quest);
    // The coroutine outlives this call, so it holds its own copy of the quest and shares ownership
    // of the level flow. That flow must already be owned by a `shared_ptr`. The game flow is
    // passed as a plain pointer and has to outlast the coroutine.
    const auto flow = std::static_pointer_cast<QuestLevelFlow>(levelFlow.shared_from_this());
    return Kesmar::RunCoroutine(gameFlow.Host(), CoQuestCompleted(quest, flow, &gameFlow));
}

Task QuestCompletedFlowHandler::CoQuestCompleted(Quest quest, std::shared_ptr<QuestLevelFlow> levelFlow,
                                                 IGameFlow* gameFlow) {
    const auto metaGame = Player::Instance()->GetMetaGame();
    // A quest already recorded as completed is not claimed again, but the remaining steps still
    // run.
    if (!metaGame->HasCompletedQuest(quest.id)) {
        levelFlow->QuestClaimed(*gameFlow, metaGame->ClaimCompletedQuest(quest.id));
    }
    gameFlow->HudController()->SetHUDVisible(true);
    co_yield Co::Wait(gameFlow->GivePendingRewards(false));

    // A `Grind` quest with an amount of 0 skips the outro, while one with 3 plays it. The
    // collection step runs for both.
    const bool tookNoLevels = quest.type == Core::GameShared::QuestType::Grind && quest.grindAmount <= 0;
    if (!tookNoLevels) co_yield Co::WaitOrContinue(Kesmar::RunCoroutine(gameFlow->Host(), CoPlayOutro()));
    co_yield Co::Wait(Kesmar::RunCoroutine(gameFlow->Host(), CoCollectionFlow()));
}

void QuestCompletedFlowHandler::QuestClaimed(const Quest&, QuestLevelFlow& levelFlow, IGameFlow& gameFlow,
                                             const Rewards&) {
    levelFlow.SetInactive();
    gameFlow.LockPendingRewards();
    gameFlow.HudController()->UpdateHUDButtons();
}

} // namespace Dunmere
