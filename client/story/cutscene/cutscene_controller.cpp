#include "client/story/cutscene/cutscene_controller.h"

#include "client/framework/signals/cutscene_events.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/world/action_hotspot_hud.h"

namespace Highfold {

Task CutsceneController::CoLoadCutscene(Ref<ActionHotspotHUD> hud, std::string, Loaded callback) {
    const auto controller = Instance();
    if (controller) {
        controller->m_hud = hud;
        controller->InitHotspots();
    }
    callback(controller);
    co_return;
}

void CutsceneController::OnAwake() {
    *s_instance = this;
    if (m_hotspotsRoot) m_actionHotspots = m_hotspotsRoot->getAllInChildren<CutsceneActionHotspot>();
    HideAllHotspots();
}

void CutsceneController::BeginPlay() {
    HideAllHotspots();
    Signals::Fire<Dunmere::GameEvents::Cutscene::StartPlaying>();
    RegisterUpdate();
}

void CutsceneController::OnUpdate() { Stop(); }

void CutsceneController::Stop() {
    Engine::Log::info("Stop cutscene");
    UnregisterUpdate();
    Signals::Fire<Dunmere::GameEvents::Cutscene::EndOfAction>();
}

} // namespace Highfold
