/*
 * Gives the gift that closes the tutorials, in FTUE_HotspotTooltip after an explanation of the
 * chapter's progress. Signal handlers set flags there, and the routines look at them once a frame.
 * Two records steer a new start: ftueComplete in the player's state skips the gift, and
 * RewardPendingKey on the device skips the explanation.
 */
#include "client/world/world_tutorials/reward_steps.h"

#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/signals/world_scene_events.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/services/analytics/analytics.h"
#include "client/services/shop/shop_popup.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/story/journal/journal_button.h"
#include "client/story/journal/journal_popup.h"
#include "client/world/hud/main_hud.h"
#include "client/world/rewards/reward_popup.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/operations/bundle_operations.h"
#include "engine/device/preferences.h"

#include <memory>

namespace Highfold::FTUE {

using Dunmere::Analytics;
using Dunmere::Player;
using Dunmere::GameEvents::EndOfProgressSequence;

static constexpr std::string_view RewardPendingKey = "FTUE_RewardPending";

static bool HasGotGift() { return Player::Instance()->GetMetaGame()->State().FTUEProgress.ftueComplete; }

// It is paid when it has arrived in the bars: who leaves before that is offered it again.
static Engine::Routine GiftSequence() {
    const auto gift = Player::Instance()->MasterConfig()->economyConfig.ftueTutorial;
    // The lambda gets a copy, so the copies must share one state for the loop below to see the
    // call.
    const Kesmar::Awaited<> isCollected;
    Kesmar::UI::PopupHost::Show<RewardPopup>()->Setup(gift.value_or(IMainHUD::Consumables()), [isCollected] {
        isCollected();
        Analytics::FTUE(Analytics::EventFTUE::collect_end_rewards);
    });
    while (!isCollected) co_yield Engine::NextFrame();

    // Applied first and saved right after, so that the saved state holds the operation.
    Player::Instance()->GetMetaGame()->OperationManager().Apply<Core::GameShared::FtueEndOperation>();
    Player::Instance()->Save();
    MainHud::Instance()->UnlockUIBars();
}

// The marks of the tutorials stay on a device, but the gift goes with the account.
Engine::Routine FTUE_StepExtension5_2::InitStepSequence(Ref<IFTUEManager>) {
    if (!HasGotGift()) co_yield GiftSequence();
}

Engine::Routine FTUE_HotspotTooltip::InitStepSequence(Ref<IFTUEManager> manager) {
    if (HasGotGift()) co_return;
    m_manager = manager;
    // The key is set between the explanation and the gift. A player who leaves during the
    // explanation gets it all again; one who leaves at the gift popup comes straight to
    // GiftSequence next time.
    if (!Engine::Preferences::has(RewardPendingKey)) {
        co_yield WaitForAction();
        co_yield ExplainProgress();
        Engine::Preferences::set(RewardPendingKey, 1);
        Engine::Preferences::save();
    }
    co_yield GiftSequence();
    MainHud::Instance()->SetUIBars(true);
    DimmerOut();
    Signals::Unregister<EndOfProgressSequence, &FTUE_HotspotTooltip::EndOfProgress>(this);
}

Engine::Routine FTUE_HotspotTooltip::WaitForAction() {
    // Listens before the half second begins, so an action within it counts.
    Init();
    co_yield Engine::Seconds(0.5f);
    if (!m_actionDone) ShowTooltip(); // after a quick player nothing would take it away
    while (!m_actionDone) co_yield Engine::NextFrame();
    // From here a closing shop or journal must not bring the tooltip back. EndOfProgress stays
    // registered, for the loop below needs it; its signal may also have come already, which the
    // flag remembers.
    RemoveListeners();
    m_journalButton->SetNoClosing();
    while (!m_endOfProgress) co_yield Engine::NextFrame();
}

Engine::Routine FTUE_HotspotTooltip::ExplainProgress() {
    const auto canvas = m_journalButton->get<Engine::Canvas>();
    m_journalButton->ProgressView()->ShowTooltip(true);
    // The button's own sorting is for the explanation alone: it ends after the tap, or in Abort if
    // the step fails before.
    canvas->setOwnSorting(true);
    canvas->setSortingLayer("Popup");
    canvas->setSortingOrder(1000);
    MainHud::Instance()->SetUIBars(false, {m_journalButton});
    DimmerIn();
    InitAction();
    co_yield m_conditionYield;

    m_journalButton->ProgressView()->ShowTooltip(false);
    canvas->setOwnSorting(false);
    m_journalButton->SetEndOfProgress();
    co_yield Engine::Seconds(0.5f);
    DimmerOut();
}

void FTUE_HotspotTooltip::ShowTooltip() {
    m_tooltip->setActive(true);
    PlaceAtHotspot(m_tooltip);
}

void FTUE_HotspotTooltip::Abort() {
    FTUEStep::Abort();
    // RunTutorial aborts even a step that never began, so these lines do not ask how far this one
    // came.
    RemoveListeners();
    m_tooltip->setActive(false);
    m_journalButton->get<Engine::Canvas>()->setOwnSorting(false);
}

void FTUE_HotspotTooltip::destroyed() {
    // No flag is asked here, so a step that failed or never ran sets the mark too.
    if (m_tutorial) m_tutorial->SetTutorialKey();
}

// What it listens to

void FTUE_HotspotTooltip::Init() {
    Signals::Register<Dunmere::GameEvents::WorldScene::OpenHud, &FTUE_HotspotTooltip::OpenHud>(this);
    Signals::Register<Kesmar::KesmarEvents::PopupOpened, &FTUE_HotspotTooltip::PopupOpened>(this);
    Signals::Register<Kesmar::KesmarEvents::PopupClosed, &FTUE_HotspotTooltip::PopupClosed>(this);
    Signals::Register<EndOfProgressSequence, &FTUE_HotspotTooltip::EndOfProgress>(this);
}

void FTUE_HotspotTooltip::RemoveListeners() {
    Signals::Unregister<Dunmere::GameEvents::WorldScene::OpenHud, &FTUE_HotspotTooltip::OpenHud>(this);
    Signals::Unregister<Kesmar::KesmarEvents::PopupOpened, &FTUE_HotspotTooltip::PopupOpened>(this);
    Signals::Unregister<Kesmar::KesmarEvents::PopupClosed, &FTUE_HotspotTooltip::PopupClosed>(this);
}

void FTUE_HotspotTooltip::OpenHud() {
    m_tooltip->setActive(false);
    m_actionDone = true;
}

void FTUE_HotspotTooltip::PopupOpened(Ref<Kesmar::UI::Popup> popup) {
    // Opening the shop hides the tooltip but is no action: m_actionDone stays false, and
    // PopupClosed shows the tooltip again. The start popup ends the waiting for good.
    if (Engine::as<Dunmere::LevelStartPopup>(popup)) m_actionDone = true;
    m_tooltip->setActive(false);
}

void FTUE_HotspotTooltip::PopupClosed(Ref<Kesmar::UI::Popup> popup) {
    if (Engine::as<Shop::ShopPopup>(popup) || Engine::as<JournalPopup>(popup)) ShowTooltip();
}

void FTUE_HotspotTooltip::EndOfProgress() {
    m_endOfProgress = true;
    RemoveListeners();
}

} // namespace Highfold::FTUE
