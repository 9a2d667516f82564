/*
 * The contract between the world and its level flows. A flow receives this interface in its calls
 * and reaches the map, the quest list, the HUD and the popups through it, while the world side
 * drives the flows through Init, StartFlow, RefreshFlow and CompleteFlow. The two templates search
 * the current flows by type and are built on CurrentLevelFlows alone, so an implementation
 * supplies just that list.
 */
#pragma once

#include "client/common.h"
#include "client/framework/support/value.h"
#include "client/level/flows/level_flow.h"
#include "core/meta/config/story_content.h"
#include "engine/objects/event.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Engine {
// The interface merely names these types in its signatures, so declarations are enough and their
// headers stay out of every flow that includes this one.
class CanvasGroup;
}
namespace Highfold {
class ICutsceneFlow;
}

namespace Dunmere {

class BaseCaseCollectionView;
class IHUDController;
class ILocationController;
class IQuestListView;

// Has the flows of all levels that the world offers now, and gives them what they need of the world. Tasks may be none.
class IGameFlow {
public:
    using Flows = std::vector<std::shared_ptr<ILevelFlow>>;
    using Popup = Ref<Kesmar::UI::Popup>;

    virtual ~IGameFlow() = default;

    Engine::Event<> OnFlowsUpdated; // the list was made anew

    virtual Ref<Engine::SceneObject> Host() const = 0; // all tasks of the flows belong to it
    virtual Ref<ILocationController> LocationController() = 0;
    virtual Ref<IQuestListView> QuestListView() const = 0;
    virtual Ref<IHUDController> HudController() const = 0;
    virtual bool IsEntryFlow() const = 0; // the world is still opening
    virtual void SetInputEnabled(bool enabled, const std::string& lockId) = 0;
    // The fallback flow activates the object of this group when it opens as the primary flow, and
    // deactivates it in HideFlow.
    virtual Ref<Engine::CanvasGroup> EndOfContentGroup() const = 0;
    virtual bool UseNewMapTransitions() const = 0;
    virtual bool CanShowHUD() const = 0;

    virtual void QuestSelected(const Quest& quest) = 0;
    virtual const Quest* CompletedQuest() const = 0;
    virtual void SetCompletedQuest(const Quest* quest) = 0;
    virtual Running WaitQuestFlow(int questId, const std::function<void()>& callback) = 0;
    virtual void AddPendingReward(const ItemBundle& reward) = 0;
    virtual void AddPendingQuestReward(const Quest& quest) = 0;
    virtual void LockPendingRewards() = 0;
    // Quest flows wait for this at the end of TryCompleteFlow, after a completed quest has been
    // handled.
    virtual Running GivePendingRewards(bool showOnTopOfPopups) = 0;
    virtual Running CompletedCollection(int collectionId, Ref<BaseCaseCollectionView> view) = 0;

    virtual const Flows& CurrentLevelFlows() const = 0;
    // Gives the first match in the order of CurrentLevelFlows, or null. An empty filter accepts
    // the first flow of the type.
    template<class T> std::shared_ptr<T> GetLevelFlow(const std::function<bool(const T&)>& filter = {}) const {
        for (const auto& flow : GetLevelFlows<T>()) {
            if (!filter || filter(*flow)) return flow;
        }
        return nullptr;
    }
    // The cast also matches derived classes: asking for QuestLevelFlow yields saga flows and quest
    // groups too. The results share ownership, so they stay valid when the world makes its list
    // anew.
    template<class T> std::vector<std::shared_ptr<T>> GetLevelFlows() const {
        std::vector<std::shared_ptr<T>> flows;
        for (const auto& flow : CurrentLevelFlows()) {
            if (auto found = std::dynamic_pointer_cast<T>(flow)) flows.push_back(std::move(found));
        }
        return flows;
    }

    virtual std::vector<Running> Init(WorldSceneData& data, bool isStartOfContent) = 0;
    virtual Running StartFlow() = 0;
    virtual Running RefreshFlow(bool cheat) = 0;
    virtual Running CompleteFlow() = 0;
    virtual void Restart(const std::string& locationId) = 0;

    virtual void UpdateCutsceneFlows() = 0;
    virtual std::shared_ptr<Highfold::ICutsceneFlow> ActiveCutsceneFlow() const = 0;
    virtual Running InitWorldCutscene() = 0;

    virtual Popup ShowQuestPopup(const Quest& quest) = 0;
    virtual Popup ShowCollectionPopup(const Kesmar::ContentTable& content) = 0;
    // A flow passes itself as a shared pointer. A tap on a saga quest, for instance, comes with
    // LevelEndReason::None, no lost life and a faded background.
    virtual Popup ShowLevelStartPopup(std::shared_ptr<ILevelFlow> levelFlow, LevelEndReason levelEndReason,
                                      bool lostLife, bool fadeBackground) = 0;
};

} // namespace Dunmere
