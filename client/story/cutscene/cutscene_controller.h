#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/story/cutscene/cutscene_flow.h"
#include "engine/loop/per_run.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Engine {
class Camera;
}

namespace Highfold {

class CutsceneActionHotspot;

// The root of a cutscene scene, which lies beside the world: it plays the scene's actions and has their hotspots.
//
// TODO(first version): it loads no scene, but takes the one that a test has put there. There is no timeline: an action
// ends a frame after it starts. Of the ways to show hotspots it has only the world's.
class CutsceneController : public Kesmar::Behaviour {
public:
    using Hotspot = Ref<CutsceneActionHotspot>;
    using Loaded = std::function<void(Ref<CutsceneController> controller)>; // none after a failure

    static Ref<CutsceneController> Instance() { return *s_instance; } // none without a cutscene scene
    static Task CoLoadCutscene(Ref<ActionHotspotHUD> hud, std::string cutsceneName, Loaded callback);

    void OnAwake() override;
    void OnUpdate() override;

    Ref<Engine::Camera> CutsceneCamera() const { return m_cutsceneCamera; }
    Ref<ActionHotspotHUD> HotspotHud() const { return m_hud; }
    const std::shared_ptr<ICutsceneFlow>& ActiveFlow() const { return m_activeFlow; }
    void SetActiveFlow(std::shared_ptr<ICutsceneFlow> flow) { m_activeFlow = std::move(flow); }

    // Playing
    void BeginPlay();
    void Stop();

    // Hotspots
    void InitHotspots();
    void HideAllHotspots();
    void ShowHotspot(Hotspot hotspot);
    Hotspot ShowHotspot(int nextActionId); // or none
    void ActivateHotspot(Hotspot hotspot); // shows it, if it offers one of the next actions
    void ShowHotspotsForActiveFlow();
    void ShowHotspots(const std::vector<int>& holderActionIds); // of the actions that follow these
    void ShowHotspotsByHolderId(int holderActionId);
    void ShowActiveHotspots(); // of the actions that are not watched, but all that leads to them
    std::vector<Hotspot> VisibleHotspots() const;
    Hotspot GetCurrentActionHotspot() const;
    void HandleCutsceneHotspotClick(Hotspot hotspot); // opens the card of its action
    void PlayCutsceneAction(int cutsceneMarkerId);    // which the player has bought

private:
    std::shared_ptr<ICutsceneFlow> FindNextFlow(int actionId) const;
    Hotspot FindHotspot(int nextActionId) const;

    Ref<Engine::Camera> m_cutsceneCamera;
    Ref<Engine::SceneObject> m_hotspotsRoot;

    std::vector<Hotspot> m_actionHotspots;
    std::shared_ptr<ICutsceneFlow> m_activeFlow;
    Ref<ActionHotspotHUD> m_hud;

    static inline Engine::PerRun<Ref<CutsceneController>> s_instance;

    BOOST_DESCRIBE_CLASS(CutsceneController, (Kesmar::Behaviour), (), (), (m_cutsceneCamera, m_hotspotsRoot))
};

} // namespace Highfold
