/*
 * Plays the game unattended: a coroutine wakes at an interval set by the speed and takes one step,
 * which starts a level, wins it, or presses a random button by weight. Signals from scenes and
 * levels reset or set the flags that the steps go by. Errors arrive through the log, wait in
 * m_error for the next update, and then pause the run and may send a report. A run ends with a
 * success or an error file in the persistent folder, unless it is set to reset its progress and go
 * round again.
 */
#include "client/devtools/automation/tessik_automation_hud.h"

#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/data/saves/meta_game_synced_save_data.h"
#include "client/devtools/automation/analytics_validation.h"
#include "client/devtools/cheats/cheats_level_select_popup.h"
#include "client/devtools/cheats/cheats_popup.h"
#include "client/devtools/cheats/debug_popup.h"
#include "client/devtools/logs/console.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/input/pan_and_zoom.h"
#include "client/framework/localization/formatting.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/platform/kesmar_config.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/player_login_system.h"
#include "client/scenes/scene_manager.h"
#include "client/services/analytics/analytics.h"
#include "client/story/content/story_manager.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/world_scene.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "engine/app/app.h"
#include "engine/content/files.h"
#include "engine/content/project.h"
#include "engine/device/screen.h"
#include "engine/device/store.h"
#include "engine/drawing/assets/texture.h"
#include "engine/interface/canvas.h"
#include "engine/interface/scroll_view.h"
#include "engine/loop/at_end.h"
#include "engine/math/random.h"

#include <algorithm>
#include <cmath>

