/*
 * Logs an error and calls `onFailure`, if given, while the login system is not initialized; after
 * that it returns without calling either callback.
 */
#include "client/online/accounts/sign_in_manager.h"

#include "client/online/startup/velcor_login_system.h"

namespace Highfold {

void SignInManager::Connect(Dunmere::Analytics::LoginEntryPoint, const std::function<void()>&,
                            const std::function<void()>& onFailure) {
    if (Dunmere::VelcorLoginSystem::Instance()->DependencyManager().IsSystemInitialized()) return;
    Engine::Log::error("Trying to sign in with Facebook but session is not initialized yet");
    if (onFailure) onFailure();
}

} // namespace Highfold
