#pragma once

#include "base/describe.h"
#include "base/pack/crypto.h"

#include <string>
#include <vector>

namespace Base {

// What is set for this installation, with all secrets: the file "settings.json". None has a default in code.
struct Settings {
    // Where the backend of one environment is, and who the game is to it.
    struct Backend {
        std::string clientId, clientSecret;
        std::string serverUrl, dashboardUrl;
    };

    std::string ENCRYPTION_KEY, ENCRYPTION_IV; // of the saves, in Base64
    Backend development, staging, production;  // the local server knows the game by the pair of the first
    std::vector<std::string> probeAddresses;   // are asked whether there is a network at all

    // Whichever program comes first writes the file, with a random key, vector and development pair. Throws
    // std::runtime_error with path and reason for one that cannot be read, and leaves it as it is.
    static Settings load(const std::string& configFolder);

    Pack::Aes256 saveCipher() const;
};
BOOST_DESCRIBE_STRUCT(Settings::Backend, (), (clientId, clientSecret, serverUrl, dashboardUrl))
BOOST_DESCRIBE_STRUCT(Settings, (), (ENCRYPTION_KEY, ENCRYPTION_IV, development, staging, production, probeAddresses))

} // namespace Base
