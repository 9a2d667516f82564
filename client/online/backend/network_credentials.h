/*
 * Describes which networks a player can sign in with and carries the proof of it to the backend. A
 * NetworkCredentials object pairs a provider with its text and has no setters. Its constructor is
 * private, so game code gets one from the builder of a network, which knows the form that text
 * must have.
 */
#pragma once

#include "base/describe.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Velcor {

// The values index the table of names in the .cpp file, so a new provider needs its entry there at
// the same position.
enum class NetworkProvider : std::int32_t {
    ProviderFacebook = 0,
    ProviderGameCenter = 1,
    ProviderDummy = 2,
    ProviderKesmarAccount = 3,
    ProviderGoogle = 4,
    ProviderGameserver = 5,
    ProviderSignInWithApple = 6,
    ProviderSteam = 7,
};
BOOST_DESCRIBE_ENUM(NetworkProvider, ProviderFacebook, ProviderGameCenter, ProviderDummy, ProviderKesmarAccount,
                    ProviderGoogle, ProviderGameserver, ProviderSignInWithApple, ProviderSteam)

// The names by which the backend knows the networks. A provider without one throws.
std::string NetworkName(NetworkProvider provider);
// The reverse of NetworkName; gives nullopt for an empty or unknown name instead of throwing.
std::optional<NetworkProvider> ProviderNamed(std::string_view name);

// Shows the backend that the player owns an account of a network. The text is a secret.
class NetworkCredentials {
public:
    NetworkProvider Provider() const { return m_provider; }
    const std::string& Credentials() const { return m_credentials; }
    std::string GetNetworkName() const { return NetworkName(m_provider); }

private:
    friend struct FacebookNetworkCredentialsBuilder;
    friend struct GoogleNetworkCredentialsBuilder;
    friend struct SignInWithAppleNetworkCredentialsBuilder;
    NetworkCredentials(NetworkProvider provider, std::string credentials)
        : m_provider(provider), m_credentials(std::move(credentials)) {}

    NetworkProvider m_provider;
    std::string m_credentials;
};

struct FacebookNetworkCredentialsBuilder {
    static NetworkCredentials Create(const std::string& accessToken);
};

struct GoogleNetworkCredentialsBuilder {
    static NetworkCredentials Create(const std::string& applicationClientId, const std::string& idToken);
};

struct SignInWithAppleNetworkCredentialsBuilder {
    static NetworkCredentials Create(const std::string& identityToken, const std::string& authorizationCode);
};

} // namespace Velcor
