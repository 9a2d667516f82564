/*
 * Opens the scene between levels and leads the player from loading to free play. OnAwake takes
 * over the data of the last level and registers for signals, and OnStart runs CoInit, which
 * prepares the flows. SceneStart begins the entry flow: rewards, level flows and ads come one
 * after another, and then HandOverToPlayer fires WorldSceneLoaded. This object hears that signal
 * itself, flushes the progress and fires WorldSceneReady. Meanwhile m_isEntryFlow holds back any
 * reload that news from the server asks for.
 */
#include "client/world/world_scene.h"

#include "client/data/cache/file_cache.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/cutscene_events.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/world_scene_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/end_of_content_popups.h"
#include "client/level/flows/game_flow.h"
#include "client/level/flows/sequential_level_flow.h"
#include "client/online/accounts/tracking_authorization_handler.h"
#include "client/online/session/session_manager.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/scenes/scene_manager.h"
#include "client/services/ads/ads.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_analytics.h"
#include "client/story/journal/journal_popup.h"
#include "client/world/hud/meta_hud.h"
#include "client/world/hud_controller.h"
#include "engine/text/text_layout.h"

namespace Dunmere {

using Kesmar::UI::PopupHost;

Ref<IGameFlow> WorldScene::GameFlow() {
    const auto world = Instance();
    return world ? world->m_gameFlow : nullptr;
}

bool WorldScene::IsPlayerBusy() {
    if (!PopupHost::Empty() || SceneManager::Instance()->IsChangingScene()) return true;
    const auto world = Instance();
    // Without a world there is no story action, and only popups and scene changes count.
    return world && world->IsInStoryAction();
}

void WorldScene::OnAwake() {
    *s_instance = this;
    m_gameFlow = getInChildren<IGameFlow>();
    SceneView::OnAwake();
    m_data = GetSceneData<Data>();
    // When no data was handed over, a default one stands in, with a level result of None. Later
    // code uses m_data without checking it.
    if (!m_data) m_data = std::make_shared<Data>();
    CutsceneAnalytics::Init();
    Signals::Register<GameEvents::Cutscene::ShowJournalItem, &WorldScene::ShowJournalItemFromCutscene>(this);
    Signals::Register<GameEvents::WorldSceneLoaded, &WorldScene::FlushProgress>(this);
    Signals::Register<GameEvents::StateUpdatedFromServer, &WorldScene::FollowServer>(this);
}

void WorldScene::OnDestroy() {
    *s_instance = nullptr;
    SceneView::OnDestroy();
}

// Another device has told more of it than this one.
static bool IsStoryBehind() {
    const auto player = Player::Instance();
    return player->StoryManager().IsBehind(player->State());
}

// Arriving

// Made when they show first, the letters of a popup would take more than a frame.
static void PrepareLetters() {
    std::string letters;
    // From '!' to '~' are the 94 visible characters of ASCII. The space is left out, having no
    // shape to prepare.
    for (char letter = '!'; letter <= '~'; ++letter) letters += letter;
    Engine::TextLayout::measure(letters, {.hasTags = false}, 0);
}

void WorldScene::OnStart() {
    Player::PreWarm();
    PrepareLetters();
    m_metaHud->SetDefaultState();
    Kesmar::RunCoroutine(object(), CoInit());
}

Task WorldScene::CoInit() {
    Signals::Fire<GameEvents::WorldScene::WorldSceneOnStart>();
    const auto player = Player::Instance();
    // Done ahead of the flows' Init, so that they start from the refreshed story.
    if (IsStoryBehind()) player->StoryManager().RefreshCompletedActions(player->State());
    GiveMissingStars();
    const Kesmar::CoroutineList tasks = m_gameFlow->Init(*m_data, Player::IsStartOfContent());
    if (!tasks.empty()) co_yield Co::Wait(tasks);
    Engine::Log::info("<<< Initializing world cutscene flow");
    co_yield Co::WaitOrContinue(m_gameFlow->InitWorldCutscene());
    if (AutoPlayCurrentFlow()) HideMetaHud();
    SceneLoaded();
}

void WorldScene::SceneStart() {
    EntryFlowCallback();
    ShowEndOfContentPopup();
    if (AutoPlayCurrentFlow()) PlayCurrentFlow();
}

void WorldScene::EntryFlowCallback() { Kesmar::RunCoroutine(object(), CoEntryFlow()); }

void WorldScene::ShowEndOfContentPopup() {
    const auto player = Player::Instance();
    const bool hasEnded = player->GetMetaGame()->GameState() == GameState::EndGame;
    // Equal values mean there is no news: the end is reached and was announced, or neither. If the
    // end is reached but not announced, the start popup shows; if it was announced but the game
    // goes on again, the end popup does.
    if (hasEnded == player->LocalData().isEndOfContentStartShown) return;
    if (hasEnded) {
        PopupHost::Show<EndOfContentStartPopUp>();
    } else {
        PopupHost::Show<EndOfContentEndPopUp>();
    }
}

Task WorldScene::CoEntryFlow() {
    // Set again because EntryFlowCallback can run this flow a second time.
    m_isEntryFlow = true;
    // The flag stays true on this exit, so CoFollowServer keeps waiting while the scene changes.
    if (SceneManager::Instance()->IsChangingScene()) co_return;
    // An action that plays by itself may be over before this flow is, and then it has let the player in already.
    const bool isPlayingByItself = AutoPlayCurrentFlow();

    // A failed level skips the pending rewards. A visit without any level, with the result None,
    // still gets them.
    if (LevelResult() != LevelEndReason::Failed) {
        co_yield Co::WaitOrContinue(Kesmar::RunCoroutine(object(), CoEntryFlowCompletion()));
    }
    co_yield Co::WaitOrContinue(m_gameFlow->StartFlow());
    // Also runs after a failed level. Otherwise it is the second call, since CoEntryFlowCompletion
    // has made one ahead of the rewards.
    co_yield Co::WaitOrContinue(m_gameFlow->CompleteFlow());
    co_yield Co::WaitOrContinue(Ads::Instance()->ShowInterstitials());

    // Cleared before the flows are told, so they already find the entry flow finished when they
    // ask.
    m_isEntryFlow = false;
    for (const auto& flow : m_gameFlow->CurrentLevelFlows()) {
        FileCache::GetLevelPath(flow->LevelId()); // reads the manifest of its pack now, and not when Play is pressed
        if (flow->IsActive()) flow->WorldSceneEntryFlowFinished(*m_gameFlow);
    }

    if (LevelResult() == LevelEndReason::Completed) {
        // The current level has moved on by now: after level 12 is completed it is 13, and the
        // signal carries 12.
        Signals::Fire<GameEvents::WorldSceneLevelCompleteFinished>(Player::Instance()->CurrentLevelNumber() - 1);
        if (const auto tracking = SessionManager::Instance()->TrackingAuthorizationHandler()) {
            const auto placement = Highfold::TrackingAuthorizationHandler::Placement::AfterLevelComplete;
            const Running check = Kesmar::RunCoroutine(object(), tracking->TrackingAuthorizationCheck(placement));
            co_yield Co::WaitOrContinue(check);
        }
    } else if (LevelResult() == LevelEndReason::None) {
        // Only for a visit that follows no level; a failed one fires neither this nor the signal
        // for a completed level.
        Signals::Fire<GameEvents::WorldSceneLoadingFinished>();
    }

    m_metaHud->SetContent(
        Kesmar::ContentTable{{"isEndOfContent", Player::Instance()->StoryManager().IsEndOfContent()}});
    if (!isPlayingByItself) HandOverToPlayer();
}

Task WorldScene::CoEntryFlowCompletion() {
    co_yield Co::WaitOrContinue(m_gameFlow->CompleteFlow());
    co_yield Co::WaitOrContinue(m_gameFlow->GivePendingRewards(false));
}

void WorldScene::HandOverToPlayer() {
    m_isPlayingAction = false;
    ShowHotspots();
    CheckEndOfContent();
    // Comes last, so that listeners find the action marked as over and the hotspots shown.
    Signals::Fire<GameEvents::WorldSceneLoaded>();
}

// Nobody waits for the server's answer.
void WorldScene::FlushProgress() {
    ClientOperationManager::Instance()->Flush();
    OnWorldSceneReady();
}

void WorldScene::OnWorldSceneReady() { Signals::Fire<GameEvents::WorldSceneReady>(); }

// Each update from the server starts a wait of its own, which looks again every frame.
void WorldScene::FollowServer() { Kesmar::RunCoroutine(object(), CoFollowServer()); }

// The story of another device may arrive while the world shows that of this one.
Task WorldScene::CoFollowServer() {
    while (m_isEntryFlow || IsPlayerBusy()) co_yield nullptr;
    // Asked only after the wait, as the story may have caught up in the meantime. The load passes
    // no data, unlike ReloadScene, which hands on m_data with its level result and leavesOutStory.
    if (IsStoryBehind()) SceneManager::LoadScene<WorldScene>();
}

void WorldScene::ReloadScene() { SceneManager::LoadScene<WorldScene>(m_data); }

// The HUD

Ref<Kesmar::UI::Popup> WorldScene::PlayNextLevel() {
    // The caller gets null when nothing was opened, and has to expect it.
    if (!PopupHost::Empty() || SceneManager::Instance()->IsChangingScene()) return nullptr;
    // The flow is used unchecked, so the game flow must have a SequentialLevelFlow.
    return m_gameFlow->GetLevelFlow<Highfold::SequentialLevelFlow>()->EntryPointClicked(*m_gameFlow);
}

void WorldScene::OpenJournal() {
    if (!PopupHost::Empty()) return;
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/Select");
    PopupHost::Show<Highfold::JournalPopup>({{"gameFlow", m_gameFlow}});
}

void WorldScene::ShowCoinBar(bool show) { m_metaHud->SetCoinBar(show); }

void WorldScene::HideMetaHud() { m_gameFlow->HudController()->SetHUDVisible(false); }

void WorldScene::ReopenMetaHud() {
    m_gameFlow->HudController()->SetHUDVisible(true);
    m_metaHud->ReturnFromStory();
    m_metaHud->SetContent(Kesmar::ContentTable{{"gameFlow", m_gameFlow}});
    // Fired once the HUD is visible and has its content again, so that listeners update what is
    // now on show.
    Signals::Fire<GameEvents::ConsumableUpdated>();
}

void WorldScene::ClearSupportNotification() { m_metaHud->UpdateHelpDeskNotification(); }

} // namespace Dunmere
