#pragma once

#include "base/callback.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Engine {

// Pretends to sign the player in with outside networks, each known by the name that the player sees. The device has
// one account with each: a random token that it keeps for good, whose SHA-256 in hexadecimal is the user id. So a
// server can check a token without asking anybody.
class SignIn {
public:
    struct Account {
        std::string userId, token;
    };
    enum class Outcome { Success, Error, Canceled };
    struct Answer {
        Outcome outcome = Outcome::Success;
        Account account{};   // of a success
        std::string error{}; // of an error
    };

    // A dialog asks the player. The answer comes in a later frame.
    static void request(const std::string& network, Base::Callback<void(const Answer&)> answered);
    static std::optional<Account> account(const std::string& network); // from a success until `signOut`
    static void signOut(const std::string& network);

    static Account accountOf(std::string token);

    // For tests. A request that the script does not answer goes to the dialog. A success without a token is one with
    // the device's own account.
    using Script = std::function<std::optional<Answer>(const std::string& network)>;
    static void setScript(Script script);
    static const std::vector<std::string>& requests(); // the networks
};

// Pretends to be what a social network offers beside its sign-in. Nothing leaves the device.
class SocialNetwork {
public:
    static constexpr const char* ApiVersion = "v1.0";

    // `ready` comes in a later frame. `gameShown` is told when a page of the network covers the game, and afterwards.
    static void initialise(Base::Callback<void()> ready, Base::Callback<void(bool)> gameShown);
    static bool isInitialised();

    static void activateApp();
    static void setDataProcessing(std::vector<std::string> options, int country = 0, int state = 0);
    static void logEvent(std::string name);
    // Takes back what the player has allowed the app. The error is empty when that worked.
    static void revokePermissions(Base::Callback<void(const std::string& error)> answered);

    // What it was told, and what a test lets it answer.
    struct Record {
        int activations = 0;
        std::vector<std::string> dataProcessing, events;
        int country = 0, state = 0;
        bool failsToInitialise = false;
        std::string revokeError;
        Base::Callback<void(bool)> gameShown;
    };
    static Record& record();
};

} // namespace Engine
