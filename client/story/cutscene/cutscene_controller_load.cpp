/*
 * Brings a cutscene scene in beside the world: first the assets of its chapter, then the scene
 * itself. CoLoadCutscene is a coroutine that waits for each step and hands over the controller
 * once its HUD and hotspots are set. If the assets or the scene fail, both cases end in one popup,
 * where the player tries again or gives up, and the callback gets null after it closes.
 */
#include "client/data/content_database.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/co.h"
#include "client/online/sync/game_server_request_policy.h"
#include "client/scenes/scene_load_spinner_popup.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/world/action_hotspot_hud.h"
#include "client/world/world_scene.h"
#include "engine/objects/scenes.h"

#include <algorithm>

namespace Highfold {

using Dunmere::ContentDatabase;
using Dunmere::Player;
namespace Log = Engine::Log;

void CutsceneController::DownloadAssets(const std::string& cutsceneName, Result callback) {
    // The name and the callback are captured by value, because the download may finish after this
    // function has returned and its reference parameters are gone.
    const auto load = [cutsceneName, callback] { LoadCutsceneAssets(cutsceneName, callback); };
    const auto fail = [callback] {
        Log::info(">>> DownloadAssets failed");
        callback(false);
    };
    ContentDatabase::DownloadMandatoryCutsceneAssets(ContentDatabase::FindChapterConfig(cutsceneName), load, fail);
}

void CutsceneController::LoadCutsceneAssets(const std::string& cutsceneName, Result callback) {
    const auto loaded = [cutsceneName, callback](bool isLoaded) {
        Log::info(isLoaded ? ">>> LoadCutsceneAssets for " + cutsceneName + " FINE" : ">>> LoadCutsceneAssets failed");
        callback(isLoaded);
    };
    ContentDatabase::LoadStoryContentAssets(ContentDatabase::FindChapterConfig(cutsceneName), loaded);
}

static bool IsCutsceneSceneLoaded() {
    const std::vector<std::string> loaded = Engine::Scenes::names();
    // One loaded scene that is also in the story's list is enough; the world and other scenes do
    // not count.
    return std::ranges::find_first_of(loaded, StoryManager::Data()->AllScenes()) != loaded.end();
}

// The player goes back to the chapter before. The way on is paid on arrival, so it has cost nothing. Inside a chapter
// there is no way back, and the same scene would fail again: then the world opens without it, for the levels.
static void GiveUpLoading() {
    const auto player = Player::Instance();
    const auto last = player->StoryManager().GetLastWatchedCutsceneAction();
    // Cleared on both ways of giving up, just as for another try.
    ContentDatabase::ClearLoadingBundles();
    if (!last || last->ActionType() != CutsceneActionType::Go) {
        if (const auto world = Dunmere::WorldScene::Instance()) world->LeaveOutStory();
        return;
    }
    // The action must be removed first, as the completed actions are then worked out again from
    // the changed state.
    player->State().RemoveLastWatchedCutsceneOnFailure();
    player->StoryManager().RefreshCompletedActions(player->State());
}

static Ref<Kesmar::UI::Popup> ShowChapterDownloadError() {
    // Another try only clears the bundles here; the loading itself starts over when the world is
    // reloaded on closing the popup.
    const auto answer = [](bool retry) { retry ? ContentDatabase::ClearLoadingBundles() : GiveUpLoading(); };
    const Ref<Kesmar::UI::Popup> popup = Dunmere::Networking::GameServerRequestPolicy::ShowNetworkErrorPopup(
        Dunmere::NetworkErrorPopup::Message::ChapterDownloadError, false, answer);
    Dunmere::SceneLoadSpinnerPopup::Adopt(popup);
    return popup;
}

// The parameters are taken by value since the coroutine outlives the call: it is suspended several
// times and still needs them afterwards.
Task CutsceneController::CoLoadCutscene(Ref<ActionHotspotHUD> hud, std::string cutsceneName, Loaded callback) {
    const std::string sceneName = StoryManager::Data()->FindEditorSceneName(cutsceneName).value_or("");
    if (IsCutsceneSceneLoaded()) co_return Log::error("Aborted attempt to load multiple cutscenes: " + cutsceneName);

    Log::info("Download asset: " + cutsceneName);
    // The lambda holds a copy that shares its result with this one, so the loop below sees the
    // answer. Until it comes, the coroutine yields and looks again when it is resumed.
    const Kesmar::Awaited<bool> hasAssets;
    DownloadAssets(cutsceneName, [cutsceneName, hasAssets](bool isLoaded) {
        Log::info("Loaded scene bundle " + cutsceneName + " OK = " + Kesmar::Value(isLoaded).ToText());
        Player::Instance()->StoryManager().SetLoadedCutsceneBundle(cutsceneName);
        hasAssets(isLoaded);
    });
    while (!hasAssets) co_yield nullptr;
    Log::info("Download complete: " + Kesmar::Value(!*hasAssets).ToText());

    std::shared_ptr<Engine::SceneLoad> load;
    if (*hasAssets) {
        Player::Instance()->StoryManager().ExtractEmotionsFromCurrentChapter();
        Log::info("Scene loading: " + sceneName);
        // Additive keeps the world loaded, which the popup's handler and the played cutscene need.
        load = Engine::Scenes::load(sceneName, Engine::LoadMode::Additive);
        Log::info("Scene loading: operation=" + Kesmar::Value(bool(load)).ToText());
    }
    if (load) {
        Log::info("Scene loading: waiting");
        co_yield Co::Wait(load);
        Log::info("Scene loading: complete");
    }
    // The controller sets the instance when it wakes up. Without a load the instance is not asked
    // at all, so a failed download goes straight to the popup.
    if (const auto controller = load ? Instance() : nullptr) {
        controller->m_hud = hud;
        // OnAwake has collected the hotspots by now. They get their actions before the callback,
        // which can therefore show them at once.
        controller->InitHotspots();
        co_return callback(controller);
    }

    // The world is loaded anew however the player closes the popup: without its scene it might never show its bars.
    // Not when all popups are closed, which is how the session restarts.
    const Ref<Kesmar::UI::Popup> popup = ShowChapterDownloadError();
    popup->onClose.push_back([] {
        if (const auto world = Dunmere::WorldScene::Instance()) world->ReloadScene();
    });
    // The caller hears of the failure only after the popup is closed.
    co_yield Co::Wait(popup);
    callback(nullptr);
}

} // namespace Highfold
