/*
 * Decides which hotspots of a cutscene are seen and leads from a tapped one to the action it
 * offers. The scene's hotspots and the successors of the active flow are matched by action id, so
 * most lookups need an active flow to be set. InitHotspots gives the hotspots their actions after
 * loading; the Show methods then add to what is visible, and HideAllHotspots clears it. A tap
 * opens the card of the action, and PlayCutsceneAction hands the matching flow to the world.
 */
#include "client/data/player.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/world/action_hotspot_hud.h"
#include "client/world/world_scene.h"

namespace Highfold {

// Looks only at the direct successors of the active flow; an action further on gives null, just
// like an unknown one.
std::shared_ptr<ICutsceneFlow> CutsceneController::FindNextFlow(int actionId) const {
    for (const auto& flow : m_activeFlow->NextFlows()) {
        if (flow->ActionData()->Id() == actionId) return flow;
    }
    return nullptr;
}

// If several hotspots lead to the same action, the first in the list is taken.
CutsceneController::Hotspot CutsceneController::FindHotspot(int nextActionId) const {
    for (const Hotspot& hotspot : m_actionHotspots) {
        if (hotspot->NextActionId() == nextActionId) return hotspot;
    }
    return nullptr;
}

void CutsceneController::InitHotspots() {
    for (const Hotspot& hotspot : m_actionHotspots) {
        if (const auto action =
                Dunmere::Player::Instance()->StoryManager().FindCutsceneActionById(hotspot->NextActionId())) {
            // ShowActiveHotspots relies on the action set here and passes over a hotspot that has
            // none.
            hotspot->Init(action);
        } else {
            Engine::Log::warning("Uninitialized " + hotspot->name());
        }
    }
}

// Which are seen

void CutsceneController::HideAllHotspots() {
    for (const Hotspot& hotspot : m_actionHotspots) hotspot->object()->setActive(false);
}

void CutsceneController::ShowHotspot(Hotspot hotspot) {
    // Null is allowed, so the overload by id can pass on the result of its search unchecked.
    if (hotspot) hotspot->object()->setActive(true);
}

CutsceneController::Hotspot CutsceneController::ShowHotspot(int nextActionId) {
    const Hotspot hotspot = FindHotspot(nextActionId);
    ShowHotspot(hotspot);
    return hotspot;
}

void CutsceneController::ActivateHotspot(Hotspot hotspot) {
    // Every way of showing that starts from flows, holders or progress ends here, so a hotspot
    // whose action does not follow the active one stays as it was.
    if (FindNextFlow(hotspot->NextActionId())) return ShowHotspot(hotspot);
    Engine::Log::warning(hotspot->name() + " is not among next actions of " +
                         std::to_string(m_activeFlow->ActionData()->Id()));
}

void CutsceneController::ShowHotspotsForActiveFlow() {
    for (const auto& flow : m_activeFlow->NextFlows()) {
        if (!flow->Available()) continue;
        const int id = flow->ActionData()->Id();
        if (const Hotspot hotspot = FindHotspot(id)) {
            ActivateHotspot(hotspot);
        } else {
            Engine::Log::warning("Hotspot id " + std::to_string(id) + " not found");
        }
    }
}

void CutsceneController::ShowHotspots(const std::vector<int>& holderActionIds) {
    for (const int id : holderActionIds) ShowHotspotsByHolderId(id);
}

void CutsceneController::ShowHotspotsByHolderId(int holderActionId) {
    for (const Hotspot& hotspot : m_actionHotspots) {
        // A holder may have hotspots that the active flow does not lead to; ActivateHotspot logs
        // those and leaves them.
        if (hotspot->IsHolderAction(holderActionId)) ActivateHotspot(hotspot);
    }
}

void CutsceneController::ShowActiveHotspots() {
    const StoryManager& story = Dunmere::Player::Instance()->StoryManager();
    for (const Hotspot& hotspot : m_actionHotspots) {
        const auto action = hotspot->ActionData();
        // All three conditions are about the player's progress; ActivateHotspot still adds its
        // own, that the action follows the active one.
        if (action && !story.IsActionCompleted(action) && story.ParentActionsCompleted(action))
            ActivateHotspot(hotspot);
    }
}

std::vector<CutsceneController::Hotspot> CutsceneController::VisibleHotspots() const {
    std::vector<Hotspot> visible = m_actionHotspots;
    std::erase_if(visible, [](const Hotspot& hotspot) { return !hotspot->object()->isActive(); });
    return visible;
}

CutsceneController::Hotspot CutsceneController::GetCurrentActionHotspot() const {
    for (const Hotspot& hotspot : m_actionHotspots) {
        // With several hotspots shown, the first in the list wins.
        if (hotspot->object()->isActiveSelf()) return hotspot;
    }
    return nullptr;
}

// From a tap to its action

void CutsceneController::HandleCutsceneHotspotClick(Hotspot hotspot) {
    const auto flow = FindNextFlow(hotspot->NextActionId());
    if (!flow) {
        return Engine::Log::error("Flow " + std::to_string(hotspot->NextActionId()) + " not found in " +
                                  m_activeFlow->ActionData()->name());
    }
    m_hud->OpenHotspot(flow->ActionData(), hotspot, this);
    // The tapped hotspot keeps its animation while the others that are visible stop theirs.
    for (const Hotspot& other : VisibleHotspots()) {
        if (other != hotspot) other->IconTag()->StopAnimation(false);
    }
}

void CutsceneController::PlayCutsceneAction(int cutsceneMarkerId) {
    // The id is compared with action ids, as in the other lookups here.
    if (const auto flow = FindNextFlow(cutsceneMarkerId)) return Dunmere::WorldScene::PlayCutscene(flow);
    Engine::Log::error("Marker " + std::to_string(cutsceneMarkerId) + " not found in " +
                       m_activeFlow->ActionData()->name());
}

} // namespace Highfold
