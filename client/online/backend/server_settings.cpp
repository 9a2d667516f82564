/*
 * Finds the addresses and client identity for an environment and refuses to return an incomplete
 * set. Of picks the block from the game's settings, puts in the local server's address for Local,
 * then checks each text. UseLocalServer stores that address for the run, so it has to come before
 * Of is asked.
 */
#include "client/online/backend/server_settings.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/data/saves/game_settings.h"
#include "engine/content/files.h"
#include "engine/device/network.h"
#include "engine/loop/per_run.h"

#include <optional>
#include <stdexcept>

namespace Dunmere {

constexpr const char* UsualLocalServer = "http://127.0.0.1:9000";
static Engine::PerRun<std::optional<std::string>> s_localServer;

void ServerSettings::UseLocalServer(const std::string& address) {
    *s_localServer = address.substr(0, address.find_last_not_of('/') + 1);
    BuildInfo::UseLocalEnvironment();
    Engine::Folders::setEnvironment("Local");
    Engine::Network::setServerAddress(address);
}

Base::Settings::Backend ServerSettings::Of(BuildInfo::Environment environment) {
    using enum BuildInfo::Environment;
    const std::string name(Base::enumName(environment));
    // Relies on the order of the enum: what lies outside Local to Production, Offline among it,
    // has no servers.
    if (environment < Local || environment > Production) throw std::runtime_error("Invalid environment: " + name);

    const Base::Settings& settings = GameSettings();
    Base::Settings::Backend backend = environment == Production ? settings.production
                                      : environment == Staging  ? settings.staging
                                                                : settings.development;
    // Local starts from the development block and keeps its clientId and clientSecret; only the
    // two addresses are replaced.
    if (environment == Local) backend.serverUrl = backend.dashboardUrl = s_localServer->value_or(UsualLocalServer);
    for (const auto& [member, value] : {std::pair{"serverUrl", backend.serverUrl},
                                        {"dashboardUrl", backend.dashboardUrl},
                                        {"clientId", backend.clientId},
                                        {"clientSecret", backend.clientSecret}}) {
        if (!value.empty()) continue;
        throw std::runtime_error("The settings in " + Engine::Folders::config() + " lack " + Base::lower(name) + "." +
                                 member);
    }
    return backend;
}

} // namespace Dunmere
