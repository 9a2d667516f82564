#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "client/level/level_end_reason.h"
#include "client/scenes/scene_view.h"
#include "core/meta/managers/meta_game_level_manager.h"
#include "engine/loop/per_run.h"
#include "engine/loop/routine.h"

#include <memory>
#include <optional>

namespace Highfold {
class CutsceneActionData;
class CutscenePlayer;
class ICutsceneFlow;
class JournalItemData;
class MetaHUD;
} // namespace Highfold
namespace Kesmar::UI {
class Popup;
}

namespace Dunmere {

class IGameFlow;
class ILevelFlow;

// What a level hands back.
struct WorldSceneData {
    Dunmere::LevelType levelType = LevelType::None;
    std::shared_ptr<ILevelFlow> levelFlow;
    Dunmere::LevelEndReason levelEndReason = LevelEndReason::None;
    bool lostLife = false;
    std::optional<MetaGameLevelManager::Results> levelResults;
    bool leavesOutStory = false; // its scene could not be loaded, so this visit shows the map
};

// The root of the scene between levels. It lets the flows see what a level has changed, plays the actions of the story
// and records them. Each time the player is free to act again it fires `WorldSceneLoaded`: the progress goes to the
// server, and on `WorldSceneReady` the bars come and the landing loop runs.
class WorldScene : public SceneView {
public:
    using Data = WorldSceneData;
    using Action = Ref<Highfold::CutsceneActionData>;
    using CutsceneFlow = std::shared_ptr<Highfold::ICutsceneFlow>;

    static Ref<WorldScene> Instance() { return *s_instance; }
    static Ref<IGameFlow> GameFlow(); // none without a world
    static bool IsPlayerBusy();       // with something that no landing may interrupt, such as a popup

    void OnAwake() override;
    void OnStart() override;
    void OnDestroy() override;
    void SceneStart() override;

    bool IsEntryFlow() const { return m_isEntryFlow; } // the scene is still opening
    bool IsChapterCompleting() const { return false; }
    LevelEndReason LevelResult() const { return m_data ? m_data->levelEndReason : LevelEndReason::None; }
    void EntryFlowCallback(); // runs the entry flow again
    void ReloadScene();
    void LeaveOutStory() { m_data->leavesOutStory = true; } // from the next `ReloadScene` on
    void FlushProgress();
    void OnWorldSceneReady();

    // For the HUD. These three do nothing while a popup is open.
    Ref<Kesmar::UI::Popup> PlayNextLevel();
    Ref<Kesmar::UI::Popup> PlayEndOfContentLevel() { return PlayNextLevel(); }
    void OpenJournal();

    void ShowCoinBar(bool show) override;
    void HideMetaHud();
    void ReopenMetaHud();
    void ClearSupportNotification();

    // The story
    static void PlayCutscene(CutsceneFlow flow); // one of another scene loads the world anew
    Ref<Highfold::CutscenePlayer> CutscenePlayer() const { return m_cutscenePlayer; }
    bool IsInStoryAction() const; // from the opening of its card until it is recorded
    void OpenCutscenePlayer();
    void CloseCutscenePlayer();
    void ShowHotspots();
    void ShowJournalItemFromCutscene(Ref<Highfold::JournalItemData> item);
    void HandleCutsceneWatched(Action watchedActionData, bool skipped);
    void HuandleCutsceneInterrupted(); // by a tutorial: the next level begins
    void CheckEndOfContent();          // whether the story has grown since the player saw its end
    void RestartAsNewPlayer();

private:
    // What is owed for an action that was watched, and what it has brought.
    struct Bill {
        Action action;
        ConsumableBalance cost;
        GenericList<std::int32_t> leads;
    };

    Task CoInit();
    void FollowServer();
    Task CoFollowServer();
    Task CoEntryFlow();
    Task CoEntryFlowCompletion();
    void ShowEndOfContentPopup();
    void HandOverToPlayer();

    bool AutoPlayCurrentFlow() const;
    static void GiveMissingStars();
    void PlayCurrentFlow();
    Engine::Routine CoPlayCutsceneFlow(CutsceneFlow flow);
    Engine::Routine CoProgressionFlow(Bill bill);
    GenericList<std::int32_t> TakeLeads(Action watched);
    static void Settle(const Bill& bill, int collectibleIndex, int entryIndex);

    Ref<Highfold::CutscenePlayer> m_cutscenePlayer;
    Ref<Highfold::MetaHUD> m_metaHud;

    std::shared_ptr<Data> m_data;
    Ref<IGameFlow> m_gameFlow;
    GenericList<std::int32_t> m_itemsShown; // by the action that plays
    bool m_isEntryFlow = true;
    bool m_isPlayingAction = false; // or showing what it has brought

    static inline Engine::PerRun<Ref<WorldScene>> s_instance;

    BOOST_DESCRIBE_CLASS(WorldScene, (SceneView), (), (), (m_cutscenePlayer, m_metaHud))
};

} // namespace Dunmere
