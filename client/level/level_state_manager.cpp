/*
 * Runs a level from its entry data until the world scene is loaded again. Init registers the
 * listeners and starts the level, which either plays back an input log or sets up the game logic
 * from the entry response. A win goes through LevelCompleted into the coroutine CoShowLevelEnd; a
 * loss or an exit goes through the popup of LevelFailedGiveUp into Leave. On both ways
 * TellLevelEnd can report to the player's meta game and keep the answer in m_levelResults, which
 * ReturnToMap hands to the world scene together with m_levelEndReason.
 */
#include "client/level/level_state_manager.h"

#include "client/data/configuration/game_data.h"
#include "client/data/configuration/story_assets.h"
#include "client/data/content_database.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/devtools/cheats/debug_popup.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/audio/music_handler.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/views/message_popup.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/spinner_popup.h"
#include "client/framework/widgets/basic_button.h"
#include "client/level/flows/level_flow.h"
#include "client/level/game_scene.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/level_ui/hud/level_hud.h"
#include "client/level_ui/popups/level_completed_popup.h"
#include "client/level_ui/popups/level_exit_popup.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/level_ui/popups/out_of_moves_popup.h"
#include "client/playback/game_action_handler.h"
#include "client/scenes/scene_manager.h"
#include "client/services/events/event_signals.h"
#include "client/services/shop/shop_controller.h"
#include "client/world/hud/main_hud.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/world_scene.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/config/client_configuration.h"
#include "core/rules/goals/end_condition.h"
#include "engine/loop/time.h"

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;
using Kesmar::UI::PopupHost;
namespace Ingame = GameEvents::Ingame;

void LevelStateManager::Init() {
    GameStateManager::Init();
    // Taken before the level can be won, because ProgressIncrease subtracts it from the current
    // number: a start at 12 and a current number of 13 give 1.
    m_progressOnStart = Player::Instance()->CurrentLevelNumber();
    Signals::Register<Ingame::LevelWillBeCompleted, &LevelStateManager::LevelWillBeCompleted>(this);
    Signals::Register<Ingame::GamelogicInitialized, &LevelStateManager::GamelogicInitialized>(this);
    Signals::Register<Ingame::CheatLevelCompleted, &LevelStateManager::CheatLevelCompleted>(this);
    Signals::Register<Ingame::LevelLoaded, &LevelStateManager::LevelLoad>(this);
    // The listeners are in place by now, so a signal that is fired during the start reaches them.
    StartLevel();
    if (m_data) m_clientLevelInfo.entryScreen = m_data->entryScreen;
}

// The entry data is left with the player, where it can be read after this manager is gone.
void LevelStateManager::OnDestroy() {
    // Signals forget listeners that are gone.
    if (Player::IsInstantiated()) Player::Instance()->LastLevelEntryData = m_data;
    GameStateManager::OnDestroy();
}

void LevelStateManager::StartLevel() {
    Engine::Log::info("LevelStateManager.StartLevel");
    // This is set even when there is no entry data; everything below needs that data.
    m_isEoCLevel = Player::Instance()->GetMetaGame()->GameState() == GameState::EndGame;
    if (!m_data) return;
    m_currentLevelConfig = m_data->entryResponse.levelConfig;
    // If Run accepts the log, the normal setup is skipped. If it returns false, the level starts
    // as if there were no log.
    if (m_data->inputLogToRun && Run(*m_data->inputLogToRun)) return;
    m_inputLog.levelName = m_data->entryResponse.levelConfig->name;
    const auto* luck = Dunmere::Data::GameData::Get()->GetTournamentLuckConfiguration("", true);
    InitGamelogic(m_data->entryResponse.levelConfig, m_data->entryResponse.sessionConfig, *luck);
}

int LevelStateManager::ProgressIncrease() const { return Player::Instance()->CurrentLevelNumber() - m_progressOnStart; }

void LevelStateManager::LevelLoad() {
    // A level that is played back sends no start events.
    if (m_isRunningInputs) return;
    // The end time has to be written first, since LevelStarted is given the same levelStartInfo.
    m_data->levelStartInfo.levelLoadEndTime = float(Engine::Time::now());
    Analytics::LevelStarted(*m_gamelogic, m_data->entryResponse, m_clientLevelInfo, m_data->levelStartInfo);
    if (m_data->levelFlow && m_data->levelFlow->Location()) {
        Analytics::LogLevelFTUEStep(Analytics::FTUEStep::LevelLoaded, *m_data->levelFlow);
    }
}

