/*
 * Answers requests for the tracking permission from a state that tests can set, and keeps the
 * attribution events and the crash report setting in that same state. A request is counted at
 * once, but its answer goes through `Outside` and comes in a later step.
 */
#include "engine/device/tracking.h"

#include "engine/device/outside.h"
#include "engine/loop/per_run.h"

namespace Engine {

namespace {
struct TrackingState {
    using Status = TrackingPermission::Status;
    bool isAvailable = false;
    Status status = Status::Authorized, answer = Status::Authorized;
    int requests = 0;
    std::vector<std::string> events, postInstallEvents;
    bool asksForAttachments = false;
};
PerRun<TrackingState> tracking;
} // namespace

bool TrackingPermission::isAvailable() { return tracking->isAvailable; }
TrackingPermission::Status TrackingPermission::status() { return tracking->status; }

void TrackingPermission::request(Base::Callback<void(Status)> answered) {
    ++tracking->requests;
    Outside::answerLater([answered] {
        // Only an undetermined status changes, so of two waiting requests the first decides and
        // the second reports the same. After `makeAvailable(NotDetermined, Authorized)`, `status`
        // gives NotDetermined until this runs, then Authorized.
        if (tracking->status == Status::NotDetermined) tracking->status = tracking->answer;
        answered(tracking->status);
    });
}

void TrackingPermission::makeAvailable(Status now, Status answer) {
    tracking->isAvailable = true;
    tracking->status = now;
    tracking->answer = answer;
}

int TrackingPermission::requests() { return tracking->requests; }

// `record` keeps at most 1000 entries: the next one pushes out the oldest.
void Attribution::logEvent(std::string name) { Outside::record(tracking->events, std::move(name)); }
void Attribution::logPostInstallEvent(std::string name) {
    Outside::record(tracking->postInstallEvents, std::move(name));
}
const std::vector<std::string>& Attribution::events() { return tracking->events; }
const std::vector<std::string>& Attribution::postInstallEvents() { return tracking->postInstallEvents; }

void CrashReports::reportUnhandledExceptions(bool asksForAttachments) {
    tracking->asksForAttachments = asksForAttachments;
}
bool CrashReports::asksForAttachments() { return tracking->asksForAttachments; }

} // namespace Engine
