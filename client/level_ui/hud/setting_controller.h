#pragma once

#include "client/common.h"
#include "client/framework/signals/tutorial_events.h"
#include "client/framework/widgets/ui_bar.h"
#include "core/board/config/power_up_config.h"
#include "engine/interface/button.h"
#include "engine/motion/clip_player.h"

namespace Kesmar::UI {
class Popup;
}

// The cog of a level, which folds out the switches for sound and music and the way out. It comes when the banner has
// gone, and folds up again as soon as anything else happens.
class SettingController : public UIBar {
public:
    void start() override;

    void SettingPress(); // folds it out or up
    void ExitPress();
    void Clicked(); // pauses the level
    bool IsOpen() const { return m_speed > 0; }

private:
    void Play();
    void CloseIfOpen();
    void SetBarInteractable(bool value);

    void LevelEnded(bool) { object()->setActive(false); }
    void BannerDisappeared();
    void LevelWillBeCompleted() { SetBarInteractable(false); }
    void OutOfMoves(int) { SetBarInteractable(false); }
    void MovesPurchased();
    void PopupOpened(Ref<Kesmar::UI::Popup>) { CloseIfOpen(); }
    void TogglePowerUp(PowerUpType type);
    void PowerUpTapped(PowerUpType, int, int) { PowerUpUsed(); }
    void PowerUpSwapped(PowerUpType, int, int, int, int) { PowerUpUsed(); }
    void PowerUpUsed();
    void TutorialItemShown(const Dunmere::GameEvents::Tutorial::TutorialItem&) { Block(); }
    void Block();
    void Unblock();

    Ref<Engine::Button> m_settings, m_sfx, m_audio, m_exit; // the two switches do their work themselves
    Ref<Engine::ClipPlayer> m_animation;
    float m_speed = -1; // of the clip: forwards it is open
    PowerUpType m_selected = PowerUpType::None;

    BOOST_DESCRIBE_CLASS(SettingController, (UIBar), (Clicked), (),
                         (m_settings, m_sfx, m_audio, m_exit, m_animation, m_speed))
};