void LevelStateManager::LevelWillBeCompleted() {
    // The order of the tests matters: a level started by a developer has no flow, so the pointer
    // is tested before the flow is asked.
    if (m_isRunningInputs || !m_data->levelFlow || !m_data->levelFlow->ShouldLogLevelCompletedFTUEStep()) return;
    Analytics::LogLevelFTUEStep(Analytics::FTUEStep::LevelCompleted, *m_data->levelFlow);
}

void LevelStateManager::LogLevelSummary() {
    Analytics::LevelEnded(*m_gamelogic, m_data->entryResponse, m_clientLevelInfo);
}

// The window closes, or the system may end the game in the background, while the board still shows the last move.
void LevelStateManager::BookWin() {
    if (IsLevelEditor()) return;
    // The running turn is brought to its end before the question, so that a win it leads to
    // counts. If there is none, nothing is reported and the level can go on after a pause.
    FinishTurn();
    if (HasLevelCompleted()) TellLevelEnd();
}

// May be called more than once for a win. If BookWin has reported it during a pause, the call from
// CoShowLevelEnd finds completed results and returns. Results that are not completed do not block
// a later report.
void LevelStateManager::TellLevelEnd() {
    const bool isBooked = m_levelResults && m_levelResults->isCompleted; // during a pause
    if (!m_data->levelFlow || isBooked) return;
    // A level that has been won has no session any more when a developer replays or reloads it.
    if (!Player::Instance()->State().LevelSession) return Engine::Log::warning("The level ends without a session");
    // Kept for ReturnToMap, which passes the results to the world scene.
    m_levelResults = Player::Instance()->LevelCompleted(*m_data->levelFlow, m_gamelogic.get());
}

// Won

void LevelStateManager::LevelCompleted() {
    if (m_isEnding) return; // the turn has ended twice, or after the player had left
    // A playback leaves the end reason and the high score as they were.
    if (!m_isRunningInputs) {
        m_levelEndReason = Dunmere::LevelEndReason::Completed;
        Player::Instance()->SetHighscore(LevelConfiguration().name, m_gamelogic->GetScore());
    }
    GameStateManager::LevelCompleted();
    // From here a second call returns at the top. GamelogicInitialized clears the flag, so a level
    // that begins anew can be won again.
    m_isEnding = true;
    Kesmar::RunCoroutine(object(), CoShowLevelEnd());
}

// Waits for open popups, settles the result, lets the win events play and then takes one of three
// ways: a playback gives the controls back and stays in the scene, a level without a flow goes
// straight to the map, and any other level shows the completed popup.
Task LevelStateManager::CoShowLevelEnd() {
    // Checked again at each step of the coroutine. Without the wait, CloseAll below would take
    // away a message that is still open.
    while (PopupHost::IsOpen<MessagePopup>() || PopupHost::IsOpen<DebugPopup>() || PopupHost::IsOpen<SpinnerPopup>()) {
        co_yield nullptr;
    }
    if (!m_isRunningInputs) {
        PopupHost::CloseAll();
        StopSuggest();
    }
    const Ref<GameScene> scene = GameScene::Instance();
    // Results that a cheat has put into the scene data take the place of the report, so
    // TellLevelEnd is not called and the progress signal is fired here.
    if (scene->SceneData().cheatCompleteResults) {
        m_levelResults = scene->SceneData().cheatCompleteResults;
        Signals::Fire<GameEvents::ProgressIncreased>();
    } else {
        TellLevelEnd();
    }
    const auto events = RunGameUICoroutine(object(), CoLevelCompletedEvents());
    co_yield Co::Wait(events);
    // After a skip the counters on the screen may not have caught up with the engine, so a
    // comparison would mean nothing.
    if (!scene->HasSkippedLevelComplete()) {
        CheckScoreMismatch();
        scene->GameActionHandler()->LogLeasedActions();
    }
    if (m_isRunningInputs) {
        OnRunInputsEnded.fire();
        scene->PauseButton()->setActive(true);
        scene->PauseButton()->get<BasicButton>()->setInteractable(true);
        scene->UIManager()->SetLevelCompletedTapToSkipVisible(false); // it lies above the buttons
        scene->OpenButtons();
        co_return;
    }
    // Without a flow there are no rewards to show, and ReturnToMap loads the world without further
    // data.
    if (!m_data->levelFlow) {
        ReturnToMap(nullptr);
        co_return;
    }
    const auto leaving = scene->TransitionOut();
    co_yield Co::WaitOrContinue(leaving);

    const auto& rewards = Player::Instance()->MasterConfig()->economyConfig.GetLevelRewards(
        LevelDifficultyLabel(LevelConfiguration().difficultyLabel));
    // The popup keeps this callback and may call it late, so it tests the reference before using
    // it.
    const auto returnToMap = [self = Ref<LevelStateManager>(this)] {
        if (self) self->ReturnToMap(nullptr);
    };
    if (SceneManager::Instance()->IsChangingScene()) co_return; // by a cheat, and the popup would come along
    const auto popup = PopupHost::Show<LevelCompletedPopup>();
    popup->Setup(scene, m_data->levelFlow, rewards, m_isEoCLevel, {}, returnToMap);
    PrepareLevelSummary();
    Player::Instance()->Save(); // the summary has reset the attempts, which decide the next first-attempt bonus
}

