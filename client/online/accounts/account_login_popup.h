#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"

namespace Dunmere {

class INetworkProviderManager;

// Offers the networks to sign in with, and is hidden while one is being connected.
// Its content may hold the "entryPoint", and the actions "OnConnect" and "OnCancel".
class AccountLoginInfoPopup : public Kesmar::UI::Popup {
public:
    void SetContent(std::optional<Kesmar::ContentTable> content) override;
    void OnDestroy() override;

    void SignInWithFacebook();
    void SignInWithApple();
    void SignInWithGoogle();
    void OpenPrivacy();
    void Cancel();

private:
    void Authenticate(INetworkProviderManager& manager);
    void SetConnecting(bool isConnecting);

    bool m_isConnecting = false;

    BOOST_DESCRIBE_CLASS(AccountLoginInfoPopup, (Kesmar::UI::Popup),
                         (SignInWithFacebook, SignInWithApple, SignInWithGoogle, OpenPrivacy, Cancel), (), ())
};

// Tells with which network the player is connected now, or that there is none. Its content may name the "accountType".
class AccountLoginPopup : public Kesmar::UI::Popup {
public:
    void SetContent(std::optional<Kesmar::ContentTable> content) override;

private:
    BOOST_DESCRIBE_CLASS(AccountLoginPopup, (Kesmar::UI::Popup), (), (), ())
};

} // namespace Dunmere
