/*
 * Passes the framework's questions about the session on to SessionManager, and takes the login
 * state from VelcorLoginSystem. It keeps no token of its own but reads it afresh at each call.
 * OnAwake has to run before OnLogin can fire, since it registers the callback.
 */
#include "client/online/session/velcor_wrapper.h"

#include "base/fields.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/velcor_login_system.h"

namespace Dunmere {

void VelcorWrapper::OnAwake() {
    VelcorLoginSystem::Instance()->DependencyManager().WaitInitialization(
        Base::Callback<void()>::of<&VelcorWrapper::LoggedIn>(this));
}

bool VelcorWrapper::IsLoggedIn() const {
    return VelcorLoginSystem::Instance()->DependencyManager().IsSystemInitialized();
}

VelcorWrapper::Token VelcorWrapper::AccessToken() const {
    std::string text = SessionManager::Instance()->GetAccessToken().Token;
    // Empty text becomes a default Token, which tests as false, so callers need not look at the
    // string.
    return text.empty() ? Token() : Token(std::move(text));
}

bool VelcorWrapper::IsAccessTokenExpired() const {
    // A missing token counts as expired, and IsExpired is then not asked.
    return !AccessToken() || SessionManager::Instance()->GetAccessToken().IsExpired();
}

void VelcorWrapper::GetAccessToken(std::function<void(Token)> callback, bool forceRefresh) {
    SessionManager::Instance()->GetAccessToken(std::move(callback), forceRefresh);
}

std::string VelcorWrapper::AppEnv() const { return SessionManager::Instance()->GetEncodedAppEnvironment(); }

void VelcorWrapper::LoadAssets(const Kesmar::AssetNames& assetsToLoad, Kesmar::AssetDownloadSuccessDelegate onSuccess,
                               Kesmar::AssetDownloadFailureDelegate onFailure,
                               Kesmar::AssetDownloadProgressDelegate onProgress) {
    // The framework's delegate takes the error as text, so the code is turned into its
    // enumerator's name here.
    const auto failed = [onFailure](const Kesmar::AssetNames& requested, const Kesmar::AssetNames& missing,
                                    Velcor::Assets::ErrorCode code, const std::string& message) {
        onFailure(requested, missing, std::string(Base::enumName(code)), message);
    };
    SessionManager::Instance()->LoadAssets(assetsToLoad, std::move(onSuccess), failed, std::move(onProgress));
}

} // namespace Dunmere