// For developers: the counters must have followed the engine.
void LevelStateManager::CheckScoreMismatch() const {
    const BuildInfo* build = BuildInfo::Get();
    // Compares only in a build with cheats, and only if none was used in this level.
    if (!build || !build->cheats || m_hasCheated) return;
    for (const auto& status : GetObjectiveStatus()) {
        const auto item =
            HudObjectiveList::Instance() ? HudObjectiveList::Instance()->GetObjectiveItem(status.type) : nullptr;
        // Both sides are capped at the target, so overshooting is no mismatch. With a target of
        // 20, an engine count of 23 and a shown 20 agree; a shown 18 is logged. Objectives without
        // an item on the screen are passed over.
        if (!item || std::min(item->Status().current, status.target) == std::min(status.current, status.target))
            continue;
        Engine::Log::error("Final objective mismatch " + std::string(Base::enumName(status.type)) + ", UI: " +
                           std::to_string(item->Status().current) + ", core: " + std::to_string(status.current));
    }
}

// Lost or left

void LevelStateManager::OutOfMoves() {
    if (SceneManager::Instance()->IsChangingScene()) return; // by a cheat too
    GameStateManager::OutOfMoves();
    GameScene::Instance()->ShowCoinBar(true);
    const Ref<LevelStateManager> self = this;
    // The product can be missing, and the popup is then given a null pointer. Otherwise it gets a
    // copy of its own.
    const auto* product = GetSoftIAP("MoveRefill");
    PopupHost::Show<OutOfMovesPopup>(Kesmar::ContentTable{
        {"levelFlow", m_data->levelFlow},
        {"product", product ? std::make_shared<SoftIAP>(*product) : nullptr},
        {"objectives", std::make_shared<OutOfMovesPopup::Objectives>(GetObjectiveStatus())},
        {"OnPurchase", [self](Ref<OutOfMovesPopup> popup) { self->PurchaseMoveRefill(popup); }},
        {"OnGiveUp", [self] { self->LevelFailedGiveUp(Dunmere::LevelEndReason::Failed); }},
    });
}

void LevelStateManager::ExitLevel() {
    // A turn that is still running may win the level, so it is finished before the player is asked
    // about leaving.
    FinishTurn();
    if (HasLevelCompleted() && !m_isRunningInputs) { // the win is about to show, and there is nothing to give up
        // The clock has to run again, or the win would not get to show.
        return GameTimeManager::GameClock()->SetIsPaused(false);
    }
    GameStateManager::ExitLevel();
    const auto quit = [self = Ref<LevelStateManager>(this)] {
        self->LevelFailedGiveUp(Dunmere::LevelEndReason::Exited);
    };
    LevelExitPopup::Show()->Setup(m_data->levelFlow, GetObjectiveStatus(), quit);
}

