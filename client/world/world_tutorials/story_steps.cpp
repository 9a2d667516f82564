/*
 * Teaches the player to tap a hotspot, pay for its action with stars and read the progress of the
 * chapter. A tap on the step's own button is handed on to the real hotspot; a purchase step locks
 * the card and watches it until the stars are paid. If the card is found closed, TutorialLeft is
 * thrown, which RunTutorial takes as a quiet end without the mark.
 */
#include "client/world/world_tutorials/story_steps.h"

#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/services/analytics/analytics.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/story/journal/journal_button.h"
#include "client/world/action_hotspot_hud.h"
#include "client/world/world_tutorials/ghost_face_controller.h"
#include "client/world/world_tutorials/guide_tutorial.h"
#include "engine/objects/scenes.h"

#include <stdexcept>

namespace Highfold::FTUE {

using Dunmere::Analytics;
using Dunmere::GameEvents::EndOfProgressSequence;

static bool HoldsStars() {
    return Dunmere::Player::Instance()->GetMetaGame()->GetConsumables(ConsumableType::Stars) > 0;
}

void HotspotPressStep::RegisterAction() {
    FTUEStep::RegisterAction();
    m_caf = Engine::find<CutsceneActionHotspot>();
    // RunTutorial logs this as an exception, unlike TutorialLeft: a missing hotspot is no choice
    // of the player.
    if (!m_caf) throw std::runtime_error("Missing hotspot");
}

void HotspotPressStep::TapListener() {
    FTUEStep::TapListener();
    m_caf->pointerClick({});
}

// Until now the back key could close the card.
void StarPurchaseStep::RegisterAction() {
    m_hud = Engine::find<ActionHotspotHUD>();
    // Nothing is locked yet when this throws; still, Abort calls ReleaseHud if the closed card was
    // found.
    if (!m_hud || !m_hud->IsOpen()) throw TutorialLeft();
    m_hud->SetPreventClosing(true);
    // The purchase itself is the tap of this step, so the base's RegisterAction is not called.
    m_hud->RaiseStarPurchase.add(TapCallback());
}

// The lock does not hold against the play button, which the card offers to a player without stars.
Engine::Routine StarPurchaseStep::WaitForPurchase() {
    // RegisterAction must have set m_hud before. The flag is asked ahead of the card: if purchase
    // and closing both fall between two frames, m_tapItem is already true and the closed card is
    // not taken for leaving.
    while (!m_tapItem) {
        if (!m_hud->IsOpen()) throw TutorialLeft();
        co_yield Engine::NextFrame();
    }
}

void StarPurchaseStep::TapListener() {
    ReleaseHud();
    m_tapItem = true;
}

void StarPurchaseStep::Abort() {
    if (m_hud) ReleaseHud();
    FTUEStep::Abort();
}

void StarPurchaseStep::ReleaseHud() {
    m_hud->SetPreventClosing(false);
    m_hud->RaiseStarPurchase.remove(TapCallback());
}

// The first action

Engine::Routine FTUE_StepExtension1_1::InitStepSequence(Ref<IFTUEManager> manager) {
    m_manager = manager;
    // A plain return lets the next step run, where TutorialLeft would abort the whole tutorial.
    if (!HoldsStars()) co_return;
    DimmerIn();
    if (m_showLady) {
        co_yield GuideEnters(manager->GhostPositionLeft());
        co_yield GuideSays(0);
        co_yield WaitForTouch();
        Analytics::FTUE(Analytics::EventFTUE::lady_welcome);
        co_yield GuideSays(1);
        co_yield Engine::Seconds(0.5f);
    }
    InitAction();
    // The button takes the tap for the hotspot, so it has to lie where that is.
    PlaceAtHotspot(m_actionButton->object());
    co_yield m_conditionYield;
    Analytics::FTUE(Analytics::EventFTUE::first_hotspot_press);
    ResetOverlayItems();
    co_yield Engine::Seconds(0.5f);
}

Engine::Routine FTUE_StepExtension1_2::InitStepSequence(Ref<IFTUEManager> manager) {
    m_manager = manager;
    if (!HoldsStars()) {
        // FTUE_StepExtension1_1 ends with its dimmer still in, so it is taken away here even
        // without stars.
        DimmerOut();
        co_return;
    }
    if (m_showLady) {
        // FTUE_StepExtension1_1 does not send the guide away, so she is moved across instead of
        // entering again.
        manager->GhostFace()->SetPosition(manager->GhostPositionRight()->position());
        co_yield GuideSays(0);
    }
    ShowFinger(m_finger);
    InitAction();
    co_yield WaitForPurchase();
    Analytics::FTUE(Analytics::EventFTUE::tap_hud_star_tutorial);
    ResetOverlayItems();
    m_finger->setActive(false);
    DimmerOut();
    if (m_showLady) co_yield GuideHides();
}

// The second one

Engine::Routine FTUE_StepExtension2_1::InitStepSequence(Ref<IFTUEManager> manager) {
    m_manager = manager;
    if (!HoldsStars()) throw TutorialLeft(); // it comes with them
    manager->SetOverlay(true, true);
    ShowFinger(m_hotspotFinger);
    PlaceAtHotspot(m_hotspotFinger);
    InitAction();
    co_yield m_conditionYield;
    Analytics::FTUE(Analytics::EventFTUE::second_hotspot_press);
    m_hotspotFinger->setActive(false);
}

Engine::Routine FTUE_StepExtension2_2::InitStepSequence(Ref<IFTUEManager> manager) {
    m_manager = manager;
    manager->SetOverlay(true, true);
    ShowFinger(m_hotspotFinger);
    InitAction();
    co_yield WaitForPurchase();
    Analytics::FTUE(Analytics::EventFTUE::tap_hud_stars_tutorial_no_lady);
    m_hotspotFinger->setActive(false);
    DimmerOut();
    ResetOverlayItems();

    Signals::Register<EndOfProgressSequence, &FTUE_StepExtension2_2::EndOfProgress>(this);
    while (!m_isWatched) co_yield Engine::NextFrame();
}

void FTUE_StepExtension2_2::EndOfProgress() {
    // Saved before anything else, so a stop after this point cannot bring the tutorial back.
    FTUETutorial::MarkAsDone(name());
    Signals::Unregister<EndOfProgressSequence, &FTUE_StepExtension2_2::EndOfProgress>(this);
    Analytics::FTUE(Analytics::EventFTUE::watched_cutscene);
    m_isWatched = true;
}

Engine::Routine FTUE_StepExtension2_3::InitStepSequence(Ref<IFTUEManager> manager) {
    m_manager = manager;
    m_journalButton->Button()->setInteractable(false);
    DimmerIn();
    co_yield GuideEnters(manager->GhostPositionLeft());
    co_yield GuideSays(0);

    InitAction();
    m_progressView = Engine::instantiate(m_chapterProgress, m_journalButton->ChapterProgressionRoot());
    m_progressView->Init(Dunmere::Player::Instance()->StoryManager().GetChapterData(1, 1));
    m_progressView->SetHaloTutorial();
    // The tap is awaited only after this, so the view stands for a second at least.
    co_yield Engine::Seconds(1);
    co_yield m_conditionYield;

    Analytics::FTUE(Analytics::EventFTUE::progress_lady_tutorial);
    GuideHides();
    DimmerOut();
    ResetOverlayItems();
    ReleaseJournal();
}

void FTUE_StepExtension2_3::Abort() {
    FTUEStep::Abort();
    ReleaseJournal();
}

void FTUE_StepExtension2_3::ReleaseJournal() {
    // Runs at the end of the step, and again in Abort if a later step fails. There is no view if
    // the step was aborted before it made one.
    if (m_progressView) Engine::destroy(m_progressView->object());
    m_journalButton->Button()->setInteractable(true);
}

} // namespace Highfold::FTUE
