/*
 * Declares three layers of quest flows, each narrowing the one before. QuestLevelFlow owns the
 * quest copy, its state and the handler for completion, and offers virtual steps for opening,
 * adding and completing that subclasses can replace. SagaLevelFlow binds such a flow to a level
 * number, and QuestGroupFlow changes priority, rewards and hiding. Callers ask IsActive or
 * ShouldStart first, then use the start, resume, complete and hide calls, which may return no
 * task.
 */
#pragma once

#include "client/common.h"
#include "client/level/flows/base_level_flow.h"
#include "client/world/quests/quest_completed_flow_handler.h"
#include "core/meta/config/story_content.h"
#include "core/meta/state/synced_save_data.h"

namespace Dunmere {

// Plays levels for a quest. The world shows the quest in its list and at its location, and what it brings when it is
// completed.
class QuestLevelFlow : public BaseLevelFlow {
public:
    using CompletedHandler = std::shared_ptr<IQuestCompletedFlowHandler>;

    QuestLevelFlow(Ref<Player> player, std::shared_ptr<Handler> metaFlowHandler, const Quest& quest,
                   std::shared_ptr<IEventFlow> eventFlow, CompletedHandler questCompletedFlowHandler);

    const Quest& GetQuest() const { return m_quest; }
    // Nothing turns the flag on again, so this lasts for the life of the flow.
    void SetInactive() { m_isActive = false; } // its rewards are claimed

    std::string ToString() const override { return "QuestLevelFlow Q:" + std::to_string(m_quest.id); }
    bool Equals(const ILevelFlow& other) const override;
    bool IsActive() const override { return m_isActive; }
    bool ShouldStart() const override;
    std::string PlayerCharacterId() const override;
    // Subclass steps and the cutscenes ask this before they bring the HUD back; it stays away at
    // the start of the content.
    bool CanShowHUD() const override { return !Player::IsStartOfContent(); }
    bool ShouldHideOnDispose() const override { return false; }
    Rewards LevelCompletionRewards() const override;
    std::string IngameUILevelNumber() const override;

    void InitLevelStartPopup(Ref<LevelStartPopup> popup) override;
    Running LevelStartPopupAppear(Ref<LevelStartPopup> popup, bool fadeBackground, bool& hasFTUE) override;

    Running TryStartFlow(IGameFlow& gameFlow) override;
    Running ResumeFlow(IGameFlow& gameFlow) override;
    Running HideFlow(IGameFlow& gameFlow) override;
    Running TryCompleteFlow(IGameFlow& gameFlow) override;
    void WorldSceneEntryFlowFinished(IGameFlow& gameFlow) override;
    // Called from TryCompleteFlow after a fresh look at the state. It forwards to the
    // completed-flow handler, so how a quest is celebrated can change without a new flow class.
    virtual Running QuestCompleted(IGameFlow& gameFlow);
    virtual void QuestClaimed(IGameFlow& gameFlow, const IQuestCompletedFlowHandler::Rewards& rewards);

    // To where the story goes on. The HUD hides first; `showHUD`: it comes back there.
    Running MoveToQuestCompletedLocation(IGameFlow& gameFlow, bool showHUD);

protected:
    Running OnInitWorldScene(IGameFlow& gameFlow, const WorldSceneData& data, bool isPrimaryFlow) override;
    // Overrides the base popup step to do nothing for a quest without state, and to fill the quest
    // list afterwards.
    Task CoInitSceneStartQuestPopup(IGameFlow* gameFlow, Dunmere::LevelEndReason reason, bool lostLife) override;
    virtual void PostInitFlow(IGameFlow& gameFlow, const WorldSceneData& data, bool isPrimaryFlow);
    // Decides from the state held in the flow, without fetching it again.
    virtual bool ShouldInitSceneStartQuestCompletion(const WorldSceneData& data, bool isPrimaryFlow) const;
    virtual Task CoInitSceneStartQuestCompletion(IGameFlow* gameFlow);
    virtual Task CoAddNewQuest(IGameFlow* gameFlow);

