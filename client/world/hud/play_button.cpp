/*
 * Fills the button with a level number and a difficulty picture, and switches it between its
 * playable and its disabled form. From start on, signals of progress and of quests refresh number
 * and picture together, while popup signals change how the tutorial finger is sorted. A disabled
 * form that is given a text takes clicks of its own, and these open the tooltip; hiding the bar
 * closes it.
 */
#include "client/world/hud/play_button.h"

#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/services/events/single_player_event_popup.h"

void PlayButton::start() {
    Signals::Register<Dunmere::GameEvents::ProgressIncreased, &PlayButton::UpdateValue>(this);
    Signals::Register<Dunmere::GameEvents::QuestsUpdated, &PlayButton::UpdateValue>(this);
    Signals::Register<Kesmar::KesmarEvents::PopupOpened, &PlayButton::PopupOpened>(this);
    Signals::Register<Kesmar::KesmarEvents::PopupClosed, &PlayButton::PopupClosed>(this);
    ShowDisabledTooltip(false);
    UpdateValue();
}

void PlayButton::UpdateValue() {
    SetDifficultyBanner();
    SetLevelNumber();
}

void PlayButton::SetDifficultyBanner() { m_playImage->setSprite(m_diffContent->GetContentPlayButton()); }

void PlayButton::SetLevelNumber() {
    // The button after the end of the content counts from its own stored progress: with 4 stored
    // it shows 5.
    const auto player = Dunmere::Player::Instance();
    m_levelNumber->setText(std::to_string(m_isOfContentButton ? player->LocalData().endOfLevelContentProgress + 1
                                                              : player->CurrentLevelNumber()));
}

void PlayButton::SetPlayButtonForNextLevel() {
    const auto player = Dunmere::Player::Instance();
    const auto& ftue = player->MasterConfig()->clientConfig.ftueConfig;
    // With playButtonLevel at 5, a player on level 4 gets no button and nothing below runs; on
    // level 5 it appears. Without the config there is no such limit.
    if (ftue && player->CurrentLevelNumber() < ftue->playButtonLevel) return object()->setActive(false);
    ShowDisabled(false);
    m_nextText->setActive(true);
    m_numberLvl->setActive(false);
    ShowBar(true, nullptr, true, true);
    m_playButton->click.add(Base::Callback<void()>::of<&PlayButton::Hide>(this));
}

void PlayButton::ShowBar(bool show, Action onComplete, bool force, bool ignoreReset) {
    if (!show) ShowDisabledTooltip(false);
    UIBar::ShowBar(show, std::move(onComplete), force, ignoreReset);
}

void PlayButton::ShowDisabled(bool value, const std::string& localisationText, bool showNext) {
    m_disabledObject->setActive(value);
    m_activeEffect->setActive(!value);
    m_playButton->setInteractable(!value);
    // Enabling, or disabling without a text, ends here and leaves tip, number and pictures as they
    // were.
    if (!value || localisationText.empty()) return;

    m_tipText->setText(localisationText);
    m_tipText->setAlignment(Engine::TextAlignment::Centre);
    if (m_imagesContainer) m_imagesContainer->setActive(false);
    m_nextText->setActive(showNext);
    m_disabledObject->getInChildren<Kesmar::UI::LocalizedSdfText>(Engine::See::All)->object()->setActive(false);
    DisabledButton()->click.add(Base::Callback<void()>::of<&PlayButton::ExplainDisabled>(this));
}

void PlayButton::ShowDisabledTooltip(bool show) {
    if (m_tooltip) m_tooltip->setActive(show);
}

void PlayButton::ShowTooltip(bool show) {
    // Off the screen this does nothing, for false as well as for true.
    if (IsOnScreen()) ShowDisabledTooltip(show);
}

void PlayButton::ShowTutorial(bool show) {
    if (m_tutorialFinger) m_tutorialFinger->setActive(show);
}

void PlayButton::SetTutorialCanvasOnPopup(Ref<Kesmar::UI::Popup> popup, bool active) {
    // Other popups leave the finger's sorting alone.
    if (!Engine::as<Highfold::Events::SinglePlayerEventPopup>(popup)) return;
    if (m_tutorialFinger && m_tutorialFinger->isActive())
        m_tutorialFinger->get<Engine::Canvas>()->setOwnSorting(active);
}
