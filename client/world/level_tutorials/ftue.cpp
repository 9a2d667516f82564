/*
 * Picks tutorials by their triggers, shows them one at a time and remembers which have been shown.
 * Lookups yield a config, Trigger queues it, and one coroutine works through the queue. Loading a
 * level gathers its outstanding tutorials by grid; once the queue is empty the finished ones are
 * struck off, and the last of a grid fires the signals of the end. Popups hide the whole display
 * through named locks, and Clear drops queue, locks and the running tutorial at once.
 */
#include "client/world/level_tutorials/ftue.h"

#include "client/data/player.h"
#include "client/devtools/level_editor/play_mode.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/signals/tutorial_events.h"
#include "client/framework/support/transform_extensions.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/services/analytics/analytics.h"
#include "client/services/events/event_signals.h"
#include "core/board/config/level_configuration.h"
#include "core/rules/gamelogic.h"
#include "engine/input/input.h"

#include <algorithm>
#include <cmath>

namespace Dunmere {

using Placement = FTUE::FTUETrigger::Placement;

// Null while there is no scene, no state manager or no rules, so callers must check it.
static const Gamelogic* RunningLevel() {
    const auto scene = GameScene::Instance();
    return scene && scene->GameStateManager() ? scene->GameStateManager()->Gamelogic().get() : nullptr;
}

// An empty path matches nothing, or a trigger without a path would fit a level without a name.
static bool IsOfLevel(const FTUE::FTUETrigger& trigger, const std::string& levelPath) {
    return trigger.placement == Placement::Level && trigger.levelEvent == FTUE::FTUETrigger::LevelEvent::AfterMove &&
           !levelPath.empty() && trigger.levelPath == levelPath;
}

static FTUE::Filter AfterMove(const std::string& levelPath, int grid, int move) {
    // Captures by copy, so the filter does not depend on the caller's string.
    return [=](const auto& trigger) {
        return IsOfLevel(trigger, levelPath) && trigger.grid == grid && trigger.move == move;
    };
}

static FTUE::Filter OfQuest(Placement placement, int questId) {
    return [=](const auto& trigger) { return trigger.placement == placement && trigger.quest == questId; };
}

void FTUE::OnAwake() {
    m_inputBlocker->setActive(false);
    m_skipButton->setActive(false);
    m_dimmerAlpha = m_dimmer->get<Engine::Graphic>()->colour().a;
    for (const auto& config : m_data->AllConfigs()) {
        // Each config is copied once, and queue, active config and grid lists share that pointer.
        // StrikeOffLevelTutorial compares pointers, so another copy with the same content would
        // not be found.
        m_configs.push_back(std::make_shared<const FTUEData::FTUEConfig>(config.Copy()));
    }
    Signals::Register<GameEvents::SceneWillChange, &FTUE::SceneWillChange>(this);
    // The camera is looked up again after a change of scene, since the canvas must not stay bound
    // to one of the scene before.
    Signals::Register<GameEvents::SceneChanged, &FTUE::SetUpCamera>(this);
    Signals::Register<GameEvents::Ingame::LevelLoaded, &FTUE::LevelLoaded>(this);
    SetUpCamera();
}

void FTUE::SetUpCamera() {
    const auto tagged = Engine::findTagged("UICamera");
    get<Engine::Canvas>()->setCamera(tagged ? tagged->get<Engine::Camera>() : Engine::Camera::main());
}

Ref<Tutorial> FTUE::MapBlueprint(ClientConfiguration::FTUEBlueprint blueprint) const {
    const auto& mappings = m_data->Blueprints();
    const auto found = std::ranges::find(mappings, blueprint, &FTUEData::BlueprintMapping::type);
    if (found != mappings.end()) return found->blueprint;
    // A blueprint without a mapping is an error in the data and throws, so callers never get a
    // null for it.
    throw std::runtime_error("Missing tutorial blueprint: " + std::string(Base::enumName(blueprint)));
}

// What has been shown

static std::set<std::string>& ShownTutorialNames() {
    // In a test play from the level editor these marks go to its own set, and the player's local
    // data stays as it was.
    auto& testPlay = LevelEditor::PlayMode::Get();
    return testPlay.isOn ? testPlay.tutorialNamesShown : Player::Instance()->LocalData().tutorialNamesShown;
}

static std::set<std::string>& LevelsWithShownMoves() {
    auto& testPlay = LevelEditor::PlayMode::Get();
    return testPlay.isOn ? testPlay.forcedMovesShown : Player::Instance()->LocalData().forcedMovesShown;
}

bool FTUE::CanShow(const FTUEData::FTUEConfig& config) {
    if (config.tutorial->AlwaysShow()) return true;
    const auto player = Player::Instance();
    // Quest intros are remembered by quest, the others by the tutorial's name. Two configs that
    // share a tutorial therefore share one mark, unless they are quest intros.
    if (config.trigger.placement == Placement::QuestPhaseIntro) {
        return !player->Data().runtime.questIntrosShown.contains(config.trigger.quest);
    }
    return !ShownTutorialNames().contains(config.tutorial->name());
}

// True when the tutorial may be shown now. The insertion is the test as well: if the same tutorial
// is queued twice, the second finds the mark and gets false. Tutorials that always show leave no
// mark.
bool FTUE::MarkShown(const FTUEData::FTUEConfig& config) {
    if (config.tutorial->AlwaysShow()) return true;
    const auto player = Player::Instance();
    if (config.trigger.placement == Placement::QuestPhaseIntro) {
        return player->Data().runtime.questIntrosShown.insert(config.trigger.quest).second;
    }
    return ShownTutorialNames().insert(config.tutorial->name()).second;
}

bool FTUE::CanShowForcedMove(const std::string& levelName) { return !LevelsWithShownMoves().contains(levelName); }

void FTUE::ForcedMovesShown(const std::string& levelName) { LevelsWithShownMoves().insert(levelName); }

// Which tutorial comes when

FTUE::Config FTUE::FirstConfig(const Filter& filter) {
    // The first match in the order of the data, whether or not it has been shown; the trigger's
    // order field is not looked at.
    const auto& configs = Instance()->m_configs;
    const auto found = std::ranges::find_if(configs, [&](const Config& config) { return filter(config->trigger); });
    return found != configs.end() ? *found : nullptr;
}

FTUE::Config FTUE::FindConfig(const Filter& filter) {
    std::vector<Config> configs = Instance()->m_configs;
    std::erase_if(configs, [&](const Config& config) { return !filter(config->trigger); });
    // Stable, so equal orders keep the order of the data. With orders 2, 1, 1 the two ones are
    // tried first, and the 2 is reached only if neither can be returned.
    std::ranges::stable_sort(configs, {}, [](const Config& config) { return config->trigger.order; });
    for (const Config& config : configs) {
        const bool canShow = CanShow(*config);
        Engine::Log::info("Can show tutorial " + config->tutorial->name() + ": " + (canShow ? "True" : "False"));
        // A manual trigger is returned even when its tutorial has been shown.
        if (canShow || config->trigger.placement == Placement::Manual) return config;
    }
    return nullptr;
}

void FTUE::TriggerIfAny(Config config) {
    // Null is allowed, so the result of a lookup can be passed on unchecked.
    if (config) Instance()->Trigger(std::move(config));
}

bool FTUE::HasLevelTutorial(const std::string& levelPath, int grid, int move) {
    const Config config = FirstConfig(AfterMove(levelPath, grid, move));
    return config && CanShow(*config);
}

void FTUE::Level(const std::string& levelPath, int grid, int move) {
    // One that has been shown is queued all the same: the coroutine skips it but still strikes it
    // off its grid.
    TriggerIfAny(FirstConfig(AfterMove(levelPath, grid, move)));
}

// Who is told yes waits for `EndOfTutorial`, which no tutorial of an earlier try would ever bring.
bool FTUE::CurrentLevelHasTutorial() {
    const Gamelogic* level = RunningLevel();
    const std::string name = level ? level->LevelConfiguration().name : "";
    if (name.empty()) {
        Engine::Log::warning("Attempt to call failed, system is not ready, try to call the method later");
        return false;
    }
    Engine::Log::info(name);
    const auto ftue = Instance();
    return std::ranges::any_of(ftue->m_configs, [&](const Config& config) {
        // LevelLoaded fills the grid lists by the same two conditions. If they differed, a yes
        // could stand for a tutorial that is in no list and whose end is never signalled.
        return IsOfLevel(config->trigger, name) && ftue->IsYetToEnd(config);
    });
}

FTUE::Config FTUE::GetLevelStart(const std::string& levelPath) {
    return FirstConfig([&](const FTUETrigger& trigger) {
        return trigger.placement == Placement::LevelStart && trigger.levelPath == levelPath;
    });
}

// Quest configs for showing go by order and leave out what has been shown. The two lookups of
// tutorials below take the first match, shown or not.
FTUE::Config FTUE::GetQuestIntro(int questId) { return FindConfig(OfQuest(Placement::QuestPhaseIntro, questId)); }
FTUE::Config FTUE::GetQuestOutro(int questId) { return FindConfig(OfQuest(Placement::QuestPhaseOutro, questId)); }

Ref<FTUETutorial> FTUE::GetQuestIntroTutorial(int questId) {
    const Config config = FirstConfig(OfQuest(Placement::QuestPhaseIntro, questId));
    return config ? config->tutorial : nullptr;
}

Ref<FTUETutorial> FTUE::GetQuestOutroTutorial(int questId) {
    const Config config = FirstConfig(OfQuest(Placement::QuestPhaseOutro, questId));
    return config ? config->tutorial : nullptr;
}

void FTUE::LevelLoaded() {
    // Cleared before the check, so nothing of an earlier level stays behind when none is running.
    m_levelConfigs.clear();
    const Gamelogic* level = RunningLevel();
    if (!level) return;
    for (const Config& config : m_configs) {
        if (IsOfLevel(config->trigger, level->LevelConfiguration().name) && IsYetToEnd(config)) {
            m_levelConfigs[config->trigger.grid].push_back(config);
        }
    }
}

// The queue

bool FTUE::IsRunning() {
    const auto ftue = Existing();
    // A waiting tutorial counts too, even before the coroutine has taken it up.
    return ftue && (ftue->m_activeConfig || !ftue->m_tutorialQueue.empty());
}

bool FTUE::IsBlocking() {
    const auto ftue = Existing();
    return ftue && ftue->m_activeConfig && ftue->m_activeConfig->tutorial->IsBlocking();
}

bool FTUE::ShowsTitle() {
    const auto ftue = Existing();
    return ftue && ftue->m_activeConfig && ftue->m_activeConfig->tutorial->ShowsTitle();
}

void FTUE::Trigger(Config config) {
    m_tutorialQueue.push_back(std::move(config));
    // A second coroutine would show two tutorials over each other. One is started only for the
    // first entry of an idle queue; later entries are picked up by the loop that is already
    // running or about to run.
    if (!m_activeConfig && m_tutorialQueue.size() == 1) Kesmar::RunCoroutine(object(), CoShowNextTutorial());
}

Task FTUE::CoShowNextTutorial() {
    std::vector<Config> done;
    while (!m_tutorialQueue.empty()) {
        const Config config = m_tutorialQueue.front();
        m_tutorialQueue.pop_front();
        // Noted before the check for the mark, so that a skipped tutorial is struck off as well
        // and cannot hold up the end of its grid.
        done.push_back(config);
        if (!MarkShown(*config)) continue;

        const Running display = BeginTutorial(config);
        co_yield Co::WaitOrContinue(display);
        if (config->tutorial->IsSkippable()) LogClicks(*config);
        EndTutorial();
        if (config->tutorial->HasRunToItsEnd()) continue;
        // Those that wait may build on the one that has failed.
        done.insert(done.end(), m_tutorialQueue.begin(), m_tutorialQueue.end());
        // They are dropped without a mark, yet being in the list of done ones they are still
        // struck off below.
        m_tutorialQueue.clear();
    }
    // Input is freed before the strike-off, so listeners to its signals find it unblocked.
    SetBlockInput(false);
    for (const Config& config : done) StrikeOffLevelTutorial(config);
}

Running FTUE::BeginTutorial(Config config) {
    const Ref<FTUETutorial> tutorial = config->tutorial;
    m_activeConfig = config;
    m_isSkipping = false;
    // A tutorial that always shows can be skipped from the second attempt on: with 1 attempt there
    // is no button for it, with 2 there is.
    const bool isToldAgain = tutorial->AlwaysShow() && Player::Instance()->LevelAttempts() > 1;
    m_skipButton->setActive(tutorial->IsSkippable() || isToldAgain);
    // LogClicks stops this counter without asking whether it exists, so both calls must hang on
    // the same condition.
    if (tutorial->IsSkippable()) CountClicks();
    Analytics::TutorialStarted(tutorial->name(), tutorial->Version(), config->trigger.funnelIndex,
                               tutorial->IsOptionalForAnalytics());
    const auto itemShown = [](const auto& item) { Signals::Fire<GameEvents::Tutorial::TutorialItemShown>(item); };
    // The current config has already left the queue, so the flag is true only if others wait
    // behind it.
    return Kesmar::RunCoroutine(object(), tutorial->CoShow(this, !m_tutorialQueue.empty(), itemShown));
}

// Clear calls this too, with or without an active tutorial, so nothing here may rely on one.
void FTUE::EndTutorial() {
    ResetHighlightSystem();
    m_activeConfig = nullptr;
    LeaveCharacter.clear();
    m_skipButton->setActive(false);
}

// After the last one of a grid the HUD gets its buttons back. It is the trigger's grid that counts: 0 stands for the
// time before the first of several boards, and is never that of the rules.
void FTUE::StrikeOffLevelTutorial(const Config& config) {
    const auto ofGrid = m_levelConfigs.find(config->trigger.grid);
    if (!RunningLevel() || ofGrid == m_levelConfigs.end()) return;
    std::erase(ofGrid->second, config);
    if (!ofGrid->second.empty()) return;
    // The empty list goes before the signals are fired, so they come once for a grid. With two
    // tutorials on grid 1, the first strike-off leaves one and returns above; the second empties
    // the list and fires both.
    m_levelConfigs.erase(ofGrid);
    Signals::Fire<GameEvents::Tutorial::EndOfTutorial>();
    Signals::Fire<Highfold::Events::EndTutorial>();
}

void FTUE::Clear() {
    const auto ftue = Existing();
    if (!ftue) return;
    // First of all, or the coroutine could go on with the queue while it is being emptied. Stopped
    // here, it never reaches its strike-off, so clearing does not signal the end of a tutorial.
    Kesmar::StopAllCoroutines(ftue->object());
    ftue->m_tutorialQueue.clear();
    ftue->EndTutorial();
    ftue->SetBlockInput(false);
    ftue->ClearForcedAction();
    Kesmar::DestroyChildren(ftue->m_root);
    // Locks go whoever holds them. A later Restore with such a key finds nothing to erase and
    // fires no signal.
    ftue->m_visibilityLocks.clear();
    ftue->SetVisible(true);
}

// How impatient the player is

void FTUE::CountClicks() {
    m_clickCounter = 0;
    // An old counter left running would add to the same number and count each click twice.
    if (m_clickCounterCo) m_clickCounterCo->Stop();
    m_clickCounterCo = Kesmar::RunCoroutine(object(), CoCountClicks());
}

Task FTUE::CoCountClicks() {
    for (;;) {
        while (!Engine::Input::pointerWentDown()) co_yield nullptr;
        while (!Engine::Input::pointerWentUp()) co_yield nullptr;
        // A click counts once the pointer is up again. The loop has no end of its own: LogClicks,
        // the next CountClicks or Clear stops it.
        ++m_clickCounter;
    }
}

void FTUE::LogClicks(const FTUEData::FTUEConfig& config) {
    m_clickCounterCo->Stop();
    const auto tutorial = config.tutorial;
    const float clicksPerItem = float(m_clickCounter) / float(std::max(tutorial->TutorialItems().Count(), 1));
    // One click for each item is the norm, and only what exceeds it is reported. 6 clicks on 4
    // items make 1.5 each, so 50; 3 clicks on 4 items would give -25 and are reported as 0. The
    // lower bound of 1 above keeps a tutorial without items from dividing by zero.
    const int percentage = std::max(0, int(std::nearbyint((clicksPerItem - 1) * 100)));
    Analytics::TutorialExtraClicks(tutorial->name(), tutorial->Version(), config.trigger.funnelIndex,
                                   tutorial->IsOptionalForAnalytics(), percentage);
}

// Out of the way of popups

void FTUE::Hide(const std::string& lockKey) {
    const auto ftue = Instance();
    if (!ftue) return;
    const bool wasVisible = ftue->m_visibilityLocks.empty();
    // The locks are a set: the same key taken twice is held once, and a single Restore releases
    // it. Only the first lock fires the signal below.
    ftue->m_visibilityLocks.insert(lockKey);
    ftue->SetVisible(false);
    if (wasVisible) Signals::Fire<GameEvents::FTUEVisibilityChanged>(false);
}

void FTUE::Restore(const std::string& lockKey) {
    const auto ftue = Existing();
    if (!ftue) return;
    const bool wasHeld = ftue->m_visibilityLocks.erase(lockKey) > 0;
    ftue->SetVisible(ftue->m_visibilityLocks.empty());
    // With locks A and B held, restoring A changes nothing on the screen; restoring B shows the
    // tutorial and fires. A key that was not held fires nothing.
    if (wasHeld && ftue->m_isVisible) Signals::Fire<GameEvents::FTUEVisibilityChanged>(true);
}

bool FTUE::IsHidden() {
    const auto ftue = Existing();
    return ftue && !ftue->m_visibilityLocks.empty();
}

std::set<std::string> FTUE::VisibilityLocks() {
    const auto ftue = Existing();
    return ftue ? ftue->m_visibilityLocks : std::set<std::string>();
}

// Reads the locks as they are now, so Hide and Restore must change the set before they call
// SetVisible.
void FTUE::HoldBackKey() { Kesmar::Managers::InputManager::Instance()->DisableBackButton = m_visibilityLocks.empty(); }

void FTUE::SetVisible(bool visible) {
    m_isVisible = visible;
    if (m_activeConfig) HoldBackKey(); // the popup that hides them has it for itself
    m_root->object()->setActive(visible);
    m_controls->setActive(visible);
    // The dimmer comes back only if it was wanted before the hiding; m_isDimmerVisible keeps that
    // wish in the meantime.
    m_dimmer->setActive(visible && m_isDimmerVisible);
}

} // namespace Dunmere
