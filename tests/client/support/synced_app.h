#pragma once

#include "client/online/sync/client_operation_manager.h"
#include "client/support/career_app.h"
#include "client/support/test_server.h"

#include <optional>

namespace Dunmere {

// A game in the world that talks to the test's server. If that answers, nothing is left to send.
class SyncedApp : public CareerApp {
public:
    using RequestType = ClientOperationManager::RequestType;

    explicit SyncedApp(TestServer& server, GameOptions options = {});

    void until(const Running& task);
    std::optional<ServerRequestStatus> flush(RequestType type = RequestType::Optional); // none: it has not reported
    static void winAtOnce(); // the next level, without playing it

    // Fails when something is queued, when the two states differ, or when the server could not apply an operation.
    void expectInSync() { expectInSyncWith(m_server); }
    static void expectInSyncWith(TestServer& server);

private:
    TestServer& m_server;
};

} // namespace Dunmere
