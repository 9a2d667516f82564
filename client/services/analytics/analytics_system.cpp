// The events of the start, of accounts and consents, and of the interface.
#include "client/level_ui/inventory/inventory_system.h"
#include "client/services/analytics/reporting.h"

#include <stdexcept>

namespace Dunmere {
namespace Reporting {

using ErrorType = Analytics::ErrorType;
using GDPREvent = Analytics::GDPREvent;
using LoadingStep = Analytics::LoadingTimeStep;
using LoginEntry = Analytics::LoginEntryPoint;
using LoginResult = NetworkProviderManagerResult;
using Rating = Analytics::AppRatingResponse;

// NameOf throws for an error type without a row, so a new enumerator needs a row here before its
// event can be logged.
static constexpr Name<ErrorType> ERROR_TYPE_NAMES[] = {
    {ErrorType::SessionStartNetworkDisconnected, "session_start_network_disconnected"},
};
static constexpr Name<LoginEntry> LOGIN_ENTRY_POINT_NAMES[] = {
    {LoginEntry::Splash, "splash"},
    {LoginEntry::Settings, "settings"},
};
// These texts are what is sent, and they differ from the enumerators: Error goes out as "failure".
static constexpr Name<LoginResult> LOGIN_RESULT_NAMES[] = {
    {LoginResult::Success, "success"},
    {LoginResult::Error, "failure"},
    {LoginResult::Canceled, "cancelled"},
};
// Here the text is the name of the whole event, not the value of an argument.
static constexpr Name<AccountType> LoginEventNames[] = {
    {AccountType::Facebook, "fb_login"},
    {AccountType::Apple, "apple_login"},
    {AccountType::Google, "google_login"},
};
static constexpr Name<GDPREvent> GDPR_EVENT_NAMES[] = {
    {GDPREvent::TosShown, "tos_dialog_shown"},
    {GDPREvent::TosAccepted, "tos_dialog_accepted"},
    {GDPREvent::TosUrlOpened, "tos_dialog_url_opened"},
};
static constexpr Name<LoadingStep> LOADING_TIME_STEPS[] = {
    {LoadingStep::EngineStart, "engine_start"},      {LoadingStep::PlayerLogin, "gamestart_to_ready"},
    {LoadingStep::SagaLoad, "ready_to_sagamap"},     {LoadingStep::Resume, "resume_to_ready"},
    {LoadingStep::TosAndErasure, "tos_and_erasure"}, {LoadingStep::Assets, "assets"},
};
static constexpr Name<Rating> RatingNames[] = {
    {Rating::Yes, "yes"},
    {Rating::Later, "later"},
};

// Uses FindName instead of NameOf so that the exception can carry the enumerator's name rather
// than its number. The throw ends the work in NetworkProviderLogin, and no event is logged for
// such an account type.
static std::string LoginEventName(AccountType accountType) {
    if (const auto name = FindName(LoginEventNames, accountType)) return std::string(*name);
    throw std::invalid_argument("Unsupported AccountType: " + std::string(Base::enumName(accountType)));
}

} // namespace Reporting

using namespace Reporting;

void Analytics::Error(ErrorType type) {
    Guarded("Failed to log error", [&] {
        // CreatePlayerStateArgs throws before the meta game is there, so the whole call is handed
        // over to be made again, and this one ends. The type is captured by value because the
        // inner lambda can outlive this call, while the outer one may use references: Guarded runs
        // it before returning.
        if (PutOffUntilMetaGame([type] { Error(type); })) return;
        Args args = CreatePlayerStateArgs();
        args.Add("error_type", NameOf(ERROR_TYPE_NAMES, type));
        Log("error", args);
    });
}

void Analytics::NetworkProviderLogin(LoginEntryPoint entryPoint, AccountType accountType,
                                     NetworkProviderManagerResult result) {
    Guarded("Failed to log network provider login", [&] {
        // Put off in the same way as Error, with copies of all three arguments.
        if (PutOffUntilMetaGame([=] { NetworkProviderLogin(entryPoint, accountType, result); })) return;
        Args args = CreatePlayerStateArgs();
        args.Add("screen", NameOf(LOGIN_ENTRY_POINT_NAMES, entryPoint));
        args.Add("result", NameOf(LOGIN_RESULT_NAMES, result));
        Log(LoginEventName(accountType), args);
    });
}

// Starts from empty arguments instead of the player's state, and so needs no putting off.
void Analytics::GDPR(GDPREvent gdprEvent, const Text& locale) {
    Guarded("Failed to log gdpr_api", [&] {
        Args args; // the terms come before the login
        args.Add("gdpr_event", NameOf(GDPR_EVENT_NAMES, gdprEvent));
        args.Add("locale", locale);
        Log("gdpr_api", args);
    });
}

void Analytics::TrackingPermissionRequest(bool ingameResponse, bool nativeResponse) {
    Report("idfa_permission_request", [&](Args& args) {
        // Both answers are sent as 0 or 1. The answer given in the game becomes idfa_response,
        // that of the system dialog idfa_permission.
        args.Add("idfa_response", int(ingameResponse));
        args.Add("idfa_permission", int(nativeResponse));
    });
}

void Analytics::LoadingTime(LoadingTimeStep step, float startTime, float endTime) {
    // Step and times are copied, since the report may run after LoadingTime has returned.
    const auto report = [=] {
        Args args = CreatePlayerStateArgs();
        AddPerformanceInfo(args);
        args.Add("load_step", NameOf(LOADING_TIME_STEPS, step));
        // The times are in seconds: from 1.5 to 3.75 is sent as 2250.
        args.Add("load_time", Milliseconds(startTime, endTime));
        Log("loading_time_to", args);
    };
    // The player's state includes balances that are read from the inventory, so the report waits
    // until that is initialized. Guarded sits inside the callback because one around the wait
    // would not catch what a later run throws.
    InventorySystem::Instance()->DependencyManager().WaitInitialization(
        [report] { Guarded("Failed to log loading_time_to", report); });
}

void Analytics::UiAction(const Text& action, const Text& actionSub1, const Text& actionSub2, const Text& uiElement,
                         const Text& originElement) {
    Report("ui_action", [&](Args& args) {
        args.Add("action", action);
        args.Add("action_sub1", actionSub1);
        args.Add("action_sub2", actionSub2);
        args.Add("ui_element", uiElement);
        args.Add("origin_element", originElement);
    });
}

// Calls with four texts end up here, where the third is the interface element and not a second sub
// action. The event still carries action_sub2, as an empty text.
void Analytics::UiAction(const Text& action, const Text& actionSub1, const Text& uiElement, const Text& originElement) {
    UiAction(action, actionSub1, "", uiElement, originElement);
}

void Analytics::AppRate(AppRatingResponse response, int shownTimes) {
    Guarded("Failed to log app rate", [&] {
        Args args = CreatePlayerStateArgs();
        // Only Yes and Later have rows. Every other response is sent as "never" and does not
        // throw, so a new enumerator would be reported that way until it gets a row.
        args.Add("app_rate_response", FindName(RatingNames, response).value_or("never"));
        args.Add("shown_times", shownTimes);
        Log("app_rate", args);
    });
}

void Analytics::LogAudioSession(const std::map<std::string, std::string>& eventParams) {
    Report("audio_session", [&](Args& args) {
        // The caller's keys become argument names unchanged, so the caller answers for what the
        // backend sees. An empty map adds nothing.
        for (const auto& [key, value] : eventParams) args.Add(key, value);
    });
}

// The empty lambda means that the event has no arguments of its own.
void Analytics::LevelUp() {
    Report("level_up", [](Args&) {});
}

void Analytics::SecretsIntroShown() {
    // The event goes out as endgame_accessed, which differs from the method's name.
    Report("endgame_accessed", [](Args&) {});
}

// One tile of a secret; SecretRevealed reports the secret as a whole. Both use the same keys for
// number and name, so the two events can be joined on them.
void Analytics::SecretTileRevealed(int secretNumber, const std::string& secretName, int tileCount,
                                   std::int64_t requiredTokens) {
    Report("secrets_tile_revealed", [&](Args& args) {
        args.Add("secret", secretNumber);
        args.Add("secret_name", secretName);
        args.Add("tile", tileCount);
        args.Add("tokens_limit", requiredTokens);
    });
}

void Analytics::SecretRevealed(int secretNumber, const std::string& secretName) {
    Report("secret_revealed", [&](Args& args) {
        args.Add("secret", secretNumber);
        args.Add("secret_name", secretName);
    });
}

} // namespace Dunmere
