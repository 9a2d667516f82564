/*
 * Decides whether to ask the player for permission to track, shows the device's dialog and reports
 * the outcome. `CoCheckTracking` first calls `ReasonNotToAsk`, whose text is logged if it refuses.
 * Both work on `appTracking` in the player's local data, which holds the number of requests and
 * the last level checked. `Dispose` ends a wait that is still going on.
 */
#include "client/online/accounts/tracking_authorization_handler.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/data/player.h"
#include "client/framework/tasks/awaited.h"
#include "client/online/backend/tracking_authorization.h"
#include "client/services/analytics/analytics.h"

namespace Highfold {

using Velcor::TrackingAuthorization;

// Notes the level, if it gets that far: the player is asked once a level at most.
static std::optional<std::string> ReasonNotToAsk(TrackingAuthorizationHandler::Placement placement) {
    using Base::toText;
    if (!TrackingAuthorization::IsAvailable()) {
        return "TrackingAuthorization API not available for this platform or iOS version";
    }
    const auto player = Dunmere::Player::Instance();
    const auto& parameters = player->MasterConfig()->clientConfig.trackingAuthorizationParameters;
    auto& state = player->LocalData().appTracking;
    if (!parameters) return "parameters not set";
    if (state.allowTracking) return "user has already answered (True)";
    // With a limit of 2, counts of 0 and 1 pass and a count of 2 is refused.
    if (state.requestedTimes >= parameters->maximumRequestTimes) {
        return "user has been asked enough time. Requested count is now " + toText(state.requestedTimes) +
               " when the limit is " + toText(parameters->maximumRequestTimes) + ")";
    }
    // Stands before the level check, so that a call from another placement does not use up the
    // level.
    if (placement != parameters->requestPlacement) {
        return "placements doesn't match " + std::string(Base::enumName(placement)) +
               " != " + std::string(Base::enumName(parameters->requestPlacement));
    }

    const int level = player->CurrentLevelNumber();
    // The level is noted even when the check then refuses. With `afterLevel` 10 after a completed
    // level, level 10 is too early (10 >= 10) but noted; level 11 passes, and a second check at 11
    // stops because the level is the same.
    const int previous = std::exchange(state.lastCheckedLevelNumber, level);
    const bool isTooEarly =
        placement == TrackingAuthorizationHandler::Placement::AfterLevelComplete && parameters->afterLevel >= level;
    if (level == previous || isTooEarly) {
        return "level check: (" + toText(previous) + " > " + toText(level) + " && " + toText(parameters->afterLevel) +
               " > " + toText(level) + ")";
    }

    const auto status = TrackingAuthorization::GetStatus();
    Engine::Log::info("Current tracking status is: " + std::string(Base::enumName(status)));
    // The device shows its dialog only while the status is undetermined, so asking in another
    // state would be pointless.
    if (status == TrackingAuthorization::Status::NotDetermined) return std::nullopt;
    return "user has already given native answer for tracking";
}

// A free function that holds the authorization by shared pointer, so it needs nothing of the
// handler while it waits.
static Task CoCheckTracking(std::shared_ptr<TrackingAuthorization> authorization,
                            TrackingAuthorizationHandler::Placement placement) {
    if (const auto reason = ReasonNotToAsk(placement)) {
        Engine::Log::info("Abort, " + *reason);
        co_return;
    }
    Engine::Log::info("Asking for tracking permission with in game popup");
    // Counted before the dialog opens, so a request whose answer is dropped still counts towards
    // the limit.
    ++Dunmere::Player::Instance()->LocalData().appTracking.requestedTimes;
    Engine::Log::info("Asking for tracking permission with native dialog");
    const Kesmar::Awaited<> isAnswered;
    // The awaited object is copied into the callback, which may run after the coroutine has ended.
    authorization->RequestAuthorization([isAnswered](TrackingAuthorization::Status status) {
        Engine::Log::info("RequestAuthorization status: " + std::string(Base::enumName(status)));
        isAnswered();
    });
    while (!isAnswered && !authorization->IsDisposed()) co_yield nullptr; // a new login drops the answer

    // Asked anew because the wait may have ended by disposal, without an answer. Any status but
    // `Authorized` is then reported as not permitted.
    const auto status = TrackingAuthorization::GetStatus();
    Engine::Log::info("TrackingAuthorization status: " + std::string(Base::enumName(status)));
    Dunmere::Analytics::TrackingPermissionRequest(false, status == TrackingAuthorization::Status::Authorized);
    Dunmere::Player::Instance()->Save();
}

TrackingAuthorizationHandler::TrackingAuthorizationHandler()
    : m_trackingAuthorization(std::make_shared<TrackingAuthorization>()) {}

Task TrackingAuthorizationHandler::TrackingAuthorizationCheck(Placement placement) const {
    return CoCheckTracking(m_trackingAuthorization, placement);
}

void TrackingAuthorizationHandler::ShowTrackingPermissionPopup(bool, const std::function<void(bool)>& responseAction) {
    // Shows nothing and answers false at once, in keeping with `CUSTOM_POPUP_TOGGLE`.
    if (responseAction) responseAction(false);
}

void TrackingAuthorizationHandler::Dispose() { m_trackingAuthorization->Dispose(); }

} // namespace Highfold
