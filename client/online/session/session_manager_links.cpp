#include "base/fields.h"
#include "client/data/player.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/spinner_popup.h"
#include "client/online/session/session_manager.h"
#include "client/online/sync/game_server_request_policy.h"

namespace Dunmere {

namespace Log = Engine::Log;
using Velcor::NetworkProvider;

static constexpr float AddNetworkSeconds = 30; // then it is asked for again

struct SessionManager::LinkChange {
    NetworkProvider provider;
    std::optional<Velcor::NetworkCredentials> credentials; // none: the link is to be removed
};

bool SessionManager::IsLinkedWithNetworkProvider(NetworkProvider provider) const {
    if (!m_session && Player::Environment() != BuildInfo::Environment::Offline) {
        Log::error("Trying to check " + std::string(Base::enumName(provider)) +
                   " link before Session has been initialized");
    }
    const auto player = BackendPlayer();
    return player && player->Networks().contains(provider) && !player->Networks().at(provider).empty();
}

bool SessionManager::IsLinkedWithFacebook() const {
    return IsLinkedWithNetworkProvider(NetworkProvider::ProviderFacebook);
}

bool SessionManager::IsLinkedWithApple() const {
    return IsLinkedWithNetworkProvider(NetworkProvider::ProviderSignInWithApple);
}

bool SessionManager::IsLinkedWithGoogle() const { return IsLinkedWithNetworkProvider(NetworkProvider::ProviderGoogle); }

AccountType SessionManager::AccountType() const {
    if (IsLinkedWithFacebook()) return Dunmere::AccountType::Facebook;
    if (IsLinkedWithApple()) return Dunmere::AccountType::Apple;
    return IsLinkedWithGoogle() ? Dunmere::AccountType::Google : Dunmere::AccountType::None;
}

Running SessionManager::AddNetwork(const Velcor::NetworkCredentials& credentials, FlagCallback callback) {
    Log::info("Adding network: " + std::string(Base::enumName(credentials.Provider())));
    return Kesmar::RunCoroutine(object(), CoChangeLink({credentials.Provider(), credentials}, std::move(callback)));
}

void SessionManager::RemoveNetwork(NetworkProvider network, FlagCallback callback) {
    Log::info("Removing network: " + std::string(Base::enumName(network)));
    Kesmar::RunCoroutine(object(), CoChangeLink({network, std::nullopt}, std::move(callback)));
}

// An attempt that has timed out stays open, so answers may come at any time. The first one that is final counts.
Task SessionManager::CoChangeLink(LinkChange change, FlagCallback callback) {
    using ErrorCode = Velcor::Player::ErrorCode;
    struct Progress {
        bool handled = false, hasLostNetwork = false, retry = false;
    };
    const auto progress = std::make_shared<Progress>();
    const bool adds = change.credentials.has_value();
    const auto succeed = [progress, adds, callback] {
        if (std::exchange(progress->handled, true)) return;
        Log::info(adds ? "Added network" : "Removed network");
        if (callback) callback(true);
    };
    const auto giveUp = [this, progress, adds, callback, provider = change.provider](ErrorCode code) {
        if (std::exchange(progress->handled, true)) return;
        Log::error((adds ? "Failed to add network " : "Failed to remove network ") + std::string(Base::enumName(code)));
        if (callback) callback(IsLinkedWithNetworkProvider(provider) == adds);
    };
    const auto fail = [progress, giveUp](ErrorCode code) {
        if (code != ErrorCode::ErrorNetworkFailure) return giveUp(code);
        progress->hasLostNetwork = true;
    };
    const auto isAnswered = [progress] { return progress->handled || progress->hasLostNetwork; };
    const auto choose = [progress](bool retry) { progress->retry = retry; };
    const std::optional<float> timeout = adds ? std::optional(AddNetworkSeconds) : std::nullopt;

    while (!progress->handled) {
        progress->hasLostNetwork = progress->retry = false;
        if (!BackendPlayer()) {
            co_yield nullptr;
            if (!std::exchange(progress->handled, true) && callback) callback(false);
            co_return;
        }
        if (adds) {
            BackendPlayer()->AddNetwork(*change.credentials, succeed, fail);
        } else {
            BackendPlayer()->RemoveNetwork(change.provider, succeed, fail);
        }
        co_yield Co::WaitUntil(isAnswered, timeout);
        if (progress->handled || !progress->hasLostNetwork) continue;

        const Ref<Kesmar::UI::Popup> question = Networking::GameServerRequestPolicy::ShowNetworkErrorPopup(choose);
        co_yield Co::Wait(question);
        if (!progress->retry) giveUp(ErrorCode::ErrorNetworkFailure);
    }
}

void SessionManager::DisconnectAccount(bool shouldRestartSession, FlagCallback callback) {
    for (const NetworkProvider provider : {NetworkProvider::ProviderFacebook, NetworkProvider::ProviderSignInWithApple,
                                           NetworkProvider::ProviderGoogle}) {
        if (IsLinkedWithNetworkProvider(provider)) return Disconnect(provider, shouldRestartSession, callback);
    }
    Log::error("Trying to disconnect non-existing account");
    if (callback) callback(false);
}

void SessionManager::Disconnect(NetworkProvider provider, bool shouldRestartSession, FlagCallback callback) {
    if (IsLinkedWithNetworkProvider(provider)) {
        Kesmar::RunCoroutine(object(), CoDisconnect(provider, shouldRestartSession, std::move(callback)));
    } else if (callback) {
        callback(false);
    }
}

Task SessionManager::CoDisconnect(NetworkProvider provider, bool shouldRestartSession, FlagCallback callback) {
    using Kesmar::UI::PopupHost;
    const auto spinner = PopupHost::Show<SpinnerPopup>(
        {{"message", "Unlinking " + std::string(Base::enumName(provider)) + " from Velcor..."},
         {"overrideSortingLayer", std::string(PopupHost::CriticalLayer)}});
    const Kesmar::Awaited<bool> answer;
    RemoveNetwork(provider, answer);
    while (!answer) co_yield nullptr;

    const bool isRemoved = *answer;
    if (isRemoved) {
        if (spinner) spinner->SetMessage("Logging out of Apple and restarting session...");
        if (provider == NetworkProvider::ProviderSignInWithApple) Player::DisconnectApple();
        if (provider == NetworkProvider::ProviderGoogle) Player::DisconnectGoogle();
        if (provider == NetworkProvider::ProviderFacebook) Player::DisconnectFacebook();
    }
    if (isRemoved && shouldRestartSession) {
        Player::Instance()->RestartSession(AccountAction::Disconnect);
    } else if (spinner) {
        spinner->Close();
    }
    if (callback) callback(isRemoved);
}

} // namespace Dunmere
