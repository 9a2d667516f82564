/*
 * Declares the component that stands for the game flow in the world scene and answers for it
 * through IGameFlow. The scene's objects come in through m_objectLinks, while the flows, the
 * cutscene flow and the completed quest are state built up at run time. Init fills that state
 * first; StartFlow, CompleteFlow and RefreshFlow then wrap the private coroutines and return a
 * Running that a caller can wait for.
 */
#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/level/flows/game_flow.h"

#include <optional>

namespace Engine {
class Raycaster;
}
namespace Dunmere {
class HUDController;
}

namespace Highfold {

class LocationController;
class QuestListView;

// The flows of the world. There is one, for the next level; beside it stands the one that was just played, until the
// flows start.
class RadadedorGameFlow : public Kesmar::Behaviour, public Dunmere::IGameFlow {
public:
    // Links to objects of the scene. The methods check hudController before they use it, but not
    // the entries of the two lists, so a list must hold no empty entries.
    struct ObjectLinks {
        Ref<Dunmere::HUDController> hudController;
        Ref<Highfold::QuestListView> questList;
        std::vector<Ref<Engine::SceneObject>> elementsToHideDuringIntro;
        std::vector<Ref<Engine::Raycaster>> inputRaycasters;
    };

    void OnAwake() override;

    Ref<Engine::SceneObject> Host() const override { return object(); }
    Ref<Dunmere::ILocationController> LocationController() override;
    Ref<Dunmere::IQuestListView> QuestListView() const override;
    Ref<Dunmere::IHUDController> HudController() const override;
    bool IsEntryFlow() const override;
    void SetInputEnabled(bool enabled, const std::string& lockId) override; // the last call wins
    Ref<Engine::CanvasGroup> EndOfContentGroup() const override { return m_endOfContentGroup; }
    bool UseNewMapTransitions() const override { return m_useNewMapTransitions; }
    bool CanShowHUD() const override { return m_canShowHUD; }

    // There are no flows for quests, collections and their rewards: most of these throw.
    void QuestSelected(const Quest& quest) override;
    // Points into the optional below, so the pointer must not be kept beyond the next
    // SetCompletedQuest. It is null when no quest is set.
    const Quest* CompletedQuest() const override { return m_completedQuest ? &*m_completedQuest : nullptr; }
    void SetCompletedQuest(const Quest* quest) override;
    Running WaitQuestFlow(int questId, const std::function<void()>& callback) override;
    void AddPendingReward(const ItemBundle& reward) override;
    void AddPendingQuestReward(const Quest& quest) override;
    void LockPendingRewards() override {}
    // A null Running means that there is nothing to wait for.
    Running GivePendingRewards(bool) override { return nullptr; }
    Running CompletedCollection(int collectionId, Ref<Dunmere::BaseCaseCollectionView> view) override;
    void Restart(const std::string& locationId) override;
    Popup ShowQuestPopup(const Quest& quest) override;
    Popup ShowCollectionPopup(const Kesmar::ContentTable& content) override;

    // A reference to the live list: UpdateFlows assigns a new one, which ends any iterator into
    // it. Copy the list to keep it across a wait.
    const Flows& CurrentLevelFlows() const override { return m_levelFlows; }
    // Changes data as well: the flow of a cheat level is cleared from it. The tasks returned are
    // those that the flows started, without empty ones.
    std::vector<Running> Init(Dunmere::WorldSceneData& data, bool isStartOfContent) override;
    Running StartFlow() override;
    Running RefreshFlow(bool cheat) override;
    Running CompleteFlow() override;

    void UpdateCutsceneFlows() override;
    std::shared_ptr<ICutsceneFlow> ActiveCutsceneFlow() const override { return m_activeCutsceneFlow; }
    Running InitWorldCutscene() override;

    Popup ShowLevelStartPopup(std::shared_ptr<Dunmere::ILevelFlow> levelFlow, Dunmere::LevelEndReason levelEndReason,
                              bool lostLife, bool fadeBackground) override;
    void ShowCheats(); // for developers

private:
    void UpdateFlows();
    void FollowServer();
    Task CoTryStartLevelFlows();
    Task CoTryCompleteLevelFlows();
    Task CoRefreshLevelFlows(bool cheat);
    Task CoInitWorldCutscene();

    ObjectLinks m_objectLinks;
    Ref<Engine::CanvasGroup> m_endOfContentGroup;
    bool m_useNewMapTransitions = false;
    bool m_canShowHUD = true;

    // Filled by LocationController() on first use and null until then.
    Ref<Highfold::LocationController> m_locationController;
    // Null when no cutscene is due; InitWorldCutscene then ends at once.
    std::shared_ptr<ICutsceneFlow> m_activeCutsceneFlow;
    Flows m_levelFlows;
    std::optional<Quest> m_completedQuest; // a copy: it outlives its flow

    // Boost.Describe makes these members known by name, so a renamed field must be renamed here
    // too. The state built at run time is left out.
    BOOST_DESCRIBE_CLASS(RadadedorGameFlow, (Kesmar::Behaviour), (ShowCheats), (),
                         (m_objectLinks, m_endOfContentGroup, m_useNewMapTransitions, m_canShowHUD))
};
// Stands at namespace level because Boost.Describe finds the description through the namespace of
// the type.
BOOST_DESCRIBE_STRUCT(RadadedorGameFlow::ObjectLinks, (),
                      (hudController, questList, elementsToHideDuringIntro, inputRaycasters))

} // namespace Highfold
