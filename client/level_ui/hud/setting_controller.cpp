/*
 * Folds a bar of settings out and up with one clip, whose speed also holds the state: positive is
 * open, negative is folded. start() wires the buttons and signals and hides the object, which
 * appears once the banner goes, moves are bought or a block ends. Signals from the level fold the
 * bar up, and a selected power-up also locks the cog until it is used or unselected.
 */
#include "client/level_ui/hud/setting_controller.h"

#include "client/framework/signals/ingame_events.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/widgets/basic_button.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/world/level_tutorials/ftue.h"
#include "core/meta/config/client_configuration.h"

#include <cmath>

void SettingController::start() {
    namespace Ingame = Dunmere::GameEvents::Ingame;
    namespace Tutorial = Dunmere::GameEvents::Tutorial;
    using Self = SettingController;

    // The bar starts folded whatever sign the configured speed has: 1.5 becomes -1.5, and the
    // first press turns it to 1.5, which is open.
    m_speed = -std::abs(m_speed);
    InitBar([this] { SettingPress(); });
    // Earlier listeners go first, because a press that ran SettingPress twice would flip the speed
    // twice and leave the bar as it was.
    m_settings->click.removeAll();
    m_settings->click.add(Base::Callback<void()>::of<&Self::SettingPress>(this));
    m_exit->click.removeAll();
    m_exit->click.add(Base::Callback<void()>::of<&Self::ExitPress>(this));

    Signals::Register<Ingame::LevelEnded, &Self::LevelEnded>(this);
    Signals::Register<Ingame::ObjectivesBannerDisappeared, &Self::BannerDisappeared>(this);
    Signals::Register<Ingame::LevelWillBeCompleted, &Self::LevelWillBeCompleted>(this);
    Signals::Register<Ingame::OutOfMoves, &Self::OutOfMoves>(this);
    Signals::Register<Ingame::MovesPurchased, &Self::MovesPurchased>(this);
    Signals::Register<Ingame::RunActionsStarted, &Self::CloseIfOpen>(this);
    Signals::Register<Ingame::RunActionsEnded, &Self::CloseIfOpen>(this);
    Signals::Register<Kesmar::KesmarEvents::PopupOpened, &Self::PopupOpened>(this);
    Signals::Register<Ingame::PowerUpSelected, &Self::TogglePowerUp>(this);
    Signals::Register<Ingame::PowerUpUnselected, &Self::TogglePowerUp>(this);
    Signals::Register<Ingame::PowerUpTapActivated, &Self::PowerUpTapped>(this);
    Signals::Register<Ingame::PowerUpSwapActivated, &Self::PowerUpSwapped>(this);
    Signals::Register<Tutorial::TutorialItemShown, &Self::TutorialItemShown>(this);
    Signals::Register<Ingame::SlideGridStart, &Self::Block>(this);
    Signals::Register<Tutorial::EndOfTutorial, &Self::Unblock>(this);
    Signals::Register<Ingame::SlideGridEnd, &Self::Unblock>(this);
    object()->setActive(false);
}

void SettingController::SettingPress() {
    m_speed = -m_speed;
    Play();
}

void SettingController::CloseIfOpen() {
    // Without this check a folded bar would jump open and fold again whenever one of these signals
    // came.
    if (!IsOpen()) return;
    m_speed = -1;
    Play();
}

void SettingController::Play() {
    static constexpr std::string_view clip = "Level_Setting";
    m_animation->play(clip); // from its beginning, so the time is set afterwards
    const auto state = m_animation->state(clip);
    state->speed = m_speed;
    // Played forwards the clip starts at 0, played backwards at its end, 1; from 0 a reversed clip
    // would have nothing left to run through.
    state->setNormalisedTime(IsOpen() ? 0 : 1);
}

void SettingController::ExitPress() {
    // When the action is refused, neither the bar nor the level changes.
    if (!Dunmere::FTUE::TryAction(Core::GameShared::UIAction::Pause)) return;
    SettingPress();
    Dunmere::GameScene::Instance()->GameStateManager()->ExitLevel();
}

void SettingController::Clicked() {
    if (!Dunmere::FTUE::TryAction(Core::GameShared::UIAction::Pause)) return;
    Dunmere::GameScene::Instance()->GameStateManager()->Pause();
}

void SettingController::SetBarInteractable(bool value) {
    if (const auto button = get<Dunmere::BasicButton>()) button->setInteractable(value);
}

void SettingController::BannerDisappeared() {
    // With a tutorial the object stays hidden here, and Unblock shows it later.
    if (!Dunmere::FTUE::CurrentLevelHasTutorial()) object()->setActive(true);
}

void SettingController::MovesPurchased() {
    object()->setActive(true);
    SetBarInteractable(true);
}

// When the player changes power-ups, the old one is unselected before this hears of the new one.
void SettingController::TogglePowerUp(PowerUpType type) {
    // While a power-up is held, the next signal ends the hold, whatever type it carries. Changing
    // from one to another gives three calls: the first is held, then released, then the second is
    // held and the cog stays locked.
    if (m_selected != PowerUpType::None) return PowerUpUsed();
    m_selected = type;
    if (type != PowerUpType::None) m_settings->setInteractable(false);
    CloseIfOpen();
}

void SettingController::PowerUpUsed() {
    m_selected = PowerUpType::None;
    m_settings->setInteractable(true);
    CloseIfOpen();
}

void SettingController::Block() {
    m_settings->setInteractable(false);
    CloseIfOpen();
}

void SettingController::Unblock() {
    object()->setActive(true);
    m_settings->setInteractable(true);
}
