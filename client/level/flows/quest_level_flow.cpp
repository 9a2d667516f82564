/*
 * Runs a quest through the world: it opens the scene at the quest's location, introduces a new
 * quest, resumes it, and hands a completed one to the completed-flow handler. Public calls mostly
 * wrap a coroutine in Run, and each coroutine waits for its base class step before adding its own.
 * What happens on opening depends on how the last level ended and on m_questState, which is a
 * snapshot until UpdateQuestState reads it again. Saga flows add the level number and the start
 * popup; group flows delay hiding until their parts are claimed.
 */
#include "client/level/flows/quest_level_flow.h"

#include "client/data/content_database.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/co.h"
#include "client/level/flows/game_flow.h"
#include "client/level_ui/hud/level_number_badge.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/services/event_flow.h"
#include "client/story/cutscene/cutscene_handler.h"
#include "client/world/hud_controller.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/map/location_controller.h"
#include "client/world/quests/quest_data.h"
#include "client/world/quests/quest_list_view.h"
#include "client/world/world_scene.h"
#include "core/meta/config/level_packs.h"
#include "core/meta/flows/level_flow_handlers.h"

namespace Dunmere {

using Core::GameShared::SagaMetaGameLevelFlowHandler;

QuestLevelFlow::QuestLevelFlow(Ref<Player> player, std::shared_ptr<Handler> metaFlowHandler, const Quest& quest,
                               std::shared_ptr<IEventFlow> eventFlow, CompletedHandler questCompletedFlowHandler)
    : BaseLevelFlow(player, std::move(metaFlowHandler), std::move(eventFlow)), m_quest(quest),
      m_questState(player->GetMetaGame()->GetQuestState(quest.id)),
      m_questCompletedFlowHandler(std::move(questCompletedFlowHandler)) {
    // A quest without state has not begun, so the flow stays inactive and ShouldStart can pick it
    // up.
    if (!m_questState) return;
    // Any one sign of an earlier start is enough: completion, some count, membership in a group,
    // or an entry in the local quest list. A quest with count 0 and no group is therefore active
    // only through that list, from which HideFlow removes it.
    m_isActive = m_questState->isCompleted || m_questState->count > 0 || quest.parentGroup > 0 ||
                 player->LocalData().questListQuests.contains(std::to_string(quest.id));
}

bool QuestLevelFlow::Equals(const ILevelFlow& other) const {
    // Compares by quest id across the whole class family, so a SagaLevelFlow equals a plain
    // QuestLevelFlow for the same quest.
    const auto* flow = dynamic_cast<const QuestLevelFlow*>(&other);
    return flow && flow->m_quest.id == m_quest.id;
}

bool QuestLevelFlow::ShouldStart() const {
    // The second check keeps a finished quest from starting again after SetInactive has cleared
    // the flag.
    return !m_isActive && !m_player->GetMetaGame()->HasCompletedQuest(m_quest.id);
}

bool QuestLevelFlow::UpdateQuestState() {
    // The state is fetched anew because the one held since construction may be out of date or
    // still null.
    m_questState = m_player->GetMetaGame()->GetQuestState(m_quest.id);
    return m_questState && m_questState->isCompleted;
}

std::string QuestLevelFlow::PlayerCharacterId() const { return CutsceneHandler::GetPlayerCharacterId(m_quest); }

QuestLevelFlow::Rewards QuestLevelFlow::LevelCompletionRewards() const {
    return MetaGameRewards{.consumables = m_player->MasterConfig()->economyConfig.levelRewards};
}

// Before `::` the name LevelId can only mean the type, while the inner LevelId() calls the method.
// The number is worked out on every call, unlike the one SagaLevelFlow stores.
std::string QuestLevelFlow::IngameUILevelNumber() const { return std::to_string(LevelId::GetLevelNumber(LevelId())); }

void QuestLevelFlow::InitLevelStartPopup(Ref<LevelStartPopup> popup) {
    BaseLevelFlow::InitLevelStartPopup(popup);
    // Part of a group shows the group's name: quest 12 in group 7 is titled as 7. SagaLevelFlow
    // replaces this with the quest's own name.
    const int named = m_quest.parentGroup > 0 ? m_quest.parentGroup : m_quest.id;
    popup->SetTagContent("questName", Data::QuestData::GetLocalizationName(named));
    // Preparing the start popup is what marks the quest as old; the set ignores repeated inserts.
    m_player->LocalData().oldQuests.insert(std::to_string(m_quest.id));
}

Running QuestLevelFlow::LevelStartPopupAppear(Ref<LevelStartPopup> popup, bool fadeBackground, bool& hasFTUE) {
    if (fadeBackground) CutsceneHandler::Instance()->ShowBlurredBackground(popup);
    hasFTUE = false;
    return nullptr;
}

// The world opens

Running QuestLevelFlow::OnInitWorldScene(IGameFlow& gameFlow, const WorldSceneData& data, bool isPrimaryFlow) {
    PreInitFlow(gameFlow, isPrimaryFlow);
    const auto reason = data.levelEndReason;
    // After a lost or abandoned level the start popup comes back, and this takes precedence over
    // the completion check. PostInitFlow is skipped on this path, so the coroutine puts the quest
    // into the list itself.
    if (isPrimaryFlow && (reason == LevelEndReason::Failed || reason == LevelEndReason::Exited)) {
        return Run(gameFlow, CoInitSceneStartQuestPopup(&gameFlow, reason, data.lostLife));
    }
    if (!ShouldInitSceneStartQuestCompletion(data, isPrimaryFlow)) {
        PostInitFlow(gameFlow, data, isPrimaryFlow);
        return nullptr;
    }
    return Run(gameFlow, CoInitSceneStartQuestCompletion(&gameFlow));
}

void QuestLevelFlow::PreInitFlow(IGameFlow& gameFlow, bool isPrimaryFlow) {
    // The map has one focus and one background, so only the primary flow may set them; the others
    // would overwrite its choice.
    if (!isPrimaryFlow) return;
    const auto location = ContentDatabase::FindLocation(LocationId());
    if (!location) {
        Engine::Log::error("Missing location for quest " + std::to_string(m_quest.id) + ": " + LocationId());
    }
    gameFlow.LocationController()->SetLocationBackground(location, false);
    gameFlow.LocationController()->FocusLocation(LocationId());
}

void QuestLevelFlow::PostInitFlow(IGameFlow& gameFlow, const WorldSceneData& data, bool isPrimaryFlow) {
    if (isPrimaryFlow) gameFlow.LocationController()->ZoomInLocation = ShouldZoomIn(data.levelEndReason);
    // Runs for secondary flows as well, since all of them have a quest to show in the list.
    TryInitQuest(gameFlow, true);
}

void QuestLevelFlow::TryInitQuest(IGameFlow& gameFlow, bool isInit) const {
    if (m_shouldInitQuest) gameFlow.QuestListView()->InitQuest(m_quest, isInit);
}

Task QuestLevelFlow::CoInitSceneStartQuestPopup(IGameFlow* gameFlow, Dunmere::LevelEndReason reason, bool lostLife) {
    // With no state there is nothing to replay: the task ends without a popup and without touching
    // the quest list.
    if (!m_player->GetMetaGame()->GetQuestState(m_quest.id)) co_return;
    co_yield Co::WaitOrContinue(Run(*gameFlow, BaseLevelFlow::CoInitSceneStartQuestPopup(gameFlow, reason, lostLife)));
    TryInitQuest(*gameFlow, true);
}

bool QuestLevelFlow::ShouldInitSceneStartQuestCompletion(const WorldSceneData& data, bool isPrimaryFlow) const {
    // A secondary flow counts only right after a won level, whereas the primary one also picks up
    // a completed quest on any other opening that reaches this check.
    return (isPrimaryFlow || data.levelEndReason == LevelEndReason::Completed) && m_questState &&
           m_questState->isCompleted;
}

Task QuestLevelFlow::CoInitSceneStartQuestCompletion(IGameFlow* gameFlow) {
    const Kesmar::Awaited<> isShown;
    // The callback may run later than this call, so it holds the flow alive through self. It
    // signals through its own copy of isShown, while the loop below watches the local one; the
    // wait relies on both sharing one state.
    const auto show = [this, self = shared_from_this(), gameFlow, isShown] {
        TryInitQuest(*gameFlow, true);
        if (!m_quest.locationId.empty()) {
            gameFlow->LocationController()->FocusLocation(m_quest.locationId);
            gameFlow->LocationController()->SetLocationBackground(ContentDatabase::FindLocation(m_quest.locationId),
                                                                  false);
        }
        isShown();
    };
    gameFlow->LocationController()->WaitLocationBackgroundTextureCaching(m_quest.locationId, show);
    while (!isShown) co_yield nullptr;
    // Comes after the wait so that the handler finds the quest in the list and its location
    // already on the map.
    m_questCompletedFlowHandler->Init(m_quest, *this, *gameFlow);
}

// It starts, goes on, and ends

Running QuestLevelFlow::TryStartFlow(IGameFlow& gameFlow) { return Run(gameFlow, CoTryStartFlow(&gameFlow)); }

Task QuestLevelFlow::CoTryStartFlow(IGameFlow* gameFlow) {
    co_yield Co::WaitOrContinue(BaseLevelFlow::TryStartFlow(*gameFlow));
    co_yield Co::WaitOrContinue(Run(*gameFlow, CoAddNewQuest(gameFlow)));
}

Task QuestLevelFlow::CoAddNewQuest(IGameFlow* gameFlow) {
    // Parts of a group never play an intro of their own. The flag also hides the HUD during the
    // move, so that it is gone before the cutscene begins.
    const bool hasIntro = FTUE::HasQuestIntro(m_quest.id) && m_quest.parentGroup <= 0;
    co_yield Co::WaitOrContinue(Run(*gameFlow, CoMoveToLocation(gameFlow, hasIntro)));
    if (hasIntro) {
        const auto cutscenes = CutsceneHandler::Instance();
        bool hasFTUE = false;
        co_yield Co::WaitOrContinue(cutscenes->PlayQuestCutscene(CutsceneHandler::CutsceneType::QuestIntro, m_quest,
                                                                 true, CanShowHUD(), hasFTUE, gameFlow->Host()));
        co_yield Co::WaitOrContinue(cutscenes->Hide(gameFlow->Host(), CanShowHUD()));
    }
    // At the very start of the content the player goes straight to the entry point, and the quest
    // is not added to the list here.
    if (Player::IsStartOfContent()) {
        EntryPointClicked(*gameFlow);
        co_return;
    }
    co_yield Co::WaitOrContinue(gameFlow->QuestListView()->AddNewQuest(m_quest, CanShowHUD()));
}

Task QuestLevelFlow::CoMoveToLocation(IGameFlow* gameFlow, bool hideHud) {
    const auto locations = gameFlow->LocationController();
    co_yield Co::WaitOrContinue(locations->MoveToLocation(m_quest.locationId, hideHud, nullptr, false));
    co_yield Co::WaitOrContinue(locations->CrossFadeLocationBackground(m_quest.locationId));
}

Running QuestLevelFlow::ResumeFlow(IGameFlow& gameFlow) { return Run(gameFlow, CoResumeFlow(&gameFlow)); }

Task QuestLevelFlow::CoResumeFlow(IGameFlow* gameFlow) {
    co_yield Co::WaitOrContinue(BaseLevelFlow::ResumeFlow(*gameFlow));
    // Moving is skipped when the map is already there, which spares the player a needless
    // transition.
    if (gameFlow->LocationController()->LocationId() != LocationId()) {
        co_yield Co::WaitOrContinue(Run(*gameFlow, CoMoveToLocation(gameFlow, false)));
    }
    TryInitQuest(*gameFlow, false);
}

Running QuestLevelFlow::TryCompleteFlow(IGameFlow& gameFlow) { return Run(gameFlow, CoTryCompleteFlow(&gameFlow)); }

Task QuestLevelFlow::CoTryCompleteFlow(IGameFlow* gameFlow) {
    // Completion comes before the pending rewards, which are given even when the quest is not
    // finished yet.
    if (UpdateQuestState()) co_yield Co::WaitOrContinue(QuestCompleted(*gameFlow));
    co_yield Co::WaitOrContinue(gameFlow->GivePendingRewards(false));
}

Running QuestLevelFlow::QuestCompleted(IGameFlow& gameFlow) {
    return m_questCompletedFlowHandler->QuestCompleted(m_quest, *this, gameFlow);
}

void QuestLevelFlow::QuestClaimed(IGameFlow& gameFlow, const IQuestCompletedFlowHandler::Rewards& rewards) {
    m_questCompletedFlowHandler->QuestClaimed(m_quest, *this, gameFlow, rewards);
}

Running QuestLevelFlow::HideFlow(IGameFlow& gameFlow) {
    // Without this entry, a flow made later for the same quest needs another sign of progress to
    // count as active.
    m_player->LocalData().questListQuests.erase(std::to_string(m_quest.id));
    gameFlow.QuestListView()->HideQuestTargets(false);
    return nullptr;
}

void QuestLevelFlow::WorldSceneEntryFlowFinished(IGameFlow& gameFlow) {
    gameFlow.QuestListView()->StartIndicateQuests();
}

Running QuestLevelFlow::MoveToQuestCompletedLocation(IGameFlow& gameFlow, bool showHUD) {
    return Run(gameFlow, CoMoveToQuestCompletedLocation(&gameFlow, showHUD));
}

Task QuestLevelFlow::CoMoveToQuestCompletedLocation(IGameFlow* gameFlow, bool showHUD) {
    // The HUD goes first, so it stays hidden while a scene change is still under way; the map
    // moves only once that is over.
    gameFlow->HudController()->SetHUDVisible(false);
    while (SceneManager::Instance()->IsChangingScene()) co_yield nullptr;
    co_yield Co::WaitOrContinue(
        gameFlow->LocationController()->MoveToLocation(m_quest.completedLocationId, !showHUD, nullptr, true));
    co_yield Co::Wait(0.5f);
}

// The next level of the saga

// The handler only points to its quest, and outlives the caller's: so it comes with a copy.
static std::shared_ptr<IMetaGameLevelFlowHandler> MakeSagaHandler(std::shared_ptr<MetaGame> metaGame,
                                                                  const Quest& quest) {
    // The member order matters: quest is built before handler takes its address and destroyed
    // after it. The flow's own m_quest could not serve, because the handler is passed to the base
    // constructor before that member exists.
    struct Owner {
        Owner(std::shared_ptr<MetaGame> game, const Quest& original)
            : quest(original), handler(std::move(game), &quest) {}
        const Quest quest;
        SagaMetaGameLevelFlowHandler handler;
    };
    const auto owner = std::make_shared<Owner>(std::move(metaGame), quest);
    // An aliasing pointer: it points to the handler but counts references on the owner, so the
    // quest copy lives as long as anyone holds the handler.
    return {owner, &owner->handler};
}

SagaLevelFlow::SagaLevelFlow(Ref<Player> player, const Quest& quest, std::shared_ptr<IEventFlow> eventFlow,
                             CompletedHandler questCompletedFlowHandler)
    : QuestLevelFlow(player, MakeSagaHandler(player->GetMetaGame(), quest), quest, std::move(eventFlow),
                     std::move(questCompletedFlowHandler)),
      m_levelNumber(LevelId::GetLevelNumber(LevelId())) {}

Ref<Kesmar::UI::Popup> SagaLevelFlow::EntryPointClicked(IGameFlow& gameFlow) {
    return gameFlow.ShowLevelStartPopup(shared_from_this(), LevelEndReason::None, false, true);
}

void SagaLevelFlow::InitLevelStartPopup(Ref<LevelStartPopup> popup) {
    // The base call has to come first, as it writes the same questName tag that is replaced below.
    QuestLevelFlow::InitLevelStartPopup(popup);
    popup->SetTagContent("number", FullDisplayableLevelNumber());
    popup->SetTagContent("questName", Data::QuestData::GetLocalizationName(GetQuest().id));
}

void SagaLevelFlow::InitIngameLevelNumberBadge(Ref<LevelNumberBadge> badge) {
    badge->SetText(FullDisplayableLevelNumber());
}

// Quest groups

Running QuestGroupFlow::TryCompleteFlow(IGameFlow& gameFlow) {
    // Unlike a plain quest, an unfinished group returns no task, so pending rewards are not given
    // out from here.
    return UpdateQuestState() ? QuestLevelFlow::TryCompleteFlow(gameFlow) : nullptr;
}

Running QuestGroupFlow::HideFlow(IGameFlow& gameFlow) { return Run(gameFlow, CoHideFlow(&gameFlow)); }

Task QuestGroupFlow::CoHideFlow(IGameFlow* gameFlow) {
    while (m_player->GetMetaGame()->HasUnclaimedSubTasks(GetQuest().id)) co_yield nullptr;
    co_yield Co::WaitOrContinue(QuestLevelFlow::HideFlow(*gameFlow));
}

Running QuestGroupFlow::ResumeFlow(IGameFlow& gameFlow) {
    // Fired before the base resumes, so listeners hear of it before the map moves or the list is
    // refreshed.
    Signals::Fire<GameEvents::QuestGroupFlowResumed>(*this);
    return QuestLevelFlow::ResumeFlow(gameFlow);
}

} // namespace Dunmere
