/*
 * Leads the player through the popups around a level: into it, from a win to the next one, and
 * back to the world. Each step takes its popup from PopupHost and hangs callbacks on it, which may
 * act after the step's own sequence has returned. What a step locks it must give back in its
 * Abort, since RunTutorial calls that after a throw.
 */
#include "client/world/world_tutorials/level_steps.h"

#include "client/framework/views/popup_host.h"
#include "client/level_ui/popups/level_completed_popup.h"
#include "client/level_ui/popups/level_start_popup.h"

namespace Highfold::FTUE {

using Dunmere::Analytics;
using Dunmere::LevelCompletedPopup;
using Dunmere::LevelStartPopup;
using Kesmar::UI::PopupHost;

// Leaves the rest to the popup: the callback and the started routine go on while the step that
// called this returns. The finger is held by value and tested, as it may be gone when the popup
// closes.
void LevelStartStep::InitLeveStartPopup(Ref<LevelStartPopup> popup, Ref<Engine::SceneObject> finger,
                                        Analytics::EventFTUE reportOnClose) {
    popup->RemoveCloseButton();
    popup->onClose.push_back([finger, reportOnClose] {
        if (finger) finger->setActive(false);
        Analytics::FTUE(reportOnClose);
    });
    ShowFinger(finger);
    Engine::start(this, PointAtPlay(popup, finger));
}

// The popup is still springing open.
Engine::Routine LevelStartStep::PointAtPlay(Ref<LevelStartPopup> popup, Ref<Engine::SceneObject> finger) {
    while (popup && !popup->IsDisappearing()) {
        finger->transform()->setPosition(popup->PlayButtonTransform()->position());
        co_yield Engine::NextFrame();
    }
}

Engine::Routine FTUE_StepExtension1_3::InitStepSequence(Ref<IFTUEManager> manager) {
    m_manager = manager;
    DimmerIn();
    co_yield GuideEnters(manager->GhostPositionRight());
    co_yield GuideSays(0);
    ShowFinger(m_playFinger);
    InitAction();
    co_yield m_conditionYield;

    Analytics::FTUE(Analytics::EventFTUE::tap_play_button);
    m_playFinger->setActive(false);
    ResetOverlayItems();
    DimmerOut();
    GuideHides();
    // A player without energy has got another popup.
    if (const auto popup = PopupHost::Get<LevelStartPopup>()) {
        InitLeveStartPopup(popup, m_startFinger, Analytics::EventFTUE::tap_play_level_start);
    }
}

// It begins while the popup opens, and whoever has opened that sets its play button up afterwards.
Engine::Routine FTUE_StepExtension4_1::InitStepSequence(Ref<IFTUEManager> manager) {
    m_manager = manager;
    m_popup = PopupHost::Get<LevelCompletedPopup>();
    // Locked before the first wait, so that no tap on it comes while the guide is on her way. In
    // this class only Abort unlocks it again.
    m_popup->TapButton()->setInteractable(false);
    co_yield Engine::NextFrame();
    InitLevelCompletePopup();
    co_yield Engine::Seconds(0.5f);
    DimmerIn();
    co_yield GuideEnters(manager->GhostPositionLeft());
    co_yield GuideSays(0);
    InitAction();
    ShowFinger(m_finger);
    co_yield m_conditionYield;

    Analytics::FTUE(Analytics::EventFTUE::tap_play_next);
    GuideHides();
    m_finger->setActive(false);
    DimmerOut();
    ResetOverlayItems();
    // The start popup opens as this one closes, and is drawn in that frame.
    m_popup->onClose.push_back([self = Ref<FTUE_StepExtension4_1>(this)] {
        // The step may be gone by then, so it is tested first. The loop below lets the step end
        // only when the start popup is open.
        const auto popup = self ? PopupHost::Get<LevelStartPopup>() : nullptr;
        if (popup) self->InitLeveStartPopup(popup, self->m_finger, Analytics::EventFTUE::start_level_play_next);
    });
    while (!PopupHost::IsOpen<LevelStartPopup>()) co_yield Engine::NextFrame();
}

void FTUE_StepExtension4_1::InitLevelCompletePopup() {
    m_actionButton = m_popup->NextButton()->Button();
    // RunTutorial catches this, aborts the steps and sets no mark, so the tutorial can come again
    // another time.
    if (!m_actionButton->object()->isActive()) throw TutorialLeft(); // the configuration offers it only later
    m_actionButton->setInteractable(false);
    m_itemsOverlay = {m_popup->NextButton()->object()}; // the whole bar, whose clips need the button below it
}

void FTUE_StepExtension4_1::Abort() {
    FTUEStep::Abort();
    // The popup is known from the start of the sequence, its next button only a frame later, so
    // each is tested by itself.
    if (m_actionButton) m_actionButton->setInteractable(true);
    if (m_popup) m_popup->TapButton()->setInteractable(true);
}

Engine::Routine FTUE_StepExtension5_1::InitStepSequence(Ref<IFTUEManager>) {
    ShowFinger(m_finger);
    co_yield Engine::NextFrame();
    // Nothing waits for a tap here: the step returns at once, and the callbacks set now do the
    // rest.
    InitLevelCompletePopup();
}

void FTUE_StepExtension5_1::InitLevelCompletePopup() {
    const auto popup = PopupHost::Get<LevelCompletedPopup>();
    popup->NextButton()->ShowDisabled(true, m_tipKey.Value, true);
    popup->SetTagContent("wayOn", m_tipKey.Value);
    popup->onClose.push_back([] { Analytics::FTUE(Analytics::EventFTUE::return_main_screen); });
    // Added before the test below, so either a later click or that test takes the finger away.
    popup->TapButton()->click.add([finger = m_finger] { finger->setActive(false); });
    if (!popup->TapButton()->isInteractable()) m_finger->setActive(false); // the back key was quicker
}

} // namespace Highfold::FTUE
