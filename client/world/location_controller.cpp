/*
 * Makes the requested location current at once, before the callback runs, and returns null.
 */
#include "client/world/location_controller.h"

namespace Highfold {

Running LocationController::MoveToLocation(const std::string& id, bool, Callback callback, bool) {
    m_currentLocationId = id;
    if (callback) callback();
    return nullptr;
}

} // namespace Highfold
