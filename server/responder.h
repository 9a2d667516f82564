#pragma once

#include "core/meta/state/synced_save_data.h"
#include "core/wire/reports.h"
#include "server/exchange.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Server {

struct Options {
    std::string stateFolder;     // has the database
    std::string deliveredFolder; // what games fetch
    std::string dataFolder;      // catalogue, events, mail, consents and pages
    std::string clientId, clientSecret;
    bool allowsCheats = false;
    Log log = [](const std::string&) {};
};

// The game server and the backend in one. It turns a request into an answer, one at a time, and knows no sockets.
// A request is one transaction, on the disk before its answer leaves.
class Responder {
public:
    explicit Responder(Options options); // throws why it cannot start
    ~Responder();

    Answer Respond(const Request& request);

    // For whoever runs the server
    bool ScheduleErasure(const std::string& customer);
    std::optional<Core::GameShared::IMetaGameSyncedSaveData> StateOf(const std::string& player);
    std::vector<Wire::AnalyticsEvent> AnalyticsEvents();

private:
    class Routes;
    const std::unique_ptr<Routes> m_routes;
};

} // namespace Server
