/*
 * Maps networks to the names the backend uses and back, and packs what a network's sign-in gave
 * into one text. The table of names serves both directions. Facebook's token is passed on as it
 * is, while Google and Apple need several values, which ObjectOfTexts joins into a JSON object.
 */
#include "client/online/backend/network_credentials.h"

#include "base/json.h"
#include "engine/device/device.h"

#include <algorithm>
#include <array>
#include <stdexcept>

namespace Velcor {

// Indexed by the value of NetworkProvider, so the order must follow the enum: "google" at 4 is
// ProviderGoogle. The empty entry at 5 marks ProviderGameserver as having no name.
constexpr std::array<std::string_view, 8> NetworkNames = {"facebook", "gamecenter", "dummy",           "kesmaraccount",
                                                          "google",   "",           "signinwithapple", "steam"};

std::string NetworkName(NetworkProvider provider) {
    // A negative value becomes a huge index in the cast, so one comparison covers both ends.
    const auto index = std::size_t(provider);
    if (index >= NetworkNames.size() || NetworkNames[index].empty()) throw std::invalid_argument("Invalid network");
    return std::string(NetworkNames[index]);
}

std::optional<NetworkProvider> ProviderNamed(std::string_view name) {
    const auto found = std::find(NetworkNames.begin(), NetworkNames.end(), name);
    // An empty name would match the entry at 5, so it is turned away here.
    if (name.empty() || found == NetworkNames.end()) return std::nullopt;
    return NetworkProvider(found - NetworkNames.begin());
}

static std::string ObjectOfTexts(std::initializer_list<std::pair<std::string_view, std::string_view>> members) {
    std::string text;
    Base::JsonWriter json(text);
    json.beginObject();
    for (const auto& [name, value] : members) {
        json.key(name);
        json.text(value);
    }
    json.endObject();
    return text;
}

NetworkCredentials FacebookNetworkCredentialsBuilder::Create(const std::string& accessToken) {
    return {NetworkProvider::ProviderFacebook, accessToken};
}

NetworkCredentials GoogleNetworkCredentialsBuilder::Create(const std::string& applicationClientId,
                                                           const std::string& idToken) {
    return {NetworkProvider::ProviderGoogle,
            ObjectOfTexts({{"applicationClientId", applicationClientId}, {"accessToken", idToken}})};
}

NetworkCredentials SignInWithAppleNetworkCredentialsBuilder::Create(const std::string& identityToken,
                                                                    const std::string& authorizationCode) {
    return {NetworkProvider::ProviderSignInWithApple, ObjectOfTexts({{"identityToken", identityToken},
                                                                     {"authorizationCode", authorizationCode},
                                                                     {"bundleId", Engine::device().appId}})};
}

} // namespace Velcor