// Offers another try. If the player declines, the callback given to SetupRetry leads through
// LevelFailed or LevelExited to Leave. If the player accepts, Leave is not run, and the onClose
// handler reports the play that was given up.
void LevelStateManager::LevelFailedGiveUp(Dunmere::LevelEndReason reason) {
    const Ref<LevelStateManager> self = this;
    // A lesson may still wait for a move. The popup would wait for that lesson, and lie under its finger.
    if (FTUE::IsRunning()) FTUE::Clear();
    DestroyTutorialFinger();
    const auto energyBar = Highfold::MainHud::Instance()->Energy();
    energyBar->ShowBar(true, nullptr, true);
    energyBar->SetBar(true, Highfold::OutOfEnergyPopup::ShowUnlessOpen);
    const auto popup = PopupHost::Show<LevelStartPopup>();
    popup->SetupRetry(GameScene::Instance(), m_data->levelFlow, reason, [self, reason] {
        if (reason == Dunmere::LevelEndReason::Exited) {
            self->LevelExited();
        } else {
            self->LevelFailed();
        }
    });
    // The popup outlives the level. If the player quits, `Leave` has told the meta game already.
    popup->onClose.push_back(
        [self, popup, reason, data = m_data, gamelogic = m_gamelogic, info = m_clientLevelInfo]() mutable {
            if (self) { // before the clock goes on: a swipe that waits for it would still cost energy
                self->m_isEnding = true;
                GameScene::Instance()->SetInputLock("Leaving");
                GameScene::Instance()->ShowEnergyBar(false);
            }
            // From here on the handler uses only what it has captured for itself, so it also works
            // when the manager is gone.
            if (data->levelFlow) data->levelFlow->LeaveLevelCanceled();
            if (auto* clock = GameTimeManager::GameClock()) clock->SetIsPaused(false);
            // Without a press on play the rest is not needed, because Leave does the reporting and
            // the logging.
            if (!popup->PlayPress) return;
            if (data->levelFlow && Player::Instance()->State().LevelSession) {
                Player::Instance()->LevelCompleted(*data->levelFlow, gamelogic.get());
            }
            // Only a retry after a loss is logged as an end here; one after an exit stops at this
            // line.
            if (reason != Dunmere::LevelEndReason::Failed) return;
            // The handler owns this copy, so the changes show up in this one event and not in
            // m_clientLevelInfo.
            info.entryScreen = Analytics::LevelEntryScreen::LevelFailedRetryRestart;
            info.exitScreen = Analytics::LevelExitScreen::LevelFailed;
            info.levelEndTime = float(Engine::Time::now());
            Analytics::LevelEnded(*gamelogic, data->entryResponse, info);
        });
}

void LevelStateManager::LevelFailed() {
    GameStateManager::LevelFailed();
    Leave(Dunmere::LevelEndReason::Failed);
}

void LevelStateManager::LevelExited() {
    GameStateManager::LevelExited();
    // Set before Leave, whose summary sends m_clientLevelInfo.
    m_clientLevelInfo.entryScreen = Analytics::LevelEntryScreen::LevelExitRetry;
    Leave(Dunmere::LevelEndReason::Exited);
}

// The common end of a loss and an exit. The reason and the results must be stored before
// ReturnToMap, which copies both into the data for the world scene.
void LevelStateManager::Leave(Dunmere::LevelEndReason reason) {
    AudioWrapper::Post("SFX/UI/LevelFail");
    MusicHandler::PlayStinger("Music/Stingers/LevelFail");
    MusicHandler::ContextEnd("Music/Ingame/Ingame");
    m_levelEndReason = reason;
    m_clientLevelInfo.exitScreen = Analytics::LevelExitScreen::LevelFailed;
    // A loss is told even in a playback, but an exit from a playback is not.
    if (reason == Dunmere::LevelEndReason::Failed || !m_isRunningInputs) TellLevelEnd();
    LogLevelSummary();
    ReturnToMap(nullptr);
}

// Back to the world

void LevelStateManager::ReturnToMap(std::shared_ptr<WorldSceneData> data) {
    GameStateManager::ReturnToMap(data);
    // Without a flow the world is loaded at once, with the data just as it was passed in, which
    // may be null.
    if (!m_data->levelFlow) {
        SceneManager::LoadScene<WorldScene>(data);
        return;
    }
    if (!data) data = std::make_shared<WorldSceneData>();
    data->levelType = LevelType::Normal;
    data->levelFlow = m_data->levelFlow;
    data->levelEndReason = m_levelEndReason;
    // A life is lost only if the level was not won and at least one move was made: leaving after 0
    // moves costs nothing, leaving after 1 does.
    data->lostLife =
        m_levelEndReason != Dunmere::LevelEndReason::Completed && m_gamelogic && m_gamelogic->GamePlayMovesMade != 0;
    data->levelResults = m_levelResults;
    Kesmar::RunCoroutine(object(), CoExitScene(data));
}

// Started by ReturnToMap only when there is a level flow, so the flow is used here without a test.
Task LevelStateManager::CoExitScene(std::shared_ptr<WorldSceneData> data) {
    const auto leaving = GameScene::Instance()->TransitionOut();
    co_yield Co::WaitOrContinue(leaving);
    // It has opened by itself if a purchase came late, and would be carried into the world.
    while (Highfold::Shop::ShopController::IsOpen()) co_yield nullptr;
    // If the location is not found, the settings keep their defaults and the scene still changes.
    SceneManager::SceneChangeSettings settings;
    if (const auto place = ContentDatabase::FindLocation(m_data->levelFlow->LocationId())) {
        settings.background = place->LevelBackground();
        settings.backgroundMaterial = place->LocationMaterial();
    }
    SceneManager::LoadScene<WorldScene>(data, settings);
}

} // namespace Dunmere