    // Refreshes m_questState as a side effect, so later checks in the same flow see the new state.
    bool UpdateQuestState(); // whether the quest waits to be claimed

private:
    void PreInitFlow(IGameFlow& gameFlow, bool isPrimaryFlow);
    void TryInitQuest(IGameFlow& gameFlow, bool isInit) const;
    Task CoTryStartFlow(IGameFlow* gameFlow);
    Task CoResumeFlow(IGameFlow* gameFlow);
    Task CoTryCompleteFlow(IGameFlow* gameFlow);
    Task CoMoveToLocation(IGameFlow* gameFlow, bool hideHud);
    Task CoMoveToQuestCompletedLocation(IGameFlow* gameFlow, bool showHUD);

    // A copy, so the flow does not depend on the lifetime of the quest passed in.
    const Quest m_quest;
    std::shared_ptr<Core::GameShared::QuestState> m_questState; // none: the quest has not begun
    // Settled in the constructor. Starting the quest does not set it, so the change shows in a
    // flow that is made anew.
    bool m_isActive = false;
    bool m_shouldInitQuest = true;
    CompletedHandler m_questCompletedFlowHandler;
};

// Plays the next level of the saga for a quest.
class SagaLevelFlow : public QuestLevelFlow {
public:
    // Builds the meta handler from the quest itself, which is why it takes none, unlike the base.
    SagaLevelFlow(Ref<Player> player, const Quest& quest, std::shared_ptr<IEventFlow> eventFlow,
                  CompletedHandler questCompletedFlowHandler);

    std::string FullDisplayableLevelNumber() const { return std::to_string(m_levelNumber); }

    std::string ToString() const override { return "SagaLevelFlow Q:" + std::to_string(GetQuest().id); }
    Ref<Kesmar::UI::Popup> EntryPointClicked(IGameFlow& gameFlow) override;
    void InitLevelStartPopup(Ref<LevelStartPopup> popup) override;
    void InitIngameLevelNumberBadge(Ref<LevelNumberBadge> badge) override;
    // Judged by the stored level number, so the answer stays the same for the life of the flow.
    bool IsFreePreGameBooster(const PreGameBooster& booster) const override {
        return IsFreeOnLevel(booster, m_levelNumber);
    }
    int SagaLevelNumber() const override { return m_levelNumber; }
    std::string AnalyticsGameMode() const override { return "level"; }
    std::string AnalyticsLevelPack() const override { return "SagaPackOrder"; }
    int AnalyticsLevelNumber() const override { return m_levelNumber; }
    // Goes through the virtual number, so a subclass that overrides AnalyticsLevelNumber changes
    // the label with it.
    std::string AnalyticsLevelLabel() const override { return std::to_string(AnalyticsLevelNumber()); }

private:
    int m_levelNumber;
};

// A quest made of others. It goes first, and stays until the rewards of all its parts are claimed.
class QuestGroupFlow : public SagaLevelFlow {
public:
    using SagaLevelFlow::SagaLevelFlow;

    std::string ToString() const override { return "QuestGroupFlow Q:" + std::to_string(GetQuest().id); }
    // At 5 it ranks above the default flows at 4, but below end-game events at 6 and event results
    // at 7.
    int Priority() const override { return LevelFlows::Priorities::QuestGroup; }
    // An empty optional, not a set of zero rewards: the group brings nothing for a single level.
    Rewards LevelCompletionRewards() const override { return {}; }
    Running TryCompleteFlow(IGameFlow& gameFlow) override;
    // The returned task can last long, since it ends only when no part is left unclaimed.
    Running HideFlow(IGameFlow& gameFlow) override;
    Running ResumeFlow(IGameFlow& gameFlow) override;

private:
    Task CoHideFlow(IGameFlow* gameFlow);
};

} // namespace Dunmere
