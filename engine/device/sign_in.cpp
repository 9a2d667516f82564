/*
 * Answers sign-ins from a script, a dialog or, when no dialog can be shown, with an error. All
 * three end in the `give` of `request`, which completes a success, remembers the account and calls
 * back. Tokens lie in an encrypted file, while the signed-in accounts are only in memory. The
 * social network records what it is told and takes its answers from a `Record` that tests can
 * change.
 */
#include "engine/device/sign_in.h"

#include "base/fields.h"
#include "base/pack/crypto.h"
#include "base/pack/settings.h"
#include "engine/content/files.h"
#include "engine/device/dialogs.h"
#include "engine/device/outside.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"

#include <map>

namespace Engine {

namespace {

struct SignInState {
    std::map<std::string, SignIn::Account> signedIn;
    SignIn::Script script;
    std::vector<std::string> requests;
};
PerRun<SignInState> signIn;

struct SocialState : SocialNetwork::Record {
    bool isInitialised = false;
};
PerRun<SocialState> social;

} // namespace

// Whoever has a token can log in as the player, so the file is encrypted like a save.
static SignIn::Account ownAccount(const std::string& network) {
    using Tokens = std::map<std::string, std::string>; // by network
    const std::string path = Folders::data() + "/pretend_accounts";
    const Base::Pack::Aes256 cipher = Base::Settings::load(Folders::config()).saveCipher();
    // Stays empty when the file is missing or damaged. The write below then replaces the whole
    // file, so every other network gets a new token too when it next asks.
    Tokens tokens;
    try {
        if (const auto bytes = Files::read(path)) tokens = Base::fromJson<Tokens>(cipher.decrypt(*bytes));
    } catch (const std::exception&) { // its text could quote the file
        Log::warning(path + " is damaged and begins anew");
    }
    // A network that is not in the map gets an empty token here, which counts as none. A new one
    // is 32 random bytes, written as 64 hexadecimal digits.
    std::string& token = tokens[network];
    if (token.empty()) {
        token = Base::Pack::hex(Base::Pack::randomBytes(32));
        if (!Files::write(path, cipher.encrypt(Base::toJson(tokens)))) Log::warning(path + " cannot be written");
    }
    return SignIn::accountOf(token);
}

// The hash is taken over the token's text, not over the bytes that its digits stand for; a server
// must do the same.
SignIn::Account SignIn::accountOf(std::string token) { return {Base::Pack::hex(Base::Pack::sha256(token)), token}; }

void SignIn::request(const std::string& network, Base::Callback<void(const Answer&)> answered) {
    Outside::record(signIn->requests, network);
    const auto give = [network, answered](Answer answer) {
        if (answer.outcome == Outcome::Success) {
            if (answer.account.token.empty()) answer.account = ownAccount(network);
            // Stored before the callback, so that `account` already finds it there.
            signIn->signedIn[network] = answer.account;
        }
        answered(answer);
    };

    std::optional<Answer> answer = signIn->script ? signIn->script(network) : std::nullopt;
    if (!answer) {
        const Dialog dialog{network, Outside::text("signInText"), Outside::text("signIn"), Outside::text("cancel"),
                            Dialog::Answer::Other};
        const auto pressed = [give](Dialog::Answer button) {
            // A success leaves here without a token, so `give` puts in the device's own account.
            give({button == Dialog::Answer::Confirm ? Outcome::Success : Outcome::Canceled});
        };
        if (Dialogs::show(dialog, pressed)) return;
        answer = Answer{.outcome = Outcome::Error, .error = "The sign-in cannot be shown"};
    }
    Outside::answerLater([give, answer] { give(*answer); });
}

std::optional<SignIn::Account> SignIn::account(const std::string& network) {
    const auto found = signIn->signedIn.find(network);
    return found == signIn->signedIn.end() ? std::nullopt : std::optional(found->second);
}

// The token file is untouched, so the next sign-in with the device's own account has the same user
// id.
void SignIn::signOut(const std::string& network) { signIn->signedIn.erase(network); }

void SignIn::setScript(Script script) { signIn->script = std::move(script); }
const std::vector<std::string>& SignIn::requests() { return signIn->requests; }

void SocialNetwork::initialise(Base::Callback<void()> ready, Base::Callback<void(bool)> gameShown) {
    social->gameShown = std::move(gameShown);
    Outside::answerLater([ready] {
        // The flag is read when the answer is given, so a test may still set it after the call.
        // `ready` also follows a failure: callers have to ask `isInitialised`.
        social->isInitialised = !social->failsToInitialise;
        ready();
    });
}

bool SocialNetwork::isInitialised() { return social->isInitialised; }

void SocialNetwork::activateApp() { ++social->activations; }

void SocialNetwork::setDataProcessing(std::vector<std::string> options, int country, int state) {
    social->dataProcessing = std::move(options);
    social->country = country;
    social->state = state;
}

void SocialNetwork::logEvent(std::string name) { Outside::record(social->events, std::move(name)); }

void SocialNetwork::revokePermissions(Base::Callback<void(const std::string& error)> answered) {
    // The error, too, is the one that stands in the record when the answer is given.
    Outside::answerLater([answered] { answered(social->revokeError); });
}

SocialNetwork::Record& SocialNetwork::record() { return *social; }

} // namespace Engine
