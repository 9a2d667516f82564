#pragma once

#include "client/online/backend/async_service.h"

#include <cstdint>
#include <functional>

namespace Velcor {

// The device's permission to track the player. Where there is none to ask for, it counts as given.
class TrackingAuthorization : public AsyncService {
public:
    enum class Status : std::int32_t { NotDetermined = 0, Restricted = 1, Denied = 2, Authorized = 3 };

    TrackingAuthorization() : AsyncService("Velcor.TrackingAuthorization") {}

    static bool IsAvailable();
    static Status GetStatus();
    void RequestAuthorization(std::function<void(Status)> completion); // dropped when this is disposed before it runs
};
BOOST_DESCRIBE_ENUM(TrackingAuthorization::Status, NotDetermined, Restricted, Denied, Authorized)

} // namespace Velcor
