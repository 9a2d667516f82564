/*
 * Plays a tutorial as one coroutine that takes its items in turn. For each item CoShow waits until
 * tutorials may show, blocks input, points at the HUD, forces an action if asked, brings in a
 * panel and then polls the condition that BeginWait returned. Signal handlers only clear the
 * m_waitingFor flags that these conditions read. OpenStep gives back what the step took, and Stage
 * remembers which character stands where, so that the same one need not leave and enter again
 * between two panels.
 */
#include "client/world/level_tutorials/ftue_tutorial.h"

#include "client/framework/input/input_manager.h"
#include "client/framework/platform/kesmar_config.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/signals/tutorial_events.h"
#include "client/framework/support/transform_extensions.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/spinner_popup.h"
#include "client/framework/views/ui_view.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/level_ui/hud/ingame_left_bar.h"
#include "client/level_ui/hud/moves_bar.h"
#include "client/online/accounts/consent_popup.h"
#include "client/playback/game_action_handler.h"
#include "client/scenes/scene_manager.h"
#include "client/services/analytics/analytics.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/level_tutorials/ftue_highlighter.h"
#include "engine/input/input.h"
#include "engine/loop/at_end.h"

namespace Dunmere {

using CloseTrigger = ClientConfiguration::CloseTrigger;
using FTUEBlueprint = ClientConfiguration::FTUEBlueprint;

template<class Enum> static std::string NameOf(Enum value) { return std::string(Base::enumName(value)); }
static std::string NameOfPanel(Ref<Tutorial> panel) { return panel ? panel->name() : ""; }

// Outside a level there is no scene, and the answer is false.
static bool IsBoardPlaying() {
    const auto scene = GameScene::Instance();
    return scene && scene->GameActionHandler()->IsBusy();
}

const GenericList<FTUETutorial::Item>& FTUETutorial::TutorialItems() const {
    // Items that were loaded replace those of the asset as a whole; the two lists are not merged.
    return m_updatedTutorial ? m_updatedTutorial->items : m_tutorialItems;
}

void FTUETutorial::Load(ClientConfiguration::Tutorial tutorial) {
    // A loaded tutorial without a name keeps the present one.
    if (!tutorial.name.empty()) setName(tutorial.name);
    m_updatedTutorial = std::move(tutorial);
}

bool FTUETutorial::IsCharacterBlueprint(FTUEBlueprint blueprint) {
    return blueprint == FTUEBlueprint::Character || blueprint == FTUEBlueprint::CharacterRight;
}

bool FTUETutorial::Stage::IsKeptBy(const Item& item) const {
    // With A standing on the left, a character item for A with no location or with the left one
    // keeps it; another location, another character or a title card does not.
    return IsCharacterBlueprint(item.tutorialBlueprint) && item.character == character &&
           (item.location.empty() || item.location == location);
}

void FTUETutorial::Stage::Enter(const Item& item) {
    // A panel without a character empties the stage, so the next character has to enter anew. The
    // location outlives it, and an item that names none takes over the last one.
    character = IsCharacterBlueprint(item.tutorialBlueprint) ? item.character : "";
    if (!item.location.empty()) location = item.location;
}

// Holds what a step takes, and gives it back wherever the step ends: also by an error, or when the task is stopped.
class FTUETutorial::OpenStep {
public:
    Ref<Tutorial> panel; // until it has begun to hide

    OpenStep(FTUETutorial& tutorial, Ref<FTUE> ftue) : m_tutorial(tutorial), m_ftue(ftue) {
        m_tutorial.m_isBlocking = true;
    }
    OpenStep(const OpenStep&) = delete;
    ~OpenStep() {
        // An exception must not leave a destructor, least of all while another one is unwinding
        // the task.
        Engine::guarded([this] { GiveBack(); });
    }

