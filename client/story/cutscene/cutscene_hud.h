#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"

#include <string>

namespace Engine {
class Canvas;
}

namespace Highfold {

class CutsceneController;
class CutscenePlayer;
class DialogueData;
class DialogueView;
namespace FTUE {
class FTUEManager;
}

// What lies over a playing cutscene: the skip button, the prompt for a tap, and the open dialogue between black bars.
// A line at which a tutorial takes over ends the showing, also when the player skips it.
class CutsceneHud : public Kesmar::Behaviour {
public:
    void OnAwake() override;
    void Init(Ref<CutsceneController> controller, Ref<CutscenePlayer> cutscenePlayer);

    void SetSkipButtonVisible(bool visible) { m_skipButton->setActive(visible); }
    void SetTapToContinueVisible(bool visible) { m_tapToContinue->setActive(visible); }

    bool IsOpen(Ref<DialogueView> view) const { return m_dialogueView == view; }

    void HandleContinueClicked();
    void HandleSkipClicked();
    void HandleDialogueEnded(); // closes the view, if one is open

private:
    void HandleStartPlaying() { SetSkipButtonVisible(true); }
    void HandleWaitForInput() { SetTapToContinueVisible(true); }
    void ShowDialogue(Ref<DialogueData> dialogueData, int line);
    void HandleDialogueLineShown(const std::string& dialogueName, int lineNumber);
    void FindSkippedTutorialTrigger();

    Ref<Engine::Canvas> m_canvas;
    Ref<Engine::SceneObject> m_tapToContinue, m_skipButton;
    Ref<DialogueView> m_dialogueViewBlueprint;
    Ref<Engine::SceneObject> m_blackBars;
    Ref<FTUE::FTUEManager> m_ftueManager;

    Ref<CutsceneController> m_controller;
    Ref<CutscenePlayer> m_cutscenePlayer;
    Ref<DialogueView> m_dialogueView;

    BOOST_DESCRIBE_CLASS(CutsceneHud, (Kesmar::Behaviour), (HandleContinueClicked, HandleSkipClicked), (),
                         (m_canvas, m_tapToContinue, m_skipButton, m_dialogueViewBlueprint, m_blackBars, m_ftueManager))
};

} // namespace Highfold
