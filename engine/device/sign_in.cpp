#include "engine/device/sign_in.h"

#include "base/describe.h"
#include "base/pack/crypto.h"
#include "engine/device/dialogs.h"
#include "engine/device/outside.h"
#include "engine/loop/per_run.h"

#include <map>

namespace Engine {

namespace {

struct Keyring {
    std::map<std::string, std::string> tokens; // by network
};
BOOST_DESCRIBE_STRUCT(Keyring, (), (tokens))

struct SignInState {
    KeptByDevice<Keyring> keyring{"pretend_accounts.json"};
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

static SignIn::Account ownAccount(const std::string& network) {
    std::string& token = signIn->keyring.tokens[network];
    if (token.empty()) {
        token = Base::Pack::hex(Base::Pack::randomBytes(32));
        signIn->keyring.save();
    }
    return SignIn::accountOf(token);
}

SignIn::Account SignIn::accountOf(std::string token) { return {Base::Pack::hex(Base::Pack::sha256(token)), token}; }

void SignIn::request(const std::string& network, Base::Callback<void(const Answer&)> answered) {
    Outside::record(signIn->requests, network);
    const auto give = [network, answered](Answer answer) {
        if (answer.outcome == Outcome::Success) {
            if (answer.account.token.empty()) answer.account = ownAccount(network);
            signIn->signedIn[network] = answer.account;
        }
        answered(answer);
    };

    std::optional<Answer> answer = signIn->script ? signIn->script(network) : std::nullopt;
    if (!answer) {
        const Dialog dialog{network, Outside::text("signInText"), Outside::text("signIn"), Outside::text("cancel")};
        const auto pressed = [give](Dialog::Answer button) {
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

void SignIn::signOut(const std::string& network) { signIn->signedIn.erase(network); }

void SignIn::setScript(Script script) { signIn->script = std::move(script); }
const std::vector<std::string>& SignIn::requests() { return signIn->requests; }

void SocialNetwork::initialise(Base::Callback<void()> ready, Base::Callback<void(bool)> gameShown) {
    social->gameShown = std::move(gameShown);
    Outside::answerLater([ready] {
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
    Outside::answerLater([answered] { answered(social->revokeError); });
}

SocialNetwork::Record& SocialNetwork::record() { return *social; }

} // namespace Engine
