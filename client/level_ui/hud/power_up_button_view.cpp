/*
 * Keeps one power-up button in step with stock, lock, tutorial and board. SetPowerUp must come
 * first, as it fills the references that the signal handlers use unchecked. Two switches decide
 * whether a press arrives: the BasicButton's interactable flag for lock, level end and tutorials,
 * and the raycaster for a moving board and forced moves. Clicked then toggles the aim, explains
 * the lock or opens the offer. When the power-up is used on the board, a tap or swap signal comes
 * back, which ends the aim and reads the stock again.
 */
#include "client/level_ui/hud/power_up_button_view.h"

#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/support/scene_object_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/widgets/basic_button.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/level_ui/inventory/item_info_popup.h"
#include "client/level_ui/inventory/power_up_data.h"
#include "client/playback/game_action_handler.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/level_tutorials/ftue_action_target.h"
#include "core/rules/gamelogic.h"

namespace Dunmere {

using Core::GameShared::UIAction;
namespace Ingame = GameEvents::Ingame;

UIAction PowerUpButtonView::ActionOf(PowerUpType type) {
    switch (type) {
    case PowerUpType::Hammer:
        return UIAction::ActivateHammer;
    case PowerUpType::Sledgehammer:
        return UIAction::ActivateSledgehammer;
    case PowerUpType::Glove:
        return UIAction::ActivateGlove;
    default:
        // For such a type the tutorial half of IsForced asks about None both times, once negated,
        // so it cannot be true.
        return UIAction::None;
    }
}

void PowerUpButtonView::SetPowerUp(const PowerUpConfig& config, Ref<GameScene> gameScene) {
    m_gameScene = gameScene;
    m_gameStateManager = gameScene->GameStateManager();
    m_canvas = get<Engine::Canvas>();
    m_raycaster = getInParents<Engine::Raycaster>();
    m_config = config;
    m_data = Data::PowerUpData::Find(config.type);
    // Whether the power-up is free is not known yet; GamelogicInitialized has it looked at again.
    SetInteractable();
    // Takes the full path of putting away, so the scene's dimming and the manager's active
    // power-up start out cleared as well.
    SetSelected(false);
    Listen();

    m_ftueActionTarget = Kesmar::GetOrAddComponent<FTUEActionTarget>(object());
    m_ftueActionTarget->SetAction(ActionOf(config.type));
    m_background->setSprite(m_difficultyContent->GetContentPowerUp());
}

void PowerUpButtonView::Listen() {
    namespace Tutorial = GameEvents::Tutorial;
    using Self = PowerUpButtonView;
    Signals::Register<GameEvents::ConsumableUpdated, &Self::UpdateAmount>(this);
    Signals::Register<Ingame::GamelogicInitialized, &Self::GamelogicInitialized>(this);
    Signals::Register<Ingame::PowerUpSelected, &Self::OtherSelected>(this);
    Signals::Register<Ingame::PowerUpTapActivated, &Self::Tapped>(this);
    Signals::Register<Ingame::PowerUpSwapActivated, &Self::Swapped>(this);
    Signals::Register<Ingame::RunActionsStarted, &Self::UpdateInteractability>(this);
    Signals::Register<Ingame::RunActionsEnded, &Self::RunActionsEnded>(this);
    Signals::Register<Ingame::LevelWillBeCompleted, &Self::DisableButton>(this);
    Signals::Register<Ingame::OutOfMoves, &Self::OutOfMoves>(this);
    Signals::Register<Tutorial::StartTutorial, &Self::DisableButton>(this);
    Signals::Register<Ingame::MovesPurchased, &Self::EnableButton>(this);
    Signals::Register<Tutorial::EndOfTutorial, &Self::EnableButton>(this);
    Signals::Register<Ingame::ObjectivesBannerDisappeared, &Self::EnableButton>(this);
    Signals::Register<Tutorial::TutorialItemShown, &Self::TutorialItemShown>(this);
}

// Stock and lock

void PowerUpButtonView::UpdateAmount() {
    const auto& gamelogic = m_gameStateManager->Gamelogic();
    m_amount = m_config.price.type.empty() ? 0 : InventorySystem::Instance()->GetAmount(m_config.price.type);
    // Before the gamelogic exists nothing counts as free. The level editor needs no free ones,
    // since IsLocked is false there.
    m_isFree = !m_gameStateManager->IsLevelEditor() && gamelogic && gamelogic->FreePowerUps().contains(m_config.type);
    SetTagContent("isFree", m_isFree);
    // With nothing in stock the plus matches what a press does then: Clicked goes to OfferMore.
    const std::string stock = m_amount > 0 ? std::to_string(m_amount) : "+";
    SetTagContent("amount", m_gameStateManager->IsLevelEditor() ? "∞" : stock); // a test play has millions
}

int PowerUpButtonView::UnlockLevel() const {
    return Player::Instance()->MasterConfig()->clientConfig.GetFeatureUnlockLevel(m_config.FeatureId());
}

bool PowerUpButtonView::IsLocked() const {
    // The unlock level itself is already open: with 10, a player at level 9 finds it locked and
    // one at level 10 does not.
    return !m_gameStateManager->IsLevelEditor() && Player::Instance()->CurrentLevelNumber() < UnlockLevel();
}

bool PowerUpButtonView::SetInteractable() {
    const bool isLocked = IsLocked();
    m_freeBanner->setActive(m_showFreeBanner);
    SetTagContent("icon", m_data->Icon());
    SetTagContent("isLocked", isLocked);
    // A press on the lock tells when it opens. A lesson that asks for one must learn that nobody can press it.
    const bool isInLesson = !FTUE::IsAllowedAction(UIAction::None);
    get<BasicButton>()->setInteractable(!isLocked || m_isFree || !isInLesson);
    return isLocked;
}

void PowerUpButtonView::DisableButton() { get<BasicButton>()->setInteractable(false); }

void PowerUpButtonView::UpdateInteractability() {
    // While actions run no touch gets through, not even for a forced button. Once the board rests,
    // a forced move leaves only those open for which IsForced holds.
    m_raycaster->setEnabled(!m_gameScene->GameActionHandler()->IsBusy() &&
                            (!m_gameStateManager->ForcedMove() || IsForced()));
}

// By the level's script or by a tutorial.
bool PowerUpButtonView::IsForced() const {
    if (const auto move = m_gameStateManager->ForcedMove(); move && move->powerUp == m_config.type) return true;
    // As in SetInteractable, a refused None means that a lesson is running. The second half asks
    // whether it wants this very button.
    return !FTUE::IsAllowedAction(UIAction::None) && FTUE::IsAllowedAction(ActionOf(m_config.type));
}

// Presses

void PowerUpButtonView::Clicked() {
    // The scene's lock does not reach these buttons, because a tutorial forces one of them under it.
    if (m_gameScene->IsInputLocked() && !IsForced()) return;
    if (!FTUE::TryAction(m_ftueActionTarget->Action())) return;
    // The lock outweighs the stock, and a free power-up outweighs the lock: locked with 3 in stock
    // only shows the tooltip, locked but free can be aimed.
    if (IsLocked() && !m_isFree) {
        TellWhenItOpens();
    } else if (m_amount > 0 || m_isFree) {
        SetSelected(!m_isSelected);
        AudioWrappers::Core::AudioWrapper::Post("SFX/UI/PreGameBoosterSelect");
    } else if (m_amount == 0) {
        OfferMore();
    }
}

void PowerUpButtonView::SetSelected(bool selected) {
    if (selected) {
        // Fired before anything is set: a button that was aiming answers in OtherSelected with
        // SetSelected(false), which clears the dimming and the active power-up. Fired last, it
        // would wipe out what this button has just set.
        Signals::Fire<Ingame::PowerUpSelected>(m_config.type);
    } else {
        Signals::Fire<Ingame::PowerUpUnselected>(m_config.type);
    }
    m_isSelected = selected;
    SetTagContent("isSelected", selected);
    m_canvas->setOwnSorting(selected);
    m_gameScene->SetPowerUpHighlightDimmingVisible(selected, m_data);
    // The pointer leads to this view's own m_config; null means that nothing is aimed.
    m_gameStateManager->SetActivePowerUp(selected ? &m_config : nullptr);
    // A later UpdateInteractability, at the start or end of the actions, decides anew about the
    // raycaster.
    if (selected && IsForced()) m_raycaster->setEnabled(false); // it cannot be put away
}

void PowerUpButtonView::TellWhenItOpens() {
    // The tooltip is destroyed after 3 seconds; until then further presses do not stack another on
    // top.
    if (m_shownTooltip) return;
    m_shownTooltip = Engine::instantiate(m_lockTooltip, transform());
    m_shownTooltip->getInChildren<Kesmar::UI::LocalizedSdfText>()->SetArgument("number", UnlockLevel());
    Engine::destroy(m_shownTooltip, 3);
}

void PowerUpButtonView::OfferMore() {
    // None differs from the type of an aimed button, so OtherSelected puts that one away before
    // the popup opens.
    Signals::Fire<Ingame::PowerUpSelected>(PowerUpType::None);
    m_gameScene->ShowCoinBar(true);
    const auto popup = Kesmar::UI::PopupHost::Show<ItemInfoPopup>();
    popup->SetConsumable(m_config.price.type, true);
    popup->OnPurchased.push_back(ItemInfoPopup::PurchasedDelegate::of<&PowerUpButtonView::Purchased>(this));
    // Holds the scene and not this view, so closing works without the button, and checks it
    // because the scene may have gone first.
    popup->onClose.push_back([scene = m_gameScene] {
        if (!scene) return;
        scene->ShowCoinBar(false);
        scene->ShowEnergyBar(false);
    });
}

void PowerUpButtonView::Purchased(const SoftIAP&) {
    UpdateAmount();
    Engine::destroy(Engine::instantiate(m_purchaseFx, transform()), 2);
}

// What the level tells

void PowerUpButtonView::GamelogicInitialized(Ref<GameStateManager>) {
    UpdateAmount();
    if (FTUE::CurrentLevelHasTutorial()) {
        // Stays off until a later signal such as EndOfTutorial enables it.
        DisableButton();
    } else {
        EnableButton(); // only now it knows whether it is free, and not every level has a banner
    }
}

void PowerUpButtonView::OtherSelected(PowerUpType type) {
    if (m_isSelected && type != m_config.type) SetSelected(false);
}

void PowerUpButtonView::Used(PowerUpType type) {
    // The signal reaches the buttons of the other types too, and they must keep their state.
    if (type != m_config.type) return;
    SetSelected(false);
    UpdateAmount();
}

void PowerUpButtonView::RunActionsEnded() {
    UpdateAmount(); // one that was used while the board moved has been paid only since
    UpdateInteractability();
}

void PowerUpButtonView::TutorialItemShown(const GameEvents::Tutorial::TutorialItem& item) {
    if (item.forcedAction != ActionOf(m_config.type)) return;
    SetInteractable();
    m_showFreeBanner = true;
}

} // namespace Dunmere
