/*
 * Takes a player's account through registering, tokens, linked networks and erasure by sending
 * messages to the server. Post gives the raw answer, whose status or, through ReasonOf, whose
 * reason tells why something was refused; Ask gives the decoded one. The tests move the clock
 * themselves through now and Pass, so that hours and weeks go by at once, and player holds the
 * grant with which they speak.
 */
#include "base/disk.h"
#include "core/wire/privacy.h"
#include "server/support/server_fixture.h"

namespace {

using namespace Core::Wire;

class ServerAccounts : public ServerFixture {
protected:
    static Refusal::Reason ReasonOf(const Server::Answer& answer) {
        return Base::fromJson<Refusal>(answer.body).reason;
    }
};

TEST_F(ServerAccounts, OnlyTheGameMayRegisterOrLogIn) {
    for (const char* path : {Register::Path, LogIn::Path}) {
        Server::Request request = Request("POST", path, R"({"clientId":"game"})");
        // The space leaves the JSON valid but no longer fits the signature. The next request has
        // no signature, and the last is rightly signed but names another client.
        request.body += ' ';
        EXPECT_EQ(server->Respond(request).status, 403);
        request.signature.clear();
        EXPECT_EQ(server->Respond(request).status, 403);
        EXPECT_EQ(server->Respond(Request("POST", path, R"({"clientId":"another"})")).status, 403);
    }
}

TEST_F(ServerAccounts, AnAccessTokenLastsAnHourAndARefreshTokenForGood) {
    // The token still holds at exactly one hour and ends a second later.
    now = now + Base::Hour;
    EXPECT_EQ(Post(GetConsents()).status, 200);
    now = now + Base::Second;
    EXPECT_EQ(Post(GetConsents()).status, 401);

    // The new grant is dropped, so player goes on with the token it has just sent, which must not
    // be used up by that.
    Ask(Refresh{player.refreshToken}); // whose answer is lost
    Restart();
    Pass(400 * Base::Day);
    EXPECT_EQ(Post(GetConsents()).status, 200);
    EXPECT_EQ(Ask(Restore{player.refreshToken}).playerId, player.playerId);
    // An access token can not stand in for a refresh token.
    EXPECT_EQ(ReasonOf(Post(Restore{player.accessToken})), Refusal::Reason::PlayerNotFound);
}

TEST_F(ServerAccounts, NoTokenIsStored) {
    Ask(Link{{"facebook", "the network's token"}});
    // Closes the database before its file is read.
    server.reset();
    const std::string stored = *Base::Disk::read(options.stateFolder + "/state.sqlite");
    // Shows that the search works on these bytes at all; without it, the missing tokens below
    // would prove nothing.
    EXPECT_NE(stored.find(player.playerId), stored.npos);
    for (const std::string& token : {player.accessToken, player.refreshToken, std::string("the network's token")}) {
        EXPECT_EQ(stored.find(token), stored.npos);
    }
}

TEST_F(ServerAccounts, ANetworkAccountHasOnePlayer) {
    const Credential mine{"google", R"({"accessToken":"mine"})"}, other{"google", R"({"accessToken":"other"})"};
    // The user id that this network gives is the hash of the access token.
    const std::string userId = Base::Pack::hex(Base::Pack::sha256("mine"));
    EXPECT_EQ(ReasonOf(Post(LogIn{"game", "", mine})), Refusal::Reason::PlayerNotFound);
    EXPECT_EQ(Ask(Link{mine}).networks.at("google"), userId);
    // Linking the same account again is no error, but a second account of the same network gets
    // 460.
    EXPECT_EQ(Post(Link{mine}).status, 200);
    EXPECT_EQ(Post(Link{other}).status, 460);
    for (const Credential& bad :
         {Credential{"google", "mine"}, {"google", "{}"}, {"facebook", ""}, {"dummy", "mine"}}) {
        EXPECT_EQ(Post(Link{bad}).status, 400) << bad.text;
    }

    // Keeps the first player aside and goes on as a new one, who can neither take over the linked
    // account nor unlink it.
    const SessionGrant first = std::exchange(player, Register());
    EXPECT_EQ(Post(Link{mine}).status, 409);
    EXPECT_EQ(Post(Unlink{"google"}).status, 404);
    // Knowing the user id is not enough to log in; it takes the token.
    EXPECT_EQ(Post(LogIn{"game", "", {"google", R"({"accessToken":")" + userId + "\"}"}}).status, 404);
    player = Ask(LogIn{"game", "", mine});
    EXPECT_EQ(player.playerId, first.playerId);
    Ask(Unlink{"google"});
    EXPECT_EQ(Post(LogIn{"game", "", mine}).status, 404);
}

TEST_F(ServerAccounts, AnErasureCanBeCancelledForTwoWeeks) {
    Ask(Link{{"facebook", "token"}});
    // Gives the player a game, so that its absence further down comes from the erasure.
    Sync();
    EXPECT_FALSE(server->ScheduleErasure("nobody"));
    EXPECT_TRUE(server->ScheduleErasure(player.customerId));
    EXPECT_EQ(Base::Epoch + Ask(GetErasure()).scheduledFor * Base::Second, now + 14 * Base::Day);
    Ask(CancelErasure());
    // Goes beyond the planned day to show that the cancelled erasure does not happen after all. A
    // scheduledFor of 0 means that none is planned.
    Pass(15 * Base::Day);
    EXPECT_EQ(Ask(GetErasure()).scheduledFor, 0);

    server->ScheduleErasure(player.customerId);
    Pass(14 * Base::Day - Base::Minute);
    // Brings the clock to exactly 14 days, at which the player is already erased.
    now = now + Base::Minute;
    EXPECT_EQ(ReasonOf(Post(Restore{player.refreshToken})), Refusal::Reason::PlayerDeleted);
    EXPECT_FALSE(server->StateOf(player.playerId));
    // The old token still gets an answer about the erasure, while other requests such as
    // GetConsents get 401.
    EXPECT_TRUE(Ask(GetErasure()).isErased);
    EXPECT_EQ(Base::fromJson<Refusal>(Post(CancelErasure()).body).message, "Erasure can not be cancelled");
    EXPECT_EQ(Post(GetConsents()).status, 401);
    EXPECT_EQ(ReasonOf(Post(LogIn{"game", "", {"facebook", "token"}})), Refusal::Reason::PlayerNotFound);
}

} // namespace
