#include "client/world/hud/play_button.h"

#include "client/data/player.h"
#include "client/framework/signals/game_events.h"

void PlayButton::start() {
    Signals::Register<Dunmere::GameEvents::ProgressIncreased, &PlayButton::UpdateValue>(this);
    Signals::Register<Dunmere::GameEvents::QuestsUpdated, &PlayButton::UpdateValue>(this);
    UpdateValue();
}

void PlayButton::UpdateValue() {
    SetDifficultyBanner();
    SetLevelNumber();
}

void PlayButton::SetDifficultyBanner() { m_playImage->setSprite(m_diffContent->GetContentPlayButton()); }

void PlayButton::SetLevelNumber() {
    const auto player = Dunmere::Player::Instance();
    m_levelNumber->setText(std::to_string(m_isOfContentButton ? player->LocalData.endOfLevelContentProgress + 1
                                                              : player->CurrentLevelNumber()));
}

void PlayButton::SetPlayButtonForNextLevel() {
    const auto player = Dunmere::Player::Instance();
    const auto& ftue = player->MasterConfig()->clientConfig.ftueConfig;
    if (ftue && player->CurrentLevelNumber() < ftue->playButtonLevel) return object()->setActive(false);
    m_nextText->setActive(true);
    m_numberLvl->setActive(false);
    ShowBar(true, nullptr, true, true);
    m_button->click.add(Base::Callback<void()>::of<&PlayButton::Hide>(this));
}

void PlayButton::ShowTutorial(bool show) {
    if (m_tutorialFinger) m_tutorialFinger->setActive(show);
}
