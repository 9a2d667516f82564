/*
 * Keeps the world's list of level flows and takes them through their life. Init builds the list,
 * moves the flow of the level just played to its head and initialises it along with active flows
 * that nothing blocks. RefreshFlow later lets flows complete, except after a cheat, and then
 * starts or resumes them unless a chapter is completing. UpdateFlows replaces m_levelFlows as a
 * whole, also when the server sends new state, so the coroutines work on copies of it. The story's
 * cutscene has a separate flow, looked up during Init and loaded by InitWorldCutscene.
 */
#include "client/level/flows/radadedor_game_flow.h"

#include "base/fields.h"
#include "client/devtools/cheats/cheats_popup.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/developer_level_flows.h"
#include "client/level/flows/sequential_level_flow.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/story/cutscene/cutscene_flow.h"
#include "client/world/action_hotspot_hud.h"
#include "client/world/hud/main_hud.h"
#include "client/world/hud_controller.h"
#include "client/world/map/location_controller.h"
#include "client/world/quests/quest_list_view.h"
#include "client/world/world_scene.h"
#include "engine/interface/canvas.h"

#include <algorithm>

namespace Highfold {

namespace Log = Engine::Log;
using Dunmere::ILevelFlow;
using Dunmere::WorldScene;

// Compares with Equals and not by pointer, because UpdateFlows makes new objects each time: two
// flows for level 12 must count as the same one.
static bool Contains(const RadadedorGameFlow::Flows& flows, const ILevelFlow& searched) {
    return std::any_of(flows.begin(), flows.end(), [&](const auto& flow) { return flow->Equals(searched); });
}

void RadadedorGameFlow::OnAwake() {
    Signals::Register<Dunmere::GameEvents::StateUpdatedFromServer, &RadadedorGameFlow::FollowServer>(this);
}

Ref<Dunmere::ILocationController> RadadedorGameFlow::LocationController() {
    // A controller that was found is kept. A failed search is not remembered, so the next call
    // looks through the parents again.
    if (!m_locationController) m_locationController = object()->getInParents<Highfold::LocationController>();
    return m_locationController;
}

Ref<Dunmere::IQuestListView> RadadedorGameFlow::QuestListView() const { return m_objectLinks.questList; }

Ref<Dunmere::IHUDController> RadadedorGameFlow::HudController() const { return m_objectLinks.hudController; }

bool RadadedorGameFlow::IsEntryFlow() const { return WorldScene::Instance()->IsEntryFlow(); }

void RadadedorGameFlow::SetInputEnabled(bool enabled, const std::string&) {
    for (const auto& raycaster : m_objectLinks.inputRaycasters) raycaster->setEnabled(enabled);
}

void RadadedorGameFlow::SetCompletedQuest(const Quest* quest) {
    m_completedQuest = quest ? std::optional(*quest) : std::nullopt;
}

// The list

void RadadedorGameFlow::UpdateFlows() {
    // GetFlows appends, so without this reset each update would leave the flows of earlier
    // progress in the list.
    m_levelFlows = {};
    RadadedorLevelFlow::GetFlows(m_levelFlows);
    // Fired after the list is filled, so that a listener that reads CurrentLevelFlows sees the new
    // flows.
    OnFlowsUpdated.fire();
}

// Another device may have won levels. A start popup that offers one of them goes, unless a lesson lies on it.
void RadadedorGameFlow::FollowServer() {
    // Copied before UpdateFlows replaces the list. If the front was level 12 and is now 13, the
    // old list lacks 13 and the popup closes; if it is still 12, the popup stays open.
    const Flows old = m_levelFlows;
    UpdateFlows();
    const auto popup = Kesmar::UI::PopupHost::Get<Dunmere::LevelStartPopup>();
    // GetFlows has just appended a flow, so front() has something to return.
    if (popup && !popup->IsAppearing() && !Contains(old, *m_levelFlows.front())) popup->Close();
}

std::vector<Running> RadadedorGameFlow::Init(Dunmere::WorldSceneData& data, bool isStartOfContent) {
    if (isStartOfContent) {
        for (const auto& element : m_objectLinks.elementsToHideDuringIntro) element->setActive(false);
    }
    // The call in the condition also fills m_locationController, which the rest of the line relies
    // on.
    if (LocationController()) m_locationController->Init(*this);
    UpdateFlows();
    if (!data.leavesOutStory) UpdateCutsceneFlows();

    std::vector<Running> tasks;
    bool hasActiveFlow = false;
    // The third argument is true for the first flow initialised here and false for those after it.
    // A flow that returns no task has nothing to wait for and adds nothing to the result.
    const auto init = [&](const std::shared_ptr<ILevelFlow>& flow) {
        Log::info("Initializing flow: " + flow->ToString());
        if (Running task = flow->InitWorldScene(*this, data, !hasActiveFlow)) tasks.push_back(std::move(task));
        hasActiveFlow = true;
    };

    // A cheat level leaves no trace: with the pointer cleared, the branch for the played level is
    // passed over and the list stays as UpdateFlows built it.
    if (std::dynamic_pointer_cast<Dunmere::CheatLevelFlow>(data.levelFlow)) data.levelFlow = nullptr;
    int blockingLevel = 0;
    if (const std::shared_ptr<ILevelFlow> played = data.levelFlow) {
        // The level that was played comes first; if it is still the next one, its new flow takes its place.
        const auto found = std::find_if(m_levelFlows.begin(), m_levelFlows.end(),
                                        [&](const auto& flow) { return flow->Equals(*played); });
        if (found != m_levelFlows.end()) {
            // Moves the found flow to the front and keeps the order of the rest: A, B, C with C
            // found becomes C, A, B.
            std::rotate(m_levelFlows.begin(), found, found + 1);
        } else {
            m_levelFlows.insert(m_levelFlows.begin(), played);
        }
        // The played flow is initialised even if it is not active, which for a RadadedorLevelFlow
        // is the one way to get here, as its IsActive and ShouldStart both return false.
        init(m_levelFlows.front());
        blockingLevel = std::max(0, played->BlockingPriority());
    }

    bool hasStartingFlow = false;
    for (const auto& flow : m_levelFlows) {
        // Blocking works on list order: the walk ends at the first flow whose priority is not
        // above the level reached so far, and flows behind it are not asked.
        if (flow->Priority() <= blockingLevel) break;
        const bool isActive = flow->IsActive();
        const bool shouldStart = flow->ShouldStart();
        hasStartingFlow = hasStartingFlow || shouldStart;
        // The played flow was initialised above, so it is passed over here to keep it from being
        // initialised twice.
        if ((!isActive && !shouldStart) || (data.levelFlow && flow->Equals(*data.levelFlow))) continue;
        if (isActive) init(flow);
        // A flow that is yet to start blocks those behind it too, although only an active one is
        // initialised.
        blockingLevel = std::max(blockingLevel, flow->BlockingPriority());
    }
    Log::info(std::string("hasActiveFlow=") + (hasActiveFlow ? "True" : "False"));
    Log::info(std::string("hasStartingFlow=") + (hasStartingFlow ? "True" : "False"));
    return tasks;
}

// Their life in the world

Running RadadedorGameFlow::StartFlow() { return Kesmar::RunCoroutine(object(), CoTryStartLevelFlows()); }

Task RadadedorGameFlow::CoTryStartLevelFlows() {
    // After UpdateFlows this copy is the last place in this class that holds the played flow,
    // which the cleanup below may still have to hide.
    const Flows old = m_levelFlows;
    UpdateFlows();
    // The coroutine is suspended several times below, and FollowServer may replace m_levelFlows
    // meanwhile. The copy keeps both the loop and the flows alive.
    const Flows flows = m_levelFlows;
    int blockingLevel = 0;
    for (const auto& flow : flows) {
        // Takes the highest blocking priority of all running or starting flows first, since the
        // hiding below must know it before any flow starts.
        if (flow->IsActive() || flow->ShouldStart()) blockingLevel = std::max(blockingLevel, flow->BlockingPriority());
    }
    for (const auto& flow : old) {
        if (Contains(flows, *flow) || !flow->IsActive() || !flow->ShouldHideOnDispose()) continue;
        Log::info("Hiding active flow that no longer exists: " + flow->ToString());
        // Not waited for, unlike the hiding of flows that are still in the list.
        flow->HideFlow(*this);
    }

    Kesmar::CoroutineList hiding;
    for (const auto& flow : flows) {
        // For example, with a blocking level of 5 an active flow of priority 5 is hidden and one
        // of priority 6 stays.
        if (flow->IsActive() && flow->IsInitialized() && flow->Priority() <= blockingLevel) {
            hiding.push_back(flow->HideFlow(*this));
        }
    }
    // The blocked flows are gone from view before the first one starts or resumes.
    co_yield Co::Wait(hiding);

    for (const auto& flow : flows) {
        if (flow->Priority() <= blockingLevel) break;
        // Starting comes before resuming: a flow that answers yes to both is started.
        if (flow->ShouldStart()) {
            Log::info("Trying to start flow: " + flow->ToString());
            co_yield Co::WaitOrContinue(flow->TryStartFlow(*this));
        } else if (flow->IsActive()) {
            Log::info("Trying to resume flow: " + flow->ToString());
            co_yield Co::WaitOrContinue(flow->ResumeFlow(*this));
        }
    }
}

Running RadadedorGameFlow::CompleteFlow() { return Kesmar::RunCoroutine(object(), CoTryCompleteLevelFlows()); }

Task RadadedorGameFlow::CoTryCompleteLevelFlows() {
    const Flows flows = m_levelFlows;
    bool hasCompleted = false;
    for (const auto& flow : flows) {
        if (!flow->IsActive()) continue;
        Log::info("Trying to complete flow: " + flow->ToString());
        co_yield Co::WaitOrContinue(flow->TryCompleteFlow(*this));
        // Being inactive after the attempt is what counts as completed; a flow that is still
        // active is left for a later pass.
        if (flow->IsActive()) continue;
        Log::info("Completed flow: " + flow->ToString());
        hasCompleted = true;
    }
    // This ends the recursion: passes repeat until one completes nothing.
    if (!hasCompleted) co_return;
    co_yield Co::Wait(CompleteFlow()); // one that has ended may let another one end
}

Running RadadedorGameFlow::RefreshFlow(bool cheat) {
    return Kesmar::RunCoroutine(object(), CoRefreshLevelFlows(cheat));
}

Task RadadedorGameFlow::CoRefreshLevelFlows(bool cheat) {
    Log::info("Refresh level flows started");
    if (!cheat) co_yield Co::Wait(CompleteFlow());
    // Asked after the completion pass, so that a chapter which began to complete during it holds
    // back the start of flows.
    if (!WorldScene::Instance()->IsChapterCompleting()) co_yield Co::Wait(StartFlow());
    Log::info("Refresh level flows ended");
}

// The story

void RadadedorGameFlow::UpdateCutsceneFlows() { m_activeCutsceneFlow = CutsceneFlow::GetActiveFlow(); }

Running RadadedorGameFlow::InitWorldCutscene() { return Kesmar::RunCoroutine(object(), CoInitWorldCutscene()); }

Task RadadedorGameFlow::CoInitWorldCutscene() {
    if (!m_activeCutsceneFlow) co_return;
    // Without a HUD controller the cutscene is still loaded, with a null HUD.
    const auto hud = m_objectLinks.hudController ? m_objectLinks.hudController->HotspotHud() : nullptr;
    co_yield Co::WaitOrContinue(m_activeCutsceneFlow->LoadWorldCutscene(*this, hud));
}

// Popups

RadadedorGameFlow::Popup RadadedorGameFlow::ShowLevelStartPopup(std::shared_ptr<ILevelFlow> levelFlow,
                                                                Dunmere::LevelEndReason, bool, bool) {
    const auto popup = Kesmar::UI::PopupHost::Show<Dunmere::LevelStartPopup>();
    if (popup) popup->SetupLevelStart(WorldScene::Instance(), MainHud::Instance(), std::move(levelFlow));
    return popup;
}

void RadadedorGameFlow::ShowCheats() {
    if (BuildInfo::HasCheats("ShowCheats")) Kesmar::UI::PopupHost::GetOrShow<Dunmere::CheatsPopup>();
}

// The noreturn attribute lets methods with a return type consist of this call alone, without a
// return statement.
[[noreturn]] static void NotImplemented() { throw std::logic_error("The method or operation is not implemented."); }

void RadadedorGameFlow::QuestSelected(const Quest& quest) { ShowQuestPopup(quest); }

RadadedorGameFlow::Popup RadadedorGameFlow::ShowQuestPopup(const Quest& quest) {
    if (m_levelFlows.empty()) NotImplemented();
    throw std::runtime_error("No quest flow defined for quest type: " + std::string(Base::enumName(quest.type)));
}

Running RadadedorGameFlow::WaitQuestFlow(int, const std::function<void()>&) { NotImplemented(); }
void RadadedorGameFlow::AddPendingReward(const ItemBundle&) { NotImplemented(); }
void RadadedorGameFlow::AddPendingQuestReward(const Quest&) { NotImplemented(); }
Running RadadedorGameFlow::CompletedCollection(int, Ref<Dunmere::BaseCaseCollectionView>) { NotImplemented(); }
void RadadedorGameFlow::Restart(const std::string&) { NotImplemented(); }
RadadedorGameFlow::Popup RadadedorGameFlow::ShowCollectionPopup(const Kesmar::ContentTable&) { NotImplemented(); }

} // namespace Highfold
