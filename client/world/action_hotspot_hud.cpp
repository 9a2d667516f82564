/*
 * Runs the card that offers a cutscene action at a hotspot. OpenHotspot builds the card, Purchase
 * plays the star animations and then starts the action, and Hide or Close dismisses it without
 * buying. m_owner is the hotspot whose card is open, and m_isBuying blocks taps and new cards
 * until the purchase is handed over. Both ways out end in ClosingSequence, which plays the closing
 * clip, destroys the card, runs the callback it was given and switches the layer off.
 */
#include "client/world/action_hotspot_hud.h"

#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/signals/world_scene_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_action_hotspot_view.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/world/hud/meta_hud.h"
#include "client/world/hud/play_button.h"
#include "client/world/world_scene.h"
#include "engine/input/event_system.h"
#include "engine/interface/canvas.h"
#include "engine/motion/clip_player.h"

#include <memory>
#include <utility>

namespace Highfold {

namespace WorldEvents = Dunmere::GameEvents::WorldScene;

// A tap hits a graphic or a collider somewhere inside the thing that is meant.
template<class T> static Ref<T> FirstHit(const std::vector<Ref<Engine::SceneObject>>& hits) {
    for (const auto& hit : hits) {
        if (const auto found = hit->getInParents<T>()) return found;
    }
    return nullptr;
}

void ActionHotspotHUD::OnAwake() {
    UIView::OnAwake();
    m_canvas = getInParents<Engine::Canvas>();
}

bool ActionHotspotHUD::GetHotspotScreenPosition(Ref<CutsceneActionHotspot> owner, Vector2& point) const {
    // Two cameras take part: the cutscene's turns the world position into a screen position, and
    // the canvas's turns that into this view's own coordinates. If the second step fails, the
    // point is left as it was.
    const Vector2 onScreen(
        CutsceneController::Instance()->CutsceneCamera()->worldToScreen(owner->transform()->position()));
    const auto local = get<Engine::UiRect>()->fromScreen(onScreen, m_canvas->touchCamera());
    if (local) point = *local;
    return local.has_value();
}

// Opening

void ActionHotspotHUD::OpenHotspot(Ref<CutsceneActionData> actionData, Ref<CutsceneActionHotspot> owner,
                                   Ref<CutsceneController> controller) {
    if (m_owner || m_isBuying) return;
    Engine::stopRoutines(this); // a card that is still closing would take the new one with it
    // The routine just stopped would have lowered this in its callback, so it is done here
    // instead.
    m_preventHudAction = false;

    Signals::Fire<WorldEvents::OpenHud>();
    m_owner = owner;
    m_metaHud->SetUIBars(false, {m_metaHud->Stars()});
    object()->setActive(true);
    owner->IconTag()->StopAnimation(true);

    // A stopped closing may have left its card behind. This also drops the back button handler, so
    // it has to come before the new one is added.
    DestroyPanel();
    m_hotspotView = Engine::instantiate(m_hotspotViewBlueprint, transform());
    ListenToBackButton(true);
    m_hotspotView->Init(actionData, [this, actionData, controller] { Purchase(actionData, controller); });
}

void ActionHotspotHUD::ListenToBackButton(bool listens) {
    using Kesmar::Managers::InputManager;
    const auto handler = InputManager::BackButtonHandler::of<&ActionHotspotHUD::OnBackButtonPressed>(this);
    // An earlier registration is taken back first, so repeated calls with true still leave just
    // one handler.
    if (std::exchange(m_listensToBackButton, listens)) InputManager::Instance()->RemoveBackButtonHandler(handler);
    if (listens) InputManager::Instance()->AddBackButtonHandler(handler);
}

// Buying

void ActionHotspotHUD::Purchase(Ref<CutsceneActionData> action, Ref<CutsceneController> controller) {
    if (!IsOpen()) return;
    const auto player = Dunmere::Player::Instance();
    const ConsumableBalance& cost = action->Cost();
    // If the player cannot pay, the card stays open and the play button appears.
    if (!player->GetMetaGame()->CanPay(cost)) return m_metaHud->SetPlayButtonVisible(true); // levels bring stars

    // From here until handOver runs, the back button, taps on the layer and the purchase button
    // are all out of action.
    ListenToBackButton(false);
    m_isBuying = true;
    m_hotspotView->SetPurchaseButtonActive(false);
    // Runs as the callback of ClosingSequence, when the card is already destroyed. It takes the id
    // by value and so does not need the action any more.
    const auto handOver = [this, controller, id = action->Id()] {
        // They are there for some frames more, until the action plays.
        for (const auto& hotspot : controller->VisibleHotspots()) hotspot->Inactive = true;
        // The layer's state is freed before PlayCutsceneAction, so the layer no longer counts as
        // buying when the action starts.
        m_owner = nullptr;
        m_preventClosing = m_isBuying = false;
        controller->PlayCutsceneAction(id);
        MetaHUD::SetBlockQuit(false);
    };
    // A free action has no stars to fly or log, so it goes straight to the animation on the card.
    if (cost.amount <= 0) {
        Engine::start(this, StarUsageSequence(handOver));
    } else {
        RaiseStarPurchase.fire();
        m_metaHud->Stars()->BounceBar();
        MetaHUD::SetBlockQuit(true);
        m_owner->IconTag()->Disable();
        Engine::start(this, FlyingStarsSequence(cost.amount, handOver));
        Dunmere::InventorySystem::Instance()->LogItemUse(cost, *player->GetConsumptionSummary(cost.type, cost.amount),
                                                         Dunmere::Analytics::CurrencyUseTarget::Stars);
    }
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/StarUse");
}

Engine::Routine ActionHotspotHUD::FlyingStarsSequence(std::int64_t amount, Action onComplete) {
    const auto stars = m_metaHud->Stars();
    // Shared with the landing callbacks, which may still run after this routine was stopped.
    const auto inFlight = std::make_shared<int>(0);
    for (std::int64_t i = 0; i < amount; ++i) {
        // The wait comes only between stars: an amount of 3 starts them at about 0, 0.25 and 0.5
        // seconds.
        if (i > 0) co_yield Engine::Seconds(0.25f);
        ++*inFlight;
        // Started beside this routine and not awaited, so the next star can leave while the last
        // is still flying. The loop below waits until all have landed.
        Kesmar::RunCoroutine(object(),
                             stars->CoSpawnFlyingStars(m_hotspotView->TweenTarget(), [inFlight] { --*inFlight; }));
    }
    while (*inFlight > 0) co_yield Engine::NextFrame();
    stars->ShowBar(false);
    const Engine::Routine usage = StarUsageSequence(onComplete);
    co_yield usage;
}

Engine::Routine ActionHotspotHUD::StarUsageSequence(Action onComplete) {
    co_yield m_hotspotView->ShineStarDecountSequence();
    const Engine::Routine closing = ClosingSequence(onComplete);
    co_yield closing;
}

// Closing

bool ActionHotspotHUD::OnBackButtonPressed() {
    Hide();
    return true;
}

void ActionHotspotHUD::pointerClick(const Engine::PointerEvent& event) {
    if (m_isBuying) return;
    // The layer itself receives the tap, so what lies at that position is looked up here.
    const auto hits = Engine::EventSystem::cast(event.position);
    if (FirstHit<PlayButton>(hits)) return PlayThroughLayer();

    // A tap on another hotspot only closes this card; the next one reaches it.
    if (FirstHit<CutsceneActionHotspot>(hits) != m_owner && !FirstHit<CutsceneActionHotspotView>(hits)) Hide();
}

void ActionHotspotHUD::PlayThroughLayer() {
    if (Dunmere::Player::Instance()->GetMetaGame()->GameState() == GameState::EndGame) {
        return m_metaHud->SetShowPlayMoreEoC(true);
    }
    const auto popup = Dunmere::WorldScene::Instance()->PlayNextLevel();
    // The start popup brings the bars back when it closes. The one for a player without energy does not.
    if (!Engine::as<Dunmere::LevelStartPopup>(popup)) m_metaHud->SetUIBars(true, {});
    // If a close is already under way, another would fire CloseHud a second time.
    if (!m_preventHudAction) Close();
}

void ActionHotspotHUD::Hide() {
    if (m_preventClosing || !IsOpen()) return;
    // The difference from Close, which leaves the bars alone so that PlayThroughLayer can decide
    // about them.
    m_metaHud->SetUIBars(true, {});
    Close();
}

void ActionHotspotHUD::Close() {
    // Raised before ResetHud, because the closing routine started there lowers it when it ends.
    m_preventHudAction = true;
    ResetHud();
    m_metaHud->SetShowOutOfStarsToolTip(false);
    Signals::Fire<WorldEvents::CloseHud>();
}

void ActionHotspotHUD::ResetHud() {
    m_preventClosing = false;
    if (!IsOpen()) return;
    // Clears m_owner at once, not after the animation, so that another hotspot can open while this
    // card is still closing.
    ReopenOwner();
    Engine::start(this, ClosingSequence([this] { m_preventHudAction = false; }));
}

void ActionHotspotHUD::ReopenOwner() {
    // Needs an owner to be set. The owner is restarted on its own because it may not be among the
    // visible hotspots.
    std::exchange(m_owner, nullptr)->IconTag()->RestartAnimation();
    for (const auto& hotspot : CutsceneController::Instance()->VisibleHotspots())
        hotspot->IconTag()->RestartAnimation();
}

// Its last step ends all routines of the layer, also the one that waits for this one.
Engine::Routine ActionHotspotHUD::ClosingSequence(Action onComplete) {
    const auto animation = m_hotspotView->get<Engine::ClipPlayer>();
    animation->play("HotspotTab_Close");
    while (animation->isPlaying()) co_yield Engine::NextFrame();
    DestroyPanel();
    // Has to come before the object is switched off, since nothing after that step is certain to
    // run.
    onComplete();
    object()->setActive(false);
}

void ActionHotspotHUD::DestroyPanel() {
    if (!m_hotspotView) return;
    DestroyObject(m_hotspotView);
    // After a purchase the handler is already gone, and this call then changes nothing.
    ListenToBackButton(false);
}

} // namespace Highfold
