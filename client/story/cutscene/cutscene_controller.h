#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/story/cutscene/cutscene_flow.h"
#include "client/story/cutscene/timeline_markers.h"
#include "client/world/world_tutorials/ab_test_tutorial.h"
#include "engine/loop/per_run.h"
#include "engine/timeline/director.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class LevelBackgroundCreator;

namespace Engine {
class Camera;
}

namespace Highfold {

class CutsceneActionHotspot;
class CutsceneChapterResources;

// The root of a cutscene scene, which lies beside the world: it plays the scene's actions and has their hotspots.
//
// Each action is a stretch of the root timeline: from its marker to the next end signal, or a clip that plays a
// timeline of its own. The director rests for each dialogue, journal item and tap that a signal asks for. After the end
// of the action it rests for good, and `EndOfAction` is fired as soon as no dialogue is left.
class CutsceneController : public Kesmar::Behaviour {
public:
    using Hotspot = Ref<CutsceneActionHotspot>;
    using Loaded = std::function<void(Ref<CutsceneController> controller)>; // none after a failure
    using Dialogues = std::vector<Ref<DialogueData>>;

    // An action that a nested timeline plays.
    struct TimelineMapping {
        std::string clipName; // of the root timeline's control clip
        Ref<CutsceneActionData> action;
        Ref<Engine::Director> director;
        Ref<Engine::TimelineClip> clip = nullptr; // found on wake-up
    };

    static constexpr const char* CHARACTER_TAG = "CutsceneCharacter";

    static Ref<CutsceneController> Instance() { return *s_instance; } // none without a cutscene scene
    // While another cutscene scene is loaded it ends without the callback.
    static Task CoLoadCutscene(Ref<ActionHotspotHUD> hud, std::string cutsceneName, Loaded callback);

    void OnAwake() override;
    void OnUpdate() override;

    Ref<Engine::Camera> CutsceneCamera() const { return m_cutsceneCamera; }
    Ref<Engine::Transform> FeaturedImageContainer() const { return m_featuredImageContainer; }
    Ref<CutsceneChapterResources> Resources() const { return m_resources; }
    Ref<::LevelBackgroundCreator> LevelBackgroundCreator() const { return m_backgroundCreator; } // may be none
    Ref<ActionHotspotHUD> HotspotHud() const { return m_hud; }
    const std::shared_ptr<ICutsceneFlow>& ActiveFlow() const { return m_activeFlow; }
    void SetActiveFlow(std::shared_ptr<ICutsceneFlow> flow) { m_activeFlow = std::move(flow); }

    // Positioning. What the timeline lacks is an error in the log, and the director stays where it is.
    void SetTime(double time);
    void SetTimeByMarker(int markerId, bool end); // the id of an action
    void Seek(int markerIndex);
    void ResumeFromTrigger(const FTUE::CutsceneTutorialTrigger& trigger); // its dialogue goes on after its line
    void FullStop() { m_director->stop(); }

    // Playing
    void PrepareDialogues();              // of the action at which the director stands
    Dialogues RemainingDialogues() const; // the one on the screen first
    void BeginPlay();
    void Play();
    void Pause();
    void Resume(); // after the end of the action: opens the next dialogue that is left
    void Skip();
    void Stop();
    void Reset();
    void HideCharacters();
    void ShowHiddenCharacters();

    // What the timeline's signals call
    void HandleShowDialogue();
    void HandleShowJournalItem();
    void HandleWaitForInput();
    void HandleEndOfAction();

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
    using Result = std::function<void(bool isLoaded)>;
    using DialogueEmitters = std::vector<Ref<DialogueSignalEmitter>>;

    static void DownloadAssets(const std::string& cutsceneName, Result callback);
    static void LoadCutsceneAssets(const std::string& cutsceneName, Result callback);

    void MapNestedTimelines();
    const TimelineMapping* FindMapping(int actionId) const;
    Ref<Engine::TimelineClip> FindTimelineClip(int actionId) const;
    Ref<Engine::SignalEmitter> FindNextEndOfActionSignal(double time) const;
    Ref<JournalItemSignalEmitter> FindEmitterByTime(double time) const;
    DialogueEmitters FindDialogues(int actionId) const;
    DialogueEmitters FindDialogues(double startTime, double endTime) const;
    static Dialogues ExtractDialogues(DialogueEmitters emitters);

    int ActiveActionId() const { return m_activeFlow->ActionData()->Id(); }
    void OpenNextDialogue();
    void LogState();
    void HandleDirectorStartPlaying();
    void HandleDialogueEnded();
    void HandleJournalItemShown();
    void HandleTutorialTriggered(const FTUE::CutsceneTutorialTrigger& trigger);

    std::shared_ptr<ICutsceneFlow> FindNextFlow(int actionId) const;
    Hotspot FindHotspot(int nextActionId) const;

    Ref<Engine::Director> m_director;
    std::vector<TimelineMapping> m_nestedTimelines;
    Ref<Engine::Camera> m_cutsceneCamera;
    Ref<Engine::SceneObject> m_hotspotsRoot;
    Ref<Engine::Transform> m_featuredImageContainer;
    Ref<CutsceneChapterResources> m_resources;
    Ref<Engine::SignalAsset> m_endOfActionSignalAsset;
    Ref<CutscenePlayer> m_cutscenePlayer; // the world's, where there is one

    Ref<Engine::Timeline> m_rootTimeline;
    std::vector<Hotspot> m_actionHotspots;
    std::shared_ptr<ICutsceneFlow> m_activeFlow;
    Ref<::LevelBackgroundCreator> m_backgroundCreator;
    Ref<ActionHotspotHUD> m_hud;

    std::deque<Ref<DialogueData>> m_dialogues; // each dialogue signal takes the next
    Ref<DialogueData> m_activeDialouge;
    std::vector<Ref<Engine::SceneObject>> m_hiddenCharacters;
    Ref<JournalItemData> m_activeItem;
    bool m_isEndOfAction = false; // reached, skipped to, or brought about by a tutorial
    bool m_isPlaying = false;
    float m_stateLogTimer = 0;
    std::optional<FTUE::CutsceneTutorialTrigger> m_activeTrigger; // from which this showing goes on

    static inline Engine::PerRun<Ref<CutsceneController>> s_instance;

    BOOST_DESCRIBE_CLASS(CutsceneController, (Kesmar::Behaviour),
                         (Seek, HandleShowDialogue, HandleShowJournalItem, HandleWaitForInput, HandleEndOfAction), (),
                         (m_director, m_nestedTimelines, m_cutsceneCamera, m_hotspotsRoot, m_featuredImageContainer,
                          m_resources, m_endOfActionSignalAsset, m_cutscenePlayer))
};
BOOST_DESCRIBE_STRUCT(CutsceneController::TimelineMapping, (), (clipName, action, director))

} // namespace Highfold
