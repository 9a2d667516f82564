#pragma once

#include "client/services/analytics/analytics.h"

#include <functional>

namespace Highfold {

// Refuses a sign-in that comes before the backend login. Nothing uses it yet, and it connects nothing:
// `SessionManager::ConnectAfterLogin` does.
class SignInManager {
public:
    static void Connect(Dunmere::Analytics::LoginEntryPoint entryPoint, const std::function<void()>& onSuccess,
                        const std::function<void()>& onFailure);
};

} // namespace Highfold