namespace Dunmere {

using Kesmar::UI::PopupHost;
namespace Ingame = GameEvents::Ingame;
namespace Log = Engine::Log;

std::string TessikAutomationHUD::ErrorFile() { return Engine::Folders::persistent() + "/automation_error.txt"; }
std::string TessikAutomationHUD::SuccessFile() { return Engine::Folders::persistent() + "/automation_success.txt"; }

// The first item for the kind wins. A weight of 0 or less keeps that kind from being pressed;
// kinds without an item get the default.
int TessikAutomationHUD::Config::WeightOf(TessikAutomationButton::Element element) const {
    const auto item = std::ranges::find(items, element, &Item::element);
    return item != items.end() ? item->weight : defaultWeight;
}

void TessikAutomationHUD::OnAwake() {
    using Self = TessikAutomationHUD;
    UIView::OnAwake();
    // Leaves before anything is registered and before this becomes the instance, so OnDestroy has
    // no shared settings to restore.
    if (!BuildInfo::HasCheats("TessikAutomationHUD")) return Engine::destroy(object());
    // Results of an earlier run must go, or they would be taken for the outcome of this one.
    for (const std::string& file : {ErrorFile(), SuccessFile()}) {
        if (Engine::Files::exists(file) && !Engine::Files::remove(file)) Log::error("Cannot delete " + file);
    }
    // The run goes through many scenes, so its object has to outlast them.
    Engine::keep(object());
    m_raycaster = get<Engine::Raycaster>();
    PopupHost::CloseAll();
    FillControls();
    *s_instance = this;
    *Kesmar::KesmarConfig::isUnattended = true;

    Signals::Register<GameEvents::SceneStarted, &Self::SceneStarted>(this);
    Signals::Register<Ingame::HideObjectivesBanner, &Self::StartLevel>(this);
    Signals::Register<Ingame::OutOfMoves, &Self::OutOfMoves>(this);
    Signals::Register<Ingame::MovesPurchased, &Self::MovesPurchased>(this);
    Signals::Register<Ingame::LevelCompleted, &Self::LevelCompleted>(this);
    Signals::Register<GameEvents::MetaGameOperationApplied, &Self::MetaGameOperationApplied>(this);
    // No operation explains a state that comes from the server or from a file.
    Signals::Register<GameEvents::SaveDataUpdated, &Self::DropShadowCopy>(this);
    Signals::Register<GameEvents::StateUpdatedFromServer, &Self::DropShadowCopy>(this);
    Signals::Register<GameEvents::LocalSaveLoaded, &Self::DropShadowCopy>(this);
    // Store offers are answered by a script, so that a purchase does not wait for a person.
    Engine::Store::setScript([](const Engine::Store::Offer&) { return Engine::Store::Scripted{}; });
    Log::addListener(Log::Listener::of<&Self::HandleLog>(this));
    RegisterUpdate();
    Kesmar::RunCoroutine(object(), CoRun());
}

void TessikAutomationHUD::OnDestroy() {
    // Only the current instance has set the store script and the unattended flag, so only that one
    // may reset them.
    if (Instance().get() == this) {
        Engine::Store::setScript({});
        *Kesmar::KesmarConfig::isUnattended = false;
    }
    Log::removeListener(Log::Listener::of<&TessikAutomationHUD::HandleLog>(this));
    UIView::OnDestroy();
}

void TessikAutomationHUD::OnUpdate() {
    // Unscaled time keeps the reported duration free of the game speed. Pauses do not count.
    if (!m_isPaused) m_timeElapsed += double(Engine::Time::unscaledDelta());
    m_frameCount += 1;
    m_frameCountAvg += 1;
    // Errors are also reported during a pause, as updates go on.
    if (m_error) ReportError();
}

// The run

Task TessikAutomationHUD::CoRun() {
    for (m_lastInputTime = Base::now();;) {
        // The wait shrinks with the root of the speed: one second at speed 1, half a second at 4,
        // a quarter at 16.
        co_yield Co::WaitRealtime(1 / std::sqrt(float(m_speed)));
        // No step is taken while a scene changes or a screenshot holds a lock, since buttons may
        // then come and go.
        while (!m_currentConfig || m_isPaused || SceneManager::Instance()->IsChangingScene() || m_screenshotLocks > 0) {
            if (!m_currentConfig || m_isPaused) m_lastInputTime = Base::now(); // a person's time is no stall
            co_yield nullptr;
        }
        // An exception that got out would end the coroutine and the run with it. Logged as an
        // error, it goes the way of the others.
        try {
            Step();
        } catch (const std::exception& error) {
            Log::error(std::string("Tessik automation error: ") + error.what());
        }
        // Comes after the step, so that a press just made has already reset the clock.
        CheckTimeouts();
    }
}

std::string TessikAutomationHUD::LevelName() {
    const auto level = GameScene::Instance()->GameStateManager();
    return level->Gamelogic() ? level->LevelConfiguration().name : ""; // the rules may have refused it
}

void TessikAutomationHUD::CheckTimeouts() const {
    if (GameScene::Instance()) {
        // Dividing by the speed stretches the limit: at speed 4, 400 seconds since the scene was
        // loaded count as 100. The error that follows reaches HandleLog and can fail the run.
        if (Engine::Time::sinceSceneLoad() / m_speed <= double(STUCK_IN_LEVEL_TIMEOUT_SECONDS)) return;
        Log::error("Level timed out: " + LevelName());
    } else if (!IsFixedLevel() &&
               (Base::now() - m_lastInputTime).in(Base::Second) > double(NO_INPUTS_TIMEOUT_SECONDS)) {
        const auto view = SceneManager::Instance()->CurrentSceneView();
        Log::error("Waiting for valid buttons timed out in scene: " + (view ? view->name() : ""));
    }
}

// False for a run with another end condition, and as long as there is no meta game to ask.
bool TessikAutomationHUD::CheckEndCondition() const {
    const auto player = Player::Instance();
    if (m_currentConfig->endCondition != EndCondition::EndOfContent || !player->HasMetaGame()) return false;
    if (player->GetMetaGame()->IsEndOfContent()) return true;
    // The meta game goes by its quests, which stand still while the story leads the player. The story's last action
    // never plays.
    const auto& story = player->StoryManager();
    return player->GetMetaGame()->GameState() == Core::GameShared::GameState::EndGame &&
           (story.AllChapters().empty() || story.ParentActionsCompleted(story.EndOfStoryAction()));
}

// The order matters. The end is tested first, but only in the world and after its entry flow; then
// a level takes over. A run without a fixed level presses buttons everywhere else, while one with
// a fixed level first waits for the entry flow, clears the popups by pressing, and then starts its
// level once login has finished.
void TessikAutomationHUD::Step() {
    const auto player = Player::Instance();
    // Makes the copy before the first operation where possible, and again after DropShadowCopy, so
    // that operations have a state to be checked against.
    if (!m_validationSyncedSaveData && player->HasMetaGame() && player->GetMetaGame()->IsPlayerInitialized()) {
        m_validationSyncedSaveData = std::make_shared<MetaGameSyncedSaveData>(player->State());
    }
    const auto world = WorldScene::Instance();
    const bool isEntering = world && world->IsEntryFlow();
    if (world && !isEntering && CheckEndCondition()) return EndRun();
    if (GameScene::Instance()) return StepGame();
    if (!IsFixedLevel()) return PressRandomButton();
    if (isEntering) return;
    if (!PopupHost::Empty()) return PressRandomButton();
    if (PlayerLoginSystem::HasFinished()) CheatsLevelSelectPopup::StartLevel(m_currentConfig->fixedLevelId);
}

void TessikAutomationHUD::StepGame() {
    // The level is over or stands still, and what remains are the buttons that the game offers for
    // going on.
    if (m_hasFinishedLevel || m_isOutOfMoves) return PressRandomButton();
    if (!m_currentConfig->cheatLevels) {
        // The bot plays, but it answers no question.
        if (FTUE::IsBlocking() || !PopupHost::Empty()) PressRandomButton();
        return;
    }
    GameScene::Instance()->CheatWin();
    // Keeps the next steps from winning the same level again; SceneStarted clears it.
    m_hasFinishedLevel = true;
}

void TessikAutomationHUD::EndRun() {
    // A failed check has logged its error. Leaving here means neither a reset nor a success file.
    if (m_currentConfig->validateFunnel && !ValidateLevelSummaries()) return;
    // With this setting the run starts over instead of ending: no success file is written and the
    // app does not quit. The analytics logs are cleared too, so the next round is checked on its
    // own entries.
    if (m_currentConfig->resetProrgressOnEnd) {
        auto cheats = Player::Instance()->GetMetaGame()->Cheats();
        cheats.SetChapterProgress(1);
        cheats.ResetLevelPools();
        CheatsPopup::ResetStoryProgress();
        CheatsPopup::ResetTutorialsWithoutPrompt();
        Analytics::ClearLogs();
        SceneManager::LoadScene<WorldScene>();
        return;
    }
    // Pausing keeps CoRun from stepping again, which would end the run a second time while the app
    // waits to quit.
    TogglePaused();
    DebugPopup::Show("Tessik",
                     "Automation completed in " + Kesmar::Formatting::FormatCountdown(m_timeElapsed * Base::Second));
    if (!Engine::Files::write(SuccessFile(), m_currentConfig->name)) Log::error("Cannot write " + SuccessFile());
    QuitSoon();
}

void TessikAutomationHUD::QuitSoon() {
    // Quits only if the build settings ask for automation. Otherwise the app stays open with the
    // popup in view.
    if (BuildInfo::Get()->enableAutomation) Kesmar::InvokeRealtime(object(), Engine::App::quit, 5);
}

void TessikAutomationHUD::SceneStarted() {
    // Time spent on loading must not count as time without input.
    m_lastInputTime = Base::now();
    m_hasFinishedLevel = m_isOutOfMoves = false;
    UpdateSpeed();
    UpdateInfo();
}

void TessikAutomationHUD::StartLevel() {
    // With cheatLevels set, StepGame wins the level itself and the bot stays off. Without a
    // configuration no run has begun, so the level is left to the person.
    if (m_currentConfig && !m_currentConfig->cheatLevels)
        GameScene::Instance()->GameStateManager()->SetIsTessikEnabled(true);
}

// Pressing

template<class T> static const T& AnyOf(const std::vector<T>& list) {
    // The list must not be empty. The upper bound is exclusive, so the last index can be drawn but
    // not the size.
    return list[size_t(Engine::Random::range(0, int(list.size())))];
}

static void ScrollAtRandom(Engine::ScrollView& view) {
    const auto content = view.content();
    // Without automation buttons inside there is no child to aim for, so any position will do.
    if (!content->getInChildren<TessikAutomationButton>()) {
        if (view.isHorizontal()) view.setNormalisedPosition(Engine::Axis::Horizontal, Engine::Random::range(0.f, 1.f));
        if (view.isVertical()) view.setNormalisedPosition(Engine::Axis::Vertical, Engine::Random::range(0.f, 1.f));
        return;
    }
    // The child comes to the middle, along the axes on which the view scrolls.
    const auto child = content->child(Engine::Random::range(0, content->childCount()));
    // The way from the child to the centre, in the viewport's own coordinates. With the centre at
    // x 0 and the child at x 300 it is -300, and the content moves by that much.
    const Vector2 way =
        view.viewport()->rect().centre() - Vector2(view.viewport()->toWorld().inverse().point(child->position()));
    content->setAnchoredPosition(content->anchoredPosition() +
                                 Vector2(view.isHorizontal() ? way.x : 0, view.isVertical() ? way.y : 0));
}

// So that the buttons out of sight get their turn too.
static void LookAround() {
    for (const auto& view : Engine::findAll<Engine::ScrollView>()) {
        if (view->enabled() && view->content()) ScrollAtRandom(*view);
    }
    const auto camera = Engine::find<Kesmar::Camera::PanAndZoom>();
    // The map moves only while the game accepts input, as it would for a finger.
    if (camera && camera->enabled() && Kesmar::Managers::InputManager::Instance()->InputEnabled()) {
        const int map = Engine::Project::get().layer("Map");
        auto buttons = Engine::findAll<TessikAutomationButton>();
        // Only buttons on the map layer can be reached by moving this camera.
        std::erase_if(buttons, [map](const auto& button) { return button->object()->layer() != map; });
        if (!buttons.empty()) {
            const Vector3 place = AnyOf(buttons)->transform()->position();
            // The camera keeps its own depth and moves only across the map.
            camera->SetPosition({place.x, place.y, camera->Position().z});
        }
    }
    // The caller tests positions on the screen right after this, so the canvases must already
    // reflect the scrolling.
    Engine::Canvas::updateAll();
}

void TessikAutomationHUD::PressRandomButton() {
    struct WeightedButton {
        Ref<TessikAutomationButton> button;
        int weight;
    };
    LookAround();
    m_raycaster->setEnabled(false); // its blocker lies over everything
    // Runs on each way out, the early return and an exception included, so the blocker cannot stay
    // off. It is still off during the click.
    const Engine::AtEnd block = [this] { m_raycaster->setEnabled(true); };
    std::vector<WeightedButton> buttons;
    int total = 0;
    for (const auto& button : Engine::findAll<TessikAutomationButton>()) {
        Engine::guarded([&] {
            const int weight = m_currentConfig->WeightOf(button->ElementType());
            // The weight is tested first because it is cheap, while IsClickable casts into the
            // scene.
            if (weight <= 0 || !button->IsClickable()) return;
            buttons.push_back({button, weight});
            total += weight;
        });
    }
    // The input clock is not reset here, so a scene that offers nothing to press runs into the
    // timeout.
    if (buttons.empty()) return;
    // Sorting does not change the odds; it only lets the walk below usually end sooner.
    std::ranges::stable_sort(buttons, std::greater(), &WeightedButton::weight);
    auto chosen = buttons.begin();
    // Walks through the weights until the draw falls inside one. With 5, 3 and 2 the total is 10;
    // a draw of 6 passes the 5, leaves 1, and takes the second button. The draw is below the
    // total, so the walk stops before the end.
    for (int draw = Engine::Random::range(0, total); draw >= chosen->weight; ++chosen) draw -= chosen->weight;

    m_lastInputTime = Base::now();
    // The name is read before the click, as the click may take the button away.
    const std::string name(Base::enumName(chosen->button->ElementType()));
    Log::info("Automation clicking: " + name);
    Log::info((chosen->button->Click() ? "Automation click handled: " : "Automation click not handled: ") + name);
}

// What fails a run

// What a listener logs is lost, so the report waits for the next update.
void TessikAutomationHUD::HandleLog(const Log::Line& line) {
    const bool isError = line.type == Log::Error || line.type == Log::Assert || line.type == Log::Exception;
    // Skips the report's own error, which would otherwise report itself without end, and keeps the
    // first error until it has been dealt with. With both options off, errors do not stop the run.
    if (!isError || m_isReporting || m_error || !(m_pauseOnError || m_sendLogOnError)) return;
    m_error = Error{std::string(line.text), std::string(line.trace)};
}

void TessikAutomationHUD::ReportError() {
    // Emptying m_error first lets a later error be recorded.
    const Error error = *std::exchange(m_error, std::nullopt);
    m_isReporting = true;
    Log::error("Automation encountered an error: " + error.message + "\n" + error.stackTrace);
    m_isReporting = false;
    // If the run is already paused, toggling would set it going again.
    if (!m_isPaused) {
        TogglePaused();
        DebugPopup::Show("Error", error.message);
    }
    // The flag is set in the same step as it is tested, so a further error does not start a second
    // report.
    if (m_sendLogOnError && !std::exchange(m_isSendingLog, true) && Console::Instance())
        Engine::start(this, CoSendLog());
}

Engine::Routine TessikAutomationHUD::CoSendLog() {
    const auto popup = PopupHost::Get<DebugPopup>();
    // The popup is hidden until the frame has been drawn, so that the picture shows the game
    // beneath it.
    if (popup) popup->object()->setActive(false);
    co_yield Engine::EndOfFrame();
    const auto picture = Engine::makeAsset<Engine::Texture>("Screenshot", Engine::Screen::width(),
                                                            Engine::Screen::height(), Engine::TextureFormat::Rgb24);
    picture->copyFrom(nullptr, {{}, Engine::Screen::size()});
    // The picture is encoded before the call, so the texture can be destroyed right after it.
    // SetError gets the id of the log once there is an answer.
    Console::Instance()->SendShortLogWith(picture->jpeg(60),
                                          Base::Callback<void(std::int64_t)>::of<&TessikAutomationHUD::SetError>(this));
    Engine::destroy(picture);
    if (popup) popup->object()->setActive(true);
}

void TessikAutomationHUD::SetError(std::int64_t logId) {
    // A negative id means that sending failed. The error file is written in either case, so the
    // run still leaves a result.
    Engine::Files::write(ErrorFile(), logId < 0 ? "Could not send error log" : SessionManager::GetGameLogURL(logId));
    QuitSoon();
}

void TessikAutomationHUD::MetaGameOperationApplied(Core::GameShared::MetaGameOperation& operation, bool isReapply) {
    // A reapplied operation is already in the copy, and applying it twice would make the two
    // states differ.
    if (!m_validateMetaGameOperations || isReapply) return;
    const auto player = Player::Instance();
    if (!m_validationSyncedSaveData) { // a copy made now holds the operation already
        m_validationSyncedSaveData = std::make_shared<MetaGameSyncedSaveData>(player->State());
        return;
    }
    MetaGameSyncedSaveData& copy = *m_validationSyncedSaveData;
    try {
        // The same operation is applied to the separate copy, which then shows whether it leads to
        // the expected result. If it throws, both states are logged for comparison.
        copy.ApplyAndValidate(operation);
    } catch (const std::runtime_error& error) {
        Log::exception(error);
        Log::info("Automation save data: " + copy.ToJson());
        Log::info("Actual save data: " + MetaGameSyncedSaveData(player->State()).ToJson());
    }
}

} // namespace Dunmere
