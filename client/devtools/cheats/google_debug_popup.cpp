/*
 * Shows the state of the device's Google sign-in as one block of text and lets a developer start a
 * sign-in by hand. Each step first stores its result in m_status or m_initialized and then calls
 * UpdateInfo, which builds the whole text again. The sign-in test does not depend on
 * m_initialized, which is only shown.
 */
#include "client/devtools/cheats/google_debug_popup.h"

#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/accounts/google_sign_in_manager.h"
#include "engine/device/device.h"
#include "engine/device/sign_in.h"
#include "engine/interface/image.h"

namespace Highfold {

using Engine::SignIn;

void GoogleDebugPopup::UpdateInfo() {
    const auto flag = [](bool value) { return std::string(value ? "True" : "False"); };
    const auto manager = GoogleSignInManager::Instance();
    const std::string &webClientId = manager->WebClientId(), &applicationId = manager->ApplicationId();
    m_info->setText(Engine::device().appId + "\nWebClientId: " + webClientId + "\nApplicationId : " + applicationId +
                    "\nWebClientIdInitialized: " + flag(!webClientId.empty()) +
                    "\nApplicationIdInitialized: " + flag(!applicationId.empty()) +
                    "\nIsAuthenticated: " + flag(SignIn::account(GoogleSignInManager::NetworkName).has_value()) +
                    "\nInitialized: " + flag(m_initialized) + " " + flag(bool(manager)) + "\nStatus: " + m_status);
}

// The device's sign-in needs no setting up.
void GoogleDebugPopup::InitPlayGamesPlatform() {
    Engine::Log::info("[GoogleDebugPopup] Initializing Google Play Platform.");
    m_initialized = true;
    Engine::Log::info("[GoogleDebugPopup] Initialization complete.");
    m_initButton->getInChildren<Engine::Image>()->setColour(m_initDoneColor);
    UpdateInfo();
}

void GoogleDebugPopup::TestSignIn() { Kesmar::RunCoroutine(object(), CoTestSignIn()); }

// Runs as a coroutine so that "In Progress" can be seen while the answer is awaited; each co_yield
// gives control back until the next look at it.
Task GoogleDebugPopup::CoTestSignIn() {
    m_status = "In Progress";
    UpdateInfo();
    const Kesmar::Awaited<SignIn::Answer> answer;
    SignIn::request(GoogleSignInManager::NetworkName, answer);
    while (!answer) co_yield nullptr;
    // The outcome's number is the index, so the names must keep the order of its enumerators, and
    // a new outcome needs a name here.
    static constexpr const char* Names[] = {"Success", "Error", "Canceled"};
    m_status = std::string(Names[int(answer->outcome)]) + " (done)";
    UpdateInfo();
}

} // namespace Highfold
