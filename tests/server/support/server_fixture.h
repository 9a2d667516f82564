/*
 * Drives a Server::Responder by direct calls to Respond. Request makes the signed message with the
 * player's token, Get and Post hand it over, and Ask also expects status 200 and parses the body.
 * The server, its options, the grant, the time and the log text are members that a test and these
 * methods share.
 */
#pragma once

#include "base/clock.h"
#include "base/fields.h"
#include "base/pack/crypto.h"
#include "core/meta/operations/meta_game_operation.h"
#include "core/wire/accounts.h"
#include "core/wire/game_server.h"
#include "server/responder.h"
#include "support/test_folder.h"

#include <gtest/gtest.h>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// A server in a folder of its own, on a clock of the test, and a player who has registered with it.
class ServerFixture : public testing::Test {
protected:
    using Operations = std::vector<std::shared_ptr<Core::GameShared::MetaGameOperation>>;
    using Synced = Dunmere::Network::Data::LoginResponse;
    static constexpr const char* Origin = "http://127.0.0.1:9000";

    ServerFixture();
    ~ServerFixture() override;

    void Restart();
    Core::Wire::SessionGrant Register() { return Ask(Core::Wire::Register{options.clientId}); }
    void Pass(Base::TimeSpan time); // and the player gets a new token

    // Signed, and with the token of `player`.
    Server::Request Request(const std::string& method, const std::string& target, const std::string& body = {}) const;
    Server::Answer Get(const std::string& target) { return server->Respond(Request("GET", target)); }
    // The target comes from the type: Asked needs a Path, and for Ask also an Answer type to parse
    // into.
    template<class Asked> Server::Answer Post(const Asked& asked) {
        return server->Respond(Request("POST", Asked::Path, Base::toJson(asked)));
    }
    // EXPECT does not return, so after another status the body is still parsed.
    template<class Asked> typename Asked::Answer Ask(const Asked& asked) {
        const Server::Answer answer = Post(asked);
        EXPECT_EQ(answer.status, 200) << answer.body;
        return Base::fromJson<typename Asked::Answer>(answer.body);
    }

    // The id is set after construction and counts up through the whole test: 0, then 1, then 2.
    template<class Operation, class... Arguments> std::shared_ptr<Operation> Make(Arguments... arguments) {
        auto operation = std::make_shared<Operation>(arguments...);
        operation->id = nextId++;
        return operation;
    }
    Synced SyncText(const std::string& body, const char* path = Core::Wire::GameServerPath::Apply);
    Synced Sync(Operations operations = {}, const char* path = Core::Wire::GameServerPath::Apply);
    Synced ReachLevel(int level);
    bool HasLogged(const std::string& text) const { return logged.find(text) != logged.npos; }

    // Declared before `folder`, which refers to its path, and before `server`, which is therefore
    // destroyed before the folder is removed.
    const TestFolder temporary;
    const std::string& folder = temporary.path();
    // TestApp's clock counts from this same instant.
    Base::Date now = Base::Date::of(2024, 3, 5, 10).asUtc();
    Server::Options options;
    std::optional<Server::Responder> server;
    Core::Wire::SessionGrant player;
    std::string logged;
    int nextId = 0;

private:
    const Base::Clock m_clockBefore;
};
