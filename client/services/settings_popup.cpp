/*
 * Finishes the settings popup by running the base initialisation and then wiring the credits
 * button, whose press shows the credits popup.
 */
#include "client/services/settings_popup.h"

#include "client/framework/views/popup_host.h"
#include "client/world/hud/credits_popup.h"

void SettingsPopup::Init(Ref<Kesmar::UI::PopupHost> host, Kesmar::ContentTable content) {
    Popup::Init(host, std::move(content));
    m_creditsBtn->click.add(Base::Callback<void()>::of<&SettingsPopup::OnCreditPress>(this));
}

void SettingsPopup::OnCreditPress() { Kesmar::UI::PopupHost::Show<CreditsPopup>(); }
