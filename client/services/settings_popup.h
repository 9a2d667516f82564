#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"

// The settings of the game, opened from the world.
// TODO(first version): only sound, music and the way to the credits.
class SettingsPopup : public Kesmar::UI::Popup {
public:
    void Init(Ref<Kesmar::UI::PopupHost> host, Kesmar::ContentTable content) override;
    void OnCreditPress();

private:
    Ref<Engine::Button> m_creditsBtn;

    BOOST_DESCRIBE_CLASS(SettingsPopup, (Kesmar::UI::Popup), (), (), (m_creditsBtn))
};
