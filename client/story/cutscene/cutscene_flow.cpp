/*
 * Builds the graph of the active chapter's story actions and starts the cutscene that belongs to a
 * node. GetActiveFlow makes the nodes and links them; whether a node is watched or available is
 * asked of the story manager at each call, so the nodes store no progress. Loading runs as a
 * coroutine that hands the loaded controller to InitWorldCutscene, which leaves it stopped, or to
 * StartCutscene, which plays it. Both prefer a pending tutorial trigger to the action's own marker
 * as the place to start, but only StartCutscene uses the trigger up.
 */
#include "client/story/cutscene/cutscene_flow.h"

#include "client/data/player.h"
#include "client/framework/signals/cutscene_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/flows/game_flow.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/cutscene_player.h"
#include "client/world/map/location_controller.h"

#include <algorithm>
#include <map>
#include <utility>

namespace Highfold {

using Dunmere::Player;

// Owns the nodes by value. A std::map does not move its elements, so the raw pointers between
// nodes stay valid as long as the graph lives. The nodes point back to it weakly, since a strong
// pointer would make a cycle that is never freed.
struct CutsceneFlow::Graph {
    std::map<int, CutsceneFlow> nodes; // by the ids of their actions

    CutsceneFlow* Find(int id) {
        const auto found = nodes.find(id);
        return found == nodes.end() ? nullptr : &found->second;
    }
};

std::shared_ptr<ICutsceneFlow> CutsceneFlow::GetActiveFlow() {
    const auto active = Player::Instance()->StoryManager().GetNextCutsceneAction();
    if (!active) return nullptr;
    Engine::Log::info("Next active cutscene flow: " + active->name());

    const auto graph = std::make_shared<Graph>();
    const auto actions = active->Chapter->Actions();
    for (const auto& action : actions) {
        CutsceneFlow& node = graph->nodes[action->Id()];
        node.m_graph = graph;
        node.m_actionData = action;
    }
    // Links need a second pass: an action may lead to one further down the list, whose node did
    // not exist yet during the first. The order of the pushes gives NextFlows its order, next
    // actions before alternative ones.
    for (const auto& action : actions) {
        auto& nextFlows = graph->Find(action->Id())->m_nextFlows;
        for (const auto& next : action->NextActions()) nextFlows.push_back(graph->Find(next->Id()));
        for (const auto& alternative : action->AlternativeActions()) {
            if (!alternative) continue; // its file is missing, and the log has said so
            if (CutsceneFlow* node = graph->Find(alternative->Id())) {
                nextFlows.push_back(node);
            } else {
                Engine::Log::warning("Alternative flow " + std::to_string(alternative->Id()) + " not found");
            }
        }
    }
    // The pointer returned shares ownership of the whole graph, which would otherwise end with
    // this function. The result is null if the active action is not among those of its chapter.
    CutsceneFlow* node = graph->Find(active->Id());
    return node ? node->Shared() : nullptr;
}

ICutsceneFlow::Flows CutsceneFlow::NextFlows() const {
    Flows flows;
    for (CutsceneFlow* next : m_nextFlows) flows.push_back(next->Shared());
    return flows;
}

bool CutsceneFlow::AutoPlay() const { return m_actionData->AutoPlay(); }

bool CutsceneFlow::Watched() const { return Player::Instance()->StoryManager().IsActionCompleted(m_actionData); }

bool CutsceneFlow::WatchedAlternatives() const {
    // With no alternatives this is true, as all_of is for an empty range.
    return std::ranges::all_of(m_actionData->AlternativeActions(), [](const auto& alternative) {
        return Player::Instance()->StoryManager().IsActionCompleted(alternative);
    });
}

bool CutsceneFlow::Available() const {
    return !Watched() && Player::Instance()->StoryManager().ParentActionsCompleted(m_actionData);
}

// The task ends with the game flow's object.
Running CutsceneFlow::LoadWorldCutscene(Dunmere::IGameFlow& gameFlow, Ref<ActionHotspotHUD> hud) {
    // The captured shared pointer keeps the node and its graph alive until the load is done, even
    // if the caller drops its own.
    const auto loaded = [self = Shared(), &gameFlow](Ref<CutsceneController> controller) {
        self->InitWorldCutscene(gameFlow, controller);
    };
    return Kesmar::RunCoroutine(gameFlow.Host(),
                                CutsceneController::CoLoadCutscene(hud, m_actionData->CutsceneName(), loaded));
}

void CutsceneFlow::InitWorldCutscene(Dunmere::IGameFlow& gameFlow, Ref<CutsceneController> cutsceneController) {
    // A load that gave no controller leaves the map camera on and fires no SceneLoaded.
    if (!cutsceneController) return;
    cutsceneController->SetActiveFlow(Shared());
    gameFlow.LocationController()->DisableMapCamera();
    // The trigger is only read here, so a later StartCutscene still finds it and resumes from the
    // same place.
    if (const auto& trigger = Player::Instance()->StoryManager().ActiveTutorialTrigger) {
        cutsceneController->ResumeFromTrigger(*trigger);
    } else {
        cutsceneController->SetTimeByMarker(m_actionData->Id(), Watched());
    }
    cutsceneController->FullStop();
    Signals::Fire<Dunmere::GameEvents::Cutscene::SceneLoaded>();
}

Running CutsceneFlow::LoadCutscene(Ref<CutscenePlayer> cutscenePlayer) {
    const auto loaded = [self = Shared(), cutscenePlayer](Ref<CutsceneController> controller) {
        if (controller) self->StartCutscene(controller, cutscenePlayer);
    };
    return Kesmar::RunCoroutine(cutscenePlayer->object(),
                                CutsceneController::CoLoadCutscene(nullptr, m_actionData->CutsceneName(), loaded));
}

void CutsceneFlow::StartCutscene(Ref<CutsceneController> cutsceneController, Ref<CutscenePlayer> cutscenePlayer) {
    cutsceneController->SetActiveFlow(Shared());
    // Clears a skip left over from an earlier showing, which would otherwise be reported with this
    // one.
    cutscenePlayer->Begin();
    cutsceneController->Reset();
    // Takes the trigger and empties it in one step. CutscenePlayer::HandleEndOfAction reads a
    // trigger that is set as an interruption, so one left here would make an action watched to its
    // end count as interrupted.
    if (const auto trigger = std::exchange(Player::Instance()->StoryManager().ActiveTutorialTrigger, std::nullopt)) {
        cutsceneController->ResumeFromTrigger(*trigger);
    } else {
        cutsceneController->SetTimeByMarker(m_actionData->Id(), false);
    }
    cutsceneController->PrepareDialogues();
    Signals::Fire<Dunmere::GameEvents::Cutscene::SceneLoaded>();
    cutsceneController->BeginPlay();
}

} // namespace Highfold
