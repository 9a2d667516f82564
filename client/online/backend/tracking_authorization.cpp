/*
 * Passes the device's tracking permission on in this class's own terms, and delivers a requested
 * answer through the service's queue.
 */
#include "client/online/backend/tracking_authorization.h"

#include "engine/device/tracking.h"

namespace Velcor {

bool TrackingAuthorization::IsAvailable() { return Engine::TrackingPermission::isAvailable(); }

TrackingAuthorization::Status TrackingAuthorization::GetStatus() {
    // Converted by number, so the values of both enums have to match.
    return Status(Engine::TrackingPermission::status());
}

void TrackingAuthorization::RequestAuthorization(std::function<void(Status)> completion) {
    Require(completion);
    const auto complete = [this, held = shared_from_this(), completion](Engine::TrackingPermission::Status status) {
        Queue([this, completion, status] {
            // Checked when the queued call runs, so disposal after the answer still drops it.
            if (!IsDisposed()) completion(Status(status));
        });
    };
    IsAvailable() ? Engine::TrackingPermission::request(complete) : complete(Engine::TrackingPermission::status());
}

} // namespace Velcor
