/*
 * Turns cutscene signals into the skip button, the tap prompt and the dialogue view, and the
 * player's taps into calls on the controller. One dialogue is open at a time, and
 * HandleDialogueEnded is where it closes, whether its lines ran out, a tutorial took over or the
 * player skipped. Init has to come before the taps, which use the controller and player it stores.
 */
#include "client/story/cutscene/cutscene_hud.h"

#include "client/framework/signals/cutscene_events.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/cutscene_player.h"
#include "client/story/cutscene/dialogue_view.h"
#include "client/world/world_tutorials/ftue_manager.h"
#include "engine/interface/canvas.h"

namespace Highfold {

namespace Cutscene = Dunmere::GameEvents::Cutscene;

void CutsceneHud::OnAwake() {
    Signals::Register<Cutscene::StartPlaying, &CutsceneHud::HandleStartPlaying>(this);
    Signals::Register<Cutscene::WaitForInput, &CutsceneHud::HandleWaitForInput>(this);
    Signals::Register<Cutscene::ShowDialogue, &CutsceneHud::ShowDialogue>(this);
    Signals::Register<Cutscene::DialogueLineShown, &CutsceneHud::HandleDialogueLineShown>(this);
}

void CutsceneHud::Init(Ref<CutsceneController> controller, Ref<CutscenePlayer> cutscenePlayer) {
    m_controller = controller;
    m_cutscenePlayer = cutscenePlayer;
    m_canvas->setCamera(controller->CutsceneCamera());
}

void CutsceneHud::HandleContinueClicked() {
    m_controller->Resume();
    SetTapToContinueVisible(false);
}

// Dialogues

void CutsceneHud::ShowDialogue(Ref<DialogueData> dialogueData, int line) {
    if (m_dialogueView) {
        return Engine::Log::error("Previous dialogue not closed. Attempt to open " + dialogueData->name() + ".");
    }
    m_dialogueView = Engine::instantiate(m_dialogueViewBlueprint, m_canvas->transform());
    // The view is stored before this call because Show presents a line at once, and with none left
    // it calls HandleDialogueEnded, which must find the view to close it.
    m_dialogueView->Show(dialogueData->Dialugue(), dialogueData->name(), this, line);
    m_skipButton->transform()->moveLast();
    m_blackBars->setActive(bool(m_dialogueView)); // with no line left it has ended already
}

void CutsceneHud::HandleDialogueEnded() {
    // Makes a second call harmless, so EndDialogue fires once for each dialogue opened.
    // HandleSkipClicked relies on this when it calls twice.
    if (!m_dialogueView) return;
    m_blackBars->setActive(false);
    DestroyObject(m_dialogueView);
    Signals::Fire<Cutscene::EndDialogue>();
}

void CutsceneHud::HandleDialogueLineShown(const std::string& dialogueName, int lineNumber) {
    const auto* trigger = m_ftueManager->FindCutsceneTutorialTrigger(dialogueName, lineNumber);
    if (!trigger) return;
    // Closing comes before the trigger is announced. DialogueView::Next then learns from IsOpen
    // that it has been closed and shows no further line.
    HandleDialogueEnded();
    Signals::Fire<Cutscene::TutorialTriggered>(*trigger);
}

// Skipping

void CutsceneHud::HandleSkipClicked() {
    // The search comes first because it reads the name and line number of the open view, which the
    // next call destroys.
    FindSkippedTutorialTrigger();
    HandleDialogueEnded();
    m_cutscenePlayer->HandleSkip();
    m_controller->Skip();

    // The end of that dialogue has opened the next one, or has let the director play and so shown the button again.
    HandleDialogueEnded();
    SetSkipButtonVisible(false);
    SetTapToContinueVisible(false);
}

// Goes through the remaining dialogues in order and returns at the first trigger it finds, so one
// skip announces at most one tutorial.
void CutsceneHud::FindSkippedTutorialTrigger() {
    for (const Ref<DialogueData>& dialogue : m_controller->RemainingDialogues()) {
        const bool isOpen = m_dialogueView && m_dialogueView->DialogueName() == dialogue->name();
        const int count = int(dialogue->Dialugue().lines.size());
        for (int line = isOpen ? m_dialogueView->LineNumber() + 1 : 0; line < count; ++line) {
            if (const auto* trigger = m_ftueManager->FindCutsceneTutorialTrigger(dialogue->name(), line)) {
                return Signals::Fire<Cutscene::TutorialTriggered>(*trigger);
            }
        }
    }
}

} // namespace Highfold
