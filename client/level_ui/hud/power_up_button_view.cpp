#include "client/level_ui/hud/power_up_button_view.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/ingame_events.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/level_ui/inventory/power_up_data.h"

namespace Dunmere {

namespace Ingame = GameEvents::Ingame;

void PowerUpButtonView::SetPowerUp(const PowerUpConfig& config, Ref<GameScene> gameScene) {
    m_config = config;
    m_gameScene = gameScene;
    m_data = Data::PowerUpData::Find(config.type);
    m_background->setSprite(m_difficultyContent->GetContentPowerUp());
    m_icon->setSprite(m_data->Icon());

    using Self = PowerUpButtonView;
    Signals::Register<GameEvents::ConsumableUpdated, &Self::UpdateAmount>(this);
    Signals::Register<Ingame::GamelogicInitialized, &Self::GamelogicInitialized>(this);
    Signals::Register<Ingame::PowerUpSelected, &Self::OtherSelected>(this);
    Signals::Register<Ingame::PowerUpTapActivated, &Self::Tapped>(this);
    Signals::Register<Ingame::PowerUpSwapActivated, &Self::Swapped>(this);
}

void PowerUpButtonView::UpdateAmount() {
    m_amount = InventorySystem::Instance()->GetAmount(m_config.price.type);
    m_amountLabel->setText(std::to_string(m_amount));
}

void PowerUpButtonView::Clicked() {
    if (m_amount <= 0) return;
    SetSelected(!m_isSelected);
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/PreGameBoosterSelect");
}

void PowerUpButtonView::SetSelected(bool selected) {
    if (selected) {
        Signals::Fire<Ingame::PowerUpSelected>(m_config.type);
    } else {
        Signals::Fire<Ingame::PowerUpUnselected>(m_config.type);
    }
    m_isSelected = selected;
    m_canvas->setOwnSorting(selected);
    m_gameScene->SetPowerUpHighlightDimmingVisible(selected, m_data);
    m_gameScene->GameStateManager()->SetActivePowerUp(selected ? &m_config : nullptr);
}

void PowerUpButtonView::OtherSelected(PowerUpType type) {
    if (m_isSelected && type != m_config.type) SetSelected(false);
}

void PowerUpButtonView::Used(PowerUpType type) {
    if (type != m_config.type) return;
    SetSelected(false);
    UpdateAmount();
}

} // namespace Dunmere