    void PauseGame() {
        // The former state is kept because the clock may have been paused by something else, and
        // must then stay paused after the step.
        m_wasPaused = GameTimeManager::GameClock()->IsPaused();
        GameTimeManager::GameClock()->SetIsPaused(true);
        m_ftue->IsPausingGame = true;
    }

private:
    // Runs at the end of every step, also after a normal one that has already ended its wait and
    // its indication; those calls then find nothing left to do.
    void GiveBack() {
        m_tutorial.EndWait();
        m_tutorial.StopIndicate(m_ftue);
        m_tutorial.m_isBlocking = false;
        m_tutorial.m_showsTitle = false;
        Kesmar::Behaviour::DestroyObject(panel);
        // No value means that this step did not pause the game, so the clock is not its to change.
        if (!m_wasPaused) return;
        // The step may end while the level is being torn down, when the clock or the FTUE can be
        // gone.
        if (auto* clock = GameTimeManager::GameClock()) clock->SetIsPaused(*m_wasPaused);
        if (m_ftue) m_ftue->IsPausingGame = false;
    }

    FTUETutorial& m_tutorial;
    const Ref<FTUE> m_ftue;
    std::optional<bool> m_wasPaused;
};

// One task for all steps: between two of them the turn of the level must not find a frame in which nothing blocks.
Task FTUETutorial::CoShow(Ref<FTUE> ftue, bool waitHide, ItemShown onTutorialItemShown) {
    Engine::Log::info("Showing tutorial: " + name());
    m_hasRunToItsEnd = false;
    Signals::Fire<GameEvents::Tutorial::StartTutorial>();
    const auto input = Kesmar::Managers::InputManager::Instance();
    const bool wasBackButtonDisabled = input->DisableBackButton;
    ftue->HoldBackKey();
    // Restores the value read before HoldBackKey, however the coroutine ends.
    const Engine::AtEnd giveBackKey = [input, wasBackButtonDisabled] {
        if (input) input->DisableBackButton = wasBackButtonDisabled;
    };

    // Taken once at the start, so that a Load during the tutorial does not swap the items under
    // the running loop.
    const GenericList<Item> items = TutorialItems();
    Stage stage;
    for (int i = 0; i < items.Count() && !ftue->IsSkipping(); ++i) {
        const Item& item = items[i];
        Engine::Log::info("Starting tutorial step: " + std::to_string(i + 1) +
                          ", close trigger: " + NameOf(item.closeTrigger));
        // One step's destructor and the next one's constructor run without a yield between them,
        // so no frame sees m_isBlocking false in the gap.
        OpenStep step(*this, ftue);
        m_showsTitle = item.tutorialBlueprint == FTUEBlueprint::TitleCard;
        // Read before the wait for hidden tutorials, as the board may come to rest during it.
        const bool beganDuringPlay = IsBoardPlaying();
        if (FTUE::IsHidden()) Engine::Log::info("Waiting for FTUE to unhide");
        while (FTUE::IsHidden()) co_yield nullptr;

        // Presses are kept out while the panel is being made and comes in; what the step lets
        // through is decided after that.
        ftue->SetBlockInput(true);
        PointAt(ftue, item.indicationTarget);
        if (item.pauseGame) step.PauseGame();
        if (item.closeTrigger == CloseTrigger::Action) {
            co_yield nullptr;
            ForceAction(ftue, item);
            if (item.autoAction) co_yield nullptr;
        }
        // Called before the panel is made, and for items without a panel too.
        if (onTutorialItemShown) onTutorialItemShown(item);

        if (item.tutorialBlueprint != FTUEBlueprint::None) {
            step.panel = MakePanel(ftue, item);
            ftue->SetForcedActionFingerVisible(false);
            // IsKeptBy has to be asked before Enter, while the stage still describes the panel
            // before this one.
            const Running appearance = Kesmar::RunCoroutine(ftue->object(), step.panel->CoShow(stage.IsKeptBy(item)));
            stage.Enter(item);
            co_yield Co::Wait(appearance);
            // The hint to tap appears only once the panel has come in, and not for a choice, which
            // a tap elsewhere does not close.
            step.panel->SetTapToContinue(item.tutorialBlueprint != FTUEBlueprint::Choice &&
                                         item.closeTrigger == CloseTrigger::Tap);
            ftue->SetForcedActionFingerVisible(true);
        }
        // If the button cannot be pressed, the callback clears m_waitingForAction here and the
        // wait below ends at its first check.
        if (m_waitingForAction) ftue->GiveUpActionThatCannotBeTaken();
        // A tap that closes the panel must not also press what lies beneath it; with the other
        // triggers the player needs the controls.
        ftue->SetBlockInput(item.closeTrigger == CloseTrigger::Tap);

        const std::function<bool()> isOver = BeginWait(item, step.panel, beganDuringPlay);
        do {
            // At least one frame passes before the first check, so the tap that closed the step
            // before, still reported in this frame, does not close this one too.
            co_yield nullptr;
        } while (!isOver() && !ftue->IsSkipping());
        EndWait();
        // Waits for gameplay or a popup had let the turn go on; it is held again while the panel
        // leaves.
        m_isBlocking = true;

        Engine::Log::info("Tutorial closing: " + NameOfPanel(step.panel));
        // Comes before the highlights are reset, and drops a forced action that is still open
        // because the player skipped.
        StopIndicate(ftue);
        if (item.resetHighlights) FTUE::ResetHighlightSystem();
        // From here the panel belongs to its hiding task. With step.panel null, GiveBack does not
        // destroy it in the middle of its way out.
        if (const Ref<Tutorial> panel = std::exchange(step.panel, nullptr)) {
            const bool waits = waitHide || panel->WaitHide();
            const Running hiding = HidePanel(ftue, panel, item, i + 1 < items.Count() ? &items[i + 1] : nullptr, stage);
            // Without the wait, the old panel leaves while the next step is already starting.
            if (waits) co_yield Co::WaitOrContinue(hiding);
        }
        Engine::Log::info("Tutorial step ended");
    }
    // Reached after a skip as well, but not when the task is stopped or an error ends it.
    m_hasRunToItsEnd = true;
    if (m_onCloseStepToTrigger != FTUEStep::None) Analytics::LogFTUEStep(m_onCloseStepToTrigger, false);
}

void FTUETutorial::ForceAction(Ref<FTUE> ftue, const Item& item) {
    if (item.autoAction) {
        Engine::Log::info("Tutorial auto action: " + NameOf(item.forcedAction));
        // m_waitingForAction stays false on this path, so the step closes at the first check after
        // the click.
        return ftue->PerformAction(item.forcedAction);
    }
    Engine::Log::info("Tutorial forced action: " + NameOf(item.forcedAction));
    // Set before the call, because ForceAction can run the callback at once when no button carries
    // the action; setting it afterwards would leave the step waiting for ever.
    m_waitingForAction = true;
    ftue->ForceAction(
        item.forcedAction, [this] { m_waitingForAction = false; }, item.indicationTarget == IndicationTarget::Action);
}

// Panels

Ref<Tutorial> FTUETutorial::MakePanel(Ref<FTUE> ftue, const Item& item) {
    Engine::Log::info("Showing tutorial blueprint");
    // MapBlueprint throws if the data has no panel of this kind; the tutorial then ends, and
    // OpenStep gives back what was taken.
    const Ref<Tutorial> panel = Engine::instantiate(ftue->MapBlueprint(item.tutorialBlueprint), ftue->Root());
    Kesmar::FillParent(panel->get<Engine::UiRect>());
    panel->SetText(item.text);
    panel->SetTapToContinue(false);
    panel->SetAlignment(item.alignment);
    panel->SetChoices(item.choices);
    panel->SetInfoGraphic(nullptr); // there are none
    return panel;
}

Running FTUETutorial::HidePanel(Ref<FTUE> ftue, Ref<Tutorial> panel, const Item& item, const Item* next,
                                const Stage& stage) {
    // The way of hiding depends on what follows, so that it fits what the next panel's CoShow will
    // be told about a kept character.
    const auto hideType = ChooseHide(ftue, item, next, stage);
    ftue->LastCharacter = ftue->IsSkipping() ? "" : item.character;
    return Kesmar::RunCoroutine(ftue->object(), panel->CoHide(hideType));
}

Tutorial::HideType FTUETutorial::ChooseHide(Ref<FTUE> ftue, const Item& item, const Item* next, const Stage& stage) {
    using enum Tutorial::HideType;
    if (ftue->IsSkipping()) return Hide;
    if (next) {
        // The stage has been entered by this item, so the question is whether the next one shows
        // the same character in the same place. If A on the left is followed by A without a
        // location, the answer is Reappear, or ReappearLater if that next step waits for an
        // action.
        if (!IsCharacterBlueprint(item.tutorialBlueprint) || !stage.IsKeptBy(*next)) return Hide;
        return next->closeTrigger == CloseTrigger::Action ? ReappearLater : Reappear;
    }
    // After the last item a character stays only if LeaveCharacter names it; the check for empty
    // keeps a panel without a character from matching an unset name.
    return !ftue->LeaveCharacter.empty() && ftue->LeaveCharacter == item.character ? LeaveCharacter : Hide;
}

// What closes a step

// Listens for it, and gives what tells that it has come.
std::function<bool()> FTUETutorial::BeginWait(const Item& item, Ref<Tutorial> panel, bool beganDuringPlay) {
    using Self = FTUETutorial;
    // A choice is closed by its answer whatever close trigger the item has, so nothing is
    // registered for it.
    if (item.tutorialBlueprint == FTUEBlueprint::Choice) return [panel] { return panel->HasChosen(); };

    switch (item.closeTrigger) {
    case CloseTrigger::Tap: {
        const auto scene = GameScene::Instance();
        // Leaving the switch here leads to the condition at the end that is true at once, so these
        // runs pass the step after one frame without a tap.
        if (*Kesmar::KesmarConfig::isUnattended || (scene && scene->GameStateManager()->IsTessikEnabled())) break;
        Engine::Log::info("Tutorial waiting for tap to close");
        return [] {
            // A tap meant for a popup that hides the tutorials, or for the consent popup, does not
            // count.
            return Engine::Input::pointerWentUp() && !FTUE::IsHidden() &&
                   !Kesmar::UI::PopupHost::IsOpen<ConsentPopup>();
        };
    }
    case CloseTrigger::Gameplay:
        // The turn has to go on, or the move that this step waits for could not be played.
        m_isBlocking = false;
        m_waitingForGameAction = true;
        Signals::Register<GameEvents::Ingame::RunActionsStarted, &Self::WaitForGameAction>(this);
        Engine::Log::info("Tutorial waiting for gameplay");
        return [this, beganDuringPlay, scene = GameScene::Instance()] {
            // Leaving the level also ends the wait, since no move can come after that.
            if (!m_waitingForGameAction || !scene || !SceneManager::IsIn<GameScene>()) return true;
            // A board that was at rest when the step began and is busy now shows that a move has
            // started, even if its signal was missed. If it was busy from the start, that earlier
            // play would close the step at once, so then only the signal counts.
            return !beganDuringPlay && IsBoardPlaying();
        };
    case CloseTrigger::SceneChange:
        Engine::Log::info("Tutorial waiting for scene change");
        m_waitingForSceneChange = true;
        Signals::Register<GameEvents::SceneChanged, &Self::SceneChanged>(this);
        return [this] { return !m_waitingForSceneChange; };
    case CloseTrigger::PopupOpened:
    case CloseTrigger::PopupClosed:
        // Not blocking here lets the level go on to the point where it opens or closes the popup.
        m_isBlocking = false;
        m_waitingForPopup = true;
        // Both signals share one handler that cannot tell them apart, so just the one that is
        // waited for is registered.
        if (item.closeTrigger == CloseTrigger::PopupOpened) {
            Engine::Log::info("Tutorial waiting for popup to open");
            Signals::Register<Kesmar::KesmarEvents::PopupOpened, &Self::PopupOpenedOrClosed>(this);
        } else {
            Engine::Log::info("Tutorial waiting for popup to close");
            Signals::Register<Kesmar::KesmarEvents::PopupClosed, &Self::PopupOpenedOrClosed>(this);
        }
        return [this] { return !m_waitingForPopup; };
    case CloseTrigger::Action:
        Engine::Log::info("Tutorial waiting for forced action");
        Engine::Log::info("Tutorial: " + NameOfPanel(panel));
        // Nothing is registered: CoShow has forced the action already, and its callback clears the
        // flag, perhaps before this line is reached.
        return [this] { return !m_waitingForAction; };
    case CloseTrigger::SceneStarted:
        Engine::Log::info("Tutorial waiting for scene start");
        m_waitingForSceneStart = true;
        Signals::Register<GameEvents::SceneStarted, &Self::SceneStarted>(this);
        return [this] { return !m_waitingForSceneStart; };
    default:
        // An unknown trigger closes the step after one frame instead of holding the player in it.
        Engine::Log::error("Invalid close trigger");
    }
    return [] { return true; };
}

// Drops all five listeners without asking which of them BeginWait had added, so it can be called
// for every trigger and more than once.
void FTUETutorial::EndWait() {
    using Self = FTUETutorial;
    Signals::Unregister<GameEvents::Ingame::RunActionsStarted, &Self::WaitForGameAction>(this);
    Signals::Unregister<GameEvents::SceneChanged, &Self::SceneChanged>(this);
    Signals::Unregister<GameEvents::SceneStarted, &Self::SceneStarted>(this);
    Signals::Unregister<Kesmar::KesmarEvents::PopupOpened, &Self::PopupOpenedOrClosed>(this);
    Signals::Unregister<Kesmar::KesmarEvents::PopupClosed, &Self::PopupOpenedOrClosed>(this);
}

void FTUETutorial::SceneStarted() {
    Engine::Log::info("Tutorial event SceneStarted");
    m_waitingForSceneStart = false;
}

void FTUETutorial::WaitForGameAction() {
    Engine::Log::info("Tutorial event WaitForGameAction");
    m_waitingForGameAction = false;
}

void FTUETutorial::PopupOpenedOrClosed(Ref<Kesmar::UI::Popup> popup) {
    // A spinner comes and goes by itself, and popups that appear while the tutorials are hidden
    // are not the one that the step is about.
    if (FTUE::IsHidden() || Engine::as<SpinnerPopup>(popup)) return;
    Engine::Log::info("Tutorial event PopupOpenedOrClosed");
    m_waitingForPopup = false;
}

// Pointing at the HUD

void FTUETutorial::PointAt(Ref<FTUE> ftue, IndicationTarget target) {
    constexpr float ClickIndicatorScale = 75;
    const auto frame = [&](Ref<Engine::UiRect> rect) { Indicate(rect, ftue->UIIndicatorBlueprint(), true, 1); };
    // A missing HUD element is logged and the step goes on without its frame; the highlights for
    // the target are still registered below.
    try {
        switch (target) {
        case IndicationTarget::MovesBar:
            frame(Engine::find<MovesBar>()->TweenTarget());
            break;
        case IndicationTarget::LevelObjectives:
            frame(HudObjectiveList::Instance()->HighlightRect());
            break;
        case IndicationTarget::IngameLeftBar:
            frame(Engine::find<IngameLeftBar>()->HighlightRect());
            break;
        case IndicationTarget::IndicationTarget:
            Indicate(Engine::find<FTUEIndicationTarget>(), ftue->ClickIndicatorBlueprint(), false, ClickIndicatorScale);
            break;
        default:
            // Targets without a case leave the highlights untouched. Action is one of them, as
            // ForceAction draws the frame around its button.
            return;
        }
    } catch (const std::exception& error) {
        Engine::Log::error("Failed to indicate: " + NameOf(target) + ", element does not exist?\n" + error.what());
    }
    FTUE::RegisterIndicationHighlights(target);
    // The turn shows them together with those of its scripted move.
    const auto scene = GameScene::Instance();
    if (!scene || !scene->GameStateManager()->HasForcedMoves()) FTUE::ShowHighlights();
}

void FTUETutorial::Indicate(Ref<Engine::Component> anchor, Ref<Engine::UiRect> blueprint, bool fillParent,
                            float scaleValue) {
    if (!anchor) return;
    // The indicator is a child of its anchor, so it follows it and disappears with it. A scale of
    // 75 makes it 75 times its template's size within the anchor.
    const auto indicator = Engine::instantiate(blueprint, anchor->transform());
    indicator->setLocalScale(Vector3(1, 1, 1) * scaleValue);
    indicator->setLocalPosition({});
    if (const auto view = indicator->get<Kesmar::UI::UIView>()) view->SetTagContent("showFinger", false);
    if (fillParent) Kesmar::FillParent(indicator);
    m_indicators.push_back(indicator->object());
}

void FTUETutorial::StopIndicate(Ref<FTUE> ftue) {
    for (auto& indicator : m_indicators) Kesmar::Behaviour::Destroy(indicator);
    m_indicators.clear();
    // The flag is still set only if the action was not taken, as after a skip or an error; the
    // force is then dropped without its callback. After a press it is already false, and the frame
    // is left to its own delayed removal.
    if (std::exchange(m_waitingForAction, false) && ftue) ftue->ClearForcedAction();
}

} // namespace Dunmere
