/*
 * Runs the button of one pre-game booster: its lock, stock, selection, countdown and tooltip.
 * SetBooster has to come first, as it fills in the configuration and the unlock state that the
 * other methods read. After that, inventory signals refresh the amount, and update switches
 * between the normal look and the countdown. A press goes through the tutorial check and then
 * selects, explains or offers a pack, depending on that state.
 */
#include "client/level_ui/inventory/pre_game_booster_view.h"

#include "base/clock.h"
#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/localization/formatting.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/support/scene_object_extensions.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/level_ui/inventory/item_info_popup.h"
#include "client/level_ui/inventory/pre_game_booster_data.h"
#include "client/world/level_tutorials/ftue.h"

#include <algorithm>

namespace Dunmere {

using Core::GameShared::UIAction;
using Kesmar::Managers::InputManager;

// Ids are compared exactly. One that is not listed gives None, which also leaves m_type empty in
// SetBooster, so no consumable is named for its unlimited time.
static UIAction ActionOfBooster(const std::string& id) {
    if (id == "PreGameBoosterRocketBomb") return UIAction::ActivateRocketBomb;
    if (id == "PreGameBoosterLightning") return UIAction::ActivateDisco;
    if (id == "PreGameBoosterDoublePlane") return UIAction::ActivateDoublePlane;
    return UIAction::None;
}

void PreGameBoosterView::SetBooster(Ref<ISceneView> sceneView, const PreGameBoosterConfig& config, bool isFree) {
    const auto data = Data::PreGameBoosterData::Find(config.id);
    const auto player = Player::Instance();
    m_sceneView = sceneView;
    m_config = config;
    m_isFree = isFree;
    m_isTemporary = false;
    m_unlockLevel = player->MasterConfig()->clientConfig.GetFeatureUnlockLevel(config.FeatureId());
    // The unlock level itself is enough: a booster for level 12 is open at level 12. The result is
    // kept until SetBooster is called again.
    m_unlocked = player->CurrentLevelNumber() >= m_unlockLevel;

    const Engine::Colour tint{1, 1, 1, m_unlocked ? 1 : 0.3f};
    m_icon->setSprite(data->Icon());
    m_icon->setColour(tint);
    m_ring->setColour(tint);
    m_lock->setActive(!m_unlocked);
    // IsFree reads m_config and m_isFree, so both are set before this.
    m_paid->setActive(!IsFree());
    ShowSelected();
    ShowAmount();
    Signals::Register<GameEvents::ConsumableUpdated, &PreGameBoosterView::ShowAmount>(this);

    const UIAction action = ActionOfBooster(config.id);
    m_ftueActionTarget = Kesmar::GetOrAddComponent<FTUEActionTarget>(object());
    m_ftueActionTarget->SetAction(action);
    m_type = action != UIAction::None && config.price ? config.price->type : "";
}

void PreGameBoosterView::ShowSelected() {
    m_redBadge->setActive(!m_isSelected);
    m_amountTxt->object()->setActive(!m_isSelected);
    m_checkmark->setActive(m_isSelected);
}

void PreGameBoosterView::ShowAmount() {
    m_amount = m_config.price ? InventorySystem::Instance()->GetAmount(m_config.price->type) : 0;
    // A plus sign in place of zero tells the player that a press offers more.
    m_amountTxt->setText(m_amount > 0 ? std::to_string(m_amount) : "+");
    if (m_infinite) return; // the time that is left stands in its place
    m_selection->setActive(m_unlocked);
    m_timerBox->setActive(false);
}

// Unlimited time

void PreGameBoosterView::update() {
    if (!m_unlocked) return;
    // The objects are switched only when the state changes, not on each update.
    if (Player::IsConsumableInfinite(m_type) != m_infinite) {
        m_infinite = !m_infinite;
        m_selection->setActive(!m_infinite);
        m_timerBox->setActive(m_infinite);
        m_button->setInteractable(!m_infinite);
        // The meta game is brought up to date once the unlimited time has run out.
        if (!m_infinite) Player::Instance()->GetMetaGame()->Update();
    }
    if (m_infinite) ShowTimeLeft();
}

void PreGameBoosterView::ShowTimeLeft() {
    // A time that has just passed would give a negative span, so it is held at zero.
    const auto left = std::max(Player::GetConsumableInfiniteDateTime(m_type) - Base::now(), Base::TimeSpan());
    // The text is built again only when the whole second changes. m_shownSeconds starts at -1,
    // which no span held at zero or above can equal, so the first call writes the text.
    if (left.whole(Base::Second) == m_shownSeconds) return;
    m_shownSeconds = left.whole(Base::Second);
    m_timerTxt->setText(Kesmar::Formatting::FormatCountdownTournamentTimeWithSpace(left));
}

// Presses

void PreGameBoosterView::Clicked() {
    // The tutorial can refuse the press, and then nothing below happens, not even the tooltip of a
    // locked booster.
    if (!FTUE::TryAction(m_ftueActionTarget->Action())) return;
    if (!m_unlocked) {
        ShowTooltip(m_lockTooltip, get<Engine::UiRect>())
            ->getInChildren<Kesmar::UI::LocalizedSdfText>()
            ->SetArgument("number", m_unlockLevel);
        return;
    }
    if (IsFree() && m_isSelected) return; // there is no reason to leave it behind
    if (m_isTemporary) {
        // A reward that is not both free and selected gets an explanation here and keeps its
        // selection as it is.
        ShowTooltip(m_tooltipBlueprint, get<Engine::UiRect>());
    } else if (IsFree() || m_amount > 0) {
        SetSelected(!m_isSelected);
    } else if (m_amount == 0) {
        // Reached only when IsFree is false, so the price that OfferMore reads is there.
        OfferMore();
    }
}

void PreGameBoosterView::SetSelected(bool selected) {
    m_isSelected = selected;
    ShowSelected();
    AudioWrappers::Core::AudioWrapper::Post(selected ? "SFX/UI/PreGameBoosterSelect" : "SFX/UI/PreGameBoosterDeselect");
}

void PreGameBoosterView::OfferMore() {
    const auto popup = Kesmar::UI::PopupHost::Show<ItemInfoPopup>();
    if (!popup) return;
    // The coin bar is shown only once the popup exists, because closing that popup is what hides
    // it again.
    if (m_sceneView) m_sceneView->ShowCoinBar(true);
    // No required balance is given, so the shortfall is zero and the smallest pack with a price is
    // offered.
    popup->SetConsumable(m_config.price->type, true);
    popup->OnPurchased.push_back(ItemInfoPopup::PurchasedDelegate::of<&PreGameBoosterView::Purchased>(this));
    // The callback holds the scene view itself and not this button, so it does not need the button
    // when the popup closes.
    popup->onClose.push_back([sceneView = m_sceneView] {
        if (sceneView) sceneView->ShowCoinBar(false);
    });
}

void PreGameBoosterView::Purchased(const SoftIAP&) {
    ShowAmount();
    Engine::instantiate(m_purchaseFx, transform());
}

// The tooltip

Ref<Engine::SceneObject> PreGameBoosterView::ShowTooltip(Ref<Engine::SceneObject> blueprint,
                                                         Ref<Engine::UiRect> target) {
    // At most one tooltip is open for this view, and its touch handler is registered once.
    DisposeTooltip();
    m_tooltip = Kesmar::SceneObjectPool::New(blueprint);
    m_tooltip->transform()->setParent(m_tooltipContainer);
    m_tooltip->transform()->setLocalScale({1, 1, 1});
    m_tooltip->transform()->setPosition(target->position());
    // The timer runs on the tooltip, which is why DisposeTooltip can stop it there.
    Kesmar::Invoke(m_tooltip, Base::Callback<void()>::of<&PreGameBoosterView::DisposeTooltip>(this), 3);
    InputManager::Instance()->AddTouchHandler(InputManager::TouchHandler::of<&PreGameBoosterView::OnTouchBegin>(this));
    return m_tooltip;
}

void PreGameBoosterView::DisposeTooltip() {
    if (!m_tooltip) return;
    // Without this, the timer of a tooltip that was closed early could still fire and close a
    // later one.
    Kesmar::StopAllCoroutines(m_tooltip);
    // The member is emptied as the object goes back to the pool, so a second call returns at the
    // check above.
    Kesmar::SceneObjectPool::Dispose(std::exchange(m_tooltip, nullptr));
    InputManager::Instance()->RemoveTouchHandler(
        InputManager::TouchHandler::of<&PreGameBoosterView::OnTouchBegin>(this));
}

} // namespace Dunmere
